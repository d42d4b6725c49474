/*
 * Drives the hangar camera in two layers. The inner CtrlCore takes turning and zooming from its
 * base and adds a pan of the pivot, whose limits follow the zoom. CamCtrl then shifts and tilts
 * the camera itself when a list needs room, plays the opening zoom, and derives a short glitch
 * strength from new touches. setup must come before update, since it copies the settings into the
 * core and calls begin, which builds the ranges from them.
 */
#include "screens/hangar/CamCtrl.h"
#include "engine/Transform.h"
#include "engine/drawing/Camera.h"
#include "engine/machine/Input.h"
#include "math/Statics.h"
#include "screens/hangar/CamCtrlCore.h"
#include <cmath>

namespace Pages::Frame::Hanger {

COMPONENT(CamCtrl)

using engine::Vector2, engine::Vector3;

// Pans the point around which it turns, as far as the view is narrower than the box that is worth seeing.
class CamCtrl::CtrlCore : public CamCtrlCore {
public:
    void begin(engine::Camera* camera, engine::Transform* pivot, float distance) override {
        CamCtrlCore::begin(camera, pivot, distance);
        // The pan is counted from here and starts at zero, so another begin after a pan makes the
        // panned place the new middle.
        rotTransDefPos_ = pivot->localPosition();
        // Both limits start at zero; update sets the real ones as soon as it knows the zoom.
        posMvbl = std::make_unique<PMath::SmoothLimitedRangeMovableVector2>(Vector2(), Vector2(), posMovableOLM,
                                                                            posMovableOLM, 0.f, posSnapTL);
    }
    // Flips the pitch only. The base applies this to drags and to the speed left after a release,
    // so both turn the same way.
    Vector3 rotScaling(Vector3 src) override { return {-src.x, src.y, src.z}; }
    void updatePosMovable(float dt, std::optional<Vector2> dPos) override {
        // An empty dPos means that nothing pans: the movement is zero and the last argument is
        // true. A drag that only turns passes a zero pan instead, and so still counts as input.
        posMvbl->update(dt, dPos ? *dPos * posSpd : Vector2(), !dPos);
    }
    bool update(float dt, bool fingerIsInArea) override {
        // The base steps posMvbl through updatePosMovable and sets the pivot's rotation, so both
        // are up to date below.
        const bool isUsed = CamCtrlCore::update(dt, fingerIsInArea);
        const Vector2 pan = posMvbl->pos;
        // The pan is rotated with the pivot, so it runs along the picture and not along the axes
        // of the scene.
        camTrans->setLocalPosition(rotTransDefPos_ + camTrans->localRotation() * Vector3{pan.x, -pan.y, 0});
        // Half the height of the view at the pivot, as the zoom is 1 / tan(half the angle). With a
        // distance of 2 and a zoom of 2 it is 1; for a box of {1, 2} and an aspect of 0.5 that
        // leaves a room of {0.5, 1}.
        const float half = camPosZ / rotMvbl->pos.z;
        const Vector2 room{std::max(0.f, posMovableSize.x - half * cam->aspect()),
                           std::max(0.f, posMovableSize.y - half)};
        // The limits lie evenly around the middle and apply from the next step on. Without room
        // both are zero, which draws the pan back to the middle.
        posMvbl->Range().RangeBottom(Vector2() - room);
        posMvbl->Range().RangeTop(room);
        return isUsed;
    }

