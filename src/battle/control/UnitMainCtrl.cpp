/*
 * Runs one character in battle: frame by frame it works off deaths and returns, counts down
 * character changes and stamina, and hands control to the player's input or to AI logic. loaded()
 * finds the UnitBase that the rest works through, started() reads the battle's settings and hangs
 * callbacks on the unit, and startupSetting() decides whether she leads, waits in reserve or
 * supports. A change goes through setFront(), which puts her in place with control off until
 * updateCharaChange() sees the wait run out and calls enableCtrl(). Receiver, Supporter and
 * Reserve decide who gets input, damage and logic.
 */
#include "battle/control/UnitMainCtrl.h"
#include "app/OptionParameters.h"
#include "battle/Battle.h"
#include "battle/BattleDefines.h"
#include "battle/BattleDivisionSetting.h"
#include "battle/BattleScore.h"
#include "battle/BattleUtil.h"
#include "battle/UnitVoiceManager.h"
#include "battle/areas/AreaManager.h"
#include "battle/areas/WaveManager.h"
#include "battle/bullets/BulletBase.h"
#include "battle/bullets/CollisionAttribute.h"
#include "battle/bullets/EffectManager.h"
#include "battle/cameras/BattleCameraCtrl.h"
#include "battle/cameras/BattleCameraSwitcher.h"
#include "battle/control/BarrierEffectCtrl.h"
#include "battle/control/CircleHitEffectCtrl.h"
#include "battle/control/PlayerActionCtrl.h"
#include "battle/control/UnitAvatarCtrl.h"
#include "battle/control/UnitChargeCtrl.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/control/UnitLookAtCtrl.h"
#include "battle/control/UnitMoveCtrl.h"
#include "battle/control/UnitSupportCtrl.h"
#include "battle/enemies/LogicCtrl.h"
#include "battle/enemies/LogicPerson.h"
#include "battle/enemies/MirelActionCtrl.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/hud/party/UIStaminaBar.h"
#include "battle/skills/SkillBuffParams.h"
#include "battle/skills/SkillVisualEffector.h"
#include "battle/skills/UnitBadStatusCtrl.h"
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/sync/Synchronizer2.h"
#include "battle/units/UnitAnimId.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitBattleParam.h"
#include "battle/units/UnitManager.h"
#include "core/Singleton.h"
#include "core/time/AppTime.h"
#include "engine/Routine.h"
#include "engine/Transform.h"
#include <cmath>

COMPONENT(UnitMainCtrl)

using BattleUI::BattleUICtrl;
using Common::AppTime;
using engine::Vector3;

static Config::OptionParameters& options() { return *Singleton<Config::OptionParameters>::Instance(); }

// Several changes in one frame: the last one shows.
static engine::Stream<bool> atFrameEnd(bool value) {
    // The value is captured by copy, because the lambda runs at the end of the frame, when the
    // argument is long gone.
    return engine::frameEnd().map([value](engine::Unit) { return value; });
}

// --- made

UnitMainCtrl::UnitMainCtrl() = default;
UnitMainCtrl::~UnitMainCtrl() = default;

void UnitMainCtrl::fields(engine::Fields& f) {
    f("EnemyActress", EnemyActress);
    f("EscortClient", EscortClient);
    f("AssistFlickMove", AssistFlickMove);
    f("AssistMidAttack", AssistMidAttack);
    f("DisableFlickFirstCombo", DisableFlickFirstCombo);
}

void UnitMainCtrl::loaded() { parentUnit_ = get<UnitBase>(); }

