#pragma once
#include "engine/Component.h"
#include "engine/Subscription.h"

namespace engine {
class Animator;
}

namespace Anim {

// Switches the animator beside it off, two frames after it has entered the state of this name.
class AnimatorStopper : public engine::Component {
public:
    void stop() { handle_ = nullptr; } // the watch, not the animator

    void created() override;
    void enabled() override;
    void disabled() override { stop(); }
    void fields(engine::Fields& f) override;

private:
    std::string stateName_ = "end";
    engine::Ref<engine::Animator> animator_;
    engine::Serial handle_;
};

}
