#pragma once
#include <typeinfo>
#include <vector>

// A hierarchical state machine for owners whose states carry data and may hold states of their own. A state lists its
// handlers; an event reaches the one that takes just its type, and a state without one ignores it:
//
//     class Camera : public SimpleMachine<Camera, Page> {
//     public:
//         explicit Camera(Page& page) : SimpleMachine(page) { transition(free_); }
//     private:
//         struct Free : State<Free> {
//             using State::State;
//             void handle(const Event& event) override { event.to(*this, &Free::onEnter, &Free::onDrag); }
//             void onEnter(const SignalEnter& signal);
//             void onDrag(const SignalDrag& signal) { Tgt().scroll(signal.way); }
//         };
//         Free free_{*this};
//     };
//
// A handler may ask for a transition, and may make its owner drop the machine.
namespace StateMachineBase::SimpleHFSM {

class IState;

struct SignalEnter {
    IState* SrcState; // the target before; null on the first transition
    IState* DstState;
};
struct SignalExit {
    IState* SrcState;
    IState* DstState;
};
struct SignalTick {
    float DeltaT;
};

// An event on its way, whatever its type.
class Event {
public:
    template <typename T>
    explicit Event(const T& event) : type_(&typeid(T)), event_(&event) {}

    template <class Self, typename... Events>
    void to(Self& state, void (Self::*... handlers)(const Events&)) const {
        (void)((*type_ == typeid(Events) && ((state.*handlers)(*static_cast<const Events*>(event_)), true)) || ...);
    }

private:
    const std::type_info* type_;
    const void* event_;
};

class CoreMachineBase {
public:
    CoreMachineBase() = default;
    CoreMachineBase(const CoreMachineBase&) = delete;
    CoreMachineBase& operator=(const CoreMachineBase&) = delete;
    virtual ~CoreMachineBase();

    IState* CurrentState() const { return currentState_; } // the active direct child
    void tick(float deltaT) { processEvent(SignalTick{deltaT}); }

    // To each active state: parents before children, or the state's children first.
    template <typename T>
    void processEvent(const T& event) {
        send(Event(event));
    }
    template <typename T>
    void invProcessEvent(const T& event) {
        sendInverse(Event(event));
    }

    // Leaves what the two paths don't share and enters the rest. Asked for by a handler of an enter or exit event, it
    // waits until that transition is complete; at any other moment it takes effect at once.
    virtual void transition(IState& target);

protected:
    friend class IState;
    virtual void send(const Event& event);
    virtual void sendInverse(const Event& event);

private:
    struct Watch; // tells whether the whole machine is still there after a handler has run

    void change(IState& target, const Watch& watch);

    IState* currentState_ = nullptr;
    // Of the top machine alone:
    std::vector<IState*> currentStateTree_, lastStateTree_; // from the top level down to the last target
    std::vector<IState*> waiting_;
    bool changing_ = false;
    Watch* watches_ = nullptr;
};

class IState : public CoreMachineBase {
public:
    explicit IState(CoreMachineBase& parent);
    CoreMachineBase& Parent() const { return parent_; }
    CoreMachineBase& Root() const { return topParent_; }
    void transition(IState& target) override { topParent_.transition(target); }

protected:
    virtual void handle(const Event& event) = 0;
    void send(const Event& event) override;
    void sendInverse(const Event& event) override;

private:
    friend class CoreMachineBase;
    CoreMachineBase& parent_;
    IState* const parentState_; // null at the top level
    CoreMachineBase& topParent_;
};

template <class MachineType>
class Machine : public CoreMachineBase {
public:
    template <class Self, class ParentType = MachineType>
    class State : public IState {
    public:
        explicit State(ParentType& parent)
            : IState(static_cast<CoreMachineBase&>(parent)),
              parent_(parent),
              root_(dynamic_cast<Machine&>(IState::Root())) {}
        ParentType& Parent() const { return parent_; }
        MachineType& Root() const { return static_cast<MachineType&>(root_); }

    private:
        ParentType& parent_;
        Machine& root_;
    };
};

template <class MachineType, class TargetType>
class SimpleMachine : public Machine<MachineType> {
public:
    explicit SimpleMachine(TargetType& target) : target_(target) {}

    template <class Self, class ParentType = MachineType>
    class State : public Machine<MachineType>::template State<Self, ParentType> {
    public:
        using Machine<MachineType>::template State<Self, ParentType>::State;
        TargetType& Tgt() const { return static_cast<SimpleMachine&>(this->Root()).target_; }
    };

protected:
    TargetType& target_; // what the machine drives
};

}
