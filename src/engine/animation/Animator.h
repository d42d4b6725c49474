#pragma once
#include "engine/Component.h"
#include "engine/Math.h"
#include "engine/animation/AnimatorController.h"
#include "engine/animation/AnimatorMachine.h"
#include "engine/animation/Skeleton.h"

namespace engine {

struct StateEvents; // engine/animation/StateEvents.h
class AnimatorPose;

// For components beside an animator: once a frame and flagged layer, after the clips have moved the body, they say
// where it looks.
struct LooksAt {
    virtual void animatorLookAt(int layer) = 0;

protected:
    ~LooksAt() = default;
};

// Plays a controller on the nodes and components at and below its object.
//
// A state or parameter is named by its text or its id. A query takes what is due first, so after a start, a trigger or
// a flag the same frame already reads the new state. An object that was inactive comes back at the entry states, with
// its parameters as they were at first, unless `keepState` is set.
class Animator : public Component {
public:
    static constexpr bool Scripted = false;
    static constexpr double Unset = AnimatorMachine::Unset;

    Animator();
    ~Animator() override;

    AnimatorController* controller() const { return controller_; }
    void setController(AnimatorController* controller);
    bool isInitialized() const; // has a controller, and its object is active

    float speed = 1;
    bool unscaledTime = false; // runs on while the game's time is slowed down or stands
    bool keepState = false;    // through times in which the object is inactive

    // States. Layer -1 is the first one that has the state.
    StateInfo current(int layer = 0); // in a transition the state that is being left
    StateInfo next(int layer = 0);    // all zero outside a transition
    bool isInTransition(int layer = 0) { return transitionTime(layer) >= 0; }
    double transitionTime(int layer = 0);                       // normalised; -1 outside a transition
    std::vector<AnimatorMachine::Playing> clips(int layer = 0); // may be empty
    bool hasState(NameId state, int layer = -1);
    bool hasState(int layer, NameId state) = delete; // the state comes first

    // Unset as a start leaves a state alone that runs already; a given one always begins it anew.
    void play(NameId state, int layer = -1, double normalizedTime = Unset);
    void playFixed(NameId state, int layer = -1, double seconds = Unset);
    void crossFade(NameId state, float share, int layer = -1,
                   double normalizedTime = Unset); // of the current state's length
    void crossFadeFixed(NameId state, float seconds, int layer = -1, double fixedTime = Unset);
    void stop() { setEnabled(false); } // the speed stays

    // Steps inside the call, by so many seconds times the speed, also while disabled. With 0 the pose is applied and
    // entries and exits are told, but no clip event comes.
    void update(float seconds);

    void setFlag(NameId name, bool on); // flags and triggers answer to each other's setters
    void setTrigger(NameId name) { setFlag(name, true); }
    void resetTrigger(NameId name) { setFlag(name, false); }
    void setInteger(NameId name, int value) { setFloat(name, float(value)); }
    void setFloat(NameId name, float value);
    bool flag(NameId name);
    float number(NameId name);
    int parameterCount();

    int layerCount();
    float layerWeight(int layer);
    void setLayerWeight(int layer, float weight); // the first one always counts fully

    // What happens to its states, for who waits for this one; null when the controller has none of that name.
    StateEvents* stateEvents(NameId awaited = "end");

    Skeleton* skeleton() const { return skeleton_; }
    void setSkeleton(Skeleton* skeleton); // also finds all nodes anew

    // For this frame, from within LooksAt. The largest turn is 180° - 90° × clamp.
    void setLookAtWeight(float weight, float body = 0, float head = 1, float eyes = 0, float clamp = 0.5f);
    void setLookAtPosition(Vector3 point);

    void enabled() override;
    void disabled() override;
    void fields(Fields& f) override;

    static void stepAll(float delta, float unscaledDelta); // once a frame, by the frame loop

private:
    friend class ClipPlayback;
    struct Playing;
    Playing& playing();
    AnimatorMachine* machine(); // null without a controller
    void start(NameId state, const AnimatorMachine::Start& how);
    void advance(double seconds);
    void applyPose();
    void lookAt();
    void tell();
    void warnOnce(const std::string& what);

    Ref<AnimatorController> controller_;
    Ref<Skeleton> skeleton_;
    std::shared_ptr<Playing> playing_;
    std::unique_ptr<StateEvents> events_;
};

}
