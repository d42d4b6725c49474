/*
 * Turns animation clips and controllers into trees of base::Value and back. The write functions
 * leave out many entries that hold their default, and readClip and readController fill these in
 * again. Maps with fixed entries are read through a MotionReader, which remembers the names asked
 * for, so that a misspelt entry is an error instead of a silent default. The tree names
 * parameters, states and leading layers where the data has indices, so ControllerReader takes
 * parameters first, then clips, then layers, and in a layer the state names before the
 * transitions. A controller may also be given as one line, which controllerFromLine expands.
 */
#include "engine/animation/MotionFile.h"
#include "engine/animation/ControllerLine.h"
#include <charconv>
#include <stdexcept>

namespace engine {

namespace {

using base::Value;
using Parameter = ControllerData::Parameter;
using Condition = ControllerData::Condition;
using Transition = ControllerData::Transition;
using Motion = ControllerData::Motion;

// The errors found while reading here leave as std::runtime_error; those of controllerFromLine are
// std::invalid_argument, which does not derive from it, so a caller of readController has to
// expect both.
[[noreturn]] void fail(const std::string& what) { throw std::runtime_error(what); }

// --- Reading maps whose entries may be left out, but not misspelt

class MotionReader {
public:
    // The text in where opens each message of this reader, so it should tell the user which clip,
    // state or layer is meant.
    MotionReader(const Value& map, std::string where) : map_(map), where_(std::move(where)) {
        if (!map.isMap()) fail(where_ + ": a map was expected");
    }
    // Call it last: an entry that has not been asked for by then counts as unknown, even if a
    // later line would have read it.
    void end() const { // all that can stand there has been asked for
        for (const auto [key, value] : map_.asMap())
            if (std::find(asked_.begin(), asked_.end(), key.text()) == asked_.end())
                fail(where_ + ": unknown entry \"" + key.string() + "\"");
    }

