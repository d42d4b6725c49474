/*
 * Parses one line of text into a finished controller with states, clips, parameters and
 * transitions. Maker first picks out the items that concern the whole line, then expands numbered
 * ones and adds the rest in order, which creates states and notes beside them how they are to be
 * linked. Transitions are made only at the end, since they need the final home state and the
 * conditions that their targets have gathered. Further layers are copies of the first, and
 * ControllerData::problem has the last word. What can't be accepted is thrown as
 * std::invalid_argument.
 */
#include "engine/animation/ControllerLine.h"
#include "base/Text.h"
#include <charconv>
#include <stdexcept>
#include <utility>

namespace engine {

namespace {

using Transition = ControllerData::Transition;
using Condition = ControllerData::Condition;
using Parameter = ControllerData::Parameter;
using Test = Condition::Test;
using base::trimmed;

constexpr int MostCopies = 99; // of a state that an integer counts through
constexpr int MostStates = 1000;

// The whole text has to be the number. "2.5" is therefore nothing as an int, because the parser
// stops at the point; addCall relies on this to tell whole numbers from real ones.
template <class T>
std::optional<T> number(std::string_view text) {
    T value{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc() || end != text.data() + text.size() || text.empty()) return {};
    return value;
}

bool isOneOf(std::string_view name, std::initializer_list<std::string_view> names) {
    return std::find(names.begin(), names.end(), name) != names.end();
}

// Good for one call of make, which moves the result out. The states of the first layer and made_
// grow together, so one index serves both.
class Maker {
public:
    Maker(std::string_view line, const ControllerLineOptions& options) : line_(line), options_(options) {}

    ControllerData make() {
        std::vector<std::string_view> items;
        // Panel has to be known before any state is added, wherever it stands in the line, because
        // state() asks panel_ whether a new state goes back to Idle.
        for (const std::string_view item : split(line_, ";,"))
            if (item == "Panel" || item == "Panel on")
                beginPanel(item == "Panel on");
            else if (item.ends_with(" layers"))
                layers_ = count(item.substr(0, item.size() - 7));
            else if (!item.empty())
                items.push_back(item);
        for (const std::string_view item : items)
            for (const std::string& each : expanded(item)) add(each);
        finish();

        data_.layers.resize(layers_);
        data_.layers[0].name = "Base Layer";
        for (int i = 1; i < layers_; ++i) {
            // The copies share the clips, as their motions hold the same indices. finish has made
            // layer 0 by now, and layers_ is at least 1.
            data_.layers[i] = data_.layers[0];
            data_.layers[i].name = "Layer " + std::to_string(i);
        }
        if (const std::string problem = data_.problem(); !problem.empty()) fail(problem);
        return std::move(data_);
    }

private:
    struct Made {
        // The clip gathers its events and tracks here until finish moves it into the controller.
        ClipData clip;
        // The state that follows when this one has played once; -1 for none. It goes before
        // `returns`.
        int next = -1;
        bool returns = false; // goes back to Idle at its end, unless it is told another way
        // Flags that have to be off on each transition into this state.
        std::vector<int> unless;
    };

    [[noreturn]] void fail(const std::string& what) const {
        throw std::invalid_argument("controller line \"" + std::string(line_) + "\": " + what);
    }

    // At these characters, but not inside of brackets.
    std::vector<std::string_view> split(std::string_view text, std::string_view at) const {
        // With ";,", the text "A(x,y); B" gives "A(x,y)" and "B". Pieces come trimmed, and empty
        // ones are kept, so the callers have to deal with them.
        std::vector<std::string_view> pieces;
        int depth = 0;
        size_t from = 0;
        for (size_t i = 0; i < text.size(); ++i) {
            if (isOneOf(text.substr(i, 1), {"(", "[", "{"})) ++depth;
            // A closing bracket too many leaves the depth at -1, which the test behind the loop
            // reports as well.
            if (isOneOf(text.substr(i, 1), {")", "]", "}"}) && --depth < 0) break;
            if (depth || at.find(text[i]) == at.npos) continue;
            pieces.push_back(trimmed(text.substr(from, i - from)));
            from = i + 1;
        }
        if (depth) fail("a bracket has no partner");
        pieces.push_back(trimmed(text.substr(from)));
        return pieces;
    }

    int count(std::string_view text) const {
        const auto value = number<int>(trimmed(text));
        if (!value || *value < 1 || *value > 32) fail("\"" + std::string(text) + "\" is no count of layers");
        return *value;
    }

