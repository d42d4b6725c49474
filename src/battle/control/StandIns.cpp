// Bodies for what is still to come in this room, so that others can call it.
#pragma clang diagnostic ignored "-Wunused-private-field" // until the bodies have come
#include "battle/control/BarrierEffectCtrl.h"
#include "battle/control/CircleHitEffectCtrl.h"
#include "battle/control/MouseCtrl.h"
#include "battle/control/PlayerActionCtrl.h"
#include "battle/control/ShieldCtrl.h"
#include "battle/control/UnitAvatarCtrl.h"
#include "battle/control/UnitChargeCtrl.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/control/UnitLookAtCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/control/UnitMoveCtrl.h"
#include "battle/control/UnitSupportCtrl.h"
#include "battle/control/UnitTransAmCtrl.h"
#include "battle/control/UnitTutorialCtrl.h"
#include "engine/Routine.h"

// These lines stand at global scope, so ShieldCtrl has to be named with its namespace while the
// other nine classes need no prefix.
COMPONENT(MouseCtrl)
COMPONENT(PlayerActionCtrl)
COMPONENT(UnitAvatarCtrl)
COMPONENT(UnitChargeCtrl)
COMPONENT(UnitLockCtrl)
COMPONENT(UnitLookAtCtrl)
COMPONENT(UnitMainCtrl)
COMPONENT(UnitMoveCtrl)
COMPONENT(UnitTutorialCtrl)
COMPONENT(UnitCtrl::ShieldCtrl)

struct UnitChargeCtrl::Events {};
// Events and this class are completed here, ahead of the defaulted constructor and destructor of
// UnitChargeCtrl further down. Keep that order: a member that owns one of these types can be
// destroyed only where the type is complete.
class UnitChargeCtrl::ChargeEffectCtrl {};

