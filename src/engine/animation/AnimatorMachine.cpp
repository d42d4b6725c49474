/*
 * Runs the states of a controller, without touching any node. Layers that lead keep a current
 * state and, during a fade, the next one; layers that follow use the leader's clock with motions
 * of their own. Starts and changed parameters clear settled_, and queries settle first, so they
 * see transitions that are already due. A step is cut into parts at exits and ends of fades, so
 * that time left over goes to the state entered. What happens on the way collects in notes_ and in
 * the passed poses until it is taken.
 */
#include "engine/animation/AnimatorMachine.h"
#include <cmath>
#include <utility>

namespace engine {

namespace {

// Two states whose transitions to each other are due at once would go round forever; this ends it
// after eight entries.
constexpr int MostStates = 8; // that one step or one query passes through
// Frames add up to a clip's length only nearly. Without this a clip would end a frame earlier or later from machine to
// machine.
constexpr double Near = 1e-6;

// Example: 0.9999999 becomes 1, while 0.999 stays as it is.
double snapped(double time) {
    const double whole = std::round(time);
    return std::abs(time - whole) < Near ? whole : time;
}

}

// The data must not be null, as its sizes are read right here.
AnimatorMachine::AnimatorMachine(std::shared_ptr<const ControllerData> data)
    : data_(std::move(data)), clips_(data_->clips.size()), layers_(data_->layers.size()) {
    reset();
}

// Replaced clips stay. The count of runs goes on as well, so a run from before is not taken for a
// new one.
void AnimatorMachine::reset() {
    notes_.clear();
    parameters_.clear();
    for (const auto& parameter : data_->parameters) parameters_.push_back(parameter.initial);
    for (size_t i = 0; i < layers_.size(); ++i) {
        layers_[i] = {};
        layers_[i].weight = data_->layers[i].weight;
    }
    for (size_t i = 0; i < layers_.size(); ++i)
        if (leader(int(i)) == int(i)) enter(int(i), data_->layers[i].entry, 0, 0, 0);
    // A transition out of the entry state may be due already.
    settled_ = false;
}

// --- What runs

int AnimatorMachine::leader(int layer) const {
    // Goes one step and no further: the layer that is followed has to lead itself.
    const int follows = data_->layers[layer].follows;
    return follows >= 0 ? follows : layer;
}

// Example on one axis, children at 0 and 1, parameter 0.25: the first gets 1 - 0.25 = 0.75, the
// second 1 - 0.75 = 0.25. A single child counts fully, whatever the parameters say.
void AnimatorMachine::blend(const ControllerData::Motion& motion, std::vector<Weighted>& out) const {
    out.clear();
    const auto& children = motion.children;
    if (children.size() < 2) {
        if (!children.empty() && children[0].clip >= 0) out.push_back({children[0].clip, 1});
        return;
    }
    const float x = motion.parameterX >= 0 ? parameters_[motion.parameterX] : 0;
    const float y = motion.parameterY >= 0 ? parameters_[motion.parameterY] : 0;
    // Each child counts fully at its own point and falls to nothing towards every other one's.
    float sum = 0;
    for (const auto& child : children) {
        float weight = 1;
        for (const auto& other : children) {
            const float dx = other.x - child.x, dy = other.y - child.y, square = dx * dx + dy * dy;
            // The distance is 0 for the child itself and for others at the same point; these do
            // not weaken each other and share equally after the division below.
            if (square > 0) weight = std::min(weight, 1 - ((x - child.x) * dx + (y - child.y) * dy) / square);
        }
        // A child without a clip still pushes the others' weights down, but is left out of the
        // sum, so the remaining ones are scaled up to 1 together.
        if (weight <= 0 || child.clip < 0) continue;
        out.push_back({child.clip, weight});
        sum += weight;
    }
    for (Weighted& each : out) each.weight /= sum;
}

float AnimatorMachine::length(const ControllerData::Motion& motion) const {
    if (motion.children.size() == 1) return motion.children[0].clip < 0 ? 0 : clip(motion.children[0].clip)->length;
    // This overwrites weights_, which all blends share. Whoever loops over weights_ and calls
    // something that asks for a length has to loop over a copy. Clips of 1 and 3 seconds at
    // weights 0.75 and 0.25 give 1.5 seconds.
    blend(motion, weights_);
    float length = 0;
    for (const Weighted& each : weights_) length += clip(each.clip)->length * each.weight;
    return length;
}

StateInfo AnimatorMachine::info(int layer, const Run& run) const {
    if (run.state < 0) return {};
    const auto& state = this->state(layer, run);
    StateInfo info;
    const auto& ids = data_->ids(layer, run.state);
    info.name = ids.name;
    info.path = ids.path;
    info.fullPath = ids.fullPath;
    info.length = length(state.motion);
    // No time can pass in a state without length, so it counts as played through and an exit time
    // of 1 is reached at once.
    info.time = info.length > 0 ? run.time : std::max(run.time, 1.0);
    info.speed = state.speed;
    const auto& children = state.motion.children;
    // The first child decides for the whole motion.
    info.loop = !children.empty() && children[0].clip >= 0 && clip(children[0].clip)->loop;
    return info;
}

StateInfo AnimatorMachine::current(int layer) {
    if (!isLayer(layer)) return {};
    settle();
    return info(leader(layer), layers_[leader(layer)].current);
}

StateInfo AnimatorMachine::next(int layer) {
    if (!isLayer(layer)) return {};
    settle();
    const LayerRun& run = layers_[leader(layer)];
    return run.fade > 0 ? info(leader(layer), run.next) : StateInfo();
}

std::optional<double> AnimatorMachine::transition(int layer) {
    if (!isLayer(layer)) return {};
    settle();
    const LayerRun& run = layers_[leader(layer)];
    if (run.fade <= 0) return {};
    // Both are in seconds: 0.1 of a fade of 0.4 gives 0.25.
    return run.faded / run.fade;
}

void AnimatorMachine::playing(const ControllerData::Motion& motion, double time, float weight,
                              std::vector<Playing>& out) const {
    blend(motion, weights_);
    for (const Weighted& each : weights_) {
        Clip clip = this->clip(each.clip);
        // From normalised time to seconds in the clip: 2.25 in a looping clip of 2 seconds is a
        // quarter of the round, 0.5 seconds. Without a loop the clip stays on its last moment, and
        // times before 0 show its beginning.
        double part = std::max(time, 0.0);
        part = clip->loop ? part - std::floor(part) : std::min(part, 1.0);
        const double seconds = part * clip->length;
        out.push_back({std::move(clip), seconds, each.weight * weight});
    }
}

void AnimatorMachine::playing(int layer, std::vector<Playing>& out) {
    out.clear();
    if (!isLayer(layer)) return;
    settle();
    const int leading = leader(layer);
    const LayerRun& run = layers_[leading];
    // A following layer lists its motions by the leader's state index. Where its list is too short
    // it plays nothing.
    const auto motion = [&](const Run& which) -> const ControllerData::Motion& {
        static const ControllerData::Motion none;
        if (leading == layer) return state(layer, which).motion;
        const auto& own = data_->layers[layer].motions;
        return which.state < int(own.size()) ? own[which.state] : none;
    };
    if (run.fade <= 0) return playing(motion(run.current), run.current.time, 1, out);
    const float done = float(run.faded / run.fade);
    // A fade that interrupted another one leaves from the pose kept by enter(), which stands still
    // while it fades out.
    if (run.cut) {
        for (const Playing& each : layers_[layer].frozen)
            out.push_back({each.clip, each.time, each.weight * (1 - done)});
    } else {
        playing(motion(run.current), run.current.time, 1 - done, out);
    }
    playing(motion(run.next), run.next.time, done, out);
}

// The index has to be that of a layer; unlike the queries, this does not check it.
std::vector<std::vector<AnimatorMachine::Playing>> AnimatorMachine::takePassed(int layer) {
    return std::exchange(layers_[layer].passed, {});
}

bool AnimatorMachine::hasState(int layer, NameId state) const {
    if (layer >= 0) return isLayer(layer) && data_->state(leader(layer), state) >= 0;
    for (size_t i = 0; i < layers_.size(); ++i)
        if (data_->state(leader(int(i)), state) >= 0) return true;
    return false;
}

void AnimatorMachine::setWeight(int layer, float weight) {
    // Infinity and NaN become 0 instead of reaching the pose.
    if (isLayer(layer)) layers_[layer].weight = std::isfinite(weight) ? std::clamp(weight, 0.f, 1.f) : 0;
}

// --- Parameters

bool AnimatorMachine::setFlag(NameId id, bool on) {
    const int index = data_->parameter(id);
    if (index < 0) return false;
    const Kind kind = data_->parameters[index].kind;
    if (kind != Kind::Flag && kind != Kind::Trigger) return false;
    // An unchanged value cannot make a transition due, so the machine stays settled.
    if (parameters_[index] == float(on)) return true;
    parameters_[index] = on;
    settled_ = false;
    return true;
}

bool AnimatorMachine::setNumber(NameId id, float value) {
    const int index = data_->parameter(id);
    if (index < 0) return false;
    const Kind kind = data_->parameters[index].kind;
    if (kind != Kind::Float && kind != Kind::Integer) return false;
    // NaN is ignored, as no comparison would work with it. The answer is still true, because the
    // parameter exists.
    if (parameters_[index] == value || std::isnan(value)) return true;
    parameters_[index] = value;
    settled_ = false;
    return true;
}

float AnimatorMachine::number(NameId id) const {
    const int index = data_->parameter(id);
    return index < 0 ? 0 : parameters_[index];
}

bool AnimatorMachine::flag(NameId id) const { return number(id) != 0; }

// --- Transitions

bool AnimatorMachine::holds(const LayerRun& layer, const ControllerData::Condition& condition) const {
    using Test = ControllerData::Condition::Test;
    const int index = condition.parameter;
    const float value = parameters_[index];
    switch (condition.test) {
    // A trigger that this layer has used does not hold for it again, though its value stays until
    // clearTriggers(). So one trigger can move several layers, but each of them just once.
    case Test::On: return value != 0 && std::find(layer.taken.begin(), layer.taken.end(), index) == layer.taken.end();
    case Test::Off: return value == 0;
    case Test::Greater: return value > condition.value;
    case Test::Less: return value < condition.value;
    case Test::Equal: return value == condition.value;
    case Test::NotEqual: return value != condition.value;
    }
    return false;
}

bool AnimatorMachine::holds(const LayerRun& layer, const ControllerData::Transition& transition) const {
    // A transition without conditions holds, and its exit time alone decides.
    return std::all_of(transition.conditions.begin(), transition.conditions.end(),
                       [&](const ControllerData::Condition& each) { return holds(layer, each); });
}

void AnimatorMachine::settle() {
    if (settled_) return;
    settled_ = true;
    for (size_t i = 0; i < layers_.size(); ++i) {
        int entries = 0;
        if (leader(int(i)) == int(i)) settle(int(i), entries, 0);
    }
    // This waits until all layers have looked; cleared earlier, a trigger would be lost to the
    // layers after the first that uses it.
    clearTriggers();
}

// Takes one due transition after another until none is left, a fade begins or the count of entries
// is used up. During a fade no transition is looked at. `at` is the moment within the step that
// the notes carry.
void AnimatorMachine::settle(int layer, int& entries, double at) {
    LayerRun& run = layers_[layer];
    while (run.fade <= 0 && entries < MostStates) {
        const auto& state = this->state(layer, run.current);
        if (state.transitions.empty() && data_->layers[layer].anyState.empty()) return;
        const double time = length(state.motion) > 0 ? run.current.time : std::max(run.current.time, 1.0);
        const auto due = [&](const ControllerData::Transition& transition) {
            // The tolerance lets an exit time of 1 count as reached at 0.9999995.
            return time >= transition.exitTime - Near && holds(run, transition);
        };
        const ControllerData::Transition* taken = nullptr;
        // Transitions from any state come before the state's own, and within a list the first due
        // one wins. One that leads to the running state needs `toItself`, or it would restart that
        // state again and again.
        for (const auto& transition : data_->layers[layer].anyState)
            if (!taken && (transition.toItself || transition.target != run.current.state) && due(transition))
                taken = &transition;
        for (const auto& transition : state.transitions)
            if (!taken && due(transition)) taken = &transition;
        if (!taken) return;
        // Just the triggers of the transition taken are used up; those of others that were looked
        // at stay set.
        for (const auto& condition : taken->conditions)
            if (data_->parameters[condition.parameter].kind == Kind::Trigger) run.taken.push_back(condition.parameter);
        ++entries;
        enter(layer, taken->target, 0, taken->duration, at);
    }
}

void AnimatorMachine::clearTriggers() {
    for (LayerRun& layer : layers_) {
        for (const int index : layer.taken) parameters_[index] = 0;
        layer.taken.clear();
    }
}

// With a fade, in seconds, the state becomes the next one beside the current; without, it replaces
// the current at once.
void AnimatorMachine::enter(int layer, int state, double time, double fade, double at) {
    LayerRun& run = layers_[layer];
    const bool cut = run.fade > 0;
    // A new fade cuts off a running one. The mixed pose of this moment is kept for the leader and
    // its followers, and has to be taken before endFade() drops the state being left. settled_ is
    // held true meanwhile, or playing() would take transitions in the middle of this one.
    if (cut && fade > 0) {
        const bool settled = std::exchange(settled_, true);
        std::vector<Playing> pose;
        for (size_t i = 0; i < layers_.size(); ++i) {
            if (leader(int(i)) != layer) continue;
            playing(int(i), pose);
            layers_[i].frozen = pose;
        }
        settled_ = settled;
    }
    // The state that was fading in becomes the current one and so the one that is left now.
    if (cut) endFade(layer, at);

    // A new number for each entry tells two runs of the same state apart; stillUpdates() depends
    // on it.
    const Run entered{.state = state, .time = time, .id = ++runs_};
    if (fade > 0) {
        run.next = entered;
        run.fade = fade;
        run.faded = 0;
        run.cut = cut;
        // Entry is noted as the fade begins, while the exit of the old state follows in endFade().
        note(Note::Kind::Entry, layer, run.next, at);
    } else {
        const Run old = std::exchange(run.current, entered);
        note(Note::Kind::Entry, layer, run.current, at);
        // After a reset there is no earlier state and so no exit.
        if (old.state >= 0) note(Note::Kind::Exit, layer, old, at);
    }
    // A clip without length is over before time can pass in it.
    blend(this->state(layer, entered).motion, weights_);
    // Its events are noted on entry, since advance() does nothing for it. The loop runs over a
    // copy because noteEvent() may blend into weights_ again.
    if (info(layer, entered).length <= 0)
        for (const Weighted& each : std::vector<Weighted>(weights_)) {
            const Clip clip = this->clip(each.clip);
            for (const ClipEvent& event : clip->events) noteEvent(layer, entered, clip, event, at);
        }
}

void AnimatorMachine::endFade(int layer, double at) {
    LayerRun& run = layers_[layer];
    note(Note::Kind::Exit, layer, run.current, at);
    // The run moves over whole: its time and number go on, and the state is not entered a second
    // time.
    run.current = run.next;
    run.next = {};
    run.fade = run.faded = 0;
    run.cut = false;
}

// Without a layer the first one that has the state is used; for a following layer its leader is
// started. False means that there is no such layer or state.
bool AnimatorMachine::start(NameId id, const Start& how) {
    int layer = how.layer;
    if (layer < 0) {
        layer = 0;
        while (layer < int(layers_.size()) && data_->state(leader(layer), id) < 0) ++layer;
    }
    if (!isLayer(layer)) return false;
    layer = leader(layer);
    const int state = data_->state(layer, id);
    if (state < 0) return false;

    // Transitions that are due come first, so that the start is measured against the state that
    // really runs.
    settle();
    LayerRun& run = layers_[layer];
    // During a fade the state coming in counts as the running one, so asking for it again without
    // a time does not restart it.
    const Run& running = run.fade > 0 ? run.next : run.current;
    const bool given = how.at != Unset && !std::isnan(how.at);
    if (!given && running.state == state) return true;
    double at = given ? how.at : 0;
    if (how.seconds && given) {
        // Seconds are turned into a share of the target's length, with the parameters as they are
        // now; without length it starts at 0.
        const float length = this->length(data_->layers[layer].states[state].motion);
        at = length > 0 ? at / length : 0;
    }
    double fade = how.fade;
    // The share refers to the state being left: 0.25 of 2 seconds is a fade of 0.5 seconds.
    if (!how.fadeSeconds) fade *= info(layer, run.current).length;
    enter(layer, state, at, fade > 0 ? fade : 0, 0);
    // A state left by a start gets no more updates, whereas one left by a transition keeps getting
    // them until its fade ends.
    if (run.fade > 0) run.current.left = true;
    settled_ = false;
    return true;
}

// --- Time

void AnimatorMachine::step(double seconds) {
    // Written this way round so that NaN ends up here too, with zero and negative times: time does
    // not run backwards.
    if (!(seconds > 0)) return settle();
    for (size_t i = 0; i < layers_.size(); ++i)
        if (leader(int(i)) == int(i)) stepLayer(int(i), seconds);
    clearTriggers();
    settled_ = true;
    // Updates carry the end of the step as their moment and so come after what was noted during
    // it.
    for (size_t i = 0; tellsUpdates && i < layers_.size(); ++i) {
        const LayerRun& run = layers_[i];
        if (leader(int(i)) != int(i)) continue;
        if (!run.current.left) note(Note::Kind::Update, int(i), run.current, seconds);
        if (run.fade > 0) note(Note::Kind::Update, int(i), run.next, seconds);
    }
}

// Example: a state of 1 second at 0.9 with an exit at 1 gets a step of 0.25. The first 0.1 second
// brings it to the exit, and the state entered there gets the other 0.15. Once eight states have
// been entered, the rest of the step is dropped.
void AnimatorMachine::stepLayer(int layer, double seconds) {
    LayerRun& run = layers_[layer];
    double at = 0;
    int entries = 0;
    settle(layer, entries, at);
    while (entries < MostStates && at < seconds) {
        if (run.fade > 0) {
            const double left = run.fade - run.faded;
            const double part = std::min(seconds - at, left);
            advance(layer, run.current, part, at);
            advance(layer, run.next, part, at);
            run.faded += part;
            at += part;
            // What rounding leaves of a fade, less than a millionth of a second, would otherwise
            // need a part of its own.
            if (run.fade - run.faded < Near) endFade(layer, at);
        } else {
            const double exit = nextExit(layer);
            const auto& running = state(layer, run.current);
            const float length = this->length(running.motion), speed = running.speed;
            // Seconds until the exit: from 0.5 to 1 in a state of 2 seconds at speed 2 it takes
            // 0.5. A state that stands or runs backwards does not get there.
            const double needed = speed > 0 ? (exit - run.current.time) * length / speed : INFINITY;
            const bool reached = needed <= seconds - at;
            // The exit itself is passed as the new time; a time computed from seconds could miss
            // it by rounding, and the transition would not be due.
            advance(layer, run.current, reached ? needed : seconds - at, at, reached ? exit : NAN);
            at = reached ? at + needed : seconds;
            // The pose has to be kept before settle() enters the next state, as this one would
            // otherwise not show its end in this step.
            if (reached) keepPassed(layer);
        }
        settle(layer, entries, at);
    }
}

void AnimatorMachine::keepPassed(int layer) {
    // Held true so that playing() gives the pose at the exit instead of taking the transition
    // first.
    const bool settled = std::exchange(settled_, true);
    std::vector<Playing> pose;
    for (size_t i = 0; i < layers_.size(); ++i) {
        if (leader(int(i)) != layer) continue;
        playing(int(i), pose);
        auto& passed = layers_[i].passed;
        // The oldest goes, so a layer whose poses nobody takes does not grow without end.
        if (passed.size() >= MostStates) passed.erase(passed.begin());
        if (!pose.empty()) passed.push_back(pose);
    }
    settled_ = settled;
}

// The earliest time that the running state has to reach for a transition whose conditions hold already.
double AnimatorMachine::nextExit(int layer) const {
    const LayerRun& run = layers_[layer];
    double exit = INFINITY;
    const auto look = [&](const ControllerData::Transition& transition) {
        // Exits at or before the present time are left to settle(). At 0.6 with exits at 0.5 and 1
        // the answer is 1; if nothing lies ahead it is infinity.
        if (transition.exitTime - Near > run.current.time && transition.exitTime < exit && holds(run, transition))
            exit = transition.exitTime;
    };
    for (const auto& transition : data_->layers[layer].anyState)
        if (transition.toItself || transition.target != run.current.state) look(transition);
    for (const auto& transition : state(layer, run.current).transitions) look(transition);
    return exit;
}

// Moves one run on and notes the events that it passes. `at` is where this part begins within the
// step; `to`, unless NaN, is the exact time to end at.
void AnimatorMachine::advance(int layer, Run& run, double seconds, double at, double to) {
    const auto& state = this->state(layer, run);
    const float length = this->length(state.motion);
    if (length <= 0) return;
    // Normalised time for each second: speed 2 over a length of 4 seconds gives 0.5.
    const double from = run.time, perSecond = double(state.speed) / length;
    run.time = std::isnan(to) ? snapped(from + seconds * perSecond) : to;
    // Standing still or running backwards passes no events.
    if (run.time <= from) return;
    for (size_t i = 0; i < layers_.size(); ++i) {
        // Following layers have clips of their own on this clock, so their events are looked for
        // as well.
        if (leader(int(i)) != layer) continue;
        const auto& own = data_->layers[i].motions;
        if (int(i) == layer)
            blend(state.motion, weights_);
        else if (run.state < int(own.size()))
            blend(own[run.state], weights_);
        else
            continue;
        const auto calls = [&](const Weighted& each) { return !clip(each.clip)->events.empty(); };
        if (std::none_of(weights_.begin(), weights_.end(), calls)) continue;
        // A copy, as noteEvent() may write to weights_.
        for (const Weighted& each : std::vector<Weighted>(weights_)) {
            const Clip clip = this->clip(each.clip);
            // One at the very end belongs to the round that ends, any other to the time that begins with it.
            for (const bool atEnd : {true, false}) {
                for (const ClipEvent& event : clip->events) {
                    const double part = clip->length > 0 ? std::clamp(double(event.time) / clip->length, 0.0, 1.0) : 0;
                    if (atEnd != (part == 1)) continue;
                    // Finds the next time the event is due. From 1.8 to 2.1 in a loop, one at 0.05
                    // is first placed at 1.05, which is over, and so moves to 2.05 and is passed.
                    // One at the very end is due at 2 and is passed too. An event comes once in a
                    // part, even if that covers several rounds.
                    double due = (clip->loop ? std::max(std::floor(from), 0.0) : 0) + part;
                    if (due < from && clip->loop) due += 1;
                    const bool passed = atEnd ? due > from && due <= run.time : due >= from && due < run.time;
                    // The way to the event is turned back into seconds, so that takeNotes() can
                    // put it in order with entries and exits.
                    if (passed) noteEvent(layer, run, clip, event, at + std::min((due - from) / perSecond, seconds));
                }
            }
        }
    }
}

// --- What has to be told

void AnimatorMachine::note(Note::Kind kind, int layer, const Run& run, double at) {
    // The state is copied as it is now, so a handler sees it as it was at that moment and not at
    // the end of the step.
    notes_.push_back({.kind = kind, .layer = layer, .state = info(layer, run), .clip = {}, .at = at, .run = run.id});
}

void AnimatorMachine::noteEvent(int layer, const Run& run, const Clip& clip, const ClipEvent& event, double at) {
    const StateInfo state = info(layer, run);
    // Until the notes are taken, an event is noted once for a state and layer, even if several
    // children of a blend or a following layer play the same clip.
    for (const Note& note : notes_)
        if (note.event == &event && note.layer == layer && note.state.fullPath == state.fullPath) return;
    notes_.push_back({Note::Kind::ClipEvent, layer, state, clip, &event, at, run.id});
}

std::vector<AnimatorMachine::Note> AnimatorMachine::takeNotes() {
    // Stable, because notes of the same moment have to keep their order, such as an entry before
    // the exit that it causes.
    std::stable_sort(notes_.begin(), notes_.end(), [](const Note& a, const Note& b) { return a.at < b.at; });
    return std::exchange(notes_, {});
}

// Goes by the number of the run, not by the state: a state that was left and entered again is
// another run, and the old update no longer counts.
bool AnimatorMachine::stillUpdates(const Note& update) const {
    const LayerRun& run = layers_[update.layer];
    if (run.current.id == update.run) return !run.current.left;
    return run.fade > 0 && run.next.id == update.run;
}

}
