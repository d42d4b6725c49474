#pragma once
#include "base/EnumNames.h"

// The words in which actions and decision logics are written.

// What an order does. Numbers and names stand in content.
enum class UnitActionType : int {
#define ORDER(name, ...) name,
#include "battle/enemies/UnitActionOrders.def"
};
inline std::span<const base::EnumName> enumNamesOf(UnitActionType*) {
    static constexpr base::EnumName names[] = {
#define ORDER(name, ...) {#name, int64_t(UnitActionType::name)},
#include "battle/enemies/UnitActionOrders.def"
    };
    return names;
}

// When an order starts. Max: never.
enum class UnitActionInvokeType : int {
    Time,
    Close,
    Leave,
    DefenceDist,
    AnybodyDist,
    Defend,
    Damage,
    Defeat,
    InSight,
    InRootSight,
    LockAngle,
    LockRootAngle,
    InAngle,
    OutAngle,
    InRootAngle,
    OutRootAngle,
    LifeAbove,
    LifeUnder,
    DeadParent,
    DeadChild,
    LiveChildUnder,
    LiveCruesUnder,
    InnerCamera,
    LockedOn,
    SkillEnd,
    ChildLifeUnder,
    ChildLifeAbove,
    RingOut,
    Max
};
ENUM_NAMES(UnitActionInvokeType, {"Time", 0}, {"Close", 1}, {"Leave", 2}, {"DefenceDist", 3}, {"AnybodyDist", 4},
           {"Defend", 5}, {"Damage", 6}, {"Defeat", 7}, {"InSight", 8}, {"InRootSight", 9}, {"LockAngle", 10},
           {"LockRootAngle", 11}, {"InAngle", 12}, {"OutAngle", 13}, {"InRootAngle", 14}, {"OutRootAngle", 15},
           {"LifeAbove", 16}, {"LifeUnder", 17}, {"DeadParent", 18}, {"DeadChild", 19}, {"LiveChildUnder", 20},
           {"LiveCruesUnder", 21}, {"InnerCamera", 22}, {"LockedOn", 23}, {"SkillEnd", 24}, {"ChildLifeUnder", 25},
           {"ChildLifeAbove", 26}, {"RingOut", 27}, {"Max", 28})

// How a move or a turn goes over time.
enum class UnitActionInterpolateType : int { Speed, Coeff, Liner, Lerp, Round, Loop, Smooth };
ENUM_NAMES(UnitActionInterpolateType, {"Speed", 0}, {"Coeff", 1}, {"Liner", 2}, {"Lerp", 3}, {"Round", 4}, {"Loop", 5},
           {"Smooth", 6})

// What a target order sets.
enum class UnitActionTargetType : int { Both, Look, Move };
ENUM_NAMES(UnitActionTargetType, {"Both", 0}, {"Look", 1}, {"Move", 2})

// What a direction is measured from.
enum class UnitActionReferType : int { Lock, Self, Diff, Form, Ship, DiffR };
ENUM_NAMES(UnitActionReferType, {"Lock", 0}, {"Self", 1}, {"Diff", 2}, {"Form", 3}, {"Ship", 4}, {"DiffR", 5})

// Whom an enemy destroys.
enum class UnitActionExterminateType : int { Self, Legion, Group, Parts, Crues, All };
ENUM_NAMES(UnitActionExterminateType, {"Self", 0}, {"Legion", 1}, {"Group", 2}, {"Parts", 3}, {"Crues", 4}, {"All", 5})

// On whom an order acts.
enum class UnitActionPartType : int { Part, Crue, Self };
ENUM_NAMES(UnitActionPartType, {"Part", 0}, {"Crue", 1}, {"Self", 2})

enum class UnitActionDemoType : int {
    BossAppearInfoBegin,
    BossDefeatInfoBegin,
    BossEscapeInfoBegin,
    TutorialSuccess,
    SlowMotionStart,
    SlowMotionEnd
};
ENUM_NAMES(UnitActionDemoType, {"BossAppearInfoBegin", 0}, {"BossDefeatInfoBegin", 1}, {"BossEscapeInfoBegin", 2},
           {"TutorialSuccess", 3}, {"SlowMotionStart", 4}, {"SlowMotionEnd", 5})

// Whose target a shot flies to.
enum class UnitActionLockOnOwnerType : int { Sender, Receiver };
ENUM_NAMES(UnitActionLockOnOwnerType, {"Sender", 0}, {"Receiver", 1})

// Undef: bosses alone glow.
enum class UnitActionInvincibleEffectType : int { Undef, Disable, Enable };
ENUM_NAMES(UnitActionInvincibleEffectType, {"Undef", 0}, {"Disable", 1}, {"Enable", 2})

enum class UnitActionAxisType : int { Undef, XYZ, XY, XZ, X, Y, Z };
ENUM_NAMES(UnitActionAxisType, {"Undef", 0}, {"XYZ", 1}, {"XY", 2}, {"XZ", 3}, {"X", 4}, {"Y", 5}, {"Z", 6})

enum class UnitActionAnySignalType : int { Undef, SetVcolonyBossAppear, SkillCtrlExecuteSpAltShotFinish };
ENUM_NAMES(UnitActionAnySignalType, {"Undef", 0}, {"SetVcolonyBossAppear", 1}, {"SkillCtrlExecuteSpAltShotFinish", 2})

// What a decision logic can ask for.
enum class UnitActionAnyFlagType : int {
    Undef,
    VcolonyStage,
    SupporterAppearCountIsFirst,
    SupporterAppearCountIsOddNumber,
    SupporterAppearCountIsEvenNumber
};
ENUM_NAMES(UnitActionAnyFlagType, {"Undef", 0}, {"VcolonyStage", 1}, {"SupporterAppearCountIsFirst", 2},
           {"SupporterAppearCountIsOddNumber", 3}, {"SupporterAppearCountIsEvenNumber", 4})

enum class UnitActionWeaponRangeType : int { Undef, AltSpFinish };
ENUM_NAMES(UnitActionWeaponRangeType, {"Undef", 0}, {"AltSpFinish", 1})
