#pragma once
#include "battle/shots/AttackBase.h"
#include "math/Xorshift.h"
#include <memory>

class UnitSkillCtrl;
class UnitSpSkillCtrl;

// A character's melee attacks: with her weapon, with her arms, and those of her special skills. One at a time takes
// what is asked for; while it is idle, her skills may put another in its place.
class AttackCtrl {
public:
    void setup(UnitBase* parentUnit);
    void setupNormal(const std::string& attackId, const std::string& comboId, int categoryId);
    void setupEx(const std::string& attackId, const std::string& comboId);
    void setupSpCombo(const std::string& attackId, const std::string& comboId);
    int setupSp(const std::string& skillId, const std::string& attackId,
                const std::string& comboId); // -1: no such skill

    bool request(engine::Vector3 dir, bool isCancelAttack); // x to the right, y up
    bool requestSp(engine::Vector3 dir);
    bool requestSp(const std::string& skillId);
    void attackCancel(bool isStepCancel);
    void reset();
    void update();

    AttackBase* getAttackBase(AttackType type) const; // null: she has none
    AttackBase* getCurrentAttackBase() const { return getAttackBase(currentAttackType_); }
    AttackType getCurrentAttackType() const { return currentAttackType_; }
    bool isExecSp() const;
    bool isExecSpCombo() const;
    bool isExecEx() const;
    bool checkJustStep() const;
    PMath::Xorshift& Xorshift() { return xorshift_; }

private:
    void add(AttackType type, const std::string& attackId, const std::string& comboId);
    AttackType nextType() const;
    UnitSkillCtrl* skills() const;
    UnitSpSkillCtrl* spSkills() const;

    engine::Ref<UnitBase> parentUnit_;
    std::map<AttackType, std::unique_ptr<AttackBase>> attackBaseList_;
    std::map<int, std::unique_ptr<AttackBase>> spAttackBaseList_; // by the number of their skill
    AttackType currentAttackType_ = AttackType::Normal;
    int currentSpAttackId_ = 0;
    PMath::Xorshift xorshift_;
};
