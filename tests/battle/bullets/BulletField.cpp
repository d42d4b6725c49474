/*
 * Builds the field on which a test's own bullets fly. The constructor sets up the managers, give()
 * writes the tables, prepares the pools and waits for loading, and fire() then takes bullets from
 * them, so give() has to come before fire(). Dummies add their name to a shared text at each hit,
 * which shows who was hit and in which order.
 */
#include "tests/battle/bullets/BulletField.h"
#include "battle/bullets/CollisionAttribute.h"
#include "battle/bullets/CollisionManager.h"
#include "battle/units/TargetBase.h"
#include "core/time/AppTime.h"
#include "engine/Transform.h"
#include "engine/physics/SphereCollider.h"

using engine::Object;
using engine::Vector3;

namespace {

// What a battle does first in each frame.
class Judge : public engine::Component {
public:
    static constexpr int UpdateOrder = -60;
    void eachUpdate() override { CollisionManager::Instance()->update(); }
};
COMPONENT(Judge)

}

BulletField::BulletField() {
    Object* managers = Object::create("Managers");
    effects = managers->add<EffectManager>();
    bullets = managers->add<BulletManager>();
    managers->add<CollisionManager>();
    managers->add<Judge>();
    // Stands one unit behind the origin, from which fire() shoots forward by default.
    shooter = addPlayer(0, {0, 0, -1});
}

// All the managers sit on this one object, so they go together, before the base class takes down
// its field.
BulletField::~BulletField() { engine::destroyNow(bullets->object()); }

void BulletField::load() {
    for (int i = 0; i < 100 && !(bullets->isLoadRequestComplete() && effects->isLoadRequestComplete()); i++)
        world.frame();
    // ASSERT leaves only this method; the caller runs on after a failure.
    ASSERT_TRUE(bullets->isLoadRequestComplete() && effects->isLoadRequestComplete());
}

void BulletField::give(const std::vector<Kind>& kinds, int poolSize) {
    std::string rows, flights;
    for (const Kind& kind : kinds) {
        // Only the first row opens the brace, so at least one kind is needed for valid JSON. The
        // same beginning serves both tables, which ties a bullet to its flight by id.
        const std::string begin = (rows.empty() ? "{\"" : ", \"") + std::string(kind.id);
        rows += begin + R"(": {"effectId": "eff1_ball_ours", "effectScale": [1.0, 1.0, 1.0], "collisionRadius2": 0.1,
            "damageRatio": 1.0, "attribute1st": 2, "ballisticsId": ")" +
                kind.id + "\"" + (kind.columns.empty() ? "" : ", ") + kind.columns + "}";
        flights += begin + "\": {" + kind.flight + "}";
    }
    setTable("playerBulletParameter", rows + "}");
    setTable("playerBallisticsParameter", flights + "}");
    bullets->setupColliderPool(32).run();
    bullets->setupSetoffColliderPool(8).run();
    if (poolSize > 0)
        for (const Kind& kind : kinds) bullets->requestCreateBulletTemplate(kind.id, poolSize);
    load();
    frames(0.1f);
}

BulletBase* BulletField::fire(const char* id, Vector3 from, Vector3 direction, TargetBase* target) {
    Object* object = bullets->allocBullet(id, 0);
    // Null means that no bullet could be had, which the caller has to check.
    if (!object) return nullptr;
    auto* bullet = object->get<BulletBase>();
    bullet->play(false);
    bullet->setOwnerUnit(shooter);
    bullet->setOwnerLevel(shooter);
    bullet->setPosition(from);
    bullet->setDirection(direction);
    bullet->setTargetBase(target);
    // Comes last, once owner, place, direction and target are known.
    bullet->setupFinish();
    return bullet;
}

UnitBase* BulletField::addDummy(const char* name, Vector3 at, float radius) {
    UnitBase* unit = addEnemy(at, 1000);
    unit->get<CollisionAttribute>()->SetAttribute(CollisionAttributeType::Enemy);
    unit->object()->setLayer(engine::Layers::named("Enemy"));
    unit->object()->add<engine::SphereCollider>()->setRadius(radius);
    // Replaces the damage calculation: the hit is noted and counts as 1. The name is copied, but
    // the field is captured by pointer and must outlive the unit.
    unit->calcDamage = [this, name = std::string(name)](BulletBase*, const AdditionalInfo&) {
        hits += name;
        return 1.f;
    };
    return unit;
}
