/*
 * Times the search for contacts between moving spheres, in the engine and in Bullet. Both sides
 * own a Battle made from the same seed and move it once per frame, so after equally many frames
 * they hold the same positions. Each frame writes these positions out, runs the detection and
 * counts the touching pairs. The bench compares the two counts once before it takes any time.
 */
#include "benches/Bench.h"
#include "engine/Object.h"
#include "engine/Transform.h"
#include "engine/World.h"
#include "engine/physics/RigidBody.h"
#include "engine/physics/SphereCollider.h"
#include <btBulletCollisionCommon.h>
#include <cstdio>
#include <random>

using namespace engine;

// A battle: 2,000 bullets fly through 100 targets, a frame of it with all positions written anew.
static constexpr int bullets = 2000, bodies = 100;

namespace {

struct Battle {
    std::vector<Vector3> at, speed;

    Battle() {
        std::mt19937 random(1);
        std::uniform_real_distribution<float> place(-50, 50), way(-0.5f, 0.5f);
        for (int i = 0; i < bullets + bodies; ++i) {
            at.emplace_back(place(random), 1 + way(random), place(random));
            speed.emplace_back(way(random), 0.f, way(random));
        }
    }
    // Moves by one step and turns back whatever has left the field of 100 by 100. From 49.9 with a
    // speed of 0.3 a body gets to 50.2, turns, and is back at 49.9 a frame later. Heights never
    // change, as the speed along y is 0.
    void move() {
        for (size_t i = 0; i < at.size(); ++i) {
            at[i] += speed[i];
            for (const int axis : {0, 2})
                if (at[i][axis] < -50 || at[i][axis] > 50) speed[i][axis] = -speed[i][axis];
        }
    }
    // Indices below 2,000 are bullets, the rest are targets. Both sides keep this order in their
    // own lists.
    static float radius(int i) { return i < bullets ? 0.3f : 1; }
};

// As the game has it: objects with colliders, and components that are called.
struct Ours {
    // Sits on the targets alone. A pair is thus counted once, on the target's side, and not a
    // second time by the bullet.
    struct Target : Component, TouchListener {
        static inline size_t calls = 0;
        void triggerBegins(Collider&) override { ++calls; }
        // Contacts that last are counted as well, since Bullet's side counts all pairs that touch
        // now and not only the new ones.
        void triggerStays(Collider&) override { ++calls; }
    };
    Battle battle;
    World world;
    std::vector<Transform*> places;
    size_t pairs = 0;

    Ours() {
        for (int i = 0; i < bullets + bodies; ++i) {
            Object* object = Object::create(i < bullets ? "bullet" : "enemy");
            object->setLayer(Layers::named(i < bullets ? "PlayerBullet" : "Enemy"));
            if (i >= bullets) object->add<Target>();
            object->add<RigidBody>();
            auto* collider = object->add<SphereCollider>();
            collider->setRadius(Battle::radius(i));
            collider->isTrigger = true;
            places.push_back(object->transform());
        }
    }
    void frame() {
        battle.move();
        for (size_t i = 0; i < places.size(); ++i) places[i]->setLocalPosition(battle.at[i]);
        // The counter is static and keeps growing, so a frame's pairs are the difference.
        const size_t before = Target::calls;
        Contacts::pass();
        pairs = Target::calls - before;
    }
};

struct Theirs {
    Battle battle;
    btDefaultCollisionConfiguration settings;
    btCollisionDispatcher dispatcher{&settings};
    btDbvtBroadphase broadphase;
    btCollisionWorld world{&dispatcher, &broadphase, &settings};
    btSphereShape small{Battle::radius(0)}, large{Battle::radius(bullets)};
    std::vector<std::unique_ptr<btCollisionObject>> objects;
    size_t pairs = 0;

    Theirs() {
        for (int i = 0; i < bullets + bodies; ++i) {
            auto& object = objects.emplace_back(std::make_unique<btCollisionObject>());
            object->setCollisionShape(i < bullets ? &small : &large);
            object->setCollisionFlags(btCollisionObject::CF_KINEMATIC_OBJECT |
                                      btCollisionObject::CF_NO_CONTACT_RESPONSE);
            object->setActivationState(DISABLE_DEACTIVATION);
            // Group and mask let bullets meet only targets, and targets only bullets.
            world.addCollisionObject(object.get(), i < bullets ? 2 : 1, i < bullets ? 1 : 2);
        }
    }
    ~Theirs() {
        // The world still refers to the objects, which are destroyed before it because they are
        // declared after it.
        for (auto& object : objects) world.removeCollisionObject(object.get());
    }
    void frame() {
        battle.move();
        for (size_t i = 0; i < objects.size(); ++i)
            objects[i]->getWorldTransform().setOrigin({battle.at[i].x, battle.at[i].y, battle.at[i].z});
        world.performDiscreteCollisionDetection();
        pairs = 0;
        for (int i = 0; i < dispatcher.getNumManifolds(); ++i) {
            const btPersistentManifold* manifold = dispatcher.getManifoldByIndexInternal(i);
            // Bullet also keeps points that are close without touching, with a distance above 0.
            // One point at 0 or below makes the pair count, and the break keeps several points
            // from counting it more than once.
            for (int j = 0; j < manifold->getNumContacts(); ++j)
                if (manifold->getContactPoint(j).getDistance() <= 0) {
                    ++pairs;
                    break;
                }
        }
    }
};

}

BENCH(contacts) {
    Ours ours;
    Theirs theirs;
    // Both run exactly one frame before the check. Later the two may be run a different number of
    // times, and their counts could no longer be compared.
    ours.frame();
    theirs.frame();
    if (ours.pairs != theirs.pairs) std::printf("contacts: %zu pairs, Bullet finds %zu\n", ours.pairs, theirs.pairs);
    bench::compare("contacts", [&] { ours.frame(); }, {{"Bullet", [&] { theirs.frame(); }}});
}
