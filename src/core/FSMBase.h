#pragma once
#include <functional>

namespace StateMachineBase {

// A flat state machine. A state is an operation of its owner that takes a signal and gives a result:
//
//     int Door::onOpen(int signal) {
//         if (signal == FSMBase::Signal::ENTER) creak();
//         return 0;
//     }
//     fsm_.transition(FSMBase::state<&Door::onOpen>(this));
//
// A handler may ask for another transition, and may make its owner drop the machine.
class FSMBase {
public:
    struct Signal {
        static constexpr int ENTER = -3;
        static constexpr int EXECUTE = -2;
        static constexpr int EXIT = -1;
    };

    // Two are equal when they name the same operation of the same object.
    class State {
    public:
        int operator()(int signal) const { return call_(owner_, signal); }
        bool operator==(const State&) const = default;

    private:
        friend class FSMBase;
        using Call = int (*)(void* owner, int signal);
        State(void* owner, Call call) : owner_(owner), call_(call) {}
        void* owner_;
        Call call_;
    };
    using ExitCallback = std::function<void()>;

    template <auto Operation, class Owner>
    static State state(Owner* owner) {
        return make<Operation>(Operation, owner);
    }

    FSMBase() : state_(state<&FSMBase::onDeafultState>(this)), onDeafultState_(state_) {}
    FSMBase(const FSMBase&) = delete;
    FSMBase& operator=(const FSMBase&) = delete;
    virtual ~FSMBase();

    virtual void transition(State next);
    int update() {
        isStateChange_ = false;
        State now = state_;
        return now(Signal::EXECUTE);
    }
    int call(int signal) {
        State now = state_;
        return now(signal);
    }
    bool equals(State state) const { return state_ == state; }
    void exit();
    void registerExitCallback(ExitCallback callback) { exitCallback_ = std::move(callback); }
    int onDeafultState(int signal) { return signal; }

    bool IsStateChange() const { return isStateChange_; } // since the last update began
    void IsStateChange(bool value) { isStateChange_ = value; }

private:
    template <auto Operation, class Class, class Owner>
    static State make(int (Class::*)(int), Owner* owner) {
        return State(static_cast<Class*>(owner),
                     [](void* self, int signal) { return (static_cast<Class*>(self)->*Operation)(signal); });
    }

    struct Watch; // tells whether the machine is still there after a handler has run

    State state_;
    ExitCallback exitCallback_;
    State onDeafultState_;
    bool isStateChange_ = false;
    Watch* watches_ = nullptr;
};

}
