/*
 * Records which tutorial missions a unit has done, with two times for each, and keeps a separate
 * list of the actions she is barred from. The mission records lie in a map by type and come into
 * being when first written to, so marking a mission done or giving it a complete time works in
 * either order. Clearing the missions leaves the constraints as they are.
 */
#pragma once
#include "engine/Object.h"
#include <map>

class UnitBase;

// What a player has done with a unit in a tutorial, and what she may not do yet.
class UnitTutorialCtrl : public engine::Component {
public:
    enum class MissionType : int {
        None,
        Shot,
        ShotStand1,
        ShotStand2,
        ShotStand3,
        ShotLeft,
        ShotRight,
        ShotForward,
        ShotBackward,
        ShotCharge,
        Attack,
        Skill1,
        Skill2,
        Special,
        Move,
        Dash,
        Step,
    };
    enum class ConstraintType : int { Move, Dash, Shot, Attack, Charge };

    void setParentUnit(UnitBase* unit);

    void activateFlag(MissionType type) { missionList_[type].isComplete = true; }
    void activateShotFlag(int commandId);
    void progressActivateTime(MissionType type, float time);
    void resetActivateTime(MissionType type);
    void setCompleteTime(MissionType type, float time) { missionList_[type].completeTime = time; }
    bool isComplete(MissionType type) const;
    // Throws away the complete times along with the flags, so a mission that needs one must be
    // given it again.
    void resetFlag() { missionList_.clear(); }

    void setConstraintFlag(ConstraintType type, bool isConstraint);
    void updateConstraintList(ConstraintType type, bool isConstraint);
    void resetConstraint();
    void setPermitShotCommand(int commandType);
    void setPermitChargeShot();
    void resetPermitShotCommand();
    void enableDamage(bool enable);
    void enableDead(bool enable);
    void update() {}

    bool EnableDead = true;

private:
    struct MissionFlag {
        bool isComplete = false;
        float activateTime = 0, completeTime = 0;
    };
    engine::Ref<UnitBase> parentUnit_;
    std::map<MissionType, MissionFlag> missionList_;
    std::vector<ConstraintType> constraintList_;
};
