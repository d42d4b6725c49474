#pragma once
#include "core/ComponentEx.h"
#include "engine/drawing/Camera.h"

namespace Pages::Frame::GachaTop::SubPages::GachaView {
class CameraShifter;
}

namespace Pages::Frame::HomeTop::CameraCtrl {

class Base;

// On the camera that draws what a flat mirror shows of another camera's view. The mirror itself isn't in that picture.
class MirrorCamera : public ComponentEx, public engine::CameraHooks {
public:
    using CameraShifter = GachaTop::SubPages::GachaView::CameraShifter;

    bool isValid = false; // the mirror is in use

    void setCamShifter(CameraShifter* camShifter) { camShifter_ = camShifter; }
    void eachLateUpdate() override;
    void beforeCulling() override;
    void beforeRender() override { engine::Camera::setInvertCulling(true); } // left and right are changed
    void afterRender() override { engine::Camera::setInvertCulling(false); }
    bool keepsPicture() const override { return false; }
    void fields(engine::Fields& f) override;

    static engine::Quaternion makeQuaByElemental(engine::Vector3 up, engine::Vector3 forward, engine::Vector3 toUp,
                                                 engine::Vector3 toForward);

private:
    engine::Ref<engine::Camera> orgCamera_, myCamera_;
    engine::Ref<engine::Transform> mirrorTrans_;
    engine::Vector3 mirrorDir_{1, 0, 0}; // out of the mirror
    engine::Ref<CameraShifter> camShifter_;
};

// Switches a camera for effects on while another one is there.
class FxCamera : public ComponentEx {
public:
    void eachLateUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<Base> srcCam_;
    engine::Ref<engine::Camera> dstCam_;
};

}
