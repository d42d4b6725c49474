#include "screens/home/analyze/AnalyzeButton.h"
#include "app/Game.h"
#include "core/time/TimerStatics.h"
#include "screens/home/analyze/AnalyzeWindow.h"
#include "screens/tutorial/TutorialMask.h"
#include "tables/items/CatalogTableAccessor.h"
#include "ui/UIImageEx.h"
#include "ui/controls/UIFlipButton.h"
#include "ui/marks/HandlerBody.h"
#include "user/UserStatus.h"

namespace Common::AnalyzeButton {

using Guide = Common::TutorialMask::Root;
using Pages::Frame::HomeTop::AnalyzeWin::AnalyzeWindow;

COMPONENT(Body)
COMPONENT(Handler)

static void call(const std::function<void()>& action) {
    if (auto kept = action) kept();
}

// --- the button

void Body::fields(engine::Fields& f) {
    f("btn_", btn_);
    f("lamp_", lamp_);
    f("lgtOnSclCrv_", lgtOnSclCrv_);
}

bool Body::Interactable() const { return btn_ && btn_->isInteractable(); }
void Body::setInteractable(bool interactable) {
    if (btn_) btn_->setInteractable(interactable);
}

bool Body::isTutorial() const {
    const auto user = UserStatus::Instance();
    if (user->tutorialData.isFinishedFlag("analyze_welcome")) return false;
    for (const auto& item : user->itemList) {
        if (CatalogTableAccessor::categoryOf(item.id) == CatalogTableAccessor::Category::Cube &&
            AnalyzeWindow::knownAmount(item.id, transform()) > 0)
            return true;
    }
    return false;
}

void Body::created() {
    timeCnt_.assign(lamp_.size(), 1000);
    isOpenCache_.assign(lamp_.size(), false);
    btn_->onClick.add([this] {
        call(onWindowOpen);
        engine::Ref<Body> self = this;
        AnalyzeWindow::create(
            Game::TexManager(),
            [self](auto*) {
                if (self) call(self->onWindowClose);
            },
            isTutorial());
    });
}

void Body::eachUpdate() {
    const float dt = Timer::Statics::fixedDeltaT(2, false);
    bool isChanged = false;
    for (size_t i = 0; i < lamp_.size(); i++) {
        timeCnt_[i] += dt;
        const auto& slots = UserStatus::Instance()->analyzeSlots;
        const bool isOpen = int(i) < slots.Count() && slots.isOpen(int(i));
        if (isOpen != isOpenCache_[i]) {
            isOpenCache_[i] = isOpen;
            timeCnt_[i] = 0;
            isChanged = true;
        }
        if (isChanged) call(onStateChng);
        lamp_[i]->object()->setActive(isOpen);
        const float scale = lgtOnSclCrv_.evaluate(timeCnt_[i]);
        if (isOpen) lamp_[i]->transform()->setLocalScale({scale, scale, scale});
    }
}

// --- its place in a page

void Handler::fields(engine::Fields& f) { f("prefab_", prefab_); }

void Handler::started() {
    body_ = makeBody(*this, prefab_);
    if (!body_) return;
    if (onWindowOpen_) body_->onWindowOpen = onWindowOpen_;
    if (onWindowClose_) body_->onWindowClose = onWindowClose_;
    if (!interactable_) body_->setInteractable(false);
    if (!UserStatus::Instance()->tutorialData.isFinishedFlag("analyze_unlock"))
        body_->object()->setActive(false);
    else if (body_->isTutorial())
        welcome();
}

// A story can begin at any moment. The pages are away then, and a hint would lie over it.
engine::Stream<engine::Unit> Handler::untilItsTurn() {
    const auto isShown = [self = engine::Ref<Handler>(this)] { return self && self->object()->isActiveInHierarchy(); };
    return engine::untilTrue([this, isShown] { return isShown() && !holdsLesson; })
        .flatMap(Guide::Instance()->blockWaitSt(1.5))
        .flatMap([this, isShown](engine::Unit) { return isShown() ? engine::unit() : untilItsTurn(); });
}

void Handler::welcome() {
    Guide* guide = Guide::Instance();
    if (!guide) return;
    const auto tell = [guide](engine::Unit) { return guide->showHitokoe_OLD("cbase_006_01", "ANALYZE_KOE_10_1"); };
    const auto point = [guide, button = engine::Ref<::UI::UIFlipButton>(body_->Button())] {
        return guide->showArrow(button.get(), "ANALYZE_ARW_20_1", true, Guide::Mode::Block);
    };
    untilItsTurn()
        .flatMap(tell)
        .flatMap(guide->blockWaitSt(1, point))
        .flatMap(guide->blockWaitSt<AnalyzeWindow>())
        .bindTo(*this)
        .subscribe([](engine::Unit) { UserStatus::Instance()->tutorialData.finishFlag("analyze_welcome"); });
}

std::function<void()> Handler::OnWindowOpen() const {
    return body_ && body_->onWindowOpen ? body_->onWindowOpen : onWindowOpen_;
}
void Handler::setOnWindowOpen(std::function<void()> action) {
    (body_ ? body_->onWindowOpen : onWindowOpen_) = std::move(action);
}
std::function<void()> Handler::OnWindowClose() const {
    return body_ && body_->onWindowClose ? body_->onWindowClose : onWindowClose_;
}
void Handler::setOnWindowClose(std::function<void()> action) {
    (body_ ? body_->onWindowClose : onWindowClose_) = std::move(action);
}
void Handler::setInteractable(bool interactable) {
    interactable_ = interactable;
    if (body_) body_->setInteractable(interactable);
}

}
