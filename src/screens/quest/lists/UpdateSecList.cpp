#include "screens/quest/lists/UpdateSecList.h"
#include "app/Configs.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "net/webapi/caller/Matching.h"
#include "net/webapi/records/Matching.h"
#include "net/webapi/records/Quest.h"
#include "screens/party/PartyEditManager.h"
#include "screens/quest/JoinStatus.h"
#include "screens/quest/SubPageRoot.h"
#include "screens/quest/lists/UpdateTop.h"
#include "sound/Player.h"
#include "tables/quest/Update_Quest_PartTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/covers/LoadingMark.h"
#include "ui/windows/TimeG.h"
#include "ui/windows/Toast.h"

namespace Pages::Frame::QuestTop::SubPages::UpdateSecList {

COMPONENT(Main)

using base::Hash;
using Common::LoadingEffect;
using Common::TimeG::ExpireChecker;
using engine::Stream;
using engine::Unit;
using SectionsAnswer = WebApi::Decoder::Api::Quest::GetSections;

void Main::fields(engine::Fields& f) {
    head_.fields(f);
    f("holder_", holder_);
    f("updateBtn_", updateBtn_);
    f("recommendBtn_", recommendBtn_);
}

Stream<Unit> Main::StaticParameters::preLoadingProcess(const OpenParam& prm) {
    if (prm.questType) backableData_g = {prm.questType, prm.partId, prm.chapId, {}, {}};
    if (backableData_g.sections && !forceReload_) return Stream<Unit>::value({});
    forceReload_ = false;
    bgmName_ = ChapterHead::bgmOf(*backableData_g.questType, backableData_g.chapterId);
    return SectionList::load(*backableData_g.questType, backableData_g.partId, backableData_g.chapterId)
        .map([](const SectionsAnswer& answer) {
            const auto chapters = answer.Result().Chapters();
            backableData_g.chapter = chapters.empty() ? WebApi::Decoder::CommonQuestChapterType() : chapters[0];
            const auto sections = answer.Result().Sections();
            backableData_g.sections.emplace(sections.begin(), sections.end());
        });
}

bool Main::onTappedBackBtnCore() {
    UpdateTop::Main::markForceReload();
    return true;
}

void Main::setup(OnSelected onSelected, std::function<void()> backToPartList) {
    onSelected_ = std::move(onSelected);
    backToPartList_ = std::move(backToPartList);
    if (!backableData_g.chapter) return ExpireChecker::openEndedDiag(backToPartList_);
    head_.setup(texManager_, {.questType = backableData_g.questType,
                              .id = backableData_g.chapterId,
                              .expireAt = backableData_g.chapter.ExpireAt().value_or(0)});
    readyCheck_ = BattleReadyCheck::evaluate();
    holder_->setup(texManager_, [this](const SectionList::ScrollHolder::Info& info) { onTapped(*info); });
    resetupList(0);
    updateBtn_->onClick.add([this] { updateSectionList(); });
    recommendBtn_->onClick.add([this] { joinRecommended(); });
}

void Main::resetupList(float viewPos) { holder_->refresh(*backableData_g.sections, Difficulty::Normal, viewPos); }

void Main::onTapped(const SectionList::ElemInfo& info) const {
    Sound::Player::playSE("button_positive");
    if (!SectionList::isWhole(*backableData_g.questType, info.id)) return Diagnostics::Error::stop("");
    if (info.IsNotStart()) return Common::Toast::tell("P_QUESTTOP_MSG_MULTI_NOT_START");
    if (!info.isPlayable) return PlayableCheck::openErrorWin(nullptr);
    if (ExpireChecker::isExpire(info.expireAt)) return ExpireChecker::openEndedDiag(backToPartList_);
    onSelected_(backableData_g.questType, info.id, info.expireAt);
}

void Main::updateSectionList() {
    const auto mark = Common::showLoading(LoadingEffect::Type::Loading);
    engine::track<SectionsAnswer>(
        getSectionDisp_, SectionList::load(*backableData_g.questType, backableData_g.partId, backableData_g.chapterId),
        [this, mark, viewPos = holder_->ViewPos()](const SectionsAnswer& answer) {
            mark->end();
            const auto sections = answer.Result().Sections();
            backableData_g.sections.emplace(sections.begin(), sections.end());
            if (ExpireChecker::isExpire(answer.ExpireAt())) return ExpireChecker::openEndedDiag(backToPartList_);
            resetupList(viewPos);
        });
}

void Main::joinRecommended() {
    if (!canJoinRooms(readyCheck_)) return;
    const auto& parts = *Singleton<Update_Quest_PartTableAccessor>::Instance();
    using Answer = WebApi::Decoder::Api::Matching::ChapterRecommendedJoinLobby;
    engine::track<Answer>(chapRandomDisp_,
                          WebApi::Caller::api_matching_chapter_recommended_join_lobby(
                              {{"quest_type", backableData_g.questType->Index()},
                               {"party_number", PartyTop::PartyEditManager::Instance()->showingNormalPartyIdx},
                               {"part_id", parts.getKeyFromHash(backableData_g.partId).value_or("")},
                               {"chapter_id", backableData_g.chapter.ChapterId()}}),
                          Common::connecting([this](const Answer& answer) {
                              const auto result = answer.Result();
                              if (!RandomJoinStatus::isSucress(result.State()))
                                  return RandomJoinStatus::openErrorWin(result.State());
                              Parent()->transBattleRoom(result.Lobby());
                          }));
}

}
