// What hangs on a figure and moves by itself: gear that opens for skills, weapons that change hands.
#include "avatar/EasedTurn.h"
#include "avatar/MirelAvatar.h"
#include "avatar/ModifyLine.h"
#include "avatar/OptionPartsSyncAnimController.h"
#include "avatar/WeaponAnimEventReceiver.h"
#include "engine/World.h"
#include "engine/animation/AnimatorController.h"
#include "engine/animation/ControllerLine.h"
#include "engine/drawing/Mesh.h"
#include "engine/drawing/Renderer.h"
#include "tests/tables/GameTables.h"
#include <gtest/gtest.h>

using namespace Common::Avatar;
using namespace engine;

namespace {

// An object with an animator whose controller is built from a short list of states. It has to be
// declared after the World, in which its object is created.
struct Part {
    Object* object = Object::create("part");
    Animator* animator = object->add<Animator>();
    Ref<AnimatorController> controller;

    explicit Part(const char* states)
        : controller(new AnimatorController(std::make_shared<ControllerData>(controllerFromLine(states)))) {
        animator->setController(controller);
    }
    // The controller was made with new for this part alone, so it is destroyed here by hand.
    ~Part() { destroyNow(controller); }
    std::string state() const { // that it is in, or goes to
        // During a crossing the animator still reports the old state as current, so the next one
        // takes precedence. Only ids come back from the animator; the readable name is found by
        // comparing them with the states of layer 0.
        const NameId next = animator->next().name, now = next ? next : animator->current().name;
        for (const auto& each : controller->data()->layers[0].states)
            if (NameId(each.name) == now) return each.name;
        return "";
    }
};

}

TEST(PartsAnimation, followsTheBodyWhileASkillLasts) {
    GameTables tables;
    // There is no row for b01, which therefore gets k01 from "default"; k77 is named on purpose
    // although the controller lacks it.
    tables.set("avatarOptionpartsSyncanimationList", R"({
        "default": {"armAnimationFlag": true, "callArmState": "k01"},
        "a02": {"armAnimationFlag": true, "callArmState": "k03"},
        "a03": {"armAnimationFlag": true, "callArmState": "k77"}})");
    World world;
    Part part("k01; k02; k03; k04; k200; k202; k203; k204");
    OptionPartsSyncAnimController arm({part.object->transform()}, OptionPartsSyncAnimController::Category::Arm);
    arm.startSkill(false, 0);
    EXPECT_EQ(part.state(), "k02");
    arm.request("a02", 0, 0);
    EXPECT_EQ(part.state(), "k03");
    // A state that is missing from the controller leaves the arm where it is and does not fall
    // back to the default.
    arm.request("a03", 0, 0); // which it doesn't have
    EXPECT_EQ(part.state(), "k03");
    arm.request("b01", 0, 0);
    EXPECT_EQ(part.state(), "k01");
    // With the skill over, the request for a02 no longer opens k03; k04 is what remains after both
    // calls.
    arm.endSkill(false, 0);
    arm.request("a02", 0, 0);
    EXPECT_EQ(part.state(), "k04");

    // Of two changes before an update the later one counts. State 2 puts its digit in front of the
    // two of the plain states, so k02 becomes k202 and k03 becomes k203.
    arm.changeState(5);
    arm.changeState(2);
    EXPECT_EQ(part.state(), "k04"); // at the next update
    world.frames(2);
    EXPECT_EQ(part.state(), "k200");
    arm.startSkill(true, 0.1f);
    EXPECT_EQ(part.state(), "k202");

    // A request made while the arm is inactive is not lost: it takes effect when the arm becomes
    // active again.
    arm.setActive(false);
    arm.request("a02", 0, 0);
    arm.setActive(true);
    EXPECT_EQ(part.state(), "k203");
}

TEST(PartsAnimation, turnsSoftlyWhereAnAnimatorTurnsAtOnce) {
    World world;
    Transform* wing = Object::create("wing")->transform();
    wing->object()->add<EasedTurn>();
    const auto turned = [&] { return angle(wing->localRotation(), {}); };
    world.frames(1);
    wing->setLocalRotation(Quaternion::euler(0, 0, 80));
    world.frames(1);
    const float first = turned();
    // One frame covers only a part of the 80 degrees.
    EXPECT_GT(first, 2);
    EXPECT_LT(first, 40);
    // Target and eased result share the same localRotation. The component must go on towards 80
    // and not mistake what it wrote itself for a new target.
    world.frames(2);
    EXPECT_GT(turned(), first) << "also when nobody turns it again";
    world.frames(60);
    EXPECT_NEAR(turned(), 80, 0.5f);
}

TEST(PartsAnimation, hangsAWeaponElsewhereForAWhile) {
    GameTables tables;
    World world;
    Object* body = Object::create("body");
    Transform* hand = Object::create("wep_R", body->transform())->transform();
    Transform* waist = Object::create("Body_2_waist", body->transform())->transform();
    waist->setLocalPosition({0, 1, 0});
    Transform* sword = Object::create("sword", hand)->transform();
    sword->setLocalPosition({0, 0, 0.3f});
    body->add<MirelAvatar>()->reCollect();
    auto* receiver = sword->object()->add<WeaponAnimEventReceiver>();
    receiver->event_parentFree("Body_2_waist"); // nobody has told it whose it is
    EXPECT_EQ(sword->parent(), hand);
    receiver->setup();
    receiver->event_parentFree("nowhere");
    EXPECT_EQ(sword->parent(), hand);
    receiver->event_parentFree("Body_2_waist");
    EXPECT_EQ(sword->parent(), waist);
    // Changing the parent keeps the sword's place in the world: seen from the waist, one unit up,
    // it lies at (0, -1, 0.3), about 1.04 away. From there it moves to zero within the ten frames.
    EXPECT_GT(sword->localPosition().length(), 0.9f); // it glides there
    world.frames(10);
    EXPECT_EQ(sword->localPosition(), Vector3());
    // Freed and returned in the same frame, the sword must still find both its first parent and
    // its offset of 0.3 in the hand.
    receiver->event_parentFree("Body_2_waist");
    receiver->event_parentReturn();
    world.frames(10);
    EXPECT_EQ(sword->parent(), hand);
    EXPECT_EQ(sword->localPosition(), Vector3(0, 0, 0.3f));
}

TEST(PartsAnimation, tellsAShaderWhereItsPieceLies) {
    World world;
    Object* piece = Object::create("piece", Object::create("body")->transform());
    piece->add<MeshFilter>();
    auto* renderer = piece->add<MeshRenderer>();
    renderer->setSharedMaterial(Material::named("Engine/Texture"));
    piece->add<ModifyLine>();
    piece->transform()->setLocalPosition({1, 2, 3});
    world.frames(2);
    // The MeshFilter was added without a mesh, so the four vertices come from ModifyLine.
    EXPECT_EQ(piece->get<MeshFilter>()->sharedMesh()->vertexCount(), 4);
    // The piece's position arrives as the first three components, with 0 as the fourth.
    EXPECT_EQ(renderer->material()->vector("_TargetPosition"), Vector4({1, 2, 3, 0}));
}
