#pragma once
#include "engine/animation/ControllerData.h"
#include <optional>

namespace engine {

// What is known of a running state. All zero where none runs.
struct StateInfo {
    NameId name, path, fullPath;
    double time = 0;  // normalised; counts on past 1, for loops and one-shots alike
    float length = 0; // seconds, without the state's own speed
    float speed = 0;
    bool loop = false;

    bool is(NameId id) const { return id && (name == id || path == id || fullPath == id); }
};

// The states of one animator: which run, for how long, and what has to be told about them. It knows no scene.
class AnimatorMachine {
public:
    static constexpr double Unset = -std::numeric_limits<double>::infinity();
    using Clip = std::shared_ptr<const ClipData>;

    explicit AnimatorMachine(std::shared_ptr<const ControllerData> data);
    const ControllerData& data() const { return *data_; }
    bool isOf(const std::shared_ptr<const ControllerData>& data) const { return data_ == data; }

    void reset(); // every layer at its entry state, parameters as at first; clips and weights stay

    // These take all transitions that are due first, so that a state started in this frame is seen in it.
    StateInfo current(int layer);                // in a transition the state that is being left
    StateInfo next(int layer);                   // all zero outside a transition
    std::optional<double> transition(int layer); // its normalised time
    struct Playing {
        Clip clip;
        double time = 0; // seconds, within the clip
        float weight = 0;
    };
    void playing(int layer, std::vector<Playing>& out);
    // The last pictures of states that steps went through since the last call, in order. What the present state doesn't
    // write stays as they left it.
    std::vector<std::vector<Playing>> takePassed(int layer);

    bool isLayer(int layer) const { return layer >= 0 && layer < int(layers_.size()); }
    bool hasState(int layer, NameId state) const; // layer -1: any
    float weight(int layer) const { return isLayer(layer) ? layers_[layer].weight : 0; }
    void setWeight(int layer, float weight);

    struct Start {
        int layer = -1;       // the first that has the state
        double at = Unset;    // Unset leaves a state alone that runs already
        bool seconds = false; // at counts seconds, not the state's lengths
        double fade = 0;
        bool fadeSeconds = false; // else shares of the current state's length
    };
    bool start(NameId state, const Start& how); // false: there is no such state or layer

    using Kind = ControllerData::Parameter::Kind;
    bool setFlag(NameId id, bool on); // flags and triggers; false: there is none
    bool setNumber(NameId id, float value);
    bool flag(NameId id) const;
    float number(NameId id) const;

    // Other clips in place of the controller's. States and times stay.
    void replaceClip(int index, Clip clip) { clips_[index] = std::move(clip); } // none: the controller's own
    const Clip& clip(int index) const { return clips_[index] ? clips_[index] : data_->clips[index]; }

    void step(double seconds); // with 0: transitions only, and no clip events
    bool tellsUpdates = true;  // each step, for those who listen

    struct Note {
        enum class Kind { Entry, Update, Exit, ClipEvent } kind = Kind::Entry;
        int layer = 0;
        StateInfo state;
        Clip clip; // holds the event
        const ClipEvent* event = nullptr;
        double at = 0; // seconds into the step
        uint64_t run = 0;
    };
    std::vector<Note> takeNotes();               // what the steps and starts since the last call have to tell, in order
    bool stillUpdates(const Note& update) const; // false once code has left the state

private:
    struct Run {
        int state = -1;
        double time = 0;
        uint64_t id = 0;
        bool left = false; // by code, in a cross-fade
    };
    struct LayerRun {
        Run current, next;
        double faded = 0, fade = 0; // seconds; a fade of 0: no transition
        bool cut = false;           // the fade cut into another one and starts from the pose shown then
        std::vector<Playing> frozen;
        std::vector<std::vector<Playing>> passed;
        std::vector<int> taken; // triggers that this layer has used, until all layers have seen them
        float weight = 1;
    };

    int leader(int layer) const;
    const ControllerData::State& state(int layer, const Run& run) const {
        return data_->layers[layer].states[run.state];
    }
    StateInfo info(int layer, const Run& run) const;
    struct Weighted {
        int clip;
        float weight;
    };
    void blend(const ControllerData::Motion& motion, std::vector<Weighted>& out) const;
    float length(const ControllerData::Motion& motion) const;
    void playing(const ControllerData::Motion& motion, double time, float weight, std::vector<Playing>& out) const;

    bool holds(const LayerRun& layer, const ControllerData::Condition& condition) const;
    bool holds(const LayerRun& layer, const ControllerData::Transition& transition) const;
    void settle();
    void settle(int layer, int& entries, double at);
    void enter(int layer, int state, double time, double fade, double at);
    void endFade(int layer, double at);
    double nextExit(int layer) const;
    void advance(int layer, Run& run, double seconds, double at, double to = std::numeric_limits<double>::quiet_NaN());
    void stepLayer(int layer, double seconds);
    void keepPassed(int layer);
    void clearTriggers();
    void note(Note::Kind kind, int layer, const Run& run, double at);
    void noteEvent(int layer, const Run& run, const Clip& clip, const ClipEvent& event, double at);

    std::shared_ptr<const ControllerData> data_;
    std::vector<Clip> clips_;
    std::vector<float> parameters_;
    std::vector<LayerRun> layers_;
    std::vector<Note> notes_;
    mutable std::vector<Weighted> weights_;
    uint64_t runs_ = 0;
    bool settled_ = false;
};

}
