#include "battle/control/PlayerActionCtrl.h"
#include "battle/Battle.h"
#include "battle/BattleDefines.h"
#include "battle/UnitVoiceManager.h"
#include "battle/control/MouseCtrl.h"
#include "battle/control/UnitAvatarCtrl.h"
#include "battle/control/UnitChargeCtrl.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/control/UnitMoveCtrl.h"
#include "battle/hud/targets/LockRangeMode.h"
#include "battle/shots/AttackBase.h"
#include "battle/shots/AttackCtrl.h"
#include "battle/shots/FunnelCtrl.h"
#include "battle/shots/ShotCtrl.h"
#include "battle/shots/ShotDefine.h"
#include "battle/shots/ShotReloader.h"
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/skills/UnitSpSkillCtrl.h"
#include "battle/skills/UnitTriggerSet.h"
#include "battle/sync/ShotCommandPacket.h"
#include "battle/sync/SynchronizedObject2.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBase.h"
#include "core/time/AppTime.h"
#include "engine/Transform.h"

COMPONENT(PlayerActionCtrl)
ENUM_NAMES(PlayerShotComboType, {"Normal", 0}, {"Rhythm", 1})
ENUM_NAMES(PlayerCombatCtrlType, {"Auto", 0}, {"Semiauto", 1}, {"Manual", 2})

using Command = ShotCommandType;
using Common::AppTime;
using Common::Network::ShotCommandPacket;
using engine::Vector3;
using Reserve = ShotReserveResult;

PlayerActionCtrl::PlayerActionCtrl() = default;
PlayerActionCtrl::~PlayerActionCtrl() = default;

void PlayerActionCtrl::fields(engine::Fields& f) {
    f("shotComboType_", shotComboType_);
    f("combatCtrlType_", combatCtrlType_);
}
void PlayerActionCtrl::loaded() { parentUnit_ = get<UnitBase>(); }
void PlayerActionCtrl::started() {
    if (BattleDefines* defines = Battle::Instance() ? Battle::Instance()->Defines() : nullptr) {
        shotComboInterval_ = defines->getValue("shotComboInterval");
        attackModeCancelTimeMax_ = defines->getValue("attackModeCancelTime");
    }
    enterMode(Mode::None);
}
void PlayerActionCtrl::eachUpdate() {
    if (!UnitBase::debugUpdateComponentManual_g) update();
}
void PlayerActionCtrl::destroyed() {
    shotCtrl_.reset();
    attackCtrl_.reset();
    triggerSet_.reset();
    backupFunnel_.clear();
}

// --- given her weapons

void PlayerActionCtrl::setupAttackCtrl(UnitBase* parentUnit) {
    triggerSet_ = std::make_shared<UnitTriggerSet>();
    attackCtrl_ = std::make_shared<AttackCtrl>();
    attackCtrl_->setup(parentUnit);
}

void PlayerActionCtrl::setupShotEvents(const std::string& shotId) {
    if (parentUnit_->LockCtrl()) parentUnit_->LockCtrl()->UseMultiLock = false;
    if (parentUnit_->ChargeCtrl()) parentUnit_->ChargeCtrl()->clearEvents();
    shotCtrl_ = std::make_shared<ShotCtrl>();
    shotCtrl_->setupCommandsetEvent(parentUnit_, shotId);
    shotCtrl_->loadShotWeaponExtension(shotId, false);
    shotCtrl_->setupShotExtensionParam(parentUnit_, false);
}
void PlayerActionCtrl::setupExShotEvents(ExShotPart part, const std::string& shotId) {
    if (shotCtrl_) shotCtrl_->setupCommandsetEventEx(parentUnit_, shotId, part);
}
void PlayerActionCtrl::setupSpShotEvents(const std::string& shotId) {
    if (!shotCtrl_) return;
    shotCtrl_->setupSpCommandsetEvent(parentUnit_, shotId);
    shotCtrl_->loadShotWeaponExtension(shotId, true);
}
void PlayerActionCtrl::setEquipGoodWeaponFlag(bool isGoodLongWeapon, bool isGoodShortWeapon) {
    isEquipGoodLongWeapon_ = isGoodLongWeapon;
    isEquipGoodShortWeapon_ = isGoodShortWeapon;
}

