/*
 * Drives the hangar's camera core with fingers and keys, frame by frame, and reads back its angles
 * and field of view. The core is no component, so the fixture calls its update after each frame of
 * the page. Angles are kept in radians and compared in degrees.
 */
#include "engine/drawing/Camera.h"
#include "screens/hangar/CamCtrlCore.h"
#include "tests/engine/Page.h"

using namespace engine;

namespace {

struct Core : Pages::Frame::Hanger::CamCtrlCore {
    void updatePosMovable(float, std::optional<Vector2> dPos) override { pan = dPos; }
    std::optional<Vector2> pan;
};

// Between 30 and 60 degrees of view, and 20 up and down. A drag over the whole height turns by 90 degrees.
struct HangarCamera : Page {
    Core core;
    Camera* camera = nullptr;

    void SetUp() override {
        Page::SetUp();
        camera = Object::create("Eye")->add<Camera>();
        camera->setFieldOfView(45);
        core.setup({.rotSpd = 90,
                    .rotHL = 0.2f,
                    .rotSnapTL = 1,
                    .fovMin = 30,
                    .fovMax = 60,
                    .fovOVLMMin = 5,
                    .fovOVLMMax = 10,
                    .pitchMin = -20,
                    .pitchMax = 20,
                    .pitchOVLM = 10});
        core.begin(camera, camera->transform(), 3);
    }
    void step(int frames = 1) {
        for (int i = 0; i < frames; ++i) {
            world.frame();
            core.update(1 / 60.f, true);
        }
    }
    // Each event gets a frame of its own, so a drag has a speed that the glide can go on with.
    void move(TouchPhase phase, Vector2 at, long finger = 0) {
        Input::feedFinger(finger, phase, at);
        step();
    }
    // Leaves the finger down; the caller ends the touch at the last point, so that the release
    // adds no movement.
    void drag(Vector2 way, int frames) {
        const Vector2 from{360, 640};
        move(TouchPhase::Began, from);
        for (int i = 1; i <= frames; ++i) move(TouchPhase::Moved, from + way * (float(i) / float(frames)));
    }
    float pitch() const { return core.rotMvbl->pos.x * 57.29578f; }
    float yaw() const { return core.rotMvbl->pos.y * 57.29578f; }
};

}

TEST_F(HangarCamera, TurnsAsFarAsTheFingerGoes) {
    drag({320, 0}, 16);
    // 320 of 1280 pixels are a quarter of the height, and a quarter of 90 degrees is 22.5.
    EXPECT_NEAR(yaw(), 22.5f, 2);
    EXPECT_NEAR(pitch(), 0, 0.1f);
    move(TouchPhase::Ended, {680, 640});
    const float released = yaw();
    step(10);
    EXPECT_GT(yaw(), released + 1); // it glides on
    step(300);
    const float resting = yaw();
    step(30);
    EXPECT_NEAR(yaw(), resting, 0.01f);
}

TEST_F(HangarCamera, ComesBackFromBeyondItsLimits) {
    drag({0, 600}, 30);
    // 600 pixels would turn by 42 degrees. While the finger is down the pitch may pass the limit
    // of 20, but by no more than the 10 of pitchOVLM.
    EXPECT_GT(std::abs(pitch()), 20);
    EXPECT_LT(std::abs(pitch()), 30.01f);
    move(TouchPhase::Ended, {360, 1240});
    step(90);
    EXPECT_NEAR(std::abs(pitch()), 20, 0.2f);
}

TEST_F(HangarCamera, TellsItsYawWithinOneTurn) {
    // Each drag turns by about 24 degrees, so eight of them make 191 even without the glide and
    // pass the point where the yaw has to wrap.
    for (int i = 0; i < 8; ++i) {
        drag({340, 0}, 4);
        move(TouchPhase::Ended, {700, 640});
        step(20);
        EXPECT_LT(std::abs(yaw()), 180.01f);
    }
}

TEST_F(HangarCamera, KeysZoomWithinTheView) {
    struct Case {
        const char* what;
        std::vector<Key> keys;
        float fov;
    };
    const Case cases[] = {{"nearer", {Key::LeftShift}, 30},
                          {"farther", {Key::LeftControl}, 60},
                          {"both: farther", {Key::LeftShift, Key::LeftControl}, 60}};
    // The cases share one camera. The last starts at the 60 degrees that the second left, so it
    // shows that shift can't zoom in while control is held.
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        for (const Key key : c.keys) Input::feedKey(key, true);
        step(240);
        for (const Key key : c.keys) Input::feedKey(key, false);
        // The view must still be at its limit after the keys are released.
        step(120);
        EXPECT_NEAR(camera->fieldOfView(), c.fov, 0.5f);
    }
}
