#include "battle/hud/UICombo.h"
#include "core/time/AppTime.h"
#include "engine/animation/Animator.h"
#include "engine/widgets/Canvas.h"
#include "ui/text/NumericText.h"
#include <cmath>

COMPONENT(BattleUI::Combo::Elem)
COMPONENT(BattleUI::Combo::UICombo)

namespace BattleUI::Combo {

using Common::AppTime;

void Elem::fields(engine::Fields& f) {
    f("anim_", anim_);
    f("numText_", numText_);
}

void Elem::play(float add) {
    elapsedTime_ = 0;
    val_ = isIn_ ? val_ + add : add;
    if (numText_) numText_->setValue(std::abs(val_));
    setIn(true);
}

void Elem::setIn(bool isIn) {
    if (isIn == isIn_) return;
    isIn_ = isIn;
    if (anim_) anim_->setFlag("in", isIn);
}

void Elem::eachUpdate() {
    if (!isIn_) return;
    elapsedTime_ += AppTime::DeltaTime();
    if (elapsedTime_ > FINISH_TIME) setIn(false);
}

void UICombo::fields(engine::Fields& f) {
    f("anim_", anim_);
    f("canvas_", canvas_);
    f("multiple_", multiple_);
    f("elem_", elem_);
    f("infos_", infos_);
}

void UICombo::created() {
    if (canvas_) canvas_->setAlpha(0);
}

void UICombo::show(float curMulti, BattleScoreReason flag, float add) {
    const bool isShown = std::ranges::any_of(infos_, [flag](int reasons) { return reasons & int(flag); });
    if (isShown && elem_ && elem_->IsPlay()) {
        queues_.push_back({curMulti, add});
    } else if (!isShown && !queues_.empty()) {
        queues_.back().multiple = curMulti; // what waits would set the number back
    } else if (showMultiple(curMulti) && isShown && elem_) {
        elapsedTime_ = 0;
        elem_->play(add);
    }
}

void UICombo::stop() {
    if (elem_) elem_->setIn(false);
    queues_.clear();
    showMultiple(0);
}

bool UICombo::showMultiple(float multiple) {
    if (!multiple_) return false;
    const auto present = multiple_->Value();
    if (present && float(*present) == multiple) return false;
    if (anim_) anim_->setTrigger(present && *present < multiple ? "Up" : "Down");
    multiple_->setValue(multiple);
    return true;
}

void UICombo::eachUpdate() {
    if (!elem_) return;
    const float dt = AppTime::DeltaTime();
    if (!queues_.empty()) {
        elapsedTime_ += dt;
        if (elapsedTime_ > SHOW_INTERVAL) {
            elapsedTime_ = 0;
            const Que next = queues_.front();
            queues_.pop_front();
            if (showMultiple(next.multiple)) elem_->play(next.add);
        }
    }
    const auto value = multiple_ ? multiple_->Value() : std::nullopt;
    fade(elem_->IsPlay() || !value || *value > 1, dt);
}

void UICombo::fade(bool isIn, float dt) {
    const float alpha = canvas_ ? canvas_->alpha() : 0;
    const float next = engine::clamp01(alpha + (isIn ? 4 : -4) * dt);
    if (canvas_ && next != alpha) canvas_->setAlpha(next);
}

}