    float posSpd = 0, posSnapTL = 0;
    Vector2 posMovableSize, posMovableOLM;
    std::unique_ptr<PMath::SmoothLimitedRangeMovableVector2> posMvbl;

private:
    Vector3 rotTransDefPos_;
};

CamCtrl::CamCtrl() : ctrlCore_(std::make_unique<CtrlCore>()) {}
CamCtrl::~CamCtrl() = default;

void CamCtrl::FadeInAnim::fields(engine::Fields& f) { f("posZCurve", posZCurve); }
void CamCtrl::MoveGlitch::fields(engine::Fields& f) {
    f("fadeCurve", fadeCurve);
    f("fadeTLen", fadeTLen);
}

void CamCtrl::fields(engine::Fields& f) {
    f("body_", body_);
    f("rotTrans_", rotTrans_);
    f("rotSpd_", rotSpd_);
    f("rotHL_", rotHL_);
    f("rotSnapTL_", rotSnapTL_);
    f("posSpd_", posSpd_);
    f("posSnapTL_", posSnapTL_);
    f("fovMin_", fovMin_);
    f("fovMax_", fovMax_);
    f("fovOVLMMin_", fovOVLMMin_);
    f("fovOVLMMax_", fovOVLMMax_);
    f("pitchMin_", pitchMin_);
    f("pitchMax_", pitchMax_);
    f("pitchOVLM_", pitchOVLM_);
    f("posMovableSize_", posMovableSize_);
    f("posMovableOLM_", posMovableOLM_);
    f("posYDef_", posYDef_);
    f("posYShift_", posYShift_);
    f("posXShift_", posXShift_);
    f("feetPitch_", feetPitch_);
    f("posShiftHL_", posShiftHL_);
    f("moveGlitchPrm_", moveGlitch_);
    f("fadeInAnim_", fadeInAnim_);
}

void CamCtrl::setup(std::function<bool()> fingerIsInArea) {
    bodyTrans_ = body_->transform();
    fingerIsInArea_ = std::move(fingerIsInArea);
    // The core expects degrees, so the radians are converted: 0.043 becomes about 2.46.
    ctrlCore_->setup({.rotSpd = rotSpd_ * 57.29578f,
                      .rotHL = rotHL_,
                      .rotSnapTL = rotSnapTL_,
                      .fovMin = fovMin_,
                      .fovMax = fovMax_,
                      .fovOVLMMin = fovOVLMMin_,
                      .fovOVLMMax = fovOVLMMax_,
                      .pitchMin = pitchMin_,
                      .pitchMax = pitchMax_,
                      .pitchOVLM = pitchOVLM_});
    ctrlCore_->posSpd = posSpd_;
    ctrlCore_->posSnapTL = posSnapTL_;
    ctrlCore_->posMovableSize = posMovableSize_;
    ctrlCore_->posMovableOLM = posMovableOLM_;
    ctrlCore_->begin(body_.get(), rotTrans_.get(), std::abs(bodyTrans_->localPosition().z));
    posYRate_ = posYDef_;
    // The rotation without any tilt; update builds each tilt on it, so tilts don't add up.
    straight_ = bodyTrans_->localRotation();
}

// Needs setup first, because the range doesn't exist before begin.
const PMath::SmoothLimitedRange<Vector3>& CamCtrl::Range() const { return ctrlCore_->rotMvbl->Range(); }
Vector3 CamCtrl::LRot() const { return ctrlCore_->IsInit() ? ctrlCore_->rotMvbl->pos : Vector3(); }
float CamCtrl::MoveGlitchPow() const { return moveGlitch_.FixedVal; }
float CamCtrl::Fov() const { return ctrlCore_->Fov(); }

void CamCtrl::update(float dt, bool shiftY) {
    if (isFadeIn_) {
        fadeInAnim_.tCnt += dt;
        // Overwrites the zoom before the core's step, so the same frame shows it. Once the player
        // does something the curve stops, and the zoom goes on from where it was.
        ctrlCore_->rotMvbl->pos.z = CamCtrlCore::deg2Scale(fadeInAnim_.posZCurve.evaluate(fadeInAnim_.tCnt));
    }
    if (ctrlCore_->update(dt, fingerIsInArea_())) isFadeIn_ = false;
    const float target = shiftY ? posYShift_ : posYDef_, down = shiftY && showsFeet ? feetPitch_ : 0,
                left = PMath::Statics::calcRateByHalfLife(posShiftHL_, dt);
    // left is the share of the gap that remains after dt, which makes the speed independent of the
    // frame rate. After one half-life, a way from 0 to -0.2 stands at -0.1.
    posYRate_ = target + (posYRate_ - target) * left;
    lookedDown_ = down + (lookedDown_ - down) * left;
    bodyTrans_->setLocalRotation(straight_ * engine::Quaternion::euler({lookedDown_, 0, 0}));
    const Vector3 place = bodyTrans_->localPosition();
    // How far the shift has come, 0 to 1. With equal heights there is nothing to divide by, and
    // the sideways shift stays off too.
    const float share = posYShift_ == posYDef_ ? 0 : (posYRate_ - posYDef_) / (posYShift_ - posYDef_),
                zoom = ctrlCore_->rotMvbl->pos.z;
    // Divided by the zoom, as the view shrinks by the same factor, so the shift looks equally
    // large at each zoom: -0.1 at a zoom of 2 moves the camera by -0.05.
    bodyTrans_->setLocalPosition({posXShift_ * share / zoom, posYRate_ / zoom, place.z});
    moveGlitch_.update(dt, *ctrlCore_);
    WPos = bodyTrans_->position();
    WRot = bodyTrans_->rotation();
}

void CamCtrl::MoveGlitch::update(float dt, const CtrlCore& core) {
    const InputSystem::FingerInput& input = core.fInput;
    int count = 0;
    // A short tap puts the timer at its end, so that adding dt carries it past and the strength is
    // 0.
    if (input.IsLastTapped && input.LastTappedParam.isShortTap)
        fadeTCnt = fadeTLen;
    else if (input.IsLastDragged || input.IsLastPinched)
        count = int(engine::Input::touches().size());
    // Only an additional finger restarts the effect: 0 to 1 at the start of a drag, or 1 to 2.
    // Lifting one doesn't.
    if (count > lastTouchCnt) fadeTCnt = 0;
    lastTouchCnt = count;
    fadeTCnt += dt;
    FixedVal = fadeTCnt > fadeTLen ? 0 : fadeCurve.evaluate(fadeTCnt / fadeTLen);
}

}