    // Notes the name even when the entry is missing, and takes an entry that is null for one left
    // out. The getters below come through here, so each of them also marks its name as known to
    // end().
    const Value* find(std::string_view name) {
        asked_.push_back(name);
        const Value* value = map_.find(name);
        return value && value->isNull() ? nullptr : value;
    }
    // A missing entry gives the default, but one of the wrong kind is an error and never falls
    // back to it. The same holds for number and flag.
    std::string text(std::string_view name, std::string otherwise = {}) {
        const Value* value = find(name);
        if (value && !value->isText()) wrong(name, "a text");
        return value ? std::string(value->asText()) : otherwise;
    }
    float number(std::string_view name, float otherwise) {
        const Value* value = find(name);
        if (value && !value->isNumber()) wrong(name, "a number");
        return value ? value->asFloat() : otherwise;
    }
    bool flag(std::string_view name, bool otherwise) {
        const Value* value = find(name);
        if (value && !value->isBool()) wrong(name, "true or false");
        return value ? value->asBool() : otherwise;
    }
    // A missing list reads as an empty one, so callers can loop without a check. The span owns
    // nothing: the map has to live as long as it is used.
    std::span<const Value> list(std::string_view name) {
        const Value* value = find(name);
        if (value && !value->isList()) wrong(name, "a list");
        return value ? value->asList() : std::span<const Value>();
    }
    [[noreturn]] void wrong(std::string_view name, const char* expected) const {
        fail(where_ + ": \"" + std::string(name) + "\" has to be " + expected);
    }
    const std::string& where() const { return where_; }

private:
    // Held by reference, so the map has to outlive the reader.
    const Value& map_;
    std::string where_;
    // Views, not copies: a name passed to find has to outlive the reader, as the literals in the
    // calls below do.
    std::vector<std::string_view> asked_;
};

// --- Clips

Value write(const Curve& curve) {
    // A lone key at time 0 shrinks to its bare value, which readCurve takes for a constant: a key
    // at 0 with value 0.5 becomes 0.5. A lone key at time 1 stays a list, since its time would be
    // lost.
    if (curve.count() == 1 && curve[0].time == 0) return curve[0].value;
    std::vector<Value> keys;
    // Two numbers stand for a key with both tangents zero, as in [0.5, 1]. One tangent that is not
    // zero brings in both, as in [0.5, 1, 0, 2], because readCurve accepts two or four numbers but
    // not three.
    for (const Curve::Key& key : curve.keys())
        keys.push_back(key.inTangent == 0 && key.outTangent == 0
                           ? Value::list({key.time, key.value})
                           : Value::list({key.time, key.value, key.inTangent, key.outTangent}));
    return keys;
}

// The counterpart of write(const Curve&): a bare number gives a constant curve, a list gives one
// key for each element in the order of the list. An empty list gives a curve without keys.
Curve readCurve(const Value& value, const std::string& where) {
    if (value.isNumber()) return Curve::constant(value.asFloat());
    if (!value.isList()) fail(where + ": a curve is a number or a list of keys");
    std::vector<Curve::Key> keys;
    for (const Value& from : value.asList()) {
        const bool complete = from.isList() && (from.size() == 2 || from.size() == 4);
        // The test of complete comes first, so that the elements are looked at only when the key
        // is known to be a list of two or four.
        if (!complete ||
            !std::all_of(from.asList().begin(), from.asList().end(), [](const Value& v) { return v.isNumber(); }))
            fail(where + ": a key is [time, value] or [time, value, in tangent, out tangent]");
        Curve::Key& key = keys.emplace_back(Curve::Key{from[0].asFloat(), from[1].asFloat()});
        if (from.size() == 4) {
            key.inTangent = from[2].asFloat();
            key.outTangent = from[3].asFloat();
        }
    }
    return Curve(std::move(keys));
}

// --- Controllers

const char* sign(Condition::Test test) {
    // The spaces belong to the sign: conditions() joins with them and condition() searches for
    // them, so both sides have to change together. The default also catches On and Off, which is
    // why callers sort these out before they ask for a sign.
    switch (test) {
    case Condition::Test::Greater: return " > ";
    case Condition::Test::Less: return " < ";
    case Condition::Test::Equal: return " = ";
    default: return " != ";
    }
}

// Without a precision, to_chars gives the shortest text that from_chars reads back as the same
// float, whatever the locale: 0.1f becomes "0.1". It writes no terminating zero, so the string is
// made from the two ends.
std::string number(float value) {
    char text[32];
    return {text, std::to_chars(text, text + sizeof text, value).ptr};
}

// Looks up names for the indices in data without checking them, so the controller has to be
// consistent. It keeps a reference and has to be gone before the data is.
struct MotionWriter {
    const ControllerData& data;