// --- each frame

void PlayerActionCtrl::update() {
    if (!isEnabled() || !parentUnit_) return;
    if (parentUnit_->AvatarCtrl() && parentUnit_->LockCtrl() && attackCtrl_) updateActionMode();
    if (attackCtrl_) attackCtrl_->update();
    if (shotCtrl_) {
        if (auto* reserve = shotCtrl_->getCommandReserve())
            reserve->update(parentUnit_, *shotCtrl_, shotExecTransitTime_);
        shotCtrl_->update();
        if (const UnitSkillCtrl* skill = parentUnit_->SkillCtrl()) {
            shotCtrl_->enableExShot(ExShotPart::Arm, skill->exArmShot());
            shotCtrl_->enableExShot(ExShotPart::Leg, skill->exLegShot());
        }
    }
    const float dt = AppTime::DeltaTime();
    if (shotTransitTime_ <= shotComboInterval_) shotTransitTime_ += dt;
    if (shotExecTransitTime_ <= 99.9f) shotExecTransitTime_ += dt;
}

// --- what she is ready for

static AttackBase* currentAttack(const std::shared_ptr<AttackCtrl>& attack) {
    return attack ? attack->getCurrentAttackBase() : nullptr;
}
static AttackType attackTypeOf(const std::shared_ptr<AttackCtrl>& attack) {
    return attack ? attack->getCurrentAttackType() : AttackType::Normal;
}
static bool isExecSpSkill(const UnitBase& unit) { return unit.SkillCtrl() && unit.SkillCtrl()->IsExecSpSkill(); }

void PlayerActionCtrl::enterMode(Mode mode) {
    using Weapon = AvatarWeaponMode;
    currentMode_ = mode;
    attackModeCancelTime_ = 0;
    constexpr Weapon weapons[] = {Weapon::None, Weapon::Long,    Weapon::Short,
                                  Weapon::None, Weapon::SpCombo, Weapon::SpAltShot};
    if (parentUnit_ && parentUnit_->AvatarCtrl())
        parentUnit_->AvatarCtrl()->changeWeaponMode(weapons[int(mode)], false);
}
void PlayerActionCtrl::changeMode(Mode mode) {
    if (mode != currentMode_) enterMode(mode);
}
void PlayerActionCtrl::transitionCombatMode() {
    const UnitSkillCtrl* skill = parentUnit_->SkillCtrl();
    changeMode(attackCtrl_ && attackCtrl_->isExecSpCombo() ? Mode::SpCombo
               : skill && skill->exArmAttack()             ? Mode::ExArm
                                                           : Mode::Attack);
}
void PlayerActionCtrl::transitionShootMode() { changeMode(isActiveSpAltShot() ? Mode::SpAltShot : Mode::Shoot); }

// Melee for a while without a blow leads back to shots, sooner while she runs.
void PlayerActionCtrl::updateIdleCombat(const AttackBase& attack) {
    const UnitMoveCtrl* move = parentUnit_->MoveCtrl();
    if (attack.isAttack() || !move || move->isStep()) {
        attackModeCancelTime_ = 0;
        return;
    }
    attackModeCancelTime_ += AppTime::DeltaTime() * (move->isAccel() ? 2 : 1);
    if (attackModeCancelTime_ > attackModeCancelTimeMax_) transitionShootMode();
}

bool PlayerActionCtrl::isForcedNone() const {
    if (isActiveSpAltShot()) return false;
    const AttackType type = attackTypeOf(attackCtrl_);
    return type == AttackType::Sp || (type != AttackType::SpCombo && isExecSpSkill(*parentUnit_));
}

