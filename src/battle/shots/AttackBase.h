#pragma once
#include "battle/shots/AttackDefine.h"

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
    const ComboPattern* getCurrentComboPattern() const { return nullptr; }
    const ComboPattern* getFirstComboPattern() const { return nullptr; }
    const ComboPattern* getNextComboPattern(AttackInputDir) const { return nullptr; }
    void reset(bool /*all*/) {}
    void receiveRequest(int, int) {}
    void onDamageRequest(BulletBase*) {}
};
