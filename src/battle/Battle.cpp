#include "battle/Battle.h"
#include "app/AppInfo.h"
#include "app/Game.h"
#include "app/GraphicsSettingRegister.h"
#include "battle/BattleDefines.h"
#include "battle/BattleLogManager.h"
#include "battle/BattleResult.h"
#include "battle/BattleSoundPlayer.h"
#include "battle/Collabo.h"
#include "battle/CommunicateTalk.h"
#include "battle/NavigatorManager.h"
#include "battle/ProgressManager.h"
#include "battle/ScenarioPlayerBattle.h"
#include "battle/UnitVoiceManager.h"
#include "battle/areas/AreaManager.h"
#include "battle/areas/WaveManager.h"
#include "battle/bullets/BulletManager.h"
#include "battle/bullets/CollisionManager.h"
#include "battle/cameras/CutDemoManager.h"
#include "battle/cameras/FollowupCameraCtrl.h"
#include "battle/cameras/TransAmCloneDischarger.h"
#include "battle/cameras/WindTrailDischarger.h"
#include "battle/control/MouseCtrl.h"
#include "battle/hud/banners/BattleFxCtrl.h"
#include "battle/hud/buttons/BattleInput.h"
#include "battle/skills/BattleRuleBuffs.h"
#include "battle/sync/Synchronizer2.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/Singleton.h"
#include "core/time/AppTime.h"
#include "sound/MirelVoicePlayer.h"
#include "sound/Player.h"
#include "tables/characters/ActressTableAccessor.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "user/Unit.h"

using Common::AppTime;
using State = StateMachineBase::FSMBase;
using Signal = State::Signal;

COMPONENT(Battle)

Battle::Battle() : defines_(std::make_unique<BattleDefines>()), ruleBuffs_(std::make_unique<BattleRuleBuffs>()) {}
Battle::~Battle() = default;

void Battle::fields(engine::Fields& f) {
    f("progressManager_", progressManager_);
    f("unitManager_", unitManager_);
    f("bulletManager_", bulletManager_);
    f("commTalk_", commTalk_);
    f("scenarioBattle_", scenarioBattle_);
    f("collisionManager_", collisionManager_);
    f("mouseCtrl_", mouseCtrl_);
}

void Battle::created() {
    instance_g = this;
    Sound::Player::stopBGM(0);
    state_.transition(State::state<&Battle::phaseNone>(this));
    object()->add<BattleSoundPlayer>();
    object()->add<BattleUI::BattleInput>();
}

void Battle::started() {
    if (!mouseCtrl_) mouseCtrl_ = get<MouseCtrl>();
    if (!collisionManager_) collisionManager_ = get<CollisionManager>();
    isHiEffectMode_ = AppInfo::SystemMemorySizeType() >= AppInfo::MemorySizeType::Middle;
}

void Battle::eachUpdate() {
    if (collisionManager_) collisionManager_->update();
    // Its files may never come, while the room has long ended.
    const bool isSetup = result_ && !result_->gameId.empty() && state_.equals(State::state<&Battle::phaseNone>(this));
    if (isSetup && checkQuit()) stopRoutines();
    state_.update();
}

void Battle::destroyed() {
    endBattleLoadProgress();
    windTrailDischarger_.reset();
    transAmCloneDischarger_.reset();
    cachedSharedMaterials_.Dispose();
    UnitVoiceManager::release();
    BattleNavigator::NavigatorManager::release();
    if (auto voices = Sound::MirelVoicePlayer::Instance()) voices->removeVoiceAssetAll();
    battleLogManager_.reset();
    if (bulletManager_) bulletManager_->removeShellPtcl();
    instance_g = nullptr;
}

// --- states

int Battle::phaseMain(int signal) {
    if (signal != Signal::EXECUTE) return 0;
    const bool isWon = WaveMan()->IsClearedBattle(); // what is won stays won, also without the others
    const bool isReady = progressManager_->IsReady(), isPlaying = isReady && !CutMan()->IsRunning();
    const bool isLoading =
        !isReady && progressManager_->IsFirstArea() && progressManager_->QuestTotalElapsedTime() == 0;
    if (isOnlineMode_ && (isPlaying || isLoading) && !isWon) checkQuit();
    if (auto* navigator = BattleNavigator::NavigatorManager::Instance()) navigator->update();
    if (auto* voices = UnitVoiceManager::Instance()) voices->update(AppTime::DeltaTime());
    return 0;
}

int Battle::phaseQuitBattle(int signal) {
    if (signal == Signal::ENTER) {
        AppTime::timeScale_g = 0;
        if (isDisconnected_ || isHostLosted_) displayDisconnect();
    } else if (signal == Signal::EXECUTE) {
        if (auto* navigator = BattleNavigator::NavigatorManager::Instance()) navigator->update();
    }
    return 0;
}

int Battle::phaseOutsidePeriod(int signal) {
    if (signal == Signal::ENTER) {
        AppTime::timeScale_g = 0;
        displayOutsidePeriod();
    } else if (signal == Signal::EXECUTE) {
        if (auto* navigator = BattleNavigator::NavigatorManager::Instance()) navigator->update();
        uncover();
    }
    return 0;
}

// --- what is played

static const std::string nothing;

