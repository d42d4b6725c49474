/*
 * Checks the home screen's cameras by holding fingers, pinching and rolling the wheel, and reading
 * the angles, place and field of view that result. Input works like a lever: a finger held aside
 * keeps turning the camera until a limit stops it, so the tests count frames as well as pixels.
 * Top turns and zooms within given angles, while DressView goes round its target and down as far
 * as the player's level allows.
 */
#include "app/OptionParameters.h"
#include "net/webapi/records/CommonPlayer.h"
#include "screens/home/cameras/DressView.h"
#include "tests/FieldOf.h"
#include "tests/engine/Page.h"
#include "tests/user/World.h"
#include <cmath>

using namespace engine;
using namespace Pages::Frame::HomeTop::CameraCtrl;
using base::Value;

namespace {

// Writes the level into the one UserStatus that all tests share, so a test that depends on the
// level sets it first.
void setLevel(int level) {
    const Value profile = Value::map({{"comment", ""},
                                      {"exp", 0},
                                      {"last_login_at", 0},
                                      {"level", level},
                                      {"multi_exp", 0},
                                      {"multi_level", 1},
                                      {"name", "Ako"},
                                      {"title_id", "none"},
                                      {"user_id", 1}});
    UserStatus::Instance()->userData.updateParams(WebApi::Decoder::CommonProfileType(profile));
}

struct HomeCameras : Page {
    ::World tables;