void UnitMainCtrl::started() {
    // Without a battle or its defines the members keep the values they were made with.
    if (BattleDefines* defines = Battle::Instance() ? Battle::Instance()->Defines() : nullptr) {
        // Pairs each key with the member it fills. A new float setting needs one more row and
        // nothing else.
        for (auto [key, field] : std::initializer_list<std::pair<const char*, float*>>{
                 {"staminaZeroRecoverSec", &overheatRecoverSec_},
                 {"staminaZeroSpdCoef", &overheatSpeedRatio_},
                 {"resurrectTime", &resurrectTimeDefault_},
                 {"resurrectPenalty", &resurrectPenalty_},
                 {"resurrectInvTime", &resurrectInvTime_},
                 {"charaChangeWaitSecMax", &charaChangeWaitSecMax_},
                 {"charaChangeAuthSecMax", &charaChangeAuthSecMax_},
                 {"charaChangeInvTime", &charaChangeInvTime_},
                 {"areaChangeRecoverHpRatio", &areaChangeRecoverHpRatio_},
                 {"areaChangeRecoverHpRatioFloor", &areaChangeRecoverHpRatioFloor_},
                 {"moveSwipeMin", &moveSwipeMin_},
                 {"moveSwipeMax", &moveSwipeMax_},
                 {"moveForceLower", &moveForceLower_},
                 {"moveForceHigher", &moveForceHigher_}})
            *field = defines->getValue(key);
        // Stands outside the table, which holds pointers to float: this one is a yes or no, and
        // anything but 0 means yes.
        overheatAttackLimit_ = defines->getValue("staminaZeroAttackLimited") != 0;
    }
    if (auto* attribute = get<CollisionAttribute>()) attribute->SetAttribute(CollisionAttributeType::Player);

    UnitBase& unit = *parentUnit_;
    // These lambdas hold a bare this, so the unit must not call them once this component is gone.
    unit.calcDamage = [this](BulletBase* bullet, const AdditionalInfo& info) { return calcDamage(bullet, info); };
    unit.calcAvailability = [this](BulletBase* bullet) { return calcAvailability(bullet); };
    unit.onDamageCallback = [this](BulletBase* bullet, const AdditionalInfo* info, Vector3 position, float damage) {
        onDamage(bullet, info, position, damage);
    };
    unit.onDeadCallback = [this](BulletBase*, Vector3) { onDead(); };
    unit.onResurrectionCallback = [this] { onResurrect(); };
    // Looks idle, but runs the setter's other work too: the skill buttons are brought in line with
    // the flag and the resurrection timer is cleared.
    setInput(isInput);

    if (UnitAvatarCtrl* avatar = unit.AvatarCtrl()) {
        avatar->IsActiveSpCombo.stream().bindTo(*this).subscribe([this](bool on) { setEnableAvatarSpComboEffect(on); });
        avatar->IsActiveSpAltShot.stream().bindTo(*this).subscribe(
            [this](bool on) { setEnableAvatarSpShineEffect(on); });
    }
    isSuperArmorEffect_.stream().flatMap(atFrameEnd).bindTo(*this).subscribe([this](bool on) {
        setSuperArmorEffect(on);
    });
}

void UnitMainCtrl::destroyed() {
    actionCtrl_.reset();
    logicCtrl_.reset();
    supportCtrl_.reset();
    // Dispose before letting go: once the pointers are null the effects can no longer be reached
    // from here.
    if (Barrier) Barrier->Dispose();
    if (CircleEff) CircleEff->Dispose();
    Barrier = nullptr;
    CircleEff = nullptr;
}

void UnitMainCtrl::setupFromActressId(base::Hash actressId) {
    using Pallet = BattleUtil::ColorPallet;
    actressId_ = actressId;
    switch (actressId.value) {
    case 1495703880: spComboColor_ = Pallet::spComboColor1_g; break;
    case 2937740125: spComboColor_ = Pallet::spComboColor2_g; break;
    case 3904512397: spComboColor_ = Pallet::spComboColor3_g; break;
    case 3587835965: spComboColor_ = Pallet::spComboColor4_g; break;
    case 2445684280: spComboColor_ = Pallet::spComboColor5_g; break;
    // An actress without a colour of her own gets a plain mid-grey.
    default: spComboColor_ = {0.5f, 0.5f, 0.5f, 1}; break;
    }
}

void UnitMainCtrl::setupDivisionSetting(const BattleDivisionSetting& setting) {
    // The base values stay as set here. updateBuffParams() works out the current ones from them
    // again whenever buffs change.
    staminaRecoverSec_ = staminaBaseRecoverSec_ = setting.staminaRecoverSec;
    staminaRecoverWait_ = staminaBaseRecoverWait_ = setting.staminaRecoverWait;
    legTypeId_ = setting.legTypeId;
}

void UnitMainCtrl::setSupporter(const std::string& aiType, float aiTime, Vector3 aiPos) {
    // Call this before startupSetting(), which reads the flag and the three values to build the
    // supporter's controllers.
    Supporter = true;
    aiType_ = aiType;
    aiTime_ = aiTime;
    aiPos_ = aiPos;
}
void UnitMainCtrl::setAssistMode(bool isAssist) { AssistMode = AssistTargetLock = AssistDashEnd = isAssist; }
void UnitMainCtrl::onEffectLoadedSetup() {
    if (CircleEff) CircleEff->effectLoadedSetup(parentUnit_);
}

