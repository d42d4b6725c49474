#pragma once
#include "engine/Math.h"
#include "engine/Object.h"
#include "math/Xorshift.h"
#include <functional>
#include <memory>

class AttackBase;
class AttackCtrl;
class BulletBase;
class FunnelCtrl;
class ShotCtrl;
class SynchronizedObject2;
class UnitBase;
class UnitTriggerSet;
struct FunnelBackupParams;
enum class ExShotPart : int;
enum class ShotCommandType : int;
enum class ShotReserveResult : int;
namespace BattleUI {
enum class LockRangeMode : int;
}
namespace Common::Network {
struct ShotCommandPacket;
}

enum class PlayerAttackState : int { None, Shot, Attack };
enum class PlayerShotComboType : int { Normal, Rhythm };
enum class PlayerCombatCtrlType : int { Auto, Semiauto, Manual };

// Starts a character's shots and melee attacks, or refuses, and knows which of the two she is ready for. What she does
// here goes to the other players with its seed, and is done again there.
class PlayerActionCtrl : public engine::Component {
public:
    using AttackState = PlayerAttackState;
    using ShotComboType = PlayerShotComboType;
    using CombatCtrlType = PlayerCombatCtrlType;
    enum class Mode : int { None, Shoot, Attack, ExArm, SpCombo, SpAltShot };

    PlayerActionCtrl();
    ~PlayerActionCtrl() override;
    void setupAttackCtrl(UnitBase* parentUnit);
    void setupShotEvents(const std::string& shotId);
    void setupExShotEvents(ExShotPart part, const std::string& shotId);
    void setupSpShotEvents(const std::string& shotId);
    void setEquipGoodWeaponFlag(bool isGoodLongWeapon, bool isGoodShortWeapon);
    bool isEquipGoodLongWeapon() const { return isEquipGoodLongWeapon_; }
    bool isEquipGoodShortWeapon() const { return isEquipGoodShortWeapon_; }

    // --- what she does

    void shot(ShotCommandType command, bool isSkill, bool isJust);
    void shotComplete(bool abort);
    void attack(bool checkCancel);
    void attack(engine::Vector3 dir, bool isCancelAttack);
    void attackCancel(bool isStepCancel);
    void requestCounterCommand(int commandId);
    using CompleteEventCallback = std::function<void(bool abort)>;
    void spShot(CompleteEventCallback callback); // these are never refused
    void spShot2();
    void spShot(int commandId, CompleteEventCallback callback);
    void spAttack();
    void spAttack(const std::string& skillId);
    void requestSpAltShot();
    void finishSpAltShot();
    void reset(bool all);
    void resetShotCommandReserve();
    bool interruptCheckCommandReserve();
    bool shotTimingCheck(ShotReserveResult& type) const;
    void onDamage(BulletBase* bullet);
    void receiveSkillRequest(int button, uint32_t seed);
    void receiveActionCommand(const Common::Network::ShotCommandPacket& packet);
    uint32_t getRandomSeed(bool dirty) { return dirty ? xorshift_.Random() : xorshift_.Seed(); }
    void setRandomSeed(uint32_t seed);

    // --- how she is

    bool isAttackMode() const { return currentMode_ == Mode::Attack; }
    bool isShootMode() const { return currentMode_ == Mode::Shoot || currentMode_ == Mode::SpAltShot; }
    bool isExArmMode() const { return currentMode_ == Mode::ExArm; }
    bool isCombatMode() const { return isAttackMode() || isExArmMode() || currentMode_ == Mode::SpCombo; }
    AttackState getAttackState() const { return attackState_; }
    bool checkAttackState(AttackState state) const { return attackState_ == state; }
    void changeState(AttackState state) { attackState_ = state; }
    bool isExecuteGatling() const;
    CombatCtrlType getCombatCtrlType() const { return combatCtrlType_; }
    ShotCommandType PrevShotCommand() const { return prevShotCommand_; }
    ShotCtrl* getShotCtrl() const { return shotCtrl_.get(); }
    AttackCtrl* getAttackCtrl() const { return attackCtrl_.get(); }
    UnitTriggerSet* getTriggerSet() const { return triggerSet_.get(); }
    ::SynchronizedObject2* SynchronizedObject();
    bool isOverHeat() const;
    bool isActionSpCombo() const;
    bool isActionSpAltShot() const;
    bool isActiveSpAltShot() const;
    bool isActiveSpCombo() const;
    bool isExecSpEffect() const;
    bool isExecSpComboEffect() const;
    bool isExecSpAltShotEffect() const;
    bool isAttackRangeAssist() const;
    bool isCombatRange() const;
    BattleUI::LockRangeMode getUIRangeMode() const;
    float getTargetDist() const; // to its surface
    const std::vector<float>* getAttackCameraParams() const;

    // --- her funnels

    void addFunnelCtrl(FunnelCtrl* ctrl);
    void removeFunnelCtrl(FunnelCtrl* ctrl);
    const std::vector<int>& getFunnelCtrlHashList() const { return funnelCtrlHashList_; }
    bool hasActiveFunnelCtrl() const { return !funnelCtrlHashList_.empty(); }
    void backupFunnel(std::shared_ptr<FunnelBackupParams> backupParams);
    void reactivateFunnel();
    void clearBackupFunnel() { backupFunnel_.clear(); }

    void update();

    void loaded() override;
    void started() override;
    void eachUpdate() override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

    bool EnableFire = true, EnableShot = true, EnableAttack = true;
    int ShotComboCount = 0;

private:
    void updateActionMode();
    void updateIdleCombat(const AttackBase& attack);
    bool isForcedNone() const;
    void enterMode(Mode mode);
    void changeMode(Mode mode);
    void transitionCombatMode();
    void transitionShootMode();
    void resetActionMode();
    ShotCommandType convertShotCombo() const;
    ShotCommandType resolveStandShot(bool& isJust);
    void execShot(ShotCommandType command, uint16_t flag, uint32_t seed);
    void setSpAltShot(bool active);

    engine::Ref<UnitBase> parentUnit_;
    PMath::Xorshift xorshift_;
    std::shared_ptr<ShotCtrl> shotCtrl_;
    std::shared_ptr<AttackCtrl> attackCtrl_;
    std::shared_ptr<UnitTriggerSet> triggerSet_;
    std::vector<int> funnelCtrlHashList_;
    ShotComboType shotComboType_ = ShotComboType::Normal;
    float shotComboInterval_ = 1, shotTransitTime_ = 0, shotExecTransitTime_ = 0;
    engine::Ref<::SynchronizedObject2> synchronizedObject_;
    ShotCommandType prevShotCommand_{};
    AttackState attackState_ = AttackState::None;
    CombatCtrlType combatCtrlType_ = CombatCtrlType::Auto;
    bool isEquipGoodLongWeapon_ = false, isEquipGoodShortWeapon_ = false;
    Mode currentMode_ = Mode::None;
    float attackModeCancelTime_ = 0, attackModeCancelTimeMax_ = 0.5f;
    std::vector<std::shared_ptr<FunnelBackupParams>> backupFunnel_;
};
