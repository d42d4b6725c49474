#pragma once
#include "engine/Component.h"
#include "engine/Ref.h"

namespace engine {
class Animator;
class ParticleSystem;
}

namespace BattleUI {

// Lets what moves below it follow the battle's clock: slowed with the last blow, and halted in a pause.
class AppTimeChecker : public engine::Component {
public:
    void started() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    std::vector<engine::Ref<engine::Animator>> animators_; // where neither is told: all below
    std::vector<engine::Ref<engine::ParticleSystem>> particles_;
    float preSpeed_ = 1;
    bool prePaused_ = false;
};

}
