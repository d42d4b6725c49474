/*
 * Takes over the camera that follows the fight, lets the player turn, zoom and pan it, and hands
 * it back as it was. CtrlCore adds the pan to the camera's position once the base class has done
 * its step. setup has to run before begin, which reads the pan's range. begin saves the battle's
 * view in SrcCam, update steps the core, and end keeps the player's view for the next begin before
 * it restores the battle's.
 */
#include "battle/photo/CameraCtrl.h"
#include "battle/Battle.h"
#include "battle/cameras/BattleCameraCtrl.h"
#include "battle/cameras/CameraAspectFovScaler.h"
#include "battle/cameras/FollowupCameraCtrl.h"
#include "engine/drawing/Camera.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"

COMPONENT(BattleSnapMode::CameraCtrl)

namespace BattleSnapMode {

using engine::Quaternion, engine::Vector2, engine::Vector3;

// Adds a pan of the point around which the camera turns.
class CameraCtrl::CtrlCore : public Pages::Frame::Hanger::CamCtrlCore {
public:
    // tgtPos has to be set before this call. The pan is worked back from where the camera stands,
    // so a view restored by CameraCtrl::begin keeps its offset: with the target at the origin, a
    // distance of 5 and no rotation, a camera at (1, 0, -5) gives a pan of (1, 0, 0).
    void begin(engine::Camera* camera, engine::Transform* transform, float distance) override {
        CamCtrlCore::begin(camera, transform, distance);
        const Vector3 size = Vector3::one() * posMovableSize, margin = Vector3::one() * posMovableOLM;
        posMvbl = std::make_unique<PMath::SmoothLimitedRangeMovableVector3>(-size, size, margin, margin, 0.f, 1.f);
        posMvbl->pos = camTrans->position() - tgtPos - camTrans->localRotation() * Vector3{0, 0, -camPosZ};
    }
    bool update(float dt, bool fingerIsInArea) override {
        const bool isUsed = CamCtrlCore::update(dt, fingerIsInArea);
        camTrans->setPosition(tgtPos + camTrans->localRotation() * Vector3{0, 0, -camPosZ} + posMvbl->pos);
        return isUsed;
    }
    void updatePosMovable(float dt, std::optional<Vector2> dPos) override {
        if (!dPos) return posMvbl->update(dt, {}, true);
        // The drag is negated, so the centre goes against the finger, and is turned into the
        // view's axes; the angles go from radians to degrees. In an unturned view a drag of (10,
        // 0) at speed 0.08 gives (-0.8, 0, 0).
        const Quaternion view = Quaternion::euler(Vector3{rotMvbl->pos.x, rotMvbl->pos.y, 0} * 57.29578f);
        posMvbl->update(dt, view * Vector3{-dPos->x, -dPos->y, 0} * posSpd, false);
    }