void UnitMainCtrl::startupSetting() {
    UnitManager* units = UnitManager::Instance();
    // A Receiver gets no camera, no reserve state and no AI of her own here.
    if (Receiver) return;
    if (!Supporter) {
        // Immediate, so she is hidden without the exit effect.
        if (Reserve) return setReserve(true);
        if (units) units->setCurrentPlayer(parentUnit_);
        if (auto* camera = BattleCameraCtrl::Instance()) camera->setOwner(transform());
        if (auto* cameras = BattleCameraSwitcher::Instance()) cameras->setLiveCameraOwner(parentUnit_);
        return;
    }
    BattleDefines* defines = Battle::Instance() ? Battle::Instance()->Defines() : nullptr;
    if (units && defines) {
        // Drops the fraction: 2.9 becomes 2.
        auto whole = [&](const char* key) { return std::trunc(defines->getValue(key)); };
        supportCtrl_ = std::make_shared<UnitSupportCtrl>();
        supportCtrl_->setup(parentUnit_, {aiTime_, whole("supportCoolSec"), whole("supportCoolAddRatio"),
                                          int(whole("supportLimitCount")), aiPos_});
    }
    // The logic comes through a callback. Until setLogic() has run, actionCtrl_ is null and
    // updateLogic() leaves early.
    if (units)
        units->getLogicPerson(aiType_, engine::whileAlive(*this, [this](LogicPerson* logic) { setLogic(logic); }));
    // Set directly and not through setInput(), which would also switch off the skill buttons the
    // player is using.
    isInput = false;
}

void UnitMainCtrl::setLogic(LogicPerson* logic) {
    actionCtrl_ = std::make_shared<MirelActionCtrl>(this, nullptr);
    logicCtrl_ = std::make_shared<::LogicCtrl>(object(), logic);
}

// --- each frame

void UnitMainCtrl::eachUpdate() {
    // With the debug flag set, update() has to be called by hand.
    if (!UnitBase::debugUpdateComponentManual_g) update();
}

void UnitMainCtrl::update() {
    if (!isEnabled() || !parentUnit_ || parentUnit_->Pause) return;
    // Taken before the rest of this update runs, so later steps can compare with where she was.
    PrevPosition = transform()->position();
    // A supporter keeps her own value; the auto-move option is about the player's characters.
    if (!Supporter) isAutomatic_ = Battle::Instance() && Battle::Instance()->IsAutoMove();
    // Both triggers come before the test for the living below. A dead unit leaves there during a
    // fight, and her death would otherwise not be carried out.
    if (OnDeadTrigger) executeDead();
    if (OnResurrectTrigger) executeResurrect();
    // The change and resurrection timers go on for the dead as well, so they too stand above that
    // test.
    updateCharaChange();
    updateResurrection();
    if (Supporter && supportCtrl_) supportCtrl_->update();
    // Outside a fight a dead unit goes through the remaining steps like a living one.
    if (Battle::isFighting() && !parentUnit_->isAlive) {
        if (Battle::isOnline()) updateMultiDeadCamera();
        return;
    }
    updateSuperArmor();
    updateBodyCollider();
    updateAddDamageAbsorb();
    updateStamina();
    if (isInput) {
        // A Receiver with isInput set gets neither input nor logic.
        if (!Receiver) input();
    } else {
        updateLogic();
    }
    updateLookAtTarget();
    updateBarrier();
    updateFreeze();
    updateBuffParams();
    if (auto* voices = UnitVoiceManager::Instance()) voices->HPLessPercent(parentUnit_);
}

// Nobody plays her, or nobody any more.
void UnitMainCtrl::updateLogic() {
    // Room members are counted from 1 and slots from 0, so slot 0 asks for member 1.
    const bool hasLeft = Receiver && Synchronizer2::Instance() &&
                         !Synchronizer2::Instance()->isExistRoomMember(parentUnit_->objId.PlayerSlot() + 1);
    if (hasLeft && Battle::isFighting() && parentUnit_->isAlive) {
        // Clearing isAlive keeps this from firing again. The trigger is picked up by the next
        // update(), since this one has already passed the check.
        parentUnit_->isAlive = false;
        OnDeadTrigger = true;
    }
    if (!isEnableAIRegulation_ || !actionCtrl_) return;
    actionCtrl_->Update();
    if (logicCtrl_) logicCtrl_->Update(actionCtrl_.get());
}

