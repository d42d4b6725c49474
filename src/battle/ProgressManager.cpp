#include "battle/ProgressManager.h"
#include "app/Game.h"
#include "app/RegularGarbageCollector.h"
#include "assets/Loader.h"
#include "assets/PremiseAssetProxy.h"
#include "battle/Battle.h"
#include "battle/BattleDefines.h"
#include "battle/BattleLogManager.h"
#include "battle/BattleResult.h"
#include "battle/BattleScore.h"
#include "battle/BattleScoreInfo.h"
#include "battle/BattleSoundPlayer.h"
#include "battle/BattleWarning.h"
#include "battle/CommunicateTalk.h"
#include "battle/NavigatorManager.h"
#include "battle/StageCalls.h"
#include "battle/TemplatePoolManager.h"
#include "battle/areas/AreaFinishCondition.h"
#include "battle/areas/AreaManager.h"
#include "battle/areas/WaveManager.h"
#include "battle/bullets/BulletManager.h"
#include "battle/bullets/EffectManager.h"
#include "battle/cameras/BattleCameraSwitcher.h"
#include "battle/cameras/CutDemoManager.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/hud/banners/BattleFxCtrl.h"
#include "battle/hud/banners/FxAreaResult.h"
#include "battle/skills/JustCounts.h"
#include "battle/sync/Synchronizer2.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/RxEx.h"
#include "core/Singleton.h"
#include "core/time/AppTime.h"
#include "engine/Pace.h"
#include "engine/Time.h"
#include "net/realtime/SyncStatus.h"
#include "screens/room/BattleRoomController.h"
#include "screens/room/ConnectionStatus.h"
#include "sound/Player.h"
#include "ui/AutoSafeAreaRectTransform.h"
#include "ui/covers/Fader.h"
#include "ui/covers/Foreground.h"
#include "ui/covers/UniversalFader.h"
#include "user/Unit.h"
#include "user/UserStatus.h"
#include <cmath>

using BattleNavigator::NavigatorManager;
using BattleUI::BattleUICtrl, BattleUI::Fx::BattleFxCtrl;
using Common::AppTime, Common::LoadingEffect;
using Core::SafeArea::AutoSafeAreaRectTransform;
using engine::nextFrame, engine::Routine;
using Priority = IO::Loader::LoadingPriorityType;

COMPONENT(ProgressManager)

ProgressManager::ProgressManager() = default;
ProgressManager::~ProgressManager() = default;

void ProgressManager::fields(engine::Fields& f) {
    f("areaManager_", areaManager_);
    f("waveManager_", waveManager_);
}

void ProgressManager::created() {
    cover();
    handle_ = LoadingEffect::play(LoadingEffect::Type::SetupBattle);
    prev9x16mode_ = AutoSafeAreaRectTransform::ForceSet9x16();
    AutoSafeAreaRectTransform::setForceSet9x16(false);
}

void ProgressManager::eachUpdate() { progress_.step(); }

void ProgressManager::destroyed() {
    progress_ = {};
    if (handle_) handle_->Dispose();
    removeDisplay();
    if (areaManager_) areaManager_->ClearAreaNumChecker().onDestroy();
    BattleScore::terminate();
}

void ProgressManager::setup(std::shared_ptr<BattleStartSetting> setting, std::shared_ptr<BattleResult> result,
                            const BattleRuleBuffs* buffs) {
    setting_ = std::move(setting);
    result_ = std::move(result);
    buffs_ = buffs;
    warning_ = std::make_unique<BattleWarning>();
    result_->canFollow = false;
    const auto* stage = Battle::Instance()->NowStageDataLine();
    areaNum_ = int(stage->areas.size());
    isEnableTimeSaving_ = stage->IsEnableTimeSaving();
    isEnableResetBossPosition_ = stage->ISEnableResetBossPosition();
    if (setting_->isDebugMode) nowArea_ = std::clamp(setting_->areaNo, 1, std::max(1, areaNum_));
    BattleScore::initialize(areaNum_, nowArea_, stage->stageTimeScore);
    readAreaInfo();
    BattleSoundPlayer::Instance()->setup(stage->IsEnableChangeFadeMusic());
    progress_ = lead();
}

bool ProgressManager::IsDemo() const {
    return isDisableSyncUnit_ || isRunningAreaResult_ || (areaManager_ && areaManager_->CutMan()->IsRunning());
}

