#pragma once
#include "core/ComponentEx.h"
#include "ui/input/FingerInput.h"

namespace engine {
class Camera;
}
namespace Fx {
class ParticleSystemEx;
}

namespace Sub::Fx {

// Sparks that follow a finger, or two.
class InputEffect : public ComponentEx {
public:
    static InputEffect* Instance();   // null where there is none
    static void setEnable(bool flag); // nothing where there is none

    void created() override;
    void started() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    enum class State { Setup, Idle, Dragged, Pinchied };
    static constexpr float FarthestStep = 150; // a finger that jumps farther begins anew

    void transition(State nextState);
    void follow(int effect, engine::Vector3 to);
    void restart(int effect, engine::Vector3 at);
    float distance(int effect, engine::Vector3 to) const;
    void hide();

    engine::Ref<engine::Camera> showCamera_;
    std::string prtclTemplateName_ = "Tap_particle";
    InputSystem::FingerInput fInput_{false};
    State state_ = State::Setup;
    engine::Ref<::Fx::ParticleSystemEx> particle_[2];
    int curPrtclIndex_ = 0; // that follows a single finger
    engine::Vector3 inputPos_[2];
};

}
