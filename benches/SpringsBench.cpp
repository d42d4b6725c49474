/*
 * Compares the spring bones of PhysBone with a Bullet world of rigid bodies on spring constraints,
 * for the same number of characters, chains and spheres. Ours builds a tree of transforms with a
 * body for each character, and Bullet links a body for each bone to the one above it. In both,
 * step() first turns the heads by headAngle and then lets the hair follow, so a step is one frame.
 */
#include "benches/Bench.h"
#include "engine/Transform.h"
#include "engine/World.h"
#include "gfx/bodies/PhysBone.h"
#include "tests/FieldOf.h"
#include <btBulletDynamicsCommon.h>
#include <cmath>

using namespace engine;

// The hair and skirts of a stage: 12 characters with 12 chains of six bones each, who turn their heads, and eight
// spheres that the hair stays out of.
static constexpr int characters = 12, chains = 12, bones = 6, spheres = 8;
static constexpr float boneLength = 0.08f;

// In degrees, swinging between -30 and 30, once in about 63 frames.
static float headAngle(int frame) { return 30 * std::sin(float(frame) * 0.1f); }
// The chains start on a circle of radius 0.12 around the head, 30 degrees apart: chain 3 starts at
// about {0, 0.05, 0.12}.
static Vector3 rootOf(int chain) {
    const float angle = float(chain) * 2 * 3.1416f / float(chains);
    return {0.12f * std::cos(angle), 0.05f, 0.12f * std::sin(angle)};
}

namespace {

// As characters have it, with their transforms.
struct Ours {
    World world;
    std::vector<Transform*> heads;
    std::vector<PhysBone::Body*> bodies;
    int frame = 0;

    Ours() {
        for (int c = 0; c < characters; c++) {
            Object* character = Object::create("character");
            Object* head = Object::create("head", character->transform());
            heads.push_back(head->transform());
            for (int s = 0; s < spheres; s++) {
                Object* sphere = Object::create("sphere" + std::to_string(s), character->transform());
                sphere->transform()->setLocalPosition({0, -0.1f * float(s + 1), 0});
                fieldOf<float>(*sphere->add<PhysBone::Collision>(), "r_") = 0.1f;
            }
            for (int chain = 0; chain < chains; chain++) {
                Object* above = head;
                for (int b = 0; b < bones; b++) {
                    // The numbers run on through all chains, so names are unique within a
                    // character: bone 3 of chain 2 is hair15.
                    Object* bone = Object::create("hair" + std::to_string(chain * bones + b), above->transform());
                    // Each place is relative to the parent: the first bone's to the head, the
                    // others' to the bone above, which lets the chain hang straight down.
                    bone->transform()->setLocalPosition(b ? Vector3{0, -boneLength, 0} : rootOf(chain));
                    bone->add<PhysBone::Node>()->vHL = 0.05f;
                    above = bone;
                }
                // After the loop this is the chain's last bone, so a chain has one collision, at
                // its tip.
                fieldOf<float>(*above->add<PhysBone::Collision>(), "r_") = 0.01f;
            }
            // The body comes last, when the spheres and bones below the character are complete.
            bodies.push_back(character->add<PhysBone::Body>());
            bodies.back()->setup();
        }
    }
    void step() {
        frame++;
        // All heads turn before the first body moves, so the hair follows the angle of this frame.
        for (Transform* head : heads) head->setLocalAngles({0, headAngle(frame), 0});
        for (PhysBone::Body* body : bodies) body->eachLateUpdate();
    }
};

// Each bone a body on a spring, as its manual does it.
struct Bullet {
    // The order of these members matters: the dispatcher takes the address of the configuration,
    // and the world those of all four before it.
    btDefaultCollisionConfiguration configuration;
    btCollisionDispatcher dispatcher{&configuration};
    btDbvtBroadphase broadphase;
    btSequentialImpulseConstraintSolver solver;
    btDiscreteDynamicsWorld world{&dispatcher, &broadphase, &solver, &configuration};
    // Bullet keeps pointers to shapes, so all bodies share these two, and they have to live as
    // long as the bodies do.
    btSphereShape tip{0.01f}, ball{0.1f};
    std::vector<btRigidBody*> heads;
    int frame = 0;

