#pragma once
#include "core/FSMBase.h"
#include <functional>

namespace Sub::UI {

// Times how something is shown, hidden and exchanged; its owner draws that in the callbacks. It begins hidden.
class FaderBase {
public:
    enum class State { Idle, FadeOut, FadeIn, Hidden, Change };
    using Action = std::function<void()>;
    using Enable = std::function<void(bool isEnable)>;
    using Fade = std::function<void(float rate, bool isChange)>; // from 0; the last one may be above 1

    explicit FaderBase(Enable enableFunc = nullptr, Fade fadeOutFunc = nullptr, Fade fadeInFunc = nullptr,
                       Action changedFunc = nullptr, Action startIdleFunc = nullptr, Action startFadeOutFunc = nullptr,
                       Action startFadeInFunc = nullptr);

    void setEnableFunc(Enable f);
    void setFadeOutCore(Fade f);
    void setFadeInCore(Fade f);
    void setChanged(Action f);
    void setStartIdle(Action f);
    void setStartFadeOut(Action f);
    void setStartFadeIn(Action f);

    void setVisible(bool isVisible, bool isImmediate = false);
    void change(bool isImmeditate = false); // fades out, calls `changed` and fades in again
    void update(float deltaT);
    State CurrentState() const { return currentState_; }

    float autoHideTime = 3.4028235e38f; // seconds; never, unless told otherwise
    float fadeInTimeLength = 0.2f, fadeOutTimeLength = 0.2f;
    float changeFadeInTimeLength = 0.15f, changeFadeOutTimeLength = 0.15f;

private:
    void transition(State next);
    int onIdle(int signal);
    int onFadeOut(int signal);
    int onFadeIn(int signal);
    int onHidden(int signal);
    int onChange(int signal);

    State currentState_ = State::Hidden;
    float fadeTimeCnt_ = 0, idleCnt_ = 0, deltaT_ = 0;
    bool isChanged_ = false;
    Enable setEnable_;
    Fade fadeOutCore_, fadeInCore_;
    Action changed_, startIdle_, startFadeOut_, startFadeIn_;
    StateMachineBase::FSMBase fsm_;
};

}
