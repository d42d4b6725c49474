/*
 * Moves a camera over a piece of ground by dragging and checks where it comes to rest.
 * MapController supplies the limits of zoom and movement, and the fixture's begin() places a
 * camera 10 above the ground, looking straight down, and links the two. The tests compare ground
 * positions under screen points, so they hold for the movement as it is seen and not just for the
 * camera's coordinates.
 */
#include "engine/Time.h"
#include "engine/drawing/Camera.h"
#include "tests/FieldOf.h"
#include "tests/engine/Page.h"
#include "ui/input/SimpleSlideCameraController.h"

using namespace engine;
using Sub::SlideCamera;

namespace {

// 40 by 40 metres of ground, of which the camera sees less.
struct MapController : Sub::UI::SimpleSlideCameraController {
    float ZoomMin() const override { return -3; }
    float ZoomMax() const override { return 3; }
    Vector3 ShiftOverLimitLengthMaxTop() const override { return {2, 2, 0.5f}; }
    Vector3 ShiftOverLimitLengthMaxBottom() const override { return {2, 2, 0.5f}; }
    float getShiftLimitPosBottomX(bool margin) const override {
        return getShiftLimitPosBottomXSimple({-20, 0, 0}, 0, margin);
    }
    float getShiftLimitPosTopX(bool margin) const override {
        return getShiftLimitPosTopXSimple({20, 0, 0}, farEdge(), margin);
    }
    float getShiftLimitPosBottomY(bool margin) const override {
        return getShiftLimitPosBottomYSimple({0, 0, -20}, 0, margin);
    }
    float getShiftLimitPosTopY(bool margin) const override {
        return getShiftLimitPosTopYSimple({0, 0, 20}, farEdge(), margin);
    }
    float CameraStopSpeedMax() const override { return 0.1f; }
    // Second argument of both upper limits, which depends on the projection. With the orthographic
    // 1, the ground's far edge ends up at the edge of the screen.
    float farEdge() const { return Camera()->Camera()->isOrthographic() ? 1 : 0; }
};

struct SlidingCamera : Page {
    SlideCamera* camera = nullptr;
    MapController* map = nullptr;

    // From above, north at the top.
    void begin(bool isOrthographic) {
        Object* eye = Object::create("Eye");
        eye->transform()->setPlace({0, 10, 0}, Quaternion::euler({90, 0, 0}));
        Camera* lens = eye->add<Camera>();
        lens->setOrthographic(isOrthographic);
        lens->setOrthographicSize(8);
        camera = eye->add<SlideCamera>();
        map = widget<MapController>("Map", {0, 0, 720, 1280});
        // The controller needs its camera before setup() runs.
        fieldOf<Ref<SlideCamera>>(*map, "camera_") = camera;
        map->setup();
        world.frame();
    }
    Vector3 ground(Vector2 screen) const { return map->getPosGroundFromScreen(screen); }
    // Leaves the finger on the screen; the caller has to send the Ended.
    void drag(Vector2 from, Vector2 step, int frames) {
        finger(TouchPhase::Began, from);
        for (int i = 1; i <= frames; i++) finger(TouchPhase::Moved, from + step * float(i));
    }
};

}

TEST_F(SlidingCamera, KeepsTheGroundUnderTheFinger) {
    for (const bool isOrthographic : {true, false}) {
        begin(isOrthographic);
        const Vector2 from{300, 600}, step{6, -4};
        finger(TouchPhase::Began, from);
        // The point of ground first touched. After each step the same point should lie under the
        // finger, here 60 to the right and 40 down.
        const Vector3 held = ground(from);
        for (int i = 1; i <= 10; i++) finger(TouchPhase::Moved, from + step * float(i));
        EXPECT_LT((ground(from + step * 10) - held).length(), 0.02f) << isOrthographic;
        finger(TouchPhase::Ended, from + step * 10);
        const float released = camera->transform()->localPosition().x;
        world.frames(10);
        // The finger went to the right, so the camera moves towards smaller x and goes on that way
        // after the lift.
        EXPECT_LT(camera->transform()->localPosition().x, released - 0.05f) << "it glides on";
        world.frames(600);
        const Vector3 rests = camera->transform()->localPosition();
        world.frames(10);
        EXPECT_EQ(camera->transform()->localPosition(), rests);
        // begin() makes a new camera and map for the other projection, so the old pair has to go
        // first.
        destroyNow(map->object());
        destroyNow(camera->object());
    }
}

TEST_F(SlidingCamera, StaysOverItsGround) {
    begin(true);
    // A radius of 8 shows 16 metres on 1280 pixels, or 80 pixels a metre. Each stroke of 500
    // pixels is 6.25 metres, and eight of them ask for 50, far more than the 15.5 that the camera
    // can go from the middle to the limit.
    for (int i = 0; i < 8; i++) {
        drag({600, 640}, {-50, 0}, 10);
        finger(TouchPhase::Ended, {100, 640});
    }
    world.frames(300);
    EXPECT_NEAR(ground({720, 640}).x, 20, 0.05f) << "its eastern edge lies at that of the screen";
    // Position and zoom level are set in one go: x 0, z 1 and level 1, which turns the radius of 8
    // into 8 / 2 = 4.
    map->normalSnap({0, 0, 1}, PMath::NTweener::easeInOutQuad, 0.5f);
    world.frames(60);
    EXPECT_NEAR(camera->OrthoRadiusY(), 4, 0.01f) << "each level of zoom halves what is seen";
    EXPECT_NEAR(camera->getPosBySlideSpace().x, 0, 0.01f);
    EXPECT_NEAR(camera->getPosBySlideSpace().z, 1, 0.001f);
}

TEST_F(SlidingCamera, MovesThingsInDepthUnseen) {
    begin(false);
    const Vector3 at{1, 2, -3};
    Vector3 moved;
    float scale = 1;
    // The point goes 4 further away along the line of sight, so its place on the screen stays. The
    // eye is at height 10 and the point at 2, which makes the depth 8; at 12 it needs 12 / 8 = 1.5
    // times the size to look the same.
    camera->shiftDepthWithoutChangingRenderedVisual(at, 4, moved, scale);
    EXPECT_LT((camera->getScreenPosFromWorldPos(at).xy() - camera->getScreenPosFromWorldPos(moved).xy()).length(),
              0.1f);
    EXPECT_NEAR(scale, 1.5f, 0.001f) << "it was 8 away, and is 12";
}
