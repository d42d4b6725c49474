/*
 * Checks a pool of two model copies under one parent: create gives a free copy or null when both
 * are out, and release switches a copy off for the next create.
 */
#include "debug/sandbox/FbxModelManager.h"
#include "engine/Transform.h"
#include "engine/World.h"
#include <gtest/gtest.h>

using namespace Sandbox::ModelDrawTest;

TEST(FbxModelManager, HandsOutAsManyAsItHas) {
    engine::World world;
    engine::Transform* parent = engine::Object::create("Parent")->transform();
    parent->setLocalPosition({1, 2, 3});
    FbxModelManager models(parent, 2, *engine::Object::create("Model")->add<FbxModel>());
    FbxModel* first = models.create();
    FbxModel* second = models.create();
    ASSERT_TRUE(first && second);
    EXPECT_EQ(models.create(), nullptr);
    EXPECT_EQ(first->Trans.get(), first->transform());
    EXPECT_EQ(first->transform()->position(), engine::Vector3(1, 2, 3)); // below the parent, and moved with it

    // Null is accepted, so a caller may release whatever create returned.
    models.release(nullptr);
    models.release(first);
    EXPECT_FALSE(first->object()->isActive());
    EXPECT_EQ(models.create(), first);
}
