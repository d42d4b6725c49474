/*
 * Runs the state machine behind an animator without any scene. Controllers come from short lines,
 * time is handed in by hand, and what the machine tells is turned into text and compared. Played
 * joins the three, so the text of a step also holds what a start or a flag set before it has
 * caused. Some tests build or change the ControllerData themselves and check what problem() says
 * of it.
 */
#include "engine/animation/AnimatorMachine.h"
#include "engine/animation/ControllerLine.h"
#include <cmath>
#include <gtest/gtest.h>

using namespace engine;

namespace {

using Note = AnimatorMachine::Note;

// A controller from a line, with states of 1 s, stepped and started by hand. What it tells is kept as text.
struct Played {
    ControllerData data;
    std::unique_ptr<AnimatorMachine> machine;

    explicit Played(std::string_view line, float length = 1) : Played(controllerFromLine(line, {.length = length})) {}
    // The machine gets a copy of its own; the one kept here serves to turn ids back into names.
    explicit Played(ControllerData from) : data(std::move(from)) {
        machine = std::make_unique<AnimatorMachine>(std::make_shared<ControllerData>(data));
    }

    // Takes the first state in any layer whose name makes the same id. No id reads as "none", an
    // id without a state as "?".
    std::string name(NameId id) const {
        for (const auto& layer : data.layers)
            for (const auto& state : layer.states)
                if (NameId(state.name) == id) return state.name;
        return id ? "?" : "none";
    }
    std::string now(int layer = 0) {
        const StateInfo next = machine->next(layer);
        return name(machine->current(layer).name) + (next.name ? ">" + name(next.name) : "");
    }
    // "+A" entered, "-A" left, "A" updated, "op" called
    std::string told(bool updates = false) {
        std::string text;
        for (const Note& note : machine->takeNotes()) {
            if (note.kind == Note::Kind::Update && !updates) continue;
            if (!text.empty()) text += " ";
            if (note.kind == Note::Kind::ClipEvent)
                text += note.event->operation;
            else
                text += (note.kind == Note::Kind::Entry  ? "+"
                         : note.kind == Note::Kind::Exit ? "-"
                                                         : "") +
                        name(note.state.name);
        }
        return text;
    }
    std::string step(double seconds, bool updates = false) {
        machine->step(seconds);
        return told(updates);
    }
};

}

TEST(AnimatorMachine, handsTheRestOfAStepOn) {
    Played p("0(op0) > 1(op1) > end");
    EXPECT_EQ(p.step(0), "+0");
    EXPECT_EQ(p.step(0.5), "");
    // State 0 needs 0.5 s more, state 1 its whole second, and about 164.5 s are left for end. An
    // event at the end of a clip comes before the change of state, and the new state is entered
    // before the old one is left.
    EXPECT_EQ(p.step(166), "op0 +1 -0 op1 +end -1");
    EXPECT_EQ(p.now(), "end");
    EXPECT_GT(p.machine->current(0).time, 100); // held, and counting on

    Played round("A(op) > B > A");
    // The two states pass on to each other without a condition, so 100 s would go round very
    // often. The step stops after eight changes, whatever time is left.
    EXPECT_EQ(round.step(100), "+A op +B -A +A -B +B -A +A -B +B -A +A -B +B -A +A -B"); // eight states, each call once
}

TEST(AnimatorMachine, tellsTheSameAtEveryFrameRate) {
    std::string first;
    for (const int rate : {20, 60, 144}) {
        Played p("Panel; FadeIn(shown); FadeOut(half@0.5, gone)", 0.2f);
        std::string all;
        int hidden = 0;
        for (int frame = 0; frame < rate; ++frame) {
            if (frame == rate / 10) p.machine->setFlag("Visible", true);
            if (frame == rate / 2) p.machine->setFlag("Visible", false);
            if (const std::string told = p.step(1.0 / rate); !told.empty()) all += told + "|";
            // Zero means not found yet. Frames up to the half are left out because the panel is
            // Hidden at the start as well.
            if (!hidden && frame > rate / 2 && p.now() == "Hidden") hidden = frame;
        }
        // At 20 frames a second the flag falls in frame 10, and frames 10 to 13 make up 0.2 s: 14
        // - 1 = 13. At 144 it takes 29 frames from 72 on: 101 - 1 = 100. The 1e-9 keeps a product
        // rounded to just above a whole number from adding a frame.
        EXPECT_EQ(hidden, std::ceil(rate * 0.7 - 1e-9) - 1) << rate; // the frame in which 0.2 s are full
        if (first.empty()) first = all;
        EXPECT_EQ(all, first) << rate;
        EXPECT_EQ(all, "+Hidden|+FadeIn -Hidden|shown +Idle -FadeIn|+FadeOut -Idle|half|gone +Hidden -FadeOut|")
            << rate;
    }
}

