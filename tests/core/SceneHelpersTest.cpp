#include "core/QuaternionHelper.h"
#include "core/SceneObjectHelper.h"
#include "core/TransformHelper.h"
#include "engine/RectTransform.h"
#include "engine/World.h"
#include "sound/AnimationGameEvent.h"
#include <gtest/gtest.h>

using engine::Object;
using engine::Quaternion;
using engine::Transform;

TEST(SceneHelpers, FindAddAndInsist) {
    engine::World world;
    Object* root = Object::create("root");
    Object* child = Object::create("child", root->transform());
    child->setActive(false);
    Object* grandchild = Object::create("grandchild", child->transform());
    using Anim::AnimationGameEvent;
    using Core::SceneObjectHelper;
    auto* event = grandchild->add<AnimationGameEvent>();
    EXPECT_EQ(SceneObjectHelper::getRequiredComponentWithChild<AnimationGameEvent>(*root), event);
    EXPECT_EQ(SceneObjectHelper::getOrAddComponent<AnimationGameEvent>(*grandchild), event);
    EXPECT_EQ(SceneObjectHelper::getComponentForInterface<AnimationGameEvent>(*root), nullptr);
    try {
        SceneObjectHelper::getRequiredComponent<AnimationGameEvent>(*root, "why");
        ADD_FAILURE();
    } catch (const std::runtime_error& e) {
        EXPECT_STREQ(e.what(), "AnimationGameEvent not found in \"root\" : why");
    }
    try {
        SceneObjectHelper::getRequiredComponentWithChild<engine::RectTransform>(*child);
        ADD_FAILURE();
    } catch (const std::runtime_error& e) {
        EXPECT_STREQ(e.what(), "RectTransform not found in \"child\" + child");
    }

    int calls = 0;
    EXPECT_FALSE(event->regist(1, nullptr, true));
    EXPECT_TRUE(event->regist(1, [&] { ++calls, event->regist(1, [&] { calls += 10; }, false); }, true));
    EXPECT_FALSE(event->regist(1, [] {}, true));
    for (int i = 0; i < 3; ++i) event->event_callback(1);
    event->event_callback(2);
    EXPECT_EQ(calls, 21);
}

TEST(SceneHelpers, WalkWhileTheHierarchyChanges) {
    engine::World world;
    Object* root = Object::create("R");
    Transform* a = Object::create("A", root->transform())->transform();
    Object::create("a", a);
    Object::create("B", root->transform());
    std::string seen;
    auto see = [&](Transform& node) {
        seen += node.name();
        if (node.name() == "a") Object::create("n", &node);
        if (node.name() == "B") engine::destroyNow(node.object());
    };
    Core::TransformHelper::iterateHierarchyDF(root->transform(), see);
    EXPECT_EQ(std::exchange(seen, ""), "RAanB");
    Object::create("B", root->transform());
    Core::TransformHelper::iterateHierarchyBF(root->transform(), see);
    EXPECT_EQ(std::exchange(seen, ""), "RABann");
    Core::TransformHelper::iterateHierarchyDF(nullptr, see);
    EXPECT_EQ(seen, "");
}

TEST(QuaternionHelper, LooksFromWhereItIsTurned) {
    engine::Vector3 forward(1, 0.5f, 2);
    Quaternion look = Quaternion::look(forward);
    EXPECT_TRUE(Sub::QuaternionHelper::LookRotationFrom({}, forward) == look);
    EXPECT_TRUE(Sub::QuaternionHelper::LookRotationFrom(look, forward) == Quaternion());
    engine::Vector3 angles = Sub::QuaternionHelper::LookRotationFrom({}, forward, {0, 1, 0}, 30).euler();
    EXPECT_NEAR(angles.z, 30, 0.01);
    EXPECT_NEAR(angles.y, look.euler().y, 0.01);
}
