#include "scenario/view/BalloonAim.h"
#include "engine/Time.h"
#include "engine/drawing/Camera.h"
#include "tests/FieldOf.h"
#include "tests/engine/Page.h"
#include <cmath>

using namespace engine;

namespace {

// The stage's camera is ten metres high, so that a metre is 128 points of the screen.
struct Balloons : Page {
    void SetUp() override {
        Page::SetUp();
        Time::setVirtual(true);
        Camera* pages = lens("Pages", {0, 1});
        pages->object()->transform()->setLocalPosition({500, 0, 0});
        canvas->get<Canvas>()->setMode(CanvasMode::Camera);
        canvas->get<Canvas>()->setWorldCamera(pages);
        lens("Stage", {1 << 9, 0});
        girl = Object::create("girl");
        girl->setLayer(9);

        window = widget<Scenario::BalloonAim>("talk", {40, 40, 640, 240});
        window->transform()->asRect()->setPivot({0.5f, 0.5f});
        window->transform()->asRect()->setAnchoredPosition({360, 160});
        balloon = Object::createRect("Balloon", window->transform())->rect();
        tail = Object::createRect("Tail", balloon)->rect();
        tail->setAnchors({0, 1}, {0, 1});
        fieldOf<Ref<RectTransform>>(*window, "balloon_") = balloon;
        fieldOf<std::vector<Ref<RectTransform>>>(*window, "tails_") = {tail};
    }
    void TearDown() override {
        Time::setVirtual(false);
        Page::TearDown();
    }
    Camera* lens(const char* name, std::pair<int, float> of) {
        Camera* camera = Object::create(name)->add<Camera>();
        camera->setOrthographic(true);
        camera->setOrthographicSize(5);
        camera->setMask({of.first});
        camera->setDepth(of.second);
        return camera;
    }
    // Where the balloon's middle and its tail stand on a screen of 720, from its middle on.
    std::pair<int, int> places() {
        world.frame();
        const float x = balloon->localPosition().x;
        return {int(std::lround(x)), int(std::lround(x + tail->localPosition().x))};
    }
    std::pair<int, int> speaks(float x, float width) {
        balloon->setSize({width, 160});
        girl->transform()->setLocalPosition({x, 1, 5});
        window->aim(girl->transform());
        return places();
    }

    Ref<Object> girl;
    Scenario::BalloonAim* window = nullptr;
    Ref<RectTransform> balloon, tail;
};

using At = std::pair<int, int>;

TEST_F(Balloons, StandBeneathWhoSpeaks) {
    EXPECT_EQ(speaks(0, 300), At(0, 0));
    EXPECT_EQ(speaks(1, 300), At(128, 128));
    EXPECT_EQ(speaks(-2, 300), At(-190, -256)); // it stays on the screen, and its tail still points at her
    EXPECT_EQ(speaks(1, 900), At(0, 128));      // there is no room to either side
    EXPECT_EQ(speaks(9, 300), At(0, 0));        // she can't be seen
    EXPECT_LT(tail->anchoredPosition().y, 0);   // so it hides its tail
}

TEST_F(Balloons, FollowAsLittleAsTheyMust) {
    speaks(0, 300);
    girl->transform()->setLocalPosition({0.1f, 1, 5}); // 13 points: she only breathes
    EXPECT_EQ(places(), At(0, 0));
    girl->transform()->setLocalPosition({1, 1, 5});
    world.frames(120);
    EXPECT_EQ(places(), At(64, 114));
}

TEST_F(Balloons, StandAsDrawnWhereAScriptPlacesTheWindow) {
    tail->setAnchoredPosition({112, 54});
    speaks(1, 300);
    speaks(-2, 300);
    window->release();
    world.frame();
    EXPECT_EQ(balloon->anchoredPosition(), Vector2());
    EXPECT_EQ(tail->anchoredPosition(), Vector2(112, 54)) << "not where it pointed at the last speaker";
}

}
