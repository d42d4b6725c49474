#pragma once
#include "engine/Stream.h"
#include "scenario/stage/NodeManager.h"

namespace engine {
class Camera;
}
namespace Scenario {
class ScenarioPlayer;
}

namespace PageCommon {

class TheaterStageCameraCtrl;

// The stage of a scripted scene: its nodes, its cameras, and what these do to their picture.
class TheaterStage : public NodeManager {
public:
    using CameraList = std::vector<engine::Ref<engine::Camera>>;

    void setup(Scenario::ScenarioPlayer* player);
    Scenario::ScenarioPlayer* Player() const { return player_; }
    void Player(Scenario::ScenarioPlayer* player) { player_ = player; }
    const CameraList& Camera() const { return camera_; }
    engine::Camera* BgCamera() const { return bgCamera_; }
    engine::Camera* EffectCamera() const { return effectCamera_; }
    const std::vector<engine::Ref<TheaterStageCameraCtrl>>& CameraCtrlList() const { return camCtrl_; }
    TheaterStageCameraCtrl* cameraCtrl() const; // of the first camera that is there; or null

    void setCameraFov(float fov);
    void setBgCameraFov(float fov);
    void setCameraDepthSort(int index); // to the front; the others keep their order
    void setCameraActive(bool active);
    bool setCameraActive(int index);                           // this main camera alone. False: there is none
    engine::Stream<engine::Unit> setPostEffect(base::Hash id); // a row of "scenario_posteffect"

    void fields(engine::Fields& f) override;

private:
    std::vector<engine::Ref<TheaterStageCameraCtrl>> camCtrl_;
    CameraList camera_;
    engine::Ref<engine::Camera> bgCamera_, effectCamera_, postEffectCamera_;
    Scenario::ScenarioPlayer* player_ = nullptr; // sets the stage up, and outlives it
};

// Moves a camera of the stage; home and scenes have their own.
class TheaterStageCameraCtrl : public ComponentEx {
public:
    virtual void resetCamera() = 0;
    virtual void setup(TheaterStage* stage) { parent_ = stage; }
    engine::Camera* Camera() const { return camera_; }
    engine::Transform* LookatObj() const { return lookatObj_; }
    TheaterStage* Parent() const { return parent_; }
    void Parent(TheaterStage* stage) { parent_ = stage; }
    bool FingerIsInArea() const { return fingerIsInArea && fingerIsInArea(); }

    std::function<bool()> fingerIsInArea; // its owner's

    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Camera> camera_;
    engine::Ref<engine::Transform> lookatObj_;
    engine::Ref<TheaterStage> parent_;
};

}
