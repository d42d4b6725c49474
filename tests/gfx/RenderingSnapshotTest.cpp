/*
 * Renders a widget into a texture of its own over several frames and hands it to a callback. The
 * widget needs a canvas with a camera, only one snapshot may run at a time, and the widget is
 * destroyed when its picture is taken.
 */
#include "gfx/RenderingSnapshot.h"
#include "engine/RectTransform.h"
#include "engine/World.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/Image.h"
#include <gtest/gtest.h>

using engine::Object;

TEST(RenderingSnapshot, TakesWidgetsFromTheirCanvas) {
    engine::World world;
    auto* camera = Object::create("camera")->add<engine::Camera>();
    camera->setOrthographic(true);
    auto* canvas = Object::createRect("canvas")->add<engine::Canvas>();
    canvas->setMode(engine::CanvasMode::Camera);
    canvas->setWorldCamera(camera);
    engine::Ref<Object> card = Object::createRect("card", canvas->transform());
    // Far larger than the picture, so the middle pixel is red whatever part of the canvas is
    // taken.
    card->rect()->setSizeDelta({4000, 4000});
    card->add<engine::Image>()->setColour({1, 0, 0, 1});

    auto* overlay = Object::createRect("overlay")->add<engine::Canvas>();
    EXPECT_THROW(RenderingSnapshot::process(overlay->object(), {.width = 40, .height = 30}, nullptr),
                 engine::NullReference);

    engine::Ref<engine::RenderTexture> picture;
    RenderingSnapshot::process(card, {.width = 40, .height = 30, .scale = 2}, [&](auto taken) { picture = taken; });
    // The first snapshot is still waiting for its frames here, so a second one is refused.
    EXPECT_THROW(RenderingSnapshot::process(card, {.width = 40, .height = 30}, nullptr), std::logic_error);
    world.frames(4);
    ASSERT_TRUE(picture);
    // The scale multiplies both sides: 40 by 30 becomes 80 by 60, whose middle is (40, 30).
    EXPECT_EQ(picture->height(), 60);
    const engine::Picture pixels = picture->readBack();
    EXPECT_EQ(pixels.at(40, 30)[0], 255);
    EXPECT_FALSE(card);
    EXPECT_FALSE(RenderingSnapshot::IsRendering());
}