TEST(AnimatorMachine, startsFromCode) {
    const double unset = AnimatorMachine::Unset;
    struct Case {
        const char* state;
        AnimatorMachine::Start how;
        const char* now;
        // Belongs to the current state, which during a fade is still the old one: A fading to B
        // leaves 1.5 here.
        double time;
    };
    // A has run for 1.5 s and holds its end.
    for (const Case& c : {
             Case{"A", {.at = unset}, "A", 1.5}, // goes on untouched, finished as it is
             {"A", {.at = 0}, "A", 0},
             {"A", {.at = -0.01}, "A", -0.01},
             {"B", {.at = unset}, "B", 0},
             {"Base Layer.B", {.at = 0.25}, "B", 0.25},
             {"B", {.at = 0.5, .seconds = true}, "B", 0.5},
             {"B", {.fade = 0.5}, "A>B", 1.5},
             {"B", {.fade = 0}, "B", 0},
             {"B", {.fade = -1, .fadeSeconds = true}, "B", 0},
             {"C", {}, "A", 1.5},           // unknown
             {"B", {.layer = 1}, "A", 1.5}, // unknown too
             {"", {}, "A", 1.5},
         }) {
        Played p("A; B");
        p.step(1.5);
        EXPECT_EQ(p.machine->start(c.state, c.how), p.machine->hasState(c.how.layer, c.state));
        EXPECT_EQ(p.now(), c.now) << c.state;
        EXPECT_DOUBLE_EQ(p.machine->current(0).time, c.time) << c.state << " at " << c.how.at;
    }
}

TEST(AnimatorMachine, fadesAndCutsIn) {
    Played p("A; B; C");
    p.step(0.25);
    p.told();
    p.machine->start("B", {.fade = 0.5, .fadeSeconds = true});
    EXPECT_EQ(p.step(0.25, true), "+B B"); // A was left by code and updates no more
    EXPECT_DOUBLE_EQ(*p.machine->transition(0), 0.5);

    std::vector<AnimatorMachine::Playing> pose;
    p.machine->playing(0, pose);
    ASSERT_EQ(pose.size(), 2u);
    EXPECT_FLOAT_EQ(pose[0].weight, 0.5f);

    // The next fade begins from the pose shown, half A and half B, and those stand still in it.
    p.machine->start("C", {.fade = 1, .fadeSeconds = true});
    EXPECT_EQ(p.now(), "B>C");
    p.step(0.5);
    p.machine->playing(0, pose);
    ASSERT_EQ(pose.size(), 3u);
    // The new fade is half done, so the old pose of 0.5 A and 0.5 B counts half, 0.25 each. A ran
    // 0.25 s alone and 0.25 s in the first fade, B just the latter.
    EXPECT_FLOAT_EQ(pose[0].weight, 0.25f);
    EXPECT_DOUBLE_EQ(pose[0].time, 0.5);
    EXPECT_DOUBLE_EQ(pose[1].time, 0.25);
    EXPECT_FLOAT_EQ(pose[2].weight, 0.5f);
    // The state faded from is left when the fade is full, not when it begins.
    EXPECT_EQ(p.step(0.5), "-B");
    EXPECT_EQ(p.now(), "C");
}

// A handler may start another state between the taking of the notes and their use. So an Update
// has to be checked with stillUpdates first, which turns false once code leaves the state, even
// while that still fades out.
TEST(AnimatorMachine, silencesTheUpdatesOfAStateLeftMeanwhile) {
    Played p("A; B");
    p.machine->step(2);
    const auto notes = p.machine->takeNotes();
    ASSERT_EQ(notes.back().kind, Note::Kind::Update);
    EXPECT_TRUE(p.machine->stillUpdates(notes.back()));
    p.machine->start("B", {.fade = 0.1});
    EXPECT_FALSE(p.machine->stillUpdates(notes.back()));
}

// Setting a trigger changes states at once, and both layers see it before it is used up. Were it
// cleared by the first layer, the second would stay in Idle.
TEST(AnimatorMachine, takesTriggersOnceInEveryLayer) {
    Played p("Idle*; Go!: Go > Idle; 2 layers");
    p.machine->setFlag("Go", true);
    EXPECT_EQ(p.now(0), "Go"); // in the same frame
    EXPECT_EQ(p.now(1), "Go");
    EXPECT_FALSE(p.machine->flag("Go"));
    p.step(0.5);
    p.machine->setFlag("Go", true);
    EXPECT_EQ(p.machine->current(0).time, 0); // again from its start
    p.step(1.5);
    EXPECT_EQ(p.now(0), "Idle");
    EXPECT_FALSE(p.machine->setFlag("Gone", true));
}

TEST(AnimatorMachine, forgetsAllAtAReset) {
    Played p("Panel");
    p.machine->setFlag("Visible", true);
    p.step(5);
    EXPECT_EQ(p.now(), "Idle");
    p.machine->reset();
    EXPECT_EQ(p.now(), "Hidden");
    EXPECT_EQ(p.step(0), "+Hidden");
}