// --- waiting

// Nothing is gained by hurrying while the others load.
Routine ProgressManager::together(SyncStatus progress) {
    const bool isHurried = std::exchange(hurry_, nullptr) != nullptr;
    co_await Synchronizer2::Instance()->autoWaitSameAllProgress(progress, nullptr);
    if (isHurried) hurry_ = engine::Pace::hurry();
}

// --- the course of a battle

Routine ProgressManager::lead() {
    co_await setupStage();
    while (!isClear_ && !isAbort_) {
        switch (co_await playArea()) {
        case BattleOutcome::None:
            clearArea();
            isClear_ = ++nowArea_ > areaNum_;
            if (!isClear_) co_await showAreaResult();
            break;
        case BattleOutcome::Retried: co_await retry(); break;
        case BattleOutcome::Retired:
            if (!co_await waitExit()) co_return;
            break;
        case BattleOutcome::LostRoom: co_return; // `leaveLostRoom` has taken over
        }
        if (!isClear_ && !isAbort_) co_await makePools();
    }
    if (!setting_->isDebugMode) co_await callEnd();

    auto* room = Synchronizer2::Instance();
    room->clearBattleMember();
    if (setting_->IsTutorialMode() || !setting_->isOnlineMode) room->reset();
    quit();
    co_await nextFrame();
    handOver();
}

Routine ProgressManager::setupStage() {
    display_ = BattleUICtrl::createBattleUI().run();
    co_await display_;
    const auto display = RxEx::makeFromCB([](std::function<void()> set) {
                             if (auto* display = BattleUICtrl::Instance()) display->setup(std::move(set));
                         }).run();

    CutDemoManager* demos = areaManager_->CutMan();
    const auto& unit = setting_->playerSettings.at(size_t(Battle::Instance()->MyPlayerNum()));
    const UserData::Chara* character = unit ? unit->Character().get() : nullptr;
    demos->setupStageData(setting_->stageCode, character ? character->ActressId() : base::Hash(),
                          character ? character->ExActressId() : base::Hash());
    co_await display;
    while (!demos->IsReadyStage()) co_await nextFrame();
    if (auto* effects = BattleFxCtrl::Instance()) effects->InActiveAllFx();
    Battle::Instance()->addLoadProgress("setupStage");

    preparationStageBattle();
    startArea();
    co_await engine::until([this] { return !isLoading(); });
    Battle::Instance()->addLoadProgress("loadStageData");

    co_await makePools();
    Battle::Instance()->addLoadProgress("makePools");

    co_await together(SyncStatus::WaitBattle);
    co_await RegularGarbageCollector::unloadResources().run();
    IO::Loader::LoadingPriority(Priority::Low);
    BattleCameraSwitcher::Instance()->setCameraRender(true);
    Battle::Instance()->addLoadProgress("waitSetting");
}

Routine ProgressManager::makePools() {
    auto* bullets = BulletManager::Instance();
    bullets->fixRequestCreatePool();
    bullets->executeCreatePool();
    do co_await nextFrame();
    while (!bullets->isLoadRequestComplete() || !EffectManager::Instance()->isLoadRequestComplete());
}

engine::RoutineOf<BattleOutcome> ProgressManager::playArea() {
    Battle* battle = Battle::Instance();
    if (battle->checkOnlineDisp()) co_return BattleOutcome::LostRoom;
    AppTime::Instance()->resetDeltaRatio();
    UnitManager::Instance()->resetAreaChangePlayerUnit();
    waveManager_->setPlayerStartParam();
    battle->forgetEnd();
    BattleUICtrl::Instance()->reset();
    BattleScore::Instance()->setCurrentAreaNumber(nowArea_);
    isRequestBossEscape_ = false;
    setupBattleWarning(-2); // until the area's script sets a limit
    areaManager_->IsStarted(true);
    areaSetupHandle_ = areaManager_->OnSetupAsObservable().subscribe([this](const engine::Unit&) {
        isReady_ = true;
        if (Battle::Instance()->IsDisplayDialog()) return;
        // The screen stays covered until there is something to see.
        areaSetupHandle_ = areaManager_->CutMan()->IsAnimationPlayReady().stream().subscribe([this](bool isPlaying) {
            if (!isPlaying) return;
            areaSetupHandle_.dispose();
            closeTips(nullptr, 0.25f, [] {}, false);
        });
    });

    for (;;) {
        co_await nextFrame();
        if (areaManager_->IsEndArea() || battle->Outcome() != BattleOutcome::None) break;
        updateInAction();
    }
    isReady_ = false;
    co_return areaManager_->IsEndArea() ? BattleOutcome::None : battle->Outcome();
}

