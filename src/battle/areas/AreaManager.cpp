/*
 * Takes a battle area from loading to its result in a coroutine stepped once a frame. setup()
 * picks the area and makes lead(), which loads map, weather and waves, waits for IsStarted(true)
 * and then calls play() each frame until isFinishArea_ is set; after that it stores the result and
 * raises isEndArea_. In the same eachUpdate() the host publishes its clock and outcome, a guest
 * takes them over, and the fight clock moves on, which time limits, time events and the clear time
 * rest on. clear() belongs between two areas, since it and not setup() withdraws isStarted_, the
 * old script and the old enemies.
 */
#include "battle/areas/AreaManager.h"
#include "app/Configs.h"
#include "base/Format.h"
#include "battle/Battle.h"
#include "battle/BattleDefines.h"
#include "battle/BattleScore.h"
#include "battle/BattleScoreV2.h"
#include "battle/ProgressManager.h"
#include "battle/areas/AreaFinishCondition.h"
#include "battle/areas/BattleAreaInfo.h"
#include "battle/areas/BattleScriptActionEventType.h"
#include "battle/areas/MapManager.h"
#include "battle/areas/TimeLimitBoss.h"
#include "battle/areas/WaveManager.h"
#include "battle/areas/WeatherManager.h"
#include "battle/bullets/EffectManager.h"
#include "battle/cameras/CutDemoManager.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/hud/UIAttention.h"
#include "battle/hud/UITutorialCtrl.h"
#include "battle/hud/banners/UIMessage.h"
#include "battle/skills/JustCounts.h"
#include "battle/sync/AreaStatusContainer.h"
#include "battle/sync/Synchronizer2.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/Diagnostics.h"
#include "core/RxEx.h"
#include "core/time/AppTime.h"
#include "net/realtime/SyncStatus.h"
#include "script/FunctionBinder.h"
#include "script/MirelFennicPlayerWrapper.h"
#include "ui/covers/Foreground.h"
#include "ui/covers/UniversalFader.h"

using BattleUI::BattleUICtrl;
using Common::AppTime;
using engine::nextFrame, engine::Routine;

COMPONENT(AreaManager)

AreaManager::AreaManager()
    : finishCondition_(std::make_unique<AreaFinishCondition>(this)),
      clearAreaNumChecker_(std::make_unique<UnitCtrl::Skill::JustCounts>()),
      timeLimitBoss_(std::make_unique<TimeLimitBoss>()) {}
// Defaulted here and not in the header, because the unique_ptr members point to types that are
// only declared there; deleting them needs the full definitions included above.
AreaManager::~AreaManager() = default;

void AreaManager::fields(engine::Fields& f) {
    f("waveManager_", waveManager_);
    f("mapManager_", mapManager_);
    f("cutDemoManager_", cutDemoManager_);
    f("weatherManager_", weatherManager_);
}

void AreaManager::destroyed() {
    // The lead goes before the script player, as play() inside it uses player_.
    lead_ = {};
    player_.reset();
}

// --- one area after another

void AreaManager::setup(BattleAreaInfo* areaInfo) {
    // Null leaves the current area as it was, with its flags and its lead.
    if (!areaInfo) return;
    areaInfo_ = areaInfo;
    mapManager_->LoadedMapCode() == areaInfo->mapFileName ? mapManager_->reset() : mapManager_->clear();
    isReady_ = isFinishArea_ = isEndArea_ = false;
    // Replaces an earlier lead. The flags are reset first, so that nothing the new one sets is
    // wiped out.
    lead_ = lead();
}

void AreaManager::clear() {
    // Dropped first, so that no step of the old area runs on while its parts are taken away below.
    lead_ = {};
    stopRoutines();
    // Slow motion acts on a global time scale and would outlast the area if the last blow were cut
    // short here.
    if (isExecFinishLastWaveFade_) takeBackLastBlow();
    if (auto* effects = EffectManager::Instance()) effects->stopAll();
    waveManager_->clear();
    UnitManager::Instance()->removeUnitList(UnitType::Enemy);
    UnitManager::Instance()->removeUnitList(UnitType::Gimmick);
    player_.reset();
    registerStrings_ = {};
    // isEndArea_ is left to setup(), so IsEndArea() keeps its answer until then; the stored score
    // and time stay readable too.
    isReady_ = isStarted_ = isFinishArea_ = isInAction_ = isRemainingTimeTold_ = false;
    Synchronizer2::Instance()->clear4AreaBattle();
    Battle::Instance()->setDisableAutoPilot(false);
    Battle::Instance()->IsEnableUI(true); // the script may have ended between hiding and showing it
    finishCondition_->clear();
}

