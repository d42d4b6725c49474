/*
 * Sets up what surrounds the pages and chooses the first of them. FramePage switches the
 * foreground's conceal on, makes the backdrop and starts to load the controller; BootupPage waits
 * for that controller, reads startPage_g and takes one of the controller's ways, or goes home if
 * none began. The backdrop lives outside the tree of pages, so FramePage has to show, hide and
 * destroy it itself.
 */
#include "ui/pages/FramePages.h"
#include "app/GameRestarter.h"
#include "assets/SceneResources.h"
#include "core/Diagnostics.h"
#include "core/SceneObjectHelper.h"
#include "engine/Routine.h"
#include "engine/drawing/Camera.h"
#include "engine/widgets/Canvas.h"
#include "sound/Player.h"
#include "ui/UIImageEx.h"
#include "ui/covers/Foreground.h"
#include "ui/covers/UniversalFader.h"
#include "ui/pages/FramePageController.h"
#include "ui/pages/PageRoot.h"
#include "ui/pages/PlaceImage.h"
#include "ui/pages/WayBack.h"

namespace Pages {

COMPONENT(FramePage)

void FramePage::setup() {
    group_ = object()->getOrAdd<engine::CanvasGroup>();
    if (auto* foreground = Foreground::Instance()) foreground->setConcealActive(true);
    makeBackdrop();
    FramePageController::create(*this, PageRoot()->object());
}

void FramePage::destroyed() {
    if (backdrop_) engine::destroyNow(backdrop_);
    FramePageController::destory();
}

// The scene's first camera draws it, below all stages, so it can't hang below the page.
void FramePage::makeBackdrop() {
    const auto prefab = SceneResources::load<engine::Object>("PageBackdrop");
    const auto cameras = engine::Camera::all();
    // Without a template or a camera backdrop_ stays null; addPicture then answers null and
    // showBackdrop does nothing.
    if (!prefab || cameras.empty()) return;
    backdrop_ = engine::instantiate(prefab.get());
    backdrop_->get<engine::Canvas>()->setWorldCamera(cameras.front());
}

// Pictures are used again: an inactive sibling with the same upright sprite is moved to the end,
// over the others, and switched on. One that is still active is passed over, so two users of the
// same sprite at one time get an object each.
engine::Object* FramePage::addPicture(engine::Sprite* picture) {
    auto* shared = backdrop_ ? backdrop_->getInChildren<::UI::UIImageEx>(true) : nullptr;
    if (!shared) return nullptr;
    for (engine::Transform* kept : shared->transform()->parent()->children()) {
        const auto* place = kept->object()->isActive() ? nullptr : kept->get<PlaceImage>();
        if (!place || place->Upright() != picture) continue;
        kept->setLast();
        kept->object()->setActive(true);
        return kept->object();
    }
    auto* added = engine::instantiate(shared, shared->transform()->parent());
    added->setSprite(picture);
    if (picture) added->object()->setName(picture->name());
    return added->object();
}

void FramePage::showBackdrop(bool isShown) {
    if (backdrop_) backdrop_->setActive(isShown);
}

void FramePage::interactable(bool active) {
    // group_ is made in setup, so a call before that changes nothing.
    if (!group_) return;
    group_->setAlpha(active ? 1 : 0);
    group_->setInteractable(active);
    group_->setTakesHits(active);
}

namespace Frame {

// Pages.def is read once more, this time only to register the classes that the header made from
// it: PAGE expands to nothing, the other two to COMPONENT. Classes written by hand need their own
// line below.
#define PAGE(Name, Parent, First)
#define BRANCH(Name, Parent, First) COMPONENT(Name)
#define PICTURED(Name, Parent, First) COMPONENT(Name)
#include "ui/pages/Pages.def"
COMPONENT(ArmamentTopPage)
COMPONENT(BootupPage)
COMPONENT(DummyPage)

void ArmamentTopPage::fields(engine::Fields& f) { f("base_", base_); }

void ArmamentTopPage::baseClear() {
    if (base_) base_->setEnabled(false);
}

void BootupPage::setup() { start(dispatch()); }

engine::Routine BootupPage::dispatch() {
    while (!FramePageController::IsActive()) co_await engine::nextFrame();

    using Mode = Common::Suppression::Mode;
    using Controller = FramePageController;
    // Asked before the way is taken, because manualTrans would answer a closed service with a
    // toast, and here the player just lands at home. For Page::Quest this is the only check, as
    // the way to the story names no mode.
    auto isOpen = [](Mode mode) { return Common::Suppression::Instance()->isEnable(mode); };
    bool isOnItsWay = false;
    switch (std::exchange(startPage_g, Page::Home)) {
    case Page::Tutorial:
        Controller::transTutorialPage();
        // This way returns nothing, so the flag is set by hand; otherwise orHome would start a
        // second change over it.
        isOnItsWay = true;
        break;
    case Page::Home: break;
    case Page::Quest: isOnItsWay = isOpen(Mode::Quest) && Controller::transQuestPage(false, false); break;
    case Page::BattleStarting: Diagnostics::Error::stop(""); break;
    case Page::Party: isOnItsWay = isOpen(Mode::Party) && Controller::transPartyTopPage(); break;
    case Page::Actress: isOnItsWay = Controller::transCharaListPage(false, ArmamentTop::BackPage::Home); break;
    case Page::Gacha: isOnItsWay = isOpen(Mode::Gacha) && Controller::transGachaPage({}, false); break;
    case Page::Multi: isOnItsWay = isOpen(Mode::Multi) && Controller::transQuestPage(true, false); break;
    case Page::Result:
    case Page::ResultMulti:
        isOnItsWay = Controller::manualTrans(PageType::StageResultPage, {}, Controller::Trans::None, nullptr, {});
        break;
    }
    // Page::Home leaves the flag false and is opened here as well, together with whatever was
    // refused.
    orHome(isOnItsWay);
}

void DummyPage::setup() {
    if (auto* foreground = Foreground::Instance()) {
        // Covered in no time first, so that the opening over 0.25 starts from a full cover,
        // whatever the fader was doing before.
        foreground->UniversalFader()->play(1, 0, nullptr, true, true);
        foreground->UniversalFader()->play(0, 0.25f, nullptr, true, true);
    }
    ::Sound::Player::stopBGM(0);
}

}

}
