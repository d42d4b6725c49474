/*
 * Runs a chain of melee commands as a state machine that Update advances frame by frame, once
 * setup has loaded the tables. Input only leaves a command id waiting; it becomes the current one
 * from None or at Finish, and then passes through Dash, Attack and Finish. The current id picks
 * the ComboPattern that gives ranges, time windows, stamina and the lent skill. Id 0 gives the
 * first pattern, though as a request 0 means that nothing waits. Variants steer through
 * onChangeState and updateDash, and a motion they ask for reaches the avatar at the end of Update.
 */
#include "battle/shots/AttackBase.h"
#include "battle/Battle.h"
#include "battle/BattleDefines.h"
#include "battle/UnitVoiceManager.h"
#include "battle/areas/AreaManager.h"
#include "battle/bullets/BulletBase.h"
#include "battle/bullets/BulletManager.h"
#include "battle/bullets/EffectManager.h"
#include "battle/cameras/BattleCameraCtrl.h"
#include "battle/control/PlayerActionCtrl.h"
#include "battle/control/UnitAvatarCtrl.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/control/UnitMoveCtrl.h"
#include "battle/control/UnitTutorialCtrl.h"
#include "battle/shots/AttackCtrl.h"
#include "battle/skills/PassiveSkill.h"
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/skills/UnitTriggerSet.h"
#include "battle/units/UnitBase.h"
#include "core/Singleton.h"
#include "core/time/AppTime.h"
#include "tables/battle/AttackeventTableAccessor.h"
#include "tables/battle/CombopatternTableAccessor.h"

using Common::AppTime;
using engine::Vector3;

AttackBase::~AttackBase() = default;

// --- set up: what its events need is loaded here

void AttackBase::setup(AttackType type, UnitBase* parentUnit, const std::string& attackId, const std::string& comboId) {
    attackType_ = type;
    parentUnit_ = parentUnit;
    attackEvents_ =
        AttackEventsExtension::getAttackEvents(*Singleton<AttackeventTableAccessor>::Instance(), type, attackId,
                                               AttackDefine::getShortCommandIdAttribute(parentUnit, type));
    comboPatterns_ =
        ComboPatternExtension::getComboPatterns(*Singleton<CombopatternTableAccessor>::Instance(), comboId);
    const PlayerActionCtrl* action = parentUnit->ActionCtrl();
    for (const ComboPattern& pattern : comboPatterns_.patternList)
        if (!pattern.triggerSetId.empty() && action && action->getTriggerSet())
            action->getTriggerSet()->setup(parentUnit, pattern.triggerSetId);
    if (const Battle* battle = Battle::Instance(); battle && battle->Defines())
        useKnockBackAbortDash_ = battle->Defines()->getValue("attackDashAbortKnockBack") != 0;
    // Comes last, as it reads the unit, the type and the events stored above.
    preload();
}

void AttackBase::preload() {
    constexpr int EffectCache = 8;
    const int attribute = AttackDefine::getShortCommandIdAttribute(parentUnit_, attackType_);
    for (const auto& [motion, events] : attackEvents_.eventList)
        for (const AttackEvent& event : events) {
            nodeCache_.addNode(parentUnit_, parentUnit_->transform(), event.node);
            if (AttackDefine::isBullet(event.eventType)) {
                if (BulletManager* bullets = BulletManager::Instance())
                    bullets->requestCreatePool(parentUnit_, event.effectId, motion, event.poolSize, attribute);
            } else if (event.eventType == AttackEventType::Effect || event.eventType == AttackEventType::Effect2) {
                if (EffectManager* effects = EffectManager::Instance())
                    effects->requestCreateEffectTemplate(event.effectId, EffectCache);
            } else if (event.eventType == AttackEventType::Skill)
                UnitCtrl::Skill::PassiveSkill::loadEffect(event.effectId);
        }
}

// --- commands

const ComboPattern* AttackBase::getNextComboPattern(InputDir dir) const {
    return getComboPattern(getCurrentDirCommand(dir));
}

// Looks from the current command's pattern. With no command running the id is 0, so the first
// pattern decides which command an input opens.
int AttackBase::getCurrentDirCommand(InputDir dir) const {
    const ComboPattern* pattern = getCurrentComboPattern();
    return pattern ? pattern->next(dir) : 0;
}

