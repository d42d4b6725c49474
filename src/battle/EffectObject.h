#pragma once
#include "core/animation/AnimationOperator.h"

// An effect that plays its numbered animations, also after a while. Its owner moves it on.
class EffectObject : public engine::Component {
public:
    using Callback = Anim::AnimationOperator::Callback;

    bool play(int id, Callback callback) { return play(id, -1, std::move(callback)); }
    bool play(int id, int layerIndex, Callback callback);
    // False, and nothing changes, while another one waits.
    bool play(int id, int layerIndex, float delay, Callback callback);
    void toEnd(int id, int layerIndex); // shows the animation's last picture
    void update(float dt);
    bool IsRunning() const;

    void fields(engine::Fields& f) override;

private:
    struct Delayed {
        int id, layerIndex;
        float delay;
        Callback callback;
    };

    engine::Ref<Anim::AnimationOperator> operator_;
    std::optional<Delayed> delayed_;
    float delayTimeCount_ = 0;
};
