/*
 * Checks the battle's helpers one by one: enum names, searches for nodes, layers, angles to a
 * target, the screen's rotation, aiming and the debug counters. Tests that touch objects create an
 * engine::World first and the nodes after it. The expected values pin down edge cases, such as
 * equal enum values, failed lookups and destroyed nodes.
 */
#include "battle/Util.h"
#include "core/EnumHelper.h"
#include "debug/UtilDebugAids.h"
#include "engine/Transform.h"
#include "engine/World.h"
#include "engine/drawing/Camera.h"
#include "engine/machine/Screen.h"
#include <cmath>
#include <gmock/gmock.h>

using engine::Object;

namespace {

// Plum and Prune share the value 3 and Pear is negative, to show how equal and negative values are
// ordered. The names below are listed out of order on purpose of the check: sorting has to come
// from EnumHelper.
enum class Fruit { Pear = -1, Apple = 0, Plum = 3, Prune = 3 };
ENUM_NAMES(Fruit, {"Plum", 3}, {"Pear", -1}, {"Apple", 0}, {"Prune", 3})

// A(C(Target), Target), B
struct Tree {
    // Each member has one declared above it as its parent, so the order must stay. C is created
    // before the shallow Target and is therefore A's first child: going down first meets the deep
    // Target, looking through the children first meets the shallow one.
    Object* root = Object::create("root");
    Object* a = Object::create("A", root->transform());
    Object* b = Object::create("B", root->transform());
    Object* c = Object::create("C", a->transform());
    Object* deep = Object::create("Target", c->transform());
    Object* shallow = Object::create("Target", a->transform());
};

}

TEST(EnumHelper, KnowsMembersByName) {
    using Fruits = EnumHelper<Fruit>;
    // Pear comes last although it is -1: negative values stand behind the others, as if compared
    // unsigned.
    EXPECT_THAT(Fruits::Names(), testing::ElementsAre("Apple", "Plum", "Prune", "Pear"));
    EXPECT_EQ(Fruits::Last(), Fruit::Pear);
    // Equal values can't be told apart, so Prune gets the index of Plum, the first with the value
    // 3.
    EXPECT_EQ(Fruits::indexOf(Fruit::Prune), 1);
    EXPECT_EQ(Fruits::indexOf(Fruit(7)), -1);
    Fruit fruit = Fruit::Pear;
    EXPECT_FALSE(Fruits::tryParse("plum", fruit));
    // A failed tryParse writes too: Pear has been replaced by the member with the value 0.
    EXPECT_EQ(fruit, Fruit::Apple);
    EXPECT_TRUE(Fruits::tryParse("pLUM", true, fruit));
    EXPECT_EQ(fruit, Fruit::Plum);
    EXPECT_EQ(Fruits::parse("3"), Fruit::Plum);
    // Digits are accepted only if a member has that value: "3" is Plum, while "4" falls back.
    EXPECT_EQ(Fruits::parseOrElse("4", Fruit::Pear), Fruit::Pear);
    EXPECT_EQ(Fruits::parseOrElse("", Fruit::Pear), Fruit::Pear);
    EXPECT_THROW(Fruits::parse("Grape"), std::invalid_argument);
}

TEST(Util, FindsNodesInTwoOrders) {
    engine::World world;
    Tree tree;
    EXPECT_EQ(Util::FindChildTrans(tree.root->transform(), "Target"), tree.deep->transform());
    EXPECT_EQ(Util::FindChildObjectRecursive(tree.root->transform(), "Target"), tree.shallow);
    // B has no children, so the node where the search began comes back instead of null.
    EXPECT_EQ(Util::FindChildTransOrParent(tree.b->transform(), "Target"), tree.b->transform());
}

TEST(Util, RemembersNodesThatItHasFound) {
    engine::World world;
    Tree tree;
    auto* parent = tree.root->transform();
    Util::NodeCache cache("self");
    // No node bears this name: the one given to the constructor stands for the parent itself.
    EXPECT_EQ(cache.getNode(nullptr, parent, "self", false), parent);
    EXPECT_EQ(cache.getNode(nullptr, parent, "late", false), nullptr);
    EXPECT_EQ(cache.getNode(nullptr, parent, "late", true), parent);
    Object* late = Object::create("late", parent);
    // The misses above must not have been remembered, or the new node would stay hidden behind the
    // parent.
    EXPECT_EQ(cache.getNode(nullptr, parent, "late", true), late->transform());
    engine::destroyNow(late);
    late = Object::create("late", parent);
    // The remembered node has been destroyed, so the name has to be looked up again.
    EXPECT_EQ(cache.getNode(nullptr, parent, "late", true), late->transform());
    EXPECT_EQ(cache.getNode(nullptr, parent, "root", true), parent);
    Object::create("root", parent);
    // The parent bears this name and counts as found, so a child of the same name made later
    // doesn't take its place.
    EXPECT_EQ(cache.getNode(nullptr, parent, "root", true), parent);
    EXPECT_EQ(cache.getList().size(), 3u);
}