    btRigidBody* add(btVector3 at, float mass, btCollisionShape& shape, int group, int mask) {
        btVector3 inertia(0, 0, 0);
        // For Bullet a mass of 0 means a body that no force moves, and its inertia stays zero.
        if (mass > 0) shape.calculateLocalInertia(mass, inertia);
        btTransform place(btQuaternion::getIdentity(), at);
        auto* body = new btRigidBody(mass, new btDefaultMotionState(place), &shape, inertia);
        body->setDamping(0.6f, 0.6f);
        // Otherwise bodies that come to rest would fall asleep, and later steps would cost less
        // than they should.
        body->setActivationState(DISABLE_DEACTIVATION);
        world.addRigidBody(body, group, mask);
        return body;
    }
    Bullet() {
        world.setGravity({0, -5, 0});
        for (int c = 0; c < characters; c++) {
            const btVector3 at(float(c) * 3, 0, 0);
            // Two bodies touch only if each one's mask has the other's group. Heads (4, mask 0)
            // touch nothing; spheres (1, mask 2) and bones (2, mask 1) touch each other, but bones
            // don't touch bones.
            btRigidBody* head = add(at, 0, tip, 4, 0);
            head->setCollisionFlags(btCollisionObject::CF_KINEMATIC_OBJECT);
            heads.push_back(head);
            for (int s = 0; s < spheres; s++) add(at + btVector3(0, -0.1f * float(s + 1), 0), 0, ball, 1, 2);
            for (int chain = 0; chain < chains; chain++) {
                const Vector3 root = rootOf(chain);
                btRigidBody* above = head;
                btVector3 place = at + btVector3(root.x, root.y, root.z);
                for (int b = 0; b < bones; b++) {
                    btRigidBody* bone = add(place, 0.01f, tip, 2, 1);
                    btTransform from = btTransform::getIdentity(), to = btTransform::getIdentity();
                    // The joint as the body above sees it: on the head it lies at the chain's
                    // root, further down one bone length below. It has to agree with place, or the
                    // springs would start out torn.
                    from.setOrigin(b ? btVector3(0, -boneLength, 0) : btVector3(root.x, root.y, root.z));
                    auto* spring = new btGeneric6DofSpringConstraint(*above, *bone, from, to, true);
                    // Axes 3 to 5 are the rotations, with a spring and up to one radian each way.
                    // Axes 0 to 2 keep their default limits of zero, so the bones can't drift
                    // apart.
                    for (int axis = 3; axis < 6; axis++) {
                        spring->setLimit(axis, -1, 1);
                        spring->enableSpring(axis, true);
                        spring->setStiffness(axis, 3);
                    }
                    // The flag turns off collisions between the two linked bodies.
                    world.addConstraint(spring, true);
                    above = bone;
                    place += btVector3(0, -boneLength, 0);
                }
            }
        }
    }
    void step() {
        frame++;
        // The factor turns degrees into radians: 30 degrees become about 0.52.
        const btQuaternion turn(btVector3(0, 1, 0), headAngle(frame) * 0.01745f);
        // Bullet reads the place of a kinematic body from its motion state when it steps, so the
        // turn goes there. The position stays as it was.
        for (btRigidBody* head : heads)
            head->getMotionState()->setWorldTransform(btTransform(turn, head->getWorldTransform().getOrigin()));
        // The time that passes equals the fixed step, so a call makes one step and no more.
        world.stepSimulation(1 / 60.f, 1, 1 / 60.f);
    }
};

}

BENCH(springs) {
    Ours ours;
    auto* bullet = new Bullet; // it ends with the program
    bench::compare("springs", [&] { ours.step(); }, {{"Bullet", [&] { bullet->step(); }}});
}
