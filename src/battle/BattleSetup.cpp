// From the server's start to the first area.
#include "app/GameRestarter.h"
#include "app/OptionParameters.h"
#include "assets/Loader.h"
#include "battle/Battle.h"
#include "battle/BattleDefines.h"
#include "battle/BattleLogManager.h"
#include "battle/BattleResult.h"
#include "battle/BattleScoreV2.h"
#include "battle/CommunicateTalk.h"
#include "battle/NavigatorManager.h"
#include "battle/ProgressManager.h"
#include "battle/StageCalls.h"
#include "battle/UnitVoiceManager.h"
#include "battle/bullets/BulletManager.h"
#include "battle/bullets/EffectManager.h"
#include "battle/cameras/BattleCameraCtrl.h"
#include "battle/cameras/BattleCameraSwitcher.h"
#include "battle/cameras/FollowupCameraCtrl.h"
#include "battle/cameras/TransAmCloneDischarger.h"
#include "battle/cameras/WindTrailDischarger.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/skills/BattleRuleBuffs.h"
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/sync/PlayerSettingContainer2.h"
#include "battle/sync/Synchronizer2.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/RxEx.h"
#include "core/Singleton.h"
#include "core/time/AppTime.h"
#include "net/realtime/SyncStatus.h"
#include "tables/skills/SpskillanimeventdataTableAccessor.h"
#include "ui/covers/ProgressDot.h"
#include "user/Unit.h"

using engine::Routine;
using Priority = IO::Loader::LoadingPriorityType;
using State = StateMachineBase::FSMBase;

void Battle::setup(std::shared_ptr<BattleStartSetting> setting, std::shared_ptr<BattleResult> result) {
    // Has to come before setupMain, as the constructor of BattleScoreV2 reads these defines.
    defines_->setup();
    setting_ = std::move(setting);
    result_ = std::move(result);
    start(setupMain());
}

// --- dots

void Battle::beginBattleLoadProgress() {
    // Dots of an earlier load are put away first; otherwise their handle would be overwritten and
    // nothing could dispose of them.
    endBattleLoadProgress();
    progressDotHandle_ = Common::LoadingEffect::play(Common::LoadingEffect::Type::ProgressDot);
}

void Battle::addLoadProgress(const std::string&) {
    // Once the handle or its body is gone a step is passed over. The step's name is not used: each
    // call adds one dot.
    auto* body = progressDotHandle_ ? progressDotHandle_->Body() : nullptr;
    if (auto* dots = body ? body->get<Common::ProgressDot>() : nullptr) dots->setDotCount(dots->Count() + 1);
}

void Battle::endBattleLoadProgress() {
    if (auto handle = std::move(progressDotHandle_)) handle->Dispose();
}

// --- the set-up

Routine Battle::setupMain() {
    beginBattleLoadProgress();
    Common::AppTime::Instance()->init();
    synchronizer_ = Synchronizer2::Instance();
    // Cleared before the server is asked: callStartGame only sets the first two when something
    // fails, and keeps the old isOutsidePeriod_ if no answer comes.
    isDisconnected_ = isHostLosted_ = isOutsidePeriod_ = false;
    battleLogManager_ = std::make_unique<BattleLogManager>();
    // Set before BattleScoreV2::initialize below, which asks for the mode and lays out areas only
    // for an online battle.
    isOnlineMode_ = setting_->isOnlineMode;
    const auto* stage = NowStageDataLine();
    // Everything below reads the stage, so without one the game is told to restart and the set-up
    // ends here.
    if (!stage) {
        ServiceLocator<GameRestarter>::Instance()->notifyForce("");
        co_return;
    }
    highDifficulty_ = stage->highDifficulty;
    // Slots are numbered from 1 there and from 0 here: slot 1 becomes index 0 of playerSettings.
    myPlayerNum_ = Synchronizer2::BattlePlayerSlotNum() - 1;
    result_->isPlayed = true;
    result_->isScenarioSkip = setting_->isScenarioSkip;
    result_->myPlayerNum = myPlayerNum_;
    result_->setParty(*setting_);
    BattleScoreV2::initialize(int(stage->areas.size()), 1);
    synchronizer_->requestSyncMainProgress(SyncStatus::NotReady);

    co_await callStartGame();
    // callStartGame returns nothing; how it went is in the flags. These two end the set-up, while
    // isOutsidePeriod_ below leads to a phase of its own, before any unit is loaded.
    if (isDisconnected_ || isHostLosted_) co_return;
    makeIndex();
    if (bulletManager_) bulletManager_->setupShellPtcl();
    if (isOutsidePeriod_) {
        state_.transition(State::state<&Battle::phaseOutsidePeriod>(this));
        co_return;
    }
    co_await engine::nextFrame();

    IO::Loader::LoadingPriority(isOnlineMode_ ? Priority::Midlle : Priority::High);
    BattleCameraSwitcher::Instance()->setCameraRender(false);
    EffectManager::Instance()->setup();
    windTrailDischarger_ = std::make_unique<::WindTrailDischarger>();
    transAmCloneDischarger_ = std::make_unique<::TransAmCloneDischarger>();
    // The three load side by side, and the routine goes on when the last is done. setupPlayerUnit
    // below needs the unit manager ready.
    co_await engine::whenAll(unitManager_->setup(), windTrailDischarger_->setup(transform()),
                             transAmCloneDischarger_->setup(transform()))
        .run();

    addLoadProgress("UnitManager");
    // Before the units are made, as setupPlayerUnit applies these buffs to them.
    ruleBuffs_->analysisBattleStartSetting(setting_.get());
    co_await setupPlayerUnit();

    addLoadProgress("setupPlayerVoice");
    co_await setupPlayerVoice();

    addLoadProgress("CommunicateTalk");
    commTalk_->setup(stage->ctalkCondition);
    followCamera_ = BattleCameraCtrl::Instance()->object()->getOrAdd<FollowupCameraCtrl>();
    followCamera_->setup();
    // setup may return before the camera can be used, so the routine waits until it reports ready.
    co_await engine::until([this] { return followCamera_->IsReady(); });

    addLoadProgress("BulletManager");
    co_await engine::whenAll(bulletManager_->setupColliderPool(bulletManager_->BulletColliderPoolSizeMax()),
                             bulletManager_->setupSetoffColliderPool(32))
        .run();

    addLoadProgress("waitSameAllProgress");
    // Waits for the other devices to have loaded as well. Somebody may drop out meanwhile, hence
    // the check after it.
    co_await progressManager_->together(SyncStatus::LoadFile);
    if (checkQuit()) co_return;

    addLoadProgress("ProgressManager");
    progressManager_->setup(setting_, result_, ruleBuffs_.get());
    forgetEnd();
    // Comes last, since the main phase works with the units, voices, pools and progress manager
    // set up above.
    state_.transition(State::state<&Battle::phaseMain>(this));
}

