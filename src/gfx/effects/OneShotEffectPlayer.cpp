/*
 * Drives an effect's animators, clips and particle systems as one. created() pairs each animator
 * with its clip in player_, and play(), stop() and pause() then go through these players and the
 * particle systems. isPause_ remembers whether the animators stand still, so play() and stop() can
 * undo a pause first.
 */
#include "gfx/effects/OneShotEffectPlayer.h"
#include "engine/drawing/ParticleSystem.h"

COMPONENT(Common::OneShotEffectPlayer)

namespace Common {

void OneShotEffectPlayer::fields(engine::Fields& f) {
    f("animators_", animators_);
    f("clips_", clips_);
    f("particleSystems_", particleSystems_);
    f("lifeTime_", lifeTime_);
}

void OneShotEffectPlayer::created() {
    player_.clear();
    // Clips match animators by index; an animator beyond the end of clips_ gets a null clip.
    for (size_t i = 0; i < animators_.size(); i++)
        player_.emplace_back(animators_[i].get(), i < clips_.size() ? clips_[i].get() : nullptr);
    isPause_ = false;
}

void OneShotEffectPlayer::setSpeed(float speed) {
    for (const auto& animator : animators_)
        if (animator) animator->speed = speed;
}

void OneShotEffectPlayer::endPause() {
    // Without this, an effect stopped while paused would start its next play with animators at
    // speed 0.
    if (isPause_) setSpeed(1);
    isPause_ = false;
}

void OneShotEffectPlayer::play() {
    endPause();
    for (auto& player : player_) player.play();
    for (const auto& system : particleSystems_)
        if (system && system->object()->isActive()) system->play(false);
}

void OneShotEffectPlayer::stop() {
    endPause();
    for (auto& player : player_) player.stop();
    for (const auto& system : particleSystems_) {
        if (!system) continue;
        system->stop(false);
        // Stopping alone would leave particles already in the air, so they are cleared too.
        system->clear(false);
    }
}

void OneShotEffectPlayer::pause(bool isPause) {
    // EffectBody::update() may call this every frame; without the check, running systems would be
    // told to play each time.
    if (isPause == isPause_) return;
    isPause_ = isPause;
    // Resuming sets speed 1, not the speed from before the pause.
    setSpeed(isPause ? 0 : 1);
    for (auto& player : player_) player.setPause(isPause);
    for (const auto& system : particleSystems_) {
        if (!system) continue;
        if (isPause)
            system->pause();
        else
            system->play();
    }
}

bool OneShotEffectPlayer::isAliveParticle() const {
    return std::ranges::any_of(particleSystems_, [](const auto& system) { return system && system->isPlaying(); });
}

bool OneShotEffectPlayer::isAliveAnimation() const {
    return std::ranges::any_of(player_, [](const auto& player) { return player.IsPlaying(); });
}

void OneShotEffectPlayer::destroyed() {
    for (auto& player : player_) player.clear();
    for (const auto& system : particleSystems_)
        if (auto* renderer = system ? system->get<engine::ParticleRenderer>() : nullptr) renderer->setMaterial(nullptr);
}

}
