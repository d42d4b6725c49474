#include "engine/Time.h"
#include "screens/frontier/HexGround.h"
#include "screens/frontier/MapCamera.h"
#include "tests/FieldOf.h"
#include "tests/engine/Page.h"
#include "ui/UIGraphicPointerInsideChecker.h"
#include <cmath>

using namespace engine;
using namespace Pages::Frame::QuestTop::SubPages::FrontierMap;

TEST(Hexes, OddColumnsStandHigher) {
    struct Case {
        Cell from, to;
        int steps;
    };
    const Case cases[] = {{{2, 2}, {2, 2}, 0}, {{2, 2}, {2, 1}, 1}, {{2, 2}, {3, 2}, 1}, {{2, 2}, {3, 3}, 1},
                          {{2, 2}, {1, 3}, 1}, {{2, 2}, {3, 1}, 2}, {{2, 2}, {1, 1}, 2}, {{3, 2}, {2, 1}, 1},
                          {{3, 2}, {2, 2}, 1}, {{3, 2}, {2, 3}, 2}, {{0, 0}, {4, 2}, 4}, {{0, 0}, {4, 3}, 5}};
    for (const Case& c : cases) {
        EXPECT_EQ(c.from.stepsTo(c.to), c.steps) << c.from.x << c.from.y << " " << c.to.x << c.to.y;
        EXPECT_EQ(c.to.stepsTo(c.from), c.steps);
    }
}

TEST(Hexes, EachPlaceBelongsToTheNearestHex) {
    const HexGrid grid{5, 4};
    EXPECT_NEAR(grid.place({0, 0}).x, -2 * 1.5f * HexGrid::Pitch, 0.001f);
    for (int x = 0; x < 5; x++)
        for (int y = 0; y < 4; y++)
            for (int corner = 0; corner < 6; corner++) {
                const float angle = float(corner) * 1.0472f;
                const Vector3 inside{0.95f * std::cos(angle), 0, 0.95f * std::sin(angle)};
                EXPECT_EQ(grid.at(grid.place({x, y}) + inside), (Cell{x, y})) << x << " " << y << " " << corner;
            }
}

TEST(Hexes, LookLikeWhatTheyAre) {
    using Plate = HexLook::Plate;
    using Mark = HexLook::Mark;
    using Status = HexData::Status;
    HexData hex;
    const auto look = [&](Status status) {
        hex.status = status;
        const HexLook its = HexLook::of(hex);
        return std::pair(its.plate, its.mark);
    };
    hex.type = HexData::Type::Boss;
    EXPECT_EQ(look(Status::Secret), std::pair(Plate::None, Mark::None));
    EXPECT_EQ(look(Status::Disable), std::pair(Plate::Edge, Mark::None));
    EXPECT_EQ(look(Status::Lock), std::pair(Plate::Locked, Mark::Boss));
    EXPECT_EQ(look(Status::UnLock), std::pair(Plate::Open, Mark::Boss));
    EXPECT_EQ(look(Status::Clear), std::pair(Plate::Reached, Mark::Boss));
    hex.term = HexData::Term::End;
    EXPECT_EQ(look(Status::UnLock), std::pair(Plate::Special, Mark::Goal));
    hex.isGuarded = true;
    EXPECT_EQ(look(Status::UnLock), std::pair(Plate::Open, Mark::Guard));
    hex.isTimed = true;
    EXPECT_EQ(look(Status::Lock), std::pair(Plate::Locked, Mark::Timed));
}

namespace {

struct Eye : MapCamera {
    void eachUpdate() override { update(Time::delta(), false); }
};

struct Map : Page {
    Eye* eye = nullptr;
    HexGrid grid{7, 5};
    std::optional<Cell> tapped;

    void SetUp() override {
        Page::SetUp();
        Object* object = Object::create("Eye");
        object->transform()->setPlace({0, 17, -14}, Quaternion::euler({50, 0, 0}));
        Camera* lens = object->add<Camera>();
        lens->setFieldOfView(30);
        eye = object->add<Eye>();
        fieldOf<Ref<Camera>>(*eye, "camera_") = lens;
        eye->setup(widget<UI::UIGraphicPointerInsideChecker>("Touch", {0, 0, 720, 1280}),
                   [this](Vector3 ground) { tapped = grid.at(ground); });
        eye->reset(grid.place({3, 2}));
        world.frame();
        eye->begin(grid.size());
        world.frame();
    }
    void expectThatTapsHit(const char* when) {
        int hit = 0;
        for (int x = 0; x < grid.columns; x++)
            for (int y = 0; y < grid.rows; y++) {
                const Vector2 at = eye->screenOf(grid.place({x, y}));
                if (at.x < 0 || at.y < 0 || at.x > 720 || at.y > 1280) continue;
                tapped.reset();
                tap(at);
                world.frame();
                EXPECT_EQ(tapped, (Cell{x, y})) << when << " " << x << " " << y;
                hit++;
            }
        EXPECT_GT(hit, 5) << when;
    }
};

}

TEST_F(Map, TapsHitWhatLiesUnderThem) {
    expectThatTapsHit("at first");
    finger(TouchPhase::Began, {300, 600}, 0);
    finger(TouchPhase::Began, {420, 600}, 1);
    const Vector3 held = eye->groundAt({300, 600});
    for (int i = 1; i <= 10; i++) {
        finger(TouchPhase::Moved, {300 - 3 * float(i), 600 - 4 * float(i)}, 0);
        finger(TouchPhase::Moved, {420 + 3 * float(i), 600 + 4 * float(i)}, 1);
    }
    EXPECT_LT((eye->groundAt({270, 560}) - held).length(), 0.15f) << "it stays under the finger";
    finger(TouchPhase::Ended, {270, 560}, 0);
    finger(TouchPhase::Ended, {450, 640}, 1);
    EXPECT_GT(std::abs(eye->transform()->rotation().euler().y), 5) << "it has turned";
    world.frames(120);
    expectThatTapsHit("zoomed and turned");
    finger(TouchPhase::Began, {360, 640});
    for (int i = 1; i <= 6; i++) finger(TouchPhase::Moved, {360 - 20 * float(i), 640});
    finger(TouchPhase::Ended, {240, 640});
    world.frames(120);
    expectThatTapsHit("after a glide");
}

TEST_F(Map, TwoFingersOnOnePointMoveNothing) {
    finger(TouchPhase::Began, {300, 600}, 0);
    finger(TouchPhase::Began, {420, 600}, 1);
    finger(TouchPhase::Moved, {360, 600}, 0);
    finger(TouchPhase::Moved, {360, 600}, 1);
    finger(TouchPhase::Moved, {380, 600}, 1);
    finger(TouchPhase::Ended, {360, 600}, 0);
    finger(TouchPhase::Ended, {380, 600}, 1);
    world.frames(120);
    expectThatTapsHit("afterwards");
}