// The first rule that holds counts.
void PlayerActionCtrl::updateActionMode() {
    const UnitMainCtrl* main = parentUnit_->MainCtrl();
    if (main && main->isExecuteCharaChange()) return;
    AttackBase* attack = currentAttack(attackCtrl_);
    const TargetBase* target = parentUnit_->LockCtrl()->getLockTarget();
    const UnitMoveCtrl* move = parentUnit_->MoveCtrl();

    if (currentMode_ == Mode::SpCombo) {
        if (!attack || isExecSpComboEffect()) return;
        if (!target || !attack->isAttackRange()) return updateIdleCombat(*attack);
        if (!attack->isAttack()) transitionCombatMode();
        return;
    }
    if (currentMode_ == Mode::SpAltShot && isExecSpAltShotEffect()) return;
    if (isForcedNone()) return changeMode(Mode::None);
    if (isExecSpComboEffect()) return transitionCombatMode();

    switch (currentMode_) {
    case Mode::None:
        if (parentUnit_->AvatarCtrl()->IsExecFinishSpMode() || !attack) return;
        return target && isAttackRangeAssist() ? transitionCombatMode() : transitionShootMode();
    case Mode::Attack:
    case Mode::ExArm: {
        if (!attack) return;
        const bool isNear = target && (currentMode_ == Mode::ExArm ? attack->isAttackRange() : isAttackRangeAssist());
        return isNear ? transitionCombatMode() : updateIdleCombat(*attack);
    }
    case Mode::Shoot:
    case Mode::SpAltShot: {
        const UnitChargeCtrl* charge = parentUnit_->ChargeCtrl();
        if ((main && main->checkFreeze()) || (charge && charge->getChargeState() != ChargeState::None)) return;
        if (currentMode_ == Mode::SpAltShot && !isActiveSpAltShot()) return changeMode(Mode::None);
        if (!attack) return;
        const bool isCombatStep =
            move && move->isStep() &&
            (move->getStepDirection() == StepDirection::Forward || move->getStepDirection() == StepDirection::Backward);
        if (attack->isAttack() || isCombatStep) return transitionCombatMode();
        if (!target) return;
        attack->setTargetPosition(target->transform()->position());
        if (attackState_ != AttackState::Shot && isAttackRangeAssist()) transitionCombatMode();
        return;
    }
    case Mode::SpCombo: return;
    }
}

void PlayerActionCtrl::resetActionMode() { enterMode(isActiveSpAltShot() ? Mode::SpAltShot : Mode::Shoot); }

// --- shots

static ShotReserveResult checkReserve(ShotCommandReserve& reserve, UnitBase* unit, float time) {
    const Reserve result = reserve.checkTiming(time);
    return result == Reserve::Succeed ? reserve.checkCondition(unit) : result;
}

// A repeated shot goes on to the next one of its series.
Command PlayerActionCtrl::convertShotCombo() const {
    const int extended = shotCtrl_->getExtendShotCommandCount();
    const bool isInTime = shotComboType_ == ShotComboType::Normal
                              ? shotTransitTime_ <= shotComboInterval_
                              : shotExecTransitTime_ >= 0.5f && shotExecTransitTime_ < 0.75f;
    if (!isInTime) return Command::Stand1;
    switch (prevShotCommand_) {
    case Command::Stand1: return Command::Stand2;
    case Command::Stand2: return Command::Stand3;
    case Command::Stand3: return extended >= 1 ? Command::Stand4 : Command::Stand1;
    case Command::Stand4: return extended >= 2 ? Command::Stand5 : Command::Stand1;
    default: return Command::Stand1;
    }
}

Command PlayerActionCtrl::resolveStandShot(bool& isJust) {
    Command command = Command::Stand1;
    auto* reserve = shotCtrl_->getCommandReserve();
    if (reserve && reserve->Enable) {
        const Reserve result = checkReserve(*reserve, parentUnit_, shotExecTransitTime_);
        int next = 0;
        if (result == Reserve::Failed) next = int(reserve->FailedCommand);
        if (result == Reserve::Succeed) {
            next = int(reserve->SucceedCommand);
            isJust = true;
        }
        if (next != 0) {
            command = Command(next);
            shotCtrl_->overwriteRootCommandId(reserve->RootCommandId);
        }
        reserve->reset();
    }
    if (command == Command::Stand1) command = convertShotCombo();
    ShotComboCount = command == Command::Stand1 ? 0 : ShotComboCount + 1;
    return command;
}