void ProgressManager::updateInAction() {
    if (!areaManager_->IsInAction() || AppTime::Instance()->IsPause()) return warning_->reset();
    warning_->update(areaManager_->FinishCondition().LimitTimeInfo().ElapsedTime());
    if (auto* display = BattleUICtrl::Instance()) display->setTimeWarningActive(warning_->IsWarning());
    if (auto* score = BattleScore::Instance()) score->update();
    questTotalElapsedTime_ += AppTime::DeltaTime();
}

static void freePools() {
    BulletManager::Instance()->freeAll(true);
    EffectManager::Instance()->freeAll(true);
}

void ProgressManager::clearArea() {
    Sound::Player::stopAllSE();
    UnitManager::Instance()->disableCtrlPlayerUnit();
    UnitManager::enemyPause_g = false;
    makeAreaResult();
    warning_->reset();
    Battle::Instance()->CommTalk()->clearArea();
    areaManager_->clear();
}

Routine ProgressManager::showAreaResult() {
    NavigatorManager::Instance()->battleRestart();
    freePools();
    BattleScore::Instance()->setCurrentAreaNumber(nowArea_);

    isRunningAreaResult_ = true;
    IO::Loader::LoadingPriority(Priority::Midlle);
    auto* cameras = BattleCameraSwitcher::Instance();
    cameras->setCameraRender(false);
    using BattleUI::Fx::AreaResult::FxAreaResult;
    auto* effects = BattleFxCtrl::Instance();
    auto* effect = dynamic_cast<FxAreaResult*>(effects->getFxBase(BattleFxCtrl::FxType::AreaResult));
    const auto demoStart = effect->OnCutDemoStartAsObservable().first().run();
    using BattleUI::UITextures;
    UITextures* textures = BattleUICtrl::Instance()->Textures();
    co_await textures->loadAllUnitIcons(UITextures::LoadType::Bustshot, true).run();

    CutDemoManager* demos = areaManager_->CutMan();
    effects->startFx(BattleFxCtrl::FxType::AreaResult);
    do {
        Battle::Instance()->forgetEnd(); // a retry comes too late, and no demo would begin
        co_await nextFrame();
    } while (!demos->IsAnimationPlayTiming());
    effect->setAreaInfo(areaInfo_.areaNum + 1, areaInfo_.lastAreaNum, areaManager_->getClearScore(),
                        areaManager_->ClearTime());
    co_await demoStart;
    co_await engine::timer(0.1).asUnit().run();

    isDisableSyncUnit_ = false;
    ServiceLocator<Common::TemplatePoolManager>::Instance()->unloadAllTemplate();
    startArea();
    co_await engine::timer(1).asUnit().run();
    co_await engine::until([this] { return !isLoading(); });
    co_await together(SyncStatus::AreaResult);

    demos->changeAnimationPlay(demos->AreaResultDemoId2());
    const auto unloading = RegularGarbageCollector::unloadResources().run();
    IO::Loader::LoadingPriority(Priority::Low);
    cameras->setCameraRender(true);
    do co_await nextFrame();
    while (!CutDemoManager::isAnimationEnd_g || !unloading.isDone());

    co_await RxEx::makeFromCB(
        [effect](std::function<void()> uncovered) { effect->endAreaResult(std::move(uncovered)); });
    if (setting_->isOnlineMode)
        areaResultHandle_ = LoadingEffect::playAsObservable(LoadingEffect::Type::Loading, 0.25f).subscribe();
    effect->remove();
    textures->onRemove(UITextures::LoadType::Bustshot);
    co_await RegularGarbageCollector::unloadResources().run();
    isRunningAreaResult_ = false;
    demos->initPlayer();
}