// A destructor defaulted here still destroys all the members; it is just generated in this file,
// where the included headers can supply the member types.
UnitCtrl::BarrierEffectCtrl::~BarrierEffectCtrl() = default;
// Neither effect pointer is read or stored, so null is accepted and ownership stays with the
// caller. Times needs no prefix because parameter names are looked up inside the class once the
// qualified method name has been read.
void UnitCtrl::BarrierEffectCtrl::setup(Common::EffectBody*, Common::EffectBody*, Times, float) {}
void UnitCtrl::BarrierEffectCtrl::onBarrier(float) {}
void UnitCtrl::BarrierEffectCtrl::update() {}
void UnitCtrl::BarrierEffectCtrl::Dispose() {}
// The four state methods ignore the signal and return a value-initialised int, so an input of 3
// gives 0, as does an input of 0.
auto UnitCtrl::BarrierEffectCtrl::initState(int) -> int { return {}; }
auto UnitCtrl::BarrierEffectCtrl::mainState(int) -> int { return {}; }
auto UnitCtrl::BarrierEffectCtrl::stayState(int) -> int { return {}; }
auto UnitCtrl::BarrierEffectCtrl::fadeState(int) -> int { return {}; }
void UnitCtrl::BarrierEffectCtrl::stop() {}
void UnitCtrl::BarrierEffectCtrl::light() {}
void UnitCtrl::BarrierEffectCtrl::advance() {}
// The two ratio setters neither clamp nor store their input; 1.5 and -1 are accepted alike and
// leave the object unchanged.
void UnitCtrl::BarrierEffectCtrl::setCutoffRatio(float) {}
void UnitCtrl::BarrierEffectCtrl::setAlphaRatio(float) {}
UnitCtrl::CircleHitEffectCtrl::~CircleHitEffectCtrl() = default;
// The list is taken by value, so it belongs to this call and is destroyed with it. A caller that
// still needs its own list can pass it as an lvalue and pay for a copy.
void UnitCtrl::CircleHitEffectCtrl::setup(std::vector<std::string>) {}
void UnitCtrl::CircleHitEffectCtrl::effectLoadedSetup(UnitBase*) {}
// An empty optional and a real position take the same path, since the value is not unwrapped here.
void UnitCtrl::CircleHitEffectCtrl::playEffect(std::optional<engine::Vector3>) {}
void UnitCtrl::CircleHitEffectCtrl::anomalyStopEffect() {}
void UnitCtrl::CircleHitEffectCtrl::update() {}
void UnitCtrl::CircleHitEffectCtrl::Dispose() {}
// As in BarrierEffectCtrl, the result is 0 for each signal, whichever of the four states is asked.
auto UnitCtrl::CircleHitEffectCtrl::initState(int) -> int { return {}; }
auto UnitCtrl::CircleHitEffectCtrl::waitState(int) -> int { return {}; }
auto UnitCtrl::CircleHitEffectCtrl::startState(int) -> int { return {}; }
auto UnitCtrl::CircleHitEffectCtrl::loopState(int) -> int { return {}; }
void UnitCtrl::CircleHitEffectCtrl::setAlpha(float) {}
auto MouseCtrl::isInputHid() const -> bool { return {}; }
// The vector is default-constructed, so its components are whatever the default constructor of
// Vector3 gives them. The plain and the NonScale variant therefore return the same value.
auto MouseCtrl::getSwipeVector() const -> engine::Vector3 { return {}; }
auto MouseCtrl::getSwipeVectorNonScale() const -> engine::Vector3 { return {}; }
// The arguments are not used as a range or a divisor: getSwipeRatio(5, 5) gives 0, not infinity or
// NaN.
auto MouseCtrl::getSwipeRatio(float, float) const -> float { return {}; }
auto MouseCtrl::getSwipeRatioLowerCut(float, float, float, float) const -> float { return {}; }
auto MouseCtrl::getCurrentPositionFromCenterRatio() const -> engine::Vector3 { return {}; }
void MouseCtrl::setParentUnit(UnitBase*) {}
void MouseCtrl::EmulateMode(bool) {}
// The source object is not read, so passing the object itself is harmless.
void MouseCtrl::overwritePosition(const MouseCtrl&) {}
void MouseCtrl::reset() {}
// The arguments are dropped rather than queued, so a later execEmulateQueue has nothing to run
// from this call, and clearQueue may come before or after it.
void MouseCtrl::addQueue(EmulateQueueType, float, engine::Vector2, engine::Vector2) {}
void MouseCtrl::clearQueue() {}
void MouseCtrl::emulateTap(engine::Vector2, float, bool) {}
void MouseCtrl::emulateSwipe(engine::Vector2, engine::Vector2, float, float, bool) {}
void MouseCtrl::setEmulateParam(bool, bool, engine::Vector3) {}
void MouseCtrl::MultiTouch::addEvent(int, TouchEvent) {}
void MouseCtrl::MultiTouch::update() {}
void MouseCtrl::started() {}
void MouseCtrl::eachUpdate() {}
void MouseCtrl::press() {}
void MouseCtrl::hold(float) {}
void MouseCtrl::release() {}
void MouseCtrl::clearStates() {}
void MouseCtrl::updateNormal() {}
void MouseCtrl::updateEmulate() {}
void MouseCtrl::execEmulateQueue() {}
void MouseCtrl::updateHidInputMode() {}
// Reports false without looking at the touch state, so a branch taken on true is not entered
// through this call.
auto MouseCtrl::checkTouchUI() -> bool { return {}; }
// The constructor is defaulted out of line together with the destructor because it too may have to
// destroy members, namely those already built when a later one throws. Both need complete member
// types.
PlayerActionCtrl::PlayerActionCtrl() = default;
PlayerActionCtrl::~PlayerActionCtrl() = default;
void PlayerActionCtrl::setupAttackCtrl(UnitBase*) {}
void PlayerActionCtrl::setupShotEvents(const std::string&) {}
void PlayerActionCtrl::setupExShotEvents(ExShotPart, const std::string&) {}
void PlayerActionCtrl::setupSpShotEvents(const std::string&) {}
void PlayerActionCtrl::setEquipGoodWeaponFlag(bool, bool) {}
// The shot and attack commands return nothing, so a caller cannot learn from the call itself
// whether a command was taken.
void PlayerActionCtrl::shot(ShotCommandType, bool, bool) {}
void PlayerActionCtrl::attack(bool) {}
void PlayerActionCtrl::attack(engine::Vector3, bool) {}
void PlayerActionCtrl::attackCancel(bool) {}
void PlayerActionCtrl::requestCounterCommand(int) {}
// The callback is taken by value and released unrun when the call ends, so a caller must not block
// until it fires. The overload with a leading int treats its callback in the same way.
void PlayerActionCtrl::spShot(CompleteEventCallback) {}
void PlayerActionCtrl::spShot2() {}
void PlayerActionCtrl::spShot(int, CompleteEventCallback) {}
void PlayerActionCtrl::spAttack() {}
// Calling with a string and calling without arguments choose different overloads, though both
// leave the object unchanged.
void PlayerActionCtrl::spAttack(const std::string&) {}
void PlayerActionCtrl::requestSpAltShot() {}
void PlayerActionCtrl::finishSpAltShot() {}
void PlayerActionCtrl::reset(bool) {}
void PlayerActionCtrl::resetShotCommandReserve() {}
auto PlayerActionCtrl::interruptCheckCommandReserve() -> bool { return {}; }
// The result parameter is not written, so the caller has to initialise it first and must not read
// it as an answer when false comes back.
auto PlayerActionCtrl::shotTimingCheck(ShotReserveResult&) const -> bool { return {}; }
void PlayerActionCtrl::onDamage(BulletBase*) {}
// The packet is borrowed for the length of the call and no reference to it is kept, so the sender
// may reuse it straight afterwards.
void PlayerActionCtrl::receiveActionCommand(const Common::Network::ShotCommandPacket&) {}
// The seed is not stored, so two different seeds leave the controller in the same condition.
void PlayerActionCtrl::setRandomSeed(uint32_t) {}
auto PlayerActionCtrl::isExecuteGatling() const -> bool { return {}; }
// Returns null, so check the pointer before use. The leading :: makes the lookup of the return
// type start at global scope and skip names inside the class.
auto PlayerActionCtrl::SynchronizedObject() -> ::SynchronizedObject2* { return {}; }
auto PlayerActionCtrl::isOverHeat() const -> bool { return {}; }
auto PlayerActionCtrl::isActionSpCombo() const -> bool { return {}; }
auto PlayerActionCtrl::isActionSpAltShot() const -> bool { return {}; }
auto PlayerActionCtrl::isActiveSpAltShot() const -> bool { return {}; }
auto PlayerActionCtrl::isActiveSpCombo() const -> bool { return {}; }
auto PlayerActionCtrl::isExecSpEffect() const -> bool { return {}; }
auto PlayerActionCtrl::isExecSpComboEffect() const -> bool { return {}; }
auto PlayerActionCtrl::isExecSpAltShotEffect() const -> bool { return {}; }
auto PlayerActionCtrl::isAttackRangeAssist() const -> bool { return {}; }
auto PlayerActionCtrl::isCombatRange() const -> bool { return {}; }
// The empty braces value-initialise the mode, so the answer does not follow the mode last given to
// transit.
auto PlayerActionCtrl::getUIRangeMode() const -> BattleUI::LockRangeMode { return {}; }
// Zero comes back with or without a target. Do not read it as contact with a target, and do not
// divide by it.
auto PlayerActionCtrl::getTargetDist() const -> float { return {}; }
// The result is a null pointer, not a pointer to an empty vector, so test it before asking for a
// size or an element.
auto PlayerActionCtrl::getAttackCameraParams() const -> const std::vector<float>* { return {}; }
// The raw pointer is not kept. The caller stays the owner, adding the same object twice has no
// further effect, and a matching remove call is not required.
void PlayerActionCtrl::addFunnelCtrl(FunnelCtrl*) {}
void PlayerActionCtrl::removeFunnelCtrl(FunnelCtrl*) {}
// Taking the shared_ptr by value holds one reference during the call and drops it at the end. If
// the caller moved in its last reference, the parameters are freed at that point; reactivateFunnel
// has no copy to fall back on.
void PlayerActionCtrl::backupFunnel(std::shared_ptr<FunnelBackupParams>) {}
void PlayerActionCtrl::reactivateFunnel() {}
void PlayerActionCtrl::update() {}
void PlayerActionCtrl::loaded() {}
void PlayerActionCtrl::started() {}
void PlayerActionCtrl::eachUpdate() {}
void PlayerActionCtrl::destroyed() {}
// The Fields object is left as it was passed in, so this class adds no entries to it.
void PlayerActionCtrl::fields(engine::Fields&) {}
void PlayerActionCtrl::updateActionMode() {}
// All six mode handlers share one shape, int in and int out, and give 0 for each input. They do
// not call transit, so running one leaves the mode alone.
auto PlayerActionCtrl::actionModeNone(int) -> int { return {}; }
auto PlayerActionCtrl::actionModeShoot(int) -> int { return {}; }
auto PlayerActionCtrl::actionModeAttack(int) -> int { return {}; }
auto PlayerActionCtrl::actionModeExArm(int) -> int { return {}; }
auto PlayerActionCtrl::actionModeSpCombo(int) -> int { return {}; }
auto PlayerActionCtrl::actionModeSpAltShot(int) -> int { return {}; }
void PlayerActionCtrl::transit(Mode) {}
void PlayerActionCtrl::transitionCombatMode() {}
void PlayerActionCtrl::transitionShootMode() {}
void PlayerActionCtrl::resetActionMode() {}
// Besides building the members, this applies the initialisers from the header: hit points and
// ratios start at 0 and isMainEffVisible_ starts false.
UnitCtrl::ShieldCtrl::ShieldCtrl() = default;
// The header only forward-declares types such as UnitBattleParam and EffectBody, which is a reason
// to keep this destructor out of line and not move it into the class.
UnitCtrl::ShieldCtrl::~ShieldCtrl() = default;
void UnitCtrl::ShieldCtrl::setup(UnitBase*, const std::string&) {}
// The answer is not worked out from hitPoint_: a newly built shield has 0 of 0 points and still
// reports false.
auto UnitCtrl::ShieldCtrl::IsBroken() -> bool { return {}; }
void UnitCtrl::ShieldCtrl::release() {}
// Returns false without reading the bullet or changing additionalInfo, so hitPoint_ is the same
// after the call as before it.
auto UnitCtrl::ShieldCtrl::hit(BulletBase*, AdditionalInfo&) -> bool { return {}; }
void UnitCtrl::ShieldCtrl::contactBegins(const engine::Contact&) {}
void UnitCtrl::ShieldCtrl::eachUpdate() {}
void UnitCtrl::ShieldCtrl::destroyed() {}
// Every state gives 0 whatever the signal: BROKEN, which is 3, yields 0 just as RESET, which is 5,
// does. The signals are numbered from 1, so 0 matches none of them.
auto UnitCtrl::ShieldCtrl::initState(int) -> int { return {}; }
auto UnitCtrl::ShieldCtrl::waitState(int) -> int { return {}; }
auto UnitCtrl::ShieldCtrl::protectState(int) -> int { return {}; }
auto UnitCtrl::ShieldCtrl::brokenState(int) -> int { return {}; }
// maxHitPoint_ is not set here. It keeps its starting 0, and a resetParam call after this one
// copies that 0 into hitPoint_.
void UnitCtrl::ShieldCtrl::setupParam() {}
void UnitCtrl::ShieldCtrl::createShield() {}
// isMainEffVisible_ is not updated, so it stays false even after setVisible(true).
void UnitCtrl::ShieldCtrl::setVisible(bool) {}
// damageShowSeed_ does not advance here, so repeated calls leave it at its starting 0.
void UnitCtrl::ShieldCtrl::showDamage(float, UnitBase*, BattleUI::UIDamageType) {}
void UnitCtrl::ShieldCtrl::playBulletEffect(BulletBase*, const AdditionalInfo&) {}
void StepParams::setup(const std::string&) {}
// Both parameters are const references and neither is kept, so the second may even refer to this
// same object.
void StepParams::updateBuffParams(const UnitCtrl::Skill::SkillBuffStepParams&, const StepParams&) {}
// The input does not scale the result: 2.5 gives 0 and so does -1.
auto StepParams::calcStepSize(float) const -> float { return {}; }
UnitAvatarCtrl::UnitAvatarCtrl() = default;
UnitAvatarCtrl::~UnitAvatarCtrl() = default;
// The callback is released without being called, with neither true nor false. The shared unit data
// is held for the length of the call alone, and the ObjId reference is not kept.
void UnitAvatarCtrl::setup(std::shared_ptr<UserData::Unit>, const ObjId&, std::function<void(bool)>) {}
void UnitAvatarCtrl::setActiveAvatarObj(bool) {}
// Gives null for a known and an unknown node name alike, so the caller has to check before
// following the transform.
auto UnitAvatarCtrl::getCollectNode(const std::string&) const -> engine::Transform* { return {}; }
void UnitAvatarCtrl::requestAnimDirect(AnimRequest) {}
void UnitAvatarCtrl::resetSkillAnimSetting() {}
void UnitAvatarCtrl::setMoveMotion() {}
void UnitAvatarCtrl::resetAnimSpeed() {}
// A request and an abort leave no trace of each other, so they need not be paired and may come in
// either order.
void UnitAvatarCtrl::requestHitStop(float, float) {}
void UnitAvatarCtrl::abortHitStop() {}
void UnitAvatarCtrl::requestFinishSpComboAnim() {}
void UnitAvatarCtrl::abortFinishSpComboAnim() {}
void UnitAvatarCtrl::requestFinishSpModeAnim(const std::string&, float, float) {}
void UnitAvatarCtrl::abortFinishModeAnim() {}
void UnitAvatarCtrl::enableAltShotMode(bool) {}
void UnitAvatarCtrl::resetBlendParams() {}
// An unknown animation name gives the same false as a known one. A loop that waits for the end of
// an animation needs another way out, such as a time limit.
auto UnitAvatarCtrl::isAnimEnd(const std::string&, float) const -> bool { return {}; }
auto UnitAvatarCtrl::isAnimEndCurrentState(float) const -> bool { return {}; }
auto UnitAvatarCtrl::getAnimTime(const std::string&) const -> float { return {}; }
auto UnitAvatarCtrl::getAnimTimeCurrentState() const -> float { return {}; }
// The result is 0 and not the neutral 1, so a speed of 1.5 multiplied by it becomes 0. It must not
// be used as a divisor either.
auto UnitAvatarCtrl::getAttackAnimScale() const -> float { return {}; }
void UnitAvatarCtrl::changeWeaponMode(WeaponMode, bool) {}
void UnitAvatarCtrl::setActiveLongWeapon(bool) {}
void UnitAvatarCtrl::setActiveShortWeapon(bool) {}
void UnitAvatarCtrl::setActiveSpComboWeapon(bool) {}
void UnitAvatarCtrl::setActiveSpComboParts(bool) {}
void UnitAvatarCtrl::setActiveSpComboAll(bool) {}
void UnitAvatarCtrl::weaponOpenRequest() {}
void UnitAvatarCtrl::weaponCloseRequest() {}
void UnitAvatarCtrl::setActiveEquipNode(EquipType, bool) {}
void UnitAvatarCtrl::setActiveEquipNodes(bool) {}
// The number of arguments picks the overload: with an EquipType the call names one kind of
// equipment, without it the call names none.
void UnitAvatarCtrl::setEquipScale(EquipType, float) {}
void UnitAvatarCtrl::setEquipScale(float) {}
void UnitAvatarCtrl::setCenterScale(float) {}
void UnitAvatarCtrl::changeArmOptionParts(int) {}
void UnitAvatarCtrl::changeLegOptionParts(int) {}
void UnitAvatarCtrl::resetOptionPartsState() {}
void UnitAvatarCtrl::activateSpSkill(bool) {}
// The three callbacks have the same type, so the compiler cannot notice two of them being swapped;
// their order in the call is all that tells them apart. None is run or kept here.
void UnitAvatarCtrl::setupSpSkillCallback(SpCallback, SpCallback, SpCallback) {}
void UnitAvatarCtrl::setEnableVernierTrail(CutType, bool) {}
void UnitAvatarCtrl::enableVernierTrail(CutType) {}
void UnitAvatarCtrl::disableVernierTrail() {}
// This overload takes a list where the one above takes a CutType. The list is not walked, so an
// empty one needs no special care.
void UnitAvatarCtrl::setEnableVernierTrail(const std::vector<VernierTrailType>&, bool) {}
void UnitAvatarCtrl::resetVernierTrail() {}
// Each call builds a new stream from a ready Unit value, so callers get a real stream object to
// work with. The colour and the handle are not used in building it, and the handle copy is gone
// when the call returns.
auto UnitAvatarCtrl::playShining(engine::Colour, StopHandle) -> engine::Stream<engine::Unit> {
    return engine::Stream<engine::Unit>::value({});
}
// The float here is not used for a wait: 0, 2.5 and a negative number lead to the same stream.
auto UnitAvatarCtrl::playShining(engine::Colour, float) -> engine::Stream<engine::Unit> {
    return engine::Stream<engine::Unit>::value({});
}
// Builds its own stream instead of forwarding to playShining, so a change made there does not
// reach the SpModel variants.
auto UnitAvatarCtrl::playShiningSpModel(engine::Colour, StopHandle) -> engine::Stream<engine::Unit> {
    return engine::Stream<engine::Unit>::value({});
}
auto UnitAvatarCtrl::playShiningSpModel(engine::Colour, float) -> engine::Stream<engine::Unit> {
    return engine::Stream<engine::Unit>::value({});
}
// There is just the StopHandle form in this group, without the float counterpart that the two
// groups above have.
auto UnitAvatarCtrl::playShiningSpCombo(engine::Colour, StopHandle) -> engine::Stream<engine::Unit> {
    return engine::Stream<engine::Unit>::value({});
}
void UnitAvatarCtrl::update() {}
void UnitAvatarCtrl::loaded() {}
void UnitAvatarCtrl::started() {}
void UnitAvatarCtrl::eachUpdate() {}
void UnitAvatarCtrl::destroyed() {}
void UnitAvatarCtrl::fields(engine::Fields&) {}
void UnitAvatarCtrl::updateAnim() {}
void UnitAvatarCtrl::updateAnimChange() {}
void UnitAvatarCtrl::updateAnimSpeed() {}
void UnitAvatarCtrl::updateBlendParams() {}
void UnitAvatarCtrl::updateOffset() {}
void UnitAvatarCtrl::updateWeaponAnim() {}
void UnitAvatarCtrl::updateOptionParts() {}
void UnitAvatarCtrl::play(const std::string&, bool) {}
void UnitAvatarCtrl::fade(const std::string&, float) {}
void UnitAvatarCtrl::setMoveBlend(MoveBlendMode, engine::Vector2) {}
// The vector is made afresh and does not reflect what was last passed to setMoveBlend.
auto UnitAvatarCtrl::calcBlendVector() const -> engine::Vector2 { return {}; }
void UnitAvatarCtrl::collectNodes() {}
// This can be defaulted here because both nested types were completed near the top of the file.
UnitChargeCtrl::UnitChargeCtrl() = default;
UnitChargeCtrl::~UnitChargeCtrl() = default;
void UnitChargeCtrl::setup() {}
void UnitChargeCtrl::resetChargeEffectNode(bool) {}
void UnitChargeCtrl::chargeStart() {}
// A whole number such as chargeStart(1) also lands here, converted to 1.0, because the other
// overload takes no argument.
void UnitChargeCtrl::chargeStart(float) {}
void UnitChargeCtrl::requestChargeKeep() {}
void UnitChargeCtrl::requestChargeRelease() {}
// Unlike requestChargeRelease, this reports back to the caller; the report is false even straight
// after chargeStart.
auto UnitChargeCtrl::chargeRelease() -> bool { return {}; }
void UnitChargeCtrl::EnableCharge(bool) {}
void UnitChargeCtrl::setChargeCompleteSecMax(float) {}
// Three floats in a row are told apart by position alone, and no check is made that they are in
// ascending order.
void UnitChargeCtrl::setChargeJust(float, float, float) {}
void UnitChargeCtrl::resetChargeJust() {}
void UnitChargeCtrl::setAttributeSe(uint8_t) {}
// These queries agree with one another: the half and just tests are false while both ratios are 0,
// whatever charge calls came before.
auto UnitChargeCtrl::isHalfCharge() const -> bool { return {}; }
auto UnitChargeCtrl::getChargeRatio() const -> float { return {}; }
auto UnitChargeCtrl::getChargeResetRatio() const -> float { return {}; }
auto UnitChargeCtrl::isChargeJust() const -> bool { return {}; }
// Listeners are taken by value and released unrun when the call ends, so clearEvents has none of
// them to remove. Complete and keep take a TriggerListener, the other three a Listener, so a
// handler written for one kind may not fit the other.
void UnitChargeCtrl::onChargeStart(Listener) {}
void UnitChargeCtrl::onChargeComplete(TriggerListener) {}
void UnitChargeCtrl::onChargeKeep(TriggerListener) {}
void UnitChargeCtrl::onChargeRelease(Listener) {}
void UnitChargeCtrl::onChargeReset(Listener) {}
void UnitChargeCtrl::clearEvents() {}
void UnitChargeCtrl::update() {}
void UnitChargeCtrl::loaded() {}
void UnitChargeCtrl::started() {}
void UnitChargeCtrl::eachUpdate() {}
void UnitChargeCtrl::updateBuffParams() {}
void UnitChargeCtrl::updateCharge() {}
void UnitChargeCtrl::enterState(ChargeState) {}
void UnitEventMove::requestMD(const DirectionMove&) {}
// The unit comes in as a reference, so a caller holding a pointer must check it for null before
// the call. Nothing here keeps that reference afterwards.
void UnitEventMove::requestTP(UnitBase&, const TargetMove&, bool) {}
void UnitEventMove::requestDecelEvent(DecelEventType, int, int) {}
void UnitEventMove::reset() {}
void UnitEventMove::update(UnitBase&) {}
void UnitEventMove::updateMD(UnitBase&) {}
void UnitEventMove::updateTP(UnitBase&) {}
void UnitEventMove::decelTriggerCallback(UnitBase&) {}
// Null is a normal result and has to be handled, even right after setLockTarget was given a
// target.
auto UnitLockCtrl::getLockTarget() const -> TargetBase* { return {}; }
// The return type is a reference, so it needs an object that outlives the call; returning a
// temporary would leave it dangling. The function-local static is built on first use and shared by
// all lock controllers, so its address does not tell them apart.
auto UnitLockCtrl::getLockTargetId() const -> const std::string& {
    static std::string nothing;
    return nothing;
}
void UnitLockCtrl::setLockTarget(TargetBase*, bool) {}
// A bare nullptr picks the pointer overload above, because a standard conversion ranks before
// building a std::string. A quoted literal comes here.
void UnitLockCtrl::setLockTarget(const std::string&, bool) {}
void UnitLockCtrl::setReceiveTarget(const std::string&) {}
void UnitLockCtrl::reset() {}
void UnitLockCtrl::copyTarget(const UnitLockCtrl&) {}
void UnitLockCtrl::findPlayerTargetImmediate() {}
void UnitLockCtrl::setLastTarget(engine::Vector3, float) {}
// The alias getters give the same kind of answer as the plain ones, null and 0, and do not depend
// on setLastTargetAlias or setTargetDelay.
auto UnitLockCtrl::getLockTargetAlias() const -> TargetBase* { return {}; }
auto UnitLockCtrl::getLastTargetPositionAlias() const -> engine::Vector3 { return {}; }
auto UnitLockCtrl::getTargetDistAlias() const -> float { return {}; }
void UnitLockCtrl::setLastTargetAlias(engine::Vector3, float) {}
void UnitLockCtrl::setTargetDelay(float) {}
// The list is not measured: one with three targets gives 0, and so does an empty one.
auto UnitLockCtrl::countMultiTarget(const MultiTargets&) -> int { return {}; }
auto UnitLockCtrl::containsMultiLockTarget(const TargetBase*) const -> bool { return {}; }
void UnitLockCtrl::addMultiTarget(TargetBase*) {}
// Returned by value, so each caller owns its list and may change it freely, unlike the list from
// updateMultiTargetList.
auto UnitLockCtrl::getIgnoreMultiList() const -> Targets { return {}; }
// Hands out a mutable reference to one static list shared by all lock controllers. An entry that a
// caller adds through it is still there on the next call and is seen through other controllers
// too. The language guards the first construction against concurrent calls, but not later edits.
auto UnitLockCtrl::updateMultiTargetList() -> MultiTargets& {
    static MultiTargets nothing;
    return nothing;
}
void UnitLockCtrl::updateMultiTargetRT(int, float) {}
// Builds a new list without reading the input, so the source keeps its entries and the result does
// not depend on the lock type.
auto UnitLockCtrl::convertTargetBaseList(MultiLockType, const MultiTargets&) -> Targets { return {}; }
void UnitLockCtrl::chargeRetarget() {}
void UnitLockCtrl::changePlayerTarget() {}
void UnitLockCtrl::resetPlayerTarget() {}
void UnitLockCtrl::createTargetCursor() {}
auto UnitLockCtrl::isDestructibleSignTarget(UnitBase*) const -> bool { return {}; }
// The callback is released when this returns, so callOnChangeLockCallback has nothing to call from
// here.
void UnitLockCtrl::setOnChangeLockCallback(OnChangeLockCallback) {}
void UnitLockCtrl::callOnChangeLockCallback() {}
void UnitLockCtrl::update() {}
void UnitLockCtrl::loaded() {}
void UnitLockCtrl::started() {}
void UnitLockCtrl::eachUpdate() {}
void UnitLockCtrl::fields(engine::Fields&) {}
void UnitLockCtrl::updateCover() {}
void UnitLockCtrl::updateBuffParams() {}
void UnitLockCtrl::updateTarget() {}
void UnitLockCtrl::updateReceiveTarget() {}
void UnitLockCtrl::updateMultiLock() {}
void UnitLockCtrl::search() {}
void UnitLockCtrl::searchPlayer() {}
void UnitLockCtrl::searchFriend() {}
void UnitLockCtrl::searchEnemy() {}
// Null stands for no target found. It is the result for an empty candidate list and for a filled
// one.
auto UnitLockCtrl::findMultiTarget(float, const Targets&) const -> TargetBase* { return {}; }
void UnitLookAtCtrl::setLookAt(const engine::Transform*) {}
// A bare nullptr fits this overload and the one above equally well, so a caller choosing between
// them has to give the null a type.
void UnitLookAtCtrl::setLookAt(const engine::Object*) {}
void UnitLookAtCtrl::update() {}
void UnitLookAtCtrl::loaded() {}
void UnitLookAtCtrl::eachUpdate() {}
UnitMainCtrl::UnitMainCtrl() = default;
UnitMainCtrl::~UnitMainCtrl() = default;
void UnitMainCtrl::setupFromActressId(base::Hash) {}
void UnitMainCtrl::setupDivisionSetting(const BattleDivisionSetting&) {}
void UnitMainCtrl::setSupporter(const std::string&, float, engine::Vector3) {}
void UnitMainCtrl::startupSetting() {}
void UnitMainCtrl::setLogic(LogicPerson*) {}
void UnitMainCtrl::setAssistMode(bool) {}
void UnitMainCtrl::onEffectLoadedSetup() {}
void UnitMainCtrl::enableCtrl(bool, bool) {}
void UnitMainCtrl::disableCtrl(bool, bool) {}
void UnitMainCtrl::setEnableUnitComponents(bool) {}
void UnitMainCtrl::setEnableInput(bool) {}
void UnitMainCtrl::setInput(bool) {}
// The getter and setter share a name and differ by argument. The setter stores nothing, so the
// getter gives false even after DisableForceCombatMode(true); the DisableTapTargetChange pair
// works alike.
auto UnitMainCtrl::DisableForceCombatMode() const -> bool { return {}; }
void UnitMainCtrl::DisableForceCombatMode(bool) {}
auto UnitMainCtrl::DisableTapTargetChange() const -> bool { return {}; }
void UnitMainCtrl::DisableTapTargetChange(bool) {}
void UnitMainCtrl::changeTarget(TargetBase*, bool) {}
// The input direction is not passed through: the result is a default-constructed vector, so a
// caller that wants its own direction must keep a copy.
auto UnitMainCtrl::calcMoveDirection(engine::Vector3) const -> engine::Vector3 { return {}; }
void UnitMainCtrl::requestMoveDash(engine::Vector3) {}
auto UnitMainCtrl::getSwipeVector() const -> engine::Vector3 { return {}; }
auto UnitMainCtrl::getSwipeVectorNonScale() const -> engine::Vector3 { return {}; }
// The command type is value-initialised, so it carries no trace of earlier input calls.
auto UnitMainCtrl::getActionCommandType() const -> ShotCommandType { return {}; }
auto UnitMainCtrl::isFlickEnd() const -> bool { return {}; }
void UnitMainCtrl::requestFreeze(float, bool) {}
void UnitMainCtrl::requestFreezeOw(float, bool) {}
void UnitMainCtrl::resetFreeze() {}
// Nothing is returned and no amount is checked, so the call neither reports a shortage nor rejects
// a negative cost.
void UnitMainCtrl::useStamina(float, float) {}
void UnitMainCtrl::useStaminaRatio(float, float) {}
void UnitMainCtrl::resetStamina(float) {}
void UnitMainCtrl::StaminaRecover(bool) {}
// Neither pointer is followed, so null is accepted for the bullet and for the unit.
void UnitMainCtrl::onAddDamage(BulletBase*, UnitBase*, float, engine::Vector3) {}
void UnitMainCtrl::setAddDamageAbsorb(float, float) {}
void UnitMainCtrl::resetResurrectParams() {}
void UnitMainCtrl::setReserve(bool) {}
void UnitMainCtrl::readySetReserve() {}
void UnitMainCtrl::setFront(UnitBase*, bool) {}
void UnitMainCtrl::instantlyChangePlayer() {}
auto UnitMainCtrl::charaChangeAuthRation() const -> float { return {}; }
void UnitMainCtrl::playAppearEffect() {}
void UnitMainCtrl::playExitEffect() {}
void UnitMainCtrl::onClearArea() {}
void UnitMainCtrl::onFinishAreaEnd() {}
void UnitMainCtrl::resetGameRetry() {}
void UnitMainCtrl::resetAreaChange() {}
void UnitMainCtrl::recoverHpAreaChange(float, float) {}
void UnitMainCtrl::enableSuperArmor(bool) {}
void UnitMainCtrl::setEnableInvincibleCount(bool, bool) {}
void UnitMainCtrl::setDisableBodyCollider(float) {}
void UnitMainCtrl::resetTimerBodyCollider() {}
void UnitMainCtrl::refreshBodyCollider(bool) {}
void UnitMainCtrl::refreshAvatarShining(bool) {}
void UnitMainCtrl::setSuperArmorEffect(bool) {}
void UnitMainCtrl::setEnableAvatarShining(bool, engine::Colour) {}
void UnitMainCtrl::setEnableAvatarSpTransAmEffect(bool, engine::Colour, TransAmEffectType) {}
// The effect type and colour are not used in building the stream; it matches the one
// UnitAvatarCtrl::playShining builds.
auto UnitMainCtrl::playSpComboEffectTransAmClone(TransAmEffectType, engine::Colour) -> engine::Stream<engine::Unit> {
    return engine::Stream<engine::Unit>::value({});
}
// This colour and the one below are both default-constructed, so they are equal and cannot be used
// to tell the two conditions apart.
auto UnitMainCtrl::SuperArmorColor() const -> engine::Colour { return {}; }
auto UnitMainCtrl::InvincibleColor() const -> engine::Colour { return {}; }
void UnitMainCtrl::onBarrier(float, std::optional<engine::Vector3>) {}
void UnitMainCtrl::update() {}
void UnitMainCtrl::loaded() {}
void UnitMainCtrl::started() {}
void UnitMainCtrl::eachUpdate() {}
void UnitMainCtrl::destroyed() {}
void UnitMainCtrl::fields(engine::Fields&) {}
void UnitMainCtrl::input() {}
// Both flick checks return false, so a caller that stops handling input once a flick was found
// goes on to its next step.
auto UnitMainCtrl::inputFlick() -> bool { return {}; }
auto UnitMainCtrl::inputFlickAssist(bool) -> bool { return {}; }
void UnitMainCtrl::inputMove() {}
void UnitMainCtrl::inputMoveAssist() {}
void UnitMainCtrl::inputAction() {}
void UnitMainCtrl::inputAttack() {}
void UnitMainCtrl::assistTargetLock() {}
void UnitMainCtrl::overwriteMasterFlick() {}
auto UnitMainCtrl::calcMoveDirectionLast(engine::Vector3) const -> engine::Vector3 { return {}; }
// There is no co_await, co_yield or co_return in the body, so this is an ordinary function that
// returns a default Routine at once, not a coroutine that suspends. The two other Routine methods
// below work the same way.
auto UnitMainCtrl::delayedAttack() -> engine::Routine { return {}; }
void UnitMainCtrl::updateFreeze() {}
void UnitMainCtrl::updateStamina() {}
void UnitMainCtrl::updateBuffParams() {}
void UnitMainCtrl::updateCharaChange() {}
void UnitMainCtrl::completeSetFront() {}
void UnitMainCtrl::updateResurrection() {}
void UnitMainCtrl::updateMultiDeadCamera() {}
void UnitMainCtrl::updateAddDamageAbsorb() {}
void UnitMainCtrl::updateSuperArmor() {}
void UnitMainCtrl::updateBodyCollider() {}
void UnitMainCtrl::updateLookAtTarget() {}
void UnitMainCtrl::updateLogic() {}
void UnitMainCtrl::updateBarrier() {}
// AdditionalInfo arrives as a pointer here, while ShieldCtrl::hit takes it by reference, so in
// this method null is a possible argument.
void UnitMainCtrl::onDamage(BulletBase*, const AdditionalInfo*, engine::Vector3, float) {}
void UnitMainCtrl::onDead(BulletBase*, engine::Vector3) {}
void UnitMainCtrl::onResurrect() {}
void UnitMainCtrl::addSkillPoint(BulletBase*, UnitBase*) {}
void UnitMainCtrl::executeDead() {}
void UnitMainCtrl::executeResurrect() {}
void UnitMainCtrl::executeResurrectOwner() {}
auto UnitMainCtrl::waitResurrectAnim() -> engine::Routine { return {}; }
auto UnitMainCtrl::playAppearEffectNextFrame() -> engine::Routine { return {}; }
void UnitMainCtrl::setEnableAvatarShiningBodyCollider(bool) {}
void UnitMainCtrl::setEnableAvatarSpComboEffect(bool) {}
void UnitMainCtrl::setEnableAvatarSpShineEffect(bool) {}
void UnitMainCtrl::playSpecialGlow(bool, engine::Colour, TransAmEffectType) {}
UnitMoveCtrl::UnitMoveCtrl() = default;
UnitMoveCtrl::~UnitMoveCtrl() = default;
void UnitMoveCtrl::setupDivisionSetting(const BattleDivisionSetting&, int, int, int) {}
void UnitMoveCtrl::requestMove(engine::Vector3, float) {}
void UnitMoveCtrl::finishMove() {}
void UnitMoveCtrl::resetMove() {}
void UnitMoveCtrl::setDashMode(bool) {}
void UnitMoveCtrl::quickTurn(engine::Vector3) {}
void UnitMoveCtrl::requestMoveReceive(engine::Vector3, engine::Vector3, float, bool) {}
void UnitMoveCtrl::setAttractionParams(float, float, engine::Vector3) {}
void UnitMoveCtrl::resetAttractionParams() {}
// Returns false, in line with isEnableStepMove below, so a caller that asks first and one that
// just requests the step reach the same answer.
auto UnitMoveCtrl::requestStepMove(engine::Vector3) -> bool { return {}; }
void UnitMoveCtrl::cancelStep() {}
auto UnitMoveCtrl::isEnableStepMove() const -> bool { return {}; }
auto UnitMoveCtrl::isEnableCancelStep() const -> bool { return {}; }
// A span is a view and does not own its numbers. None are copied or kept, so the caller's buffer
// has to live just until this returns, and an empty span is fine.
void UnitMoveCtrl::requestEventMove(int, std::span<const float>) {}
void UnitMoveCtrl::requestEventMoveTP(const UnitEventMove::TargetMove&) {}
// The two bool references are not written, so initialise them before the call. The returned vector
// is default-constructed and not the position passed in; assigning it back would replace that
// position.
auto UnitMoveCtrl::clampMoveLimitPosition(engine::Vector3, bool&, bool&) -> engine::Vector3 { return {}; }
// Gives 0 for each direction, flag and distance, so a movement multiplied by it comes to nothing:
// 3 * 0 = 0.
auto UnitMoveCtrl::calcFieldOverMoveRatio(engine::Vector3, bool, float) -> float { return {}; }
void UnitMoveCtrl::playWindTrail(engine::Colour, float) {}
void UnitMoveCtrl::stopWindTrail() {}
void UnitMoveCtrl::resetEffect() {}
void UnitMoveCtrl::update() {}
void UnitMoveCtrl::loaded() {}
void UnitMoveCtrl::started() {}
void UnitMoveCtrl::eachUpdate() {}
void UnitMoveCtrl::eachLateUpdate() {}
void UnitMoveCtrl::updateDash() {}
void UnitMoveCtrl::updateDashAssist() {}
void UnitMoveCtrl::updateMove() {}
void UnitMoveCtrl::updateStep() {}
void UnitMoveCtrl::updateStepAssist() {}
void UnitMoveCtrl::updatePosition() {}
void UnitMoveCtrl::updateBuffParams() {}
void UnitMoveCtrl::updateQuickTurn() {}
void UnitMoveCtrl::syncReceivePosition() {}
void UnitMoveCtrl::setVernierAnim(engine::Vector3, bool) {}
void UnitMoveCtrl::resetVernierAnim() {}
void UnitMoveCtrl::playStepTrail(bool) {}
auto UnitMoveCtrl::calcMoveVector() const -> engine::Vector3 { return {}; }
auto UnitMoveCtrl::calcAttraction() -> engine::Vector3 { return {}; }
// The vector is an in-out parameter and comes back unchanged, so the caller goes on with the value
// it passed in.
void UnitMoveCtrl::checkMoveLimit(engine::Vector3&) {}
void UnitMoveCtrl::playFieldLimitEffect(engine::Vector3, engine::Quaternion, bool, bool) {}
// Neither input vector is returned: the height and the horizontal part both come from a
// default-constructed Vector3.
auto UnitMoveCtrl::adjustYForLockTargetIfNeeded(engine::Vector3, engine::Vector3) const -> engine::Vector3 {
    return {};
}
void UnitSupportCtrl::setup(UnitBase*, const SetupInfo&) {}
// The argument types keep the two setups apart; this one takes no owner and does not call the
// other.
void UnitSupportCtrl::setup(float, int) {}
void UnitSupportCtrl::start() {}
void UnitSupportCtrl::startResidentSupport() {}
void UnitSupportCtrl::abort(bool) {}
void UnitSupportCtrl::forceAbort() {}
// As the return type is a reference, the object has to outlive the call. One static SupportInfo
// serves all instances, and the const keeps callers from changing it for one another.
auto UnitSupportCtrl::getSupportInfo() -> const SupportInfo& {
    static SupportInfo nothing;
    return nothing;
}
// The five phases return 0 for each input and touch no state, so the order in which they are
// called makes no difference.
auto UnitSupportCtrl::phaseReady(int) -> int { return {}; }
auto UnitSupportCtrl::phaseStart(int) -> int { return {}; }
auto UnitSupportCtrl::phaseActive(int) -> int { return {}; }
auto UnitSupportCtrl::phaseEnd(int) -> int { return {}; }
auto UnitSupportCtrl::phaseAbort(int) -> int { return {}; }
void UnitSupportCtrl::transitPhaseReady() {}
void UnitSupportCtrl::enter() {}
// The provider pointer is not stored, so its lifetime does not have to match that of this object.
void UnitTransAmCtrl::setup(Common::Avatar::MirelAvatarProvider*) {}
// Needs no earlier setup call, since the stream is built without the provider.
auto UnitTransAmCtrl::play(engine::Colour, StopHandle) -> engine::Stream<engine::Unit> {
    return engine::Stream<engine::Unit>::value({});
}
void UnitTransAmCtrl::Dispose() {}
void UnitTutorialCtrl::setParentUnit(UnitBase*) {}
void UnitTutorialCtrl::activateShotFlag(int) {}
void UnitTutorialCtrl::progressActivateTime(MissionType, float) {}
void UnitTutorialCtrl::resetActivateTime(MissionType) {}
// The answer is false for each mission type and does not change with the time handed to
// progressActivateTime.
auto UnitTutorialCtrl::isComplete(MissionType) const -> bool { return {}; }
void UnitTutorialCtrl::setConstraintFlag(ConstraintType, bool) {}
// Adding a constraint and removing one, told apart by the bool, both leave the list as it was, so
// repeated calls do not build up duplicates.
void UnitTutorialCtrl::updateConstraintList(ConstraintType, bool) {}
void UnitTutorialCtrl::resetConstraint() {}
void UnitTutorialCtrl::setPermitShotCommand(int) {}
void UnitTutorialCtrl::setPermitChargeShot() {}
void UnitTutorialCtrl::resetPermitShotCommand() {}
// The flag is not stored, so the last of several calls has no more weight than the first;
// enableDead treats its flag in the same way.
void UnitTutorialCtrl::enableDamage(bool) {}
void UnitTutorialCtrl::enableDead(bool) {}
