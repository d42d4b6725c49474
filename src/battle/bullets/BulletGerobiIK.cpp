/*
 * Bends a chain of bones towards a world point, a little more each frame. created() measures the
 * bones once; eachUpdate() then walks from the root outwards in the chain's own frame, easing each
 * bone's direction and moving the target back by the bone just placed. The two bone lists are
 * paired by index, so they must keep the same size and order.
 */
#include "battle/bullets/BulletGerobiIK.h"
#include "core/time/TimerStatics.h"
#include "engine/Transform.h"
#include "math/Statics.h"
#include <cmath>

using engine::Quaternion;
using engine::Vector3;

COMPONENT(BulletGerobiIK)

void BulletGerobiIK::BoneInfo::fields(engine::Fields& f) {
    f("base_", base_);
    f("leaf_", leaf_);
    f("maxAgl_", maxAgl_);
    f("effectRate_", effectRate_);
}

void BulletGerobiIK::fields(engine::Fields& f) {
    f("boneInfos_", boneInfos_);
    f("maxOmg_", maxOmg_);
    f("aglHL_", aglHL_);
    f("effectRate", effectRate);
    f("targetWPos", targetWPos);
}

void BulletGerobiIK::created() {
    boneDatas_.assign(boneInfos_.size(), {});
    // A bone without both nodes keeps length 0, so it doesn't shift the target for those after it.
    for (size_t i = 0; i < boneInfos_.size(); i++)
        if (const auto& [base, leaf, most, rate] = boneInfos_[i]; base && leaf)
            boneDatas_[i].len = distance(base->position(), leaf->position());
}

static Quaternion about(Vector3 axis, float radians) { return Quaternion::about(axis, radians * 57.29578f); }

void BulletGerobiIK::eachUpdate() {
    const float dt = Timer::Statics::fixedDeltaT(2, false);
    const float share = 1 - PMath::Statics::calcRateByHalfLife(aglHL_, dt);
    Vector3 target = transform()->rotation().inverse() * (targetWPos - transform()->position()), axis;
    Quaternion carried; // what the bones before turn too much
    float angle = 0;
    for (size_t i = 0; i < boneDatas_.size(); i++) {
        const BoneInfo& info = boneInfos_[i];
        Vector3& normal = boneDatas_[i].normal;
        const Vector3 way = target.normalized();
        const float off = std::acos(std::clamp(way.z, -1.f, 1.f)); // rounding must not end a beam that points ahead
        if (i == 0) {
            // This is forward × way, the axis that turns forward onto the target; the later bones
            // reuse it, so the chain bends in one plane.
            axis = Vector3(-way.y, way.x, 0).normalized();
            angle = off * info.effectRate_;
        } else {
            // A bone bends at least as far as the one before, up to its own limit. A target behind
            // counts as 90 degrees: at rate 0.1 that is 0.157, which a maxAgl_ of 0.1 then cuts.
            angle = std::max(angle, (way.z < 0 ? float(M_PI / 2) : off) * info.effectRate_);
        }
        angle = std::min(angle, info.maxAgl_);

        const Vector3 desired = about(axis, angle) * Vector3::forward(), turn = cross(normal, desired);
        const float rest = std::atan2(turn.length(), dot(desired, normal));
        // The tiny addend avoids a division by zero once the bone is there. The speed limit wins
        // over the easing for large turns: at 6 radians a second, a 1/60 s step turns by 0.1 at
        // most.
        normal = about(turn / (turn.length() + 0.000001f), std::min(rest * share, dt * maxOmg_)) * normal;
        Quaternion rotation = Quaternion::look(normal);
        // Only the shown rotation is weakened; normal keeps easing towards the full bend.
        if (effectRate < 0.99999f) rotation = engine::lerpUnclamped(Quaternion(), rotation, effectRate);
        // Both rotations are seen from the root, so the previous one is taken out to get a local
        // one.
        if (info.base_) info.base_->setLocalRotation(carried * rotation);
        carried = rotation.inverse();
        target -= rotation * Vector3(0, 0, boneDatas_[i].len);
    }
}