Routine ProgressManager::retry() {
    Battle* battle = Battle::Instance();
    auto* units = UnitManager::Instance();
    units->disableCtrlPlayerUnit();
    isDisableSyncUnit_ = true;
    battle->CommTalk()->clearArea();
    cover();
    while (waveManager_->IsRunning()) co_await nextFrame();
    battle->CommTalk()->clearStage();
    areaManager_->clear();
    isClear_ = false;
    Sound::Player::stopAllSE();
    BattleSoundPlayer::Instance()->stopBGM(0);

    constexpr int retryType = 10;
    if (!setting_->isDebugMode &&
        (setting_->IsFrontierMode() || (!setting_->IsTutorialMode() && !setting_->isOnlineMode)))
        co_await StageCalls::retry(setting_, result_, retryType).run();
    co_await together(SyncStatus::ForceRetry);

    Sound::Player::stopAllSE();
    units->instantlyChangePlayer();
    CutDemoManager* demos = areaManager_->CutMan();
    demos->stopAll();
    demos->stopFade();
    clearArea();
    demos->clearAreaData();
    nowArea_ = 1;
    questTotalElapsedTime_ = 0;
    NavigatorManager::Instance()->retryReset();
    freePools();
    units->stopRoutines();
    units->removeUnitList(UnitType::Enemy);
    areaManager_->ClearAreaNumChecker().onRetryReset();
    units->resetGameRetryPlayerUnit();
    if (Battle::isEnableMarch) BattleStartSetting::march.popPlayerUnitStatus();
    battle->LogMan()->reset();
    BattleScore::restart(nowArea_);
    BattleUICtrl::Instance()->restart();
    areaManager_->EndSlowMotion();

    // A fade may have left its picture.
    const auto cleaning = Foreground::Instance()->UniversalFader()->Ctrl()->resetup(false, true, false, false).run();
    if (handle_) handle_->Dispose();
    handle_ = LoadingEffect::play(LoadingEffect::Type::SetupBattle);
    preparationStageBattle();
    ServiceLocator<Common::TemplatePoolManager>::Instance()->unloadUnusedTemplate();
    isDisableSyncUnit_ = false;
    startArea();
    co_await engine::until([this] { return !isLoading(); });
    co_await cleaning;
}

void ProgressManager::exitWithHost() {
    Battle* battle = Battle::Instance();
    if (battle->IsExitOrRequest()) return;
    auto* effects = BattleFxCtrl::Instance();
    if (!effects) return battle->end(BattleOutcome::Retired);
    effects->leaveWith(BattleUI::Fx::FxType::GameOver, [] { Battle::Instance()->end(BattleOutcome::Retired); });
}

// Together with all others. False: the room has been lost meanwhile.
engine::RoutineOf<bool> ProgressManager::waitExit() {
    if (Battle::Instance()->checkOnlineDisp()) co_return false;
    const auto isPassed = std::make_shared<bool>(false);
    Synchronizer2::Instance()->waitSameAllProgress(SyncStatus::ForceExit, [isPassed] { *isPassed = true; });
    while (!*isPassed) {
        if (Battle::Instance()->checkOnlineDisp()) co_return false;
        co_await nextFrame();
    }
    isAbort_ = true;
    NavigatorManager::Instance()->battleEnd();
    clearArea();
    cover();
    isClear_ = false;
    co_return true;
}

// --- areas

void ProgressManager::readAreaInfo() {
    constexpr int stagesOwn = 1; // supporter
    areaInfo_.setup(*setting_, nowArea_, setting_->supportType == stagesOwn, *buffs_);
}

void ProgressManager::preparationStageBattle() {
    Battle::Instance()->forgetEnd();
    stageFlags = {};
    BattleScore::Instance()->setCurrentAreaNumber(nowArea_);
}

void ProgressManager::startArea() {
    readAreaInfo();
    areaManager_->setup(&areaInfo_);
    Battle::Instance()->CommTalk()->setupArea(nowArea_);
}

bool ProgressManager::isLoading() const {
    return !BulletManager::Instance()->isLoadRequestComplete() || !EffectManager::Instance()->isLoadRequestComplete() ||
           !areaManager_->IsReady();
}

void ProgressManager::setupBattleWarning(float limitTime) {
    BattleDefines* defines = Battle::Instance()->Defines();
    warning_->setup(limitTime < -1 ? 36000 : limitTime, defines->getValue("warningTimeRest"),
                    defines->getValue("warningHpRatio"));
}

