// Bodies for what is still to come in this room, so that others can call it.
#include "battle/areas/AreaFinishCondition.h"
#include "battle/areas/AreaManager.h"
#include "battle/areas/BattleAreaInfo.h"
#include "battle/areas/BezierSpline.h"
#include "battle/areas/DropItemPlan.h"
#include "battle/areas/FormCtrl.h"
#include "battle/areas/FormationMember2D.h"
#include "battle/areas/ItemPrizeSPSeed.h"
#include "battle/areas/MapBoundaryMarker.h"
#include "battle/areas/MapManager.h"
#include "battle/areas/MapSetting.h"
#include "battle/areas/SPSkillSpawnManager.h"
#include "battle/areas/SplineWalker.h"
#include "battle/areas/VMediumCtrl.h"
#include "battle/areas/WaveGroup.h"
#include "battle/areas/WaveManager.h"
#include "battle/areas/WeatherManager.h"
#include "script/MirelFennicPlayerWrapper.h"
#include "tables/Wave_DataTableAccessor.h"

COMPONENT(AreaManager)
COMPONENT(BezierSpline)
COMPONENT(FormCtrl)
COMPONENT(FormationMember2D)
COMPONENT(ItemPrizeSPSeed)
COMPONENT(MapManager)
COMPONENT(MapSetting)
COMPONENT(SPSkillSpawnManager)
COMPONENT(SplineWalker)
COMPONENT(WaveManager)
COMPONENT(WeatherManager)

