#pragma once
#include "battle/skills/SkillTrigger.h"
#include "engine/Ref.h"
#include <memory>

class SetoffCollider;
struct SpExtensionParams;

// Decides which form of a special attack follows the running one: by conditions, by a tap at the right moment, or none;
// when its time is over the default form follows.
class UnitSpDerivedCtrl {
public:
    enum class DeriveType : int { None, Condition, Finish, NiceShot };

    void setup(UnitBase* unit, const SpExtensionParams& extension);
    void presetTriggers(UnitBase* unit);

    void checkStart(UnitBase* unit); // the animation has come so far
    void checkFinish();
    int checkActivate(UnitBase* unit); // the form whose conditions hold, or -1
    int checkNiceShot(UnitBase* unit); // that of the tap, or -1
    bool checkTimeOut();
    bool checkFinishSp(float normalizeTime) const; // whether she may end it with a last shot
    void onNiceShotTap() { onNiceShotTap_ = true; }
    bool isNiceShotTiming() const { return IsNiceShotSp() && isCheck_ && isInWindow(); }
    int getCollisionHitCount() const;

    bool IsDerived() const { return deriveType_ == DeriveType::Condition; }
    bool IsFinishSp() const { return deriveType_ == DeriveType::Finish; }
    bool IsNiceShotSp() const { return deriveType_ == DeriveType::NiceShot; }
    int DefaultDeriveId() const { return defaultDeriveId_; }
    bool IsCheck() const { return isCheck_; }

private:
    struct SpDeriveSet {
        std::string triggerSetId;
        UnitCtrl::Skill::SkillTrigger trigger;
        int deriveId;
    };
    bool isInWindow() const { return start_ <= checkElapseTime_ && checkElapseTime_ < end_; }
    void activeNiceShotTriggerEffect(UnitBase* unit) const;

    DeriveType deriveType_ = DeriveType::None;
    bool isCheck_ = false, onNiceShotTap_ = false, niceShotEffectTrigger_ = false;
    float deriveTimeOut_ = 0, checkElapseTime_ = 0;
    int defaultDeriveId_ = 0, succeedDeriveId_ = -1;
    std::vector<SpDeriveSet> deriveSetList_;
    float start_ = 0, end_ = 0; // of the tap in seconds, of the last shot in shares of the effect time
    bool useCollider_ = false;
    std::string hitCheckNode_;
    float hitCheckRadius_ = 0;
    engine::Ref<SetoffCollider> hitCheck_;
    std::vector<std::string> effectIds_, effectNodes_;
};
