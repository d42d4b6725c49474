/*
 * Lays out the animator controller of a body as plain data: a base layer, arm and leg layers that
 * follow it, and a separate face layer. bodyController adds states from the rows, then those for
 * special attacks, then one for each blend, in the form that moveBlends supplies. States, clips,
 * parameters and layers refer to one another by index, so the order in which they are added
 * matters. The motions of arm and leg run parallel to the states of the body.
 */
#include "avatar/AvatarController.h"
#include <algorithm>
#include <unordered_set>

namespace Common::Avatar {

namespace {

using engine::ControllerData;
using Condition = ControllerData::Condition;

constexpr float PlaceholderSeconds = 1;

struct Maker {
    ControllerData data;
    std::unordered_map<std::string, int> clips;

    // Gives the index of a clip, which is added at the first request: "a01" and "chr" make
    // "anim_a01_chr". Later requests get the same clip, and the loop flag of the first one stands.
    int placeholder(const std::string& state, const std::string& region, bool loop) {
        const std::string name = "anim_" + state + "_" + region;
        const auto [found, fresh] = clips.try_emplace(name, 0);
        if (fresh) found->second = data.addClip({.name = name, .length = PlaceholderSeconds, .loop = loop});
        return found->second;
    }

    // Returns an index, not a reference, because adding a further state may move the earlier ones
    // in memory.
    int add(ControllerData::Layer& layer, const std::string& name) {
        layer.states.emplace_back().name = name;
        return int(layer.states.size()) - 1;
    }
};

}

std::vector<MoveBlend> moveBlends() {
    // Five points: the middle, then y up, y down, x down and x up. For kind "a", a01 lies at (0,
    // 0) and a04 at (-1, 0).
    const auto ways = [](const char* name, const std::string& kind) {
        return MoveBlend{name,
                         {{kind + "01", 0, 0},
                          {kind + "02", 0, 1},
                          {kind + "03", 0, -1},
                          {kind + "04", -1, 0},
                          {kind + "05", 1, 0}}};
    };
    return {ways("shootingMove", "a"),
            ways("combatMove", "d"),
            ways("interlockCombat", "i"),
            ways("spCombo", "d"),
            // At home a body walks, and at half the speed in states of their own.
            {"homeMove",
             {{"z01", 0, 1},
              {"z02", 0, -1},
              {"z03", -1, 0},
              {"z04", 1, 0},
              {"z05", 0, 0.5f},
              {"z06", 0, -0.5f},
              {"z07", -0.5f, 0},
              {"z08", 0.5f, 0}}}};
}

engine::ControllerData bodyController(const std::vector<BodyState>& rows, const std::vector<MoveBlend>& blends) {
    Maker make;
    ControllerData& data = make.data;
    data.name = "allStatesAnimationController";
    using Kind = ControllerData::Parameter::Kind;
    // The order is fixed: the blends use 0 and 1 as their axes, and the loops of skills and
    // special attacks leave on 2, 3 and 4.
    data.parameters = {{"DirectionX", Kind::Float},
                       {"DirectionY", Kind::Float},
                       {"armSkillOutTrigger", Kind::Trigger},
                       {"legSkillOutTrigger", Kind::Trigger},
                       {"spOutTrigger", Kind::Trigger}};

    ControllerData::Layer body{.name = "Base Layer", .lookAt = true};
    // The 0 is the body's place in data.layers, so the body must stay first there.
    ControllerData::Layer arm{.name = "arm", .follows = 0}, leg{.name = "leg", .follows = 0};
    make.add(body, "start"); // not "end": whoever waits for that would think that a motion is over
    const int end = make.add(body, "end");

    const auto motions = [&](int state, const std::string& id, const std::string& category, bool loop) {
        const char* region = category.starts_with("customHome") ? "cstm" : category.starts_with("home") ? "hom" : "chr";
        body.states[state].motion.children = {{make.placeholder(id, region, loop)}};
        // Keeps the index of a motion equal to that of its body state. A home state gets an empty
        // entry in both layers.
        arm.motions.resize(state + 1);
        leg.motions.resize(state + 1);
        if (std::string_view(region) != "chr") return;
        arm.motions[state].children = {{make.placeholder(id, "arm", loop)}};
        leg.motions[state].children = {{make.placeholder(id, "leg", loop)}};
    };

    std::unordered_set<std::string> blended{"start", "end"};
    for (const MoveBlend& blend : blends) blended.insert(blend.name);
    for (const BodyState& row : rows) {
        // Skips a repeated id, and also rows named like "start", "end" or a blend, whose states
        // are made elsewhere.
        if (!blended.insert(row.id).second) continue;
        const int state = make.add(body, row.id);
        motions(state, row.id, row.category, row.loop);
        // Taken after the state was added, and used only until the next one, which could move the
        // states.
        auto& transitions = body.states[state].transitions;
        const bool home = row.category.starts_with("home") || row.category.starts_with("customHome");
        // A battle waits for a motion's last picture, so that holds; a home waits until the motion has been left.
        if (home && !row.loop) transitions.push_back({.target = end, .exitTime = 1});
        // The index of the trigger in data.parameters, or -1 for none. A looping "legSkillLoop"
        // row gets 3, so legSkillOutTrigger sends it to "end".
        const int out = row.category == "armSkillLoop"   ? 2
                        : row.category == "legSkillLoop" ? 3
                        : row.category == "spAttack"     ? 4
                                                         : -1;
        if (row.loop && out >= 0) transitions.push_back({.target = end, .conditions = {{out, Condition::Test::On}}});
    }
    // Special attacks come in threes: begin, loop and end; the end is also reached under a name of its own.
    const auto find = [&](const std::string& name) {
        const auto& states = body.states;
        const auto at =
            std::find_if(states.begin(), states.end(), [&](const auto& state) { return state.name == name; });
        return at == states.end() ? -1 : int(at - states.begin());
    };
    // Nine groups, from 1 to 25 in steps of 3. For 4, the state "e04_e06" plays the clips of e06,
    // and e04 leads into e05 when it has run out, provided that both have rows.
    for (int first = 1; first <= 25; first += 3) {
        const auto name = [](int number) { return "e" + std::string(number < 10 ? "0" : "") + std::to_string(number); };
        motions(make.add(body, name(first) + "_" + name(first + 2)), name(first + 2), "spAttack", false);
        if (const int begin = find(name(first)), loop = find(name(first + 1)); begin >= 0 && loop >= 0)
            body.states[begin].transitions.push_back({.target = loop, .exitTime = 1});
    }
    for (const MoveBlend& blend : blends) {
        const int state = make.add(body, blend.name);
        const bool home = blend.name.starts_with("home");
        arm.motions.resize(state + 1);
        leg.motions.resize(state + 1);
        // Places each way at its point on the two direction axes. If a row has already made the
        // clip, that one is shared and keeps its own loop flag.
        const auto mix = [&](ControllerData::Motion& motion, const char* region) {
            motion.parameterX = 0;
            motion.parameterY = 1;
            for (const MoveBlend::Way& way : blend.ways)
                motion.children.push_back({make.placeholder(way.state, region, true), way.x, way.y});
        };
        mix(body.states[state].motion, home ? "hom" : "chr");
        // As with the home rows, the entries for arm and leg stay empty.
        if (home) continue;
        mix(arm.motions[state], "arm");
        mix(leg.motions[state], "leg");
    }

    // Follows no other layer and starts with weight 0, so faces have no effect until the weight is
    // raised.
    ControllerData::Layer face{.name = "face", .weight = 0};
    make.add(face, "empty"); // here alone: the body must not stop when a face ends
    const int faceEnd = make.add(face, "end");
    // The ids keep three digits: 9 gives "face_009" and 10 gives "face_010". Each face leads to
    // the "end" of this layer, as targets count within their own layer.
    for (int i = 1; i <= 30; ++i) {
        const std::string id = "face_" + std::string(i < 10 ? "00" : "0") + std::to_string(i);
        const int state = make.add(face, id);
        face.states[state].motion.children = {{make.placeholder(id, "chr", false)}};
        face.states[state].transitions.push_back({.target = faceEnd, .exitTime = 1});
    }

    data.layers = {std::move(body), std::move(arm), std::move(leg), std::move(face)};
    // A member is not moved by a plain return, so without std::move the whole data would be
    // copied.
    return std::move(make.data);
}

}
