#pragma once
#include "battle/Util.h"
#include "battle/shots/AttackEvents.h"
#include "battle/shots/ComboPatterns.h"
#include <functional>

class AttackCtrl;
class BulletBase;
class UnitAvatarCtrl;

// A series of melee commands: she dashes to her target, plays the motion, whose events strike, and the next input leads
// on to the next command.
class AttackBase {
public:
    enum class State : int { None, Request, Dash, Attack, Finish };
    struct AttackFlag { // of a command, as other players' devices hear of it
        static constexpr uint16_t CancelAttack = 1, JustAttack = 2, CounterAttack = 4;
        static constexpr bool check(uint16_t flagBits, uint16_t attackFlag) { return (flagBits & attackFlag) != 0; }
    };
    using AttackEventCallback = std::function<void(int commandId, float timing, int count)>;
    using InputDir = AttackInputDir;
    using Vector3 = engine::Vector3;

    virtual ~AttackBase();
    void setup(AttackType type, UnitBase* parentUnit, const std::string& attackId, const std::string& comboId);
    void setAttackEventCallback(AttackEventCallback callback) { attackEventCallback_ = std::move(callback); }

    // --- asked for. `dir`: x to the right, y up

    virtual bool request(Vector3 dir, bool isCancelAttack) = 0; // true: a command waits now
    virtual bool receiveRequest(int commandId, uint16_t flag) = 0;
    virtual uint16_t getAttackFlag() const = 0; // of the command that waits
    void onDamageRequest(BulletBase* bullet);   // she may counter it
    void reset(bool isStepCancel);
    void Update();

    // --- how it stands

    bool isAttack() const { return state_ != State::None; }
    bool isDash() const { return state_ == State::Dash; }
    bool isRequest() const { return requestCommandId_ != 0; }
    int getCurrentCommandId() const { return currentCommandId_; }
    int getNextCommandId() const { return requestCommandId_; } // that waits; 0: none
    bool isCancelAttack() const { return isCancelAttack_; }
    int getCancelAttackCount() const { return cancelAttackCount_; }
    bool isJustAttack() const { return justAttack_; }
    bool isCounter() const { return onCounter_; }
    float getCurrentAnimTime() const { return currentCommandAnimTime_; }

    const ComboPatterns& getComboPatterns() const { return comboPatterns_; }
    const ComboPattern* getComboPattern(int commandId) const { return comboPatterns_.getComboPattern(commandId); }
    const ComboPattern* getFirstComboPattern() const { return getComboPattern(0); }
    const ComboPattern* getCurrentComboPattern() const { return getComboPattern(currentCommandId_); }
    const ComboPattern* getNextComboPattern(InputDir dir) const; // null: the input leads to nothing

    void setTargetPosition(Vector3 position) { targetPosition_ = position; }
    float calcTargetDist() const; // to its surface
    float calcTargetDistStartPosition() const;
    bool isAttackRange() const;        // near enough to strike
    bool checkAutoAttackRange() const; // near enough to dash there
    bool checkJustStep() const;

protected:
    virtual void onChangeState(State next, State prev) = 0;
    virtual void updateDash() = 0;
    virtual void updateAttack();
    void changeState(State next);
    void prepareDash();
    bool isDashNeeded() const;
    void dash(bool isBroken); // one step of it, or on to the attack

    int getCurrentDirCommand(InputDir dir) const;
    int getCurrentDirCommand(InputDir dir, bool isCancelAttack, bool justAttackRequest, bool& isJustCommand) const;
    int getCounterCommandId() const { return getCurrentDirCommand(InputDir::Counter); }
    void requestNextCommandId(int nextCommandId, bool isCancelAttack, bool isJustAttackRequest);
    bool checkJustAttack(); // judges the input
    void requestStep(Vector3 dir);
    void changeMotion(bool isDash); // the current command's
    bool isKnockBackAbortDash() const { return useKnockBackAbortDash_ && isKnockBack_; }
    UnitAvatarCtrl* avatar() const;

    engine::Ref<UnitBase> parentUnit_;
    bool requestCancelAttack_ = false, justAttackRequest_ = false;

private:
    static constexpr float LongestState = 100; // seconds
    bool isDashOver() const;
    void executeDash();
    void chase(); // during the motion
    void preload();
    void resetRequestCommandId(bool isStepCancel);
    void applyRequestCommandId();
    void updateState();
    void startCommand();
    void finishCommand();
    bool mayChain() const;
    void updateCounter();
    void updateExtraSkill();
    void setExtraSkill(const std::string& skillId);
    void updateWrapMove();
    void playAttackVoice() const;
    bool isJustAttackTime() const;

    // Events.
    void execAttackEvent();
    void execAttackEvent(const AttackEvent& event, const ComboPattern& combo);
    void execBulletEvent(const AttackEvent& event);
    void execEffectEvent(const AttackEvent& event);
    void execMoveEvent(const AttackEvent& event);
    void setupAttackParams(BulletBase& bullet) const;
    Vector3 calcBulletDirection(const AttackEvent& event, const engine::Transform& node) const;
    static engine::Quaternion calcBulletAngleQuat(AttackCtrl& attackCtrl, Vector3 rotate,
                                                  const engine::Transform& parentNode);
    float getSkillBuffMotionSpeed(float baseValue, int commandType) const;
    engine::Transform& nodeOf(const AttackEvent& event);

    State state_ = State::None;
    float transitTime_ = 0; // since it changed
    AttackType attackType_{};
    AttackEvents attackEvents_;
    ComboPatterns comboPatterns_;
    Util::NodeCache nodeCache_{"root"};
    AttackEventCallback attackEventCallback_;

    int currentCommandId_ = 0, requestCommandId_ = 0;
    bool isCancelAttack_ = false;
    int cancelAttackCount_ = 0; // in a row
    bool justAttack_ = false;
    bool useJustAttackFirst_ = false, isCheckJustAttackFirst_ = false, justAttackFirst_ = false;
    bool onCounter_ = false;
    int execEventCount_ = 0;
    float currentCommandAnimTime_ = 0, prevAnimTime_ = 0;
    std::string requestMotionId_;
    bool requestMotionDash_ = false; // she holds its first pose

    Vector3 targetPosition_, dashStartPosition_, moveDirection_;
    float targetRadius_ = 0, movedDistance_ = 0;
    bool useKnockBackAbortDash_ = false, isKnockBack_ = false;
    std::string skillId_; // that the command lends her
    uint32_t skillUid_ = 0;
    bool isWrapMove_ = false;
    Vector3 wrapMoveVector_;
    float wrapMoveTime_ = 0, wrapMoveTimeMax_ = 0, wrapMoveForce_ = 0;
};
