/*
 * Takes controllers through their file form and back. One test writes, reads and writes again,
 * directly and by way of MsgPack, and expects the same value each time; another drives a
 * controller read from handwritten JSON; the last expects broken JSON to end in an exception whose
 * text names the fault.
 */
#include "engine/animation/MotionFile.h"
#include "base/Json.h"
#include "base/MsgPack.h"
#include "engine/animation/AnimatorMachine.h"
#include "engine/animation/ControllerLine.h"
#include <cmath>
#include <gtest/gtest.h>

using namespace engine;

TEST(MotionFile, keepsWhatItWrites) {
    ControllerData data = controllerFromLine("Panel on; Amount#: Show(op=3, op2=0.5@0.5, op3=Name)[alpha_=0>1]; Go!");
    data.name = "window";
    const int arm = data.addClip({.name = "arm", .length = 2});
    // The curve's values 0 and 1 go with the two assets, and its keys hold INFINITY, for which
    // JSON has no number, so the round trip has to carry that as well.
    data.addClip({.name = "sprites",
                  .length = 1,
                  .tracks = {{.field = "sprite",
                              .parts = {Curve({{0, 0, 0, INFINITY}, {0.5f, 1, 0, INFINITY}})},
                              .assets = {"a", "b"}}}});
    data.parameters.push_back({"DirectionX", ControllerData::Parameter::Kind::Float, 0.5f});
    data.layers[0].states[1].speed = 2;
    data.layers[0].states[1].transitions[0].duration = 0.25f;
    // arm is the index addClip() returned, and 0 is the first clip. The parameter is given by
    // index too: size() - 1 is DirectionX as long as it is the last one pushed before this line.
    data.layers[0].states[0].motion = {{{arm, 0, 1}, {0, 1, 0}}, int(data.parameters.size()) - 1, -1};
    data.layers.push_back(
        {.name = "arm", .weight = 0.5f, .mask = {"body/arm"}, .follows = 0, .motions = {{{{arm}}}}, .lookAt = true});
    ASSERT_EQ(data.problem(), "");
    const base::Value written = write(data);
    const ControllerData read = readController(written);
    // A field that write() left out would be missing on both sides here, so the clips' tracks and
    // events are also compared directly below.
    EXPECT_EQ(write(read), written);
    // The loop runs over the clips read and uses the same index for those written, so a difference
    // in number has to stop the test here.
    ASSERT_EQ(read.clips.size(), data.clips.size());
    for (size_t i = 0; i < read.clips.size(); ++i) {
        EXPECT_EQ(read.clips[i]->tracks, data.clips[i]->tracks);
        EXPECT_EQ(read.clips[i]->events, data.clips[i]->events);
    }
    // Also by way of the bundles.
    const auto packed = MsgPack::JsonTablePacker::UnpackHashtable(MsgPack::JsonTablePacker::Pack(written));
    EXPECT_TRUE(base::Value::alike(write(readController(packed)), written));
}

TEST(MotionFile, readsWhatPeopleWrite) {
    const auto data = readController(base::readJson(R"({"parameters": {"Go": "trigger", "Amount": 0},
        "layers": [{"states": [{"name": "Idle", "clip": "idle", "to": [{"state": "Wave", "if": ["Go", "Amount > 2"]}]},
                               {"name": "Wave", "clip": "wave", "to": [{"state": "Idle", "at": 1}]}]}],
        "clips": [{"name": "idle", "length": 1, "loop": true}, "wave.anim"]})"),
                                     [](std::string_view path) {
                                         // A clip given as a mere string is fetched through this
                                         // function, one given as a map isn't. The state finds it
                                         // by the name of the clip returned, "wave", and not by
                                         // its path.
                                         EXPECT_EQ(path, "wave.anim");
                                         return std::make_shared<ClipData>(ClipData{.name = "wave", .length = 2});
                                     });
    AnimatorMachine machine(std::make_shared<ControllerData>(data));
    // Both conditions have to hold. Go alone leaves Idle in place and stays set until Amount is 3,
    // which is more than 2; the change then shows without a call of step(). The length of 2 proves
    // that the fetched clip is the one playing.
    machine.setFlag("Go", true);
    EXPECT_TRUE(machine.current(0).is("Idle"));
    machine.setNumber("Amount", 3);
    EXPECT_TRUE(machine.current(0).is("Wave"));
    EXPECT_EQ(machine.current(0).length, 2);
}

TEST(MotionFile, saysWhatIsWrong) {
    struct Case {
        const char *text, *named;
    };
    // named is just a part of the message, so the words around it are free to change. The row with
    // "x.anim" passes no function to fetch clips, and the error has to name the path.
    for (const Case& c : {
             Case{R"([])", "map"},
             {R"({})", "no layer"},
             {R"({"layer": []})", "\"layer\""},
             {R"({"line": "A ("})", "bracket"},
             {R"({"layers": [{"states": [{"name": "A", "to": [{"state": "B"}]}]}]})", "no state \"B\""},
             {R"({"layers": [{"states": [{"name": "A", "clip": "b"}]}]})", "no clip \"b\""},
             {R"({"layers": [{"states": [{"name": "A", "clip": 3}]}]})", "unknown clip"},
             {R"({"layers": [{"states": [{"name": "A", "to": [{"state": "A", "if": ["F"]}]}]}]})",
              "no parameter \"F\""},
             {R"({"clips": ["x.anim"]})", "x.anim"},
             {R"({"clips": [{"name": "c"}]})", "length"},
             {R"({"clips": [{"name": "c", "length": 1, "tracks": [{"field": "x", "keys": [[[0]]]}]}]})", "key"},
             {R"({"clips": [{"name": "c", "length": 1, "tracks": [{"keys": [1]}]}]})", "without field"},
         }) {
        try {
            readController(base::readJson(c.text));
            // Reached when the text was accepted; without this line such a case would pass
            // unnoticed.
            ADD_FAILURE() << c.text;
        } catch (const std::exception& error) {
            EXPECT_NE(std::string(error.what()).find(c.named), std::string::npos) << error.what();
        }
    }
}
