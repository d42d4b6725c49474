/*
 * Starts the states of a body controller built in memory and lets them run for a while, checking
 * the clips on layers 0 and 1 and the state in which layer 0 comes to rest. One machine serves the
 * whole table, so a row begins where the one before it ended, and the checks after the table build
 * on homeMove, its last row. The face at the end runs on layer 3, apart from the body.
 */
#include "avatar/AvatarController.h"
#include "engine/animation/AnimatorMachine.h"
#include <gtest/gtest.h>

using namespace Common::Avatar;
using engine::AnimatorMachine;

TEST(AvatarController, reachesWhatBattleAndHomeWaitFor) {
    auto data = std::make_shared<engine::ControllerData>(bodyController({{"a01", "longWeapon", false},
                                                                         {"b18", "shortWeapon", true},
                                                                         {"v02", "armSkillLoop", true},
                                                                         {"e02", "spAttack", true},
                                                                         {"k01", "homeCommon", false},
                                                                         {"end", "homeCommon", false}},
                                                                        moveBlends()));
    ASSERT_EQ(data->problem(), "");
    AnimatorMachine body(data);
    // Looks only at the first clip of what a layer plays; a layer with nothing to play gives an
    // empty text, as the home rows expect of layer 1.
    const auto clip = [&](int layer) {
        std::vector<AnimatorMachine::Playing> pose;
        body.playing(layer, pose);
        return pose.empty() ? std::string() : pose[0].clip->name;
    };
    struct Case {
        const char *play, *trigger, *after;
        const char *chr, *arm;
    };
    for (const Case& c : {
             Case{"a01", "", "a01", "anim_a01_chr", "anim_a01_arm"}, // holds, so that its end can be seen
             {"b18", "", "b18", "anim_b18_chr", "anim_b18_arm"},
             {"v02", "armSkillOutTrigger", "end", "anim_v02_chr", "anim_v02_arm"},
             {"e02", "spOutTrigger", "end", "anim_e02_chr", "anim_e02_arm"},
             {"e01_e03", "", "e01_e03", "anim_e03_chr", "anim_e03_arm"},
             {"k01", "", "end", "anim_k01_hom", ""}, // the home asks whether it has been left
             {"shootingMove", "", "shootingMove", "anim_a01_chr", "anim_a01_arm"},
             {"combatMove", "", "combatMove", "anim_d01_chr", "anim_d01_arm"},
             {"homeMove", "", "homeMove", "anim_z05_hom", ""},
         }) {
        ASSERT_TRUE(body.start(c.play, {.at = 0})) << c.play;
        EXPECT_EQ(clip(0), c.chr);
        EXPECT_EQ(clip(1), c.arm);
        // Set only after the clips were read, because it is what takes v02 and e02 on to end
        // during the step.
        if (*c.trigger) body.setFlag(c.trigger, true);
        body.step(5);
        EXPECT_TRUE(body.current(0).is(c.after)) << c.play;
        EXPECT_GE(body.current(0).time, 1);
    }

    // The machine is still in homeMove, so the number alone changes the clip, from anim_z05_hom to
    // anim_z03_hom.
    body.setNumber("DirectionX", -1);
    EXPECT_EQ(clip(0), "anim_z03_hom");

    // A face ends on a layer of its own, and what stops it leaves the body alone.
    ASSERT_TRUE(body.start("face_030", {.layer = 3}));
    body.step(5);
    EXPECT_TRUE(body.current(3).is("end"));
    // Started without naming a layer, empty still reaches layer 3, while layer 0 stays in
    // homeMove.
    ASSERT_TRUE(body.start("empty", {}));
    EXPECT_TRUE(body.current(0).is("homeMove"));
    EXPECT_TRUE(body.current(3).is("empty"));
}
