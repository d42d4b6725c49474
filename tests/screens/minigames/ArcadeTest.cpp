/*
 * Checks the parts of two small games: the curves, ship, formations and particles of the shooting
 * game, and the missile lines, waves and chains of the defence game. The first tests need no more
 * than numbers or an object made by hand. Those on Radar load the real game from its bundles,
 * start a wave of their own with begin(), and then let frames pass before they look at enemies and
 * score. Private fields are reached by their names through fieldOf(), so renaming one of them
 * breaks the tests too.
 */
#include "assets/Loader.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "engine/drawing/Mesh.h"
#include "engine/drawing/Renderer.h"
#include "engine/files/Bundle.h"
#include "launcher/LocalServer.h"
#include "screens/minigames/defense/Defense.h"
#include "screens/minigames/defense/GameManager.h"
#include "screens/minigames/shooting/Spline2D.h"
#include "screens/minigames/shooting/Units.h"
#include "tests/Errors.h"
#include "tests/FieldOf.h"
#include "tests/tools/TestParameters.h"
#include <cmath>
#include <gtest/gtest.h>

using engine::Vector2;
using Shooting::BezierAnchor2D, Shooting::BezierSpline2D;
using Control = BezierAnchor2D::Control;
using Hands = BezierControlPointMode;

static Vector2 at(const BezierSpline2D& spline, float t) { return spline.GetPoint(t); }

TEST(Arcade, ASplineGivesEachCurveAnEqualShare) {
    engine::Ref<BezierSpline2D> line = new BezierSpline2D;
    line->Reset();
    EXPECT_EQ(at(*line, 0), Vector2(0, 20));
    // A place beyond 1 is held at the end of the line.
    EXPECT_EQ(at(*line, 2), Vector2(0, 40));
    EXPECT_NEAR(line->CalcDistance(), 20, 0.5);
    // The line is 20 long, so 5 units along it are a quarter of the way.
    EXPECT_NEAR(line->RefarenceProgress(5), 0.25, 0.01);

    line->AddCurve(1);
    EXPECT_EQ(line->CurveCount(), 2);
    // With two curves each takes half of the range, however long it is, so 0.5 falls on the anchor
    // between them.
    EXPECT_EQ(at(*line, 0.5f), Vector2(0, 40)) << "the anchor in the middle";
    EXPECT_EQ(at(*line, 1), Vector2(0, 60));
    line->RemoveCurve(0);
    line->RemoveCurve(0);
    EXPECT_EQ(line->CurveCount(), 1) << "the last one stays";
}

TEST(Arcade, HandsFollowAsTheirAnchorWantsIt) {
    engine::Ref<BezierSpline2D> line = new BezierSpline2D;
    line->Reset();
    line->AddCurve(1);
    line->SetControlPointMode(1, Hands::Mirrored);
    line->SetAnchorPoint(1, Control::LeftHand, {3, 40});
    // Hands are given as places, not as offsets: (3, 40) lies 3 to the right of the anchor at (0,
    // 40), so its mirror image is (-3, 40).
    EXPECT_EQ(line->Anchors()[1].rhand, Vector2(-3, 40));
    line->SetControlPointMode(1, Hands::Aligned);
    line->SetAnchorPoint(1, Control::RightHand, {0, 46});
    // An aligned hand turns to the opposite side but keeps its own length. The right hand goes 6
    // up, and the left one, 3 long, goes to 3 below the anchor.
    EXPECT_EQ(line->Anchors()[1].lhand, Vector2(0, 37)) << "as long as it was";
    line->SetControlPointMode(0, Hands::Mirrored);
    line->SetAnchorPoint(0, Control::LeftHand, {9, 9});
    EXPECT_EQ(line->Anchors()[0].rhand, Vector2(0, 25)) << "an open end is free";

    line->setLoop(true);
    line->SetAnchorPoint(0, Control::Point, {7, 7});
    // In a loop the last anchor is tied to the first and has to move along with it.
    EXPECT_EQ(line->Anchors().back().point, Vector2(7, 7));
}

