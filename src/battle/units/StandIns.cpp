// Bodies for what is still to come in this room, so that others can call it.
#pragma clang diagnostic ignored "-Wunused-private-field" // until the bodies have come
#include "battle/enemies/LogicPerson.h"
#include "battle/enemies/UnitActionData.h"
#include "battle/enemies/UnitActionOrderParamCache.h"
#include "battle/units/BattleLockonInterestService.h"
#include "battle/units/BattleLockonTargetInfo.h"
#include "battle/units/BattleParamEn.h"
#include "battle/units/BulletAttackParams.h"
#include "battle/units/DecoyManager.h"
#include "battle/units/UnitAnimId.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitBattleParam.h"
#include "battle/units/UnitJudgeWorkCacheData.h"
#include "battle/units/UnitManager.h"
#include "engine/Stream.h"
#include "engine/Transform.h"

COMPONENT(TargetBase)
COMPONENT(UnitBase)
COMPONENT(UnitManager)

struct UnitBase::NodeCache {};

void BattleLockonInterestService::loadAll() {}
// An unknown key gives a default Interest just as a known one does, so the result does not tell
// whether there was an entry. getOrDefaultWithError gives the same and reports nothing.
auto BattleLockonInterestService::find(base::Hash) const -> Interest { return {}; }
auto BattleLockonInterestService::getOrDefaultWithError(const std::string&) const -> Interest { return {}; }
// The key does not depend on the arguments: two different names get the same default hash, so it
// can't tell items apart.
auto BattleLockonInterestService::createInterestItemKey(const std::string&, int) -> base::Hash { return {}; }
BattleLockonTargetInfo::BattleLockonTargetInfo(TargetBase*, float) {}
auto BattleLockonTargetInfo::getAttributeSecond(const UnitBase*) -> uint8_t { return {}; }
// The other attack is not read, so null does no harm here, and this one keeps its own values.
void BulletAttackParams::copyParam(const BulletAttackParams*) {}
// The three setups leave the fields alone. A fresh object stays at the defaults of the header: a
// shot with damageRatio 2 still ends up with ratio 1 and atk 0.
void BulletAttackParams::setupBulletAttackParams(const Shot&, const UnitAttackParams&, const SkillBuffParams*, float) {}
void BulletAttackParams::setupBulletAttackParams(const Shot&, const UnitAttackParams&, const WeaponAttackParams&,
                                                 const SkillBuffParams*) {}
void BulletAttackParams::setupBulletAttackParams(const Shot&, const EnemyAttackParams&, uint8_t,
                                                 const SkillBuffParams*) {}
