/*
 * Collects the touches between bullets and targets and settles them together in update(). A
 * bullet's touches form a chain of indices into one shared list. choose() sorts that chain by
 * distance and drops what the bullet's hit log refuses, then the remaining targets are hit and the
 * bullet is told.
 */
#include "battle/bullets/CollisionManager.h"
#include "battle/bullets/BulletBase.h"
#include "battle/bullets/HitResponseObject.h"
#include "core/time/AppTime.h"
#include "engine/Report.h"

COMPONENT(CollisionManager)

void CollisionManager::created() {
    if (!instance_g) instance_g = this;
}

void CollisionManager::destroyed() {
    if (instance_g == this) instance_g = nullptr;
    touches_ = resolving_ = {};
}

void CollisionManager::addHitCheckTargetIfNeeded(BulletBase* bullet, HitResponseObject* hrObj,
                                                 const AdditionalInfo& touched) {
    if (!bullet) return;
    HitBullet& hit = touches_.bullets[bullet->instanceId()];
    // The flight number is noted at the first touch, so isOver() can later tell a reused bullet
    // from this one.
    if (!hit.bullet) hit = {bullet, bullet->flights()};
    AdditionalInfo info = touched;
    info.sqrDistance = (bullet->getPrevPosition() - info.hitPosition).lengthSquared();

    // Points at the link that ends the chain, so a first entry and a later one are appended alike.
    int* end = &hit.first;
    while (*end >= 0) {
        HitInfo& known = touches_.infos[size_t(*end)];
        if (known.hrObj == hrObj) {
            // A target touched twice keeps the nearer touch, and at equal distance the later one.
            if (!(known.info.sqrDistance < info.sqrDistance)) known.info = info;
            return;
        }
        end = &known.next;
    }
    *end = int(touches_.infos.size());
    // The link has to be written before this push, which may move the entries that `end` points
    // into.
    touches_.infos.push_back({hit.count++, hrObj, info});
}

void CollisionManager::update() {
    if (touches_.bullets.empty()) return;
    resolving_.bullets.clear();
    resolving_.infos.clear();
    // Touches that arise during the hits land in the emptied buffer and wait for the next update.
    std::swap(touches_, resolving_); // a hit can lead to anything
    const float playTime = Common::AppTime::Instance()->PlayTime();
    for (auto& [id, hit] : resolving_.bullets)
        if (!hit.isOver()) choose(resolving_, hit, playTime);

    for (auto& [id, hit] : resolving_.bullets) {
        // Nothing was left to hit, so the bullet isn't told either.
        if (hit.first < 0) continue;
        for (int i = hit.first; i >= 0 && !hit.isOver(); i = resolving_.infos[size_t(i)].next) {
            HitInfo& target = resolving_.infos[size_t(i)];
            if (target.hrObj) engine::guarded("hit", [&] { target.hrObj->hit(hit.bullet, target.info); });
        }
        // Called once for a bullet, after its last target, and not if a hit has ended its flight.
        if (!hit.isOver()) hit.bullet->onHitCallbackFromCollisionManager();
    }
}

// A hit can send bullets back to their pool, and they may fly again at once.
bool CollisionManager::HitBullet::isOver() const { return !bullet || bullet->flights() != flight; }

// Leaves of a bullet's targets those that it hits, the nearest first. Its log is asked for all of them.
void CollisionManager::choose(Touches& touches, HitBullet& hit, float playTime) {
    const auto info = [&](int i) -> HitInfo& { return touches.infos[size_t(i)]; };
    order_.clear();
    for (int i = hit.first; i >= 0; i = info(i).next) order_.push_back(i);
    // At equal distance the earlier touch goes first, which keeps the order stable.
    std::sort(order_.begin(), order_.end(), [&](int a, int b) {
        return std::pair(info(a).info.sqrDistance, info(a).addIndex) <
               std::pair(info(b).info.sqrDistance, info(b).addIndex);
    });
    int* end = &hit.first;
    hit.first = -1;
    for (int i : order_) {
        HitInfo& target = info(i);
        const auto* log = target.hrObj ? hit.bullet->checkHitLog(*target.hrObj, playTime) : nullptr;
        // A bullet that ends with its first hit keeps one target: at distances 1, 4 and 9, with
        // the log refusing the first, it hits the one at 4.
        if (!log || (hit.first >= 0 && hit.bullet->isHitDelete())) continue;
        target.info.linkDamageRatio = log->linkDamageRatio;
        *end = i;
        end = &target.next;
        *end = -1;
    }
}