Routine Battle::callStartGame() {
    // Frontier and tutorial battles take the simple way below even when the mode is online.
    if (isOnlineMode_ && !setting_->IsFrontierMode() && !setting_->IsTutorialMode()) {
        co_await callStartGameMulti();
        co_return;
    }
    synchronizer_->setup();
    // Without an answer the flag keeps its value, which setupMain has set to false.
    isOutsidePeriod_ = (co_await StageCalls::start(setting_, result_).run()).value_or(isOutsidePeriod_);
}

// The host asks the server, and everybody begins with what it has answered. Who has no part in that leaves the room.
Routine Battle::callStartGameMulti() {
    if (IsHost()) {
        if (checkQuit()) co_return;
        // One list for both the server and the other devices, so that they agree even if somebody
        // comes or goes while the server answers.
        const auto members = synchronizer_->StockMemberList();
        const auto isOutside = co_await StageCalls::prepareStartMulti(result_, synchronizer_->LobbyId(), members).run();
        isOutsidePeriod_ = isOutside.value_or(isOutsidePeriod_);
        // No id means no battle. Outside the period this does not count as a lost connection, so
        // that setupMain reaches phaseOutsidePeriod rather than just ending.
        if (result_->gameId.empty()) { // the others hear of it by the end of the room
            isDisconnected_ = !isOutsidePeriod_;
            checkQuit();
            co_return;
        }
        synchronizer_->requestUpdateGameProgress(result_->gameId, isOutsidePeriod_, members);
        while (!synchronizer_->IsSameHostProgress()) co_await engine::nextFrame();
    }

    // From here the host goes the same way as the others.
    if (checkQuit()) co_return;
    synchronizer_->requestSyncMainStatus(SyncStatus::SyncStart);
    for (;;) {
        // Asked before the condition and again each frame, so that a device does not wait on for a
        // host who is gone.
        if (checkQuit()) co_return;
        if (synchronizer_->IsRecieveCondition()) break;
        co_await engine::nextFrame();
    }
    // The host, too, takes id and period from the synchronizer, so all devices go on with the same
    // values.
    result_->gameId = synchronizer_->GameId();
    isOutsidePeriod_ = synchronizer_->IsOutsidePeriod();
    // Lowered once used; left up, it would let the loop above pass at once the next time.
    synchronizer_->IsRecieveCondition(false);
    synchronizer_->clearSyncMainStatusCallback();
    if (isOutsidePeriod_) co_return;
    // A device whose user is not among the members counts as disconnected, and the check below
    // deals with it before the members are fixed.
    if (!synchronizer_->isJoinBattle(synchronizer_->UserName())) isDisconnected_ = true;

    if (checkQuit()) co_return;
    synchronizer_->fixBattleMember();
    if (checkQuit()) co_return;
    const auto isStarted = co_await StageCalls::startMulti(setting_, result_).run();
    // Only a plain false ends the battle; a missing answer counts as started.
    if (!isStarted.value_or(true)) isDisconnected_ = true;
    // The result is not needed, as the routine ends here anyway; setupMain looks at the flags.
    checkQuit();
}

// --- who plays