static bool isSkillShot(Command command) {
    return command == Command::Skill1 || command == Command::Skill2 || command == Command::Special ||
           command == Command::Special2;
}

void PlayerActionCtrl::shot(Command command, bool isSkill, bool isJust) {
    const UnitLockCtrl* lock = parentUnit_->LockCtrl();
    if (!shotCtrl_ || !EnableFire || !EnableShot || isOverHeat()) return;
    if (!lock || !lock->getLockTarget() || parentUnit_->isActionRestrict()) return;
    if (!shotCtrl_->Reloader().IsEnableShot() && ShotDefine::isShotCategoryCommandId(int(command))) return;
    if (!isSkillShot(command)) {
        if (attackState_ != AttackState::None) return;
        if (command == Command::Stand1) command = resolveStandShot(isJust);
    }
    prevShotCommand_ = command;
    if (!isSkill) {
        attackState_ = AttackState::Shot;
        shotExecTransitTime_ = 0;
    }
    const uint16_t flag = isJust ? ShotDefine::ShotFlag::JustShot : ShotDefine::ShotFlag::None;
    const uint32_t seed = xorshift_.Random();
    execShot(command, flag, seed);
    if (auto* voices = UnitVoiceManager::Instance()) voices->longAttack(parentUnit_, int(command));
    if (ShotDefine::commandTypeToCategory(command) == ShotCommandCategory::Shot && SynchronizedObject())
        SynchronizedObject()->requestActionCommand(ShotCommandPacket::TYPE_SHOT, int(command), {}, seed, flag);
}

void PlayerActionCtrl::execShot(Command command, uint16_t flag, uint32_t seed) {
    shotCtrl_->Xorshift().Seed(seed);
    shotCtrl_->setMultiLockTarget(parentUnit_->LockCtrl()->getMultiTargetList());
    shotCtrl_->execEvents(parentUnit_, command, flag,
                          engine::whileAlive(*this, [this](bool abort) { shotComplete(abort); }));
}
void PlayerActionCtrl::shotComplete(bool) {
    shotTransitTime_ = 0;
    if (attackState_ == AttackState::Shot) attackState_ = AttackState::None;
}

void PlayerActionCtrl::spShot(CompleteEventCallback callback) {
    if (shotCtrl_) shotCtrl_->execEvents(parentUnit_, Command::Special, 0, std::move(callback));
}
void PlayerActionCtrl::spShot2() {
    if (shotCtrl_) shotCtrl_->execEvents(parentUnit_, Command::Special2, 0, nullptr);
}
void PlayerActionCtrl::spShot(int commandId, CompleteEventCallback callback) {
    if (shotCtrl_) shotCtrl_->execSpEvents(parentUnit_, commandId, std::move(callback));
}
void PlayerActionCtrl::requestSpAltShot() { setSpAltShot(true); }
void PlayerActionCtrl::finishSpAltShot() { setSpAltShot(false); }
void PlayerActionCtrl::setSpAltShot(bool active) {
    if (shotCtrl_) shotCtrl_->activateSpAltShot(parentUnit_, active);
    if (parentUnit_->AvatarCtrl()) parentUnit_->AvatarCtrl()->enableAltShotMode(active);
}

// --- melee

void PlayerActionCtrl::attack(bool checkCancel) {
    bool isCancelAttack = false;
    UnitMoveCtrl* move = parentUnit_->MoveCtrl();
    if (checkCancel) {
        if (attackState_ == AttackState::Shot && shotCtrl_ && !shotCtrl_->isEnableCancel()) return;
        if (move && move->isStep()) {
            const AttackBase* current = currentAttack(attackCtrl_);
            if (combatCtrlType_ == CombatCtrlType::Manual || !move->isEnableCancelStep() ||
                (current && !current->checkAutoAttackRange()))
                return;
            isCancelAttack = move->isRainbowStep();
            move->cancelStep();
        }
    }
    attack({}, isCancelAttack);
}