void UnitMainCtrl::updateLookAtTarget() {
    const UnitLockCtrl* lock = parentUnit_->LockCtrl();
    const UnitMoveCtrl* move = parentUnit_->MoveCtrl();
    UnitLookAtCtrl* look = parentUnit_->LookAtCtrl();
    if (!lock || !move || !look) return;
    // With a target she faces its remembered position, and the free look below is skipped.
    if (lock->getLockTarget()) return look->setLookAt(lock->getLastTargetPosition());
    const Vector3 here = transform()->position();
    Vector3 way = transform()->forward();
    // The wait starts again as soon as she stops accelerating. It grows while she moves and the
    // free look is not yet due, and stands still during a step.
    if (!move->isAccel())
        freeLookAtWait_ = 0;
    else if (isUpdateFreeLookAt() && !(move->getMoveDirection() == Vector3()))
        way = move->getMoveDirection();
    else if (!move->isStep())
        freeLookAtWait_ += AppTime::DeltaTime();
    // Keeps her own height, so she turns without tilting. From (2, 1, 5) with way (0, 0, 1) she
    // looks at (2, 1, 6).
    look->setLookAt({here.x + way.x, here.y, here.z + way.z});
}

// --- whom she obeys

bool UnitMainCtrl::DisableForceCombatMode() const { return !options().IsAutoProximityCombat; }
// Writes the shared options, turned round: the change holds for all units and not just this one.
void UnitMainCtrl::DisableForceCombatMode(bool disable) { options().IsAutoProximityCombat = !disable; }
bool UnitMainCtrl::DisableTapTargetChange() const { return !options().IsTapTargetChange; }
void UnitMainCtrl::DisableTapTargetChange(bool disable) { options().IsTapTargetChange = !disable; }

void UnitMainCtrl::setInput(bool flag) {
    // The flag is taken even when she is dead; the buttons and the timer are then left as they
    // are.
    isInput = flag;
    if (!parentUnit_ || !parentUnit_->isAlive) return;
    if (auto* ui = BattleUICtrl::Instance()) flag ? ui->enableSkillButtons() : ui->disableSkillButtons();
    resurrectTimer_ = 0;
}

void UnitMainCtrl::setEnableInput(bool enable) {
    // Just the switching on is refused. A reserve or a supporter can still be switched off.
    if (enable && (Reserve || Supporter)) return;
    // For a Receiver the lock is switched on below while her input stays off.
    isInput = enable && !Receiver;
    if (UnitLockCtrl* lock = parentUnit_->LockCtrl()) {
        lock->EnableLock(enable);
        lock->EnableSearch(enable);
        // Dropped in both directions, so she starts without the old target.
        lock->reset();
    }
}

void UnitMainCtrl::enableCtrl(bool, bool charaChange) {
    UnitBase& unit = *parentUnit_;
    isInput = !Reserve && !Supporter && !Receiver;
    // Together with the next line: a plain supporter neither takes bullet damage nor dies, an
    // EscortClient does both, and a Receiver who is no client takes no bullet damage here but can
    // die.
    unit.EnableBulletDamage(EscortClient || (!Receiver && !Supporter));
    unit.EnableDead(!Supporter || EscortClient || Receiver);
    unit.EnableLock(true);
    if (UnitLockCtrl* lock = unit.LockCtrl()) {
        lock->EnableLock(true);
        lock->EnableSearch(true);
        if (charaChange) lock->changePlayerTarget();
    }
    if (unit.LookAtCtrl()) unit.LookAtCtrl()->EnableLookAt(true);
    if (unit.ActionCtrl()) unit.ActionCtrl()->EnableFire = true;
    if (unit.MoveCtrl()) {
        unit.MoveCtrl()->EnableMove(true);
        unit.MoveCtrl()->CheckMoveLimit = true;
    }
    if (unit.ChargeCtrl()) unit.ChargeCtrl()->EnableCharge(true);
    if (unit.SkillCtrl()) unit.SkillCtrl()->EnableUpdate = true;
    if (unit.AvatarCtrl()) unit.AvatarCtrl()->EnableUpdate = true;
    if (unit.BadStatusCtrl()) unit.BadStatusCtrl()->EnableUpdate = true;
    // The player's own character has this switch turned too when she moves by herself; otherwise
    // it is left alone.
    if (Supporter || isAutomatic_) isEnableAIRegulation_ = true;
}

