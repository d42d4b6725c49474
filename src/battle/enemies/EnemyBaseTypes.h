#pragma once
#include "base/EnumNames.h"

// Why an enemy ends.
enum class EnemyDestroyMode : int {
    Normal, // defeated
    Exit,   // it left
    Force,  // taken away
    Child,  // with the enemy that it is a part of
};
ENUM_NAMES(EnemyDestroyMode, {"Normal", 0}, {"Exit", 1}, {"Force", 2}, {"Child", 3})

// How an enemy keeps to its reference node.
enum class EnemyNodeType : int {
    None,
    Attach,     // hangs on it
    Trace,      // follows it
    StandAlone, // begins there
    Formation,  // moves onto it
};
ENUM_NAMES(EnemyNodeType, {"None", 0}, {"Attach", 1}, {"Trace", 2}, {"StandAlone", 3}, {"Formation", 4})

enum class EnemyGenerateType : int { Normal, Summon };

// The letter of an animator's state: a, b, c, d. The last two are the second form of bosses that transform.
enum class EnemyMotionCategoryType : int { NormalCommon, NormalUnique, ChangeCommon, ChangeUnique };
ENUM_NAMES(EnemyMotionCategoryType, {"NormalCommon", 0}, {"NormalUnique", 1}, {"ChangeCommon", 2}, {"ChangeUnique", 3})
