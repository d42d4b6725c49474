/*
 * Times a battle frame with bullets against Bullet's collision detection on the same capsules.
 * Ours sets up tables, templates, managers and targets, and keeps the bullets coming. Theirs is
 * built from a running Ours: it records 120 frames of capsules, copies the places of the targets
 * and later replays the recording. Ours therefore has to exist first. Its frame also moves bullets
 * and handles hits, while the peer only sets transforms and looks for contacts.
 */
#include "battle/areas/LoadTemplate.h"
#include "battle/bullets/BulletBase.h"
#include "battle/bullets/BulletCollider.h"
#include "battle/bullets/BulletManager.h"
#include "battle/bullets/CollisionAttribute.h"
#include "battle/bullets/CollisionManager.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBase.h"
#include "benches/Bench.h"
#include "core/time/AppTime.h"
#include "engine/Transform.h"
#include "engine/World.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/RigidBody.h"
#include "engine/physics/SphereCollider.h"
#include "gfx/effects/EffectBody.h"
#include "gfx/effects/OneShotEffectPlayer.h"
#include "tables/AllTables.h"
#include "tables/TableContent.h"
#include "tables/TableResources.h"
#include <btBulletCollisionCommon.h>
#include <random>

using namespace engine;

// A frame with 2,000 bullets in flight, half of them homing, among 100 targets: contacts, hits, motion, colliders and
// the lists of live bullets.
static constexpr int flying = 2000, targets = 100;

namespace {

struct Capsule {
    Vector3 at;
    Quaternion rotation;
};

struct Ours {
    World world;
    BulletManager* manager = nullptr;
    CollisionManager* hits = nullptr;
    std::vector<TargetBase*> aims;
    // The fixed seed gives the same places and directions in each run, so that times can be
    // compared from one run to the next.
    std::mt19937 random{1};
    std::uniform_real_distribution<float> place{-50, 50}, way{-1, 1};
    int fired = 0;

    // Packs rows, given as JSON text, into the form in which the game reads a table. The columns
    // come from the entry of that name in allTables(). A name that isn't listed there gives empty
    // bytes.
    static base::Bytes table(const std::string& file, const std::string& rows) {
        for (const TableEntry& entry : allTables())
            if (entry.file == file)
                return TableContent::pack(file, "{\"" + file + "\": " + rows + "}", *entry.columns());
        return {};
    }

    // Sets a reference field by its name, through the type information of the field, in place of
    // what a loaded prefab would bring along.
    static void refer(auto& owner, const char* name, Target* target) {
        const FieldPath field = findField(owner, name);
        field.type->refer(field.value, target);
    }

    // Nothing is seen of them: what counts is what the battle does.
    static Object* ball() {
        Object* ball = Object::create("ball");
        ball->add<Common::EffectBody>();
        auto* player = ball->add<Common::OneShotEffectPlayer>();
        refer(*ball->get<Common::EffectBody>(), "oneShotEffectPlayer_", player);
        return ball;
    }
    static Object* collider() {
        Object* collider = Object::create("collider");
        collider->add<RigidBody>();
        auto* capsule = collider->add<CapsuleCollider>();
        capsule->isTrigger = true;
        // Axis 2 is z, the direction along which the capsule lies. Theirs uses btCapsuleShapeZ and
        // shifts the middle along z to match.
        capsule->setAxis(2);
        refer(*collider->add<BulletCollider>(), "capsule_", capsule);
        return collider;
    }

    Ours() {
        // Stands in for the table files. The name is cut at its first dot to find the table, and a
        // name without a dot is taken whole. Two tables get rows, the others are empty.
        TableResources::setTableAssets([](const std::string& name) -> std::optional<base::Bytes> {
            // Life and range are a million, so that neither ends a bullet during the bench and the
            // number in flight stays steady.
            const std::string flight = R"("speed": 0.5, "speedMax": 0.5, "lifeTime": 1000000.0, "rangeMax": 1000000.0)";
            const std::string look = R"("effectId": "ball", "effectScale": [1.0, 1.0, 1.0], "collisionRadius2": 0.3)";
            const std::string file = name.substr(0, name.find('.'));
            if (file == "playerBulletParameter")
                return table(file, "{\"plain\": {" + look + R"(, "ballisticsId": "plain"}, "phoming": {)" + look +
                                       R"(, "ballisticsId": "phoming"}})");
            if (file == "playerBallisticsParameter")
                return table(file, "{\"plain\": {" + flight + R"(}, "phoming": {"typeId": 1.0, "correctRatio": 0.05,
                    "correctMax": 0.05, "correctAngleMax": 3.0, )" +
                                       flight + "}}");
            return table(file, "{}");
        });
        // Any name but "ball" gives a collider, so the pool of BulletManager needs no particular
        // name here.
        LoadTemplate::setSource(
            [](const std::string& name) -> Ref<Object> { return name == "ball" ? ball() : collider(); });
        Common::AppTime::Instance()->init();
        Object* battle = Object::create("Battle");
        manager = battle->add<BulletManager>();
        hits = battle->add<CollisionManager>();
        manager->setupColliderPool(flying).run();
        manager->requestCreateBulletTemplate("plain", flying);
        // The template was only requested so far. The world gets 200 frames before the first
        // bullet is taken from the manager.
        for (int i = 0; i < 200; i++) world.frame();