TEST(Arcade, TheShipLeansOutsideOfTheMiddleOnly) {
    using Player = Shooting::Unit::ControllerPlayer;
    // The roll changes by time times speed, 0.1 * 3 = 0.3, towards the side of the move. It is
    // held within 1, so 0.9 doesn't grow to 1.2, and without a move it goes back to 0 and stops
    // there instead of swinging over.
    EXPECT_FLOAT_EQ(Player::calcNextRoll(0, 0.1f, 3, {-1, 0}), -0.3f);
    EXPECT_FLOAT_EQ(Player::calcNextRoll(0.9f, 0.1f, 3, {1, 0}), 1);
    EXPECT_FLOAT_EQ(Player::calcNextRoll(-0.1f, 0.1f, 3, {}), 0);
    const struct {
        float x, roll, clamped;
    } cases[] = {{-2, -1, -1}, {-2, 1, 0}, {2, 1, 1}, {2, -1, 0}, {0.5f, 1, 0}};
    for (const auto& each : cases) EXPECT_EQ(Player::clampRoll(each.roll, {each.x, 0}, {}, 2), each.clamped) << each.x;
}

TEST(Arcade, AStraightWayKeepsTwoPoints) {
    std::vector<Vector2> way;
    for (float y = 0; y > -5; --y) Defense::MissileLineRenderer::addPosition(way, {0, y});
    // As long as the direction stays the same, a new point replaces the last one instead of being
    // added. A turn leaves one corner behind, here (0, -4).
    EXPECT_EQ(way, (std::vector<Vector2>{{0, 0}, {0, -4}}));
    for (float x = 1; x < 4; ++x) Defense::MissileLineRenderer::addPosition(way, {x, -4});
    EXPECT_EQ(way, (std::vector<Vector2>{{0, 0}, {0, -4}, {3, -4}}));
}

TEST(Arcade, AFormationFliesItsWayAndItsTailFollows) {
    engine::World world;
    engine::Ref<BezierSpline2D> line = new BezierSpline2D;
    line->Reset();
    auto* formation = engine::Object::create("formation")->add<Shooting::Formation2D>();
    engine::Transform* tail = engine::Object::create("tail", formation->transform())->transform();
    tail->setLocalPosition({1, -6, 0});
    fieldOf<bool>(*formation, "meander_") = true;
    fieldOf<float>(*formation, "pointTraceMinRange_") = 0.1f;
    formation->setSpline(line.get());
    formation->setSpeed(10);
    const auto fly = [&](float seconds) {
        // Runs whole frames until the engine's own clock has passed the given time, so it may go
        // slightly over. The tolerances below leave room for that.
        for (const double end = engine::Time::time() + seconds; engine::Time::time() < end;) world.frame();
    };
    fly(1);
    const engine::Vector3 at = formation->transform()->position();
    // The line begins at y 20, and one second at speed 10 leads to 30.
    EXPECT_NEAR(at.y, 30, 1) << "ten units a second";
    EXPECT_NEAR(tail->position().y, at.y - 6, 0.7f);
    EXPECT_NEAR(tail->position().x, -1, 0.01f) << "it looks up, so its right is our left";
}

// The newest comes first, each on a whole dot; what isn't used lies far away.
TEST(Arcade, APoolDrawsWhatLivesAndMakesNoMoreThanItHolds) {
    engine::World world;
    engine::Object* object = engine::Object::create("pool");
    auto* filter = object->add<engine::MeshFilter>();
    auto* pool = object->add<Shooting::FxParticle::Manager>();
    fieldOf<int>(*pool, "maxNum_") = 2;
    pool->setup();
    const auto drawn = [&] {
        std::string all;
        // A quad has four corners, so the first corner of each is at 4 * quad. Times 24 its x
        // becomes a whole number of dots: 0.26 gives 6.24, which is drawn at 6.
        for (size_t quad = 0; quad < 2; ++quad)
            all += std::to_string(int(std::lround(filter->sharedMesh()->positions()[4 * quad].x * 24))) + " ";
        return all;
    };
    engine::Ref<Shooting::FxParticle::ModelInfo> spark = new Shooting::FxParticle::ModelInfo;
    // The pool holds two, so the third spark finds no room: its 72 dots don't show up below.
    for (float x : {0.26f, -0.26f, 3.f}) pool->spawn(*spark, {x, 0}, {});
    pool->update(0.5f);
    EXPECT_EQ(drawn(), "-6 6 ");
    pool->update(0.6f);
    // After 1.1 seconds in all both sparks are over, and their quads lie 10000 units away. Their
    // room can be used again, as the next spawn shows.
    EXPECT_EQ(drawn(), "240000 240000 ");
    pool->spawn(*spark, {1, 0}, {});
    pool->update(0.1f);
    EXPECT_EQ(drawn(), "24 240000 ");
}

