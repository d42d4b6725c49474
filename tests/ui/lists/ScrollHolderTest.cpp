/*
 * Fills scroll lists with numbered mail records on a canvas and checks which rows exist, where
 * they stand and what touches on them report. A test calls setupCore with the row template, pushes
 * records and then calls resetViewPos; rows appear and move while frames run, so checks on them
 * follow some frames. The usual list is 800 high with rows of 100, so eight rows fill it.
 */
#include "app/AppInfo.h"
#include "engine/drawing/Camera.h"
#include "engine/widgets/Button.h"
#include "tests/engine/Page.h"
#include "ui/lists/OrderAllocScrollHolder.h"

using namespace engine;
using namespace Common::PageLayout::BaseHolders;

namespace {

struct Mail : ElemInfo {
    explicit Mail(int number) : number(number) {}
    int number;
};

class MailRow : public Elem<Mail> {};

// Gives both kinds of holder a save name that a test can set, and no scrollbar.
template <class Base>
class Named : public Base {
public:
    std::string name;
    std::string SaveName() const override { return name; }
    ScrollbarBase* Scrollbar() const override { return nullptr; }
};
using MailList = Named<ScrollHolder<Mail>>;
using LongList = Named<OrderAllocScrollHolder<Mail>>;

struct ScrollHolderTest : Page {
    // The template handed to the lists. It has no parent, so TearDown destroys it itself, before
    // Page takes its world down.
    Ref<MailRow> row;

    void SetUp() override {
        Page::SetUp();
        Camera* camera = Object::create("Camera")->add<Camera>();
        camera->setOrthographic(true);
        canvas->get<Canvas>()->setMode(CanvasMode::Camera);
        canvas->get<Canvas>()->setWorldCamera(camera);
        World::MakingTemplates making;
        Object* original = Object::createRect("Row");
        original->rect()->setSizeDelta({700, 100});
        row = original->add<MailRow>();
    }
    void TearDown() override {
        destroyNow(row->object());
        Page::TearDown();
    }
    template <class T>
    T* list() {
        return make<T>("List", {10, 240, 700, 800});
    }
    // Counts rows that hold a record and lie within 2000 of their parent's origin in y. The bound
    // leaves out rows that are still children but have been put far away.
    static int shownIn(Object& list) {
        int count = 0;
        for (MailRow* each : list.getAllInChildren<MailRow>())
            count += each->Info() && std::abs(each->transform()->localPosition().y) < 2000;
        return count;
    }
};

}

TEST_F(ScrollHolderTest, ManyRowsComeOneAFrame) {
    auto* mails = list<LongList>();
    mails->setupCore({.elementPrefab = row});
    for (int i = 0; i < 200; ++i) mails->pushBack(std::make_shared<Mail>(i));
    EXPECT_EQ(mails->PoolCapacity(), 0);
    // Pushing records has made no row yet. From this call on the pool grows by one row a frame.
    mails->resetViewPos(0);
    const int before = mails->PoolCapacity();
    for (int i = 1; i <= 8; ++i) {
        world.frame();
        EXPECT_EQ(mails->PoolCapacity(), before + i);
    }
    world.frames(10);
    EXPECT_LE(mails->PoolCapacity(), 10);
    EXPECT_GE(shownIn(*mails->object()), 8);

    // What scrolls out is used again, and stays switched on.
    mails->resetViewPos(1);
    world.frames(20);
    EXPECT_LE(mails->PoolCapacity(), 11);
    EXPECT_GE(shownIn(*mails->object()), 8);
    EXPECT_EQ(mails->lastElemData()->IsVisible(), true);
    mails->removeAll();
    world.frame();
    EXPECT_EQ(shownIn(*mails->object()), 0);
}

TEST_F(ScrollHolderTest, AGridFillsTheViewAtEveryScale) {
    auto* mails = make<LongList>("List", {10, 240, 624, 364});
    mails->setupCore({.elementPrefab = row,
                      .defaultElementWidth = 156,
                      .defaultLineCount = 4,
                      .maxLineCount = 4,
                      .minLineCount = 2});
    for (int i = 0; i < 200; ++i) mails->pushBack(std::make_shared<Mail>(i));
    const auto shown = [&] {
        std::string all;
        for (auto* each = mails->firstElemData(); each; each = each->NextElem())
            if (each->IsVisible()) all += std::to_string(each->Index()) + " ";
        return all;
    };
    const auto top = [&](int index) { // below the view's upper edge
        const engine::Transform& list = *mails->transform();
        const Vector3 place = mails->elemDataAt(index)->ElemObj()->transform()->position();
        return mails->rectTransform()->rect().max().y - list.pointToLocal(place).y;
    };
    mails->resetViewPos(0);
    world.frames(20);
    // Four cells of 156 fill the width of 624. The view, 364 high, reaches into the third line
    // (364 / 156 is about 2.3), so twelve cells show.
    EXPECT_EQ(shown(), "0 1 2 3 4 5 6 7 8 9 10 11 ");
    EXPECT_NEAR(top(0), 0, 0.1f);
    EXPECT_NEAR(top(4), 156, 0.1f);
    mails->setScale(2);
    world.frames(20);
    // At twice the size two cells of 312 fill a line, and 364 reaches into the second line.
    EXPECT_EQ(shown(), "0 1 2 3 ");
    EXPECT_NEAR(top(2), 312, 0.1f);
    mails->resetViewPos(0.01f);
    world.frames(20);
    EXPECT_EQ(shown(), "0 1 2 3 4 5 ");
}