void UnitMainCtrl::disableCtrl(bool isCharaChange, bool isPause) {
    // A pause stops her but keeps target, action and movement to go on with. A character change
    // keeps the target and lets skills and bad status run on. With neither, all of it is stopped.
    UnitBase& unit = *parentUnit_;
    isInput = false;
    unit.EnableBulletDamage(false);
    unit.EnableDead(false);
    unit.EnableLock(false);
    if (UnitLockCtrl* lock = unit.LockCtrl()) {
        lock->EnableLock(false);
        lock->EnableSearch(false);
        // setFront() copies the target first and calls this afterwards. A reset during a change
        // would throw the copied target away.
        if (!isCharaChange && !isPause) lock->reset();
    }
    if (unit.LookAtCtrl()) unit.LookAtCtrl()->EnableLookAt(false);
    if (!isPause && unit.ActionCtrl()) {
        unit.ActionCtrl()->reset(false);
        unit.ActionCtrl()->EnableFire = false;
    }
    if (UnitMoveCtrl* move = unit.MoveCtrl()) {
        // Finishing the move would lose it, and after a pause she has to carry on from the same
        // point.
        if (!isPause) {
            move->finishMove();
            move->resetEventMove();
        }
        move->CheckMoveLimit = false;
        move->resetEffect();
    }
    if (unit.ChargeCtrl()) unit.ChargeCtrl()->EnableCharge(false);
    // Skills and bad status are timed, and go on through the change.
    if (!isCharaChange && unit.SkillCtrl()) unit.SkillCtrl()->EnableUpdate = false;
    if (!isCharaChange && unit.BadStatusCtrl()) unit.BadStatusCtrl()->EnableUpdate = false;
    if (unit.AvatarCtrl()) unit.AvatarCtrl()->EnableUpdate = false;
    if (Supporter || isAutomatic_) isEnableAIRegulation_ = false;
}

// Takes controllers of different types and works through them in order. A unit may lack some of
// them, so null is skipped.
static void enableAll(bool enable, auto*... controllers) {
    ((controllers ? controllers->setEnabled(enable) : void()), ...);
}
void UnitMainCtrl::setEnableUnitComponents(bool enable) {
    UnitBase& unit = *parentUnit_;
    // This component is in the list as well: once disabled, its own update() stops, and with it
    // the timers.
    enableAll(enable, this, unit.LockCtrl(), unit.LookAtCtrl(), unit.ActionCtrl(), unit.ChargeCtrl(), unit.MoveCtrl(),
              unit.SkillCtrl(), unit.AvatarCtrl(), unit.BadStatusCtrl());
}

// --- stamina

void UnitMainCtrl::useStamina(float value, float addWaitSec) {
    // Stops at 0: with 10 left, a cost of 30 leaves 0 and not -20.
    stamina_ = std::max(stamina_ - value, 0.f);
    // A cost of 0 with some addWaitSec uses nothing but still holds back the recovery.
    if (value > 0 || addWaitSec > 0) staminaRecvWait_ = staminaRecoverWait_ + addWaitSec;
    // Overheating needs a real cost that leaves nothing. Paying again at 0 starts the overheat and
    // its wait anew.
    if (value <= 0 || stamina_ > 0) return;
    OverHeat = true;
    if (auto* score = BattleScore::Instance()) score->onZeroStamina(parentUnit_);
    // Replaces the wait set above, addWaitSec included.
    staminaRecvWait_ = overheatRecoverSec_;
    if (parentUnit_->MoveCtrl()) parentUnit_->MoveCtrl()->finishMove();
}

void UnitMainCtrl::useStaminaRatio(float ratio, float addWaitSec) {
    // With a maximum of 100, a ratio of 0.2 and a buff of -0.25 the cost is 20 - 5 = 15. A buff
    // below -1 would make it negative, so it is held at 0.
    float value = staminaMax_ * ratio;
    if (const UnitBattleParam* params = parentUnit_->getBattleParam())
        value = std::max(0.f, value + value * params->buffParams->staminaConsumptionPct);
    useStamina(value, addWaitSec);
}

