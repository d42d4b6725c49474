#pragma once

class UnitBase;

namespace BattleUI {

enum class LockRangeMode : int { Short, Middle, Long, OutOfRange };

// The cursor on the present target.
struct UILock {
    using RangeMode = LockRangeMode;
    static bool isNeedUnlockEffect(const UnitBase* unit);
};

}
