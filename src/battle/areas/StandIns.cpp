// Bodies for what is still to come in this room, so that others can call it.
#include "battle/areas/AreaFinishCondition.h"
#include "battle/areas/AreaManager.h"
#include "battle/areas/DropItemPlan.h"
#include "battle/areas/FormationMember2D.h"
#include "battle/areas/VMediumCtrl.h"
#include "battle/areas/WaveManager.h"
#include "script/MirelFennicPlayerWrapper.h"
#include "tables/Wave_DataTableAccessor.h"

COMPONENT(AreaManager)
COMPONENT(FormationMember2D)
COMPONENT(WaveManager)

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