    // Makes one item for each number of a range in braces: "Show{0..10..5}" becomes Show0, Show5
    // and Show10, the third number being the step, which is 1 if left out. An item without braces
    // comes back as it is.
    std::vector<std::string> expanded(std::string_view item) const {
        const size_t open = item.find('{');
        if (open == item.npos) return {std::string(item)};
        const size_t close = item.find('}', open);
        const std::string_view range = item.substr(open + 1, close - open - 1);
        const size_t to = range.find("..");
        const size_t by = to == range.npos ? to : range.find("..", to + 2);
        if (to == range.npos) fail("\"" + std::string(range) + "\" is no range");
        const std::string_view firstText = range.substr(0, to);
        const auto first = number<int>(firstText);
        const auto last = number<int>(range.substr(to + 2, by == range.npos ? by : by - to - 2));
        const auto step = by == range.npos ? std::optional(1) : number<int>(range.substr(by + 2));
        if (!first || !last || !step || *first < 0 || *last < *first || *step < 1 || *last > MostStates)
            fail("\"" + std::string(range) + "\" is no range");
        const std::string_view braced = item.substr(open, close - open + 1);
        std::vector<std::string> out;
        for (int i = *first; i <= *last; i += *step) {
            std::string digits = std::to_string(i);
            // A first number with several digits sets the least width: {08..10} gives 08, 09 and
            // 10, while {8..10} gives 8, 9 and 10.
            if (firstText.size() > 1 && digits.size() < firstText.size())
                digits.insert(0, firstText.size() - digits.size(), '0');
            std::string& one = out.emplace_back(item);
            // Every repetition of the same braces gets the same number, so a state and the
            // operation it calls can be counted together.
            for (size_t at; (at = one.find(braced)) != one.npos;) one.replace(at, braced.size(), digits);
        }
        return out;
    }

    // Finds the parameter or makes it. A name keeps the kind of its first use, so one that is a
    // flag in one item can't be a trigger in another.
    int parameter(std::string_view name, Parameter::Kind kind) {
        for (size_t i = 0; i < data_.parameters.size(); ++i) {
            if (data_.parameters[i].name != name) continue;
            if (data_.parameters[i].kind != kind) fail("\"" + std::string(name) + "\" has two kinds");
            return int(i);
        }
        if (name.empty()) fail("a parameter has no name");
        data_.parameters.push_back({std::string(name), kind, 0});
        return int(data_.parameters.size()) - 1;
    }

    ControllerData::Layer& layer() {
        if (data_.layers.empty()) data_.layers.emplace_back();
        return data_.layers[0];
    }

    // Finds the state or makes it, so items may name the same state again to add to it or to link
    // it. Adding can move the elements of both vectors, so references into them don't outlast a
    // call of this.
    int state(std::string_view name) {
        auto& states = layer().states;
        for (size_t i = 0; i < states.size(); ++i)
            if (states[i].name == name) return int(i);
        if (states.size() >= MostStates) fail("it makes too many states");
        states.emplace_back().name = name;
        Made& made = made_.emplace_back();
        made.clip.name = name;
        made.clip.length = options_.length;
        // In a panel a state goes home to Idle by itself, except for those whose names stand for
        // showing or hiding.
        made.returns = panel_ && !isOneOf(name, {"In", "Out", "ToIn", "ToOut", "in", "out"});
        fade(name, made.clip);
        return int(states.size()) - 1;
    }

    void write(ClipData& clip, std::string_view path, std::string_view component, std::string_view field, float from,
               float to) const {
        // A change runs over the clip's whole length, so the length has to be set before anything
        // is written; state() does so before it calls fade.
        Curve curve = from == to ? Curve::constant(from) : Curve::linear(0, from, clip.length, to);
        clip.tracks.push_back({std::string(path), std::string(component), std::string(field), {std::move(curve)}});
    }

