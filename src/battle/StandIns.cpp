// Bodies for what is still to come in this room, so that others can call it.
#include "battle/Battle.h"
#include "battle/BattleDefines.h"
#include "battle/BattleDivisionSetting.h"
#include "battle/BattleLogManager.h"
#include "battle/BattleResult.h"
#include "battle/BattleScore.h"
#include "battle/BattleScoreInfo.h"
#include "battle/BattleScoreV2.h"
#include "battle/BattleSoundPlayer.h"
#include "battle/BattleStartSetting.h"
#include "battle/BattleWarning.h"
#include "battle/Collabo.h"
#include "battle/CommunicateTalk.h"
#include "battle/CustomPartsBody.h"
#include "battle/DefeatLog.h"
#include "battle/EndBattleData.h"
#include "battle/NavigatorManager.h"
#include "battle/PlayerLog.h"
#include "battle/ProgressManager.h"
#include "battle/UnitVoiceManager.h"
#include "tables/Actress_Start_Stage_DemoTableAccessor.h"
#include "tables/Ctalk_ConditionTableAccessor.h"

COMPONENT(BattleSoundPlayer)
COMPONENT(CommunicateTalk)
COMPONENT(CustomPartsBody)
COMPONENT(ProgressManager)

auto Battle::GameId() const -> const std::string& {
    static std::remove_cvref_t<const std::string&> none;
    return none;
}
// Has a static of its own: equal to that of GameId in content, but not in address.
auto Battle::StageId() const -> const std::string& {
    static std::remove_cvref_t<const std::string&> none;
    return none;
}
// For a pointer, {} is null, so the line has to be tested before it is read.
auto Battle::NowStageDataLine() const -> const Stage_Data_TableAccessor::Line* { return {}; }
// The table is built by its default constructor at the first call. Later calls give the same
// object, so the reference may be kept.
auto Battle::ActressDemoTable() const -> const Actress_Start_Stage_DemoTableAccessor& {
    static std::remove_cvref_t<const Actress_Start_Stage_DemoTableAccessor&> none;
    return none;
}
// For a bool, {} is false. The questions about the kind of battle get that answer whatever has
// been set up, as no member is read.
auto Battle::IsHard() const -> bool { return {}; }
auto Battle::IsDebugMode() const -> bool { return {}; }
auto Battle::IsTutorial() const -> bool { return {}; }
auto Battle::IsTutorialFirstStage() const -> bool { return {}; }
auto Battle::IsPractice() const -> bool { return {}; }
auto Battle::IsHost() const -> bool { return {}; }
// The number isn't looked at, so one out of range is answered like any other: with false.
auto Battle::isExistPlayer(int) const -> bool { return {}; }
// 0 for each player, so two of them can't be told apart by it. It isn't a mark for failure either:
// used as an index, it means the first entry.
auto Battle::getPlayerId2StuffId(int) const -> int { return {}; }
auto Battle::getCollaboLegListIndex(int) const -> int { return {}; }
// The forms with and without a hash have to agree, and both say false.
auto Battle::IsEnableCautionVexil(base::Hash) const -> bool { return {}; }
auto Battle::IsEnableCautionVexil() const -> bool { return {}; }
// The four managers from here on are null. Each has to be tested before something is called
// through it.
auto Battle::AreaMan() const -> AreaManager* { return {}; }
auto Battle::WaveMan() const -> WaveManager* { return {}; }
auto Battle::CutMan() const -> CutDemoManager* { return {}; }
auto Battle::TexClusterManager() const -> TexClusterForImage::ManagerRoot* { return {}; }
auto Battle::IsDemo() const -> bool { return {}; }
auto Battle::IsDemoBossWarning() const -> bool { return {}; }
// Not in action, not in battle and not on the way out: the answers are independent, so a false
// from one says nothing of the others.
auto Battle::IsInAction() const -> bool { return {}; }
auto Battle::IsinBattle() const -> bool { return {}; }
auto Battle::IsAbort() const -> bool { return {}; }
auto Battle::isDispFailed() const -> bool { return {}; }
void Battle::setTextureResolutionType(bool) {}
auto Battle::checkOnline() -> bool { return {}; }
auto Battle::checkOnlineDisp() -> bool { return {}; }
// A null pointer, not an empty text. Making a std::string of it is undefined, so it must be tested
// first.
auto Battle::getMultiDisconnectMessageId() -> const char* { return {}; }
// Begin, add and end keep no count, so neither their order nor their number matters.
void Battle::beginBattleLoadProgress() {}
void Battle::addLoadProgress(const std::string&) {}
void Battle::endBattleLoadProgress() {}
Battle::Battle() = default;
Battle::~Battle() = default;
void Battle::started() {}
void Battle::eachUpdate() {}
void Battle::destroyed() {}
void BattleDefines::setup() {}
void BattleDefines::clear() {}
// 0 for any name, so an unknown name can't be told from a value of zero. Take care where the
// result is a divisor.
auto BattleDefines::getValue(const std::string&) -> float { return {}; }
// The same string for each name; as it is const, no caller can change it for another.
auto BattleDefines::getString(const std::string&) -> const std::string& {
    static std::remove_cvref_t<const std::string&> none;
    return none;
}
// Given by value: each call makes a fresh default setting, and changes to it reach nobody else.
auto BattleDivisionSetting::getDivisionSetting(DivisionType) -> BattleDivisionSetting { return {}; }
void BattleLogManager::syncSelfUnitBattleLog() {}
// StageCalls calls this right after the setting has got its party. The members of the result stay
// as they are.
void BattleResult::setParty(const BattleStartSetting&) {}
// Gives null and makes no score, so the caller can't use the result without a test.
auto BattleScore::initialize(int, int, int) -> BattleScore* { return {}; }
void BattleScore::restart(int) {}
// The functions for points and events don't read the unit, so a null is accepted in all of them.
void BattleScore::addPoint(UnitBase*, const std::string&, float, bool) {}
void BattleScore::addHitAttackPoint(UnitBase*, float, float) {}
void BattleScore::onHitPlayerBullet(UnitBase*, float) {}
auto BattleScore::addBulletDestroyPoint(UnitBase*) -> bool { return {}; }
void BattleScore::onReceiveDamage(UnitBase*) {}
void BattleScore::onFailToKillEnemy(UnitBase*) {}
void BattleScore::onDestroyParentEnemy(UnitBase*) {}
void BattleScore::onZeroStamina(UnitBase*) {}
void BattleScore::onEnemyBoss(UnitBase*) {}
void BattleScore::onDeadPlayerUnit(UnitBase*) {}
void BattleScore::onContinue(UnitBase*) {}
void BattleScore::setCurrentAreaNumber(int) {}
void BattleScore::addDefeatMaxScore(int, int) {}
void BattleScore::setAreaMaxTime(float, bool) {}
void BattleScore::aggregateAreaScore() {}
// An empty optional, which is not the same as a score of 0. Test it first: value() would throw,
// and reading through * is undefined.
auto BattleScore::getAreaTotalScore(int, base::Hash) -> std::optional<OutputAreaScoreData> { return {}; }
void BattleScore::calcTotalScore(bool) {}
void BattleScore::setMultiSyncDataResultAndLog(bool) {}
// Null here, while TotalScore gives 0: the number may be added up as it is, the info needs a test.
auto BattleScore::ScoreInfo() const -> const BattleScoreInfo* { return {}; }
auto BattleScore::TotalScore() const -> int { return {}; }
auto BattleScore::IsUseOnlineBattleScore() const -> bool { return {}; }
BattleScore::BattleScore() = default;
BattleScore::~BattleScore() = default;
void BattleScore::setup(int, int, int) {}
// A return type after the arrow is looked up in the class, so nested types need no class name
// before them. Moved to the front, they would.
auto BattleScore::currentArea() -> AreaScoreData* { return {}; }
auto BattleScore::scoreOf(const UnitBase*) -> ScoreData* { return {}; }
auto BattleScore::isValidScoreUnit(const UnitBase*) const -> bool { return {}; }
void BattleScore::addMagnification(ScoreData&, float) {}
void BattleScore::addReason(UnitBase*, BattleScoreReason, float) {}
// 0 for each reason. That changes nothing in a sum, but wipes out a product.
auto BattleScore::valueOf(BattleScoreReason, float) const -> float { return {}; }
auto BattleScore::calcFastBreakValue(float) const -> float { return {}; }
auto BattleScore::pointsOf(const AreaScoreData&) const -> int { return {}; }
void BattleScore::refreshSmashScoreGui() {}
void BattleScore::logUnitsScore(const base::OrderedMap<int, int>&) {}
// Null like that of BattleScore, but the two scores are apart: a test of one doesn't cover the
// other.
auto BattleScoreV2::initialize(int, int) -> BattleScoreV2* { return {}; }
void BattleScoreV2::restart(int) {}
// Neither of the two units nor the numbers are read, so null, zero and negative values make no
// difference.
void BattleScoreV2::addAttackPoint(UnitBase*, UnitBase*, float, float) {}
void BattleScoreV2::addSupportPoint(UnitBase*, const UnitCtrl::Skill::PassiveSkill*) {}
void BattleScoreV2::onContinue() {}
void BattleScoreV2::onDeadPlayerUnit(UnitBase*) {}
void BattleScoreV2::setCurrentAreaNumber(int) {}
void BattleScoreV2::setTotalEnemyHitPoint(float, int) {}
void BattleScoreV2::setAreaMaxTime(float, bool) {}
void BattleScoreV2::addAdditionalTime(float) {}
auto BattleScoreV2::getAreaScore() -> int { return {}; }
void BattleScoreV2::calcTotalScore(bool) {}
void BattleScoreV2::setMultiSyncDataResultAndLog(bool) {}
// 0 for any hit points and any factor, so a score it is added to stays the same.
auto BattleScoreV2::calcOnlineModeHPBonus(int, int, float) -> int { return {}; }
BattleScoreV2::BattleScoreV2() = default;
BattleScoreV2::~BattleScoreV2() = default;
void BattleScoreV2::setup(int, int) {}
auto BattleScoreV2::currentArea() -> AreaScoreData* { return {}; }
// A default-made hash that comes from no unit, so it must not be taken for the id of a girl in
// play.
auto BattleScoreV2::CurrentUnitIdHash() -> base::Hash { return {}; }
auto BattleScoreV2::isValidScoreUnit(const UnitBase*) const -> bool { return {}; }
auto BattleScoreV2::getRealTimeScore() -> int { return {}; }
void BattleScoreV2::refreshScoreGui() {}
void BattleSoundPlayer::setup(bool) {}
// The callback comes by value and is neither kept nor called: it goes, with all it holds, when the
// function returns. So no step may depend on it. The same holds for the other functions here that
// take one.
void BattleSoundPlayer::playBGM(const std::string&, bool, Callback) {}
void BattleSoundPlayer::stopBGM(float) {}
// A plain function, not a coroutine, as there is no co_await or co_return in it. It gives a
// default-made Routine, and the names are dropped on return.
auto BattleSoundPlayer::loadBGM(std::vector<std::string>) -> engine::Routine { return {}; }
void BattleSoundPlayer::changePlayBGM(const std::string&, Callback) {}
void BattleSoundPlayer::changePlayBGMFixTime(const std::string&, Callback, float) {}
void BattleSoundPlayer::changeStopBgm(float) {}
void BattleSoundPlayer::created() {}
void BattleSoundPlayer::eachUpdate() {}
// The states give 0 whatever number they get, and keep nothing between two calls.
auto BattleSoundPlayer::stateIdle(int) -> int { return {}; }
auto BattleSoundPlayer::stateChange(int) -> int { return {}; }
auto BattleSoundPlayer::stateReturn(int) -> int { return {}; }
// An empty callback, to be tested before it is called.
auto BattleSoundPlayer::completion() -> Callback { return {}; }
void BattleSoundPlayer::changeStopBGMMain(Callback, float) {}
auto BattleStartSetting::IsPractice() const -> bool { return {}; }
// Null rather than a pointer to an empty list, so a loop over it needs a test before.
auto BattleStartSetting::buffParams() const -> const std::vector<base::Hash>* { return {}; }
auto BattleStartSetting::getMotionType(int) const -> int { return {}; }
auto BattleStartSetting::StageTable() const -> const Stage_Data_TableAccessor& {
    static std::remove_cvref_t<const Stage_Data_TableAccessor&> none;
    return none;
}
auto BattleStartSetting::ActressDemoTable() const -> const Actress_Start_Stage_DemoTableAccessor& {
    static std::remove_cvref_t<const Actress_Start_Stage_DemoTableAccessor&> none;
    return none;
}
void BattleStartSetting::StockCharaData::init(const UserData::Unit&) {}
void BattleStartSetting::StockCharaData::refresh(float, int) {}
// Null by index as well as by hash, which a caller has to read as not found.
auto BattleStartSetting::PartyData::getStockData(int) -> StockCharaData* { return {}; }
auto BattleStartSetting::PartyData::searchStockData(base::Hash) -> StockCharaData* { return {}; }
void BattleStartSetting::MarchData::init(const BattleStartSetting&) {}
// Push and pop both leave the status alone, so a push without its pop does no harm.
void BattleStartSetting::MarchData::pushPlayerUnitStatus() {}
void BattleStartSetting::MarchData::popPlayerUnitStatus() {}
void BattleStartSetting::MarchData::resetPlayerUnitStatus(const BattleStartSetting&) {}
void BattleStartSetting::MarchData::refresh(float, int) {}
void BattleWarning::setup(float, float, float) {}
// False however much time is passed in; nothing is added up from call to call.
auto BattleWarning::update(float) -> bool { return {}; }
void BattleWarning::reset() {}
void BattleWarning::volumeUpdate() {}
// A unit can be asked about by hash, by id or by itself. The three have to agree, since callers
// use what they have at hand.
auto Collabo::isWitch(base::Hash) -> bool { return {}; }
auto Collabo::isWitch(const std::string&) -> bool { return {}; }
auto Collabo::isWitch(const UserData::Unit&) -> bool { return {}; }
auto Collabo::getLegListIndex(base::Hash) -> int { return {}; }
// Takes a pointer and doesn't read it, so null gives 0 as well.
auto Collabo::getLegListIndex(const UserData::Unit*) -> int { return {}; }
auto Collabo::isEnableMagicCircle(const UserData::Unit&) -> bool { return {}; }
// No list at all, which differs from a list with nothing in it: {} makes the optional empty, not
// the vector inside it.
auto Collabo::getHitBarrierEffectIds(const std::string&, base::Hash) -> std::optional<std::vector<std::string>> {
    return {};
}
auto Collabo::hitBarrierEffectLoadRequest(const UserData::Unit&) -> std::optional<std::vector<std::string>> {
    return {};
}
void CommunicateTalk::setup(const std::string&) {}
void CommunicateTalk::setupArea(int) {}
void CommunicateTalk::clearArea() {}
CommunicateTalk::CommunicateTalk() = default;
CommunicateTalk::~CommunicateTalk() = default;
void CommunicateTalk::created() {}
void CommunicateTalk::eachUpdate() {}
// No talk is due, and executeTalk says in the same way that none was begun.
auto CommunicateTalk::isDue(const Talk&) const -> bool { return {}; }
void CommunicateTalk::check() {}
auto CommunicateTalk::executeTalk() -> bool { return {}; }
auto CommunicateTalk::phaseWait(int) -> int { return {}; }
auto CommunicateTalk::phaseMain(int) -> int { return {}; }
void CustomPartsBody::fields(engine::Fields&) {}
// The shared pointer is let go on return, so the log doesn't keep a wave group alive.
void DefeatLog::addWaveGroup(std::shared_ptr<const WaveGroup>) {}
// A default-made Value, of the type that StageCalls::Outcome carries to the server as `defeats`.
auto DefeatLog::toListForApi() const -> base::Value { return {}; }
// One constructor for each kind of answer: StageCalls::end passes a Single or a Frontier, endMulti
// a Multi. The argument isn't read, so the members have their defaults, but the shared pointer
// made around it isn't null.
EndBattleData::EndBattleData(const Single&) {}
EndBattleData::EndBattleData(const Multi&) {}
EndBattleData::EndBattleData(const Frontier&) {}
// 0 means equal, so no drop ranks before another. sortDrops agrees with that, as it leaves the
// list in the order it came in.
auto EndBattleData::Drop::CompareTo(const Drop&) const -> int { return {}; }
void EndBattleData::sortDrops(std::vector<Drop>&) {}
void BattleNavigator::NavigatorManager::initialize(bool, Callback) {}
void BattleNavigator::NavigatorManager::release() {}
void BattleNavigator::NavigatorManager::update() {}
void BattleNavigator::NavigatorManager::retryReset() {}
void BattleNavigator::NavigatorManager::startStageTiming(int) {}
void BattleNavigator::NavigatorManager::startAreaTiming(int) {}
void BattleNavigator::NavigatorManager::enemyAppearanceTiming(int, const std::string&, const std::string&) {}
void BattleNavigator::NavigatorManager::defeatedBossTiming(const std::string&) {}
void BattleNavigator::NavigatorManager::defeatedBossParts(bool, const EnemyParams*) {}
void BattleNavigator::NavigatorManager::playSituationSpecialVoice(SituationType, const std::string&, float, float,
                                                                  const std::string&) {}