    // Makes the texts that ControllerReader::condition takes apart: a flag that is on gives
    // "Visible", one that is off "!Visible", and Greater with 0.5 on Speed gives "Speed > 0.5".
    Value conditions(const std::vector<Condition>& from) const {
        std::vector<Value> list;
        for (const Condition& each : from) {
            const std::string& name = data.parameters[each.parameter].name;
            if (each.test == Condition::Test::On)
                list.emplace_back(name);
            else if (each.test == Condition::Test::Off)
                list.emplace_back("!" + name);
            else
                list.emplace_back(name + sign(each.test) + number(each.value));
        }
        return list;
    }
    // Targets are indices into the states of the layer passed in, so it has to be the one that
    // owns the transitions. What is left out here matches the defaults in
    // ControllerReader::transitions: no conditions, exit time -1, fade 0 and again true.
    Value transitions(const std::vector<Transition>& from, const ControllerData::Layer& layer) const {
        std::vector<Value> list;
        for (const Transition& each : from) {
            std::vector<Value::Entry> entries{{"state", layer.states[each.target].name}};
            if (!each.conditions.empty()) entries.push_back({"if", conditions(each.conditions)});
            // Zero is a real exit time and has to be written; a negative one means that there is
            // none.
            if (each.exitTime >= 0) entries.push_back({"at", each.exitTime});
            if (each.duration > 0) entries.push_back({"fade", each.duration});
            if (!each.toItself) entries.push_back({"again", false});
            list.push_back(Value::map(entries));
        }
        return list;
    }
    // A clip is named by its place, since names need not differ.
    Value motion(const Motion& from) const {
        // Null rather than nothing: in a layer's list of motions it keeps the place of an empty
        // one, so that those behind it do not move up.
        if (from.children.empty()) return {};
        // With one clip and no parameter for x the place alone is enough, and
        // ControllerReader::motion turns it back into a single child.
        if (from.children.size() == 1 && from.parameterX < 0) return from.children[0].clip;
        std::vector<Value> clips;
        for (const Motion::Child& child : from.children)
            clips.push_back(Value::map({{"clip", child.clip}, {"x", child.x}, {"y", child.y}}));
        // A missing parameter becomes null, which MotionReader::find treats as left out, so the
        // index keeps its default on reading.
        const auto parameter = [&](int index) { return index < 0 ? Value() : Value(data.parameters[index].name); };
        return Value::map(
            {{"x", parameter(from.parameterX)}, {"y", parameter(from.parameterY)}, {"clips", std::move(clips)}});
    }
};

// Collects one controller. The methods look names up in what has been read so far, so the order of
// calls in readController matters.
struct ControllerReader {
    ControllerData data;
    // From a clip's name to its place in data.clips; readController fills it before the first
    // layer is read.
    std::map<std::string, int, std::less<>> clips;

    // Gives the index of the first parameter with that name, and throws when there is none, so
    // callers need not check the result.
    int parameter(std::string_view name, const std::string& where) const {
        for (size_t i = 0; i < data.parameters.size(); ++i)
            if (data.parameters[i].name == name) return int(i);
        fail(where + ": there is no parameter \"" + std::string(name) + "\"");
    }

    // The order of the map sets the indices that conditions and motions refer to. The kind follows
    // from the value: true or false leaves the default kind, "trigger" makes a trigger and a
    // number an integer or a float.
    void parameters(const Value& map) {
        if (!map.isMap()) fail("\"parameters\" has to be a map");
        for (const auto [key, value] : map.asMap()) {
            Parameter& parameter = data.parameters.emplace_back();
            parameter.name = key.string();
            if (value.isBool()) {
                parameter.initial = value.asBool();
            } else if (value.isNumber()) {
                // Here the kind of number matters, not its size, which is why write() hands over
                // an int for integer parameters.
                parameter.kind = value.isInteger() ? Parameter::Kind::Integer : Parameter::Kind::Float;
                parameter.initial = value.asFloat();
            } else if (value.isText() && value.asText() == "trigger") {
                parameter.kind = Parameter::Kind::Trigger;
            } else {
                fail("parameter \"" + parameter.name + "\" has to be true, false, a number or \"trigger\"");
            }
        }
    }

    // Looks for a comparison first and takes the text for a flag or trigger only if there is none.
    // In "Speed > 0.5" the sign is found at 5 and is three long, so the name is the first five
    // characters and the number starts at 8.
    Condition condition(const Value& value, const std::string& where) const {
        if (!value.isText()) fail(where + ": a condition is a text");
        const std::string_view text = value.asText();
        using Test = Condition::Test;
        for (const Test test : {Test::NotEqual, Test::Greater, Test::Less, Test::Equal}) {
            const std::string_view between = sign(test);
            const size_t at = text.find(between);
            if (at == text.npos) continue;
            const std::string_view right = text.substr(at + between.size());
            Condition condition{parameter(text.substr(0, at), where), test, 0};
            const auto [end, error] = std::from_chars(right.data(), right.data() + right.size(), condition.value);
            // The number has to reach to the end of the text: "Speed > 0.5x" is refused, and so is
            // a second space behind the sign, since from_chars skips no blanks.
            if (error != std::errc() || end != right.data() + right.size())
                fail(where + ": \"" + std::string(text) + "\" compares with no number");
            return condition;
        }
        const bool off = text.starts_with('!');
        return {parameter(off ? text.substr(1) : text, where), off ? Test::Off : Test::On, 0};
    }

