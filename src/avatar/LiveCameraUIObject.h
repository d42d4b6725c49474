#pragma once
#include "base/Hash.h"
#include "core/ComponentEx.h"

// A picture of a special attack's model, which a step of its camera shows for a while.
class LiveCameraUIObject : public ComponentEx {
public:
    void setup(engine::Transform* originParent); // where it belongs
    base::Hash Key() const { return key_; }
    bool IsRunning() const { return timeCnt_ < time_; }
    virtual void show(float delay, float time);
    virtual void update(float dt);
    void end(); // back to where it belongs

    void fields(engine::Fields& f) override;

private:
    std::string keyName_; // "": the object's name
    engine::Ref<engine::Transform> originParent_;
    base::Hash key_;
    float delay_ = 0, time_ = 0, delayTimeCnt_ = 0, timeCnt_ = 0;
};
