/*
 * Carries the pose of a character's bones into the simulation's records and the swung rotations
 * back onto the transforms. Setup gathers the bones, sizes the records, links them by pointer and
 * takes the present pose as the rest. After that each late update reads the animated pose,
 * advances the simulation and writes back the nodes' rotations, in that order. Elements and bone
 * records share their index, and the record lists must not be resized once linked.
 */
#include "gfx/bodies/PhysBone.h"
#include "app/Configs.h"
#include "engine/Transform.h"
#include "gfx/bodies/PhysBoneSimulation.h"
#include <algorithm>
#include <unordered_map>

COMPONENT(PhysBone::Collision)
COMPONENT(PhysBone::Node)
COMPONENT(PhysBone::Body)
COMPONENT(PhysBone::AwakePhysBoneBody)

namespace PhysBone {

using engine::Transform;

// Kept in one block behind a pointer, as the records point at each other and at places in these
// lists.
struct Body::Records {
    RawBody body;
    std::vector<RawBone> bones;
    std::vector<RawColiSphere> colis;
    std::vector<RawNode> nodes;
};

void Collision::fields(engine::Fields& f) { f("r_", r_); }

void Node::fields(engine::Fields& f) {
    f("leftNode_", leftNode_);
    f("physRate", physRate);
    f("vHL", vHL);
    f("gRate", gRate);
}

Body::Body() = default;
// Defined here because the unique pointer can only delete Records where that type is complete.
Body::~Body() = default;

void Body::fields(engine::Fields& f) {
    f("k", k);
    f("g", g);
    f("forceResetLength_", forceResetLength_);
    f("maxDeltaT_", maxDeltaT_);
    f("maxItrNum_", maxItrNum_);
}

// The own bone first, then each bone with a sphere, with all that lies between it and those before.
std::vector<Transform*> Body::gather() const {
    std::vector<Transform*> bones{transform()};
    const auto isKnown = [&](const Transform* bone) { return std::ranges::find(bones, bone) != bones.end(); };
    const auto visit = [&](const auto& self, Transform* above) -> void {
        for (Transform* bone : above->children()) {
            // Climbs to the nearest bone already listed; the body's own bone is, which ends every
            // climb. With A above B above C and a sphere on C alone, C is added and then B. A node
            // with no Collision on it or below it is left out.
            if (bone->object()->get<Collision>())
                for (Transform* up = bone; !isKnown(up); up = up->parent()) bones.push_back(up);
            self(self, bone);
        }
    };
    visit(visit, transform());
    return bones;
}

void Body::setup() {
    if (records_) return;
    const std::vector<Transform*> bones = gather();
    records_ = std::make_unique<Records>();
    // Sized before any address is taken, since growing the list would leave the elements with
    // dangling pointers.
    records_->bones.resize(bones.size());
    for (size_t i = 0; i < bones.size(); i++)
        elems_.push_back({bones[i], bones[i]->object()->get<Node>(), &records_->bones[i]});
    const auto hasNode = [](const Elem& elem) { return elem.node != nullptr; };
    records_->nodes.resize(size_t(std::ranges::count_if(elems_, hasNode)));
    // One place for each bone, so that a sphere can use its bone's index; bones without a
    // Collision leave theirs unused.
    records_->colis.resize(bones.size());
    link(bones);

    RawBody& body = records_->body;
    body.rootBone = elems_[0].rawBone;
    body.nodes = records_->nodes.data();
    body.nodeNum = int(records_->nodes.size());
    body.forceResetLength = forceResetLength_;
    body.maxDeltaT = maxDeltaT_;
    body.maxItrNum = maxItrNum_;
    // Has to follow the linking, which gives the bones their nodes. With true, the nodes'
    // rotations are read from the transforms as well, and the setup call after it stores them as
    // the rest.
    refreshBone(true);
    physBoneBodySetup(body);
}

void Body::link(const std::vector<Transform*>& bones) {
    std::unordered_map<const Transform*, RawBone*> raw;
    size_t nextNode = 0;
    for (size_t i = 0; i < bones.size(); i++) {
        RawBone& bone = *elems_[i].rawBone;
        raw[bones[i]] = &bone;
        if (const auto* sphere = bones[i]->object()->get<Collision>()) {
            bone.coli = &records_->colis[i];
            bone.coli->r = sphere->R();
        }
        if (!elems_[i].node) continue;
        bone.node = &records_->nodes[nextNode++];
        bone.node->bone = &bone;
    }
    const auto find = [&](const Transform* bone) -> RawBone* {
        const auto found = raw.find(bone);
        return found == raw.end() ? nullptr : found->second;
    };

    // The map is complete by now, which matters because a bone can be listed before its parent.
    // The first bone is left out: what lies above it isn't part of the body.
    for (size_t i = 1; i < bones.size(); i++) {
        RawBone& bone = *elems_[i].rawBone;
        const Transform* above = bones[i]->parent();
        bone.parent = find(above);
        // Looks back for the nearest sibling that is in the body. If only places 0 and 2 are, the
        // bone at 2 passes over 1 and links to 0. Without such a sibling the bone becomes its
        // parent's first child.
        for (int place = bones[i]->siblingIndex() - 1; place >= 0 && !bone.prevBro; place--)
            bone.prevBro = find(above->child(place));
        (bone.prevBro ? bone.prevBro->nextBro : bone.parent->child) = &bone;
    }
    for (const Elem& elem : elems_) {
        if (!elem.node) continue;
        RawNode& node = *elem.rawBone->node;
        // Needs the parent links from the loop above. A node whose parent bone has none gets no
        // top and so begins a chain.
        node.top = elem.rawBone->parent ? elem.rawBone->parent->node : nullptr;
        // Where several nodes share a top, the last one linked stays as its btm, and that one
        // alone will turn the bone above.
        if (node.top) node.top->btm = &node;
        const RawBone* left = elem.node->LeftNode() ? find(elem.node->LeftNode()->transform()) : nullptr;
        if (!left || !left->node) continue; // of another body
        node.left = left->node;
        node.left->right = &node;
    }
}

void Body::refreshBone(bool flashNodes) {
    for (const Elem& elem : elems_) {
        RawBone& bone = *elem.rawBone;
        // A bone whose transform is gone keeps its last values.
        if (!elem.trans) continue;
        const bool isAnimated = !bone.node || flashNodes;
        // Bones without a node follow the animation fully. Of the nodes, those that begin a chain
        // take only their position from it; their rotations belong to the simulation unless
        // flashNodes is set.
        if (isAnimated || !bone.node->top) bone.posL = elem.trans->localPosition();
        if (isAnimated) bone.rotL = elem.trans->localRotation();
        if (!bone.node || !elem.node) continue;
        bone.node->physRate = elem.node->physRate;
        bone.node->vHL = elem.node->vHL;
        bone.node->gRate = elem.node->gRate;
    }
}

void Body::fallbackPhys2Bone() {
    // Rotations are enough: the bones keep their local positions, and the children move along with
    // the turned parent.
    for (const Elem& elem : elems_)
        if (elem.rawBone->node && elem.trans) elem.trans->setLocalRotation(elem.rawBone->rotL);
}

void Body::reset() {
    if (!records_) return;
    refreshBone(false);
    physBoneBodyInit(records_->body);
    fallbackPhys2Bone();
}

void Body::eachLateUpdate() {
    if (!records_) return;
    refreshBone(false);
    physBoneBodyUpdate(records_->body, 1 / Configs::TargetFrameRate(), k, g); // the same way at every pace
    fallbackPhys2Bone();
}

void AwakePhysBoneBody::fields(engine::Fields& f) { f("body_", body_); }

void AwakePhysBoneBody::created() {
    // The Body on the same object is used when the fields name none. One that is already set up
    // ignores the call.
    if (!body_) body_ = get<Body>();
    if (body_) body_->setup();
}

}
