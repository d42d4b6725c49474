/*
 * Checks controllers and their clips, and answers questions about names with indices. Clips are
 * put in through addClip, whose result is what motions refer to. Lookups go through an index of
 * name ids that is built at the first question, so names, states and parameters have to be
 * complete by then. The problem functions only read, and return the first thing they find wrong as
 * text, or an empty string.
 */
#include "engine/animation/ControllerData.h"
#include <cmath>

namespace engine {

std::string ClipData::problem() const {
    if (!std::isfinite(length) || length < 0) return "clip \"" + name + "\": its length is no time";
    for (const ClipEvent& event : events)
        if (!std::isfinite(event.time) || event.operation.empty())
            return "clip \"" + name + "\": an event without time or operation";
    // A track has one curve for each number of its value, and the pose keeps a value in a Vector4,
    // hence at most four.
    for (const ClipTrack& track : tracks)
        if (track.field.empty() || track.parts.empty() || track.parts.size() > 4)
            return "clip \"" + name + "\": a track of \"" + track.path + "\" without field or curves";
    return {};
}

int ControllerData::addClip(ClipData clip) {
    // ClipData promises its events by time. The stable sort keeps those of the same time in the
    // order in which they were added.
    std::stable_sort(clip.events.begin(), clip.events.end(),
                     [](const ClipEvent& a, const ClipEvent& b) { return a.time < b.time; });
    clips.push_back(std::make_shared<const ClipData>(std::move(clip)));
    return int(clips.size()) - 1;
}

// Of parameters with the same name the first one counts, as try_emplace leaves an existing entry
// alone. Copying the data empties the index, so a changed copy builds its own.
const ControllerData::Index& ControllerData::index() const {
    if (index_.made) return index_;
    index_.made = true;
    for (size_t i = 0; i < parameters.size(); ++i)
        index_.parameters.try_emplace(NameId(parameters[i].name).value, int(i));
    for (const Layer& layer : layers) {
        auto& ids = index_.states.emplace_back();
        auto& byId = index_.byId.emplace_back();
        for (const State& state : layer.states) {
            const std::string& path = state.path.empty() ? state.name : state.path;
            ids.push_back({state.name, path, layer.name + "." + path});
        }
        // Names go in for the whole layer before paths, and paths before full paths, so a clash
        // goes to the plain name. A state "IdleGlitch" with the path "Show.IdleGlitch" in "Base
        // Layer" is also found as "Base Layer.Show.IdleGlitch".
        for (const auto id : {&StateIds::name, &StateIds::path, &StateIds::fullPath})
            for (size_t i = 0; i < ids.size(); ++i) byId.try_emplace((ids[i].*id).value, int(i));
    }
    return index_;
}

int ControllerData::parameter(NameId id) const {
    const auto& all = index().parameters;
    const auto found = id ? all.find(id.value) : all.end();
    return found == all.end() ? -1 : found->second;
}

// The layer has to be a valid index, it isn't tested here. An id that tests false gives -1 without
// a search.
int ControllerData::state(int layer, NameId id) const {
    const auto& all = index().byId[layer];
    const auto found = id ? all.find(id.value) : all.end();
    return found == all.end() ? -1 : found->second;
}

std::string ControllerData::problem() const {
    const auto wrong = [&](const std::string& what) { return "controller \"" + name + "\": " + what; };
    for (const auto& clip : clips) {
        if (!clip) return wrong("a clip is missing");
        if (const std::string problem = clip->problem(); !problem.empty()) return wrong(problem);
    }
    const auto isParameter = [&](int index) { return index >= 0 && index < int(parameters.size()); };
    const auto isMotion = [&](const Motion& motion) {
        // A clip of -1 is allowed and stands for none, just as a negative parameter does.
        for (const Motion::Child& child : motion.children)
            if (child.clip < -1 || child.clip >= int(clips.size())) return false;
        return (motion.parameterX < 0 || isParameter(motion.parameterX)) &&
               (motion.parameterY < 0 || isParameter(motion.parameterY));
    };
    if (layers.empty()) return wrong("it has no layer");
    for (size_t l = 0; l < layers.size(); ++l) {
        const Layer& layer = layers[l];
        const auto areTransitions = [&](const std::vector<Transition>& transitions) {
            for (const Transition& transition : transitions) {
                if (transition.target < 0 || transition.target >= int(layer.states.size())) return false;
                // An infinite exit time passes, but one that is not a number would make every
                // comparison with it false.
                if (!std::isfinite(transition.duration) || std::isnan(transition.exitTime)) return false;
                for (const Condition& condition : transition.conditions)
                    if (!isParameter(condition.parameter)) return false;
            }
            return true;
        };
        // A layer can follow only an earlier one that follows none itself, so the first layer
        // never follows and there are no chains or circles. It uses its leader's states, so its
        // own entry and states aren't tested.
        if (layer.follows >= 0) {
            if (layer.follows >= int(l) || layers[layer.follows].follows >= 0)
                return wrong("layer \"" + layer.name + "\" follows none that it can follow");
            for (const Motion& motion : layer.motions)
                if (!isMotion(motion)) return wrong("layer \"" + layer.name + "\" names an unknown clip or parameter");
            continue;
        }
        // This catches a layer without states as well, since then even entry 0 is out of range.
        if (layer.entry < 0 || layer.entry >= int(layer.states.size()))
            return wrong("layer \"" + layer.name + "\" has no entry state");
        if (!areTransitions(layer.anyState)) return wrong("layer \"" + layer.name + "\" has a transition to nowhere");
        for (const State& state : layer.states) {
            if (!isMotion(state.motion))
                return wrong("state \"" + state.name + "\" names an unknown clip or parameter");
            if (!areTransitions(state.transitions))
                return wrong("state \"" + state.name + "\" has a transition to nowhere");
            if (!std::isfinite(state.speed)) return wrong("state \"" + state.name + "\" has no speed");
        }
    }
    return {};
}

}
