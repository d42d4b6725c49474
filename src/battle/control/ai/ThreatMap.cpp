/*
 * Finds the nearest bullet that comes at a unit and turns it into a threat value and a way out.
 * Both getters go through calculate(), which does its work once and then waits for update() to
 * clear the flag.
 */
#include "battle/control/ai/ThreatMap.h"
#include "battle/bullets/BulletBase.h"
#include "battle/bullets/BulletManager.h"
#include "battle/bullets/CollisionAttribute.h"
#include "battle/units/UnitBase.h"
#include "engine/Transform.h"

namespace BattleAI {

using engine::Vector3;

void ThreatMap::calculate() {
    if (std::exchange(isCalcurated_, true)) return;
    minPredicateFrame_ = 0;
    BulletManager* bullets = BulletManager::Instance();
    if (!bullets) return;
    const BulletBase* first = nullptr;
    for (const auto& bullet : bullets->getActiveBulletList(self_.MainCtrl() ? CollisionAttributeType::EnemyBullet
                                                                            : CollisionAttributeType::PlayerBullet)) {
        if (!bullet || bullet->isFinish()) continue;
        const Vector3 local = self_.transform()->toLocal().point(bullet->getPosition());
        // Until first is set, nearest_ still holds the bullet of an earlier frame, so it must not
        // be compared before.
        if (local.z < -1 || (first && local.lengthSquared() >= nearest_.lengthSquared())) continue;
        first = bullet;
        nearest_ = local;
    }
    if (first && first->getSpeed() > 0) minPredicateFrame_ = nearest_.length() / first->getSpeed();
}

float ThreatMap::getRoughThreat(float reactionSpd) {
    calculate();
    if (minPredicateFrame_ <= 0) return 0;
    // With reactionSpd 1 the divisor is 15: 15 frames give 1, 90 give 0.5, and more than 165 fall
    // below 0.
    return 1 - (minPredicateFrame_ / engine::lerp(6, 15, reactionSpd) - 1) / 10;
}

Vector3 ThreatMap::getSafeDirection() {
    calculate();
    if (minPredicateFrame_ <= 0) return {};
    // nearest_ is in the unit's own space, and so is the result. A bullet 30 degrees off forward
    // is turned by 110.
    const float turn = engine::angle(nearest_, Vector3::forward()) + 80;
    Vector3 way = engine::Quaternion::euler(0, nearest_.x >= 0 ? -turn : turn, 0) * nearest_;
    way.y = 0;
    return way.normalized();
}

}
