#include "battle/hud/AppTimeChecker.h"
#include "core/time/AppTime.h"
#include "engine/Object.h"
#include "engine/animation/Animator.h"
#include "engine/drawing/ParticleSystem.h"

COMPONENT(BattleUI::AppTimeChecker)

namespace BattleUI {

using Common::AppTime;

void AppTimeChecker::fields(engine::Fields& f) {
    f("animators_", animators_);
    f("particles_", particles_);
}

void AppTimeChecker::started() {
    if (!animators_.empty() || !particles_.empty()) return;
    for (auto* animator : object()->getAllInChildren<engine::Animator>(true)) animators_.push_back(animator);
    for (auto* particles : object()->getAllInChildren<engine::ParticleSystem>(true)) particles_.push_back(particles);
}

void AppTimeChecker::eachUpdate() {
    const float speed = AppTime::TimeScale();
    if (std::exchange(preSpeed_, speed) != speed)
        for (const auto& animator : animators_)
            if (animator) animator->speed = speed;
    const bool isPaused = AppTime::Instance()->IsPause();
    if (std::exchange(prePaused_, isPaused) == isPaused) return;
    for (const auto& particles : particles_)
        if (particles) isPaused ? particles->pause() : particles->play();
}

}
