// Boxes that turn red where they overlap, and a thousand that fall out of the quadtree and come back, each in the
// colour of its depth. The game's plane is the ground here.
#include "base/Format.h"
#include "base/Log.h"
#include "core/ComponentEx.h"
#include "debug/Thing.h"
#include "debug/sandbox/LeafGizmo.h"
#include "debug/sandbox/LooseQuadTree.h"
#include "engine/Time.h"
#include "engine/Transform.h"
#include "engine/World.h"
#include "engine/drawing/Mesh.h"
#include "engine/drawing/Renderer.h"
#include "engine/widgets/Gui.h"
#include "math/Collider2D.h"
#include "math/Quadtree.h"
#include "math/Xorshift.h"
#include <bit>
#include <memory>

namespace Sandbox {

using engine::Colour, engine::Material, engine::Object, engine::Vector2, engine::Vector3;
using PCollision2D::ColliderDetector, PCollision2D::ColliderOBB;

class Collision2DTest : public ComponentEx {
public:
    void started() override;
    void eachUpdate() override;
    void immediateGui() override;

private:
    struct Box { // one of the thousand
        explicit Box(int id) : leaf(id) {}
        ColliderOBB collider;
        PCollision2D::Quadtree::Leaf<ColliderOBB> leaf;
        LooseQuadTree<ColliderOBB*>::Item item;
        engine::MeshRenderer* shown = nullptr;
        QRect rect() const {
            const Vector2 c = collider.getCenter(), e = collider.getExtents();
            return {c.x - e.x, c.y - e.y, c.x + e.x, c.y + e.y};
        }
    };
    static constexpr float Half = 500;

    void makeBoxes();
    void compareTrees();
    static void check(bool condition, const std::string& message);
    static void testCollisionAABB();
    static void testCollisionOBB();
    void turn();
    void flicker(Box& box);
    void enter(Box& box);
    void visualizeCells();