void PlayerActionCtrl::attack(Vector3 dir, bool isCancelAttack) {
    const UnitLockCtrl* lock = parentUnit_->LockCtrl();
    const UnitMainCtrl* main = parentUnit_->MainCtrl();
    UnitMoveCtrl* move = parentUnit_->MoveCtrl();
    if (!EnableFire || !EnableAttack || isOverHeat() || !lock || !lock->getLockTarget()) return;
    if (parentUnit_->isActionRestrict() || isExecSpSkill(*parentUnit_)) return;
    if (main && (main->checkFreeze() || main->checkActionFreeze())) return;
    const bool isOutside = move && move->isOverFieldLimit && move->isOverReasonAttack;
    if (isOutside && attackState_ == AttackState::None) return;

    if (parentUnit_->ChargeCtrl()) parentUnit_->ChargeCtrl()->requestChargeReset();
    if (attackState_ == AttackState::Shot || !attackCtrl_) return;
    const uint32_t seed = xorshift_.Random();
    attackCtrl_->Xorshift().Seed(seed);
    if (!attackCtrl_->request(dir, isCancelAttack)) return;
    if (move) move->resetEventMove();
    resetShotCommandReserve();
    const AttackBase* current = currentAttack(attackCtrl_);
    const int command = current ? current->getNextCommandId() : 0;
    if (command != 0 && SynchronizedObject())
        SynchronizedObject()->requestActionCommand(ShotCommandPacket::TYPE_ATTACK, command, dir, seed,
                                                   current->getAttackFlag());
}

void PlayerActionCtrl::attackCancel(bool isStepCancel) {
    if (attackCtrl_) attackCtrl_->attackCancel(isStepCancel);
}
void PlayerActionCtrl::requestCounterCommand(int commandId) {
    if (commandId == 0 || !SynchronizedObject()) return;
    const uint32_t seed = xorshift_.Random();
    if (attackCtrl_) attackCtrl_->Xorshift().Seed(seed);
    SynchronizedObject()->requestActionCommand(ShotCommandPacket::TYPE_ATTACK, commandId, {}, seed,
                                               AttackBase::AttackFlag::CounterAttack);
}
void PlayerActionCtrl::spAttack() {
    if (attackCtrl_) attackCtrl_->requestSp(engine::Vector3());
}
void PlayerActionCtrl::spAttack(const std::string& skillId) {
    if (attackCtrl_) attackCtrl_->requestSp(skillId);
}
void PlayerActionCtrl::onDamage(BulletBase* bullet) {
    AttackBase* attack = attackState_ == AttackState::Attack ? currentAttack(attackCtrl_) : nullptr;
    if (attack) attack->onDamageRequest(bullet);
}

// --- stopped

void PlayerActionCtrl::reset(bool all) {
    if (std::exchange(attackState_, AttackState::None) != AttackState::None) attackCancel(false);
    if (shotCtrl_) shotCtrl_->abortShotEvent(parentUnit_, all, 0, 0);
    if (isExecSpSkill(*parentUnit_)) parentUnit_->SkillCtrl()->abortSpSkill(true);
    if (parentUnit_->AvatarCtrl()) parentUnit_->AvatarCtrl()->resetAnimSpeed();
    resetActionMode();
    if (!all) return;
    funnelCtrlHashList_.clear();
    if (attackTypeOf(attackCtrl_) == AttackType::SpCombo && parentUnit_->AvatarCtrl())
        parentUnit_->AvatarCtrl()->IsActiveSpCombo = false;
    if (attackCtrl_) attackCtrl_->reset();
}

void PlayerActionCtrl::resetShotCommandReserve() {
    if (shotCtrl_) shotCtrl_->resetCommandReserve();
}