void BulletAttackParams::addingBuffParam(const SkillBuffParams*, bool) {}
// Gives 0 and not defaultPoint: a call with 5 as the default brings 0 as well.
auto BulletAttackParams::getBaseSPpoint(WeaponPart, const SkillBuffParams*, float) -> float { return {}; }
// false means melee, also where defaultFlag was true.
auto BulletAttackParams::attackParamSwitch(AttackParamType, bool) -> bool { return {}; }
// 0 is the answer for a refused decoy, so a caller that checks the id goes on as if the owner had
// no room left. The target gets no id.
auto DecoyManager::addDecoy(UnitBase*, TargetBase*) -> int { return {}; }
void DecoyManager::removeDecoy(UnitBase*, int, TargetBase*) {}
auto DecoyManager::findDecoy(UnitBase*) const -> TargetBase* { return {}; }
auto DecoyManager::getDecoy(int) const -> TargetBase* { return {}; }
// Appends nothing and does not clear, so what the caller had in the list stays there.
void DecoyManager::dumpDecoyTargets(std::vector<engine::Ref<TargetBase>>&) const {}
auto DecoyManager::emitDecoyId(UnitBase*) -> int { return {}; }
auto DecoyManager::getDecoyOwnerHash(int) const -> int { return {}; }
void DecoyManager::sendDecoyPacket() {}
void DecoyManager::receiveDecoyPacket(std::span<const Common::Network::DecoyCommandPacket>) {}
GenerateGroupInfo::GenerateGroupInfo() = default;
// Neither stores its arguments nor calls setup: built with level 30, the object still says level
// 1, and enemyId is "", which means that nobody comes.
GenerateGroupInfo::GenerateGroupInfo(base::Hash, int, int) {}
// The group is not kept. The parameter gives up its share of it when the call is over, and the
// member stays null.
GenerateGroupInfo::GenerateGroupInfo(std::shared_ptr<WaveGroup>, int, int) {}
// false is the answer for a row without an enemy, which fits the enemyId that is left as it was.
auto GenerateGroupInfo::setup(base::Hash, int, int) -> bool { return {}; }
void TargetBase::set(UnitBase*, engine::Transform*, int) {}
void TargetBase::set(UnitBase*, engine::Transform*, float, int) {}
void TargetBase::setDecoyId(int) {}
void TargetBase::updateInnerCamera(engine::Camera&) {}
void TargetBase::updateHide(engine::Vector3, engine::LayerMask, std::span<engine::RayHit>, bool) {}
auto TargetBase::isSameParent(const engine::Transform*) const -> bool { return {}; }
void TargetBase::fields(engine::Fields&) {}
void UnitAttackParams::setup(const UserData::LvData&) {}
void WeaponAttackParams::setup(WeaponPart, const UserData::LvData&) {}
// The enumerator with the value 0, whichever part is asked for.
auto WeaponAttackParams::getPartAttackParamType(WeaponPart) -> AttackParamType { return {}; }
void WeaponAttackParamSet::setup(Part, const WeaponAttackParams&) {}
void WeaponAttackParamSet::setup(Part, const UserData::LvData&) {}
void WeaponAttackParamSet::setup(Part, const UserData::Wep&) {}
void WeaponAttackParamSet::setup(Part, const UserData::Equip&) {}
// getMaxHitPoint reads through battleParam_ without a test, so the object has to be there from the
// start.
UnitBase::UnitBase() : battleParam_(std::make_shared<UnitBattleParam>()) {}
// Defaulted here, where UnitJudgeWorkCacheData is a complete type: a unique_ptr can't destroy what
// it only knows by a forward declaration.
UnitBase::~UnitBase() = default;
// Both this and isEnemyActress say no, so a unit belongs to neither side. Code that takes "not an
// enemy" for "player", as sideOf does for decoys, lands on Player.
auto UnitBase::isPlayerActress() const -> bool { return {}; }
auto UnitBase::isEnemyActress() const -> bool { return {}; }
auto UnitBase::isFunnel() const -> bool { return {}; }
auto UnitBase::isCurrentPlayer() const -> bool { return {}; }
void UnitBase::setLinkUnit(UnitBase*) {}
// A unit is its own root and its own owner, so callers may use both results without a null test.
// Whoever climbs from owner to owner has to stop when the unit comes back itself, because null
// does not come.
UnitBase* UnitBase::getLinkRoot() { return this; }
UnitBase* UnitBase::getOwnerUnit() { return this; }
auto UnitBase::getHitGroupId() -> int { return {}; }
auto UnitBase::isOwner() -> bool { return {}; }
void UnitBase::TutorialCtrl(UnitTutorialCtrl*) {}
// The leading :: is needed, since inside the class the plain name finds this method and not the
// type. With null, the decoy packets pass over the unit.
auto UnitBase::FunnelCtrl() -> ::FunnelCtrl* { return {}; }
// Built on the first call and kept, so later calls give the same object and a reference to it can
// be held while the unit lives. It is made from *this and belongs to this unit alone.
UnitCtrl::UnitJudgeWorkCacheData& UnitBase::JudgeWorkData() {
    if (!judgeWorkCacheData_) judgeWorkCacheData_ = std::make_unique<UnitCtrl::UnitJudgeWorkCacheData>(*this);
    return *judgeWorkCacheData_;
}
void UnitBase::setMouseCtrl(MouseCtrl*) {}
auto UnitBase::getActiveMouseCtrl() -> MouseCtrl* { return {}; }
void UnitBase::setupTutorialComponent() {}
void UnitBase::destroyUnusedComponentEnemy() {}
auto UnitBase::isActionRestrict() const -> bool { return {}; }
void UnitBase::activateSkill() {}
void UnitBase::updateComponents() {}
// The params passed in are let go on return. battleParam_ stays the object that the constructor
// made, so it does not become null here, even if null is passed.
void UnitBase::setBattleParam(std::shared_ptr<UnitBattleParam>) {}
void UnitBase::setBattleParam(const BattleParamEn&) {}
void UnitBase::setBadStatusResist(const std::string&) {}
// 0 whatever the hit points are, so a test such as ratio < 0.3 comes out true even for an unhurt
// unit.
auto UnitBase::getHitPointRatio() const -> float { return {}; }
// Not in step with getHitPointRatio: this one reads the real field of battleParam_.
float UnitBase::getMaxHitPoint() const { return battleParam_->maxHitPoint; }
auto UnitBase::getChargeHitPoint() const -> float { return {}; }
void UnitBase::recoverHitPoint() {}
void UnitBase::recoverHitPoint(int) {}
void UnitBase::recoverHitPoint(float) {}
void UnitBase::resetHitPoint() {}
void UnitBase::resetHitPoint(float) {}
void UnitBase::refreshHitPointBar() {}
void UnitBase::debugAutoRecoverIfNeeded() {}
void UnitBase::EnableBulletDamage(bool) {}
auto UnitBase::EnableDeadTutorial() const -> bool { return {}; }
void UnitBase::setCenter(engine::Transform*) {}
void UnitBase::setCenter(const std::string&) {}
// Follows the unit's own transform. A node given to setCenter has no influence on it.
engine::Vector3 UnitBase::getCenter() const { return transform()->position(); }
// A speed multiplied by this becomes 0: 5 * 0 = 0.
auto UnitBase::getMoveScale() const -> float { return {}; }
void UnitBase::setBodyCollider(engine::Transform*, float) {}
void UnitBase::setEnableBodyCollider(bool) {}
void UnitBase::setPushCollider(engine::Transform*, float) {}
void UnitBase::setTargetBase(const std::vector<std::string>&) {}
void UnitBase::setTargetBase(const std::vector<std::string>&, const std::vector<float>&) {}
void UnitBase::setTargetBase(engine::Transform*) {}
auto UnitBase::containsTargetBase(const TargetBase*) const -> bool { return {}; }
auto UnitBase::HasInnerCameraTarget() const -> bool { return {}; }
void UnitBase::setupNodeCache() {}
void UnitBase::registryNode(const std::string&) {}
void UnitBase::registryNode(const std::vector<std::string>&) {}
// null for each name, also for one that was passed to registryNode before, so the result has to be
// tested before use.
auto UnitBase::getCacheNode(const std::string&) -> engine::Transform* { return {}; }
// Reports no hit and leaves the AdditionalInfo as the caller filled it, although it comes by a
// reference that could be written to.
auto UnitBase::hit(BulletBase*, AdditionalInfo&) -> bool { return {}; }
// The damage calls report false and take off no hit points, so none of them leads on to
// onDeadUnit.
auto UnitBase::addDamage(const Damage&) -> bool { return {}; }
auto UnitBase::addLinkDamage(const Damage&) -> bool { return {}; }
auto UnitBase::basicAddDamage(float) -> bool { return {}; }
void UnitBase::onDeadUnit(BulletBase*, engine::Vector3) {}
void UnitBase::resurrection() {}
void UnitBase::showDamage(float, BulletBase*, BattleUI::ResistType, std::optional<uint8_t>, engine::Transform*) {}
void UnitBase::emitDamageValue(const DamageValue&) {}
auto UnitBase::isShowDamage(const UnitBase*) const -> bool { return {}; }
void UnitBase::showRecoveryValue(float, UnitBase*) {}
void UnitBase::playDamageGlitchFxByDamage(float) {}
void UnitBase::playHitEffect(const std::string&, engine::Vector3, engine::Vector3, engine::Quaternion,
                             engine::Vector3) {}
