/*
 * Checks the exact shape tests first, then the quadtree that narrows down which shapes need them.
 * Rectangles are registered through leaves, which point to an element and to the cell holding
 * them. The tree hands out candidate pairs by cell alone, so the caller still has to run the exact
 * test on them. The last test puts both halves together and compares the result with a brute-force
 * search over moving boxes.
 */
#include "math/Quadtree.h"
#include "math/Collider2D.h"
#include <cmath>
#include <gtest/gtest.h>
#include <random>
#include <set>

using namespace PCollision2D;
using engine::Vector2;

TEST(ColliderDetector, TouchingIsAHit) {
    // The box ends at x = 1 and the radius is 2, so the shapes just touch at 1 + 2 = 3, and
    // touching counts.
    for (auto [x, hit] : {std::pair{3.f, true}, {3.001f, false}, {0.f, true}}) {
        EXPECT_EQ(ColliderDetector::collideAABBCircle({-1, -1}, {1, 1}, {x, 0}, 2), hit) << x;
    }
    // Two unturned default boxes touch at distance 2, so each reaches 1 from its centre. Turned by
    // 45 degrees, a corner reaches 1.414, which puts the limit at 2.414, between 2.3 and 2.5.
    struct Case {
        float turn, x;
        bool hit;
    } cases[] = {{0, 2, true}, {0, 2.001f, false}, {45, 2.3f, true}, {45, 2.5f, false}};
    for (auto& c : cases) {
        ColliderOBB a, b;
        // rotateByDegree sets the angle and doesn't add to it: were the 30 degrees kept, the boxes
        // would still meet at 2.001.
        a.rotateByDegree(30);
        a.rotateByDegree(c.turn);
        b.setCenter({c.x, 0});
        EXPECT_EQ(ColliderDetector::collideOBBOBB(a, b), c.hit) << c.turn << " " << c.x;
        EXPECT_EQ(ColliderDetector::collideOBBOBB(b, a), c.hit);
    }
    ColliderOBB box;
    box.setRect(0, 0, 4, 2);
    EXPECT_EQ(box.getCenter(), (Vector2{2, 1}));
    EXPECT_EQ(box.getExtents(), (Vector2{2, 1}));
    EXPECT_THROW(box.getDirection(2), std::out_of_range);
}

namespace {

// Setup with 9 levels is refused, and the same manager must still accept 5 afterwards. Levels 0 to
// 5 make 1 + 4 + 16 + 64 + 256 + 1024 = 1365 cells, the finest being 1000 / 32 = 31.25 wide.
struct Tree : testing::Test {
    void SetUp() override {
        ASSERT_FALSE(tree.setup(1000, 9, -500, -500, 500, 500));
        ASSERT_TRUE(tree.setup(1000, 5, -500, -500, 500, 500));
    }
    Quadtree::Manager<int> tree;
};

}

TEST_F(Tree, PutsRectanglesIntoTheSmallestCell) {
    EXPECT_EQ(tree.getMaxCell(), 1365u);
    // The finest level starts at index 341. The row from 400 to 499 spans columns 28 to 31 there,
    // which share a cell two levels up: column 7 of row 0 is number 21 in that level, plus the 21
    // cells before it, 42. Clipping 450..600 to the border leaves columns 30 and 31, hence the
    // level 4 cell 340.
    struct Case {
        float left, top, right, bottom;
        uint32_t cell, clipped;
    } cases[] = {
        {-490, -490, -480, -480, 341, 341},
        {480, 480, 499, 499, 1364, 1364},
        {-10, -10, 10, 10, 0, 0},
        {400, -500, 499, -480, 42, 42},
        {450, 450, 600, 600, Quadtree::Area::outside, 340},
        {490, 490, 600, 600, Quadtree::Area::outside, 1364},
        {-600, -600, -490, -490, 341, 341},
        {505, -100, 540, -70, Quadtree::Area::outside, Quadtree::Area::outside},
        {0, 1e30f, 1, 1e30f, Quadtree::Area::outside, Quadtree::Area::outside},
    };
    for (auto& c : cases) {
        EXPECT_EQ(tree.getSpatialIndex(c.left, c.top, c.right, c.bottom), c.cell) << c.left << " " << c.top;
        // The leaf lives for one round, so it has to leave the tree before the round ends.
        // Unregistering must also cope with a leaf that was never taken in.
        Quadtree::Leaf<int> leaf(1);
        EXPECT_EQ(tree.clipRegister(c.left, c.top, c.right, c.bottom, &leaf), c.clipped != Quadtree::Area::outside);
        if (leaf.cell) {
            EXPECT_EQ(leaf.cell->getSpatialIndex(), c.clipped) << c.left << " " << c.top;
            EXPECT_FALSE(tree.register_(0, 0, 1, 1, &leaf)) << "twice";
        }
        tree.unregister(&leaf);
    }
    int found = 0;
    for (auto* cell : tree.getActiveCells()) found += cell != nullptr;
    EXPECT_LE(found, 6); // what the refused ones opened
    tree.clear();
}