void ProgressManager::stopWarning() { warning_->reset(); }

// --- what is seen meanwhile

void ProgressManager::cover() {
    hurry_ = engine::Pace::hurry();
    if (auto* foreground = Foreground::Instance()) foreground->UniversalFader()->play(1, 0, nullptr, false, true);
}

void ProgressManager::closeTips(Callback uncovered, float fadeSeconds, Callback unloaded, bool callGC) {
    hurry_ = nullptr;
    areaResultHandle_.dispose();
    if (auto handle = std::move(handle_)) handle->Dispose();
    using Common::UniversalFader::Tips;
    if (auto tips = Tips::Instance().Fader(); tips && tips->CurrentTarget())
        Tips::Instance().close(std::move(uncovered), fadeSeconds, std::move(unloaded), callGC);
    Common::ConnectionStatus::Overlay::Handler::hide(true);
    Battle::Instance()->endBattleLoadProgress();
}

// --- the end

void ProgressManager::makeAreaResult() {
    BattleLogManager* logs = Battle::Instance()->LogMan();
    if (!logs) return;
    PlayerLog& log = logs->PlayerLog();
    for (const engine::Ref<UnitBase>& unit : UnitManager::Instance()->getPlayerList()) {
        if (!unit) continue;
        const UnitMainCtrl* main = unit->MainCtrl();
        const bool isSupporter = main && main->Supporter;
        const int slot = isSupporter ? DEFAULT_SUPPORTER_SLOT_ID : unit->objId.PlayerSlot();
        log.setRemainedHp(slot, isSupporter, int(unit->getHitPoint()));
        log.setAttackCount(slot, isSupporter, unit->TotalAttackCount());
        log.setAttackHitCount(slot, isSupporter, unit->TotalAttackHitCount());
        log.setDefeatCount(slot, isSupporter, unit->TotalDefeatCount());
    }
    log.setClearTime(nowArea_, areaManager_->InActionElapsedTime());
    const float additionalTime = areaManager_->FinishCondition().LimitTimeInfo().AdditionalTime();
    if (auto* score = BattleScore::Instance()) score->addAdditionalTime(additionalTime);
}

void ProgressManager::makeBattleResult() {
    if (!result_) return;
    result_->isCleared = isClear_;
    const auto* info = BattleScore::Instance()->ScoreInfo();
    result_->scoreInfo = info ? std::make_shared<BattleScoreInfo>(*info) : nullptr;
    result_->totalScore = BattleScore::Instance()->TotalScore();
    result_->totalTime = std::floor(Battle::Instance()->LogMan()->PlayerLog().getTotalAreaClearTime());
}

Routine ProgressManager::callEnd() {
    BattleScore::Instance()->calcTotalScore(isClear_);
    BattleLogManager* logs = Battle::Instance()->LogMan();
    logs->syncSelfUnitBattleLog();
    if (setting_->isOnlineMode && !setting_->IsFrontierMode() && !setting_->IsTutorialMode()) {
        co_await callEndMulti();
        co_return;
    }
    co_await StageCalls::end(setting_, result_,
                             {isClear_, logs->PlayerLog().getSlotTotalScore(), logs->DefeatLog().toListForApi(),
                              logs->PlayerLog().toApiData()})
        .run();
}

Routine ProgressManager::tellOutcome() {
    BattleLogManager* logs = Battle::Instance()->LogMan();
    co_await StageCalls::prepareEndMulti(result_,
                                         {isClear_, 0, logs->DefeatLog().toListForApi(), logs->PlayerLog().toApiData()})
        .run();
}