    // A hidden panel must not catch the taps that are meant for what lies under it.
    void fade(std::string_view name, ClipData& clip) const {
        if (!options_.canvasGroup) return;
        const bool shows = isOneOf(name, {"FadeIn", "In", "ToIn", "in"});
        const bool hides = isOneOf(name, {"FadeOut", "Out", "ToOut", "out"});
        const bool shown = name == "Idle", hidden = name == "Hidden";
        if (!shows && !hides && !shown && !hidden) return;
        // Alpha runs from 0 to 1 for FadeIn and from 1 to 0 for FadeOut; it stays 1 in Idle and 0
        // in Hidden.
        write(clip, "", "CanvasGroup", "alpha", shows || hidden ? 0 : 1, shows || shown ? 1 : 0);
        // Both ends are equal, which makes the curve constant: taps are caught from the first
        // moment of fading in and let through from the first moment of fading out.
        write(clip, "", "CanvasGroup", "blocksRaycasts", shows || shown, shows || shown);
    }

    void beginPanel(bool visible) {
        panel_ = true;
        visible_ = parameter("Visible", Parameter::Kind::Flag);
        data_.parameters[visible_].initial = visible;
        // These four are made before any other item is read, so an item that names one of them
        // extends it. FadeIn leads to Idle and FadeOut to Hidden; Idle and Hidden stay until a
        // parameter moves them.
        const int hidden = state("Hidden"), fadeIn = state("FadeIn"), idle = state("Idle"), fadeOut = state("FadeOut");
        made_[hidden].returns = made_[idle].returns = false;
        made_[idle].clip.loop = true;
        made_[fadeIn].next = idle;
        made_[fadeOut].next = hidden;
    }

    // An item is a chain of states, a parameter, or both with a colon between. "Open? : A > B"
    // makes the flag Open lead to A, and "Open? :" only declares the flag. "Open?" alone declares
    // it and also makes a state Open that lasts while the flag is on.
    void add(std::string_view item) {
        const auto parts = split(item, ":");
        if (parts.size() > 2) fail("\"" + std::string(item) + "\" has two colons");
        const bool leads = parts.size() == 2;
        std::string_view head = leads ? parts[0] : std::string_view();
        std::string_view chain = parts.back();
        if (!leads && !chain.empty() && isOneOf(chain.substr(chain.size() - 1), {"?", "!", "#"})) {
            head = chain;
            chain.remove_suffix(1);
        }
        if (head.empty()) {
            if (leads) fail("a colon without a parameter before it");
            addChain(chain);
            return;
        }
        const std::string_view name = trimmed(head.substr(0, head.size() - 1));
        const char sign = head.back();
        // An integer needs the colon to get states; "count#" alone just declares the parameter.
        if (sign == '#') {
            const int index = parameter(name, Parameter::Kind::Integer);
            if (leads && !chain.empty()) addCount(index, chain);
            return;
        }
        if (sign != '?' && sign != '!') fail("\"" + std::string(head) + "\" is neither flag, trigger nor integer");
        const int index = parameter(name, sign == '?' ? Parameter::Kind::Flag : Parameter::Kind::Trigger);
        if (chain.empty()) return;
        // States that a parameter leads to must not become the entry, which addChain sees by this
        // flag. The old value is put back afterwards.
        const bool led = std::exchange(inLead_, true);
        const int first = addChain(chain);
        inLead_ = led;
        led_.push_back({index, first, !leads});
    }

    // In "A > B > C" each state gets the next as its follower, and the index of A is returned. The
    // first chain that stands outside of a lead provides the entry, unless there is a panel.
    int addChain(std::string_view chain) {
        int first = -1, before = -1;
        for (const std::string_view step : split(chain, ">")) {
            const int index = addState(step);
            if (first < 0) first = index;
            if (before >= 0) made_[before].next = index;
            before = index;
        }
        if (first >= 0 && entry_ < 0 && !panel_ && !inLead_) entry_ = first;
        return first;
    }

    // Reads a name and what stands behind it: "*" for a loop, calls in round brackets, writes in
    // square ones and last an "unless" with a flag. With such additions but no name, the state is
    // called Main.
    int addState(std::string_view text) {
        const size_t unless = text.find(" unless ");
        const size_t end = std::min(text.find_first_of("*(["), unless);
        std::string_view name = trimmed(text.substr(0, end));
        std::string_view rest = end == text.npos ? std::string_view() : text.substr(end);
        if (name.empty() && rest.empty()) fail("a state has no name");
        if (name.find_first_of("?!#") != name.npos) fail("\"" + std::string(name) + "\" is no state's name");
        const int index = state(name.empty() ? "Main" : name);
        // Taken after state(), which may have moved the elements. The loop below adds parameters
        // but no states, so the reference holds.
        Made& made = made_[index];
        while (!(rest = trimmed(rest)).empty()) {
            if (rest.front() == '*') {
                made.clip.loop = true;
                made.returns = false;
                rest.remove_prefix(1);
            } else if (rest.starts_with("unless ")) {
                // All the rest is taken as one flag's name, which is why "unless" has to come
                // last.
                made.unless.push_back(parameter(trimmed(rest.substr(7)), Parameter::Kind::Flag));
                break;
            } else if (rest.front() == '(' || rest.front() == '[') {
                const size_t close = rest.find(rest.front() == '(' ? ')' : ']');
                if (close == rest.npos) fail("a bracket has no partner");
                for (const std::string_view each : split(rest.substr(1, close - 1), ","))
                    rest.front() == '(' ? addCall(made.clip, each) : addWrite(made.clip, each);
                rest.remove_prefix(close + 1);
            } else {
                fail("\"" + std::string(rest) + "\" stands behind a state");
            }
        }
        return index;
    }