void AreaManager::clearStage() { mapManager_->clear(); }

bool AreaManager::IsFirstArea() const { return areaInfo_ && areaInfo_->areaNum == 1; }
bool AreaManager::IsShootingArea() const { return areaInfo_ && areaInfo_->areaMode == 1; }
bool AreaManager::IsDemoBossWarning() const { return cutDemoManager_->IsRunningBossWarning(); }

void AreaManager::eachUpdate() {
    // Stepped before the checks, so in the frame where loading ends the rest of this method
    // already runs.
    lead_.step();
    if (!isReady_) return;
    auto* room = Synchronizer2::Instance();
    // Without a room or its area status the fight clock stands still too, since updateInAction()
    // comes after this.
    if (!room || !room->AreaStatus()) return;
    syncAreaStatus();
    updateInAction();
}

Routine AreaManager::lead() {
    co_await load();
    isReady_ = true;
    prepareField();
    // Waits before it checks, so one frame passes even if IsStarted(true) came during loading.
    do co_await nextFrame();
    while (!isStarted_);

    // Runs beside the loop below. Until it is through, player_ is null and play() leaves the
    // script alone.
    start(loadScript(areaInfo_->scriptFileName));
    UnitManager::Instance()->isCheckAlivePlayer = true;
    weatherManager_->setup();
    do {
        co_await nextFrame();
        play();
    } while (!isFinishArea_);

    co_await Synchronizer2::Instance()->autoWaitSameAllProgress(SyncStatus::WaitAction, nullptr);
    // Stored before isEndArea_ is raised, so whoever polls IsEndArea() finds the score and time of
    // this area.
    setupAreaResultClearData();
    co_await nextFrame();
    isEndArea_ = true;
}

Routine AreaManager::load() {
    const auto map = start(mapManager_->setup(areaInfo_->mapFileName));
    cutDemoManager_->setupAreaData(areaInfo_->areaNum);
    weatherManager_->init();
    // Turns the loader's callback into something that can be polled like the map's routine, so
    // that both load side by side.
    const auto weather = RxEx::makeFromCB([this](std::function<void()> loaded) {
                             weatherManager_->load(areaInfo_->weather, std::move(loaded));
                         }).run();
    do co_await nextFrame();
    while (map.isRunning() || !weather.isDone() || !cutDemoManager_->IsReadyArea());

    // The waves come after map, weather and demos and need a wait of their own; only then does
    // lead() raise isReady_.
    waveManager_->setup(areaInfo_);
    do co_await nextFrame();
    while (!waveManager_->IsReady());
}

void AreaManager::prepareField() {
    auto* room = Synchronizer2::Instance();
    if (auto* status = room ? room->AreaStatus() : nullptr) {
        // Not the wave manager's own, which know already who stands there.
        status->MyStatus().flag = std::make_shared<EnemyGroupFlagStatus>();
        status->MyStatus().clear();
        status->CommonStatus().clear();
    }
    mapManager_->setMovableRange(areaInfo_->radius, areaInfo_->height);
    UnitManager::Instance()->setAreaMode(areaInfo_->areaMode);
}

// A frame of the fight and of the script that leads through it.
void AreaManager::play() {
    // Due time events are queued before the script is updated, so it can hear of them in this same
    // frame.
    updateScriptTimeActionEvent();
    if (waveManager_->IsRunningWave()) showRemainingTime();
    // Each test is a reason to go on as normal: no script yet, a script still running, a finished
    // area, a decided battle. isFinishArea_ is read after update(), so a script that finishes the
    // area in its last step passes. What is left is a script that ended with nothing decided, and
    // lead() would wait on it for good.
    if (!player_ || player_->update() || isFinishArea_ || Battle::Instance()->Outcome() != BattleOutcome::None) return;
    Diagnostics::Error::stop("the script " + areaInfo_->scriptFileName + " doesn't lead to the end of its area");
    Battle::Instance()->ProgressMan()->closeTips(nullptr, 0.25f, nullptr, false);
    Battle::Instance()->end(BattleOutcome::Retired);
}