void UnitMainCtrl::resetStamina(float ratio) {
    // 1 fills the bar, and a ratio above 1 does no more than that.
    stamina_ = std::min(staminaMax_, staminaMax_ * ratio);
    staminaRecvWait_ = 0;
    OverHeat = false;
}

void UnitMainCtrl::StaminaRecover(bool recover) {
    isStaminaRecover_ = recover;
    // The wait does not count down while recovery is off, so after it is switched on again the
    // whole wait comes first.
    if (!recover) staminaRecvWait_ = staminaRecoverWait_;
}

void UnitMainCtrl::updateStamina() {
    // Wait first, then recover: the frame that uses up the wait adds nothing yet.
    if (isStaminaRecover_ && staminaRecvWait_ > 0) {
        staminaRecvWait_ -= AppTime::DeltaTime();
    } else if (isStaminaRecover_) {
        // The overheat ends with the first bit of recovery, not with a full bar.
        OverHeat = false;
        // An empty bar takes staminaRecoverSec_ to fill. With a maximum of 100, 4 seconds and a
        // frame of 0.02 it gains 0.5.
        stamina_ = std::min(staminaMax_, stamina_ + staminaMax_ * AppTime::DeltaTime() / staminaRecoverSec_);
    }
    auto* ui = BattleUICtrl::Instance();
    // There is one bar on the screen, and it belongs to the current player.
    if (!ui || !parentUnit_->isCurrentPlayer()) return;
    const UnitMoveCtrl* move = parentUnit_->MoveCtrl();
    ui->StBar()->setRation(getStaminaRatio(), move && move->isEnableStepMove(), OverHeat);
}

void UnitMainCtrl::updateBuffParams() {
    // Reads and clears the flag in one go, so the sums are done once for each change.
    if (!std::exchange(IsBuffParamDirty, false)) return;
    const auto& weight = parentUnit_->getBattleParam()->buffParams->weightParams;
    // Starts from the base value, so repeated calls do not pile up: 4 seconds with -0.25 give 3
    // each time.
    staminaRecoverSec_ = staminaBaseRecoverSec_ + staminaBaseRecoverSec_ * weight.weightDivisionStaminaRecoverSecPct;
    // updateStamina() divides by this. Zero would break the division and a negative value would
    // drain the bar.
    if (staminaRecoverSec_ <= 0) staminaRecoverSec_ = 0.0001f;
    // Needs no lower limit, since updateStamina() takes a wait of 0 or less as over.
    staminaRecoverWait_ =
        staminaBaseRecoverWait_ + staminaBaseRecoverWait_ * weight.weightDivisionStaminaRecoverWaitPct;
}

// --- turns with the others

void UnitMainCtrl::readySetReserve() {
    // She steps back but is still to be seen: the animation plays with control off, and
    // setReserve() is what hides her.
    UnitBase& unit = *parentUnit_;
    if (!Supporter) isAutomatic_ = false;
    // Reaching 0 would give her control back through updateCharaChange(). setFront() sets the
    // normal wait again.
    charaChangeWaitSec_ = 999; // she never gets so far
    if (unit.SkillCtrl()) unit.SkillCtrl()->onCurrentPlayerExit();
    if (unit.AvatarCtrl()) unit.AvatarCtrl()->requestAnim({std::string(UnitAnimId::CHANGE_BACK_ID), true});
    if (unit.MoveCtrl()) unit.MoveCtrl()->resetMove();
    // As a change, so her target stays for the next character to copy.
    disableCtrl(true, false);
}

void UnitMainCtrl::setReserve(bool isImmediate) {
    UnitBase& unit = *parentUnit_;
    Reserve = true;
    if (unit.BadStatusCtrl()) unit.BadStatusCtrl()->onCurrentUnitReserve();
    // SkillCtrl and BadStatusCtrl are left out on purpose of the state they carry: they stay
    // enabled in reserve.
    enableAll(false, this, unit.LockCtrl(), unit.LookAtCtrl(), unit.ActionCtrl(), unit.ChargeCtrl(), unit.MoveCtrl(),
              unit.AvatarCtrl());
    // Played before the avatar is hidden, at her centre.
    if (!isImmediate) playExitEffect();
    if (unit.AvatarCtrl()) unit.AvatarCtrl()->setActiveAvatarObj(false);
    onBarrier(0);
    resetTimerBodyCollider();
}

