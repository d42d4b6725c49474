#pragma once
#include "base/OrderedMap.h"
#include "battle/skills/UnitSpDerivedCtrl.h"
#include <memory>

class SpSkillCtrl;
enum class ShotCommandType : int;
enum class SpType : int;

// A unit's special attack in all its forms. The main one has the number 0. On her player's device it is decided which
// form follows; the others hear of it.
class UnitSpSkillCtrl {
public:
    using SpType = ::SpType;
    using SpSkillCtrl = ::SpSkillCtrl;
    using UnitSpDerivedCtrl = ::UnitSpDerivedCtrl;

    UnitSpSkillCtrl();
    ~UnitSpSkillCtrl();

    int setup(UnitBase* parent, const std::string& skillId, SpType spType); // its number; -1: it is there already
    void presetTriggers() { spDerivedCtrl_.presetTriggers(parentUnit_); }
    const std::string& getRegistSkillId(int registId) const; // "": none
    int getRegistId(const std::string& skillId) const;       // -1: none
    const std::string& getCurrentSkillId() const { return currentSkillId_; }
    int getCurrentRegistId() const { return getRegistId(currentSkillId_); }
    int getSpShotCommandId(const std::string& skillId, ShotCommandType commandType) const; // -1: none
    static int exCommandToShotCommand(int id); // back to one of the two of the main form
    UnitSpDerivedCtrl& getSpDerivedCtrl() { return spDerivedCtrl_; }
    int getCollisionHitCount() const { return spDerivedCtrl_.getCollisionHitCount(); }

    bool activate(std::string skillId);
    bool activate(int registId) { return activate(getRegistSkillId(registId)); }
    void abort(bool force);
    bool IsLeadingOn() const { return isLeadingOn_; } // one form is broken off for the next: its music goes on
    void update();
    void requestSpStopMusicForce();

    void activateBranchSp(int index); // at once
    void receiveBranchSpPacket(int index) { activateBranchSp(index); }
    void receiveDerivedPacket(int id) { receiveDerivedSpId_ = id; }
    void fireNiceShotTap() { spDerivedCtrl_.onNiceShotTap(); }
    bool isNiceShotTiming() const { return spDerivedCtrl_.isNiceShotTiming(); }

private:
    void updateDeriveSp();
    void updateFinishSp();
    void request(int type, int value);

    engine::Ref<UnitBase> parentUnit_;
    std::string currentSkillId_;                                             // begun last; "": none runs
    base::OrderedMap<std::string, std::unique_ptr<SpSkillCtrl>> spCtrlList_; // by their numbers
    UnitSpDerivedCtrl spDerivedCtrl_;
    int receiveDerivedSpId_ = -1;
    bool isLeadingOn_ = false;
};
