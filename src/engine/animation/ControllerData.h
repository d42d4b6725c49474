#pragma once
#include "engine/NameId.h"
#include "engine/animation/ClipData.h"
#include <limits>
#include <memory>
#include <unordered_map>

namespace engine {

// What an animator plays: layers of states, the transitions between them and the parameters that those ask for.
// Shared by every animator that plays it, and never changed then.
struct ControllerData {
    struct Parameter {
        enum class Kind { Float, Integer, Flag, Trigger };
        std::string name = {};
        Kind kind = Kind::Flag;
        float initial = 0;
    };
    struct Condition {
        enum class Test { On, Off, Greater, Less, Equal, NotEqual };
        int parameter = 0;
        Test test = Test::On;
        float value = 0;
    };
    struct Transition {
        int target = 0;
        std::vector<Condition> conditions = {};
        float exitTime = -1;  // the normalised time that has to pass first; below 0: none
        float duration = 0;   // seconds
        bool toItself = true; // from any state: also while the target itself runs
    };
    // One clip, or several that parameters blend.
    struct Motion {
        struct Child {
            int clip = -1;
            float x = 0, y = 0;
        };
        std::vector<Child> children = {}; // empty: no clip
        int parameterX = -1, parameterY = -1;
    };
    struct State {
        std::string name = {}, path = {}; // path: within the layer, "Show.IdleGlitch"; empty when it is the name
        Motion motion = {};
        float speed = 1;
        std::vector<Transition> transitions = {};
    };
    struct Layer {
        std::string name = {};
        std::vector<State> states = {};
        std::vector<Transition> anyState = {};
        int entry = 0;
        float weight = 1;
        // Paths of the nodes that it may move, with all below them; empty: every node.
        std::vector<std::string> mask = {};
        int follows = -1;                 // shows the states of that layer at their times, with clips of its own
        std::vector<Motion> motions = {}; // of a following layer, by the leader's states
        bool lookAt = false;
    };

    std::string name;
    std::vector<Parameter> parameters;
    std::vector<std::shared_ptr<const ClipData>> clips;
    std::vector<Layer> layers;

    int addClip(ClipData clip);

    // The ids of all names, made when they are first asked for. From then on the data stays as it is; a copy may
    // change.
    struct StateIds {
        NameId name, path, fullPath;
    };
    const StateIds& ids(int layer, int state) const { return index().states[layer][state]; }
    int parameter(NameId id) const;        // -1: there is none
    int state(int layer, NameId id) const; // by name, path or full path; -1: there is none

    std::string problem() const; // nothing when every index and clip holds, else what is wrong

private:
    struct Index {
        bool made = false;
        std::unordered_map<int32_t, int> parameters;
        std::vector<std::vector<StateIds>> states = {};
        std::vector<std::unordered_map<int32_t, int>> byId = {};

        Index() = default;
        Index(const Index&) {}
        Index& operator=(const Index&) { return *this = Index(), *this; }
        Index& operator=(Index&&) = default;
    };
    const Index& index() const;

    mutable Index index_;
};

}