void UnitMainCtrl::setFront(UnitBase* prevUnit, bool isImmediate) {
    Reserve = false;
    resetStamina(1);
    // Has to come before the wait is of use: without this component enabled, update() would not
    // count it down.
    setEnableUnitComponents(true);
    if (prevUnit) takePlaceOf(*prevUnit, isImmediate);
    charaChangeAuthSec_ = charaChangeAuthSecMax_;
    charaChangeWaitSec_ = charaChangeWaitSecMax_;
    // She stands in place but cannot act yet. enableCtrl() follows when the wait set above is
    // over.
    disableCtrl(true, false);
}

void UnitMainCtrl::takePlaceOf(UnitBase& prevUnit, bool isImmediate) {
    UnitBase& unit = *parentUnit_;
    if (UnitMoveCtrl* move = unit.MoveCtrl()) {
        // Whatever movement she had from her last turn is ended before she is put in the new
        // place.
        move->finishMove();
        move->resetMove();
        move->resetEventMove();
    }
    if (unit.AvatarCtrl()) {
        unit.AvatarCtrl()->setActiveAvatarObj(true);
        unit.AvatarCtrl()->requestAnimDirect({std::string(UnitAnimId::CHANGE_FOR_ID), true});
    }
    // Target and view are handed over, so the change does not turn her away from the fight.
    if (unit.LockCtrl() && prevUnit.LockCtrl()) unit.LockCtrl()->copyTarget(*prevUnit.LockCtrl());
    if (unit.LookAtCtrl() && prevUnit.LookAtCtrl()) unit.LookAtCtrl()->setLookAt(prevUnit.LookAtCtrl()->getLookAt());
    if (unit.SkillCtrl()) unit.SkillCtrl()->onReservePlayerEnter();
    if (unit.BadStatusCtrl()) unit.BadStatusCtrl()->onReserveUnitEnter();
    transform()->setPlace(prevUnit.transform()->position(), prevUnit.transform()->rotation());
    // An immediate change has neither the effect nor the time without a body collider.
    if (isImmediate) return;
    playAppearEffect();
    setDisableBodyCollider(charaChangeInvTime_);
}

void UnitMainCtrl::updateCharaChange() {
    const WaveManager* waves = WaveManager::Instance();
    // After a cleared battle both timers stand still, and no change gives control back.
    if (waves && waves->IsClearedBattle()) return;
    charaChangeAuthSec_ = std::max(0.f, charaChangeAuthSec_ - AppTime::DeltaTime());
    // Leaves when there is nothing to wait for; otherwise enableCtrl() would run in each frame.
    if (charaChangeWaitSec_ <= 0) return;
    charaChangeWaitSec_ = std::max(0.f, charaChangeWaitSec_ - AppTime::DeltaTime());
    // The comparison with 0 is exact because max() has cut the value off there. It holds for the
    // one frame in which the wait ends.
    if (charaChangeWaitSec_ == 0 && Battle::isFighting()) enableCtrl(false, true);
}

void UnitMainCtrl::instantlyChangePlayer() {
    // Starts the short time if none is running; one under way is left alone.
    if (charaChangeAuthSec_ == 0) charaChangeAuthSec_ = 0.1f;
    // Not 0: updateCharaChange() would leave early and never call enableCtrl(). The little that
    // remains lets the next frames finish the change properly.
    if (charaChangeWaitSec_ > 0) charaChangeWaitSec_ = 0.01f;
}
float UnitMainCtrl::charaChangeAuthRation() const {
    // Goes from 0 to 1 as the time runs out: with 0.5 of 2 seconds left it is 0.75.
    return 1 - std::max(0.f, charaChangeAuthSec_ / charaChangeAuthSecMax_);
}

void UnitMainCtrl::playAppearEffect() { start(playAppearEffectNextFrame()); }
engine::Routine UnitMainCtrl::playAppearEffectNextFrame() {
    // A frame later, her centre is read after takePlaceOf() has moved her.
    co_await engine::nextFrame();
    playExitEffect();
}
void UnitMainCtrl::playExitEffect() {
    // The same effect serves for coming and going.
    if (auto* effects = EffectManager::Instance())
        effects->playOneShot("eff1_1022_01", nullptr, parentUnit_->getCenter(), {}, Vector3::one() * 2);
}

