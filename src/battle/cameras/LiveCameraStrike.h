#pragma once
#include "avatar/LiveCameraUIObject.h"
#include "battle/cameras/LiveCameraCtrl.h"

class TargetBase;

// From the step of the camera that names it, the film goes on at the enemy who is nearest to her: she is seen before
// him, and her blow lands. In the battle she stays where she is.
class LiveCameraStrike : public LiveCameraUIObject {
public:
    void show(float delay, float time) override;
    void update(float dt) override;
    void fields(engine::Fields& f) override;

private:
    void turnHim();
    void stage();
    float size() const;

    engine::Ref<engine::Object> hit_; // the light of her blow
    float reach_ = 1, above_ = 0.5f;  // m from him to her, and how much higher she is
    float pitch_ = 0;                 // degrees, down to him
    float hitTime_ = 0.2f;            // s
    float time_ = 0;
    engine::Ref<TargetBase> target_;
    engine::Vector3 way_, middle_; // from her to him; his, where he was hit
    LiveCameraCtrl::Place his_;
};