static std::vector<std::string> getCharaMusicList(const UserData::Unit& unit) {
    return Singleton<SpskillanimeventdataTableAccessor>::Instance()->getMusic(unit.Character()->SpSklId()).toArray();
}

engine::Stream<engine::Unit> Battle::generatePlayer(int slot, bool isLocal, bool isAssistance) {
    const auto& unit = setting_->playerSettings[size_t(slot)];
    UnitManager::GeneratePlayerInfo info;
    info.playerSetting = unit;
    // Current and local differ: offline every unit is local, but only the one in this player's
    // slot is current.
    info.isCurrent = slot == myPlayerNum_;
    info.isLocal = isLocal;
    info.isTutorial = setting_->IsPractice();
    info.isAssistance = isAssistance;
    // The id is made from the slot. setupPlayerUnit gets the slot back from it, and BattleScoreV2
    // files points under its hash.
    info.objId = ObjId::generateId(ObjId::ManagedType::Player, slot);
    for (std::string& music : getCharaMusicList(*unit)) charaMusicList.push_back(std::move(music));
    // info is captured by value, since the callback may run after this function has returned. The
    // stream ends when the unit is made.
    return RxEx::makeFromCB([info](std::function<void()> made) {
        UnitManager::Instance()->generatePlayer(info, [made](UnitBase*) { made(); });
    });
}

Routine Battle::setupPlayerUnit() {
    auto* effects = EffectManager::Instance();
    // generatePlayer only appends to this list, so the music of an earlier battle would stay in
    // it.
    charaMusicList.clear();
    co_await engine::until([&] { return effects->isLoadRequestComplete(); });

    std::vector<engine::Stream<engine::Unit>> players;
    if (isOnlineMode_) {
        // May be null; then nobody counts as assisted.
        const auto* others = synchronizer_->PlayerSetting();
        for (int slot = 0; slot < BattlePlayerMax(); slot++)
            if (isExistPlayer(slot))
                players.push_back(generatePlayer(
                    slot, slot == myPlayerNum_,
                    others && (others->IsAssistances()[size_t(slot)] || others->IsCompleteAssistance()[size_t(slot)])));
    } else {
        const auto options = Singleton<Config::OptionParameters>::Instance();
        // Offline this device's options hold for all units, as it plays them all.
        const bool isAssistance = options->IsBattleOperationAssistance || options->IsCompleteBattleOperation;
        for (int slot = 0; slot < int(setting_->playerSettings.size()); slot++)
            if (setting_->playerSettings[size_t(slot)]) players.push_back(generatePlayer(slot, true, isAssistance));
    }
    co_await engine::whenAll(players);

    if (isEnableMarch) {
        BattleStartSetting::MarchData& march = BattleStartSetting::march;
        // The march data is static and outlives a battle. The first battle records the party,
        // later ones give the units their kept status back, which is possible only now that the
        // units exist.
        march.isInit ? march.popPlayerUnitStatus() : march.init(*setting_);
        march.isInit = true;
    }
    constexpr int frontierBuff = 10;
    ruleBuffs_->setPassiveSkillPlayer(frontierBuff);
    // Making the units and buffs may have asked for further effects; onEffectLoadedSetup below
    // relies on their being there.
    co_await engine::until([&] { return effects->isLoadRequestComplete(); });

    for (const engine::Ref<UnitBase>& unit : unitManager_->getPlayerList()) {
        if (!unit) continue;
        if (auto* skills = unit->SkillCtrl()) skills->activatePassiveskillOneTimeCheck();
        unit->ListIndex = getPlayerId2StuffId(unit->objId.PlayerSlot());
        if (auto* main = unit->MainCtrl()) main->onEffectLoadedSetup();
    }
    unitManager_->setActivePlayerObjects(true);
    unitManager_->startupPlayerUnits();
    // Starting the units sets off loading of its own, so the routine ends only when their logic
    // and actions are in.
    co_await engine::until([this] { return !unitManager_->isLoadingLogicOrAction(); });
}

Routine Battle::setupPlayerVoice() {
    std::vector<engine::Stream<engine::Unit>> voices;
    // Before the streams below, whose callbacks use the instance.
    UnitVoiceManager::initialize();
    for (int slot = 0; slot < int(setting_->playerSettings.size()); slot++) {
        if (!isExistPlayer(slot)) continue;
        const base::Hash actress = setting_->playerSettings[size_t(slot)]->Character()->ExActressId();
        voices.push_back(RxEx::makeFromCB([actress](std::function<void()> loaded) {
            UnitVoiceManager::Instance()->setupActressVoice(actress, std::move(loaded));
        }));
    }
    // The navigator loads along with the voices, so whenAll below waits for both, and preSetup
    // runs only once everything is in.
    voices.push_back(RxEx::makeFromCB([isTutorial = IsTutorial()](std::function<void()> loaded) {
        BattleNavigator::NavigatorManager::initialize(isTutorial, std::move(loaded));
    }));
    co_await engine::whenAll(voices);
    UnitVoiceManager::Instance()->preSetup();
}
