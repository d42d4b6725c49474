/*
 * Makes player widgets from templates beside the running game and fills them. started() only
 * starts the open() routine, which waits for the game's pages, then places the resource, alert and
 * picture widgets and ends with placeStar(). They are all made through place(), which copies a
 * template under place_, positions it and returns the component asked for.
 */
#include "debug/PlayerPage.h"
#include "app/Game.h"
#include "assets/SceneResources.h"
#include "engine/RectTransform.h"
#include "engine/Routine.h"
#include "gfx/textures/ImageWithTexCluster.h"
#include "ui/controls/FavBtn.h"
#include "ui/marks/MiniAlertMark.h"
#include "ui/marks/ResourceBar.h"
#include "ui/marks/ResourceIcon.h"
#include "ui/pages/FramePageController.h"
#include "ui/pages/VexilHeader.h"
#include "ui/text/UITextEx.h"
#include "user/UserStatus.h"

namespace Debug {

COMPONENT(PlayerPage)

void PlayerPage::fields(engine::Fields& f) {
    f("report_", report_);
    f("place_", place_);
}

void PlayerPage::started() { start(open()); }

// Nobody else has a template of this name.
template <class T>
T* PlayerPage::place(const char* name, engine::Vector2 at) {
    engine::Object* made = engine::instantiate(SceneResources::load<engine::Object>(name).get(), place_);
    made->rect()->setAnchoredPosition(at);
    return made->get<T>();
}

engine::Routine PlayerPage::open() {
    while (!Pages::FramePageController::IsActive()) co_await engine::nextFrame();
    co_await engine::seconds(3); // the first page is there

    Common::VexilHeader::Root::Instance()->setTitle("持ちもの");
    place<Common::ResourceBar::Root>("ResourceBar", {0, 0})->show();
    using Icons = Common::ResourceIcon::Static;
    // x moves on by 80 before each use and runs on into the next loop: icons at -170, -90 and -10,
    // marks at 70 and 150.
    float x = -250;
    for (base::Hash id : {Icons::GoldCatId(), Icons::EnergyCatId(), Icons::GemCatId()})
        place<Common::ResourceIcon::Body>("ResourceIcon", {x += 80, -40})->setup(id);
    using Mark = Common::MiniAlertMark::Body;
    for (int amount : {7, 100}) {
        Mark* mark = place<Mark>("MiniAlertMark", {x += 80, -40});
        mark->setup(Mark::Mode::AlertMark);
        mark->amount = amount;
        mark->update(0);
    }
    auto* picture = place<TexClusterForImage::ImageWithTexCluster>("pieces/Picture", {-60, -130});
    picture->setup(Game::TexManager());
    picture->load("tips2_031", "tips2_031");
    placeStar();
}

void PlayerPage::placeStar() {
    // Entries with a UniqueId of 0 are passed over. When nothing is left the star gets a null
    // target, and front() isn't called, since the same test guards each use.
    const auto weapons =
        UserStatus::Instance()->weaponList.findAll([](const auto& piece) { return piece.second->UniqueId() != 0; });
    auto* star = place<Common::UI::FavBtn>("pieces/Favourite", {60, -130});
    star->setup([this] { report_->setText("changed"); });
    star->setTgt(weapons.empty() ? nullptr : weapons.front());
    report_->setText(weapons.empty() ? "no weapon" : weapons.front()->IsFav() ? "is a favourite" : "not a favourite");
}

}
