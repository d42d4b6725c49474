#pragma once
#include "core/ComponentEx.h"
#include "screens/hangar/CamCtrlCore.h"

class BattleCameraCtrl;
class CameraAspectFovScaler;
namespace UI {
class UIGraphicPointerInsideChecker;
}

namespace BattleSnapMode {

// Borrows the battle's camera and lets the player move it freely around what it looked at.
class CameraCtrl : public ComponentEx {
public:
    struct SrcCamInfo { // as it was when photo mode began
        engine::Ref<engine::Camera> CamBody;
        engine::Ref<engine::Transform> CamTrans;
        engine::Ref<::BattleCameraCtrl> BtlCamCtrl;
        engine::Ref<::CameraAspectFovScaler> Scaler; // would set the field of view in each frame
        float Fov = 0, CamPosZ = 0;
        engine::Vector3 TgtPos, Pos;
        engine::Quaternion Rot;
    } SrcCam;

    CameraCtrl();
    ~CameraCtrl() override;
    void setup();
    void begin();
    void update(float dt);
    void end();
    void clearCache() { lastCamData_.reset(); } // the next time it begins at the battle's view
    void stopMovement();

    engine::Vector3 CenterPos() const; // around which it turns
    bool IsControlling() const;
    float Fov() const;
    float Rolling() const; // radians
    void Rolling(float angle);

    void fields(engine::Fields& f) override;

private:
    class CtrlCore;
    struct LastCamData {
        float fov = 0;
        engine::Vector3 pos;
        engine::Quaternion rot;
    };
    engine::Ref<::UI::UIGraphicPointerInsideChecker> ptrInChkr_;
    float fovMax_ = 110, fovMin_ = 10, fovOVLMMax_ = 10, fovOVLMMin_ = 2;
    float rotSpd_ = 300, posSpd_ = 0.08f, posMovableSize_ = 10, posMovableOLM_ = 1.5f;
    std::unique_ptr<CtrlCore> ctrlCore_;
    std::optional<LastCamData> lastCamData_;
};

}
