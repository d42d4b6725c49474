#pragma once

// A unit's special attack.
class UnitSpSkillCtrl {
public:
    bool isNiceShotTiming() const { return false; }
    void fireNiceShotTap() {}
    void receiveDerivedPacket(int) {}
    void receiveBranchSpPacket(int) {}
};