// The callback is let go uncalled, so nothing may wait for the voice of a situation through it.
void BattleNavigator::NavigatorManager::setSituationPlayCompleatedCallback(SituationType, Callback) {}
BattleNavigator::NavigatorManager::NavigatorManager() = default;
BattleNavigator::NavigatorManager::~NavigatorManager() = default;
void BattleNavigator::NavigatorManager::setup(bool, Callback) {}
void BattleNavigator::NavigatorManager::registerSituation(SituationType) {}
void BattleNavigator::NavigatorManager::updateSituation() {}
// Gets the situation as a reference that may be changed, but leaves it as it is and says no.
auto BattleNavigator::NavigatorManager::mayPlay(Situation&, SituationType) -> bool { return {}; }
void BattleNavigator::NavigatorManager::playSituationVoice(SituationType) {}
auto BattleNavigator::NavigatorManager::isWithinIgnoringTime(const Situation&) const -> bool { return {}; }
void BattleNavigator::NavigatorManager::onPlayed(Situation&) {}
auto BattleNavigator::NavigatorManager::playVoiceId(base::Hash) -> int { return {}; }
auto BattleNavigator::NavigatorManager::playVoice(const std::string&, const std::string&) -> int { return {}; }
// False for any number, so a loop that waits for the end of a voice ends at once.
auto BattleNavigator::NavigatorManager::isPlayingVoice(int) const -> bool { return {}; }
void BattleNavigator::NavigatorManager::stopVoice(int) {}
auto BattleNavigator::NavigatorManager::isPlayingNaviVoice() const -> bool { return {}; }
void BattleNavigator::NavigatorManager::checkHitPoints() {}
void BattleNavigator::NavigatorManager::checkQuestTime() {}
auto BattleNavigator::NavigatorManager::stateBattleStart(int) -> int { return {}; }
auto BattleNavigator::NavigatorManager::stateBattle(int) -> int { return {}; }
auto BattleNavigator::NavigatorManager::stateBattleEnd(int) -> int { return {}; }
auto BattleNavigator::NavigatorManager::common(int) -> bool { return {}; }
void PlayerLog::addTakeBadCondition(int, bool, const std::string&) {}
void PlayerLog::addDamage(int, bool, int) {}
void PlayerLog::addHitBullet(int, bool) {}
void PlayerLog::addSpSkillCount(int, bool) {}
void PlayerLog::addAcSkillCount(int, bool) {}
void PlayerLog::addAcSkillEquipmentId(int, bool, base::Hash) {}
void PlayerLog::setBreakBossPart(int, bool, bool) {}
void PlayerLog::setKillBossByAcSkill(int, bool, bool) {}
void PlayerLog::setKillBossBySpSkill(int, bool, bool) {}
void PlayerLog::addDefeatEnemy(UnitBase*, base::Hash) {}
void PlayerLog::addDeathCount(int, bool) {}
void PlayerLog::setRemainedHp(int, bool, int) {}
void PlayerLog::setAttackCount(int, bool, int) {}
void PlayerLog::setAttackHitCount(int, bool, int) {}
void PlayerLog::setDefeatCount(int, bool, int) {}
void PlayerLog::setScore(int, bool, int) {}
void PlayerLog::setClearTime(int, float) {}
auto PlayerLog::getTotalAreaClearTime() const -> float { return {}; }
auto PlayerLog::getSlotTotalScore() const -> int { return {}; }
auto PlayerLog::getAttackCount(int, bool) -> int { return {}; }
auto PlayerLog::getAttackHitCount(int, bool) -> int { return {}; }
auto PlayerLog::getDefeatCount(int, bool) -> int { return {}; }
auto PlayerLog::getEnemyDefeatCount(base::Hash) const -> int { return {}; }
auto PlayerLog::getHitBulletCount() const -> int { return {}; }
// The log as a default-made Value, of the type that StageCalls::Outcome carries as `logs`.
auto PlayerLog::toApiData() const -> base::Value { return {}; }
// One Player for all numbers and both values of the flag: what is written through the reference
// for slot 1 is read again for slot 2. Unlike the strings above it isn't const, so callers can
// change it for the rest of the program's run.
auto PlayerLog::getPlayer(int, bool) -> Player& {
    static std::remove_cvref_t<Player&> none;
    return none;
}
// Likewise a single AreaLog for all, kept apart from the Player above.
auto PlayerLog::getAreaLog(int, bool) -> AreaLog& {
    static std::remove_cvref_t<AreaLog&> none;
    return none;
}
auto PlayerLog::toDefeatEnemy() const -> base::Value { return {}; }
// The setting and the result are let go on return, and the bare pointer isn't kept either. So
// setting_, result_ and buffs_ stay null, as they are from the start.
void ProgressManager::setup(std::shared_ptr<BattleStartSetting>, std::shared_ptr<BattleResult>,
                            const BattleRuleBuffs*) {}