auto AreaFinishCondition::OutputLimitTime::RawElapsedTime() const -> float { return {}; }
auto AreaFinishCondition::DefeatProgressData::NormalizedRatio() const -> float { return {}; }
void AreaFinishCondition::DefeatProgressData::setup(std::set<base::Hash>, int) {}
auto AreaFinishCondition::DefeatProgressData::addCount(base::Hash) -> bool { return {}; }
auto AreaFinishCondition::ProgressInformation::RuleType() const -> AreaFinishCondition::RuleType { return {}; }
auto AreaFinishCondition::ProgressInformation::NormalizeRatio() const -> float { return {}; }
auto AreaFinishCondition::ProgressInformation::DestroyTargetNum() const -> int { return {}; }
auto AreaFinishCondition::ProgressInformation::DestroyTargetCount() const -> int { return {}; }
void AreaFinishCondition::clear() {}
void AreaFinishCondition::setWaveData(std::set<base::Hash>, std::set<base::Hash>, int, int) {}
void AreaFinishCondition::setRandomBossIds(const std::set<base::Hash>&) {}
void AreaFinishCondition::setEnemyAllDestroy(bool, bool) {}
void AreaFinishCondition::setLimitTime(bool, float) {}
void AreaFinishCondition::setDestroyTarget(bool, const std::string&, int) {}
void AreaFinishCondition::setRandomBoss(bool, int) {}
void AreaFinishCondition::areaStart() {}
void AreaFinishCondition::countDestroyTarget(const std::string&, bool) {}
auto AreaFinishCondition::update() -> bool { return {}; }
void AreaFinishCondition::clearContinue() {}
void AreaFinishCondition::takeBackGameOver() {}
void AreaFinishCondition::setAdditionalTime(float) {}
void AreaFinishCondition::syncAdditionalTime(float) {}
auto AreaFinishCondition::getAreaRemainingTime() const -> float { return {}; }
void AreaFinishCondition::checkCurrentPlayerDead() {}
auto AreaFinishCondition::makeClearConditionMessageText(const std::string&) -> std::vector<std::string> { return {}; }
auto AreaFinishCondition::getClearConditionMessageText() -> std::vector<std::string> { return {}; }
auto AreaFinishCondition::getTimeText(int, int) -> std::string { return {}; }
auto AreaFinishCondition::setSyncGuestGameOverState() -> bool { return {}; }
auto AreaFinishCondition::judge() -> bool { return {}; }
void AreaManager::setup(BattleAreaInfo*) {}
void AreaManager::clear() {}
void AreaManager::clearStage() {}
auto AreaManager::IsFirstArea() const -> bool { return {}; }
auto AreaManager::IsShootingArea() const -> bool { return {}; }
auto AreaManager::IsDemoBossWarning() const -> bool { return {}; }
auto AreaManager::updateActionElapsedTime(float) -> bool { return {}; }
void AreaManager::StartSlowMotion(bool) {}
void AreaManager::EndSlowMotion() {}
void AreaManager::skipFinishLastWave() {}
void AreaManager::pushActionEvent(UnitBase*, const std::string&) {}
void AreaManager::pushActionEvent(UnitBase*, BattleScriptActionEventType) {}
auto AreaManager::getRegisterStrings(const std::string&) const -> std::string { return {}; }
void AreaManager::setRegisterStrings(const std::string&, const std::string&) {}
auto AreaManager::isIndestructibleSignEnemy(const std::string&) const -> bool { return {}; }
auto AreaManager::isIndestructibleSignExcludeActress(base::Hash) const -> bool { return {}; }
void AreaManager::setAllPlayerEnableDeath(bool) {}
void AreaManager::setAllPlayerEnableDamage(bool) {}
void AreaManager::pauseWeather() {}
void AreaManager::releaseWeather() {}
void AreaManager::bindFunctions(FunctionUtil::FunctionBinder&) {}
AreaManager::AreaManager() = default;
AreaManager::~AreaManager() = default;
void AreaManager::created() {}
void AreaManager::eachUpdate() {}
void AreaManager::fields(engine::Fields&) {}
auto BattleAreaInfo::setup(const BattleStartSetting&, int, bool, const BattleRuleBuffs&) -> bool { return {}; }
auto BattleAreaInfo::setup(const std::string&, int, bool) -> bool { return {}; }
auto Bezier::GetPoint(engine::Vector3, engine::Vector3, engine::Vector3, engine::Vector3, float) -> engine::Vector3 {
    return {};
}
auto Bezier::GetFirstDerivative(engine::Vector3, engine::Vector3, engine::Vector3, engine::Vector3, float)
    -> engine::Vector3 {
    return {};
}
BezierAnchor::BezierAnchor(engine::Vector3, engine::Vector3, engine::Vector3, BezierControlPointMode) {}
void BezierAnchor::Mode(BezierControlPointMode) {}
auto BezierAnchor::SpeedRatio() -> float { return {}; }
void BezierAnchor::Copy(const BezierAnchor&) {}
void BezierAnchor::Scale(engine::Vector3) {}
void BezierAnchor::Offset(engine::Vector3) {}
void BezierAnchor::Enforce(int) {}
auto BezierAnchor::Enforce(engine::Vector3, engine::Vector3) const -> engine::Vector3 { return {}; }
void BezierAnchor::fields(engine::Fields&) {}
void SplineTrigger::fields(engine::Fields&) {}
void BezierSpline::SetAnchorPoint(int, int, engine::Vector3) {}
void BezierSpline::SetControlPointMode(int, BezierControlPointMode) {}
void BezierSpline::EnforceMode(int, int) {}
void BezierSpline::Loop(bool) {}
auto BezierSpline::BezierRatioToIndexRatio(float) const -> float { return {}; }
auto BezierSpline::GetPoint(float) const -> engine::Vector3 { return {}; }
auto BezierSpline::GetVelocity(float) const -> engine::Vector3 { return {}; }
auto BezierSpline::GetSpeedRatio(float) -> float { return {}; }
auto BezierSpline::CalcDistance() -> float { return {}; }
auto BezierSpline::RefarenceProgress(float) const -> float { return {}; }
void BezierSpline::AddCurve(int) {}
void BezierSpline::RemoveCurve(int) {}
void BezierSpline::SwapCurve(int, int) {}
void BezierSpline::Reverse() {}
void BezierSpline::Scaling(engine::Vector3) {}
auto BezierSpline::Division(engine::Vector3, engine::Vector3) -> engine::Vector3 { return {}; }
auto BezierSpline::GetPassedTriggers(float, float) const -> std::vector<SplineTrigger> { return {}; }
void BezierSpline::AddTrigger(int) {}
void BezierSpline::SwapTrigger(int, int) {}
void BezierSpline::RemoveTrigger(int) {}
void BezierSpline::fields(engine::Fields&) {}
auto BezierSpline::placeOf(float) const -> Place { return {}; }
void DropItemPlan::setDropPlan(const WebApi::Records<WebApi::Decoder::CommonDropElementType>&) {}
auto DropItemPlan::getDropItems(int, const std::string&, int, bool) -> std::vector<Drop> { return {}; }
void FormCtrl::add(UnitBase*, bool) {}
void FormCtrl::remove(UnitBase*) {}
auto FormCtrl::checkShotApprove(UnitBase*) -> bool { return {}; }
void FormCtrl::updateShotApproveList() {}
auto FormCtrl::isRegistered() const -> bool { return {}; }
auto FormCtrl::placeOf(const UnitBase*) const -> int { return {}; }
void ItemPrizeSPSeed::set(Flight) {}
auto ItemPrizeSPSeed::update() -> bool { return {}; }
void ItemPrizeSPSeed::destroy() {}
void ItemPrizeSPSeed::fields(engine::Fields&) {}
auto ItemPrizeSPSeed::stateSpawn(int) -> int { return {}; }
auto ItemPrizeSPSeed::stateStay(int) -> int { return {}; }
auto ItemPrizeSPSeed::stateGo(int) -> int { return {}; }
auto ItemPrizeSPSeed::stateEnd(int) -> int { return {}; }
void MapBoundaryMarker::setup(engine::Transform*, float, float, float, std::function<UnitBase*()>) {}
void MapBoundaryMarker::calcAreaRangeLength(float, float, float) {}
auto MapBoundaryMarker::checkWorldPositionArea(engine::Vector3, MapArea) const -> MapArea { return {}; }
auto MapBoundaryMarker::stateInitialize(int) -> int { return {}; }
auto MapBoundaryMarker::stateMovable(int) -> int { return {}; }
auto MapBoundaryMarker::stateAlert(int) -> int { return {}; }
auto MapBoundaryMarker::stateExterior(int) -> int { return {}; }
auto MapBoundaryMarker::stateInvisible(int) -> int { return {}; }
void MapBoundaryMarker::setMarker(engine::Ref<engine::Object>&, const engine::Object*) {}
void MapBoundaryMarker::look() {}
void MapBoundaryMarker::changeZone() {}
void MapBoundaryMarker::enterZone(MapArea) {}
auto MapBoundaryMarker::zoneSignal(int) -> int { return {}; }
void MapBoundaryMarker::show(bool, bool) {}
void MapBoundaryMarker::updateMarkerTrans() {}
void MapBoundaryMarker::updateExteriorMarker() {}
auto MapBoundaryMarker::ratioBetween(float, float) const -> float { return {}; }
void MapManager::clear() {}
void MapManager::reset() {}
auto MapManager::setup(std::string, std::function<void()>) -> engine::Routine { return {}; }
void MapManager::setMovableRange(float, float) {}
auto MapManager::setActiveAuraSky(bool) -> bool { return {}; }
auto MapManager::AruaSky() const -> Common::Fx::AuraSky::Root* { return {}; }
void MapManager::clearSkybox() {}
void MapManager::startDemo() {}
void MapManager::eachUpdate() {}
void MapManager::destroyed() {}
void MapManager::setupSkybox(engine::Object*) {}
void MapManager::setupStartCut(engine::Object*) {}
void MapManager::loadAuraSky() {}
void MapSetting::fields(engine::Fields&) {}
void SPSkillSpawnManager::setup(Callback) {}
void SPSkillSpawnManager::create(engine::Vector3, int, Callback) {}
void SPSkillSpawnManager::allDestroy() {}
auto SPSkillSpawnManager::range(float, float) -> float { return {}; }
void SPSkillSpawnManager::eachUpdate() {}
void SPSkillSpawnManager::fields(engine::Fields&) {}
auto SPSkillSpawnManager::take() -> ItemPrizeSPSeed* { return {}; }
void SPSkillSpawnManager::arrive(Group&) {}
void SplineWalker::Spline(BezierSpline*) {}
void SplineWalker::SetTraceParent(engine::Object*, engine::Vector3, engine::Quaternion) {}
void SplineWalker::Initialize() {}
void SplineWalker::UpdateFrame() {}
void SplineWalker::DetachSpline(float) {}
void SplineWalker::simulate(BezierSpline*) {}
void SplineWalker::destroyed() {}
void SplineWalker::fields(engine::Fields&) {}
void SplineWalker::walk() {}
void SplineWalker::advance(float, bool&) {}
auto SplineWalker::nextProgress() const -> float { return {}; }
void SplineWalker::followTrack() {}
void SplineWalker::layOnTrack() {}
void VMediumCtrl::update() {}
void VMediumCtrl::updateInnerCamera() {}
void VMediumCtrl::calcUIPhase() {}
void VMediumCtrl::requestUpdateRate(float, bool) {}
void VMediumCtrl::requestAddRate(float, bool) {}
void VMediumCtrl::setSmallDamage() {}
void VMediumCtrl::setZScale(float) {}
WaveGroup::WaveGroup(std::string, base::Hash) {}
void WaveGroup::add(UnitBase*) {}
auto WaveGroup::remove(UnitBase*, EnemyDestroyMode, bool) -> const Data* { return {}; }
auto WaveGroup::UnitCount() const -> int { return {}; }
auto WaveGroup::UnitArray() const -> std::vector<engine::Ref<UnitBase>> { return {}; }
auto WaveGroup::IsAllRemove() const -> bool { return {}; }
auto WaveGroup::IsAllDestroy() const -> bool { return {}; }
auto WaveGroup::getTime() -> float { return {}; }
void WaveGroup::addMember(UnitBase*) {}
auto WaveGroup::areAllGone() const -> bool { return {}; }
void WaveManager::clear() {}
void WaveManager::setup(const BattleAreaInfo*) {}
void WaveManager::onContinueWindowClose(bool) {}
auto WaveManager::getGroupStatus(base::Hash) const -> GroupStatus { return {}; }
void WaveManager::setGroupStatus(base::Hash, GroupStatus) {}
auto WaveManager::getEnemyCode(base::Hash) const -> std::string { return {}; }
auto WaveManager::IsClearWave(int) const -> bool { return {}; }
auto WaveManager::isRandomBossAreaQuest(const Wave_DataTableAccessor*, base::Hash) -> bool { return {}; }
auto WaveManager::isRandomBossEnter(const Wave_DataTableAccessor*, base::Hash) -> bool { return {}; }
void WaveManager::transformPlacement(engine::Transform*, engine::Vector3, engine::Vector3, WavePlacement,
                                     engine::Transform*, engine::Transform*) {}
