#pragma once

class UnitBase;
enum class LogicJudgeOperant : int;

namespace UnitCtrl::UnitAction {

// How near and in which direction those stand who fight a unit. "Defense": only those that aim at it.
struct ActionCtrlJudgeFuncs {
    static bool isMatchAnybodyDist(UnitBase& unit, float min, float max); // from min on, below max
    static bool isMatchDefenseDist(UnitBase& unit, float min, float max);
    static bool isMatchAnybodyDist(UnitBase& unit, LogicJudgeOperant operant, float range);
    static bool isMatchDefenseDist(UnitBase& unit, LogicJudgeOperant operant, float range);
    static bool isMatchAnybodyAngle(UnitBase& unit, LogicJudgeOperant operant, float angle);
    static bool isMatchDefenseAngle(UnitBase& unit, LogicJudgeOperant operant, float angle);
};

}
