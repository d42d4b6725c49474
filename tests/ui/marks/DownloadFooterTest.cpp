/*
 * Runs two downloads side by side in the footer from the packaged bundle and checks how they are
 * counted, finished and replaced. An element whose download has ended is hidden and not destroyed,
 * the other one moves up, and the next beginCharge takes the hidden one again, so the pointers
 * gathered once serve for the whole test.
 */
#include "engine/files/Bundle.h"
#include "launcher/LocalServer.h"
#include "tests/engine/Page.h"
#include "ui/marks/DLFooter.h"
#include "ui/text/NumericText.h"

using namespace engine;
using namespace Common::DLFooter;

TEST_F(Page, DownloadsCountUpAndMakeRoomForEachOther) {
    Resources::open(LocalServer::world() / "packaged.bundle");
    Body* row = instantiate(Resources::load<Object>("Common/DLFooter").get(), canvas->transform())->get<Body>();
    const auto pass = [&](float seconds) {
        for (int i = 0; i < int(seconds * 60); ++i) {
            row->update(1 / 60.f);
            world.frame();
        }
    };
    // How far it has come, and of how much.
    const auto numbers = [](Elem& elem) {
        std::string all;
        for (auto* number : elem.object()->getAllInChildren<UI::NumericText::Root>())
            all += std::to_string(int(number->Value().value_or(-1))) + " ";
        return all;
    };
    const Elem::ChargerPtr first = row->beginCharge(500), second = row->beginCharge(80);
    const std::vector<Elem*> elems = row->object()->getAllInChildren<Elem>();
    ASSERT_EQ(elems.size(), 2u);
    pass(2.6f);
    const float place = elems[1]->PosX();
    EXPECT_GE(place, 100) << "beside the first one";
    first->curValue = 200;
    pass(1);
    EXPECT_EQ(numbers(*elems[0]), "200 500 ");
    // The download ends at 200 of 500, yet its number still runs up to the full 500 before the
    // element hides.
    first->Dispose();
    pass(0.2f);
    EXPECT_EQ(elems[0]->CurState(), Elem::State::Idle);
    pass(2.5f);
    EXPECT_EQ(numbers(*elems[0]), "500 500 ");
    EXPECT_EQ(elems[0]->CurState(), Elem::State::Hidden);
    EXPECT_NEAR(elems[1]->PosX(), 0, 1) << "it has moved up";

    // The next one takes the free place, at the end.
    const Elem::ChargerPtr third = row->beginCharge(7);
    EXPECT_EQ(row->object()->getAllInChildren<Elem>().size(), 2u);
    pass(1.5f);
    // The third download uses elems[0] again, which stood first before and now stands behind the
    // second.
    EXPECT_GT(elems[0]->PosX(), elems[1]->PosX());
    second->Dispose();
    third->Dispose();
}
