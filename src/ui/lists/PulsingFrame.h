#pragma once
#include "core/ComponentEx.h"
#include "engine/Curve.h"

namespace Sub::UI {

// Shows itself with a flash that settles into a pulse for as long as it stands. Its object is inactive while hidden.
class PulsingFrame : public ComponentEx {
public:
    static constexpr float FADE_IN_TIME_LENGTH = 0.7f; // the way out takes as long
    enum class State { Idle, Hidden, FadeIn, FadeOut };

    void setVisible(bool visible, bool isImmediate = false); // before it is created: remembered
    bool IsVisible() const { return state_ == State::Idle || state_ == State::FadeIn; }

    void created() override;
    void eachUpdate() override;

protected:
    virtual void show(float pulse) = 0;
    virtual float pulse() const = 0;                                                 // now
    virtual float fadeOutSource() const { return 1; }                                // what it fades out from
    static float curveAt(const engine::Curve& curve, float timeLength, float delay); // of the running game time

private:
    void transition(State next);

    State state_ = State::Hidden, firstState_ = State::Idle;
    float stateTimeCount_ = 0, fadingOutSrc_ = 1;
    bool isInitialized_ = false;
};

}