auto UnitBase::calcWorldPosFromCameraPosOffsetVector(engine::Vector3, float) const -> engine::Vector3 { return {}; }
auto UnitBase::isHitBulletLog(float, BulletBase*) const -> bool { return {}; }
auto UnitBase::checkEndureDeathSkill() const -> bool { return {}; }
void UnitBase::endEndureDeathSkill() {}
void UnitBase::execKnockBack(BulletBase*, const AdditionalInfo&) {}
void UnitBase::execAttraction(BulletBase*, const AdditionalInfo&) {}
void UnitBase::setKnockBackParams(float, engine::Vector3, bool) {}
void UnitBase::resetKnockBackParams() {}
void UnitBase::setAttractionParams(float, float, engine::Vector3) {}
// The vector that comes back is a default one and not the argument, even if that was level
// already.
auto UnitBase::horizontalizeIfNeeded(engine::Vector3, float) -> engine::Vector3 { return {}; }
void UnitBase::addCollidedAngleCheckTarget(std::shared_ptr<CollidedAngleCheckData>) {}
void UnitBase::removeCollidedAngleCheckTarget(const std::shared_ptr<CollidedAngleCheckData>&) {}
auto UnitBase::checkCollidedAngle(engine::Vector3) const -> bool { return {}; }
void UnitBase::addAimBullet(BulletBase*) {}
void UnitBase::addHitBullet(BulletBase*) {}
void UnitBase::setShortWepAttribute(int, int) {}
void UnitBase::setLongWepAttribute(int, int) {}
void UnitBase::setWepAttribute(bool, int, int) {}
void UnitBase::resetBattleCount() {}
// The handle is 0 for each sound, so two sounds can't be told apart by it. stopSE takes it by
// reference but does not change it.
auto UnitBase::playSE(const std::string&, bool) -> int { return {}; }
auto UnitBase::playSE(base::Hash, bool) -> int { return {}; }
void UnitBase::stopSE(int&) {}
void UnitBase::loaded() {}
void UnitBase::started() {}
void UnitBase::eachUpdate() {}
void UnitBase::destroyed() {}
void UnitBase::fields(engine::Fields&) {}
void UnitBase::onHit(const engine::Contact&) {}
void UnitBase::onHitBullet(const engine::Contact&, const CollisionAttribute&) {}
void UnitBase::onHitPushBack(const engine::Contact&) {}
auto UnitBase::getAnchorForCheckCollidedAngle() const -> engine::Transform* { return {}; }
void UnitBase::updateKnockBack() {}
// No target is made. Callers must be ready for null before they pass the result on, for example to
// addDecoy, which refuses null.
auto UnitBase::addTarget(engine::Transform*) -> TargetBase* { return {}; }
// An empty optional, so has_value has to be asked before the resist is read.
auto UnitBattleParam::WeaponTypeResist::createWeaponTypeResist(bool, uint8_t, float)
    -> std::optional<WeaponTypeResist> {
    return {};
}
// What is added is not kept: after Add(1, 50) Damage() is still 0.
void UnitBattleParam::DamageDetail::Add(int, float) {}
auto UnitBattleParam::DamageDetail::Damage() const -> float { return {}; }
UnitBattleParam::UnitBattleParam() = default;
UnitBattleParam::~UnitBattleParam() = default;
// Leaves maxHitPoint at its initial value, and so also what UnitBase::getMaxHitPoint gives.
void UnitBattleParam::setup(const ::BattleParamEn&, int) {}
void UnitBattleParam::calcFixedParams() {}
// No attack does damage here: atk 100 with ratio 2 comes to 0. calcExpectedDamage agrees with it,
// so a forecast and the real hit don't differ.
auto UnitBattleParam::calcDamage(const ::BulletAttackParams&, float, const AdditionalInfo&) const -> float {
    return {};
}
auto UnitBattleParam::calcExpectedDamage(const ::BulletAttackParams&, const AdditionalInfo&) const -> float {
    return {};
}
auto UnitBattleParam::calcDamageDetail(const ::BulletAttackParams&) const -> DamageDetail { return {}; }
auto UnitBattleParam::getRegistTotalValue(const ::BulletAttackParams&) const -> float { return {}; }
auto UnitBattleParam::calcWeaponTypeResistDamage(float, uint8_t, const Resist&) const -> float { return {}; }
auto UnitBattleParam::calcAttackAvailability(const UnitBase*, WeaponPart, bool, const AttributeValues&,
                                             const Resist&) const -> Availability {
    return {};
}
auto UnitBattleParam::getFirstAttackValue(const UnitBase&, WeaponPart, bool, uint8_t&) const -> float { return {}; }
auto UnitBattleParam::getSecondAttackValue(const UnitBase&, WeaponPart, bool, uint8_t, const AttributeValues*) const
    -> float {
    return {};
}
auto UnitBattleParam::calcAttackAvailability(const ::BulletAttackParams*, const AttributeValues*, const Resist&,
                                             const Resist&) -> float {
    return {};
}
auto UnitBattleParam::getSecondAttackValue(const ::BulletAttackParams&, const AttributeValues*) -> float { return {}; }
// Gives 0 and does not hand the first argument through when both spans are empty, so the result
// replaces a damage value and is no addition to it.
auto UnitBattleParam::calcSkillFinallyAttributeDamage(float, uint8_t, std::span<const float>, std::span<const float>)
    -> float {
    return {};
}
// Draws no random number. As a factor it makes the whole product 0, where a neutral one would be
// 1.
auto UnitBattleParam::getRandomRatio() -> float { return {}; }
auto UnitBattleParam::calcDamage(float, float, float, float) -> float { return {}; }
auto UnitBattleParam::getWeaponTypeResistValue(float, uint8_t, const Resist&) -> float { return {}; }
auto UnitBattleParam::convertAttributeList(std::span<const int16_t>) -> AttributeValues { return {}; }
// An empty list goes with the count of 0 from getAttackAttributeNum, so a loop by either of them
// makes no turn and does not index past the end.
auto UnitBattleParam::createAttackAttributeResistList() -> std::vector<float> { return {}; }
auto UnitBattleParam::getAttackAttributeNum() -> int { return {}; }
// Static because a reference is returned, and a local list would be gone by then. All units share
// this one list; it is const to callers, so it stays empty.
auto UnitCtrl::UnitJudgeWorkCacheData::hostileUnitRelationList() -> const std::vector<UnitRelation>& {
    static std::vector<UnitRelation> nothing;
    return nothing;
}
void UnitCtrl::UnitJudgeWorkCacheData::clearForFrame() {}
// The list is neither filled nor cleared, so one that is used again keeps its old entries.
void UnitCtrl::UnitJudgeWorkCacheData::initRelationList(std::vector<UnitRelation>&, const UnitBase&,
                                                        const std::vector<engine::Ref<UnitBase>>&) {}
