/*
 * Numbers the events that area scripts can wait for and ties each number to the name a script
 * compares with. The enum and the ENUM_NAMES table state the same pairs separately, so a change to
 * one needs the same change in the other.
 */
#pragma once
#include "base/EnumNames.h"

// What area scripts hear of, by its name.
enum class BattleScriptActionEventType : int {
    // Negative, apart from the events of units, since the area manager pushes it itself.
    WaveBattleEnd = -1,
    None = 0,
    BulletHit = 1,
    EnemyEvent = 10000,
    // Counts on from 10000, so EnemyChanceTimeStart is 10005. An entry put in between would shift
    // the later ones away from the table.
    EnemyAppearDemoStart,
    EnemyAppearDemoEnd,
    EnemyDefeatDemoStart,
    EnemyDefeatDemoEnd,
    EnemyChanceTimeStart,
    EnemyChargeAttackChargeStart,
    EnemyChargeAttackChargeBreak,
    EnemyChargeAttackAttackStart,
    EnemyChargeAttackAttackEnd,
    EnemyEventCustom0 = 19000,
    EnemyEventCustom1,
    EnemyEventCustom2,
    EnemyEventCustom3,
    EnemyEventCustom4,
    EnemyEventCustom5,
    EnemyEventCustom6,
    EnemyEventCustom7,
    EnemyEventCustom8,
    EnemyEventCustom9,
    EnemyEventCustom10,
};
ENUM_NAMES(BattleScriptActionEventType, {"WaveBattleEnd", -1}, {"None", 0}, {"BulletHit", 1}, {"EnemyEvent", 10000},
           {"EnemyAppearDemoStart", 10001}, {"EnemyAppearDemoEnd", 10002}, {"EnemyDefeatDemoStart", 10003},
           {"EnemyDefeatDemoEnd", 10004}, {"EnemyChanceTimeStart", 10005}, {"EnemyChargeAttackChargeStart", 10006},
           {"EnemyChargeAttackChargeBreak", 10007}, {"EnemyChargeAttackAttackStart", 10008},
           {"EnemyChargeAttackAttackEnd", 10009}, {"EnemyEventCustom0", 19000}, {"EnemyEventCustom1", 19001},
           {"EnemyEventCustom2", 19002}, {"EnemyEventCustom3", 19003}, {"EnemyEventCustom4", 19004},
           {"EnemyEventCustom5", 19005}, {"EnemyEventCustom6", 19006}, {"EnemyEventCustom7", 19007},
           {"EnemyEventCustom8", 19008}, {"EnemyEventCustom9", 19009}, {"EnemyEventCustom10", 19010})
