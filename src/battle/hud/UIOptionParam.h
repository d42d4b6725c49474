#pragma once

namespace BattleUI {

// Which aids the display shows: one bit for each.
class UIOptionParam {
public:
    enum class Flag : int { Assist = 0, OutLockArrow = 1, InLockChange = 2, Manual = 0xFFFF };

    bool IsAssistMode() const { return isCompleteBattleOperationMode_ || flags_ != int(Flag::Manual); }
    bool IsCompleteBattleOperationMode() const { return isCompleteBattleOperationMode_; }
    bool HasFlagOutLock() const { return hasFlag(Flag::OutLockArrow); }
    bool HasFlagInLock() const { return hasFlag(Flag::InLockChange); }
    bool hasFlag(Flag flag) const { return (flags_ & int(flag)) == int(flag); }
    bool hasFlag(int index) const { return flags_ >> (index & 31) & 1; }
    void setFlag(Flag flag, bool isActive) { flags_ = isActive ? flags_ | int(flag) : flags_ & ~int(flag); }
    void updateFromOption();

private:
    int flags_ = int(Flag::Manual);
    bool isCompleteBattleOperationMode_ = false;
};

}
