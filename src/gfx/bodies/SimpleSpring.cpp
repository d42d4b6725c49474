/*
 * Swings bones by moving a tip for each and then turning the bone towards it. A manager gathers
 * bones and balls in setup() and goes over the bones twice a frame: updateSpring0() puts a bone
 * back to its rest and moves its tip, then updateSpring1() corrects the tip for length, neighbours
 * and balls and turns the bone. The motion is held only as the tip's present and previous
 * position. SpringManagerList passes calls on to the managers of a character.
 */
#include "gfx/bodies/SimpleSpring.h"
#include "engine/Transform.h"
#include "gfx/bodies/PhysBone.h"
#include "gfx/bodies/SpringManagerList.h"

COMPONENT(SimpleSpring::Bone)
COMPONENT(SimpleSpring::Collider)
COMPONENT(SimpleSpring::Manager)
COMPONENT(SimpleSpring::SpringManagerList)

namespace SimpleSpring {

using engine::Vector3;

// --- a bone

void Bone::fields(engine::Fields& f) {
    f("child_", child_);
    f("radius_", parameters_.radius);
    f("stiffnessForce_", parameters_.stiffnessForce);
    f("dragForce_", parameters_.dragForce);
    f("springForce_", parameters_.springForce);
    f("manager_", manager_);
    f("leftBone_", leftBone_);
}
void Bone::SetParameter(const Parameters& parameters, Manager* manager, Bone* leftBone) {
    parameters_ = parameters;
    manager_ = manager;
    leftBone_ = leftBone;
}

void Bone::created() {
    localRotation_ = transform()->localRotation();
    for (engine::Transform* at = transform(); at && !manager_; at = at->parent()) manager_ = at->get<Manager>();
    if (!leftBone_ || !leftBone_->child_ || !child_) return;
    // Only one side names its neighbour; the link back is made here, and the distance of the two
    // tips at this moment is the one they are drawn to.
    leftBone_->rightBone_ = this;
    springLeftLen_ = (leftBone_->child_->position() - child_->position()).length();
}
void Bone::started() {
    reset();
    resetPosition();
}

void Bone::resetPosition() {
    const Vector3 at = transform()->position();
    boneAxis_ = (child_ ? child_->localPosition() : transform()->localPosition()).normalized();
    currTipPos_ = prevTipPos_ = child_ ? child_->position() : at;
    springLength_ = (currTipPos_ - at).length();
}

void Bone::updateSpring0(int iteration) {
    if (!manager_) return;
    // Back to the rest first, or the rotation read below would still hold the swing of the last
    // frame.
    transform()->setLocalRotation(localRotation_);
    if (resetPositionCounter_ > 0) {
        --resetPositionCounter_;
        resetPosition();
    }
    // The way since the last step is the tip's speed. With a drag of 0.4, a tip that moved by 0.1
    // goes on by 0.06, plus the pull to its rest and the constant force.
    const Vector3 before = std::exchange(prevTipPos_, currTipPos_), way = currTipPos_ - before;
    const Vector3 force = transform()->rotation() * boneAxis_ * parameters_.stiffnessForce -
                          way * parameters_.dragForce + parameters_.springForce;
    currTipPos_ += (way + force) / float(iteration);
}

void Bone::resizeBone() {
    Vector3 correction;
    const auto keepFrom = [&](const Bone& other, float length) {
        const Vector3 way = currTipPos_ - other.currTipPos_;
        // Takes away a tenth of the error: tips 0.3 apart that belong 0.2 apart are drawn 0.01
        // closer. Tips on one spot give no direction and are left.
        if (const float now = way.length(); now > 1e-5f) correction += way * ((length - now) * 0.1f / now);
    };
    if (leftBone_) keepFrom(*leftBone_, springLeftLen_);
    if (rightBone_) keepFrom(*rightBone_, rightBone_->springLeftLen_);
    const Vector3 at = transform()->position(), way = currTipPos_ + correction - at;
    const float length = way.length();
    currTipPos_ = at + (length > 0 ? way / length : transform()->rotation() * boneAxis_) * springLength_;
}

void Bone::updateSpring1() {
    resizeBone();
    if (manager_)
        for (const auto& collider : manager_->getColliders()) {
            if (!collider) continue;
            const Vector3 centre = collider->Center(), way = currTipPos_ - centre;
            const float distance = way.length(), reach = parameters_.radius + collider->Radius();
            if (distance > reach) continue;
            currTipPos_ += way * (1 - distance / reach);
            // The push changed the bone's length, so that is restored before the next ball is
            // tested.
            resizeBone();
        }
    const Vector3 way = currTipPos_ - transform()->position();
    if (way.lengthSquared() == 0) return; // without a child it isn't turned
    const engine::Quaternion now = transform()->rotation();
    transform()->setRotation(engine::Quaternion::fromTo(now * boneAxis_, way) * now);
}

// --- a ball

void Collider::fields(engine::Fields& f) {
    f("center_", center_);
    f("radius_", radius_);
}
Vector3 Collider::Center() const { return transform()->position() - center_; }

// --- all of them

void Manager::settingSpringSub(engine::Transform* trm) {
    // A node is listed before its children, and updateSpring1() relies on it: a parent must have
    // turned before the position of a bone below it is read.
    for (Bone* bone : trm->object()->getAll<Bone>()) springBones_.emplace_back(bone);
    for (Collider* collider : trm->object()->getAll<Collider>()) colliders_.emplace_back(collider);
    for (engine::Transform* child : trm->children()) settingSpringSub(child);
}
void Manager::reset() {
    for (const auto& bone : springBones_)
        if (bone) bone->reset();
}
void Manager::eachLateUpdate() {
    for (const auto& bone : springBones_)
        if (bone) bone->updateSpring0(1);
    for (const auto& bone : springBones_)
        if (bone) bone->updateSpring1();
}

// --- those of a whole character

void SpringManagerList::fields(engine::Fields& f) {
    f("managers_", managers_);
    f("oldManagers_", oldManagers_);
}

// Hair brings its own along, which the body's template can't name.
template <class Call>
void SpringManagerList::each(const Call& call) {
    const auto eachOf = [&]<class T>(std::vector<engine::Ref<T>>& list) {
        // A list that found something is kept, so springs hung below later are not picked up; one
        // that stayed empty is searched for again at the next call.
        if (list.empty())
            for (T* found : object()->getAllInChildren<T>(true)) list.emplace_back(found);
        for (const auto& spring : list)
            if (spring) call(*spring);
    };
    eachOf(managers_);
    eachOf(oldManagers_);
}

void SpringManagerList::setupManagers() {
    each([](auto& springs) { springs.setup(); });
}

void SpringManagerList::SetEmable(bool active) {
    each([&](auto& springs) { springs.setEnabled(active); });
    enabled_ = active;
}

void SpringManagerList::reset() {
    each([](auto& springs) { springs.reset(); });
}

}