int AttackBase::getCurrentDirCommand(InputDir dir, bool isCancelAttack, bool justAttackRequest,
                                     bool& isJustCommand) const {
    isJustCommand = false;
    // A cancel is looked at first, so it never becomes a just command. Without a direction it
    // takes the Cancel follow-up if the pattern has one. The just variant replaces the input only
    // where the pattern leads on from it; otherwise the plain direction is used and isJustCommand
    // stays false.
    if (isCancelAttack) {
        if (dir == InputDir::None && getCurrentDirCommand(InputDir::Cancel) != 0) dir = InputDir::Cancel;
    } else if (justAttackRequest) {
        const InputDir just = AttackDefine::inputDirToJustInputDir(dir);
        isJustCommand = getCurrentDirCommand(just) != 0;
        if (isJustCommand) dir = just;
    }
    return getCurrentDirCommand(dir);
}

void AttackBase::requestNextCommandId(int nextCommandId, bool isCancelAttack, bool isJustAttackRequest) {
    requestCommandId_ = nextCommandId;
    requestCancelAttack_ = isCancelAttack;
    justAttackRequest_ = isJustAttackRequest;
}

void AttackBase::requestStep(Vector3 dir) {
    const BattleCameraCtrl* camera = BattleCameraCtrl::Instance();
    if (camera && parentUnit_->MoveCtrl())
        parentUnit_->MoveCtrl()->requestStepMove(camera->convertDirection(dir, parentUnit_->transform()->up()));
}

void AttackBase::resetRequestCommandId(bool isStepCancel) {
    currentCommandId_ = requestCommandId_ = 0;
    requestCancelAttack_ = false;
    // A cancel by a step keeps the count of cancels in a row.
    if (!isStepCancel) {
        isCancelAttack_ = false;
        cancelAttackCount_ = 0;
    }
    useJustAttackFirst_ = isCheckJustAttackFirst_ = justAttackFirst_ = false;
}

void AttackBase::reset(bool isStepCancel) {
    // The ids are cleared before the state changes, so onChangeState finds no command current or
    // waiting.
    resetRequestCommandId(isStepCancel);
    changeState(State::None);
    requestMotionId_.clear();
    onCounter_ = false;
    if (!skillId_.empty() && skillUid_ != 0) setExtraSkill("");
}

void AttackBase::applyRequestCommandId() {
    currentCommandId_ = std::exchange(requestCommandId_, 0);
    // Two cancels and then a plain command give counts of 1, 2 and 0. This has to be read before
    // the next line clears the request.
    cancelAttackCount_ = requestCancelAttack_ ? cancelAttackCount_ + 1 : 0;
    isCancelAttack_ = std::exchange(requestCancelAttack_, false);
    justAttack_ = justAttackRequest_;
    if (justAttack_ && EffectManager::Instance())
        EffectManager::Instance()->playOneShot("eff1_1313_01", nullptr, parentUnit_->getCenter(), {},
                                               Vector3::one() * 2);
    isCheckJustAttackFirst_ = justAttackFirst_ = false;
    const ComboPattern* pattern = getCurrentComboPattern();
    useJustAttackFirst_ = pattern && pattern->justAttack.size() > 2;
}

// --- each frame

UnitAvatarCtrl* AttackBase::avatar() const { return parentUnit_ ? parentUnit_->AvatarCtrl() : nullptr; }

void AttackBase::Update() {
    if (!parentUnit_ || !parentUnit_->LockCtrl()) return;
    transitTime_ = std::min(transitTime_ + AppTime::DeltaTime(), LongestState);
    const ComboPattern* pattern = getCurrentComboPattern();
    const std::string motion = pattern ? pattern->motionId : "";
    if (const UnitAvatarCtrl* figure = avatar())
        currentCommandAnimTime_ =
            attackType_ == AttackType::Sp ? figure->getAnimTimeCurrentState() : figure->getAnimTime(motion);
    // The counter needs this frame's motion time and comes before updateState: it goes back to
    // None with a command waiting, which updateState takes up in the same frame.
    updateCounter();
    updateExtraSkill();

    // Asked for again, because a counter may have reset the current command.
    pattern = getCurrentComboPattern();
    if (state_ != State::None && attackType_ != AttackType::Sp && avatar() &&
        avatar()->getCurrentMotionId() != (pattern ? pattern->motionId : "")) { // something else has taken her over
        resetRequestCommandId(false);
        changeState(State::None);
    }
    updateState();
    prevAnimTime_ = currentCommandAnimTime_;

    // Handed over after the state update, so if several motions were asked for in one frame only
    // the last is played. For a dash the speed is 0 until the attack's motion or finishCommand
    // sets it to 1 again.
    if (!requestMotionId_.empty()) {
        if (UnitAvatarCtrl* figure = avatar()) {
            figure->requestAnim({.id = requestMotionId_, .force = true});
            figure->requestAnimSpeed(requestMotionDash_ ? 0 : 1);
        }
        requestMotionId_.clear();
        // The new motion starts from its beginning, so the old one's time must not carry over.
        prevAnimTime_ = 0;
    }
    updateWrapMove();
    // A hit noted by onDamageRequest counts for one Update only, whether or not the pattern had an
    // answer to it.
    onCounter_ = false;
}

