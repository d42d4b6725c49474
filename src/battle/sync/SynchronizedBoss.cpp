/*
 * Reports a boss through Synchronizer2 at each send time in battle or demo. The host sends the
 * boss's hit points, target and action; the other devices send the damage they have accumulated.
 * setup() has to come first, as eachUpdate() does nothing before it.
 */
#include "battle/sync/SynchronizedBoss.h"
#include "battle/Battle.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/sync/EnemyPackets.h"
#include "battle/sync/Synchronizer2.h"
#include "battle/units/UnitBase.h"
#include "core/time/AppTime.h"
#include "engine/Transform.h"
#include <algorithm>

COMPONENT(SynchronizedBoss)

using Common::Network::BossStatusPacket;

void SynchronizedBoss::setup(const ObjId& objId, UnitBase* unitBase) {
    uid = objId;
    unitBase_ = unitBase;
    isSetup_ = true;
}

void SynchronizedBoss::eachUpdate() {
    const Battle* battle = Battle::Instance();
    if (!isSetup_ || !battle || !Common::AppTime::Instance()->IsSendTime()) return;
    if (battle->IsinBattle() || battle->IsDemo()) updateHitpoints();
}

void SynchronizedBoss::updateHitpoints() {
    // Found on this component's own object where setup() was given no unit.
    if (!unitBase_) unitBase_ = get<UnitBase>();
    EnemyBase* enemy = unitBase_ ? unitBase_->EnemyBase() : nullptr;
    auto* others = Synchronizer2::Instance();
    if (!enemy || !others) return;
    BossStatusPacket packet;
    packet.uid = uid;
    if (Battle::Instance()->IsHost()) {
        packet.isHost = true;
        enemy->GetHitPoints(packet.hps, false);
        if (const auto* lock = unitBase_->LockCtrl()) packet.tgt = lock->getLockTargetId();
        packet.act = enemy->playLogicActionIndex();
        packet.inc = enemy->playLogicIncrement();
        if (enemy->isChangeLogicAction()) packet.place = {transform()->position(), transform()->rotation()};
    } else {
        // Here hps carries damage, where the host puts hit points. With no damage above 0, or an
        // empty list, nothing is sent.
        enemy->GetAccumulatedDamages(packet.hps, false);
        if (std::ranges::none_of(packet.hps, [](float damage) { return damage > 0; })) return;
        packet.act = packet.inc = 0;
    }
    others->requestBossStatus(std::move(packet));
}