TEST_F(ScrollHolderTest, RemembersHowManyStandInALine) {
    const std::string key = "CH_SH_LC_mails";
    AppInfo::saveInteger(key, 7);
    const auto open = [&](float least, float most) {
        auto* mails = list<MailList>();
        // Set before setupCore, so that SaveName already gives the name on which the key ends.
        mails->name = "mails";
        mails->setupCore({.elementPrefab = row,
                          .defaultElementWidth = 100,
                          .defaultLineCount = 3,
                          .maxLineCount = most,
                          .minLineCount = least});
        return mails;
    };
    auto* mails = open(3, 3);
    // The saved 7 is outside the range 3 to 3, so this list shows 3 but leaves the saved number
    // alone: the next list, which allows 2 to 8, still finds 7.
    EXPECT_EQ(mails->LineCount(), 3) << "within what this list can do";
    world.frames(2);
    destroyNow(mails->object());
    mails = open(2, 8);
    EXPECT_FLOAT_EQ(mails->LineCount(), 7) << "nobody has changed it";
    mails->setScale(1.5f);
    world.frames(2);
    destroyNow(mails->object());
    // Three in a line at scale 1 become 3 / 1.5 = 2, and a count changed this way is saved.
    EXPECT_EQ(AppInfo::loadInteger(key, 0), 2);
}

TEST_F(ScrollHolderTest, ATapTellsTheRecord) {
    auto* mails = list<MailList>();
    std::vector<int> tapped, held;
    mails->setupCore({.elementPrefab = row,
                      .onHoldingBegin = [&](const std::shared_ptr<Mail>& mail) { held.push_back(mail->number); },
                      .onShortTapped = [&](const std::shared_ptr<Mail>& mail) { tapped.push_back(mail->number); }});
    std::vector<std::shared_ptr<Mail>> all;
    for (int i = 0; i < 20; ++i) mails->pushBack(all.emplace_back(std::make_shared<Mail>(i)));
    mails->resetViewPos(0);
    world.frames(3);
    // The list reaches from y 240 to 1040. A point 250 below its upper edge is in the third row,
    // which spans 200 to 300 and holds number 2.
    const Vector2 third{360, 1040 - 250};
    tap(third);
    world.frames(3);
    EXPECT_EQ(tapped, std::vector{2});
    EXPECT_EQ(held, std::vector{2});
    EXPECT_TRUE(mails->forceTap(all[15]));
    EXPECT_FALSE(mails->forceTap(std::make_shared<Mail>(15))) << "only the very same record";
    EXPECT_EQ(tapped, (std::vector{2, 15}));

    mails->beginFadeIn({});
    EXPECT_EQ(mails->AdditionalOffsetPos(), 500);
    world.frames(35);
    EXPECT_EQ(mails->AdditionalOffsetPos(), 0);
}

TEST_F(ScrollHolderTest, ADragPressesNoButtonInARow) {
    {
        World::MakingTemplates making;
        Object* button = Object::createRect("Take", row->transform());
        button->rect()->setSizeDelta({700, 100});
        button->add<Image>();
        button->add<Button>();
    }
    auto* mails = list<MailList>();
    mails->setupCore({.elementPrefab = row});
    for (int i = 0; i < 20; ++i) mails->pushBack(std::make_shared<Mail>(i));
    mails->resetViewPos(0);
    int taken = 0;
    // The listeners go on the buttons of the rows themselves, so this has to come after
    // resetViewPos, when there are rows.
    for (Button* each : mails->object()->getAllInChildren<Button>()) each->onClick.add([&] { ++taken; });
    world.frames(3);
    const Vector2 at{360, 1040 - 250};
    finger(TouchPhase::Began, at);
    // Ten steps of 20 take the finger 200 up and the row goes along, so press and release meet the
    // same button, and still it must not count as a click.
    for (int i = 1; i <= 10; ++i) finger(TouchPhase::Moved, at + Vector2{0, 20.f * float(i)});
    finger(TouchPhase::Ended, at + Vector2{0, 200});
    EXPECT_EQ(taken, 0) << "the row has moved with the finger";
    world.frames(60);
    tap(at);
    EXPECT_EQ(taken, 1);
}