// --- from area to area

void UnitMainCtrl::breakSkillEffects(bool isVisualOn) {
    if (UnitSkillCtrl* skill = parentUnit_->SkillCtrl()) {
        skill->breakEffect();
        // Breaking stops what is running; the flag decides whether the visuals go on updating
        // afterwards. It is off at the end of an area and on again in resetAreaChange().
        skill->VisualEffector().IsEnableUpdate = isVisualOn;
    }
}

void UnitMainCtrl::onClearArea() {
    if (!parentUnit_) return;
    const AreaManager* area = Battle::Instance() ? Battle::Instance()->AreaMan() : nullptr;
    // During the slow effect the skill effects stay for now; onFinishAreaEnd() breaks them.
    if (!area || !area->IsExecSlowEffect()) breakSkillEffects(false);
    if (parentUnit_->BadStatusCtrl()) parentUnit_->BadStatusCtrl()->reset();
    if (supportCtrl_) supportCtrl_->abort(true);
    if (parentUnit_->MoveCtrl()) parentUnit_->MoveCtrl()->resetEffect();
}

void UnitMainCtrl::onFinishAreaEnd() {
    if (!parentUnit_) return;
    breakSkillEffects(false);
    invincibleCount_ = 0;
    setEnableInvincibleCount(false, true);
    resetTimerBodyCollider();
}

void UnitMainCtrl::resetGameRetry() {
    if (!parentUnit_) return;
    UnitBase& unit = *parentUnit_;
    unit.EnableDamage(!Receiver); // a fallen boss has protected her
    resetStamina(1);
    if (unit.BadStatusCtrl()) {
        unit.BadStatusCtrl()->reset();
        unit.BadStatusCtrl()->resetActivateThreshold();
    }
    if (unit.SkillCtrl()) unit.SkillCtrl()->onRetryReset();
    if (unit.AvatarCtrl()) unit.AvatarCtrl()->IsResetOptionPartsNextUpdate = true;
    // The living are healed and the fallen brought back, so the retry starts with her alive either
    // way.
    unit.isAlive ? unit.recoverHitPoint() : unit.resurrection();
    resetAddDamageAbsorb();
    // This also drops a change still waiting: at 0 updateCharaChange() leaves before it reaches
    // enableCtrl().
    charaChangeWaitSec_ = charaChangeAuthSec_ = 0;
    if (supportCtrl_) supportCtrl_->forceAbort();
    IsExecResurrect = false;
    if (unit.MoveCtrl()) unit.MoveCtrl()->resetEffect();
    resetTimerBodyCollider();
    // Done at once and not left to the next update(), so the old armour and collider state does
    // not last into the retry.
    updateSuperArmor();
    updateBodyCollider();
    unit.resetBattleCount();
}

void UnitMainCtrl::resetAreaChange() {
    if (!parentUnit_) return;
    UnitBase& unit = *parentUnit_;
    unit.EnableDamage(!Receiver); // a fallen boss has protected her
    // Comes before the resurrection below, and skips the fallen: who is brought back there gets no
    // recovery on top.
    recoverHpAreaChange(areaChangeRecoverHpRatio_, areaChangeRecoverHpRatioFloor_);
    resetStamina(1);
    if (unit.BadStatusCtrl()) unit.BadStatusCtrl()->reset();
    breakSkillEffects(true);
    // Online, the Receivers and the character in front are brought back. Offline, the fallen stay
    // as they are.
    if (Battle::isOnline() && !unit.isAlive && (Receiver || (!Reserve && !Supporter))) unit.resurrection();
    unit.refreshHitPointBar();
    charaChangeWaitSec_ = charaChangeAuthSec_ = 0;
    IsExecResurrect = false;
    if (unit.MoveCtrl()) unit.MoveCtrl()->resetEffect();
}

void UnitMainCtrl::recoverHpAreaChange(float ratio, float lowerRatio) {
    UnitBase& unit = *parentUnit_;
    if (!unit.isAlive) return;
    unit.recoverHitPoint(ratio);
    // A floor after the healing: at 0.3 with a floor of 0.5 she is set to 0.5, while at 0.6 she
    // keeps what she has.
    if (unit.getHitPointRatio() <= lowerRatio) unit.resetHitPoint(lowerRatio);
    unit.refreshHitPointBar();
}
