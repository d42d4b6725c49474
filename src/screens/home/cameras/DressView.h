#pragma once
#include "screens/home/cameras/CameraCtrl.h"

namespace engine {
class Animator;
}

namespace Pages::Frame::HomeTop::CameraCtrl {

// Goes around a character who is being dressed, and up and down; how far, depends on the player's level. It steps aside
// by itself for those who come in.
class DressView : public Base {
public:
    static constexpr float AVOID_ENT_MAX_T = 2; // seconds
    static constexpr int REGULATION_UNLOCK_UNDER_LV = 10, REGULATION_UNLOCK_OVER_LV = 30;
    static constexpr float MINI_CHARA_PITCH_PRM0 = -0.3f, MINI_CHARA_PITCH_PRM1 = 0.73f;

    // Its flight: along the circle and in height, in metres. It speeds up and slows down gently.
    struct HoverXY {
        engine::Vector2 ctrlDir = {}, pos = {}, v = {}; // what is wanted, each -1 to 1
        engine::Vector2 maxV, a;
        float minY, maxY, aMaxHL, aResHL, tgtPosHL;

        void reset() { ctrlDir = pos = v = {}; }
        void update(float dt);
    };

    void avoidEntrance() { avoidEntranceT_ = AVOID_ENT_MAX_T; }
    float height2Pitch(float h) const; // radians
    void resetCamera() override;
    void setFocusAvatar(base::Hash actId) override;
    void updateCameraHUD(float dt, CameraHUD::Root& hud) override;
    float MinFov() const override { return currentMinFov_; }
    float MaxFov() const override { return currentMaxFov_; }
    float MaxY() const;
    float MinY() const;
    float AvoidDirY() const;

    void started() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Vector2 stepAside(engine::Vector2 control) const;
    float height() const; // above where it stood

    engine::Ref<engine::Animator> mainAnim_;
    engine::Vector2 maxV_{2.5f, 1.3f}, a_{6, 4};
    float aMaxHL_ = 0.05f, aResHL_ = 0.17f, tgtPosHL_ = 3.14f;
    float maxYBgn_ = 0.63f, maxYEnd_ = 0.68f, minYBgn_ = -0.34f, minYEnd_ = -0.8f; // at the lowest and highest level
    float hPitchRate_ = 0.795f, maxFov_ = 70, minFov_ = 40;
    engine::Vector2 ctrlRate_{0.15f, 0.06f};

    std::optional<HoverXY> hoverXY_;
    float defR_ = 0, defPitch_ = 0, defYaw_ = 0; // how it stood at first
    engine::Vector3 defCenter_;
    float avoidDirY_ = 0;
    PMath::SmoothLinedSamplerFloat ctrlYSmth_{5}, ctrlXSmth_{5};
    int useCamBootupAnim_ = 10; // frames
    float avoidEntranceT_ = 0;
    bool isMiniChara_ = false;
};

}
