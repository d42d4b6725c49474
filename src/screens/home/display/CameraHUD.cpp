/*
 * Shows the state of a camera as a finder display: rulers, numbers, handles for dragging and
 * pinching, and the marks on characters. Root::update takes a View, works out how far the camera
 * has turned since the last call and passes the values on to the parts. The handles fade through
 * HandleBase, whose updateCore tells them when they are gone and needn't be placed. lastCamRot_
 * links one call to the next, so it is renewed at the very end.
 */
#include "screens/home/display/CameraHUD.h"
#include "engine/RectTransform.h"
#include "engine/animation/Animator.h"
#include "engine/drawing/Camera.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/Image.h"
#include "math/Statics.h"
#include "screens/home/display/AvatarTracker.h"
#include "screens/home/scene/ScenarioPlayerHome.h"
#include "ui/text/NumericText.h"
#include <cmath>

namespace Pages::Frame::HomeTop::CameraHUD {

using engine::Quaternion, engine::Vector2, engine::Vector3;
using PMath::Statics;

COMPONENT(Root)
COMPONENT(Ruler)
COMPONENT(DragHandle)
COMPONENT(PinchHandle)

static float approach(float from, float to, float halfLife, float dt) {
    // The rate is the share of the gap that is left after dt: at 0.5, a step from 0 towards 1
    // gives 0.5 and the next one 0.75.
    return to + (from - to) * Statics::calcRateByHalfLife(halfLife, dt);
}

// --- rulers

void Ruler::fields(engine::Fields& f) {
    f("direction_", direction_);
    f("loopWidth_", loopWidth_);
    f("body_", body_);
    f("cursor_", cursor_);
    f("inverse_", inverse_);
    f("bodyShiftRate", bodyShiftRate);
    f("shakeShiftRate", shakeShiftRate);
}

void Ruler::set(const View::Range& range) {
    min = range.min;
    max = range.max;
    value = range.value;
    shakeOfs = range.shakeOfs;
    update();
}

void Ruler::update() {
    const int axis = direction_ == Direction::Horizontal ? 0 : 1;
    if (body_) {
        // With a loopWidth_ of 100 and a rate of 2, a value of 30 gives -60, which wraps to 40.
        // The body jumps by a whole loop instead of running out.
        const float shift = Statics::wrap(-value * bodyShiftRate, -loopWidth_ / 2, loopWidth_ / 2);
        Vector2 at = body_->anchoredPosition();
        at[axis] = inverse_ ? 1 - shift : shift;
        body_->setAnchoredPosition(at);
    }
    if (!cursor_) return;
    // A range without width puts the cursor in the middle instead of dividing by 0. A value of 5
    // in 0 to 20 gives 0.25, or 0.75 when inverse. The shake moves the cursor but not the body.
    const float rate = (min < max ? (value - min) / (max - min) : 0.5f) + shakeOfs * shakeShiftRate;
    Vector2 low = cursor_->anchorMin(), high = cursor_->anchorMax();
    low[axis] = high[axis] = inverse_ ? 1 - rate : rate;
    cursor_->setAnchorMin(low);
    cursor_->setAnchorMax(high);
}

// --- handles

void HandleBase::fields(engine::Fields& f) {
    f("rootCG_", rootCG_);
    f("aFadeInHL_", aFadeInHL_);
    f("aFadeOutHL_", aFadeOutHL_);
    f("aFadeOutTLen_", aFadeOutTLen_);
}

void HandleBase::setVis(bool vis) {
    if (std::exchange(visible_, vis) != vis) stateTCnt_ = 0;
}

bool HandleBase::updateCore(float dt) {
    stateTCnt_ += dt;
    // Easing only nears 0, so after aFadeOutTLen_ the alpha is set to 0 outright and the false
    // below ends the work of the derived update.
    const bool isOver = !visible_ && stateTCnt_ > aFadeOutTLen_;
    if (rootCG_)
        rootCG_->setAlpha(
            isOver ? 0 : approach(rootCG_->alpha(), visible_ ? 1 : 0, visible_ ? aFadeInHL_ : aFadeOutHL_, dt));
    return !isOver;
}

void DragHandle::fields(engine::Fields& f) {
    HandleBase::fields(f);
    f("posFadeCrv_", posFadeCrv_);
    f("posFadeTLen_", posFadeTLen_);
    f("frame_", frame_);
    f("frmScCrv_", frmScCrv_);
    f("frmScMin_", frmScMin_);
    f("frmScMax_", frmScMax_);
    f("frmFadeInSc_", frmFadeInSc_);
    f("icon_", icon_);
    f("iconFadeInOmg_", iconFadeInOmg_);
    f("iconFadeInCrv_", iconFadeInCrv_);
    f("iconFadeInTLen_", iconFadeInTLen_);
    f("iconOmgRate_", iconOmgRate_);
}

void DragHandle::created() { rtt_.emplace(rectTransform()); }
void DragHandle::parentChanged() {
    if (rtt_) rtt_->reset(rectTransform());
}

void DragHandle::update(float dt, float camDeltaTheta) {
    if (!updateCore(dt) || !rtt_ || !rtt_->IsEnable()) return;
    float omega = camDeltaTheta / dt;
    if (stateTCnt_ < iconFadeInTLen_) omega += (iconFadeInOmg_ - omega) * iconFadeInCrv_.evaluate(stateTCnt_);
    iconRot_ += omega * iconOmgRate_ * dt;
    if (icon_) icon_->setLocalAngles({0, 0, iconRot_});
    // Comes before dstPos is converted, since the frame needs the way from the drag's start to its
    // end.
    transform()->setPosition(rtt_->screenToWorld(srcPos));
    Vector2 to = rtt_->screenToLocal(dstPos);
    if (!visible_) {
        const bool isFading = stateTCnt_ < posFadeTLen_;
        // While hiding, the frame shrinks to a length of 1 pointing down. It starts from the last
        // points, as Root writes new ones only while the handle is shown. A length of 1 instead of
        // 0 keeps the angle defined.
        to = engine::lerpUnclamped(to, Vector2{0, -1}, isFading ? posFadeCrv_.evaluate(stateTCnt_ / posFadeTLen_) : 1);
    }
    if (!frame_) return;
    const float length = to.length();
    const float scale = frmScMax_ + (frmScMin_ - frmScMax_) * frmScCrv_.evaluate(std::min(length, 700.f));
    // The scale below multiplies the length again, so it is divided out here: 300 at a scale of
    // 1.5 is set as 200 and drawn as 300. Only the thickness follows the scale.
    frame_->setSizeDelta({frame_->sizeDelta().x, length / scale});
    frame_->setLocalScale({scale, scale, 1});
    frame_->setLocalAngles({0, 0, std::atan2(to.y, to.x) * Statics::ToDegrees + 90});
}

void PinchHandle::fields(engine::Fields& f) {
    HandleBase::fields(f);
    f("limitMark_", limitMark_);
    f("lmMkFadeInHL_", lmMkFadeInHL_);
    f("lmMkFadeOutHL_", lmMkFadeOutHL_);
    f("pinchFadeInHL_", pinchFadeInHL_);
    f("pinchFadeOutHL_", pinchFadeOutHL_);
    f("innerRoot_", innerRoot_);
    f("outerRoot_", outerRoot_);
    f("outerCG_", outerCG_);
    f("pinchShiftRate_", pinchShiftRate_);
    f("outerHideRange_", outerHideRange_);
}

void PinchHandle::setVis(bool vis) {
    // Has to come before the base call, which overwrites visible_.
    if (vis && !visible_) scaleFadeRate_ = 0;
    HandleBase::setVis(vis);
}

void PinchHandle::update(float dt, float camFovRate, float pinchScale) {
    if (!updateCore(dt)) return;
    // The logarithm treats both directions alike: 1 gives 0, while 2 and 0.5 give equal shifts of
    // opposite sign. After the pinch the last shift is kept, and scaleFadeRate_ eases it to 0.
    if (visible_) lastShiftVal_ = std::log(pinchScale) * pinchShiftRate_;
    scaleFadeRate_ = approach(scaleFadeRate_, visible_ ? 1 : 0, visible_ ? pinchFadeInHL_ : pinchFadeOutHL_, dt);
    const float shift = lastShiftVal_ * scaleFadeRate_;
    if (outerCG_) outerCG_->setAlpha(std::min(std::abs(shift) / outerHideRange_, 1.f));
    if (innerRoot_) innerRoot_->setSizeDelta({shift, 0});
    if (outerRoot_) outerRoot_->setSizeDelta({-shift, 0});
    if (!limitMark_) return;
    const bool isAtEnd = camFovRate < 0.01f || camFovRate > 0.99f;
    const engine::Colour colour = limitMark_->colour();
    limitMark_->setColour(
        colour.withAlpha(approach(colour.a, isAtEnd ? 1 : 0, isAtEnd ? lmMkFadeInHL_ : lmMkFadeOutHL_, dt)));
}

// --- all of it

void Root::fields(engine::Fields& f) {
    f("mainAnim_", mainAnim_, "Panel; CamChange");
    f("dragHandle_", dragHandle_);
    f("pinchHandle_", pinchHandle_);
    f("yawRuler_", yawRuler_);
    f("pitchRuler_", pitchRuler_);
    f("heightRuler_", heightRuler_);
    f("fovRuler_", fovRuler_);
    f("lblX_", lblX_);
    f("lblY_", lblY_);
    f("lblZ_", lblZ_);
    f("lblYaw_", lblYaw_);
    f("lblPitch_", lblPitch_);
    f("lblZoom_", lblZoom_);
    f("avtTrc_", avtTrc_);
    f("forceStop", forceStop);
    f("forceHide", forceHide);
}

void Root::setup(Scenario::ScenarioPlayerHome* scenarioPlayer) {
    scenarioPlayer_ = scenarioPlayer;
    if (avtTrc_) avtTrc_->setup(this);
}

void Root::refreshCamStateCache() {
    if (camera_) lastCamRot_ = camera_->transform()->rotation();
}

void Root::update(float dt, const View& view) {
    if (forceStop) return;
    const bool vis = view.vis && !forceHide;
    if (std::exchange(visible_, vis) != vis && vis) refreshCamStateCache();
    if (camera_ != view.camera) {
        const bool isFirst = !camera_;
        camera_ = view.camera;
        // Otherwise the jump from one camera to the other would count as a turn and spin the drag
        // icon.
        refreshCamStateCache();
        if (!isFirst && mainAnim_) mainAnim_->play("CamChange");
    }
    if (!camera_) return;
    const engine::Transform& at = *camera_->transform();
    if (dragHandle_) {
        const bool isShown = visible_ && view.isDragged && !view.isPinching;
        dragHandle_->setVis(isShown);
        if (isShown) {
            dragHandle_->srcPos = view.dragSrcPos;
            dragHandle_->dstPos = view.dragDstPos;
        }
        // w is the cosine of half the angle turned, so 0.99985 gives about 0.035 radians, or 2
        // degrees. Rounding can push w past 1, where acos has no result, hence the clamp.
        const Quaternion turned = lastCamRot_.inverse() * at.rotation();
        dragHandle_->update(dt, 2 * std::acos(std::clamp(turned.w, -1.f, 1.f)));
    }
    if (pinchHandle_) {
        pinchHandle_->setVis(visible_ && view.isPinching);
        pinchHandle_->update(dt, (view.fov.value - view.fov.min) / (view.fov.max - view.fov.min), view.pinchScale);
    }
    for (const auto& [ruler, range] : {std::pair(yawRuler_, &view.yaw), std::pair(pitchRuler_, &view.pitch),
                                       std::pair(heightRuler_, &view.height), std::pair(fovRuler_, &view.fov)})
        if (ruler) ruler->set(*range);
    showNumbers(view);
    // Runs before IsCompletelyHidden is renewed, so the marks go by the state of the call before.
    // That state comes from the animator and not from visible_, so they stay while the panel is
    // still on its way out.
    if (avtTrc_) avtTrc_->update(dt, *camera_, scenarioPlayer_ ? &scenarioPlayer_->AvatarModels() : nullptr);
    if (mainAnim_) {
        mainAnim_->setFlag("Visible", visible_);
        IsCompletelyHidden = mainAnim_->current().is("Hidden");
    }
    refreshCamStateCache();
}

// They look like the numbers of a real camera.
void Root::showNumbers(const View& view) {
    const auto show = [](const engine::Ref<::UI::NumericText::Root>& label, float value) {
        if (label) label->setValue(value, true);
    };
    // Wrapping keeps the number from 0 to below 1000: an x of 500 gives 427, and -4000 gives -23,
    // shown as 977.
    show(lblX_, Statics::wrap(view.posXY.x * 0.1f + 377, 0.f, 1000.f));
    show(lblY_, Statics::wrap(view.posXY.y * 0.1f + 842, 0.f, 1000.f));
    show(lblZ_, Statics::wrap(view.height.value * 0.1f + 124, 0.f, 1000.f));
    show(lblYaw_, std::max(0.f, Statics::normalizeDegree(view.yaw.value) + 180));
    show(lblPitch_, std::max(0.f, view.pitch.value + 90));
    const View::Range& fov = view.fov;
    // Goes by the inverse of the field of view. In a range of 20 to 60, a value of 30 gives (2 -
    // 1) / (3 - 1) = 0.5 and shows 42.5, between 15 at the widest and 70 at the narrowest.
    const float reach = fov.max > fov.min ? (fov.max / fov.value - 1) / (fov.max / fov.min - 1) : 0.5f;
    show(lblZoom_, fov.max > fov.min ? 15 + 55 * reach : 15);
}

}