    Vector3 tgtPos;
    float posSpd = 0, posMovableSize = 0, posMovableOLM = 0;
    std::unique_ptr<PMath::SmoothLimitedRangeMovableVector3> posMvbl;
};

// Defined here, where CtrlCore is complete, since unique_ptr needs the full type to delete it.
CameraCtrl::CameraCtrl() : ctrlCore_(std::make_unique<CtrlCore>()) {}
CameraCtrl::~CameraCtrl() = default;

void CameraCtrl::fields(engine::Fields& f) {
    f("ptrInChkr_", ptrInChkr_);
    f("fovMax_", fovMax_);
    f("fovMin_", fovMin_);
    f("fovOVLMMax_", fovOVLMMax_);
    f("fovOVLMMin_", fovOVLMMin_);
    f("rotSpd_", rotSpd_);
    f("posSpd_", posSpd_);
    f("posMovableSize_", posMovableSize_);
    f("posMovableOLM_", posMovableOLM_);
}

void CameraCtrl::setup() {
    ctrlCore_->setup({.rotSpd = rotSpd_,
                      .rotHL = 0.1f,
                      .rotSnapTL = 1,
                      .fovMin = fovMin_,
                      .fovMax = fovMax_,
                      .fovOVLMMin = fovOVLMMin_,
                      .fovOVLMMax = fovOVLMMax_,
                      .pitchMin = -80,
                      .pitchMax = 80,
                      .pitchOVLM = 5});
    ctrlCore_->posSpd = posSpd_;
    ctrlCore_->posMovableSize = posMovableSize_;
    ctrlCore_->posMovableOLM = posMovableOLM_;
}

void CameraCtrl::begin() {
    engine::Object* object = Battle::Instance()->FollowupCam()->object();
    SrcCam = {.CamBody = object->get<engine::Camera>(),
              .CamTrans = object->transform(),
              .BtlCamCtrl = object->get<::BattleCameraCtrl>(),
              .Scaler = object->get<::CameraAspectFovScaler>()};
    SrcCam.Fov = SrcCam.CamBody->fieldOfView();
    SrcCam.CamPosZ = SrcCam.BtlCamCtrl->CameraDist();
    const Vector3 eye = SrcCam.Pos = SrcCam.CamTrans->position();
    SrcCam.Rot = SrcCam.CamTrans->rotation();
    // The centre lies on the line towards the look-at position, but at the camera's own distance:
    // from the origin towards (0, 0, 10) at distance 4 it is (0, 0, 4).
    SrcCam.TgtPos = eye + (SrcCam.BtlCamCtrl->getLookAtPosition() - eye).normalized() * SrcCam.CamPosZ;
    SrcCam.BtlCamCtrl->setEnabled(false);
    if (SrcCam.Scaler) SrcCam.Scaler->setEnabled(false);
    ctrlCore_->tgtPos = SrcCam.TgtPos;
    // SrcCam already holds the battle's values, so the live camera may be overwritten. This has to
    // precede the core's begin, which derives the pan from the transform.
    if (lastCamData_) {
        SrcCam.CamBody->setFieldOfView(lastCamData_->fov);
        SrcCam.CamTrans->setPosition(lastCamData_->pos);
        SrcCam.CamTrans->setRotation(lastCamData_->rot);
    }
    ctrlCore_->begin(SrcCam.CamBody, SrcCam.CamTrans, SrcCam.CamPosZ);
}

void CameraCtrl::update(float dt) {
    if (ctrlCore_->IsInit()) ctrlCore_->update(dt, ptrInChkr_ && ptrInChkr_->IsPointerInside());
}

void CameraCtrl::end() {
    if (!SrcCam.CamBody) return;
    // Read before the lines below put the battle's view back.
    lastCamData_ = {SrcCam.CamBody->fieldOfView(), SrcCam.CamTrans->position(), SrcCam.CamTrans->rotation()};
    SrcCam.CamBody->setFieldOfView(SrcCam.Fov);
    SrcCam.CamTrans->setPosition(SrcCam.Pos); // the fight goes on as it was seen before
    SrcCam.CamTrans->setRotation(SrcCam.Rot);
    if (SrcCam.Scaler) SrcCam.Scaler->setEnabled(true);
    if (SrcCam.BtlCamCtrl) SrcCam.BtlCamCtrl->setEnabled(true);
}

void CameraCtrl::stopMovement() {
    // The two movables are there only once the core has begun.
    if (!ctrlCore_->IsInit()) return;
    ctrlCore_->rotMvbl->Speed({});
    ctrlCore_->posMvbl->Speed({});
}

Vector3 CameraCtrl::CenterPos() const {
    return SrcCam.TgtPos + (ctrlCore_->IsInit() ? ctrlCore_->posMvbl->pos : Vector3());
}
bool CameraCtrl::IsControlling() const { return ctrlCore_->fInput.IsLastDragged; }
float CameraCtrl::Fov() const { return ctrlCore_->Fov(); }
float CameraCtrl::Rolling() const { return ctrlCore_->rolling; }
void CameraCtrl::Rolling(float angle) { ctrlCore_->rolling = angle; }

}