bool PlayerActionCtrl::shotTimingCheck(Reserve& type) const {
    auto* reserve = shotCtrl_ ? shotCtrl_->getCommandReserve() : nullptr;
    const bool isEnabled = reserve && reserve->Enable;
    type = isEnabled ? reserve->checkTiming(shotExecTransitTime_) : Reserve::Invalid;
    return isEnabled;
}

// A tap while a shot holds her: what she has in reserve breaks it off.
bool PlayerActionCtrl::interruptCheckCommandReserve() {
    Reserve timing{};
    if (!parentUnit_->isCurrentPlayer() || !shotTimingCheck(timing) || timing == Reserve::Invalid) return false;
    if (!shotCtrl_->getCommandReserve()->InterruptCheck) return false;
    const MouseCtrl* touch = parentUnit_->getActiveMouseCtrl();
    UnitMainCtrl* main = parentUnit_->MainCtrl();
    if (!touch || touch->Tap() != MouseState::End || !main) return false;
    if (!main->checkFreeze() && !main->checkForceFreeze() && attackState_ != AttackState::Shot) return false;
    shotCtrl_->abortShotEvent(parentUnit_, false, 0, 0);
    main->resetFreeze();
    shot(Command::Stand1, false, false);
    resetShotCommandReserve();
    return true;
}

// --- what another player's device did, done again

void PlayerActionCtrl::setRandomSeed(uint32_t seed) {
    if (shotCtrl_) shotCtrl_->Xorshift().Seed(seed);
    if (attackCtrl_) attackCtrl_->Xorshift().Seed(seed);
}

void PlayerActionCtrl::receiveActionCommand(const ShotCommandPacket& packet) {
    UnitSkillCtrl* skill = parentUnit_->SkillCtrl();
    const UnitLockCtrl* lock = parentUnit_->LockCtrl();
    switch (packet.type) {
    case ShotCommandPacket::TYPE_SHOT:
        if (!shotCtrl_ || !EnableFire || isOverHeat() || !lock || !lock->getLockTarget() ||
            attackState_ != AttackState::None)
            return;
        prevShotCommand_ = Command(packet.cmd);
        return execShot(prevShotCommand_, packet.flag, packet.seed);
    case ShotCommandPacket::TYPE_ATTACK:
        if (!EnableFire || isOverHeat() || attackState_ == AttackState::Shot || !attackCtrl_) return;
        attackCtrl_->Xorshift().Seed(packet.seed);
        if (AttackBase* attack = currentAttack(attackCtrl_)) attack->receiveRequest(packet.cmd, packet.flag);
        return;
    case ShotCommandPacket::TYPE_SKILL: return receiveSkillRequest(packet.cmd, packet.seed);
    case ShotCommandPacket::TYPE_SP_DERIVED:
    case ShotCommandPacket::TYPE_SP_BRANCH: {
        UnitSpSkillCtrl* special = skill ? skill->getSpSkillCtrl() : nullptr;
        if (!special) return;
        setRandomSeed(packet.seed);
        packet.type == ShotCommandPacket::TYPE_SP_DERIVED ? special->receiveDerivedPacket(packet.cmd)
                                                          : special->receiveBranchSpPacket(packet.cmd);
        return;
    }
    default: return;
    }
}

void PlayerActionCtrl::receiveSkillRequest(int button, uint32_t seed) {
    if (!parentUnit_->SkillCtrl()) return;
    setRandomSeed(seed);
    parentUnit_->SkillCtrl()->executeActiveSkill(BattleUI::SkillType(button), seed);
}

// --- how she is