        for (int i = 0; i < targets; i++) {
            Object* object = Object::create("enemy");
            // Heights lie between 0 and 2 for targets and bullets alike. As the targets have a
            // radius of 1 and the bullets start out level, the two meet often.
            object->transform()->setPosition({place(random), 1 + way(random), place(random)});
            object->setLayer(Layers::named("Enemy"));
            object->add<RigidBody>();
            object->add<SphereCollider>()->setRadius(1);
            object->add<CollisionAttribute>()->SetAttribute(CollisionAttributeType::Enemy);
            auto* unit = object->add<UnitBase>();
            unit->setEnabled(false); // enemies have a bench of their own
            aims.push_back(object->add<TargetBase>());
            aims.back()->parentUnit = unit;
        }
        for (int i = 0; i < flying; i++) fire();
    }
    ~Ours() {
        // Source and tables are set through static functions and would otherwise outlive this
        // object.
        LoadTemplate::setSource(nullptr);
        TableResources::clear();
    }

    // The oldest one makes room.
    void fire() {
        // Even numbers fly straight and odd ones are homing. Bullets 0 and 1 both get target 0, 2
        // and 3 get target 1, and 200 begins again at target 0, so each target has as many bullets
        // of one kind as of the other.
        const int number = fired++;
        auto* bullet = manager->allocBullet(number % 2 ? "phoming" : "plain", 0)->get<BulletBase>();
        bullet->play(false);
        bullet->setUndeletable(true);
        bullet->setPosition({place(random), 1 + way(random), place(random)});
        const float x = way(random), z = way(random);
        bullet->setDirection({x, 0, z});
        bullet->setTargetBase(aims[size_t(number / 2 % targets)]);
        // Comes last, when place, direction and target are all set.
        bullet->setupFinish();
    }
    void frame() {
        // With 16 new ones a frame it takes 2000 / 16 = 125 frames until all have been replaced.
        constexpr int newOnes = 16; // each flies for two seconds
        for (int i = 0; i < newOnes; i++) fire();
        // Contacts are found first, then the hits are worked off, and the late update of the
        // bullets follows. Another order would let the hits work on contacts of the frame before.
        Contacts::pass();
        hits->update();
        manager->eachLateUpdate();
    }
    std::vector<Capsule> capsules() const {
        std::vector<Capsule> all;
        for (auto* collider : Object::findAll<BulletCollider>())
            all.push_back({collider->transform()->localPosition(), collider->transform()->localRotation()});
        return all;
    }
};

// The same capsules, as they were in ours.
struct Theirs {
    // One list of capsules per recorded frame. The replay needs no bullet logic, so none of it is
    // counted in the peer's time.
    std::vector<std::vector<Capsule>> frames;
    size_t now = 0;
    // Dispatcher and world take pointers to what is declared above them, so these members have to
    // stay in this order.
    btDefaultCollisionConfiguration settings;
    btCollisionDispatcher dispatcher{&settings};
    btDbvtBroadphase broadphase;
    btCollisionWorld world{&dispatcher, &broadphase, &settings};
    // Radius 0.3 as in the bullet table. The 1 is the distance between the centres of the two
    // round ends, without the ends themselves.
    btCapsuleShapeZ bullet{0.3f, 1};
    btSphereShape target{1};
    std::vector<std::unique_ptr<btCollisionObject>> objects;

    explicit Theirs(Ours& ours) {
        for (int i = 0; i < 120; i++) {
            ours.frame();
            frames.push_back(ours.capsules());
        }
        const auto units = Object::findAll<TargetBase>();
        // Bullets come first, then targets. frame() writes capsule i into object i, so a recorded
        // frame may not hold more capsules than the first one did, or it would move targets.
        for (size_t i = 0; i < frames[0].size() + units.size(); i++) {
            auto& object = objects.emplace_back(std::make_unique<btCollisionObject>());
            const bool isBullet = i < frames[0].size();
            object->setCollisionShape(isBullet ? static_cast<btCollisionShape*>(&bullet) : &target);
            object->setCollisionFlags(btCollisionObject::CF_KINEMATIC_OBJECT |
                                      btCollisionObject::CF_NO_CONTACT_RESPONSE);
            // Keeps Bullet from putting them to sleep, as it skips a pair when both are asleep.
            object->setActivationState(DISABLE_DEACTIVATION);
            if (!isBullet) {
                const Vector3 at = units[i - frames[0].size()]->transform()->position();
                object->getWorldTransform().setOrigin({at.x, at.y, at.z});
            }
            // Group and mask: bullets are in group 2 and meet group 1, targets the other way
            // round. Two bullets give 2 & 1 = 0 and are never tested, which spares the peer two
            // million useless pairs.
            world.addCollisionObject(object.get(), isBullet ? 2 : 1, isBullet ? 1 : 2);
        }
    }
    ~Theirs() {
        // The objects are declared last and so destroyed first. The world must let go of them
        // before that, as its own destructor still goes through those it knows.
        for (auto& object : objects) world.removeCollisionObject(object.get());
    }
    void frame() {
        // After the last of the 120 frames the recording starts again from the first.
        const auto& capsules = frames[now++ % frames.size()];
        for (size_t i = 0; i < capsules.size(); i++) {
            const auto& [at, q] = capsules[i];
            // Bullet places a capsule by its middle. Half of the length of 1, turned by the
            // rotation, leads there from the rear end.
            const Vector3 middle = at + q * Vector3(0, 0, 0.5f); // ours begin at the rear end
            objects[i]->setWorldTransform(btTransform({q.x, q.y, q.z, q.w}, {middle.x, middle.y, middle.z}));
        }
        world.performDiscreteCollisionDetection();
        bench::keep(dispatcher.getNumManifolds());
    }
};

}

BENCH(bullets) {
    Ours ours;
    Theirs theirs(ours);
    bench::compare("bullets", [&] { ours.frame(); }, {{"Bullet", [&] { theirs.frame(); }}});
}
