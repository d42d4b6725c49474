#include "engine/drawing/Particles.h"
#include <cfloat>
#include <gtest/gtest.h>

using namespace engine;

TEST(Particles, emitAndEndAtEveryFrameRate) {
    for (const int rate : {20, 60, 144}) {
        Particles particles;
        particles.settings.duration = 1;
        particles.settings.loop = false;
        particles.settings.rate = 10;
        particles.settings.bursts = {{0, 5}, {0.5f, 3}};
        particles.settings.lifetime = {0.5f, 0.5f};
        particles.play();
        size_t most = 0;
        int frames = 0, emitting = 0;
        for (; particles.isPlaying() && frames < 1000; ++frames) {
            particles.step(1.0 / rate, {});
            emitting += particles.isEmitting();
            most = std::max(most, particles.living().size());
        }
        EXPECT_EQ(emitting + 1, rate) << rate;
        EXPECT_NEAR(frames, 1.5 * rate, 1) << rate; // until the last particle is gone
        EXPECT_EQ(most, 9u) << rate;                // the first burst with four of the rate
    }
}

TEST(Particles, stopsClearsPausesAndPlays) {
    Particles particles;
    EXPECT_FALSE(particles.isPlaying());
    particles.play();
    particles.step(1, {});
    const size_t living = particles.living().size();
    EXPECT_EQ(living, 10u);
    particles.play(); // left alone
    particles.pause();
    EXPECT_FALSE(particles.isPlaying());
    particles.step(1, {});
    EXPECT_EQ(particles.living().size(), living);
    particles.play();
    particles.step(0.5, {});
    EXPECT_EQ(particles.living().size(), living + 5);
    particles.stop();
    EXPECT_TRUE(particles.isPlaying()); // the living stay
    particles.step(1, {});
    EXPECT_EQ(particles.living().size(), living + 5);
    particles.clear();
    EXPECT_FALSE(particles.isPlaying());
    particles.play();
    particles.step(0.1, {});
    EXPECT_EQ(particles.living().size(), 1u);
    particles.step(1e9, {}); // an absurd step is no endless one
    EXPECT_LE(particles.living().size(), 51u);
}

TEST(Particles, stayInTheWorldOrMoveWithTheirSystem) {
    for (const bool world : {true, false}) {
        Particles particles;
        particles.settings.shape = ParticleSettings::Shape::Point;
        particles.settings.speed = {1, 1};
        particles.settings.bursts = {{0, 1}};
        particles.settings.rate = 0;
        particles.settings.world = world;
        particles.play();
        particles.step(1, Matrix4::placed({5, 0, 0}, Quaternion::euler(0, 90, 0), Vector3::one()));
        ASSERT_EQ(particles.living().size(), 1u);
        EXPECT_LT(distance(particles.living()[0].position, world ? Vector3(6, 0, 0) : Vector3(0, 0, 1)), 1e-4);
    }
}

TEST(TrailPoints, ageButNotWhilePaused) {
    TrailPoints trail;
    for (int i = 0; i <= 10; ++i) trail.step(0.1, 0.55f, {float(i), 0, 0}, 0.5f, true);
    const size_t length = trail.points().size();
    EXPECT_EQ(length, 6u);
    for (int i = 0; i < 100; ++i) trail.step(0.1, FLT_MAX, {10, 0, 0}, 0.5f, true);
    EXPECT_EQ(trail.points().size(), length + 1); // the present place stands for itself
    trail.step(0.1, 0.55f, {10, 0, 0}, 0.5f, true);
    EXPECT_LE(trail.points().size(), length + 1);
    for (int i = 0; i < 10; ++i) trail.step(0.1, 0.55f, {10, 0, 0}, 0.5f, false);
    EXPECT_TRUE(trail.points().empty());
}