::SynchronizedObject2* PlayerActionCtrl::SynchronizedObject() {
    if (!synchronizedObject_) synchronizedObject_ = get<::SynchronizedObject2>();
    return synchronizedObject_;
}
bool PlayerActionCtrl::isExecuteGatling() const {
    return shotCtrl_ && shotCtrl_->ExecuteGatling() && attackState_ == AttackState::Shot;
}
bool PlayerActionCtrl::isOverHeat() const {
    const UnitMainCtrl* main = parentUnit_->MainCtrl();
    return main && main->OverHeat && main->OverheatAtatckLimit();
}
bool PlayerActionCtrl::isActionSpCombo() const {
    const AttackBase* attack = currentAttack(attackCtrl_);
    return attack && attackCtrl_->isExecSpCombo() && attack->isAttack();
}
bool PlayerActionCtrl::isActiveSpAltShot() const { return shotCtrl_ && shotCtrl_->IsExecSpAltShot(); }
bool PlayerActionCtrl::isActionSpAltShot() const { return isActiveSpAltShot() && shotCtrl_->isExecuteEvent(); }
bool PlayerActionCtrl::isActiveSpCombo() const {
    return attackTypeOf(attackCtrl_) == AttackType::SpCombo && !isExecSpSkill(*parentUnit_);
}
bool PlayerActionCtrl::isExecSpEffect() const {
    return attackTypeOf(attackCtrl_) == AttackType::Sp && isExecSpSkill(*parentUnit_);
}
bool PlayerActionCtrl::isExecSpComboEffect() const {
    return attackTypeOf(attackCtrl_) == AttackType::SpCombo && isExecSpSkill(*parentUnit_);
}
bool PlayerActionCtrl::isExecSpAltShotEffect() const { return isActiveSpAltShot() && isExecSpSkill(*parentUnit_); }

using Range = BattleUI::LockRangeMode;

bool PlayerActionCtrl::isAttackRangeAssist() const {
    const UnitMainCtrl* main = parentUnit_->MainCtrl();
    if (main && main->DisableForceCombatMode()) return false;
    if (main && main->AssistMidAttack) return isCombatRange();
    const AttackBase* attack = currentAttack(attackCtrl_);
    return attack && attack->isAttackRange();
}
bool PlayerActionCtrl::isCombatRange() const {
    const Range range = getUIRangeMode();
    return range == Range::Short || range == Range::Middle;
}
Range PlayerActionCtrl::getUIRangeMode() const {
    const AttackBase* attack = currentAttack(attackCtrl_);
    if (!attack) return Range::OutOfRange;
    if (attack->isAttackRange()) return Range::Short;
    const float distance = attack->isDash() ? attack->calcTargetDistStartPosition() : getTargetDist();
    const auto* pattern = attack->getCurrentComboPattern();
    if (pattern && distance <= pattern->chaseDist) return Range::Middle;
    const UnitMainCtrl* main = parentUnit_->MainCtrl();
    const bool isInShot =
        shotCtrl_ && main && distance <= shotCtrl_->getStandardShotRange(int(main->getActionCommandType()), false);
    return isInShot ? Range::Long : Range::OutOfRange;
}
float PlayerActionCtrl::getTargetDist() const {
    const UnitLockCtrl* lock = parentUnit_->LockCtrl();
    return lock ? lock->getTargetDist() - lock->getLastTargetRadius() : 0;
}
const std::vector<float>* PlayerActionCtrl::getAttackCameraParams() const {
    const AttackBase* attack = attackCtrl_ ? attackCtrl_->getAttackBase(AttackType::Normal) : nullptr;
    const auto* pattern = attack ? attack->getFirstComboPattern() : nullptr;
    return pattern ? &pattern->attackCamera : nullptr;
}

// --- her funnels

void PlayerActionCtrl::addFunnelCtrl(FunnelCtrl* ctrl) {
    const int hash = ctrl->instanceId();
    if (std::ranges::find(funnelCtrlHashList_, hash) == funnelCtrlHashList_.end()) funnelCtrlHashList_.push_back(hash);
}
void PlayerActionCtrl::removeFunnelCtrl(FunnelCtrl* ctrl) { std::erase(funnelCtrlHashList_, ctrl->instanceId()); }
void PlayerActionCtrl::backupFunnel(std::shared_ptr<FunnelBackupParams> backupParams) {
    backupFunnel_.push_back(std::move(backupParams));
}
void PlayerActionCtrl::reactivateFunnel() {
    for (const auto& backup : std::exchange(backupFunnel_, {})) ShotDefine::reactivateFunnel(*backup);
}
