#pragma once
#include "battle/shots/AttackBase.h"

// The attack of a special skill, which plays its motions itself.
class AttackSp : public AttackBase {
public:
    bool request(Vector3 dir, bool isCancelAttack) override;
    bool receiveRequest(int commandId, uint16_t flag) override;
    uint16_t getAttackFlag() const override { return 0; }

private:
    void onChangeState(State next, State prev) override;
    void updateDash() override { dash(false); }
    void updateAttack() override;
    void changeDash();
};
