/*
 * Checks how a beam of two bones turns towards a target. The beam is read from a text form, then
 * one target after another is set on the same beam, so each case starts from the pose the last one
 * left. Both the speed of turning and the final angles are checked.
 */
#include "battle/bullets/BulletGerobiIK.h"
#include "engine/Transform.h"
#include "engine/World.h"
#include "engine/files/Bundle.h"
#include "engine/files/Template.h"
#include "engine/files/TextForm.h"
#include <gtest/gtest.h>

using engine::Vector3;

// Two bones of two units. The beam's end follows its target, as far as the bones bend.
TEST(BulletGerobiIK, BendsTowardsItsTargetAsFarAsItCan) {
    engine::World world;
    // Makes any complaint about the template fail the test.
    const auto fault = [](const std::string& place, const std::string& what) { ADD_FAILURE() << place << what; };
    const engine::TextForm::Node text = engine::TextForm::read(R"(
Beam
    @BulletGerobiIK
        boneInfos_ = [{base_=A, leaf_=B, maxAgl_=0.5, effectRate_=0.5}, {base_=B, leaf_=C, maxAgl_=0.5, effectRate_=1}]
    A
        B  position=(0, 0, 2)
            C  position=(0, 0, 2)
)");
    engine::Object* beam = engine::instantiate(engine::TemplateReader(engine::findAsset, fault).read(text.toValue()));
    auto* bones = beam->get<BulletGerobiIK>();
    const engine::Transform *first = beam->findDeep("A")->transform(), *second = beam->findDeep("B")->transform();
    struct Case {
        Vector3 target;
        float first, second; // degrees off the beam's own way
    };
    for (const Case& c : {Case{{0, 0, 9}, 0, 0}, // straight ahead
                          {{0, 5, 8.6602540f}, 15, 28.6f},
                          {{-9, 0, 0}, 28.6f, 28.6f}, // both at their limit
                          {{0, 0, 9}, 0, 0}}) {
        bones->targetWPos = c.target;
        const engine::Quaternion before = first->rotation();
        world.frame();
        // At 60 frames a second that is 0.1 radians, or 5.73 degrees, in one frame.
        EXPECT_LT(engine::angle(before, first->rotation()), 5.8f); // 6 radians a second
        world.frames(120);
        EXPECT_NEAR(engine::angle(first->forward(), Vector3::forward()), c.first, 0.5f);
        EXPECT_NEAR(engine::angle(second->forward(), Vector3::forward()), c.second, 0.5f);
    }
}
