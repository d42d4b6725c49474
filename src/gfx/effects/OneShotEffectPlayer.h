#pragma once
#include "core/ComponentEx.h"
#include "core/animation/AnimationClipPlayer.h"

namespace engine {
class ParticleSystem;
}

namespace Common {

// Plays the particle systems and clips of one effect together.
class OneShotEffectPlayer : public ComponentEx {
public:
    float LifeTime() const { return lifeTime_; } // seconds
    bool HasParticleSystem() const { return !particleSystems_.empty(); }

    void play(); // from the beginning
    void stop(); // nothing of it stays
    void pause(bool isPause);
    bool IsPlaying() const { return isAliveParticle() || isAliveAnimation(); }
    bool isAliveParticle() const;
    bool isAliveAnimation() const;

    void created() override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    void setSpeed(float speed);
    void endPause();

    std::vector<engine::Ref<engine::Animator>> animators_;
    std::vector<engine::Ref<engine::AnimationClip>> clips_; // one for each animator
    std::vector<engine::Ref<engine::ParticleSystem>> particleSystems_;
    float lifeTime_ = 0;
    std::vector<Core::Anim::AnimationClipPlayer> player_;
    bool isPause_ = false;
};

}
