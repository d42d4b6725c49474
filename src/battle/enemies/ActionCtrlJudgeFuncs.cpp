/*
 * Answers whether at least one hostile unit stands at a given distance or angle. The public
 * functions pair a walk over the unit's relation list, anybody() or attacker(), with a small test
 * made by distanceIn(), distance() or angle(). The distances and angles are read from that list,
 * not measured here.
 */
#include "battle/enemies/ActionCtrlJudgeFuncs.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/enemies/LogicTypes.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitJudgeWorkCacheData.h"

namespace UnitCtrl::UnitAction {

namespace {

using Relation = UnitJudgeWorkCacheData::UnitRelation;

// Stops at the first match; an empty list gives false.
bool anybody(UnitBase& unit, auto&& matches) {
    for (const Relation& relation : unit.JudgeWorkData().hostileUnitRelationList())
        if (matches(relation)) return true;
    return false;
}

bool attacker(UnitBase& unit, auto&& matches) {
    return anybody(unit, [&](const Relation& relation) {
        // A relation may have no unit, and a unit no lock; neither counts as an attacker. The
        // lock's target is matched through containsTargetBase().
        const UnitLockCtrl* lock = relation.otherUnitBase ? relation.otherUnitBase->LockCtrl() : nullptr;
        return matches(relation) && lock && unit.containsTargetBase(lock->getLockTarget());
    });
}

auto distanceIn(float min, float max) {
    // With 5 and 10, 5 is in and 10 is out, so ranges that follow each other don't overlap. The
    // bounds are captured by value, as the test is used after this function has returned.
    return [=](const Relation& relation) { return min <= relation.distance && relation.distance < max; };
}
auto distance(LogicJudgeOperant operant, float range) {
    return [=](const Relation& relation) {
        return LogicJudgeOperantHelper::compareByOperant(operant, relation.distance, range);
    };
}
auto angle(LogicJudgeOperant operant, float angle) {
    return [=](const Relation& relation) {
        // The operant decides whether the given angle is an upper or a lower bound.
        return LogicJudgeOperantHelper::compareByOperant(operant, relation.dotAngle, angle);
    };
}

}

using Funcs = ActionCtrlJudgeFuncs;
using Operant = LogicJudgeOperant;

bool Funcs::isMatchAnybodyDist(UnitBase& unit, float min, float max) { return anybody(unit, distanceIn(min, max)); }
bool Funcs::isMatchDefenseDist(UnitBase& unit, float min, float max) { return attacker(unit, distanceIn(min, max)); }
bool Funcs::isMatchAnybodyDist(UnitBase& unit, Operant op, float range) { return anybody(unit, distance(op, range)); }
bool Funcs::isMatchDefenseDist(UnitBase& unit, Operant op, float range) { return attacker(unit, distance(op, range)); }
bool Funcs::isMatchAnybodyAngle(UnitBase& unit, Operant op, float most) { return anybody(unit, angle(op, most)); }
bool Funcs::isMatchDefenseAngle(UnitBase& unit, Operant op, float most) { return attacker(unit, angle(op, most)); }

}
