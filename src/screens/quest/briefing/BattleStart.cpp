// From the briefing into the battle.
#include "app/Configs.h"
#include "app/Game.h"
#include "app/OptionParameters.h"
#include "battle/sync/Synchronizer2.h"
#include "core/RxEx.h"
#include "core/ServiceLocator.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "scenario/ScenarioPlayer.h"
#include "screens/party/PartyEditManager.h"
#include "screens/quest/GearOverWin.h"
#include "screens/quest/briefing/StoryBriefing.h"
#include "screens/quest/briefing/SubmitFx.h"
#include "screens/result/PlayedQuest.h"
#include "sound/Player.h"
#include "tables/quest/Stage_Data_TableAccessor.h"
#include "ui/covers/Foreground.h"
#include "ui/covers/LoadingMark.h"
#include "ui/covers/UniversalFader.h"
#include "ui/pages/FramePageController.h"
#include "ui/windows/SimpleDialog.h"
#include "ui/windows/TimeG.h"
#include "ui/windows/Toast.h"
#include "user/Unit.h"

namespace Pages::Frame::QuestTop::SubPages::StoryBriefing {

using engine::Stream;
using engine::Unit;
using Sub::UI::SimpleWindow::SimpleDialog;

// The player steers one of them: a supporter alone doesn't count.
static bool hasMembers(int partyIndex) {
    const auto party =
        PartyTop::PartyEditManager::Instance()->getParty(UserData::PlayerParty::Mode::Normal, partyIndex);
    if (!party) return false;
    return std::ranges::any_of(party->Units(),
                               [](const auto& slot) { return slot.second && slot.second->Character(); });
}

// What keeps her from it is told, and she can try again.
void Main::submit() {
    if (isStarting_) return;
    const OpenParam& stage = *backableData_g.openPrm;
    const auto refused = [] { ::Sound::Player::playSE("button_positive"); };
    if (!stage.questType->StgTbl()->isPlayable(stage.stageId)) {
        refused();
        return PlayableCheck::openErrorWin(backToPartList_);
    }
    if (Common::TimeG::ExpireChecker::isExpire(stage.expireAt)) {
        refused();
        return Common::TimeG::ExpireChecker::openEndedDiag(backToPartList_);
    }
    if (!backableData_g.presetData.IsEnabled() &&
        !hasMembers(PartyTop::PartyEditManager::Instance()->showingNormalPartyIdx)) {
        refused();
        return Common::Toast::tell("P_QUESTTOP_MSG_BRIEF_NO_MEMBER");
    }
    const auto canCome = [this](const Supporter::SupportPtr& helper) { return helper && isOffered(helper); };
    if (supporterData_ && !isOffered(supporterData_) && std::ranges::any_of(*backableData_g.supporters, canCome)) {
        refused(); // she has turned to a party where that girl is already
        return openHelpers(false);
    }
    if (readyCheck_.isReady) {
        readyCheck_.tryShowToast();
        return goAhead();
    }
    refused();
    if (readyCheck_.errorArmCapOver) return GearOverWin::Body::create();
    readyCheck_.requestErrorWindow(engine::whileAlive(*this, [this] { goAhead(); }), nullptr);
}

void Main::goAhead() {
    const auto begin = [self = engine::Ref<Main>(this)] {
        if (!self || std::exchange(self->isStarting_, true)) return;
        Stream<Unit>::fromRoutine([self](const auto&, auto) { return transBattle(self); }).bindTo(*self).subscribe();
    };
    if (!backableData_g.presetData.IsEnabled()) return begin();
    SimpleDialog::tell({.text = Configs::getMessageStr("P_QUESTTOP_MSG_PRESET_BTL_WARN_DLG_BODY"),
                        .title = Configs::getMessageStr("P_QUESTTOP_MSG_PRESET_BTL_WARN_DLG_TTL"),
                        .mayGoBack = false},
                       begin);
}

// The screen stays covered at the end: the battle uncovers it.
engine::Routine Main::transBattle(engine::Ref<Main> self) {
    Common::LoadingMark untouchable(Common::LoadingEffect::Type::Clear); // what `submit` has looked at stays chosen
    constexpr double BandLeaves = 0.8; // s: its shade goes with it, and the page would flash up once more
    const auto band =
        RxEx::makeFromCB([self](std::function<void()> done) { self->submitFx_->show(std::move(done)); }).run();
    co_await engine::seconds(BandLeaves);
    ::Sound::Player::stopBGM(1);
    co_await Foreground::Instance()->UniversalFader()->playAsStream(true, true);
    co_await band;
    untouchable.end();
    if (!self) co_return;
    const auto setting = self->makeSetting();
    UserStatus::Instance()->battleSetting = setting;
    const OpenParam& stage = *backableData_g.openPrm;
    const auto createBattle = [] { Game::Instance()->createBattle(); };
    if (StrId::cnv(stage.beforeScript) == base::Hash()) {
        createBattle();
        co_return;
    }
    ServiceLocator<Scenario::ScenarioPlayer>::Instance()->request(
        {.scriptId = stage.beforeScript,
         .onFinish = engine::whileAlive(*self, createBattle), // else the game begins anew
         .isFade = true,
         .noFadeOut = true,
         .texManager = self->texManager_,
         .constValue = {{"Scenario_Clear_Flag", int64_t(stage.isCleared())}},
         .tipsId = StageResult::PlayedQuest(setting->questType, setting->questInfo).tips,
         .withForce9x16 = Singleton<Config::OptionParameters>::Instance()->IsForce9x16Mode.value() == 2});
}

std::shared_ptr<BattleStartSetting> Main::makeSetting() const {
    const OpenParam& stage = *backableData_g.openPrm;
    auto setting = std::make_shared<BattleStartSetting>();
    setting->questType = stage.questType->Index();
    if (const auto* hex = dynamic_cast<const OpenParamFrontier*>(&stage))
        setting->questInfo = BattleStartSetting::QuestFroInfo{hex->froId, hex->mapId, hex->hexIdIndex, hex->buff};
    else if (const auto* quest = dynamic_cast<const OpenParamQuest*>(&stage))
        setting->questInfo =
            BattleStartSetting::QuestNmlInfo{quest->data.SectionId().value_or(""), int(quest->difficulty) + 1};
    const int shown = PartyTop::PartyEditManager::Instance()->showingNormalPartyIdx;
    setting->partyIndex = hasMembers(shown) ? shown : 0; // with a lent party nobody has looked at her own
    setting->stageCode = stage.stageId;
    setting->missions = stage.stageMission;
    setting->chapterName = stage.chapTitle;
    setting->sectionName = stage.secTitle;
    setting->stageTable = stage.questType->StgTbl();
    setting->perfectInfo.max = backableData_g.perfectGoal;
    setting->isCleared = stage.isCleared();
    setting->isPresetBattle = backableData_g.presetData.IsEnabled();

    const UserData::Party::Slots units = partyUnits();
    const auto* room = Synchronizer2::Instance();
    size_t members = 0;
    for (const auto& [slot, unit] : units) {
        if (!unit || !unit->Character() || slot < 0 || slot >= int(setting->playerSettings.size())) continue;
        unit->playerId = room ? room->UserNameId() : 0;
        setting->playerSettings[size_t(slot)] = unit;
        members++;
    }
    if (!supporterData_ || !isOffered(supporterData_)) return setting;
    setting->supporterId = supporterData_->playerInfo.UserId();
    setting->supporterName = supporterData_->playerInfo.Name().value_or("");
    if (const auto& unit = supporterData_->Unit()) setting->supporter = unit->Character();
    auto& places = setting->playerSettings;
    while (members < places.size() && places[members]) members++; // nobody loses her place to the supporter
    if (const auto& unit = supporterData_->Unit(); unit && members < places.size()) {
        unit->playerId = int64_t(members);
        places[members] = unit;
    }
    return setting;
}

}
