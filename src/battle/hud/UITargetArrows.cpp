#include "battle/hud/UITargetArrows.h"
#include "battle/cameras/BattleCameraCtrl.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "engine/Camera.h"
#include "engine/Transform.h"
#include <limits>

namespace BattleUI {

using engine::Vector3;

void UITargetArrows::updateTarget() {
    left_ = right_ = nullptr;
    const UnitManager* units = UnitManager::Instance();
    const UnitBase* player = units ? units->getCurrentPlayer() : nullptr;
    const auto* ctrl = BattleCameraCtrl::Instance();
    const engine::Camera* camera = ctrl ? ctrl->getCameraComponent() : nullptr;
    if (!player || !player->isAlive || !camera) return;
    const Vector3 from = camera->transform()->position(), ahead = camera->transform()->forward();
    float nearestLeft = std::numeric_limits<float>::infinity(), nearestRight = nearestLeft;
    for (const engine::Ref<UnitBase>& enemy : units->getEnemyList()) {
        if (!enemy || !enemy->isPrimary || !enemy->EnableLock() || enemy->HasInnerCameraTarget()) continue;
        const Vector3 place = enemy->transform()->position(), way = place - from;
        const bool isRight = way.x * ahead.z - way.z * ahead.x > 0;
        const float distance = engine::distance(player->transform()->position(), place);
        float& nearest = isRight ? nearestRight : nearestLeft;
        if (distance >= nearest || !enemy->getTargetBaseFirst()) continue;
        nearest = distance;
        (isRight ? right_ : left_) = enemy->getTargetBaseFirst();
    }
}

bool UITargetArrows::onClick(Zone zone) {
    auto* camera = BattleCameraCtrl::Instance();
    const engine::Transform* owner = camera ? camera->getOwnerTransform() : nullptr;
    UnitLockCtrl* lock = owner ? owner->get<UnitLockCtrl>() : nullptr;
    TargetBase* target = zone == Zone::Left ? left_ : zone == Zone::Right ? right_ : nullptr;
    if (!lock || !target) return false;
    lock->setLockTarget(target, true);
    return true;
}

}