TEST_F(Tree, ListsPairsInOrder) {
    int r = 0, a = 1, b = 2;
    Quadtree::Leaf<int> leaves[] = {Quadtree::Leaf<int>(0), Quadtree::Leaf<int>(1), Quadtree::Leaf<int>(2)};
    leaves[0].element = &r, leaves[1].element = &a, leaves[2].element = &b;
    std::vector<int*>* list = nullptr;
    EXPECT_EQ(tree.getCollisionList(list), 0);
    EXPECT_EQ(list, nullptr);
    tree.register_(-10, -10, 10, 10, &leaves[0]);
    tree.register_(100, 100, 101, 101, &leaves[1]);
    tree.register_(100, 100, 101, 101, &leaves[2]);
    // The count is of pointers, two per pair, so 6 means three pairs. Within a cell the latest
    // leaf comes first, and the pairs with the root's element follow.
    EXPECT_EQ(tree.getCollisionList(list), 6);
    EXPECT_EQ(*list, (std::vector<int*>{&b, &a, &b, &r, &a, &r}));
    std::string asked;
    // The 7 is passed through to the callback as its first argument. Element 0 is reported
    // although its rectangle ends at 10, because it sits in the root cell, which encloses the area
    // asked for.
    tree.query(90, 90, 110, 110, 7,
               [&](int er, int& element) { return asked += std::to_string(er) + std::to_string(element) + " ", true; });
    EXPECT_EQ(asked, "72 71 70 ");
    for (auto& leaf : leaves) tree.unregister(&leaf);
    for (auto* cell : tree.getActiveCells()) EXPECT_EQ(cell, nullptr);
}

TEST(Quadtree, FindsThePairsThatAllAgainstAllFinds) {
    constexpr int count = 1000;
    std::mt19937 random(1);
    auto draw = [&](float from, float to) { return std::uniform_real_distribution<float>(from, to)(random); };
    struct Box {
        ColliderOBB shape;
        Vector2 speed;
        float angle, turn;
        // The half width of a turned box is the sum of what both axes contribute to x. Extents (4,
        // 2) turned by 90 degrees give 0 + 2 = 2 wide and 4 + 0 = 4 high.
        std::array<float, 4> bounds() const { // left, top, right, bottom
            Vector2 e = shape.getExtents(), x = shape.getDirection(0) * e.x, y = shape.getDirection(1) * e.y,
                    c = shape.getCenter();
            float w = std::fabs(x.x) + std::fabs(y.x), h = std::fabs(x.y) + std::fabs(y.y);
            return {c.x - w, c.y - h, c.x + w, c.y + h};
        }
    };
    // Sized once and never grown, since the leaves keep pointers to these boxes.
    std::vector<Box> boxes(count);
    std::vector<std::unique_ptr<Quadtree::Leaf<Box>>> leaves;
    Quadtree::Manager<Box> tree;
    ASSERT_TRUE(tree.setup(count, 5, -500, -500, 500, 500));
    for (int i = 0; i < count; ++i) {
        Box& box = boxes[i];
        box.shape.setId(i);
        box.shape.setExtents(draw(1, 12), draw(1, 12));
        box.shape.setCenter({draw(-470, 470), draw(-470, 470)});
        box.speed = {draw(-3, 3), draw(-3, 3)};
        box.angle = draw(0, 360), box.turn = draw(-5, 5);
        leaves.push_back(std::make_unique<Quadtree::Leaf<Box>>(i));
        leaves.back()->element = &box;
        auto [l, t, r, b] = box.bounds();
        ASSERT_TRUE(tree.register_(l, t, r, b, leaves.back().get()));
    }
    for (int frame = 0; frame < 600; ++frame) {
        for (int i = 0; i < count; ++i) {
            Box& box = boxes[i];
            Vector2 next = box.shape.getCenter() + box.speed;
            // Turns back before the centre passes 480. A box reaches at most 12 * sqrt(2) = 17
            // from its centre, so it stays inside 500 and each move must find a cell.
            for (int k = 0; k < 2; ++k) {
                if (std::fabs(next[k]) > 480) box.speed[k] = -box.speed[k];
            }
            box.shape.setCenter(box.shape.getCenter() + box.speed);
            box.shape.rotateByDegree(box.angle += box.turn);
            auto [l, t, r, b] = box.bounds();
            tree.move(l, t, r, b, leaves[i].get());
            ASSERT_TRUE(leaves[i]->cell);
        }
        if (frame % 60 != 59) continue; // comparing all with all is what takes long
        std::set<std::pair<int, int>> found, expected;
        // The order within a pair is up to the tree, so minmax puts the smaller id first to match
        // the i < k of the search below.
        tree.traverse([&](Box& a, Box& b) {
            if (ColliderDetector::collideOBBOBB(a.shape, b.shape))
                found.insert(std::minmax(a.shape.getId(), b.shape.getId()));
            return true;
        });
        for (int i = 0; i < count; ++i) {
            for (int k = i + 1; k < count; ++k) {
                // Two boxes can't meet beyond 2 * 17 = 34, so this shortcut loses no pair.
                if (distance(boxes[i].shape.getCenter(), boxes[k].shape.getCenter()) > 40) continue;
                if (ColliderDetector::collideOBBOBB(boxes[i].shape, boxes[k].shape)) expected.emplace(i, k);
            }
        }
        // Without enough real hits, two nearly empty sets would agree and prove little.
        ASSERT_GT(expected.size(), 50u);
        ASSERT_EQ(found, expected) << "frame " << frame;
    }
    // The right edge passes 500, so the move takes the leaf out of the tree and leaves its cell
    // null.
    tree.move(495, 0, 505, 10, leaves[0].get());
    EXPECT_FALSE(leaves[0]->cell);
}
