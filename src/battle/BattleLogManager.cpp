#include "battle/BattleLogManager.h"
#include "battle/BattleScore.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/sync/BattleResultPacketClient.h"
#include "battle/sync/Synchronizer2.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"

void BattleLogManager::syncSelfUnitBattleLog() {
    const UnitBase* player = UnitManager::Instance()->getCurrentPlayer();
    if (!player || !player->MainCtrl()) return;
    const int slot = player->objId.PlayerSlot();
    const bool isSupporter = player->MainCtrl()->Supporter;
    Synchronizer2::Instance()->setMyResult(
        {BattleScore::Instance()->TotalScore(), playerLog_.getAttackCount(slot, isSupporter),
         playerLog_.getAttackHitCount(slot, isSupporter), playerLog_.getDefeatCount(slot, isSupporter)});
}