void AttackBase::updateState() {
    switch (state_) {
    case State::None:
        targetPosition_ = parentUnit_->LockCtrl()->getLastTargetPosition();
        if (isRequest()) startCommand();
        return;
    case State::Dash:
        updateDash();
        // A way out of a dash that never arrives. If updateDash has already changed the state,
        // transitTime_ is back at 0 and this does not fire.
        if (transitTime_ >= LongestState) changeState(State::Attack);
        return;
    case State::Attack:
        updateAttack();
        if (transitTime_ >= LongestState) changeState(State::Finish);
        return;
    case State::Finish: return finishCommand();
    case State::Request: return;
    }
}

void AttackBase::startCommand() {
    parentUnit_->addAttackCount(true);
    const bool hasTarget = parentUnit_->LockCtrl()->getLockTarget();
    // Only Sp may start without a target; other types drop the request here.
    if (!hasTarget && attackType_ != AttackType::Sp) {
        resetRequestCommandId(false);
        changeState(State::None);
        if (parentUnit_->MoveCtrl()) parentUnit_->MoveCtrl()->finishMove();
        return;
    }
    // The command must be current before Dash begins, since changeState takes the stamina from its
    // pattern.
    applyRequestCommandId();
    changeState(State::Dash);
    if (hasTarget) playAttackVoice();
}

// A waiting command is refused while the last wave fades out, and during an SpCombo that is not
// being executed. Without an AttackCtrl the latter check is passed over.
bool AttackBase::mayChain() const {
    const Battle* battle = Battle::Instance();
    if (!isRequest() || (battle && battle->AreaMan() && battle->AreaMan()->IsExecFinishLastWaveFade())) return false;
    const AttackCtrl* attacks = parentUnit_->ActionCtrl() ? parentUnit_->ActionCtrl()->getAttackCtrl() : nullptr;
    return !attacks || attacks->getCurrentAttackType() != AttackType::SpCombo || attacks->isExecSpCombo();
}

void AttackBase::finishCommand() {
    if (avatar()) avatar()->requestAnimSpeed(1);
    if (!mayChain()) {
        resetRequestCommandId(false);
        return changeState(State::None);
    }
    applyRequestCommandId();
    parentUnit_->addAttackCount(true);
    // Goes from Finish straight to Dash, not through None, so PlayerActionCtrl stays in its Attack
    // state for the whole chain.
    changeState(State::Dash);
    if (parentUnit_->isCurrentPlayer() && BattleCameraCtrl::Instance()) BattleCameraCtrl::Instance()->skipDelayTarget();
    playAttackVoice();
}

// A variant may lead on to the next state at once; the outer call still does what belongs to its own.
void AttackBase::changeState(State next) {
    // Stored before the hook runs, so a nested changeState starts from the new state. If the hook
    // for Dash goes on to Attack, the inner call sees Dash as its prev, and the outer one still
    // charges the stamina.
    const State prev = std::exchange(state_, next);
    onChangeState(next, prev);
    transitTime_ = 0;
    PlayerActionCtrl* action = parentUnit_->ActionCtrl();
    if (prev == State::None) {
        if (action) action->changeState(PlayerAttackState::Attack);
        if (UnitTutorialCtrl* tutorial = parentUnit_->TutorialCtrl())
            tutorial->activateFlag(UnitTutorialCtrl::MissionType::Attack);
    }
    if (next == State::Dash) {
        isKnockBack_ = false;
        const ComboPattern* pattern = getCurrentComboPattern();
        if (parentUnit_->MainCtrl() && pattern) parentUnit_->MainCtrl()->useStaminaRatio(pattern->stamina, 0);
    } else if (next == State::None && action)
        action->changeState(PlayerAttackState::None);
    // Tests state_ and not next, because the hook may have led on to Attack by now.
    if (state_ == State::Attack) execEventCount_ = 0;
}

// Only notes the motion; Update plays it. A pattern without a motion leaves an earlier note as it
// is.
void AttackBase::changeMotion(bool isDash) {
    const ComboPattern* pattern = getCurrentComboPattern();
    if (!pattern || pattern->motionId.empty()) return;
    requestMotionId_ = pattern->motionId;
    requestMotionDash_ = isDash;
}

