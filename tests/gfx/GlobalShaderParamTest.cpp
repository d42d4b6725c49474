/*
 * Sixty frames at a time scale of 0 must still carry the shaders' unscaled time on by about one
 * second, which update() publishes among the material globals.
 */
#include "gfx/GlobalShaderParam.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "engine/drawing/Material.h"
#include <gtest/gtest.h>

TEST(GlobalShaderParam, TimeGoesOnInAPause) {
    engine::World world;
    engine::Time::setTimeScale(0);
    world.frames(60);
    Common::GlobalShaderParam::Updater::update();
    auto* value = engine::Material::globals().find(engine::propertyId("_UnscaledTime"));
    ASSERT_TRUE(value);
    EXPECT_NEAR(value->vector.y, 1, 0.05);
    // Here y holds t; x and w must keep a ratio of 1 to 60, as t/20 and 3t do.
    EXPECT_FLOAT_EQ(value->vector.x * 60, value->vector.w);
}
