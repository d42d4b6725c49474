#pragma once
#include "battle/shots/AttackDefine.h"
#include <string>
#include <vector>

class BulletBase;

// A series of melee commands.
class AttackBase {
public:
    enum AttackFlag : int { CancelAttack = 1, JustAttack = 2, CounterAttack = 4 };

    bool isAttack() const { return false; }
    bool isExecute() const { return false; }
    bool isDash() const { return false; }
    bool isAttackRange() const { return false; }
    bool checkAutoAttackRange() const { return false; }
    float calcTargetDist() const { return 0; }
    float calcTargetDistStartPosition() const { return 0; }
    void setTargetPosition(engine::Vector3) {}
    int getNextCommandId() const { return 0; }
    int getAttackFlag() const { return 0; }
    void setupCombo(const std::string& comboId);
    const ComboPattern* getCurrentComboPattern() const { return getFirstComboPattern(); } // she never strikes yet
    const ComboPattern* getFirstComboPattern() const { return patterns_.empty() ? nullptr : &patterns_.front(); }
    const ComboPattern* getNextComboPattern(AttackInputDir dir) const; // null: the input leads to nothing
    void reset(bool /*all*/) {}
    void receiveRequest(int, int) {}
    void onDamageRequest(BulletBase*) {}

private:
    std::vector<ComboPattern> patterns_;
};