void AreaManager::setupAreaResultClearData() {
    // A copy, so the result stays put if the fight clock is set or runs on afterwards.
    clearTime_ = inActionElapsedTime_;
    if (Battle::Instance()->IsOnlineMode() && BattleScoreV2::isDebugScore_g) {
        clearScore_ = BattleScoreV2::getAreaScore();
        return;
    }
    BattleScore::Instance()->aggregateAreaScore();
    const auto total = BattleScore::Instance()->getAreaTotalScore(-1, {});
    // A missing total counts as 0.
    clearScore_ = total ? total->TotalPoint : 0;
}

// The name is taken by value because a coroutine keeps its own copy across suspensions; a
// reference could outlast the string passed in.
Routine AreaManager::loadScript(std::string scriptName) {
    auto player = std::make_unique<Common::FennicScript::MirelFennicPlayerWrapper>();
    try {
        co_await player->setup(scriptName, false, {});
    } catch (const std::exception& e) {
        Diagnostics::Error::stop("script " + scriptName + ": " + e.what());
    }
    FunctionUtil::FunctionBinder binder;
    bindFunctions(binder);
    player->addFunction("ScenarioPlayerBinder", binder);
    // Handed over only once its functions are added, as play() updates the player as soon as
    // player_ is set.
    player_ = std::move(player);
    AppTime::Instance()->resetDeltaRatio();
    AppTime::Instance()->clearAreaTime();
    showRemainingTime();
    // Told last, when the script, its functions and the clocks are in place.
    onSetup_.next({});
}

// --- with others

void AreaManager::syncAreaStatus() {
    auto* room = Synchronizer2::Instance();
    auto* status = room->AreaStatus();
    // The host writes its state and returns, in send frames only; all below this block is the
    // guest's side.
    if (room->IsGameHost()) {
        if (!AppTime::Instance()->IsSendTime()) return;
        Common::Network::AreaStatusPacket& mine = status->MyStatus();
        mine.isGameClear = waveManager_->IsClearedBattle();
        mine.gameOverStatus = uint8_t(finishCondition_->SyncGameOverStatus());
        mine.scoreTime = inActionElapsedTime_;
        mine.additionalTime = finishCondition_->LimitTimeInfo().AdditionalTime();
        status->IsUpdate(true);
        waveManager_->updateFlags();
        return;
    }
    if (!status->IsRecv()) return;
    // Marked as read before the area is compared, so a packet of another area is dropped and not
    // looked at again next frame. For a guest in area 2, a packet of area 1 changes nothing.
    status->IsRecv(false);
    const Common::Network::AreaStatusPacket& hosts = status->CommonStatus();
    if (hosts.area != areaInfo_->areaNum) return;
    waveManager_->IsClearedBattle(hosts.isGameClear);
    finishCondition_->SyncGameOverStatus(AreaFinishCondition::GameOverState(hosts.gameOverStatus));
    updateActionElapsedTime(hosts.scoreTime);
    finishCondition_->syncAdditionalTime(hosts.additionalTime);
    waveManager_->updateFlags();
    waveManager_->IsUpdate(true);
}

// Small differences are left alone so that a guest's clock doesn't jitter with each packet. At 10
// seconds here, a host's 11.5 is ignored and returns false; a host's 12 is no longer below the
// tolerance of 2, so the clock jumps to it.
bool AreaManager::updateActionElapsedTime(float sendTime) {
    if (Synchronizer2::Instance()->IsGameHost()) return true;
    if (std::abs(inActionElapsedTime_ - sendTime) < PERMIT_TIME_DEFERENCE) return false;
    inActionElapsedTime_ = sendTime;
    return true;
}

// --- the clock

void AreaManager::updateInAction() {
    if (!isInAction_) return;
    const float delta = AppTime::DeltaTime();
    inActionElapsedTime_ += delta;
    timeLimitBoss_->update(delta);
    clearAreaNumChecker_->update(waveManager_->NowArea() - 1, false);
    remainingTimeMessage();
}

void AreaManager::remainingTimeMessage() {
    const auto& limit = finishCondition_->LimitTimeInfo();
    const float threshold = Battle::Instance()->Defines()->QuestRemainingTimeAlert();
    // With a limit of 180 seconds, nothing added and a threshold of 60, the message is due once
    // 120 seconds have passed. The flag then holds it back until clear().
    if (isRemainingTimeTold_ || !limit.IsValid() || limit.RemainingTime() > threshold) return;
    isRemainingTimeTold_ = true;
    // Tells the threshold and not the true remainder, so the text reads the same even if a
    // synchronised clock has jumped past it.
    BattleUI::CutIn::UIMessage::playMessage(base::format(Configs::getMessageStr("BATTLE_MSG_REMAINING_TIME_ALERT"),
                                                         AppTime::convSecToMinRound(threshold), threshold));
}

