#include "ui/motion/SimpleFadable.h"
#include "engine/animation/Animator.h"
#include "engine/widgets/Canvas.h"
#include "sound/Player.h"
#include "ui/input/SystemButtonListener.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"

namespace Common::UI {

COMPONENT(SimpleFadable)

void SimpleFadable::fields(engine::Fields& f) {
    f("mainAnim_", mainAnim_, "Panel");
    f("frontCG_", frontCG_);
    f("backCG_", backCG_);
    f("sysBtnLsn_", sysBtnLsn_);
    f("backPIC_", backPIC_);
}

void SimpleFadable::setup(bool visible, std::function<void()> onBackTapped) {
    visible_ = visible;
    frontCG_->setTakesHits(visible);
    if (backCG_) backCG_->setTakesHits(visible);
    if (sysBtnLsn_) sysBtnLsn_->setForceDisabled(!visible);
    onBackTapped_ = std::move(onBackTapped);
}

void SimpleFadable::change(bool visible) {
    visible_ = visible;
    if (sysBtnLsn_) sysBtnLsn_->setForceDisabled(!visible);
    timeCnt_ = 0;
}

bool SimpleFadable::show() {
    if (visible_) return false;
    change(true);
    if (backCG_) backCG_->setTakesHits(true);
    return true;
}

bool SimpleFadable::hide() {
    if (!visible_) return false;
    change(false);
    frontCG_->setTakesHits(false);
    return true;
}

bool SimpleFadable::IsCompletelyHidden() const { return mainAnim_->current(0).is("Hidden"); }

void SimpleFadable::update(float dt) {
    const engine::Ref<SimpleFadable> self(this); // its owner may end it
    const bool isReady = timeCnt_ < COLI_DELAY && timeCnt_ + dt >= COLI_DELAY;
    timeCnt_ += dt;
    fingerInput_.update(visible_ && backPIC_ && backPIC_->IsPointerInside());
    if (visible_) {
        if ((sysBtnLsn_ && sysBtnLsn_->IsEscapeKeyTapped(false)) || fingerInput_.IsLastTapped) {
            Sound::Player::playSE("button_close");
            if (auto told = onBackTapped_) told();
            if (!self) return;
        }
        if (isReady && visible_) frontCG_->setTakesHits(true);
    } else if (isReady && backCG_) {
        backCG_->setTakesHits(false);
    }
    if (object()->isActiveInHierarchy()) mainAnim_->setFlag("Visible", visible_);
}

}
