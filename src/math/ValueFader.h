#pragma once
#include "core/FSMBase.h"

namespace PMath {

// A ratio that rises to 1, holds, and falls back to 0, each over a time of its own.
class ValueFader {
public:
    class Fader {
    public:
        Fader() { clear(); }
        void clear();
        void play(float fadein, float waitTime, float fadeout); // from where it stands
        void update();
        bool IsRunning() const { return isRunning_; }
        void IsRunning(bool value) { isRunning_ = value; }
        float Ratio() const { return ratio_; }
        void Ratio(float value) { ratio_ = value; }

        int onIdle(int signal);
        int onFadeIn(int signal);
        int onWait(int signal);
        int onFadeOut(int signal);
        bool onFade(); // lets time pass; is there any left?

    private:
        template <auto State>
        void go() {
            state.transition(StateMachineBase::FSMBase::state<State>(this));
        }

        float waitTime = 1, fadeinInterval = 1, fadeoutInterval = 1;
        float currentTime = 0; // left in this phase
        float lastRatio = 0, fadeRange = 1;
        StateMachineBase::FSMBase state;
        bool isRunning_ = false;
        float ratio_ = 0;
    };

    void update() { fader_.update(); }
    void clear() { fader_.clear(); }
    void play(float fadeinInterval, float waitInterval, float fadeoutInterval) {
        fader_.play(fadeinInterval, waitInterval, fadeoutInterval);
    }
    float Ratio() const { return fader_.Ratio(); }
    void Ratio(float value) { fader_.Ratio(value); }
    bool IsRunning() const { return fader_.IsRunning(); }

private:
    Fader fader_;
};

}
