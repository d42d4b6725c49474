/*
 * Draws two cameras into one shared off-screen picture, follows its size through resizes and
 * changes of the screen, and then takes its users away until the picture is gone. The other tests
 * step two kinds of shaking by hand, with times chosen so that the expected offsets can be worked
 * out. The size preset is static: it is set before the first setup() and cleared at the end, so
 * that later tests don't inherit it.
 */
#include "ui/OffScreenRenderer.h"
#include "engine/RectTransform.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Renderer.h"
#include "engine/machine/Screen.h"
#include "gfx/CameraShaker.h"
#include "gfx/Shaker.h"
#include "tests/engine/Page.h"

using namespace engine;
using Core::Fx::OffScreenRenderer;

TEST_F(Page, OffScreenPicturesAreSharedAndChangeTheirSize) {
    OffScreenRenderer::PresetSize = Vector2(40, 60);
    const auto camera = [](float depth, ClearMode mode, Colour colour, Rect part) {
        auto* made = Object::create("Camera")->add<Camera>();
        made->setDepth(depth);
        made->setClearMode(mode);
        made->setBackgroundColour(colour);
        made->setViewport(part);
        return made;
    };
    auto* whole = camera(0, ClearMode::Colour, {1, 0, 0, 1}, {0, 0, 1, 1});
    // The second camera has the greater depth and draws later, so its blue covers the right half
    // of the red.
    auto* half = camera(1, ClearMode::Colour, {0, 0, 1, 1}, {0.5f, 0, 0.5f, 1});
    for (auto* each : {whole, half}) each->object()->add<OffScreenRenderer>()->setup();
    const auto picture = [] { return OffScreenRenderer::getTargetTexture(0)->readBack(); };
    // Samples the middle of either half. On the right, red must be 0, which shows that blue
    // replaced it and wasn't added to it.
    const auto showsBoth = [&](int width) {
        const Picture seen = picture();
        EXPECT_EQ(seen.width, width);
        EXPECT_EQ(seen.at(width / 4, 5)[0], 255);
        EXPECT_EQ(seen.at(width * 3 / 4, 5)[2], 255);
        EXPECT_EQ(seen.at(width * 3 / 4, 5)[0], 0);
    };
    world.frame();
    showsBoth(40);
    // No frame runs between this and the check, so the earlier contents must have been stretched
    // along: at width 80 blue is looked for at x = 60, beyond the old width of 40.
    OffScreenRenderer::resize({80, 120}, true);
    showsBoth(80); // the old picture
    const Vector2 screen = Screen::size();
    Screen::setResolution(int(screen.x) * 2, int(screen.y)); // it is turned
    world.frame();
    // Doubling the width of the screen doubles that of the picture, from 80 to 160; the old screen
    // size brings back 80.
    showsBoth(160);
    Screen::setResolution(int(screen.x), int(screen.y));
    world.frame();
    showsBoth(80);
    destroyNow(half->object());
    world.frame();
    // x = 60 lies in the right half, which shows the red of the first camera once the blue one is
    // gone.
    EXPECT_EQ(picture().at(60, 5)[0], 255);
    Object* page = Object::createRect("page");
    // The callback puts the shared root under a page, and destroying the page takes the root
    // along. The setup() of a later camera must still hand out a living one.
    whole->get<OffScreenRenderer>()->setup([&](RectTransform* root) { root->setParent(page->transform(), false); });
    destroyNow(page);
    auto* later = camera(2, ClearMode::Nothing, {}, {0, 0, 1, 1});
    later->object()->add<OffScreenRenderer>()->setup([](RectTransform* root) { EXPECT_TRUE(root); });
    destroyNow(later->object());
    destroyNow(whole->object());
    // With the last user destroyed the picture is released, too.
    EXPECT_EQ(OffScreenRenderer::getTargetTexture(0), nullptr);
    OffScreenRenderer::PresetSize = {};
}

TEST(Shaker, FadesAndWaits) {
    using Sub::Fx::Shaker;
    Shaker shaker(1);
    shaker.addForce(Shaker::ShakeType::Hold, {2, 0, 0}, 0.1f, 1, 0.1f);
    shaker.addForce(Shaker::ShakeType::Hold, {9, 0, 0}, 0, 1, 0.1f); // no room
    EXPECT_EQ(shaker.ActiveCount(), 1);
    // Both steps together pass the wait of 0.1 by 0.02, and that rest counts: 0.02 + 0.23 = 0.25.
    shaker.tick(0.06f);
    shaker.tick(0.06f);
    EXPECT_EQ(shaker.ShakeOffset().x, 0);
    shaker.tick(0.23f); // a quarter of a second: the top of its oscillation
    EXPECT_NEAR(shaker.ShakeOffset().x, 2, 0.001f);
    shaker.tick(1);
    shaker.tick(1);
    EXPECT_EQ(shaker.ActiveCount(), 0);
}

TEST(CameraShaker, NeverShowsAnEdgeOfThePicture) {
    for (const Vector2 way : {Vector2(0.05f, 0), {-0.05f, 0.02f}, {0.01f, -0.03f}}) {
        // The part is moved and also enlarged. For 0.05 to the right its centre is 0.55, so it
        // must be at least 1.1 wide to still reach the left edge at 0.
        const Rect part = Fx::CameraShaker::moved({0, 0, 1, 1}, way);
        EXPECT_NEAR(part.centre().x, 0.5f + way.x, 1e-5f);
        EXPECT_NEAR(part.centre().y, 0.5f + way.y, 1e-5f);
        EXPECT_TRUE(part.x < 1e-5f && part.y < 1e-5f && part.max().x > 0.9999f && part.max().y > 0.9999f);
    }
}

TEST(CameraShaker, PushesFromSideToSideUntilItHasFaded) {
    Fx::ShakeForces forces;
    forces.add({8, 0}, 0, 0, 0.5f);
    const float first = forces.step(0.125f, false).x;
    // The push fades evenly over half a second: 8 * (1 - 0.125 / 0.5) = 6, then 4 on the other
    // side, 2, and 0. The first side isn't fixed, so only its size is compared.
    EXPECT_EQ(std::abs(first), 6);
    EXPECT_EQ(forces.step(0.125f, false).x, first > 0 ? -4 : 4);
    forces.step(0.125f, false);
    EXPECT_EQ(forces.step(0.125f, false).x, 0);
    EXPECT_TRUE(forces.empty());
}
