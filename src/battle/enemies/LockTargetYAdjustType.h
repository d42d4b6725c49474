#pragma once
#include "base/EnumNames.h"

// How units that lock on to a target adjust their height to it.
enum class LockTargetYAdjustType : int { Undef, Weak, Strong, Ground };
ENUM_NAMES(LockTargetYAdjustType, {"Undef", 0}, {"Weak", 1}, {"Strong", 2}, {"Ground", 3})

enum class LockTargetYAdjustApplyRangeType : int { None, Part, All };

struct LockTargetYAdjustTypeHelper {
    // Actions that say no kind still have the older flag.
    static constexpr LockTargetYAdjustType convert(LockTargetYAdjustType type, bool isEnable) {
        if (type != LockTargetYAdjustType::Undef) return type;
        return isEnable ? LockTargetYAdjustType::Strong : LockTargetYAdjustType::Weak;
    }
};
