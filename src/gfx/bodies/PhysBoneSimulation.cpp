/*
 * Moves each swinging node like a damped spring towards the place its rest pose would give it,
 * then turns the bone above to point at it. Bones are visited parents first, because each
 * placement reads the parent's world pose. World positions and speeds stay in the records between
 * updates, so setup must have run before the first one. Long time steps are split into several
 * rounds.
 */
#include "gfx/bodies/PhysBoneSimulation.h"
#include <algorithm>
#include <cmath>

namespace PhysBone {

using engine::Quaternion;
using engine::Vector3;

namespace {

struct Step {
    const RawBody& body;
    float h, k;
    Vector3 g;
};

// Every bone after its parent.
template <class Visit>
void eachBone(RawBone* bone, const Visit& visit) {
    for (; bone; bone = bone->nextBro) {
        visit(*bone);
        eachBone(bone->child, visit);
    }
}

Quaternion turnOfParent(const RawBone& bone) { return bone.parent ? bone.parent->rotW[0] : Quaternion(); }

void placeByParent(RawBone& bone) {
    bone.posW[0] = bone.parent ? bone.parent->posW[0] + bone.parent->rotW[0] * bone.posL : bone.posL;
    bone.rotW[0] = turnOfParent(bone) * bone.rotL;
}

Vector3 outOfSpheres(const RawBody& body, Vector3 at, float radius) {
    for (int i = 0; i < body.coliNum; i++) {
        const RawBone& sphere = *body.coliLst[i];
        const Vector3 off = at - sphere.posW[0];
        const float least = sphere.coli->r + radius, far = off.lengthSquared();
        // Pushes the point out to the surface along its offset. With radii 2 and 1 and a distance
        // of 1.5, the offset is doubled to 3. A point exactly at the centre has no direction to go
        // and stays.
        if (far < least * least && far > 0) at = sphere.posW[0] + off * (least / std::sqrt(far));
    }
    return at;
}

// Where the node swings to, seen from the node above, which turns there.
void swing(RawBone& bone, const Step& step) {
    RawNode& node = *bone.node;
    RawBone& above = *bone.parent;
    // The rest follows the swing of the bones further up, but not the turn that the bone above has
    // from its own swing. The caller makes sure that the bone above has a node.
    const Quaternion restTurn = turnOfParent(above) * above.node->defRotL;
    const Vector3 rest = above.posW[0] + restTurn * bone.posL, before = bone.posW[0];

    node.v += ((rest - before) * step.k + step.g * node.gRate) * step.h;
    // The speed halves every vHL seconds: with 0.05, a step of 0.025 leaves about 71 percent. The
    // lower bound avoids a division by zero.
    node.v *= std::exp2(-step.h / std::max(node.vHL, 0.0001f));
    Vector3 at = before + node.v * step.h;
    // Restoring the length can push the point back into a sphere, so both are done twice. The
    // length comes last and is the one that holds exactly.
    for (int round = 0; round < 2; round++) {
        at = outOfSpheres(step.body, at, bone.coli ? bone.coli->r : 0);
        at = above.posW[0] + (at - above.posW[0]).normalized() * node.defLenT;
    }
    at = engine::lerpUnclamped(rest, at, node.physRate);
    // Taken from the way really covered, so speed lost to a sphere or to the fixed length doesn't
    // return in the next step.
    node.v = (at - before) / step.h;
    // The negated test also catches a NaN, for which every comparison is false, and brings the
    // node back to rest.
    if (!(distance(rest, at) <= step.body.forceResetLength)) {
        at = rest;
        node.v = {};
    }

    bone.posW[0] = at;
    if (above.node->btm == &node) {
        above.rotW[0] = Quaternion::fromTo(rest - above.posW[0], at - above.posW[0]) * restTurn;
        above.rotL = (turnOfParent(above).inverse() * above.rotW[0]).normalized();
    }
    // Only the start for this bone: if a node hangs below it, that node's visit comes later and
    // turns it.
    bone.rotL = node.defRotL;
    bone.rotW[0] = above.rotW[0] * bone.rotL;
}

}

void physBoneBodySetup(RawBody& body) {
    eachBone(body.rootBone, [&](RawBone& bone) {
        if (bone.node) {
            bone.node->defRotL = bone.rotL;
            bone.node->defPosL = bone.posL;
            bone.node->defLenT = bone.posL.length();
            return;
        }
        // Spheres on nodes or anywhere below them would move with the swing, so only the others
        // are listed. Those beyond the limit are dropped.
        bool isBelowNode = false;
        for (const RawBone* above = bone.parent; above; above = above->parent) isBelowNode |= above->node != nullptr;
        if (bone.coli && !isBelowNode && body.coliNum < RawBody::MostSpheres) body.coliLst[body.coliNum++] = &bone;
    });
    physBoneBodyInit(body);
}

void physBoneBodyInit(RawBody& body) {
    eachBone(body.rootBone, [](RawBone& bone) {
        if (bone.node) {
            bone.rotL = bone.node->defRotL;
            bone.node->v = {};
        }
        placeByParent(bone);
    });
}

void physBoneBodyUpdate(RawBody& body, float dt, float k, Vector3 g) {
    // With a limit of 0.03, a dt of 0.1 gives 4 rounds of 0.025. At most maxItrNum rounds are
    // made, so with 7 a dt of 0.5 gets steps of about 0.071. The inner max keeps the bounds of the
    // clamp in order.
    const int rounds = std::clamp(int(std::ceil(dt / body.maxDeltaT)), 1, std::max(body.maxItrNum, 1));
    const Step step{body, dt / float(rounds), k, g};
    const auto isSwinging = [](const RawBone& bone) { return bone.node && bone.node->top; };
    eachBone(body.rootBone, [&](RawBone& bone) { // the spheres have to be in their places first
        // Drops the last update's swing from the local rotation. Swinging bones keep their world
        // position, from which the next step starts.
        if (bone.node) bone.rotL = bone.node->defRotL;
        if (!isSwinging(bone)) placeByParent(bone);
    });
    for (int round = 0; round < rounds; round++) {
        eachBone(body.rootBone, [&](RawBone& bone) {
            if (isSwinging(bone))
                swing(bone, step);
            else if (bone.node || bone.parent)
                placeByParent(bone);
        });
    }
}

}
