#pragma once
#include "battle/shots/AttackBase.h"

// Attacks with her weapon, with her arms, and in her special combo.
class AttackStandard : public AttackBase {
public:
    bool request(Vector3 dir, bool isCancelAttack) override;
    bool receiveRequest(int commandId, uint16_t flag) override;
    uint16_t getAttackFlag() const override;

private:
    void onChangeState(State next, State prev) override;
    void updateDash() override { dash(isKnockBackAbortDash()); }
    void updateAttack() override;
    void changeDash();
    bool checkExtendCommandTrigger(const ComboPattern& comboPattern) const;
};
