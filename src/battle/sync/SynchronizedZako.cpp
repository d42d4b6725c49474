/*
 * Reports a small enemy at each send time in battle or demo: the host sends its state, the other
 * devices the damage they have accumulated on it. enemyStatus_ is kept between reports, so fields
 * that updateStatus() doesn't rewrite go out with their last values.
 */
#include "battle/sync/SynchronizedZako.h"
#include "battle/Battle.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/sync/Synchronizer2.h"
#include "battle/units/UnitBase.h"
#include "core/time/AppTime.h"
#include "engine/Transform.h"

COMPONENT(SynchronizedZako)

void SynchronizedZako::setup(const ObjId& objId, UnitBase* unitBase) {
    uid = objId;
    unitBase_ = unitBase;
    isSetup_ = true;
}

void SynchronizedZako::eachUpdate() {
    const Battle* battle = Battle::Instance();
    if (!isSetup_ || !battle || !Common::AppTime::Instance()->IsSendTime()) return;
    if (battle->IsinBattle() || battle->IsDemo()) updateStatus();
}

void SynchronizedZako::updateStatus() {
    if (!unitBase_) unitBase_ = get<UnitBase>();
    EnemyBase* enemy = unitBase_ ? unitBase_->EnemyBase() : nullptr;
    auto* others = Synchronizer2::Instance();
    if (!enemy || !others) return;
    if (!Battle::Instance()->IsHost()) {
        std::vector<float> damages;
        enemy->GetAccumulatedDamages(damages, false);
        // Of the accumulated damages just the first is reported, and nothing where it is zero or
        // the list is empty.
        if (!damages.empty() && damages.front() > 0) others->addEnemyDamage({uid, damages.front()});
        return;
    }
    if (!others->isSendEnemyStatus()) return;
    enemyStatus_.uid = uid;
    enemyStatus_.hp = unitBase_->getHitPoint();
    enemyStatus_.isImportant = enemy->isChangeLogicAction();
    if (enemyStatus_.isImportant) { // told with every report from now on, in case this one is lost
        enemyStatus_.pos = transform()->position();
        enemyStatus_.data1 = {enemy->playLogicActionIndex(), enemy->playLogicIncrement()};
    }
    const std::string target = unitBase_->LockCtrl() ? unitBase_->LockCtrl()->getLockTargetId() : "";
    // The id is built anew only when the target has changed. targetId_ starts without a value,
    // which differs from any string, so the first report sets targetUid too.
    if (targetId_ != target) enemyStatus_.targetUid = ObjId(*(targetId_ = target));
    others->requestAddEnemyStatus(enemyStatus_);
}