    // Needs the names of all states of the layer in place, because a target is turned into an
    // index at once. If several states share a name, the first is meant.
    std::vector<Transition> transitions(std::span<const Value> list, const ControllerData::Layer& layer,
                                        const std::string& where) const {
        std::vector<Transition> out;
        for (const Value& from : list) {
            MotionReader in(from, where);
            Transition& transition = out.emplace_back();
            const std::string target = in.text("state");
            const auto state = std::find_if(layer.states.begin(), layer.states.end(),
                                            [&](const auto& each) { return each.name == target; });
            if (state == layer.states.end()) fail(where + ": there is no state \"" + target + "\"");
            transition.target = int(state - layer.states.begin());
            for (const Value& each : in.list("if")) transition.conditions.push_back(condition(each, where));
            // Any negative exit time counts as none when the controller is written again.
            transition.exitTime = in.number("at", -1);
            transition.duration = in.number("fade", 0);
            transition.toItself = in.flag("again", true);
            in.end();
        }
        return out;
    }

    // An integer is the place in data.clips, as MotionWriter writes it, and is passed on as it
    // stands; a text is looked up by the clip's name.
    int clip(const Value& value, const std::string& where) const {
        if (value.isInteger()) return value.asInt();
        const auto found = value.isText() ? clips.find(value.asText()) : clips.end();
        if (found == clips.end())
            fail(where + ": there is no clip " +
                 (value.isText() ? "\"" + std::string(value.asText()) + "\"" : "of that kind"));
        return found->second;
    }

    // Takes three forms: null or nothing for an empty motion, a name or place for a single clip,
    // and a map for several clips with the parameters x and y.
    Motion motion(const Value* value, const std::string& where) const {
        Motion motion;
        if (!value || value->isNull()) return motion;
        if (!value->isMap()) {
            motion.children.push_back({clip(*value, where)});
            return motion;
        }
        MotionReader in(*value, where);
        if (const std::string x = in.text("x"); !x.empty()) motion.parameterX = parameter(x, where);
        if (const std::string y = in.text("y"); !y.empty()) motion.parameterY = parameter(y, where);
        for (const Value& each : in.list("clips")) {
            MotionReader child(each, where);
            const Value* name = child.find("clip");
            // A child without a clip is kept with -1 in its place, so its position still counts
            // among the children.
            motion.children.push_back({name ? clip(*name, where) : -1, child.number("x", 0), child.number("y", 0)});
            child.end();
        }
        in.end();
        return motion;
    }

