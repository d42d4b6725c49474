#include "engine/drawing/ParticleSystem.h"
#include "engine/World.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/ParticleRenderer.h"
#include "engine/drawing/RibbonTrail.h"
#include "engine/drawing/TrailRenderer.h"
#include "engine/sound/MovieMaterial.h"
#include <cfloat>
#include <gtest/gtest.h>

using namespace engine;

namespace {

struct ParticleSystemTest : testing::Test {
    World world;
    Camera* camera = Object::create("Eye")->add<Camera>();
    Ref<RenderTexture> target = new RenderTexture(100, 100, 24);

    void SetUp() override {
        camera->setClearMode(ClearMode::Colour);
        camera->setBackgroundColour(Colour::black());
        camera->setTarget(target);
        camera->setOrthographic(true);
        camera->setOrthographicSize(5); // ten pixels to a metre
    }
    int seen(int x, int y) {
        camera->render();
        const Picture picture = target->readBack();
        const uint8_t* t = picture.at(x, y);
        return t[0] << 16 | t[1] << 8 | t[2];
    }
};

}

TEST_F(ParticleSystemTest, playsAloneOrWithAllBelow) {
    Object* root = Object::create("effect");
    auto* top = root->add<ParticleSystem>();
    auto* below = Object::create("sparks", root->transform())->add<ParticleSystem>();
    EXPECT_TRUE(top->isPlaying()); // starts by itself
    world.frames(30);
    top->pause();
    EXPECT_TRUE(below->isPaused());
    top->play(false);
    EXPECT_TRUE(below->isPaused());
    top->stop(false);
    top->clear(false);
    EXPECT_FALSE(top->isPlaying());
    below->play();
    EXPECT_TRUE(below->isPlaying());
    const size_t living = below->particles.living().size();
    EXPECT_GT(living, 0u);
    root->setActive(false);
    EXPECT_EQ(below->particles.living().size(), 0u); // deactivating clears
    root->setActive(true);
    EXPECT_TRUE(top->isPlaying());
    EXPECT_EQ(top->duration(), 5);
}

TEST_F(ParticleSystemTest, drawsParticlesAndTrails) {
    Object* object = Object::create("spark");
    object->transform()->setPosition({2, 0, 10});
    auto* system = object->add<ParticleSystem>();
    ParticleSettings& settings = system->particles.settings;
    settings.shape = ParticleSettings::Shape::Point;
    settings.speed = {0, 0};
    settings.rate = 0;
    settings.bursts = {{0, 1}};
    settings.colour = {1, 0, 0, 1};
    world.frame();
    EXPECT_EQ(seen(70, 50), 0xff0000);
    EXPECT_EQ(seen(76, 50), 0);                                                    // a metre wide
    object->get<ParticleRenderer>()->material()->setColour(Colour{1, 1, 1, 0.5f}); // its own
    EXPECT_NEAR(seen(70, 50) >> 16, 128, 2);

    Object* comet = Object::create("comet");
    auto* trail = comet->add<TrailRenderer>();
    trail->lifetime = 0.2f;
    trail->colours = Gradient({{{0, 1, 0, 1}, 0}}, {});
    for (int i = 0; i <= 30; ++i) {
        comet->transform()->setPosition({-4 + i * 0.1f, 2, 10});
        world.frame();
    }
    EXPECT_EQ(seen(38, 70), 0x00ff00);
    EXPECT_EQ(seen(20, 70), 0); // too old
    trail->lifetime = FLT_MAX;  // paused
    world.frames(60);
    EXPECT_EQ(seen(38, 70), 0x00ff00);
    trail->clear();
    EXPECT_EQ(seen(38, 70), 0);
    trail->lifetime = 0.2f;
    comet->transform()->setPosition({0, 2, 10});
    world.frame();
    comet->transform()->setPosition({2, 2, 10});
    trail->autodestruct = true;
    Ref<Object> gone = comet;
    world.frames(30);
    EXPECT_FALSE(gone);
}

TEST_F(ParticleSystemTest, aRibbonHasItsLengthInMetres) {
    Object* shell = Object::create("shell");
    auto* ribbon = shell->add<RibbonTrail>();
    ribbon->length = 3;
    ribbon->width = 1;
    ribbon->colours = Gradient({{{0, 1, 0, 1}, 0}}, {});
    for (const float step : {0.1f, 1.f}) {
        shell->transform()->setPosition({-4, 2, 10});
        ribbon->restart();
        for (float x = -4; x < 3.5f; x += step) {
            shell->transform()->setPosition({x, 2, 10});
            world.frame();
        }
        const float end = shell->transform()->position().x;
        EXPECT_LE(ribbon->segmentCount(), ribbon->segments + 1);
        EXPECT_GE(ribbon->segmentCount(), ribbon->segments - 1) << "however fast it flies";
        EXPECT_EQ(seen(int(50 + (end - 2.7f) * 10), 70), 0x00ff00) << step;
        EXPECT_EQ(seen(int(50 + (end - 3.3f) * 10), 70), 0) << step;
        world.frames(60);
        EXPECT_EQ(seen(int(50 + (end - 2.7f) * 10), 70), 0x00ff00) << "it stays while it stands";
    }
    ribbon->fade();
    world.frames(int(ribbon->fadeTime() * 30));
    EXPECT_NEAR(seen(60, 70) >> 8, 128, 40);
    world.frames(60);
    EXPECT_EQ(seen(60, 70), 0);
}

TEST_F(ParticleSystemTest, showsAMovieInAMaterial) {
    Object* screen = Object::create("screen");
    screen->transform()->setPosition({0, 0, 10});
    screen->transform()->setLocalScale({4, 4, 1});
    screen->add<MeshFilter>()->setSharedMesh(Mesh::quad());
    screen->add<MeshRenderer>()->setSharedMaterial(Material::named("Engine/Texture"));
    auto* movie = screen->add<MovieMaterial>();
    movie->material = screen->get<MeshRenderer>()->sharedMaterial();
    movie->player().setFile("tests/scenes/redblue.bytes");
    movie->player().start();
    world.frames(10);
    EXPECT_GT(seen(50, 50) >> 16, 200);
    world.frames(40);
    EXPECT_GT(seen(50, 50) & 255, 200);
    world.frames(30);
    EXPECT_EQ(movie->player().status(), MoviePlayer::Status::PlayEnd);
}