    void addCall(ClipData& clip, std::string_view text) const {
        ClipEvent event{.time = clip.length};
        if (const size_t at = text.find('@'); at != text.npos) {
            const auto share = number<float>(trimmed(text.substr(at + 1)));
            if (!share || *share < 0 || *share > 1) fail("\"" + std::string(text) + "\" names no share of its state");
            event.time = *share * clip.length;
            text = text.substr(0, at);
        }
        const size_t equal = text.find('=');
        event.operation = trimmed(text.substr(0, equal));
        if (event.operation.empty()) fail("an operation has no name");
        if (equal != text.npos) {
            const std::string_view value = trimmed(text.substr(equal + 1));
            // The order matters, since a whole number would pass as a real one too: "3" becomes an
            // int, "3.5" a float and "left" stays text.
            if (const auto whole = number<int>(value))
                event.argument = *whole;
            else if (const auto real = number<float>(value))
                event.argument = *real;
            else
                event.argument = std::string(value);
        }
        clip.events.push_back(std::move(event));
    }

    void addWrite(ClipData& clip, std::string_view text) const {
        const size_t equal = text.find('=');
        if (equal == text.npos) fail("\"" + std::string(text) + "\" names no value");
        std::string_view field = trimmed(text.substr(0, equal)), path, component = options_.component;
        // With a colon the place is spelled out: "a/b:Image.colour.r=0>1" writes the field
        // colour.r of Image at a/b, as only the first point separates. Without a point, as in
        // "a:active=0", the component stays empty, which means the node itself. Without a colon
        // the component comes from the options.
        if (const size_t colon = field.find(':'); colon != field.npos) {
            path = field.substr(0, colon);
            field = field.substr(colon + 1);
            const size_t point = field.find('.');
            component = point == field.npos ? std::string_view() : field.substr(0, point);
            if (point != field.npos) field = field.substr(point + 1);
        } else if (field == "active") {
            component = {};
        }
        const std::string_view values = text.substr(equal + 1);
        const size_t to = values.find('>');
        const auto first = number<float>(trimmed(values.substr(0, to)));
        // A single value counts as both ends, so it is held for the whole clip.
        const auto last = to == values.npos ? first : number<float>(trimmed(values.substr(to + 1)));
        if (!first || !last) fail("\"" + std::string(values) + "\" is no number");
        write(clip, path, component, field, *first, *last);
    }

    // Makes numbered copies of one state, Step1 to Step99 from "Step", each with the same
    // additions. The number goes in before the first addition, so "Step*(Hit)" becomes
    // "Step1*(Hit)".
    void addCount(int parameter, std::string_view text) {
        const bool led = std::exchange(inLead_, true);
        int before = -1;
        for (int i = 1; i <= MostCopies; ++i) {
            const size_t end = text.find_first_of("*([ ");
            const std::string name = std::string(text.substr(0, end)) + std::to_string(i);
            const int index = addState(name + std::string(end == text.npos ? "" : text.substr(end)));
            // A copy waits at its end for the integer to rise instead of going back to Idle, even
            // in a panel.
            made_[index].returns = false;
            counted_.push_back({parameter, before, index, i});
            before = index;
        }
        inLead_ = led;
    }

