#pragma once
#include "battle/hud/SkillType.h"
#include "core/ComponentEx.h"

class UnitSpSkillCtrl;
namespace UnitCtrl::Skill {
class ActiveSkill;
class SkillVisualEffector;
}
namespace UserData {
class Chara;
class Equip;
class Wep;
}

// All skills of a unit.
class UnitSkillCtrl : public ComponentEx {
public:
    using SkillType = BattleUI::SkillType;
    using ActiveSkill = UnitCtrl::Skill::ActiveSkill;

    void initialize() {}
    void setup() {}
    void setupSkills(const UserData::Chara&, const std::string& /*specialSkillId*/, const UserData::Equip* /*arm*/,
                     const UserData::Equip* /*leg*/, const UserData::Wep* /*longWep*/,
                     const UserData::Wep* /*shortWep*/) {}

    ActiveSkill* getActiveSkill(SkillType) const { return nullptr; } // null: the button is empty
    const std::vector<std::shared_ptr<ActiveSkill>>& ActiveSkills() const { return activeSkills_; }
    bool isSkillReady(SkillType) const { return false; }
    void executeActiveSkill(SkillType, uint32_t) {}
    void executeUnitMain(int /*slot*/) {}
    void executeSpUnitMain(const std::string&) {}
    void abortSpSkill(bool) {}
    UnitSpSkillCtrl* getSpSkillCtrl() const { return nullptr; }
    void executeSpAltShotFinish() {}
    void activatePassiveSkillDefenseTiming() {}
    void onDamageAddSkillPoint(float /*base*/, float /*bullet*/, float /*enemy*/, float /*other*/, bool) {}

    void applySkillButton() {}
    void onCurrentPlayerExit() {}
    void onReservePlayerEnter() {}
    void onContinueReset() {}
    void onRetryReset() {}
    void onDeadPlayer() {}
    void breakEffect() {}
    UnitCtrl::Skill::SkillVisualEffector* visualEffector() const { return nullptr; }
    void update() {}

    bool IsExecSpSkill() const { return isExecSpSkill_; }
    void IsExecSpSkill(bool isExec) { isExecSpSkill_ = isExec; }
    bool IsExecSpSkillFast() const { return false; }
    bool EnableUpdate = true;
    bool exArmShot = false, exLegShot = false, exArmAttack = false;

private:
    bool isExecSpSkill_ = false;
    std::vector<std::shared_ptr<ActiveSkill>> activeSkills_;
};