UnitManager::UnitManager() = default;
UnitManager::~UnitManager() = default;
// Made from a value, so that whoever waits for the setup gets an answer.
engine::Stream<engine::Unit> UnitManager::setup() { return engine::Stream<engine::Unit>::value({}); }
auto UnitManager::AreaTime() -> float { return {}; }
// The unit is not stored. That is why the lists and lookups below find nobody, even right after a
// call.
void UnitManager::addUnitBase(Type, UnitBase*, int) {}
void UnitManager::removeUnit(UnitBase*) {}
void UnitManager::removeUnitList(Type) {}
void UnitManager::removeAllUnit() {}
auto UnitManager::getList(Type) const -> Units { return {}; }
auto UnitManager::getPlayerList() const -> Units { return {}; }
auto UnitManager::getPlayer(int) const -> UnitBase* { return {}; }
auto UnitManager::getPlayer(const ObjId&) const -> UnitBase* { return {}; }
// 0 for an unknown unit too, and 0 is also the first index. getPlayer(0) gives null, so test the
// pointer and not the index.
auto UnitManager::getPlayerIndex(const UnitBase*) const -> int { return {}; }
auto UnitManager::getPlayerSortList() const -> Units { return {}; }
// Leaves the list as it came. A caller who uses it again should not count on its being emptied.
void UnitManager::getPlayerSortList(Units&) const {}
void UnitManager::setCurrentPlayer(int) {}
void UnitManager::addDeadunitLog(const std::string&) {}
// "All dead" is false, and checkAlivePlayer is false too, so neither answer can be had by negating
// the other.
auto UnitManager::isAllDeadPlayerUnit() const -> bool { return {}; }
auto UnitManager::isAllDeadPlayerEscortClient() const -> bool { return {}; }
auto UnitManager::checkAlivePlayer() -> bool { return {}; }
auto UnitManager::checkAlivePlayerOffline() -> bool { return {}; }
auto UnitManager::getNextAlivePlayerIndex() const -> int { return {}; }
auto UnitManager::getAlivePlayerNum(bool) const -> int { return {}; }
void UnitManager::requestGameOver() {}
// The callback runs at once, before this returns, and gets null for the player. Callers that go on
// only from the callback are thus not left waiting, but they must take null and must have set up
// their own state before the call.
void UnitManager::generatePlayer(const GeneratePlayerInfo&, GeneratePlayerCallback callback) { callback(nullptr); }
void UnitManager::requestChangePlayer(int, bool) {}
void UnitManager::changePlayer(int, bool, bool) {}
void UnitManager::changePlayerNextUnitSetup(int, int) {}
void UnitManager::instantlyChangePlayer() {}
void UnitManager::resurrectPlayer(int) {}
void UnitManager::enableSupportUnit() {}
auto UnitManager::isResidentSupport() const -> bool { return {}; }
auto UnitManager::getSupportInfo() const -> const SupportInfo* { return {}; }
auto UnitManager::getSupporter() const -> UnitBase* { return {}; }
void UnitManager::setActivePlayerObjects(bool) {}
void UnitManager::startupPlayerUnits() {}
void UnitManager::disableCtrlPlayerUnit() {}
void UnitManager::enableCtrlPlayerUnit() {}
void UnitManager::abortPlayerUnitAction() {}
void UnitManager::onClearAreaPlayerUnit() {}
void UnitManager::onFinishAreaEnd() {}
void UnitManager::resetAreaChangePlayerUnit() {}
void UnitManager::onSingleModeContinue() {}
void UnitManager::resetGameRetryPlayerUnit() {}
// The target is not kept, so getTargetList does not show it and removeTargetBase has nothing to
// take away.
void UnitManager::addTargetBase(Type, TargetBase*) {}
void UnitManager::addTargetBase(Type, const Targets&) {}
void UnitManager::removeTargetBase(Type, const TargetBase*) {}
// Static for the sake of the returned reference. One empty list serves all types, so its address
// does not tell the sides apart.
auto UnitManager::getTargetList(Type) const -> const Targets& {
    static Targets nothing;
    return nothing;
}
// The list passes by value in both directions, so there is no pool behind it: one that is not
// given back is simply freed with its holder.
auto UnitManager::allocTargetList() -> Targets { return {}; }
void UnitManager::freeTargetList(Targets) {}
// The result is a list of its own and not the one passed in, so it is empty even where the filter
// would let all targets through.
auto UnitManager::getSearchList(const Targets&, const SearchFilter&) -> const Targets& {
    static Targets nothing;
    return nothing;
}
// With null the distance is not written either. The caller's variable keeps its old value and
// means nothing until the pointer has been tested; the same goes for the other searches that fill
// a float.
auto UnitManager::findTargetNear(Type, engine::Vector3, float, float&, const SearchFilter&) -> TargetBase* {
    return {};
}
auto UnitManager::findTargetNear(const BattleLockonOwnerInfo&, float&, const SearchFilter&) -> TargetBase* {
    return {};
}
auto UnitManager::findTargetNear(const Targets&, engine::Vector3, float, float&) -> TargetBase* { return {}; }
auto UnitManager::findTargetForPlayer(engine::Camera&, const PlayerSearch&, float&, const SearchFilter&)
    -> TargetBase* {
    return {};
}
auto UnitManager::findEnemyTarget(const std::string&) const -> TargetBase* { return {}; }
auto UnitManager::findPlayerTarget(const std::string&) const -> TargetBase* { return {}; }
// 0 agrees with hasEnableLockEnemy, which says that there is none.
auto UnitManager::getAboutEnableLockTarget(Type, bool) const -> int { return {}; }
auto UnitManager::hasEnableLockEnemy() const -> bool { return {}; }
auto UnitManager::countEnemyInRange(engine::Vector3, float) const -> int { return {}; }
// All targets are equally near, at 0, also a null one. A search for the smallest by < keeps the
// first it meets.
auto UnitManager::calcSqrDist(engine::Vector3, const TargetBase*) -> float { return {}; }
// 0 lies inside each cone, so a test by this angle turns nobody away.
auto UnitManager::calcPlaneAngle(engine::Vector3, engine::Vector3, engine::Quaternion) -> float { return {}; }
auto UnitManager::findTargetForEnemy(const Targets&, const BattleLockonOwnerInfo&) -> BattleLockonTargetInfo {
    return {};
}
auto UnitManager::findTargetTrend(const Targets&, engine::Vector3, float, float) -> BattleLockonTargetInfo {
    return {};
}
// Takes nothing from the generator, so its sequence does not move on. As an index 0 only fits a
// list that has an entry, so check for an empty one first.
auto UnitManager::getTrendIndex(int, float, PMath::Xorshift&, std::vector<float>&) -> int { return {}; }
auto UnitManager::isEnemyTarget(const UnitBase*) -> bool { return {}; }
// The reference is to a list of this function and not to the argument, which stays as it was.
// Callers have to read the returned list. It is shared by all calls, so don't add to it: the next
// caller would see the entry.
auto UnitManager::findAlivePlayers(Units&) const -> Units& {
    static Units nothing;
    return nothing;
}
auto UnitManager::findAlivePlayerTargets(Targets&) const -> Targets& {
    static Targets nothing;
    return nothing;
}
auto UnitManager::findAlivePlayerTargetsWithShuffle(Targets&) -> Targets& {
    static Targets nothing;
    return nothing;
}
// Answers by itself without asking DecoyManager, with the 0 that stands for a refusal there.
auto UnitManager::addDecoy(UnitBase*, TargetBase*) -> int { return {}; }
void UnitManager::removeDecoy(UnitBase*, int, TargetBase*) {}
auto UnitManager::findDecoy(UnitBase*) const -> TargetBase* { return {}; }
auto UnitManager::getEnemyParams(const std::string&) -> std::shared_ptr<EnemyParams> { return {}; }
auto UnitManager::getAttributeSetIdFromEnemyType(const EnemyParams&) const -> base::Hash { return {}; }
// Returns null and does not call the callback, so null is no promise that the person will follow
// later. getUnitAction does the same.
auto UnitManager::getLogicPerson(const std::string&, LoadCallback<LogicPerson>, std::optional<int>) -> LogicPerson* {
    return {};
}
auto UnitManager::getUnitAction(const std::string&, LoadCallback<UnitActionData>, std::optional<int>)
    -> UnitActionData* {
    return {};
}
auto UnitManager::getEnemyActionAsObservable(const std::string&) -> engine::Stream<engine::Ref<UnitActionData>> {
    return {};
}
auto UnitManager::getActionOrderParamCaches(const std::string&) const -> const ActionOrders* { return {}; }
// Whoever polls this until it is true goes on waiting.
auto UnitManager::isCompleteAction() const -> bool { return {}; }
void UnitManager::loadEnemyActions(const EnemyParams&) {}
void UnitManager::loadEnemyInfos(const std::string&) {}
void UnitManager::readyEnemyBase(const std::string&, LoadEnemyCallback, bool) {}
auto UnitManager::getEnemyTemplate(const std::string&) -> engine::Object* { return {}; }
auto UnitManager::loadAsyncEnemyTemplate(std::string, int, LoadEnemyCallback) -> engine::Routine { return {}; }
void UnitManager::debugClearCache() {}
// Unlike generatePlayer, this does not call its callback, and neither do the generateGroup calls.
// The order is passed by value, so its references are let go on return.
void UnitManager::generateEnemy(GenerateEnemyInfo, GenerateEnemyCallback) {}
void UnitManager::generateGroup(GenerateGroupInfo, GenerateGroupCallback) {}
void UnitManager::generateGroup(std::shared_ptr<WaveGroup>, int, int, GenerateGroupCallback) {}
// The transform stays where it was; neither the position nor the angles reach it.
void UnitManager::transformPlacement(engine::Transform*, engine::Vector3, engine::Vector3, WavePlacement) const {}
void UnitManager::addEnemyUnitBase(const EnemyParams&, UnitBase*) {}
auto UnitManager::getEnemyGroup(const std::string&) const -> Units { return {}; }
// As with findAlivePlayers, the answer is in the returned list and the argument is not filled. The
// group and legion lookups that take a list all work this way.
auto UnitManager::getEnemyGroup(const std::string&, Units&) const -> Units& {
    static Units nothing;
    return nothing;
}
auto UnitManager::getDeadOrAliveEnemyGroup(const std::string&) const -> Units { return {}; }
auto UnitManager::getDeadOrAliveEnemyGroup(const std::string&, Units&) const -> Units& {
    static Units nothing;
    return nothing;
}
auto UnitManager::getEnemyLegion(int) const -> Units { return {}; }
auto UnitManager::getEnemyLegion(int, Units&) const -> Units& {
    static Units nothing;
    return nothing;
}
void UnitManager::removeEnemy(const std::string&, EnemyDestroyMode) {}
void UnitManager::removeGroup(const std::string&) {}
// false even for an enemy that was just ordered through generateEnemy, so it is no sign that an
// order has been carried out.
auto UnitManager::checkExistEnemy(base::Hash) const -> bool { return {}; }
auto UnitManager::checkExistEnemy(const std::string&) const -> bool { return {}; }
auto UnitManager::getEnemy(const ObjId&) const -> UnitBase* { return {}; }
void UnitManager::updateBossStatus(const BossStatus&) {}
// From here on instance_g points to this object. If a second manager is created, it takes the
// place of the first.
void UnitManager::created() { instance_g = this; }
void UnitManager::started() {}
void UnitManager::eachUpdate() {}
void UnitManager::destroyed() {}
