/*
 * Runs the two pages that list chapters, one for the story and one for events, along similar
 * paths. preSetup() picks the part, preLoadingProcess() fetches its chapters and frontiers unless
 * they are still kept, and setup() fills the list and connects the taps. The answers lie in a
 * shared record, so coming back needs no new request; a newly opened chapter waits there until a
 * rebuild scrolls to it and plays its effect once. The story page may then start a tutorial step.
 */
#include "screens/quest/lists/ChapterList.h"
#include "app/Configs.h"
#include "app/Suppression.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "core/time/ServerClock.h"
#include "engine/RectTransform.h"
#include "engine/animation/Animator.h"
#include "net/webapi/caller/Quest.h"
#include "net/webapi/records/Quest.h"
#include "screens/quest/lists/Guide.h"
#include "sound/Player.h"
#include "tables/quest/Quest_ChapterTableAccessor.h"
#include "tables/quest/Story_Quest_PartTableAccessor.h"
#include "tables/quest/Update_Quest_PartTableAccessor.h"
#include "ui/marks/EpisodeRow.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/SimpleDialog.h"
#include "ui/windows/TimeG.h"
#include "ui/windows/Toast.h"
#include "user/Lessons.h"
#include "user/UserStatus.h"

namespace Pages::Frame::QuestTop::SubPages {

using base::Hash;
using base::Value;
using engine::Stream;
using engine::Unit;
using ChaptersAnswer = WebApi::Decoder::Api::Quest::GetChapters;

float heightOf(const Common::PageLayout::BaseHolders::ElemCore& row) { return row.rectTransform()->size().y; }

// Puts the effect over the row and starts it. Call it after the list is filled and scrolled, since
// the place is read once from the row. A null row is passed over without an effect.
void playOpened(engine::Animator& effect, engine::RectTransform& place,
                Sub::UI::FastScrollHolder::ElemBaseInnerTrick* row, const char* trigger) {
    if (!row) return;
    place.setAnchoredPosition(row->rectTransform()->anchoredPosition());
    effect.setTrigger(trigger);
}

// --- of the story

namespace StoryChapList {

namespace Holder {

COMPONENT(Elem)
COMPONENT(ScrollHolder)

ElemInfo::ElemInfo(const WebApi::Decoder::CommonQuestChapterType& chapter) : ElemInfoBase(chapter) { readRow(id); }
ElemInfo::ElemInfo(const WebApi::Decoder::CommonFrontierType& frontier) : ElemInfoBase(frontier) {
    // A frontier's id isn't a chapter's, so number and title are looked up by the chapter it
    // belongs to.
    readRow(StrId::cnv(frontier.ChapterId()));
}

void ElemInfo::readRow(Hash chapter) {
    const auto chapters = questType ? questType->ChapTbl() : nullptr;
    if (!chapters) return;
    number = chapters->getTitleIndex(chapter);
    title = Configs::getMessageStr(chapters->getName(chapter));
}

void Elem::fields(engine::Fields& f) {
    ElemCore::fields(f);
    f("id_", id_);
    f("title_", title_);
    // Five roots, so PriorNotice with 4 has its own mark here; Lock with -1 has none.
    f("playStatusRoot_", playStatusRoot_, 5);
    f("notStart_", notStart_);
    f("startAt_", startAt_);
}

void Elem::reset(Sub::UI::FastScrollHolder::HolderBase& parent, const Common::PageLayout::BaseHolders::Entry& entry) {
    ElemCore::reset(parent, entry);
    const auto info = Info();
    id_->setText(std::to_string(info->number));
    title_->setText(info->title);
    notStart_->setActive(info->IsNotStart());
    startAt_->setText(info->startAt == 0 ? "" : info->startsAt("P_QUESTTOP_MSG_SCHAP_START_AT"));
    for (size_t i = 0; i < playStatusRoot_.size(); i++)
        if (playStatusRoot_[i]) playStatusRoot_[i]->setActive(int(i) == int(info->playStatus));
}

}

COMPONENT(Main)

void Main::fields(engine::Fields& f) {
    f("holder_", holder_);
    f("newOpenAnim_", newOpenAnim_);
    f("newOpenRT_", newOpenRT_);
}

// An empty id means staying with the part shown before and keeps its answers. A given id drops
// them even when the part is the same, which makes the next loading ask the server.
void Main::preSetup(Hash partId) {
    if (partId == Hash()) return;
    backableData_g.partId = partId;
    backableData_g.chapters = {};
    backableData_g.frontiers = {};
}

Stream<Unit> Main::StaticParameters::preLoadingProcess(const Unit&) {
    // Kept chapters are enough unless a reload is demanded, and the demand holds for one loading.
    if (backableData_g.chapters && !forceReload_) return Stream<Unit>::value({});
    forceReload_ = false;
    // The request takes the part's key, so the hash is turned back into it; a hash without a key
    // sends an empty string.
    const auto part = Singleton<Story_Quest_PartTableAccessor>::Instance()->getKeyFromHash(backableData_g.partId);
    return WebApi::Caller::api_quest_get_chapters(
               {{"quest_type", QuestType::SingleQuest()->Index()}, {"part_id", part.value_or("")}})
        .map([](const ChaptersAnswer& answer) {
            backableData_g.chapters = answer.Result().Chapters();
            backableData_g.frontiers = answer.Result().Frontieres();
        });
}

void Main::setup(OnSelected onSelectedQuest, OnSelected onSelectedFrontier) {
    holder_->setup(texManager_, [=](const Holder::ScrollHolder::Info& info) {
        Sound::Player::playSE("button_positive");
        if (info->IsNotStart()) return Common::Toast::tell("P_QUESTTOP_MSG_SCHAP_NOT_START");
        (info->isFrontire ? onSelectedFrontier : onSelectedQuest)(backableData_g.partId, info->id);
    });
    // The list comes first: guide() looks for its chapter among the rows.
    resetupList(0);
    guide(onSelectedQuest);
}

void Main::resetupList(float viewPos) {
    holder_->removeAll();
    if (!backableData_g.chapters) return;
    holder_->pushAll(backableData_g.chapters, backableData_g.frontiers);
    // Taken out of the shared record, so the effect plays once and later rebuilds keep to viewPos.
    // The early return above leaves it for a rebuild that has chapters.
    const Hash opened = std::exchange(backableData_g.newChapId, Hash());
    const auto isOpened = [opened](const auto& info) { return info->id == opened; };
    holder_->resetViewPos(opened == Hash() ? viewPos : Common::PageLayout::viewPosOfFirst(*holder_, isOpened));
    if (opened != Hash()) playOpened(*newOpenAnim_, *newOpenRT_, holder_->findElem(opened), "New");
}

// Starts one step at most, and the order decides: the chapter of a guided section, then the
// frontier lesson, then the welcome. A section whose chapter can't be reached in the list lets the
// later ones have their turn.
void Main::guide(const OnSelected& onSelectedQuest) {
    using Mode = Common::Suppression::Mode;
    const auto& tutorial = UserStatus::Instance()->tutorialData;
    if (const auto section = Guide::section(); section && Guide::canReach(holder_, section->chapterId))
        start(Guide::point(holder_, section->chapterId, "MAIN_QUEST_SELECT_CHAP",
                           [onSelectedQuest, id = section->chapterId] { onSelectedQuest(backableData_g.partId, id); }));
    else if (Lessons::isAtFrontier("fro_open") && Common::Suppression::Instance()->isEnable(Mode::Frontier))
        start(Guide::sayAndPoint("", {}, "Back", "FRONTIER_ARW_30_1"));
    else if (tutorial.isFinishedFlag("multi_unlock") && !tutorial.isFinishedFlag("multi_welcome"))
        start(welcomeToRooms());
}

engine::Routine Main::welcomeToRooms() {
    auto* mask = Guide::Mask::Instance();
    // Without a mask the flag stays unfinished, so the welcome can come at a later visit.
    if (!mask) co_return;
    const Common::TutorialMask::Explanation explanation;
    co_await mask->blockWaitSt(1.0)({});
    const Guide::Mask::Texts words{"MULTI_UNLOCK_KOE_10_1", "MULTI_UNLOCK_KOE_10_2", "MULTI_UNLOCK_KOE_10_3",
                                   "MULTI_UNLOCK_KOE_10_4"};
    co_await mask->showHitokoe_OLD("cbase_006_04", words);
    // Set after the words have been shown, so a welcome broken off before that can come again.
    UserStatus::Instance()->tutorialData.finishFlag("multi_welcome");
}

}

// --- of events

namespace EventChapList {

namespace Holder {

COMPONENT(Elem)
COMPONENT(ScrollHolder)

void Elem::fields(engine::Fields& f) {
    ElemCore::fields(f);
    f("body_", body_);
}

void Elem::firstInitialize(Common::PageLayout::BaseHolders::SlidableDirectionType slidableDirection,
                           Common::PageLayout::BaseHolders::TexManager* texManager) {
    ElemCore::firstInitialize(slidableDirection, texManager);
    // The body is a component of its own and not a list row, so Elem has to pass such calls on to
    // it.
    body_->firstInitialize(texManager);
}

void Elem::reset(Sub::UI::FastScrollHolder::HolderBase& parent, const Common::PageLayout::BaseHolders::Entry& entry) {
    ElemCore::reset(parent, entry);
    body_->reset(Info());
}

void Elem::setVisibleImage(bool visible) {
    ElemCore::setVisibleImage(visible);
    body_->setVisibleImage(visible);
}

}

COMPONENT(Main)

void Main::fields(engine::Fields& f) {
    f("holder_", holder_);
    f("newOpenAnim_", newOpenAnim_);
    f("newOpenRT_", newOpenRT_);
}

void Main::preSetup(Hash partId) {
    // Replaces the whole record, a waiting newChapId included; the story's preSetup() leaves that
    // one alone.
    if (partId != Hash()) backableData_g = {partId, {}, {}, {}};
}

Stream<Unit> Main::StaticParameters::preLoadingProcess(const Unit&) {
    if (backableData_g.chapters && !forceReload_) return Stream<Unit>::value({});
    forceReload_ = false;
    const auto part = Singleton<Update_Quest_PartTableAccessor>::Instance()->getKeyFromHash(backableData_g.partId);
    const Value condition =
        Value::map({{"quest_type", QuestType::SingleEvent()->Index()}, {"part_id", part.value_or("")}});
    return WebApi::Caller::api_quest_get_chapters({{"conditions", Value::list({condition})}})
        .map([](const ChaptersAnswer& answer) {
            backableData_g.chapters = answer.Result().Chapters();
            backableData_g.frontier = answer.Result().Frontieres();
        });
}

void Main::setup(Ways ways) {
    // Stored before the list is filled, because an empty one already needs backToPartList.
    ways_ = std::move(ways);
    holder_->setup(texManager_, [this](const Holder::ScrollHolder::Info& info) { onTapped(*info); });
    resetupList(0);
}

void Main::resetupList(float viewPos) {
    holder_->removeAll();
    // A missing answer counts as an empty one. When both are empty, a dialog leads back to the
    // part list, and newChapId is left untouched.
    const auto isEmpty = [](const auto& records) { return !records || records.empty(); };
    if (isEmpty(backableData_g.chapters) && isEmpty(backableData_g.frontier)) {
        Sub::UI::SimpleWindow::SimpleDialog::tell(
            {.text = Configs::getMessageStr("P_QUESTTOP_MSG_EVENT_LIST_EMPTY"), .mayGoBack = false},
            ways_.backToPartList);
        return;
    }
    holder_->pushAll(backableData_g.chapters, backableData_g.frontier);
    const Hash opened = std::exchange(backableData_g.newChapId, Hash());
    const auto isOpened = [opened](const auto& info) { return info->id == opened; };
    holder_->resetViewPos(opened == Hash() ? viewPos : Common::PageLayout::viewPosOfFirst(*holder_, isOpened));
    if (opened == Hash()) return;
    // Goes through the entries because the trigger depends on the entry itself: one that hasn't
    // begun yet plays Lock instead of New.
    for (const auto& info : holder_->Elements())
        if (info->id == opened)
            playOpened(*newOpenAnim_, *newOpenRT_, holder_->getElemObj(info), info->IsNotStart() ? "Lock" : "New");
}

void Main::onTapped(const Holder::ElemInfo& info) const {
    Sound::Player::playSE("button_positive");
    // The end is checked before the start, so an expired event gives its dialog even while its
    // status is Lock.
    if (Common::TimeG::ExpireChecker::isExpire(info.expireAt))
        return Common::TimeG::ExpireChecker::openEndedDiag(ways_.backToPartList);
    // There are two reasons for not having begun: with a start of 1000 and a clock at 900 the
    // first message comes; with the start reached and a status of Lock or PriorNotice, the second.
    if (info.IsNotStart())
        return Common::Toast::tell(Timer::ServerClock::CurrentUTS() < info.startAt ? "P_QUESTTOP_MSG_EVENT_LOCKED"
                                                                                   : "P_QUESTTOP_MSG_EVENT_NOT_START");
    if (info.isFrontire)
        ways_.onSelectedFrontier(info.id);
    else
        ways_.onSelectedQuest(backableData_g.partId, info.id);
}

}

}
