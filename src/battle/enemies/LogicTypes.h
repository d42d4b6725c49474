#pragma once
#include "base/EnumNames.h"

// The words in which decision logics are written.

// What a condition asks.
enum class LogicJudgeType : int {
    Random,
    Repeat,
    RepeatOrUnder,
    RepeatOrOver,
    LifeRate,
    LifePast,
    WaitTime,
    WaitTime2,
    OffenceDist,
    DefenceDist,
    AnybodyDist,
    OffenceAngle,
    DefenceAngle,
    AnybodyAngle,
    WeaponRange,
    WeaponRange2,
    AttackRange,
    PartLifeRate,
    PartLifePast,
    WeaponType,
    BulletType,
    SkillReady,
    SpecialEnd,
    IsLockOn,
    OnShot,
    BulletDistance,
    OnHit,
    BadStatus,
    CrueAliveCount,
    DemoState,
    IsInfighter,
    RingOut,
    Round,
    StopLimit,
    SupportRestTime,
    SpAltShotRestTime,
    AnyFlag
};
ENUM_NAMES(LogicJudgeType, {"Random", 0}, {"Repeat", 1}, {"RepeatOrUnder", 2}, {"RepeatOrOver", 3}, {"LifeRate", 4},
           {"LifePast", 5}, {"WaitTime", 6}, {"WaitTime2", 7}, {"OffenceDist", 8}, {"DefenceDist", 9},
           {"AnybodyDist", 10}, {"OffenceAngle", 11}, {"DefenceAngle", 12}, {"AnybodyAngle", 13}, {"WeaponRange", 14},
           {"WeaponRange2", 15}, {"AttackRange", 16}, {"PartLifeRate", 17}, {"PartLifePast", 18}, {"WeaponType", 19},
           {"BulletType", 20}, {"SkillReady", 21}, {"SpecialEnd", 22}, {"IsLockOn", 23}, {"OnShot", 24},
           {"BulletDistance", 25}, {"OnHit", 26}, {"BadStatus", 27}, {"CrueAliveCount", 28}, {"DemoState", 29},
           {"IsInfighter", 30}, {"RingOut", 31}, {"Round", 32}, {"StopLimit", 33}, {"SupportRestTime", 34},
           {"SpAltShotRestTime", 35}, {"AnyFlag", 36})

// How a condition is joined to those before it. And binds closer.
enum class LogicJudgePriority : int { And, Or };
ENUM_NAMES(LogicJudgePriority, {"And", 0}, {"Or", 1})

// Both take the bound itself for true.
enum class LogicJudgeOperant : int { Above, Under };
ENUM_NAMES(LogicJudgeOperant, {"Above", 0}, {"Under", 1})

struct LogicJudgeOperantHelper {
    static constexpr bool compareByOperant(LogicJudgeOperant operant, float value, float bound) {
        return operant == LogicJudgeOperant::Under   ? value <= bound
               : operant == LogicJudgeOperant::Above ? value >= bound
                                                     : false;
    }
};

// Hit points, or the percentage of all.
enum class LogicJudgeMethod : int { Value, Persent };
ENUM_NAMES(LogicJudgeMethod, {"Value", 0}, {"Persent", 1})

// Whose bullets count.
enum class LogicJudgeConscious : int { Lockon, Anybody };
ENUM_NAMES(LogicJudgeConscious, {"Lockon", 0}, {"Anybody", 1})

enum class LogicJudgeDemo : int {
    EnableBossDemo,
    EnableBossDemoAppear,
    EnableBossDemoDefeat,
    FinishBossDemo,
    Continued,
    Restarted
};
ENUM_NAMES(LogicJudgeDemo, {"EnableBossDemo", 0}, {"EnableBossDemoAppear", 1}, {"EnableBossDemoDefeat", 2},
           {"FinishBossDemo", 3}, {"Continued", 4}, {"Restarted", 5})

// Multi: the next section is drawn by lot.
enum class LogicSectionBranchType : int { Normal, Multi };
ENUM_NAMES(LogicSectionBranchType, {"Normal", 0}, {"Multi", 1})

// How long a section is asked again after it has led on.
enum class LogicSectionJudgeContinueType : int { Undef, Every, OneFrame, FalseSection };
ENUM_NAMES(LogicSectionJudgeContinueType, {"Undef", 0}, {"Every", 1}, {"OneFrame", 2}, {"FalseSection", 3})

enum class LogicPersonType : int { Mirel, Enemy };
ENUM_NAMES(LogicPersonType, {"Mirel", 0}, {"Enemy", 1})
