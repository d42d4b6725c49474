/*
 * Declares the aiming cursor and its distance readout. UILock takes placement, owner, target and
 * the way back to the pool from UILockBase, and adds the parts that it refreshes while it follows.
 * Range mode, distance type and front state are remembered, so that animator triggers and object
 * switches are sent only on a change or by force.
 */
#pragma once
#include "battle/hud/targets/LockRangeMode.h"
#include "battle/hud/targets/UILockBase.h"
#include "battle/hud/targets/UIResistIcon.h"
#include "engine/physics/Contacts.h"
#include <array>

class UnitLockCtrl;
namespace UI {
class UIImageEx;
namespace NumericText {
class Root;
}
}
namespace engine {
class Animator;
}

namespace BattleUI {

class EnemyStatus;

namespace Lock::Main {

// Chosen by the cursor on each refresh: out of range wins over combat mode, and Shot is what
// remains.
enum class DistanceType : int { OutOfRange, Shot, Combat };

// How far the target is, and how many are locked at once.
class Distance : public ComponentEx {
public:
    using Type = DistanceType;
    void setAttackType(Type type, bool isForce);
    void setDistance(float distance);
    void setLockOnMax(int max);
    void setLockOnCount(int count);

    void fields(engine::Fields& f) override;

private:
    static void setLockOnParam(engine::Transform* pip, bool isFilled);

    // Its children are the pips; setLockOnMax decides which of them show.
    engine::Ref<engine::RectTransform> lockCountObj_;
    engine::Ref<UI::NumericText::Root> dist_;
    engine::Colour outOfRangeColor_ = engine::Colour::white(), shotColor_ = engine::Colour::white(),
                   combatColor_ = engine::Colour::white();
    float outLockPosX_ = 132, shotLockPosX_ = 90, outDistPosX_ = 86, shotDistPosX_ = 124;
    Type curType_ = Type::OutOfRange;
    // Only the shown pips, last child first, so index 0 is the first to be filled.
    std::vector<engine::Ref<engine::Transform>> lockCountNodes_;
};

// The cursor on what the current character aims at.
class UILock : public UILockBase {
public:
    using RangeMode = LockRangeMode;

    void play(UnitBase* ownerUnit, TargetBase* targetBase) override;
    void stop() override;
    void setTarget(TargetBase* target) override;
    void setDestructible(bool isDestructible);
    static bool isNeedUnlockEffect(const UnitBase* unit);

    // Forced, because the remembered mode may be unchanged and would then send no trigger.
    void enabled() override { updateAnimator(true); }
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    // Pictures of one range; others where something stands before the target.
    struct LockPair {
        void setFront(bool isFront);
        void fields(engine::Fields& f);
        std::vector<engine::Ref<engine::Object>> front_, back_;
        bool isFront_ = false;
    };
    struct ChargeGauge {
        void reset();
        void update(float ratio);
        void fields(engine::Fields& f);
        engine::Ref<engine::Object> root_, limitRoot_;
        engine::Ref<UI::UIImageEx> front_;
        // Seconds since the charge was last above zero, and seconds at full charge; reset starts
        // time_ at 1.
        float time_ = 0, colorTime_ = 0;
    };
    void showResistances();
    void followOwner();
    void onChangeLock(UnitLockCtrl& ctrl);
    void setRangeMode(RangeMode mode, bool force);
    void updateAnimator(bool isForce);
    void updateHide(bool isForce);
    bool follow();
    void placePlate();

    engine::Ref<engine::Transform> plate_; // who it is and how far
    engine::Ref<engine::Object> stateRoot_, IndestructibleMk_;
    engine::Ref<engine::Animator> rangeModeAnim_;
    engine::Ref<Distance> distance_;
    engine::Ref<EnemyStatus> eneStatus_;
    ChargeGauge chargeGauge_;
    std::vector<LockPair> lockPairs_; // by range
    UIResistIconCtrl resistIconCtrl_; // her long weapon, her short one
    RangeMode curRangeMode_{};
    // Set once begin has accepted a target and cleared first in stop; eachUpdate does nothing
    // without it.
    bool isActive_ = false;
    // Handed to the target's updateHide as its hit buffer, with room for ten.
    std::array<engine::RayHit, 10> hitBuf_;
};

}
}