    void finish() {
        auto& states = layer().states;
        if (panel_) {
            entry_ = state("Hidden");
        } else if (entry_ < 0) {
            // Nothing plays until a flag or trigger asks for it.
            entry_ = state("Entry");
            // Emptying the clip takes its name away too, and by this the last loop knows to leave
            // the state without a motion.
            made_[entry_].clip = {};
        }
        layer().entry = entry_;
        // Where flags lead from and back to: Idle in a panel, else the entry. All states exist
        // after these lines, so the loops below can rely on their number.
        const int home = panel_ ? state("Idle") : entry_;
        const int hidden = panel_ ? state("Hidden") : -1, fadeIn = panel_ ? state("FadeIn") : -1;
        const int fadeOut = panel_ ? state("FadeOut") : -1;
        const auto lead = [&](std::vector<Transition>& from, int to, std::vector<Condition> conditions,
                              float exit = -1) {
            // The target's own flags are added here, so "unless" holds for every way into a state,
            // be it a flag, a trigger, a count or the end of another state.
            for (const int flag : made_[to].unless) conditions.push_back({flag, Test::Off, 0});
            from.push_back({.target = to, .conditions = std::move(conditions), .exitTime = exit});
        };

        if (panel_) {
            lead(states[hidden].transitions, fadeIn, {{visible_, Test::On, 0}});
            // Fading in can thus be broken off, too. Only Hidden and FadeOut are left out, being
            // hidden or on the way there.
            for (int i = 0; i < int(states.size()); ++i)
                if (i != hidden && i != fadeOut) lead(states[i].transitions, fadeOut, {{visible_, Test::Off, 0}});
        }
        for (const Led& led : led_) {
            if (data_.parameters[led.parameter].kind == Parameter::Kind::Trigger) {
                // Outside of a panel a trigger works from any state, so it can interrupt whatever
                // plays.
                if (!panel_) lead(layer().anyState, led.state, {{led.parameter, Test::On, 0}});
                // In a panel it waits until the panel is there, since code waits for the end of FadeIn as well.
                for (int i = 0; panel_ && i < int(states.size()); ++i)
                    if (i != hidden && i != fadeOut && i != fadeIn)
                        lead(states[i].transitions, led.state, {{led.parameter, Test::On, 0}});
                continue;
            }
            lead(states[home].transitions, led.state, {{led.parameter, Test::On, 0}});
            // Outside of a panel, a flag with a colon only starts its chain, which then runs on by
            // itself.
            if (!panel_ && !led.whileOn) continue;
            // It lasts as long as the flag.
            lead(states[led.state].transitions, home, {{led.parameter, Test::Off, 0}});
            made_[led.state].returns = false;
        }
        for (const Counted& each : counted_) {
            // Half a step below the count makes "greater" mean "at least": copy 3 asks for more
            // than 2.5, which 3 fulfils and 2 doesn't. The first copy starts at once from home,
            // each further one only when the copy before it has played once.
            std::vector<Condition> enough{{each.parameter, Test::Greater, each.count - 0.5f}};
            lead(states[each.from < 0 ? home : each.from].transitions, each.to, std::move(enough),
                 each.from < 0 ? -1 : 1);
        }
        for (int i = 0; i < int(states.size()); ++i) {
            Made& made = made_[i];
            // A follower from a chain wins over going home. The exit time of 1 lets the state play
            // through once, and that holds for a looping one with a follower as well.
            if (made.next < 0 && made.returns) made.next = home;
            if (made.next >= 0) lead(states[i].transitions, made.next, {}, 1);
            if (i == entry_ && made.clip.name.empty()) continue;
            // Only the clip is moved out. The flags in `unless` stay, since later rounds may still
            // lead to this state.
            states[i].motion.children.push_back({data_.addClip(std::move(made.clip))});
        }
    }

    struct Led {
        int parameter, state;
        bool whileOn;
    };
    struct Counted {
        // `from` is -1 for the first copy, which is reached from home.
        int parameter, from, to, count;
    };

    // Line and options are only referred to, so both have to outlive the Maker, as they do within
    // controllerFromLine.
    std::string_view line_;
    const ControllerLineOptions& options_;
    ControllerData data_;
    std::vector<Made> made_; // beside the states
    std::vector<Led> led_;
    std::vector<Counted> counted_;
    int entry_ = -1, visible_ = -1, layers_ = 1;
    bool panel_ = false;
    bool inLead_ = false; // inside of what a parameter leads to
};

}

// "Main*; Open?" gives two states: Main loops and is the entry, the flag Open leads from it to the
// state Open, and once the flag is off it goes back to Main.
ControllerData controllerFromLine(std::string_view line, const ControllerLineOptions& options) {
    return Maker(line, options).make();
}

}
