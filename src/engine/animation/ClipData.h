#pragma once
#include "engine/Curve.h"
#include <variant>

namespace engine {

// At its time a clip calls an operation by name on the components of the animator's object.
struct ClipEvent {
    float time = 0; // seconds
    std::string operation = {};
    std::variant<std::monostate, int, float, std::string> argument = {}; // an enumeration's value stands as its number

    bool operator==(const ClipEvent&) const = default;
};

// What a clip writes: one value at or below the animator's object.
struct ClipTrack {
    std::string path = {};         // names down from the object, "a/b"; empty: the object itself
    std::string component = {};    // its class; empty: the object or its transform
    std::string field = {};        // "position", "active", "alpha_", "colour.r"
    std::vector<Curve> parts = {}; // one for each number of the value
    // Of a reference: paths of assets. The curve steps through their places in this list.
    std::vector<std::string> assets = {};

    bool operator==(const ClipTrack&) const = default;
};

struct ClipData {
    std::string name = {};
    float length = 0; // seconds
    bool loop = false;
    std::vector<ClipTrack> tracks = {};
    std::vector<ClipEvent> events = {}; // by time

    // Nothing when it can be played, else what is wrong with it.
    std::string problem() const;
};

}