Routine ProgressManager::callEndMulti() {
    connectingIcon_ = LoadingEffect::playAsObservable(LoadingEffect::Type::Connecting, 0.5f).subscribe();
    auto* room = Synchronizer2::Instance();
    // The battle is over: nobody is kept here by another one who goes on talking, but never comes so far.
    constexpr double Patience = 30;
    const double latest = engine::Time::unscaledTime() + Patience;
    const auto together = [&](SyncStatus progress) {
        const engine::Stream<engine::Unit> all = RxEx::makeFromCB(
            [=](std::function<void()> passed) { room->waitSameAllProgress(progress, std::move(passed)); });
        const double left = latest - engine::Time::unscaledTime();
        return engine::race<engine::Unit>({all, engine::timer(left, engine::Clock::Unscaled).asUnit()});
    };
    co_await together(SyncStatus::CollectResult);
    BattleScore::Instance()->setMultiSyncDataResultAndLog(isClear_);
    room->initMyResult();
    // The host tells the outcome for all. Who has lost the room, or patience, tells her own.
    const bool isHost = Battle::Instance()->IsHost();
    if (isHost) co_await tellOutcome();
    co_await together(SyncStatus::PrepareEnd);
    const bool isLate = engine::Time::unscaledTime() >= latest;
    if (!isHost && (isLate || !room->IsInRoom() || !room->IsEnableHost())) co_await tellOutcome();
    const auto ending = StageCalls::endMulti(result_).run();
    if (isHost) room->requestUpdateGameProgress("", false, {});
    co_await ending;
    isClear_ = result_->isCleared; // the server has the last word
    connectingIcon_.dispose();
    room->requestSyncMainStatus(SyncStatus::Result);
}

// It lies below the game, not below the battle, and may still be on its way.
void ProgressManager::removeDisplay() {
    display_.cancel();
    BattleUICtrl::removeBattleUI();
}

// Everything that the battle has made goes, but for the ground under a message that is still to be read.
void ProgressManager::quit(bool isStageKept) {
    makeBattleResult();
    CutDemoManager* demos = areaManager_ ? areaManager_->CutMan() : nullptr;
    if (demos) demos->reset();
    if (auto* units = UnitManager::Instance()) {
        units->stopRoutines();
        units->removeAllUnit();
    }
    UnitManager::enemyPause_g = false;
    removeDisplay();
    BattleSoundPlayer::Instance()->stopBGM(0);
    freePools();
    if (areaManager_ && !isStageKept) areaManager_->clearStage();
    if (demos) demos->clearStageData();
    ServiceLocator<Common::TemplatePoolManager>::Instance()->unloadAllTemplate();
}

void ProgressManager::handOver() {
    AutoSafeAreaRectTransform::setForceSet9x16(prev9x16mode_);
    Singleton<Sub::PremiseAssetProxy>::Instance()->Dispose();
    const auto game = Game::Instance();
    if (setting_->isDebugMode) {
        game->DStartData().gotoBattle = true;
        game->createBattle();
    } else if (setting_->IsTutorialMode()) {
        cover();
        ServiceLocator<Fx::Fader>::Instance()->play(0, 0, false);
        UserStatus::Instance()->tutorialData.advanceMainNext();
        setting_->IsTutorialFirstStage() ? game->createForceTutorial() : game->createForceTutorialStageResultPage();
    } else {
        if (Battle::isEnableMarch) BattleStartSetting::march.pushPlayerUnitStatus();
        setting_->isOnlineMode && !setting_->IsFrontierMode() ? game->createForceTopMultiStageResultPage()
                                                              : game->createForceTopSingleStageResultPage();
    }
}

void ProgressManager::requestDisconnect() {
    Battle* battle = Battle::Instance();
    if (battle->Outcome() == BattleOutcome::LostRoom) return;
    battle->end(BattleOutcome::LostRoom);
    progress_ = leaveLostRoom(); // whatever the battle was doing
}

Routine ProgressManager::leaveLostRoom() {
    isAbort_ = true;
    isReady_ = false; // nobody has to ask for the room any more
    closeTips(nullptr, 0, nullptr, true);
    Singleton<Pages::Frame::BattleRoom::BattleRoomController>::Instance()->reset();
    if (areaManager_ && warning_) clearArea(); // else the room was lost before there was anything to clear
    isClear_ = false;
    if (warning_) quit(true);
    if (auto* foreground = Foreground::Instance()) foreground->UniversalFader()->play(0, 0, nullptr, false, true);
    ServiceLocator<Fx::Fader>::Instance()->play(0, 0, false);
    Synchronizer2::Instance()->clearBattleMember();

    while (Battle::Instance()->IsDisplayDialog()) co_await nextFrame();
    if (areaManager_ && warning_) areaManager_->clearStage();
    AutoSafeAreaRectTransform::setForceSet9x16(prev9x16mode_);
    Singleton<Sub::PremiseAssetProxy>::Instance()->Dispose();
    cover();
    Game::Instance()->createForceTopMultiTopPage();
}
