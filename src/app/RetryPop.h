#pragma once
#include "engine/Component.h"
#include "engine/Math.h"

// A marker that hops, once a second.
class RetryPop : public engine::Component {
public:
    void started() override;
    void eachUpdate() override;

private:
    static constexpr float hight = 16, loopTime = 1;
    engine::Vector3 startPos_;
    float dt_ = 0;
};