void AttackBase::playAttackVoice() const {
    const ComboPattern* pattern = getCurrentComboPattern();
    if (pattern && UnitVoiceManager::Instance())
        UnitVoiceManager::Instance()->shortAttack(parentUnit_, int(attackType_), int(pattern->commandType),
                                                  currentCommandId_);
}

// --- how she gets there

float AttackBase::calcTargetDist() const {
    // Measured to the surface: a centre 5 away with a radius of 1.5 gives 3.5, and inside the
    // target the result is negative.
    return parentUnit_ ? distance(targetPosition_, parentUnit_->transform()->position()) - targetRadius_ : 0;
}
float AttackBase::calcTargetDistStartPosition() const {
    return distance(targetPosition_, dashStartPosition_) - targetRadius_;
}
bool AttackBase::isAttackRange() const {
    const ComboPattern* first = getFirstComboPattern();
    return first && calcTargetDist() <= first->attackRange;
}
bool AttackBase::checkAutoAttackRange() const {
    // Reads command 1, whatever the current command is, and compares with the distance it can
    // chase, not with its reach.
    const ComboPattern* strike = getComboPattern(1);
    return strike && calcTargetDist() <= strike->chaseDist;
}

// Has to run before the first step of a dash. The direction is fixed here, so the dash goes
// straight even if the target moves, and movedDistance_ starts from 0 for the dash and the chase
// after it.
void AttackBase::prepareDash() {
    movedDistance_ = 0;
    dashStartPosition_ = parentUnit_->transform()->position();
    targetPosition_ = parentUnit_->LockCtrl()->getLastTargetPosition();
    targetRadius_ = parentUnit_->LockCtrl()->getLastTargetRadius();
    moveDirection_ = (targetPosition_ - dashStartPosition_).normalized();
}

bool AttackBase::isDashNeeded() const {
    const ComboPattern* pattern = getCurrentComboPattern();
    return pattern && !pattern->skipDashState && calcTargetDist() > pattern->notApproachRange;
}
bool AttackBase::isDashOver() const {
    const ComboPattern* pattern = getCurrentComboPattern();
    const float far = calcTargetDist();
    // A missing pattern counts as over, which leads on to the attack. With attackRange 2,
    // stopRange 1 and chaseDist 10 the dash ends at a distance of 2, or after 10 without getting
    // there.
    return !pattern || far <= pattern->attackRange || far <= pattern->stopRange || movedDistance_ >= pattern->chaseDist;
}

void AttackBase::dash(bool isBroken) {
    if (parentUnit_->MoveCtrl()) parentUnit_->MoveCtrl()->resetMove();
    // The range is tested before the step, so a step that arrives is followed by the attack only
    // at the next call.
    isDashOver() || isBroken ? changeState(State::Attack) : executeDash();
}

void AttackBase::executeDash() {
    // Remembered until the next Dash begins. It does not stop this step; it only lets
    // isKnockBackAbortDash answer true where the battle's setting allows that.
    if (parentUnit_->getKnockBackForce() > 0) isKnockBack_ = true;
    const ComboPattern* pattern = getCurrentComboPattern();
    // The step is cut to the distance left, so she does not run past the surface: with 0.3 to go
    // and a speed of 0.5 for this frame she moves 0.3. Both callers have made sure that she is
    // still beyond stopRange.
    const float step = std::min(calcTargetDist(), pattern ? pattern->chaseSpeed * AppTime::DeltaRatio() : 0);
    parentUnit_->transform()->setPosition(parentUnit_->transform()->position() + moveDirection_ * step);
    movedDistance_ += step;
}

void AttackBase::chase() {
    const ComboPattern* pattern = getCurrentComboPattern();
    // Shares movedDistance_ with the dash, so both draw on one chaseDist: after a dash of 4 with a
    // chaseDist of 6, about 2 remain for the chase.
    if (pattern && calcTargetDist() > pattern->stopRange && movedDistance_ < pattern->chaseDist &&
        !isKnockBackAbortDash() && currentCommandAnimTime_ >= pattern->startChaseAnimRatio)
        executeDash();
}