void WaveManager::setPlayerStartParam() {}
auto WaveManager::getPlayerPos(int) const -> engine::Vector3 { return {}; }
auto WaveManager::getPlayerRot(int) const -> engine::Quaternion { return {}; }
void WaveManager::addFormationData(const std::string&) {}
auto WaveManager::getFormationData(const std::string&) const -> const FormationData* { return {}; }
auto WaveManager::getSplineData(const std::string&) const -> const SplineData* { return {}; }
auto WaveManager::getBezierSpline(const std::string&) const -> engine::Object* { return {}; }
void WaveManager::onDestroyCallback(const ObjId&) {}
void WaveManager::sendDefeat(const Defeat&) {}
void WaveManager::setDropPlan(const Drops&) {}
void WaveManager::createSpPoint(engine::Vector3, int, float) {}
void WaveManager::destroyAllSpPoints() {}
auto WaveManager::HasActiveSpSkill() const -> bool { return {}; }
auto WaveManager::hasVMedium() const -> bool { return {}; }
auto WaveManager::VMedium() const -> VMediumCtrl* { return {}; }
void WaveManager::setVMediumBossAppear() {}
void WaveManager::requestEmergencyAlert() {}
void WaveManager::requestTargetDestruction() {}
auto WaveManager::StartBgmId() const -> const std::string& {
    static std::remove_cvref_t<const std::string&> none;
    return none;
}
auto WaveManager::requestStartBgm(const std::string&) -> bool { return {}; }
void WaveManager::updateFlags() {}
WaveManager::WaveManager() = default;
WaveManager::~WaveManager() = default;
void WaveManager::created() {}
void WaveManager::eachUpdate() {}
void WaveManager::destroyed() {}
void WaveManager::fields(engine::Fields&) {}
auto WaveManager::stateNone(int) -> int { return {}; }
auto WaveManager::stateCheckAreaStart(int) -> int { return {}; }
auto WaveManager::stateCreateGimmick(int) -> int { return {}; }
auto WaveManager::stateWaitStart(int) -> int { return {}; }
auto WaveManager::stateStartBattle(int) -> int { return {}; }
auto WaveManager::stateCheckNextBattle(int) -> int { return {}; }
void WeatherManager::init() {}
void WeatherManager::load(const std::string&, Callback) {}
void WeatherManager::setFlareLayer(bool) {}
void WeatherManager::setup() {}
void WeatherManager::startPause() {}
void WeatherManager::releasePause() {}
void WeatherManager::release() {}
void WeatherManager::loadTemplate(const std::string&, Callback) {}
void WeatherManager::addFunction(const std::string&, Callback) {}
void WeatherManager::startCallback() {}
void WeatherManager::destroyWeather() {}