TEST(Util, LeavesIgnoredLayersAlone) {
    engine::World world;
    Tree tree;
    tree.a->setLayer(9);
    // The layer to set is a number, the ignored ones are masks: 1 << 9 is layer 9. An ignored node
    // keeps its layer, but those below it are still changed.
    Util::ChangeLayer(tree.root, 5, {1 << 9});
    EXPECT_EQ(tree.a->layer(), 9);
    EXPECT_EQ(tree.deep->layer(), 5);
}

TEST(Util, TellsOnWhichSideATargetLies) {
    engine::World world;
    auto* camera = Object::create("camera")->add<engine::Camera>();
    // Height doesn't count, and to the left or behind the result is 0 rather than negative. For
    // (5, 0, 5) both are 5 / 7.07 = 0.707.
    const struct {
        engine::Vector3 target;
        float sin, cos;
    } cases[] = {{{0, 9, 5}, 0, 1},
                 {{5, 0, 0}, 1, 0},
                 {{-5, 0, 0}, 0, 0},
                 {{0, 0, -5}, 0, 0},
                 {{5, 0, 5}, M_SQRT1_2, M_SQRT1_2}};
    for (auto& c : cases) {
        float sin, cos;
        Util::getSinCos(*camera, c.target, sin, cos);
        EXPECT_NEAR(sin, c.sin, 1e-6f);
        EXPECT_NEAR(cos, c.cos, 1e-6f);
    }
}

TEST(Util, HoldsTheScreenUpright) {
    engine::World world;
    using engine::Orientation, engine::Screen;
    // The size of the screen is kept here and put back at the end, so that later tests find it
    // unchanged.
    const engine::Vector2 size = Screen::size();
    Util::setScreenRotation(true, Orientation::Portrait);
    EXPECT_EQ(Screen::orientation(), Orientation::Automatic);
    Screen::setResolution(1600, 900);
    // The first call turns 1600 x 900 into 900 x 1600; the second must not swap the sides back.
    for (int i = 0; i < 2; i++) Util::setScreenRotation(false, Orientation::LandscapeLeft);
    EXPECT_EQ(Screen::orientation(), Orientation::Portrait);
    EXPECT_EQ(Screen::size(), engine::Vector2(900, 1600));
    Screen::setResolution(int(size.x), int(size.y));
}

TEST(Util, AimsAheadOfAMovingTarget) {
    const engine::Vector3 at{0, 0, 10}, away{0, 0, -2}; // towards the shot: an angle of 0
    // With an angle of 0 the divisor in the formula below is 9 * 0 + 1 = 1, so the target is led
    // by 10 times its velocity: 10 + 10 * -2 = -10.
    EXPECT_EQ(Util::calcDeviationPosition({}, 3, at, away, 1), engine::Vector3(0, 0, -10));
    const float side = Util::calcDeviationPosition({}, 3, at, {1, 0, 0}, 1).x;
    EXPECT_NEAR(side, 10 / (9 * std::sin(90.0) + std::cos(90.0)), 1e-4);
}

TEST(UtilDebugAids, CountAndDraw) {
    engine::World world;
    Util::CountMonitor shots(3);
    shots.update(2, 3);
    EXPECT_EQ(shots.toString(), "2/3 Peak:2");
    shots.update(1, 2);
    // The peak stays at 2 though the count has gone down to 1.
    EXPECT_EQ(shots.toString(), "1/2 Peak:2 - Warning!!");

    const auto& fps = Util::FPSCounter::Current();
    world.frames(10);
    EXPECT_NEAR(fps, 60, 0.01);

    using Rects = Util::IncRect;
    Rects rects(10, 20, 100, 30, 110, Rects::IncMode::Horizontal);
    EXPECT_EQ(rects.Rect(), engine::Rect(10, 20, 100, 30));
    // Each call of Rect() moves on, here by 110: x goes from 10 to 120. nextLine(40) then returns
    // to x = 10 and lowers y from 20 to 60.
    EXPECT_EQ(rects.Rect(), engine::Rect(120, 20, 100, 30));
    rects.nextLine(40);
    EXPECT_EQ(rects.Rect(), engine::Rect(10, 60, 100, 30));
}

TEST(Util, ListsTheMissionsOfTheRunningBattle) {
    // Both lists start filled, to show that they are emptied even when the answer is false.
    std::vector<std::string> texts{"old"};
    std::vector<bool> clear{true};
    EXPECT_FALSE(Util::Tables::Single::getMissions(texts, clear));
    EXPECT_TRUE(texts.empty() && clear.empty());
}