namespace {
// The game over the cities, without its title.
struct Radar : testing::Test {
    Radar() {
        useTestParameters();
        engine::Resources::open(LocalServer::world() / "packaged.bundle");
        const auto open = [](const char* folder, const char* name) {
            return engine::Bundle::open(LocalServer::world() / "assets/common/Android/hd" / folder /
                                        (IO::Loader::getHashFileName(name) + ".bundle"));
        };
        shared = open("", "sharedAssets");
        own = open("subgame", "sgm_0004");
        game = engine::instantiate(own->load<engine::Object>("sgm_0004").get())->get<Defense::Defense>();
        world.frame();
        manager = fieldOf<engine::Ref<Defense::GameManager>>(*game, "gameManager_");
        manager->object()->setActive(true);
        manager->GameUi().object()->setActive(true);
    }
    // Can be called again for a new game on the same manager. The stage is kept in a member
    // because init() gets a plain pointer to it.
    void begin(std::vector<Defense::WaveData::Line> lines) {
        engine::Ref<Defense::WaveData> wave = new Defense::WaveData;
        wave->lineData_ = std::move(lines);
        stage = new Defense::StageData;
        // Leaves the score to what the enemies bring.
        stage->CityBounus = 0;
        stage->waveList_ = {wave};
        manager->init(stage.get());
    }
    engine::Vector3 place(int enemy) {
        return manager->EnemySpawn().transform()->children()[size_t(enemy)]->localPosition();
    }

    // Members are destroyed from the last to the first, so the world outlives the bundles and the
    // stage declared after it. The two plain pointers at the end own nothing.
    engine::World world;
    engine::Ref<engine::Bundle> shared, own;
    engine::Ref<Defense::StageData> stage;
    Defense::Defense* game = nullptr;
    Defense::GameManager* manager = nullptr;
};
}

TEST_F(Radar, EnemiesComeInTimeAndAChainCountsItsSteps) {
    expectError("no enemy has the number 5");
    // The second line asks for an enemy that doesn't exist, which is reported and skipped without
    // stopping the wave. The third brings none, so four lines make two enemies.
    begin({{0, 0, 50, {0, -1}, 1}, {0, 5}, {0.5f, -1}, {0.5f, 0, 70, {0, -1}, 1}});
    world.frames(6);
    EXPECT_EQ(manager->EnemySpawn().EnemyCount(), 1);
    EXPECT_TRUE(manager->EnemySpawn().IsRunning());
    world.frames(40);
    ASSERT_EQ(manager->EnemySpawn().EnemyCount(), 2);
    EXPECT_FALSE(manager->EnemySpawn().IsRunning());

    manager->BlastMan().create({25, place(0).y}, 1, manager->createObjectId()); // it reaches the first one only
    world.frames(90);
    EXPECT_EQ(manager->EnemySpawn().EnemyCount(), 0);
    // The blast is created with step 1. The first enemy counts as step 2, and the second, caught
    // by the chain, as step 3: 200 + 300.
    EXPECT_EQ(game->ScoreMan()->Score(), 2 * 100 + 3 * 100);
}

TEST_F(Radar, EachGameIsTheSame) {
    float first = 0;
    for (int i = 0; i < 2; ++i) {
        begin({{0, 0, -1, {0, -1}, 1}});
        world.frames(2);
        ASSERT_EQ(manager->EnemySpawn().EnemyCount(), 1);
        if (i == 0) first = place(0).x;
    }
    // Looks at the enemy of the second game. The places must be exactly equal, so nothing random
    // may carry over from one begin() to the next.
    EXPECT_EQ(place(0).x, first);
}