    template <class T>
    T* eye(Vector3 at, Vector3 target) {
        Object* look = Object::create("Look");
        look->transform()->setPosition(target);
        Object* stand = Object::create("Eye");
        stand->transform()->setPosition(at);
        auto* camera = Object::create("Camera", stand->transform())->add<engine::Camera>();
        camera->setFieldOfView(46);
        T* made = stand->add<T>();
        fieldOf<Ref<engine::Camera>>(*made, "camera_") = camera;
        fieldOf<Ref<Transform>>(*made, "lookatObj_") = look->transform();
        // Without a user interface around it, the whole screen counts as the camera's area.
        made->fingerIsInArea = [] { return true; };
        return made;
    }
    Top* top() {
        Top* made = eye<Top>({0, 1.15f, -2.6f}, {0, 1.15f, 0});
        // x limits the pitch, y the yaw and z the field of view, which is why zooming ends at 20
        // and starts from 46.
        fieldOf<Vector3>(*made, "minAngle_") = {-8, -15, 20};
        fieldOf<Vector3>(*made, "maxAngle_") = {8, 15, 46};
        world.frame();
        return made;
    }
    // Puts a finger down, moves it and holds it there.
    void drag(Vector2 by, int frames) {
        finger(TouchPhase::Began, {360, 640});
        // The moves all go to the same point: the first shifts the finger, the others only hold it
        // there while frames pass.
        for (int i = 0; i < frames; ++i) finger(TouchPhase::Moved, Vector2{360, 640} + by);
    }
    // The fingers start 200 pixels apart and end 200 * scale apart. A scale of exactly 1 would
    // begin both touches twice, as the phase is chosen by that value.
    void pinch(float scale, int frames) {
        for (float each : {1.f, scale}) {
            Input::feedFinger(0, each == 1 ? TouchPhase::Began : TouchPhase::Moved, {360 - 100 * each, 640});
            finger(each == 1 ? TouchPhase::Began : TouchPhase::Moved, {360 + 100 * each, 640}, 1);
        }
        world.frames(frames);
    }
    // Takes the scale of the pinch before it, so that the fingers are lifted where they are.
    void lift(float scale) {
        Input::feedFinger(0, TouchPhase::Ended, {360 - 100 * scale, 640});
        finger(TouchPhase::Ended, {360 + 100 * scale, 640}, 1);
        world.frames(2);
    }
};

// Angles are told from 0 to 360, so a turn to the left reads as 345 and becomes -15.
float signedDegrees(float degrees) { return degrees > 180 ? degrees - 360 : degrees; }

TEST_F(HomeCameras, TurnAsLongAsAFingerIsHeldAside) {
    Top* camera = top();
    const auto turned = [&](Vector2 by, int frames) {
        camera->resetCamera();
        drag(by, frames);
        // Read while the finger is still down, so that nothing after the release counts.
        const Vector3 angles = camera->transform()->angles();
        finger(TouchPhase::Ended, Vector2{360, 640} + by);
        world.frames(2);
        return Vector2(signedDegrees(angles.y), signedDegrees(angles.x));
    };
    const float far = turned({150, 0}, 20).x, near = turned({75, 0}, 20).x;
    EXPECT_GT(near, 1);
    // Half the distance gives half the speed. At 340 pixels the camera turns no faster than at
    // 150, so the speed has reached its end by then.
    EXPECT_NEAR(near / far, 0.5f, 0.08f) << "the farther, the faster";
    EXPECT_NEAR(turned({340, 0}, 20).x, far, 0.01f) << "but not without end";
    EXPECT_NEAR(turned({-150, 0}, 20).x, -far, 0.01f);
    EXPECT_NEAR(turned({150, 0}, 300).x, 15, 0.9f);
    EXPECT_NEAR(turned({0, 150}, 300).y, -8, 0.9f) << "up";
    Singleton<Config::OptionParameters>::Instance()->IsReverseCamCtrl = true;
    EXPECT_NEAR(turned({150, 0}, 20).x, -far, 0.01f);
    // The options outlive this test, so the switch is put back for the others.
    Singleton<Config::OptionParameters>::Instance()->IsReverseCamCtrl = false;
}

TEST_F(HomeCameras, ZoomAsLongAsFingersAreSpread) {
    Top* camera = top();
    const auto zoom = [&] { return Base::deg2LogScale(camera->Camera()->fieldOfView()); };
    pinch(1.5f, 5);
    const float before = zoom();
    // The first five frames let the zoom get going; these six are the tenth of a second measured,
    // at a speed of 2.8 per second on the log scale.
    world.frames(6);
    EXPECT_NEAR(before - zoom(), 2.8f * 0.1f, 0.04f) << "in a tenth of a second";
    world.frames(120);
    EXPECT_NEAR(camera->Camera()->fieldOfView(), 20, 0.5f);
    lift(1.5f);
    world.frames(30);
    EXPECT_NEAR(camera->Camera()->fieldOfView(), 20, 0.1f) << "it stays";
    camera->resetCamera();
    world.frame();
    EXPECT_NEAR(camera->Camera()->fieldOfView(), 46, 0.1f);
}

TEST_F(HomeCameras, KeepFacesWhereTheyAreWhenTheyComeNear) {
    setLevel(1);
    Top* top = this->top();
    fieldOf<float>(*top, "nearRise_") = 0.215f;
    // The crown is 0.39 above a camera 2.6 away. At 46 degrees that is about 0.68 of the picture's
    // height; at 20 degrees it would be 0.93 if the camera didn't rise. A rise of 0.215 brings it
    // back to about 0.69.
    const Vector3 crown{0, 1.54f, 0};
    const auto height = [&](Base* camera) { return camera->Camera()->worldToViewport(crown).y; };
    const float before = height(top);
    pinch(1.5f, 20);
    EXPECT_NEAR(height(top), before, 0.02f) << "on the way";
    world.frames(100);
    EXPECT_NEAR(height(top), before, 0.02f);
    lift(1.5f);
    top->resetCamera();
    world.frames(2);
    EXPECT_NEAR(height(top), before, 0.001f);
}

TEST_F(HomeCameras, ComeNearWithinTenNotchesOfTheWheel) {
    Top* camera = top();
    Input::feedMouse({360, 640});
    int notches = 0;
    // The limit of 30 ends the loop if the wheel does nothing, and the check for 10 then fails.
    for (; camera->Camera()->fieldOfView() > 20.5f && notches < 30; ++notches) {
        Input::feedWheel(1);
        world.frames(15);
    }
    EXPECT_LE(notches, 10);
    EXPECT_GE(notches, 4) << "she comes step by step";
    const float near = camera->Camera()->fieldOfView();
    world.frames(30);
    EXPECT_NEAR(camera->Camera()->fieldOfView(), near, 0.5f) << "it stays";
}

TEST_F(HomeCameras, TurnOnAlsoWhereTheWheelIsRolledMeanwhile) {
    Top* camera = top();
    mouse(true, {360, 640});
    Input::feedMouse({510, 640});
    world.frames(5);
    // The button stays down and the mouse stays aside, so the turn must go on after the notch.
    Input::feedWheel(1);
    world.frames(2);
    const float before = signedDegrees(camera->transform()->angles().y);
    world.frames(20);
    EXPECT_GT(signedDegrees(camera->transform()->angles().y), before + 1);
    mouse(false, {510, 640});
}

TEST_F(HomeCameras, GoDownAsFarAsThePlayersLevelAllows) {
    // The lowest point is told relative to the start at 1.15. It is the same for levels 1 and 10,
    // and again for 30 and 99.
    const struct {
        int level;
        float lowest;
    } cases[] = {{1, -0.34f}, {10, -0.34f}, {20, -0.685f}, {30, -0.8f}, {99, -0.8f}};
    for (const auto& [level, lowest] : cases)
        for (bool isNear : {false, true}) {
            setLevel(level);
            DressView* camera = eye<DressView>({0, 1.15f, -2.1f}, {0, 1.04f, 0.2f});
            fieldOf<float>(*camera, "nearRise_") = 0.4f;
            world.frame();
            if (isNear) {
                pinch(1.5f, 60);
                lift(1.5f);
                // Near, the camera has risen by the whole nearRise_, from 1.15 to 1.55. The way
                // down must still end at the same height as from afar.
                EXPECT_NEAR(camera->transform()->position().y, 1.55f, 0.01f) << "she is looked in the face";
            }
            drag({0, -400}, 300);
            EXPECT_NEAR(camera->transform()->position().y, 1.15f + lowest, 0.03f) << "level " << level;
            finger(TouchPhase::Ended, {360, 240});
            // Each pass makes its own camera, so the old one goes before the next touch.
            destroyNow(camera->object());
            world.frames(2);
        }
}

TEST_F(HomeCameras, FaceHerFromAllSides) {
    setLevel(1);
    DressView* camera = eye<DressView>({0, 1.15f, -2.1f}, {0, 1.04f, 0.2f});
    world.frame();
    const float radius = (Vector3{0, 1.04f, 0.2f} - Vector3{0, 1.15f, -2.1f}).length();
    float around = 0, last = 0;
    for (int i = 0; i < 12; ++i) {
        drag({300, 0}, 30);
        finger(TouchPhase::Ended, {660, 640});
        // The way is measured level with the camera, so only the distance on the ground counts. It
        // is 2.3 at the start, and the slanted radius of 2.303 is well within the tolerance.
        const Vector3 at = camera->transform()->position(), way = Vector3{0, at.y, 0.2f} - at;
        EXPECT_NEAR(way.length(), radius, 0.01f);
        Vector3 ahead = camera->transform()->forward();
        ahead.y = 0;
        EXPECT_GT(dot(ahead.normalized(), way.normalized()), 0.999f) << "at " << at.x << ", " << at.z;
        const float angle = std::atan2(at.x, 0.2f - at.z);
        // The remainder takes the shorter way round, so crossing from 180 to -180 degrees doesn't
        // count as a whole turn. This holds as long as one drag turns by less than half a circle.
        around += std::abs(std::remainder(angle - last, 6.2831853f));
        last = angle;
    }
    EXPECT_GT(around, 6.3f) << "all round";
}

}
