/*
 * Animates what surrounds the picture: the opening glare, the help line, and the mark that tells
 * of drawing in progress. Each view keeps its own time count and moves only when its update is
 * called with a step, so none of them depends on the slowed battle clock. Lengths and curves come
 * from the serialized fields; the counts are turned into shares of those lengths before the curves
 * are read.
 */
#include "battle/photo/Views.h"
#include "app/Configs.h"
#include "engine/drawing/ImageFilter.h"
#include "engine/machine/Input.h"
#include "math/NTweener.h"
#include "math/Statics.h"
#include "ui/input/FingerInput.h"
#include "ui/text/UITextEx.h"
#include <cmath>

COMPONENT(BattleSnapMode::FxCam)
COMPONENT(BattleSnapMode::HelpView)
COMPONENT(BattleSnapMode::LoadingLine)
COMPONENT(BattleSnapMode::LoadingMark)

namespace BattleSnapMode {

// --- the glare

void FxCam::FxBody::fields(engine::Fields& f) {
    f("vaca_", vaca_);
    f("noise_", noise_);
    f("bloom_", bloom_);
}
void FxCam::FxCurve::fields(engine::Fields& f) {
    f("vaca_", vaca_);
    f("noise_", noise_);
    f("bloom_", bloom_);
}
void FxCam::fields(engine::Fields& f) {
    f("fxBody_", fxBody_);
    f("fxCurve_", fxCurve_);
    f("animTLen_", animTLen_);
}

void FxCam::beginFadeIn() {
    animTCnt_ = 0;
    update(0, true);
}

// The first step keeps the effects and the object off; the next one turns them on, as the count is
// still 0. That works because the caller steps it directly, even while the object is inactive. The
// time is added after the test, so the glare ends in the step after its length is reached.
void FxCam::update(float dt, bool isFirst) {
    const float t = animTCnt_ / animTLen_;
    const bool isOn = t < 1 && !isFirst;
    for (engine::Component* effect :
         {static_cast<engine::Component*>(fxBody_.vaca_), static_cast<engine::Component*>(fxBody_.noise_),
          static_cast<engine::Component*>(fxBody_.bloom_)})
        if (effect) effect->setEnabled(isOn);
    if (isOn) {
        if (fxBody_.vaca_) fxBody_.vaca_->chromaticAberration = fxCurve_.vaca_.evaluate(t);
        if (fxBody_.noise_) fxBody_.noise_->intensity = fxCurve_.noise_.evaluate(t);
        if (fxBody_.bloom_) fxBody_.bloom_->intensity = fxCurve_.bloom_.evaluate(t);
    }
    animTCnt_ += dt;
    object()->setActive(isOn);
}

// --- the help

void HelpView::fields(engine::Fields& f) {
    f("mainCG_", mainCG_);
    f("mainRT_", mainRT_);
    f("descLbl_", descLbl_);
    f("alphaCurve_", alphaCurve_);
    f("fadeInTLen_", fadeInTLen_);
    f("fadeInPrm_", fadeInPrm_);
    f("fadeOutTLen_", fadeOutTLen_);
    f("fadeOutPrm_", fadeOutPrm_);
    f("hidePos_", hidePos_);
    f("forceVisTlen_", forceVisTlen_);
    f("visibleTLen_", visibleTLen_);
}

void HelpView::setup() { hide(true); }

void HelpView::change(bool isVisible, bool isImmediate) {
    if (isVisible)
        descLbl_->setText(Configs::getMessageStr(engine::Input::mousePresent() ? "BATTLE_MSG_SNAPMODE_HELP_MOUSE"
                                                                               : "BATTLE_MSG_SNAPMODE_HELP"));
    visible_ = isVisible;
    stateTimeCnt_ = 0;
    if (!isImmediate) return;
    visRate_ = isVisible ? 1 : 0;
    // Past the default fade lengths, so that a line hidden at once stays at its end state in later
    // updates.
    stateTimeCnt_ = 99999;
    apply();
}

void HelpView::apply() {
    mainCG_->setAlpha(alphaCurve_.evaluate(visRate_));
    // At a rate of 0.25 and a hidePos_ of -100 the line stands at -75, and at 0 when fully shown.
    mainRT_->setAnchoredPosition({0, (1 - visRate_) * hidePos_});
}

void HelpView::update(float dt) {
    stateTimeCnt_ += dt;
    const bool wasVisible = visible_;
    // Touches count only after forceVisTlen_, so one made while the line has just appeared doesn't
    // send it away unread.
    const bool isTouched = stateTimeCnt_ > forceVisTlen_ && InputSystem::FingerInput::isPressedGlobal();
    if (visible_ && (isTouched || stateTimeCnt_ > visibleTLen_)) {
        visible_ = false;
        stateTimeCnt_ = 0;
    }
    // Uses the state from before the change above, so fading out starts with the next step. Each
    // step eases from the present rate, which lets a fade turn round without a jump.
    const float target = wasVisible ? 1 : 0, length = wasVisible ? fadeInTLen_ : fadeOutTLen_;
    visRate_ = stateTimeCnt_ < length ? PMath::NTweener::exp(visRate_, target, stateTimeCnt_ / length,
                                                             wasVisible ? fadeInPrm_ : fadeOutPrm_)
                                      : target;
    apply();
}

// --- the large picture is on its way

void LoadingLine::fields(engine::Fields& f) {
    Graphic::fields(f);
    f("p0Anim_", p0Anim_);
    f("p1Anim_", p1Anim_);
    f("animTLen_", animTLen_);
    f("colBg_", colBg_);
    f("colBar_", colBar_);
}

void LoadingLine::update(float dt) {
    // Wrapped so that the bar starts over: with a length of 3, 2.9 plus 0.2 becomes 0.1. The mesh
    // then has to be filled again to show it.
    tCnt_ = std::fmod(tCnt_ + dt, animTLen_);
    markVertices();
}

void LoadingLine::fillMesh(engine::MeshFill& fill) {
    const engine::Rect rect = pixelAdjustedRect();
    const float t = tCnt_ / animTLen_, p0 = p0Anim_.evaluate(t), p1 = p1Anim_.evaluate(t);
    const auto part = [&](float from, float to, engine::Colour colour) {
        fill.quad({rect.x + rect.width * from, rect.y, rect.width * (to - from), rect.height}, {}, colour);
    };
    // Three quads side by side cover the whole width: with p0 at 0.25, p1 at 0.5 and a width of
    // 200 they are 50, 50 and 100 wide.
    part(0, p0, colBg_);
    part(p0, p1, colBar_);
    part(p1, 1, colBg_);
}

void LoadingMark::fields(engine::Fields& f) {
    f("line_", line_);
    f("faderCG_", faderCG_);
    f("faderAlphaInHL_", faderAlphaInHL_);
    f("faderAlphaOutHL_", faderAlphaOutHL_);
    f("faderAlphaMin_", faderAlphaMin_);
    f("useLineMode", useLineMode);
}

void LoadingMark::update(float dt, bool isControlling) {
    if (line_) {
        line_->object()->setActive(useLineMode && Visible);
        if (useLineMode) line_->update(dt);
    }
    if (!faderCG_) return;
    const float target = isControlling || Visible ? 1 : faderAlphaMin_;
    const float rate = PMath::Statics::calcRateByHalfLife(target == 1 ? faderAlphaInHL_ : faderAlphaOutHL_, dt);
    // rate is the share of the gap that remains: going from 0.3 towards 1, a rate of 0.5 gives
    // 0.65.
    faderCG_->setAlpha(target + (faderCG_->alpha() - target) * rate);
}

}