auto ProgressManager::closeTips(Callback, float, Callback, bool) -> engine::Routine { return {}; }
// Makes no BattleWarning, so warning_ stays null whatever limit is given.
void ProgressManager::setupBattleWarning(float) {}
void ProgressManager::stopWarning() {}
void ProgressManager::playDelayedConnectingIcon(float) {}
void ProgressManager::stopDelayedConnectingIcon() {}
auto ProgressManager::IsDemo() const -> bool { return {}; }
// Defaulted here and not in the header, where BattleWarning is only declared. The unique_ptr to it
// needs the whole type to delete it, and this is where its header is included. The same goes for
// the destructor.
ProgressManager::ProgressManager() = default;
ProgressManager::~ProgressManager() = default;
// An override has to call the base's body by name, as ScenarioPlayerBattle does. This one and the
// three after it don't, so the base's isn't run.
void ProgressManager::created() {}
void ProgressManager::eachUpdate() {}
void ProgressManager::destroyed() {}
void ProgressManager::fields(engine::Fields&) {}
void UnitVoiceManager::initialize() {}
// The function is dropped uncalled on return, so the caller can't count on it to learn that a
// voice is ready.
void UnitVoiceManager::setupActressVoice(base::Hash, std::function<void()>) {}
void UnitVoiceManager::preSetup() {}
void UnitVoiceManager::update(float) {}
// 0 for each unit and situation; the unit isn't read, so it may be null.
auto UnitVoiceManager::playVoiceUnit(const UnitBase*, SituationType) -> int { return {}; }
auto UnitVoiceManager::playVoice(base::Hash, SituationType, int) -> int { return {}; }
auto UnitVoiceManager::playVoiceDirectUnit(const UnitBase*, const std::string&) -> int { return {}; }
auto UnitVoiceManager::playVoiceDirect(const std::string&, base::Hash, int) -> int { return {}; }
void UnitVoiceManager::playVoiceSPSkillEvent(const UnitBase*, const std::string&) {}
void UnitVoiceManager::useActiveSkill(int, const UnitBase*) {}
void UnitVoiceManager::receiveSkillBuff(const UnitBase*, int) {}
void UnitVoiceManager::unitChangeIn() {}
void UnitVoiceManager::unitChangeOut(bool) {}
void UnitVoiceManager::shortAttack(const UnitBase*, int, int, int) {}
void UnitVoiceManager::longAttack(const UnitBase*, int) {}
void UnitVoiceManager::receiveDamage(float, const UnitBase*) {}
void UnitVoiceManager::HPLessPercent(const UnitBase*) {}
void UnitVoiceManager::stepMove(const UnitBase*, int) {}
void UnitVoiceManager::resetDelayData() {}
void UnitVoiceManager::setup() {}
void UnitVoiceManager::playVoiceCurrentUnit(SituationType, const UnitBase*) {}
// Null for any index, so it has to be tested before the data is read.
auto UnitVoiceManager::getUnitVoiceData(int) -> UnitVoiceData* { return {}; }
