/*
 * Runs the visibility of something as five states, idle, fading out, fading in, hidden and
 * changing, while the drawing itself is left to callbacks. setVisible and change pick the state,
 * update passes the frame time on, and the handlers of the timed states count it and move on when
 * their time is up. Something shown hides itself after autoHideTime. The fade callbacks get the
 * share of the fade that is done and a flag that is true during a change.
 */
#include "ui/covers/FaderBase.h"
#include <utility>

namespace Sub::UI {

using FSM = StateMachineBase::FSMBase;

FaderBase::FaderBase(Enable enableFunc, Fade fadeOutFunc, Fade fadeInFunc, Action changedFunc, Action startIdleFunc,
                     Action startFadeOutFunc, Action startFadeInFunc) {
    setEnableFunc(std::move(enableFunc));
    setFadeOutCore(std::move(fadeOutFunc));
    setFadeInCore(std::move(fadeInFunc));
    setChanged(std::move(changedFunc));
    setStartIdle(std::move(startIdleFunc));
    setStartFadeOut(std::move(startFadeOutFunc));
    setStartFadeIn(std::move(startFadeInFunc));
    // Comes last: entering Hidden calls setEnable_ at once, so the callbacks must be in place.
    transition(State::Hidden);
}

static FaderBase::Action orNothing(FaderBase::Action f) {
    // An empty function becomes one that does nothing, so the states call it without a check.
    return f ? std::move(f) : [] {};
}
static FaderBase::Fade orNothing(FaderBase::Fade f) {
    return f ? std::move(f) : [](float, bool) {};
}

void FaderBase::setEnableFunc(Enable f) {
    setEnable_ = f ? std::move(f) : [](bool) {};
}
void FaderBase::setFadeOutCore(Fade f) { fadeOutCore_ = orNothing(std::move(f)); }
void FaderBase::setFadeInCore(Fade f) { fadeInCore_ = orNothing(std::move(f)); }
void FaderBase::setChanged(Action f) { changed_ = orNothing(std::move(f)); }
void FaderBase::setStartIdle(Action f) { startIdle_ = orNothing(std::move(f)); }
void FaderBase::setStartFadeOut(Action f) { startFadeOut_ = orNothing(std::move(f)); }
void FaderBase::setStartFadeIn(Action f) { startFadeIn_ = orNothing(std::move(f)); }

void FaderBase::transition(State next) {
    // Indexed by the value of State, so the order must match that enum.
    const FSM::State states[] = {FSM::state<&FaderBase::onIdle>(this), FSM::state<&FaderBase::onFadeOut>(this),
                                 FSM::state<&FaderBase::onFadeIn>(this), FSM::state<&FaderBase::onHidden>(this),
                                 FSM::state<&FaderBase::onChange>(this)};
    fsm_.transition(states[int(next)]);
    // Who calls back from the new state's beginning still sees the old one, and may lead on to another.
    if (fsm_.equals(states[int(next)])) currentState_ = next;
}

void FaderBase::setVisible(bool isVisible, bool isImmediate) {
    // Change belongs to neither group, so a request to show or hide breaks it off.
    const bool isShown = currentState_ == State::Idle || currentState_ == State::FadeIn;
    const bool isGoing = currentState_ == State::Hidden || currentState_ == State::FadeOut;
    if (isImmediate) {
        const State wanted = isVisible ? State::Idle : State::Hidden;
        if (currentState_ != wanted) transition(wanted);
    } else if (isVisible ? !isShown : !isGoing) {
        transition(isVisible ? State::FadeIn : State::FadeOut);
    }
}

void FaderBase::change(bool isImmeditate) {
    const bool isGoing = currentState_ == State::Hidden || currentState_ == State::FadeOut;
    // Only what is shown or changing fades out first; what is hidden or leaving swaps at once and
    // fades in.
    if (!isImmeditate && !isGoing) return transition(State::Change);
    const bool isShown = currentState_ == State::Idle || currentState_ == State::FadeIn;
    if (!isShown) transition(State::FadeIn);
    changed_();
}

void FaderBase::update(float deltaT) {
    // Kept in a field, since the handlers get only a signal.
    deltaT_ = deltaT;
    fsm_.update();
}

int FaderBase::onIdle(int signal) {
    if (signal == FSM::Signal::ENTER) {
        idleCnt_ = 0;
        startIdle_();
    } else if (signal == FSM::Signal::EXECUTE) {
        idleCnt_ += deltaT_;
        if (idleCnt_ >= autoHideTime) transition(State::FadeOut);
    }
    return 0;
}

int FaderBase::onFadeOut(int signal) {
    if (signal == FSM::Signal::ENTER) {
        fadeTimeCnt_ = 0;
        startFadeOut_();
    } else if (signal == FSM::Signal::EXECUTE) {
        fadeTimeCnt_ += deltaT_;
        // Not clamped: with a length of 0.2 and steps of 0.15 the second call gets 1.5.
        fadeOutCore_(fadeTimeCnt_ / fadeOutTimeLength, false);
        if (fadeOutTimeLength <= fadeTimeCnt_) transition(State::Hidden);
    }
    return 0;
}

int FaderBase::onFadeIn(int signal) {
    if (signal == FSM::Signal::ENTER) {
        fadeTimeCnt_ = 0;
        startFadeIn_();
    } else if (signal == FSM::Signal::EXECUTE) {
        fadeTimeCnt_ += deltaT_;
        fadeInCore_(fadeTimeCnt_ / fadeInTimeLength, false);
        if (fadeInTimeLength <= fadeTimeCnt_) transition(State::Idle);
    }
    return 0;
}

int FaderBase::onHidden(int signal) {
    if (signal == FSM::Signal::ENTER) setEnable_(false);
    if (signal == FSM::Signal::EXIT) setEnable_(true);
    return 0;
}

int FaderBase::onChange(int signal) {
    if (signal == FSM::Signal::ENTER) {
        fadeTimeCnt_ = 0;
        isChanged_ = false;
    } else if (signal == FSM::Signal::EXECUTE) {
        fadeTimeCnt_ += deltaT_;
        // With 0.2 out and 0.3 in, time 0.1 gives a fade-out share of 0.5 and time 0.35 a fade-in
        // share of 0.5.
        if (fadeTimeCnt_ <= changeFadeOutTimeLength) {
            fadeOutCore_(fadeTimeCnt_ / changeFadeOutTimeLength, true);
        } else {
            // Once per change, on the first step past the fade-out, even if a long frame skips
            // that entirely.
            if (!std::exchange(isChanged_, true)) changed_();
            fadeInCore_((fadeTimeCnt_ - changeFadeOutTimeLength) / changeFadeInTimeLength, true);
        }
        if (fadeTimeCnt_ >= changeFadeOutTimeLength + changeFadeInTimeLength) transition(State::Idle);
    }
    return 0;
}

}