void AttackBase::updateWrapMove() {
    // Ends for good when the time is up or she leaves Dash and Attack. The time is tested before
    // this frame's is added, so the last step is not shortened.
    isWrapMove_ = isWrapMove_ && (state_ == State::Dash || state_ == State::Attack) && wrapMoveTime_ < wrapMoveTimeMax_;
    if (!isWrapMove_) return;
    const float dt = AppTime::DeltaTime();
    wrapMoveTime_ += dt;
    engine::Transform& place = *parentUnit_->transform();
    // The vector is in her own space and turned by her present rotation, so the path bends if she
    // turns.
    place.setPosition(place.position() + place.rotation() * wrapMoveVector_ * (wrapMoveForce_ * dt));
}

// --- in time

static bool isWithin(float time, float from, float to) { return from <= time && time < to; }

bool AttackBase::isJustAttackTime() const {
    const ComboPattern* pattern = getCurrentComboPattern();
    // Asks the avatar directly, as input may come between two Updates. The window includes its
    // start but not its end: from 0.3 to 0.5, a time of 0.3 counts and 0.5 does not.
    return pattern && pattern->justAttack.size() >= 2 && avatar() &&
           isWithin(avatar()->getAnimTime(pattern->motionId), pattern->justAttack[0], pattern->justAttack[1]);
}

// With more than two values in justAttack, the first input judged decides for the whole command:
// with a window from 0.3 to 0.5, pressing at 0.1 spoils a later press at 0.4. The call records
// that first input, so it should be made once for each input.
bool AttackBase::checkJustAttack() {
    const bool isJust = isJustAttackTime();
    if (!useJustAttackFirst_) return isJust;
    if (!std::exchange(isCheckJustAttackFirst_, true)) justAttackFirst_ = isJust;
    return isJust && justAttackFirst_;
}

bool AttackBase::checkJustStep() const {
    const ComboPattern* pattern = getCurrentComboPattern();
    return pattern && pattern->justStep.size() == 2 &&
           isWithin(currentCommandAnimTime_, pattern->justStep[0], pattern->justStep[1]);
}

void AttackBase::onDamageRequest(BulletBase* bullet) {
    const Battle* battle = Battle::Instance();
    if (!bullet || onCounter_ || !parentUnit_) return;
    if (battle && battle->IsOnlineMode() && !parentUnit_->isCurrentPlayer()) return; // her own device decides
    const ComboPattern* pattern = getCurrentComboPattern();
    if (!pattern || pattern->counterParams.size() != 3) return;
    const engine::Transform& place = *parentUnit_->transform();
    const float hitAngle = engine::angle(place.forward(), bullet->getHitDirectionBase() - place.position());
    // The three values are the widest angle from her front, then the start and end of the time
    // window. With 60, 0.1 and 0.3, a hit from an angle of 45 at time 0.2 is countered, one from
    // 70 is not.
    onCounter_ = hitAngle <= pattern->counterParams[0] &&
                 isWithin(currentCommandAnimTime_, pattern->counterParams[1], pattern->counterParams[2]);
}

void AttackBase::updateCounter() {
    // The follow-up is looked up before reset, which clears the current command it depends on. The
    // request is set after it, since reset would clear that too.
    const int command = onCounter_ ? getCounterCommandId() : 0;
    if (command == 0) return;
    reset(false);
    requestCommandId_ = command;
    const Battle* battle = Battle::Instance();
    if (battle && battle->IsOnlineMode() && parentUnit_->isCurrentPlayer() && parentUnit_->ActionCtrl())
        parentUnit_->ActionCtrl()->requestCounterCommand(command);
}

// --- the skill that a command lends her

void AttackBase::updateExtraSkill() {
    const ComboPattern* pattern = getCurrentComboPattern();
    const bool isNow = (state_ == State::Dash || state_ == State::Attack) && avatar() && pattern &&
                       isWithin(currentCommandAnimTime_, pattern->skillStart, pattern->skillEnd);
    // Outside the window the wanted skill is empty, so the comparison below both lends the skill
    // and takes it back, and leaves it alone while nothing changes.
    const std::string wanted = isNow ? pattern->skillId : "";
    if (wanted != skillId_) setExtraSkill(wanted);
}

void AttackBase::setExtraSkill(const std::string& skillId) {
    UnitSkillCtrl* skills = parentUnit_->SkillCtrl();
    // skillId_ stays as it was, so updateExtraSkill tries again in the next frame.
    if (!skills) return;
    // The old skill is given back before a new one is added, as skillUid_ can hold only one.
    if (!skillId_.empty() && skillUid_ != 0) skills->takeSystemSkill(std::exchange(skillUid_, 0));
    skillId_ = skillId;
    if (!skillId_.empty()) skillUid_ = skills->addSystemSkill(skillId_, -1, true);
}