void AreaManager::showRemainingTime() {
    if (auto* display = BattleUICtrl::Instance()) display->setTime(finishCondition_->getAreaRemainingTime());
}

// --- events

void AreaManager::pushActionEvent(UnitBase*, const std::string& typeName) {
    const bool isKnown = std::find(actionEvents_.begin(), actionEvents_.end(), typeName) != actionEvents_.end();
    // The size is tested before the push, so with three names waiting a fourth still goes in,
    // while a fifth is dropped. A name that is already waiting isn't queued twice.
    if (!isKnown && actionEvents_.size() <= ACTION_EVENT_QUEUE_MAX) actionEvents_.push_back(typeName);
}

void AreaManager::pushActionEvent(UnitBase* unit, BattleScriptActionEventType type) {
    // The queue holds text, so the value is turned into its name; one without a name queues
    // nothing.
    for (const base::EnumName& each : base::enumNames<BattleScriptActionEventType>())
        if (each.value == int(type)) return pushActionEvent(unit, std::string(each.name));
}

void AreaManager::resetActionEvent() {
    // Takes off only the oldest event; later ones stay queued.
    if (!actionEvents_.empty()) actionEvents_.pop_front();
}

void AreaManager::setTimeActEvent(const std::string& eventName, float time) {
    // While all slots are taken, a new event is dropped without a word.
    const auto free = std::find_if(timeEvents_.begin(), timeEvents_.end(), [](auto& each) { return !each.isEnable; });
    if (free != timeEvents_.end()) *free = {true, inActionElapsedTime_, time, eventName};
}

void AreaManager::updateScriptTimeActionEvent() {
    for (TimeActionEvent& event : timeEvents_) {
        if (!event.isEnable) continue;
        // An event entered at 20 with a wait of 5 stays at 24.9 and is queued at 25. If the clock
        // has gone back to 18, this is -2, and the slot is freed without an event.
        const float passed = inActionElapsedTime_ - event.entryTime;
        if (passed >= 0 && passed < event.waitTime) continue;
        event.isEnable = false;
        if (passed >= 0) pushActionEvent(nullptr, event.eventName); // else the clock has been set back
    }
}

std::string AreaManager::getRegisterStrings(const std::string& key) const {
    const std::string* text = registerStrings_.find(key);
    return text ? *text : "";
}

void AreaManager::setRegisterStrings(const std::string& key, const std::string& val) {
    // An empty value doesn't erase an older one; the key keeps its text.
    if (!key.empty() && !val.empty()) registerStrings_.set(key, val);
}

bool AreaManager::isIndestructibleSignEnemy(const std::string& enemyId) const {
    return indestructibleEnemies_.contains(enemyId);
}
bool AreaManager::isIndestructibleSignExcludeActress(base::Hash actressId) const {
    return indestructibleExcludedActresses_.contains(actressId);
}

// --- the last blow

void AreaManager::StartSlowMotion(bool) {
    // The flags rise together but can fall apart: skipFinishLastWave() lowers only the slow one,
    // and clear() goes by the other to see whether there is something to take back.
    isExecSlowEffect_ = isExecFinishLastWaveFade_ = true;
    AppTime::timeScale_g = LastWaveSlowScale;
}

void AreaManager::EndSlowMotion() {
    isExecFinishLastWaveFade_ = isExecSlowEffect_ = false;
    // Goes back to 1, not to whatever scale was in force before StartSlowMotion().
    AppTime::timeScale_g = 1;
}

// Somebody begins anew before the last blow has been played to its end.
void AreaManager::takeBackLastBlow() {
    EndSlowMotion();
    Foreground::Instance()->UniversalFader()->Ctrl()->setColor(engine::Colour::black());
}

void AreaManager::skipFinishLastWave() {
    // Leaves timeScale_g and isExecFinishLastWaveFade_ as they are; EndSlowMotion() resets both.
    completeFinishLastWaveFade_ = true;
    isExecSlowEffect_ = false;
}

void AreaManager::pauseWeather() {
    // The whole map is hidden along with the pause, and stays so until releaseWeather().
    mapManager_->object()->setActive(false);
    weatherManager_->startPause();
}

void AreaManager::releaseWeather() {
    mapManager_->object()->setActive(true);
    weatherManager_->releasePause();
}