const std::string& Battle::GameId() const { return result_ ? result_->gameId : nothing; }
const std::string& Battle::StageId() const { return setting_ ? setting_->stageCode : nothing; }
const Stage_Data_TableAccessor::Line* Battle::NowStageDataLine() const {
    return setting_->StageTable().get(setting_->stageCode);
}
const Actress_Start_Stage_DemoTableAccessor& Battle::ActressDemoTable() const { return setting_->ActressDemoTable(); }
bool Battle::IsHard() const {
    const auto* quest = setting_ ? std::get_if<BattleStartSetting::QuestNmlInfo>(&setting_->questInfo) : nullptr;
    return !quest || quest->level != 1;
}
bool Battle::IsDebugMode() const { return setting_ && setting_->isDebugMode; }
bool Battle::IsTutorial() const { return setting_->IsTutorialMode(); }
bool Battle::IsTutorialFirstStage() const { return setting_->IsTutorialFirstStage(); }
bool Battle::IsPractice() const { return setting_->IsPractice(); }

// --- who plays

bool Battle::IsHost() const { return synchronizer_ && synchronizer_->IsGameHost(); }

static UserData::Unit* unitIn(const BattleStartSetting* setting, int slot) {
    const bool isSlot = setting && slot >= 0 && slot < int(setting->playerSettings.size());
    return isSlot ? setting->playerSettings[size_t(slot)].get() : nullptr;
}

bool Battle::isExistPlayer(int slot) const {
    return unitIn(setting_.get(), slot) && (!isOnlineMode_ || synchronizer_->isExistRoomMember(slot + 1));
}

int Battle::getPlayerId2StuffId(int playerSlot) const {
    return playerSlot >= 0 && playerSlot < int(reverseList_.size()) ? reverseList_[size_t(playerSlot)] : -1;
}

void Battle::makeIndex() {
    if (!isOnlineMode_) {
        reverseList_ = {0, 1, 2, 3};
        return;
    }
    reverseList_ = {-1, -1, -1, -1};
    if (const auto* members = synchronizer_->MemberList())
        for (const auto& member : *members)
            if (member.IsValid() && member.Slot <= int(reverseList_.size())) reverseList_[size_t(member.Slot - 1)] = 0;
    int index = 0;
    for (int& place : reverseList_)
        if (place == 0) place = index++;
}

int Battle::getCollaboLegListIndex(int slot) const {
    return isExistPlayer(slot) ? Collabo::getLegListIndex(unitIn(setting_.get(), slot)) : 0;
}

bool Battle::IsEnableCautionVexil(base::Hash actressId) const {
    const auto* line = NowStageDataLine();
    const int type = line ? line->stageDemoType : 0;
    if (type == 1 || type == 2) return type == 1;
    return Singleton<ActressTableAccessor>::Instance()->getMemberType(actressId) == 1;
}

bool Battle::IsEnableCautionVexil() const {
    const UnitBase* player = unitManager_->getCurrentPlayer();
    return player &&
           IsEnableCautionVexil(Singleton<Chara_BaseTableAccessor>::Instance()->getActressId(player->charaBaseId));
}

// --- its parts

AreaManager* Battle::AreaMan() const { return progressManager_ ? progressManager_->AreaMan() : nullptr; }
WaveManager* Battle::WaveMan() const { return AreaMan() ? AreaMan()->WaveMan() : nullptr; }
CutDemoManager* Battle::CutMan() const { return AreaMan() ? AreaMan()->CutMan() : nullptr; }
TexClusterForImage::ManagerRoot* Battle::TexClusterManager() const { return Game::TexManager(); }

// --- how it stands

bool Battle::IsDemo() const { return progressManager_ && progressManager_->IsDemo(); }
bool Battle::IsDemoBossWarning() const { return AreaMan() && AreaMan()->IsDemoBossWarning(); }
bool Battle::IsInAction() const { return AreaMan() && AreaMan()->IsInAction(); }
bool Battle::IsinBattle() const { return WaveMan() && WaveMan()->IsRunningWave() && !IsDemo() && isEnableUI_; }
bool Battle::IsAbort() const { return progressManager_ && progressManager_->IsAbort(); }
bool Battle::isDispFailed() const {
    using BattleUI::Fx::BattleFxCtrl;
    auto* effects = BattleFxCtrl::Instance();
    const auto* failed = effects ? effects->getFxBase(BattleFxCtrl::FxType::Failed) : nullptr;
    return failed && failed->IsActive();
}

void Battle::end(BattleOutcome outcome, int retryType) {
    if (outcome_ != BattleOutcome::None && outcome != BattleOutcome::LostRoom) return;
    outcome_ = outcome;
    retryType_ = retryType;
}
void Battle::forgetEnd() {
    if (outcome_ != BattleOutcome::LostRoom) outcome_ = BattleOutcome::None;
}

void Battle::setTextureResolutionType(bool isBattleSetting) {
    const auto settings = Singleton<Config::GraphicsSettingRegister>::Instance();
    const auto& chosen =
        isBattleSetting && isOnlineMode_ ? settings->getOnlineSetting() : settings->getSetting(isBattleSetting);
    settings->setTextureResolutionType(Config::OptionParameters::QualityType(chosen.texRes));
}
