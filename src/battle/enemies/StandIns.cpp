// Bodies for what is still to come in this room, so that others can call it.
#include "battle/enemies/EnemyActionCtrl.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/enemies/LogicCtrl.h"
#include "battle/enemies/LogicPerson.h"
#include "battle/enemies/MirelActionCtrl.h"
#include "battle/enemies/RadarManager.h"
#include "battle/enemies/UnitActionData.h"
#include "engine/Transform.h"

COMPONENT(EnemyBase)
COMPONENT(RadarManager)

using engine::Vector3;

EnemyBase::EnemyBase() = default;
EnemyBase::~EnemyBase() = default;
// Has to run before GetEnemyId, which reads the parameters stored here. The return is an
// assignment: it marks the enemy active and reports true whatever the info holds.
bool EnemyBase::Setup(const SetupInfo& info) {
    enemyParams_ = info.params;
    groupId = info.group;
    legionId = info.legion;
    delay_ = info.delay;
    return isActive = true;
}
// Writes the same field as Setup, so the later of the two calls decides the delay.
void EnemyBase::setupSimulate(float delay) { delay_ = delay; }
void EnemyBase::setAttribute(EnemyParams::Category) {}
void EnemyBase::setShield(::UnitBase*, EnemyParams::ShieldType, float) {}
void EnemyBase::activate() {}
void EnemyBase::Activate() {}
void EnemyBase::Spawn(const SpawnInfo&) {}
void EnemyBase::setEnableGame(bool) {}
// Returns a reference into the parameters, not a copy. They must be set and must outlive its use.
const std::string& EnemyBase::GetEnemyId() const { return enemyParams_->enemyId; }
int EnemyBase::Level() const { return 1; }
int EnemyBase::Round() const { return 1; }
bool EnemyBase::isEnableSpawn() const { return false; }
Vector3 EnemyBase::SpawnPosition() const { return {}; }
bool EnemyBase::IsVisible() const { return true; }
bool EnemyBase::IsEnableUnlockEffect() const { return isEnableUnlockEffect_; }
void EnemyBase::update() {}
void EnemyBase::eachUpdate() {}
void EnemyBase::started() {}
void EnemyBase::destroyed() {}
void EnemyBase::SetLogicActionSync(int, int) {}
void EnemyBase::setSynchroTransform(Vector3, Vector3) {}
// Only remembers the three values. The update functions here are empty, so nothing follows the
// node.
void EnemyBase::SetReferenceNode(engine::Transform* node, NodeType type, float speed) {
    referenceNode_ = node;
    nodeType_ = type;
    traceSpeed_ = speed;
}
void EnemyBase::ReserveParentNode(engine::Transform* node) { parentNode_ = node; }
void EnemyBase::AttachParentNode() {}
void EnemyBase::DetachSpline(bool) {}
void EnemyBase::SetOwnerUnit(::UnitBase*) {}
void EnemyBase::SetParentUnit(::UnitBase*) {}
void EnemyBase::SetShipUnit(::UnitBase*) {}
void EnemyBase::findRelatedEnemies(Units&, bool) const {}
// Answers any name with the enemy's own transform, so a caller cannot tell from the result whether
// such a node exists.
engine::Transform* EnemyBase::getNode(const std::string&) const { return transform(); }
// Leaves the caller's list as it was, including what is already in it.
void EnemyBase::GetHitPoints(std::vector<float>&, bool) const {}
void EnemyBase::GetAccumulatedDamages(std::vector<float>&, bool) {}
// Gives the index back unmoved: a caller that passes 3 goes on at 3, as no value has been taken
// from the span. AddDamages does the same.
int EnemyBase::SetHitPoints(std::span<const float>, int index) { return index; }
int EnemyBase::AddDamages(std::span<const float>, int index) { return index; }
::UnitBase* EnemyBase::PerpetratorRootUnit() const { return perpetratorUnit_; }
void EnemyBase::RequestDestroy(DestroyMode, bool, BulletBase*) {}
void EnemyBase::removeSelfForce() {}
void EnemyBase::IsStopedLimit(bool value) { isStopedLimit_ = value; }
void EnemyBase::IsLimitCharging(bool value) { isLimitCharging_ = value; }
std::vector<std::string> EnemyBase::getCommonEffects(const EnemyParams&) { return {}; }

// Keeps only the edit mode. Unit and action are ignored, and the action is stored by SetAction
// alone.
ActionCtrlBase::ActionCtrlBase(UnitBase*, UnitActionData*, bool editMode) : editMode_(editMode) {}
ActionCtrlBase::~ActionCtrlBase() = default;
void ActionCtrlBase::SetAction(UnitActionData* unitAction) { unitAction_ = unitAction; }
void ActionCtrlBase::Update() {}
bool ActionCtrlBase::IsPlaying() const { return false; }
// Null can be passed for the unit because the base constructor above does not touch it.
EnemyActionCtrl::EnemyActionCtrl(EnemyBase*, UnitActionData* enemyAction, bool editMode)
    : ActionCtrlBase(nullptr, enemyAction, editMode) {}
MirelActionCtrl::MirelActionCtrl(UnitMainCtrl*, UnitActionData* unitAction)
    : ActionCtrlBase(nullptr, unitAction, false) {}

LogicCtrl::LogicCtrl(engine::Object*, LogicPerson* person) : logicPerson_(person) {}
LogicCtrl::~LogicCtrl() = default;
std::string LogicCtrl::Update(ActionCtrlBase*) { return {}; }

// Reports ready at once and returns a stream that already has its value, so whoever waits for it
// can go on although no radar was made.
engine::Stream<engine::Unit> RadarManager::prewarmAsObservable(int) {
    isReady_ = true;
    return engine::Stream<engine::Unit>::value({});
}
// Callers have to cope with null here, whatever unit and distance they ask for.
Radar* RadarManager::getOrAlloc(UnitBase*, float) { return nullptr; }
// Takes over the instance without asking whether there is one: the manager created last is the one
// that is found.
void RadarManager::created() { instance_g = this; }