    std::vector<std::pair<ColliderOBB, Object*>> turning_;
    std::vector<std::unique_ptr<Box>> boxes_;
    PCollision2D::Quadtree::Manager<ColliderOBB> qtManager_;
    PMath::Xorshift random_{12345678};
    Object* qtSpacialRoot_ = nullptr;
    std::vector<engine::Ref<Material>> colours_; // by depth; behind them black
    std::vector<Object*> gizmos_;                // by cell; null where nobody was yet
    size_t objects_ = 0;                         // after the first second
};

// --- at the start

void Collision2DTest::started() {
    qtSpacialRoot_ = Object::create("Spacial", transform());
    for (const Colour colour : {Colour{1, 1, 1, 1}, Colour{1, 1, 0.5f, 1}, Colour{1, 1, 0, 1}, Colour{1, 0.5f, 1, 1},
                                Colour{1, 0, 1, 1}, Colour{0.5f, 1, 1, 1}, Colour{0, 1, 1, 1}, Colour{0, 1, 0.5f, 1},
                                Colour{0, 1, 0, 1}, Colour{0, 0.5f, 0, 1}, Colour{0, 0, 0, 1}}) {
        colours_.push_back(Material::named("Engine/Texture"));
        colours_.back()->setColour(colour);
    }
    const std::pair<Vector3, Vector3> shapes[] = {{{-700, 10, 200}, {10, 1, 400}},
                                                  {{-500, 10, 300}, {100, 1, 100}},
                                                  {{-400, 10, 200}, {300, 1, 100}},
                                                  {{-300, 10, 100}, {100, 1, 100}},
                                                  {{-100, 10, 200}, {10, 1, 400}}};
    for (const auto& [place, size] : shapes)
        turning_.emplace_back(ColliderOBB(), Debug::thing("Turning", engine::Mesh::cube(), qtSpacialRoot_->transform(),
                                                          place, size, {1, 1, 1, 1}));
    qtManager_.setup(1000, 5, -Half, -Half, Half, Half);
    makeBoxes();
    compareTrees();
    testCollisionAABB();
    testCollisionOBB();
}

void Collision2DTest::makeBoxes() {
    const std::pair<Vector2, Vector2> known[] = {
        {{-10, -10}, {1, 1}}, {{5, 5}, {15, 15}}, {{35, 35}, {5, 5}}, {{100, 100}, {5, 5}}};
    for (int i = 0; i < 1000; ++i) {
        Box& box = *boxes_.emplace_back(std::make_unique<Box>(i));
        Vector2 centre, half;
        if (i < int(std::size(known))) {
            std::tie(centre, half) = known[i];
        } else {
            for (float* value : {&centre.x, &centre.y}) *value = float(random_.range(-500, 500));
            for (float* value : {&half.x, &half.y}) *value = float(random_.range(1, 50));
        }
        box.collider.setId(i);
        box.collider.setCenter(centre);
        box.collider.setExtents(half.x, half.y);
        box.leaf.element = &box.collider;
        box.item = {&box.collider, box.rect()};
        box.shown = Debug::thing("Box", engine::Mesh::cube(), qtSpacialRoot_->transform(),
                                 {centre.x + Half, 10, centre.y + Half}, {2 * half.x, 1, 2 * half.y}, {1, 1, 1, 1})
                        ->get<engine::MeshRenderer>();
        enter(box);
    }
}

void Collision2DTest::enter(Box& box) {
    const QRect r = box.rect();
    qtManager_.clipRegister(r.sx, r.sy, r.ex, r.ey, &box.leaf);
}

// Whoever looks at all pairs finds what the trees find.
void Collision2DTest::compareTrees() {
    LooseQuadTree<ColliderOBB*> loose;
    loose.setup(5, {-Half, -Half, Half, Half});
    int inLoose = 0, all = 0, inTree = 0;
    for (const auto& box : boxes_) {
        loose.query(box->rect(),
                    [&](const auto& other) { inLoose += ColliderDetector::collideOBBOBB(box->collider, *other.item); });
        loose.insert(box->item);
    }
    for (size_t i = 0; i < boxes_.size(); ++i)
        for (size_t j = i + 1; j < boxes_.size(); ++j)
            all += ColliderDetector::collideOBBOBB(boxes_[i]->collider, boxes_[j]->collider);
    qtManager_.traverse([&](const ColliderOBB& one, const ColliderOBB& other) {
        inTree += ColliderDetector::collideOBBOBB(one, other);
        return true;
    });
    check(inTree == all, base::format("{0} pairs of {1} in the quadtree", inTree, all));
    check(inLoose > all * 0.98f,
          base::format("{0} pairs of {1} in the loose one", inLoose, all)); // none that only touch
    for (const auto& box : boxes_) loose.remove(box->item);
    check(loose.query({-Half, -Half, Half, Half}, [](const auto&) {}) == 0, "an empty tree");
}

void Collision2DTest::check(bool condition, const std::string& message) {
    if (!condition) base::logError(message + " is False");
}

void Collision2DTest::testCollisionAABB() {
    PCollision2D::ColliderAABB a;
    a.set({-3.2f, -26.1f}, {50.9f, 18.5f});
    const struct {
        Vector2 centre;
        float radius;
        bool isHit;
    } cases[] = {{{0, 0}, 10, true},     {{0, 0}, 0, true},        {{-3.3f, 0}, 0, false},  {{-3.3f, 0}, 0.1f, true},
                 {{51, 0}, 0, false},    {{51, 0}, 0.1f, true},    {{0, -26.2f}, 0, false}, {{0, -26.2f}, 0.11f, true},
                 {{0, 18.6f}, 0, false}, {{0, 18.6f}, 0.11f, true}};
    for (const auto& c : cases)
        check(ColliderDetector::collideAABBCircle(a, c.centre, c.radius) == c.isHit,
              base::format("a, ( {0}, {1} ), {2} ", c.centre.x, c.centre.y, c.radius));
}

void Collision2DTest::testCollisionOBB() {
    ColliderOBB a, b, c, d;
    c.setCenter({10, 10});
    c.setExtents(1, 10);
    d.setCenter({10, 10});
    check(ColliderDetector::collideOBBOBB(a, b), "a, b ");
    check(!ColliderDetector::collideOBBOBB(a, c), "a, c");
    check(ColliderDetector::collideOBBOBB(c, d), "c, d");
    a.setExtents(10, 1);
    check(ColliderDetector::collideOBBOBB(a, c), "wide a, c");
    a.rotateByDegree(90);
    check(!ColliderDetector::collideOBBOBB(a, c), "turned a, c");
}

// --- each frame

void Collision2DTest::eachUpdate() {
    turn();
    for (const auto& box : boxes_) flicker(*box);
    visualizeCells();
    if (!objects_ && engine::Time::sceneTime() > 1) objects_ = engine::World::Instance().counts().objects;
}

void Collision2DTest::turn() {
    for (size_t i = 0; i < turning_.size(); ++i) {
        auto& [collider, object] = turning_[i];
        engine::Transform& t = *object->transform();
        t.setLocalRotation(t.localRotation() * engine::Quaternion::euler({0, 3.14159265f / (6 * float(i) + 10), 0}));
        collider.setCenter({t.position().x, t.position().z});
        collider.setExtents(t.localScale().x / 2, t.localScale().z / 2);
        collider.rotateByDegree(-t.localRotation().euler().y);
    }
    for (auto& [collider, object] : turning_) {
        const bool isHit = std::ranges::any_of(turning_, [&](const auto& other) {
            return other.second != object && ColliderDetector::collideOBBOBB(collider, other.first);
        });
        object->get<engine::MeshRenderer>()->sharedMaterial()->setColour(isHit ? Colour{1, 0, 0, 0.5f}
                                                                               : Colour{1, 1, 1, 1});
    }
}

// Each second about every second one leaves the tree, or comes back.
void Collision2DTest::flicker(Box& box) {
    const bool isIn = box.leaf.cell;
    const size_t depth = isIn ? size_t(std::bit_width(box.leaf.cell->getSpatialIndex()) + 1) / 2 : colours_.size() - 1;
    if (box.shown->sharedMaterial() != colours_[depth]) box.shown->setSharedMaterial(colours_[depth]);
    if (random_.Random() % 1000 > 9) return;
    if (isIn)
        qtManager_.unregister(&box.leaf);
    else
        enter(box);
}

// A frame around each cell that holds something itself.
void Collision2DTest::visualizeCells() {
    gizmos_.resize(qtManager_.getMaxCell());
    const auto visit = [&](const auto& self, uint32_t index, size_t level, Vector2 corner) -> void {
        if (index >= qtManager_.getMaxCell()) return;
        const auto* cell = qtManager_.getActiveCells()[index];
        const float size = 2 * Half / float(1 << level);
        Object*& gizmo = gizmos_[index];
        const bool isShown = cell && cell->getHeadLeaf();
        if (!gizmo) {
            gizmo = Object::create("Cell", qtSpacialRoot_->transform());
            gizmo->transform()->setLocalPosition({corner.x + size / 2, 10.5f, corner.y + size / 2});
            gizmo->transform()->setLocalScale({size, 1, size});
            gizmo->add<LeafGizmo>()->color = colours_[level]->colour();
        }
        gizmo->setActive(isShown);
        for (uint32_t i = 0; i < 4; ++i)
            self(self, qtManager_.getChildSpatialIndex(index) + i, level + 1,
                 corner + Vector2(i & 1 ? size / 2 : 0, i & 2 ? size / 2 : 0));
    };
    visit(visit, 0, 0, {});
}

void Collision2DTest::immediateGui() {
    const size_t now = engine::World::Instance().counts().objects;
    if (objects_)
        engine::Gui::label(engine::Rect{10, 10, 600, 30},
                           base::format("{0} objects more than after a second", int64_t(now) - int64_t(objects_)));
}

}

COMPONENT(Sandbox::Collision2DTest)
