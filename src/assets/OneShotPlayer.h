#pragma once
#include "core/ComponentEx.h"
#include "core/animation/AnimationOperator.h"

namespace Anim {

// Plays single animations of a copy of an object template, which is hidden in between.
class OneShotPlayer : public ComponentEx {
public:
    using Callback = AnimationOperator::Callback;

    bool setup(const std::string& name);
    engine::Stream<engine::Unit> setupAsync(const std::string& name);
    void play(Callback callback) { play("", std::move(callback)); }
    void play(const std::string& name, Callback callback); // without a copy the callback comes at once
    void stop();
    void update(float dt);
    void setTrigger(const std::string& name);
    void clear();
    bool IsRunning() const { return animationOperator_ && animationOperator_->IsRunning(); }

    void created() override;

private:
    void make(const engine::Ref<engine::Object>& original, const std::string& name);
    void show(bool on);

    engine::Ref<engine::Object> root_; // its own object, or the copy
    engine::Ref<AnimationOperator> animationOperator_;
    std::string name_;
};

}