// A step calls the events from its beginning up to, but not including, its end, so one on the
// border falls into the next step. The end of the clip is the exception: the step that reaches it
// calls it.
TEST(AnimatorMachine, callsEventsOfALoopInEachRound) {
    Played p("A*(first@0, half@0.5, end)");
    EXPECT_EQ(p.step(0.25), "+A first");
    EXPECT_EQ(p.step(0.25), ""); // the half begins with the next step
    EXPECT_EQ(p.step(0.5), "half end");
    EXPECT_EQ(p.step(0.5), "first");
    EXPECT_EQ(p.step(10), "half end first"); // each once, in the order of their times
    EXPECT_EQ(p.step(0), "");
}

TEST(AnimatorMachine, blendsByDirection) {
    ControllerData data;
    data.parameters = {{"DirectionX", ControllerData::Parameter::Kind::Float, 0},
                       {"DirectionY", ControllerData::Parameter::Kind::Float, 0}};
    ControllerData::State state{.name = "move", .motion = {{}, 0, 1}};
    const float points[][2] = {{0, 0}, {1, 0}, {-1, 0}, {0, 1}, {0, -1}};
    for (const auto& point : points)
        state.motion.children.push_back(
            {data.addClip({.name = "clip", .length = point[0] == 1 ? 3.f : 1.f, .loop = true}), point[0], point[1]});
    data.layers = {{.name = "Base Layer", .states = {state}}};
    ASSERT_EQ(data.problem(), "");
    Played p(data);
    std::vector<AnimatorMachine::Playing> pose;
    struct Case {
        float x, y, length;
        size_t clips;
    };
    // Half way to the right, the centre and the right clip weigh 0.5 each: 0.5 * 1 + 0.5 * 3 = 2
    // s. Clips without weight are not listed.
    for (const Case& c : {Case{0, 0, 1, 1}, {1, 0, 3, 1}, {0.5f, 0, 2, 2}, {-1, 0, 1, 1}, {0, 0.25f, 1, 2}}) {
        p.machine->setNumber("DirectionX", c.x);
        p.machine->setNumber("DirectionY", c.y);
        p.machine->playing(0, pose);
        float sum = 0;
        for (const auto& each : pose) sum += each.weight;
        EXPECT_EQ(pose.size(), c.clips) << c.x << ", " << c.y;
        EXPECT_FLOAT_EQ(sum, 1);
        EXPECT_FLOAT_EQ(p.machine->current(0).length, c.length) << c.x << ", " << c.y;
    }
}

TEST(AnimatorMachine, letsALayerFollowAnother) {
    ControllerData data = controllerFromLine("A > B");
    const int own = data.addClip({.name = "arm", .length = 4, .events = {{1, "wave", {}}}});
    // The follower takes state and position from layer 0. It has a motion for the first state and
    // none for the second.
    data.layers.push_back({.name = "arm", .follows = 0, .motions = {{{{own}}}}});
    Played p(data);
    std::vector<AnimatorMachine::Playing> pose;
    // Clips of a line are 0.2 s long unless told otherwise, so 0.1 s is half. The arm goes from 0
    // to 2 of its 4 s and passes the event at 1.
    EXPECT_EQ(p.step(0.1), "+A wave");
    p.machine->playing(1, pose);
    ASSERT_EQ(pose.size(), 1u);
    EXPECT_NEAR(pose[0].time, 2, 1e-5); // half of its own clip, as the leader's
    EXPECT_EQ(p.now(1), "A");
    p.step(0.15);
    EXPECT_EQ(p.now(1), "B");
    p.machine->playing(1, pose);
    EXPECT_TRUE(pose.empty());
}

TEST(AnimatorMachine, refusesDamagedControllers) {
    // Each case changes a fresh controller in one place, so what is reported comes from that
    // change.
    const auto with = [](auto change) {
        ControllerData data = controllerFromLine("A(op) > B");
        change(data);
        return data.problem();
    };
    EXPECT_EQ(with([](ControllerData&) {}), "");
    EXPECT_NE(with([](ControllerData& d) { d.layers.clear(); }), "");
    EXPECT_NE(with([](ControllerData& d) { d.layers[0].entry = 9; }), "");
    EXPECT_NE(with([](ControllerData& d) { d.layers[0].states[0].transitions[0].target = -1; }), "");
    EXPECT_NE(with([](ControllerData& d) { d.layers[0].states[0].motion.children[0].clip = 7; }), "");
    EXPECT_NE(with([](ControllerData& d) { d.clips[0] = nullptr; }), "");
    // Refused though no state plays it. Comparisons with NAN are false, so a plain test for a
    // negative length would let it through.
    EXPECT_NE(with([](ControllerData& d) { d.addClip({.name = "x", .length = NAN}); }), "");
}
