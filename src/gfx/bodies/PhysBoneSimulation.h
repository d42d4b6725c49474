#pragma once
#include "engine/Math.h"
#include <cstddef>

// What a body tells the simulation, and the other way round. The records refer to each other and never move. Phones
// have a simulation of their own that takes them as they are: every place in them is fixed.
namespace PhysBone {

struct RawNode;

struct RawColiSphere {
    float r = 0;
};

struct RawBone {
    engine::Vector3 posL; // given by the animation
    float gap = 0;
    engine::Quaternion rotL; // likewise, but of nodes given by the simulation
    engine::Vector3 posW[4]; // from here on down to the links: the simulation's own. The first ones are the present
    engine::Quaternion rotW[4];
    engine::Vector3 prnNmlW[3];
    float prnLen[3] = {};
    RawBone *parent = nullptr, *child = nullptr, *prevBro = nullptr, *nextBro = nullptr;
    RawColiSphere* coli = nullptr;
    RawNode* node = nullptr;
};
static_assert(offsetof(RawBone, rotL) == 16 && offsetof(RawBone, parent) == 192 && offsetof(RawBone, node) == 232);

struct RawNode {
    RawBone* bone = nullptr;
    RawNode *top = nullptr, *btm = nullptr, *left = nullptr, *right = nullptr;
    engine::Vector3 pos, v;
    float defLenT = 0, defLenB = 0, defLenL = 0, defLenR = 0; // to its neighbours, at rest
    engine::Vector3 defPosL;
    float gap = 0;
    engine::Quaternion defRotL;
    engine::Vector3 defPosW[3];
    float gap2[3] = {};
    engine::Quaternion defRotW[3];
    float physRate = 1, vHL = 0.5f, gRate = 1; // told before every step
    float gap3 = 0;
    float rates[2] = {};
    engine::Vector3 work[10];
};
static_assert(offsetof(RawNode, defRotL) == 96 && offsetof(RawNode, physRate) == 208 && sizeof(RawNode) == 352);

struct RawBody {
    static constexpr int MostSpheres = 250;
    RawBone* rootBone = nullptr;
    RawNode* nodes = nullptr;
    int nodeNum = 0;
    float forceResetLength = 10, maxDeltaT = 0.03f;
    int maxItrNum = 7;
    int stWCTOfs = 0, stWCTSign = 0, gap = 0;
    int coliNum = 0;
    const RawBone* coliLst[MostSpheres] = {}; // bones that carry a sphere and don't swing
};
static_assert(offsetof(RawBody, coliLst) == 48 && sizeof(RawBody) == 2048);

void physBoneBodySetup(RawBody& body); // the present pose is the rest
void physBoneBodyInit(RawBody& body);  // all nodes at rest, without speed
void physBoneBodyUpdate(RawBody& body, float dt, float k, engine::Vector3 g);

}
