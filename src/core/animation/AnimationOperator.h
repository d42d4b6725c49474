#pragma once
#include "engine/Component.h"
#include "engine/Math.h"
#include "engine/NameId.h"
#include "engine/Stream.h"

namespace engine {
class Animator;
class ParticleSystem;
}
namespace Container {
class NodesPosHolder;
}

namespace Anim {

// Plays the numbered animations of an effect, the states "0" to "9", with its particles, and tells when they are over.
// The animators of the effect move only inside `update`, at its own speed:
//
//     effect->play(3, [this] { release(); });
//     effect->update(deltaT);              // each frame
//
// The callback may come inside `update`. It may start the next animation, and may destroy the effect.
class AnimationOperator : public engine::Component {
public:
    using Callback = std::function<void()>;

    bool play(int id, Callback callback) { return play(id, -1, std::move(callback)); }
    bool play(int id, int layerIndex, Callback callback);
    // False where there is no such state; the callback counts nevertheless.
    bool playState(engine::NameId state, int layerIndex, Callback callback);
    void setCallback(Callback callback); // without one the last one stays
    void update(float dt);
    void setTrigger(const std::string& name);

    float getLength() const; // seconds; 99999 while another animation runs than the one that was played
    engine::Vector3 getNodePosition(const std::string& name) const; // zero for an unknown name
    bool tryGetNodePosition(const std::string& name, engine::Vector3& position) const;
    bool IsRunning() const;
    float AnimationSpeed() const { return animationSpeed_; }
    void AnimationSpeed(float value) { animationSpeed_ = value; }
    float ParticleLifeTime() const { return particleLifeTime_; }
    float getParticleLifeTime(); // the longest, counted anew
    void collectAnimation();
    engine::Animator* findAnimationObject() const;
    void playParticle();

    void created() override { collectAnimation(); }
    void destroyed() override { handle_ = nullptr; }
    void fields(engine::Fields& f) override;

private:
    engine::Routine checkUpdate(engine::Observer<engine::Unit> over, engine::CancelFlag cancel);

    engine::Ref<engine::Animator> animation_;
    std::vector<engine::Ref<engine::Animator>> animatorList_;
    std::vector<engine::Ref<engine::ParticleSystem>> particleSystemAry_;
    float particleLifeTime_ = 0;
    int animationId_ = 0;
    float animationSpeed_ = 1;
    engine::Ref<Container::NodesPosHolder> nodesPosHolder_;
    bool isSetup_ = false;
    engine::Serial handle_; // waits for the end of the present animation
};

}