    // The layer is built on its own and joins data.layers at the end, so while it is read the list
    // holds just the layers before it.
    void layer(const Value& value) {
        ControllerData::Layer layer;
        MotionReader in(value, "a layer");
        // The default name counts from the layers already there: the first is "Base Layer", the
        // second "Layer 1", the third "Layer 2".
        layer.name =
            in.text("name", data.layers.empty() ? "Base Layer" : "Layer " + std::to_string(data.layers.size()));
        layer.weight = in.number("weight", 1);
        layer.lookAt = in.flag("lookAt", false);
        for (const Value& each : in.list("mask")) layer.mask.emplace_back(each.isText() ? each.asText() : "");
        // Since only earlier layers are searched, a layer can follow neither itself nor a later
        // one, and no circle can arise. An entry that is not a text matches none and ends in the
        // same error.
        if (const Value* follows = in.find("follows")) {
            const auto leader = std::find_if(data.layers.begin(), data.layers.end(), [&](const auto& each) {
                return follows->isText() && each.name == follows->asText();
            });
            if (leader == data.layers.end()) fail("layer \"" + layer.name + "\" follows none of the layers before it");
            layer.follows = int(leader - data.layers.begin());
        }
        const auto states = in.list("states");
        // Reads the name straight from the value, because the label is needed before there is a
        // MotionReader to ask.
        const auto where = [&](const Value& state) {
            const Value* name = state.isMap() ? state.find("name") : nullptr;
            return "state \"" + (name && name->isText() ? std::string(name->asText()) : "?") + "\"";
        };
        for (const Value& each : states) // first all names, since transitions lead both ways
            if (each.isMap() && each.find("name") && each["name"].isText())
                layer.states.emplace_back().name = each["name"].asText();
            else
                fail("layer \"" + layer.name + "\" has a state without a name");
        // The pass above added one state for each element in the same order, so index i means the
        // same state in both. Nothing may be added to layer.states here, or the reference to the
        // state could dangle.
        for (size_t i = 0; i < states.size(); ++i) {
            ControllerData::State& state = layer.states[i];
            MotionReader from(states[i], where(states[i]));
            // The name has been read above; asking again just marks it as known, as end() would
            // otherwise report it.
            from.find("name");
            state.path = from.text("path");
            state.speed = from.number("speed", 1);
            state.motion = motion(from.find("clip"), from.where());
            state.transitions = transitions(from.list("to"), layer, from.where());
            from.end();
        }
        layer.anyState = transitions(in.list("any"), layer, "layer \"" + layer.name + "\"");
        // Null elements become empty motions, so the places in layer.motions are the places in the
        // list.
        for (const Value& each : in.list("clips"))
            layer.motions.push_back(motion(&each, "layer \"" + layer.name + "\""));
        // Wraps the name in a transition with nothing but a target, to get the same lookup and
        // error as elsewhere, and keeps its index. The temporary list lives until the end of the
        // statement, long enough for the reader inside. Without the entry, layer.entry keeps its
        // default.
        if (const std::string entry = in.text("entry"); !entry.empty())
            layer.entry = transitions(std::vector<Value>{Value::map({{"state", entry}})}, layer, "the entry")[0].target;
        in.end();
        data.layers.push_back(std::move(layer));
    }
};

}

// A track gets either "keys" or "assets", never both; for assets the curve is left out, since
// readClip rebuilds it from their times.
Value write(const ClipData& clip) {
    std::vector<Value> tracks, events;
    for (const ClipTrack& track : clip.tracks) {
        std::vector<Value> keys;
        for (const Curve& part : track.parts) keys.push_back(write(part));
        std::vector<Value::Entry> entries;
        if (!track.path.empty()) entries.push_back({"path", track.path});
        if (!track.component.empty()) entries.push_back({"component", track.component});
        entries.push_back({"field", track.field});
        std::vector<Value> assets;
        // Asset i takes its time from key i of the first part. Without assets the first test fails
        // at once and parts[0] is not touched; a track with assets needs at least one part.
        for (size_t i = 0; i < track.assets.size() && i < track.parts[0].keys().size(); ++i)
            assets.push_back(Value::list({track.parts[0][int(i)].time, track.assets[i]}));
        entries.push_back(assets.empty() ? Value::Entry{"keys", std::move(keys)}
                                         : Value::Entry{"assets", std::move(assets)});
        tracks.push_back(Value::map(entries));
    }
    for (const ClipEvent& event : clip.events) {
        std::vector<Value::Entry> entries{{"time", event.time}, {"call", event.operation}};
        // At most one of the three applies, as a variant holds one alternative at a time. An event
        // without such an argument gets no "with".
        if (const int* whole = std::get_if<int>(&event.argument)) entries.push_back({"with", *whole});
        if (const float* real = std::get_if<float>(&event.argument)) entries.push_back({"with", *real});
        if (const std::string* text = std::get_if<std::string>(&event.argument)) entries.push_back({"with", *text});
        events.push_back(Value::map(entries));
    }
    return Value::map({{"name", clip.name},
                       {"length", clip.length},
                       {"loop", clip.loop},
                       {"tracks", std::move(tracks)},
                       {"events", std::move(events)}});
}

// Reads the form that write(const ClipData&) makes. Events may stand in any order, and the
// finished clip has to pass its own check.
ClipData readClip(const Value& value) {
    ClipData clip;
    // Fetched ahead of the reader, whose label needs it. The test for a map comes first so that a
    // wrong value still reaches the reader's own error.
    const Value* name = value.isMap() ? value.find("name") : nullptr;
    MotionReader in(value, "clip \"" + (name && name->isText() ? std::string(name->asText()) : "") + "\"");
    clip.name = in.text("name");
    clip.length = in.number("length", -1);
    clip.loop = in.flag("loop", false);
    for (const Value& each : in.list("tracks")) {
        MotionReader from(each, in.where());
        ClipTrack& track = clip.tracks.emplace_back();
        track.path = from.text("path");
        track.component = from.text("component");
        track.field = from.text("field");
        for (const Value& keys : from.list("keys")) track.parts.push_back(readCurve(keys, in.where()));
        std::vector<Curve::Key> steps;
        for (const Value& asset : from.list("assets")) {
            if (!asset.isList() || asset.size() != 2 || !asset[0].isNumber() || !asset[1].isText())
                fail(in.where() + ": an asset is [time, path]");
            // The value of a key is the place of its asset: [0, "a"] and [0.5, "b"] give the
            // values 0 and 1. The size is taken before the key is added, which keeps it in step
            // with track.assets.
            steps.push_back({asset[0].asFloat(), float(steps.size()), 0, std::numeric_limits<float>::infinity()});
            track.assets.emplace_back(asset[1].asText());
        }
        // Assets take the place of whatever "keys" gave: the track then has this one part.
        if (!steps.empty()) track.parts = {Curve(std::move(steps))};
        from.end();
    }
    for (const Value& each : in.list("events")) {
        MotionReader from(each, in.where());
        ClipEvent& event = clip.events.emplace_back();
        event.time = from.number("time", 0);
        event.operation = from.text("call");
        if (const Value* with = from.find("with")) {
            // Integers are asked for first because they count as numbers too and would otherwise
            // turn into floats. Whatever is no number goes through text(), which refuses anything
            // but a text.
            if (with->isInteger())
                event.argument = with->asInt();
            else if (with->isNumber())
                event.argument = with->asFloat();
            else
                event.argument = from.text("with");
        }
        from.end();
    }
    in.end();
    // Stable, so that events at the same time keep the order of the file: times 0.5, 0.2, 0.5
    // become 0.2 and then the two at 0.5 as they were written.
    std::stable_sort(clip.events.begin(), clip.events.end(),
                     [](const ClipEvent& a, const ClipEvent& b) { return a.time < b.time; });
    if (const std::string problem = clip.problem(); !problem.empty()) fail(problem);
    return clip;
}

// Clips are written out whole, including those that were found by a path, so the result can be
// read without a ClipFinder.
Value write(const ControllerData& data) {
    const MotionWriter out{data};
    std::vector<Value::Entry> parameters;
    for (const Parameter& parameter : data.parameters) {
        // Starts as true or false, which is right for a flag; the lines below replace it for the
        // other kinds.
        Value initial = parameter.initial != 0;
        if (parameter.kind == Parameter::Kind::Trigger) initial = "trigger";
        if (parameter.kind == Parameter::Kind::Integer) initial = int(parameter.initial);
        if (parameter.kind == Parameter::Kind::Float) initial = parameter.initial;
        parameters.push_back({parameter.name, std::move(initial)});
    }
    std::vector<Value> clips, layers;
    // The order has to stay, since motions refer to clips by place. The pointers are followed
    // unchecked, so none may be null.
    for (const auto& clip : data.clips) clips.push_back(write(*clip));
    for (const ControllerData::Layer& layer : data.layers) {
        std::vector<Value> states, motions, mask;
        for (const ControllerData::State& state : layer.states) {
            std::vector<Value::Entry> entries{{"name", state.name}};
            if (!state.path.empty()) entries.push_back({"path", state.path});
            if (state.speed != 1) entries.push_back({"speed", state.speed});
            if (!state.motion.children.empty()) entries.push_back({"clip", out.motion(state.motion)});
            if (!state.transitions.empty()) entries.push_back({"to", out.transitions(state.transitions, layer)});
            states.push_back(Value::map(entries));
        }
        // Unlike the states above, which drop an empty motion, this list keeps it as null so that
        // the places hold.
        for (const Motion& motion : layer.motions) motions.push_back(out.motion(motion));
        for (const std::string& path : layer.mask) mask.emplace_back(path);
        std::vector<Value::Entry> entries{{"name", layer.name}, {"states", std::move(states)}};
        // Without states there is no name to look up, so the entry is left out and layer.entry is
        // not used as an index.
        if (!layer.states.empty()) entries.push_back({"entry", layer.states[layer.entry].name});
        if (!layer.anyState.empty()) entries.push_back({"any", out.transitions(layer.anyState, layer)});
        if (layer.weight != 1) entries.push_back({"weight", layer.weight});
        if (!mask.empty()) entries.push_back({"mask", std::move(mask)});
        if (layer.follows >= 0) entries.push_back({"follows", data.layers[layer.follows].name});
        if (!motions.empty()) entries.push_back({"clips", std::move(motions)});
        if (layer.lookAt) entries.push_back({"lookAt", true});
        layers.push_back(Value::map(entries));
    }
    return Value::map({{"name", data.name},
                       {"parameters", Value::map(parameters)},
                       {"layers", std::move(layers)},
                       {"clips", std::move(clips)}});
}

// Needs find only for clips that are given as a path; without it such a clip is an error, while
// clips written out in place still work.
ControllerData readController(const Value& value, const ClipFinder& find) {
    ControllerReader reader;
    MotionReader in(value, "controller");
    const std::string name = in.text("name");
    // A line stands for the whole controller: only the name may be beside it, because end() is
    // reached before anything else has been asked for, so "layers" next to it is reported as
    // unknown.
    if (const std::string line = in.text("line"); !line.empty()) {
        reader.data = controllerFromLine(line);
        reader.data.name = name;
        in.end();
        // The data is a member of a local object, not the object itself, so without the move it
        // would be copied.
        return std::move(reader.data);
    }
    reader.data.name = name;
    if (const Value* parameters = in.find("parameters")) reader.parameters(*parameters);
    for (const Value& each : in.list("clips")) {
        std::shared_ptr<const ClipData> clip;
        if (each.isText()) {
            if (find) clip = find(each.asText());
            if (!clip) fail("controller \"" + name + "\": there is no clip at \"" + std::string(each.asText()) + "\"");
        } else {
            clip = std::make_shared<const ClipData>(readClip(each));
        }
        // The key is the clip's own name, not the path it was found at. When a name comes twice
        // the first keeps it, and the later clip can be reached by its place. The size is read
        // before the clip is added, so it is the place it gets.
        reader.clips.try_emplace(clip->name, int(reader.data.clips.size()));
        reader.data.clips.push_back(std::move(clip));
    }
    for (const Value& each : in.list("layers")) reader.layer(each);
    in.end();
    // Checked at the end, when parameters, clips and layers are all in place to be compared with
    // one another.
    if (const std::string problem = reader.data.problem(); !problem.empty()) fail(problem);
    return std::move(reader.data);
}

}
