/*
 * Fires an enemy's volley at the living players in shuffled order, then reports the event as over,
 * even if nobody was left to aim at.
 */
#include "battle/shots/ShotEnemyMulti.h"
#include "battle/shots/ShotEvent.h"
#include "battle/shots/ShotVolley.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"

engine::Routine ShotEnemyMulti::executeTrigger(ShotDefine::Trigger trigger) {
    co_await ShotVolley::fireInTime(trigger, [](const ShotDefine::Trigger& t) {
        UnitManager::Targets players;
        if (UnitManager* units = UnitManager::Instance()) units->findAlivePlayerTargetsWithShuffle(players);
        // No players means no bullets, so the modulo below never divides by zero. With 3 players,
        // index 4 goes to players[1].
        const int count = players.empty() ? 0 : t.evt->count;
        return ShotVolley{.count = count,
                          .target = [players](int i) { return players[size_t(i) % players.size()].get(); },
                          .hasMotion = false,
                          .hasFirstMotion = false};
    });
    trigger.callback(trigger.parent, *trigger.evt, trigger.bullet);
}
