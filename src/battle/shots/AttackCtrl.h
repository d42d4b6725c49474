#pragma once
#include "battle/shots/AttackBase.h"
#include "math/Xorshift.h"
#include <memory>
#include <string>

class UnitBase;

// Melee attacks.
class AttackCtrl {
public:
    void setup(UnitBase*) {}
    void setupNormal(const std::string& /*attackId*/, const std::string& comboId, int /*weaponType*/) {
        normal_->setupCombo(comboId);
    }
    void setupEx(const std::string& /*attackId*/, const std::string& /*comboId*/) {}
    void setupSp(const std::string& /*skillId*/, const std::string& /*attackId*/, const std::string& /*comboId*/) {}
    void setupSpCombo(const std::string& /*attackId*/, const std::string& /*comboId*/) {}
    bool request(engine::Vector3, bool /*isCancelAttack*/) { return false; }
    void requestSp(engine::Vector3) {}
    void requestSp(const std::string& /*skillId*/) {}
    void attackCancel(bool /*isStepCancel*/) {}
    void reset() {}
    void update() {}
    bool isExecute() const { return false; }
    bool isExecSpCombo() const { return false; }
    bool checkJustStep() const { return false; }
    float chaseDist(int) const { return 0; }
    AttackType getAttackType() const { return AttackType::Normal; }
    AttackBase* getAttackBase(AttackType type) const { return type == AttackType::Normal ? normal_.get() : nullptr; }
    AttackBase* getCurrentAttackBase() const { return normal_.get(); }
    PMath::Xorshift& Xorshift() { return xorshift_; }

private:
    std::unique_ptr<AttackBase> normal_ = std::make_unique<AttackBase>();
    PMath::Xorshift xorshift_;
};
