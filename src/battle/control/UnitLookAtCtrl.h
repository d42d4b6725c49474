/*
 * Stores a point to look at and how fast to turn to it; setLookAt() changes the point and update()
 * does the turning.
 */
#pragma once
#include "engine/Math.h"
#include "engine/Object.h"

class UnitBase;

// Turns a character towards a point, a part of the way in each frame.
class UnitLookAtCtrl : public engine::Component {
public:
    bool EnableLookAt() const { return isEnableLookAt_; }
    void EnableLookAt(bool enable) { isEnableLookAt_ = enable; }
    void setLookAt(engine::Vector3 position) { lookAt_ = position; }
    void setLookAt(const engine::Transform* target);
    void setLookAt(const engine::Object* target);
    engine::Vector3 getLookAt() const { return lookAt_; }
    void setLerpScale(float scale) { lerpScale_ = scale; }
    float getLerpScale() const { return lerpScale_; }
    void update();

    void loaded() override;
    void eachUpdate() override;

private:
    engine::Ref<UnitBase> parentUnit_;
    bool isEnableLookAt_ = true;
    engine::Vector3 lookAt_;
    // Share of the remaining turn taken per frame, before the shot's own scale and the time scale
    // are multiplied in.
    float lerpScale_ = 0.25f;
};
