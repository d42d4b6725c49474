/*
 * Shows the sections of one story chapter and plays its stories in place, while battles are handed
 * to the caller. preSetup names the chapter, preLoadingProcess fetches its sections, and setup
 * then fills the list; all of them work on the static backableData_g, which outlives the page, so
 * that a return finds the same chapter and difficulty. A tapped story goes through onSelect and
 * playScenario to play, where take merges the server's answer into the shared sections while the
 * scene still covers the screen, and goOn picks the next place after the rewards.
 */
#include "screens/quest/lists/StorySecList.h"
#include "app/AppInfo.h"
#include "app/Configs.h"
#include "app/Suppression.h"
#include "base/Format.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "net/webapi/records/Quest.h"
#include "screens/home/SocialServiceUpdater.h"
#include "screens/quest/SubPageRoot.h"
#include "screens/quest/lists/Guide.h"
#include "sound/Player.h"
#include "tables/quest/Quest_ChapterTableAccessor.h"
#include "tables/quest/ReviewTableAccessor.h"
#include "ui/pages/FramePageController.h"
#include "ui/windows/SimpleDialog.h"
#include "ui/windows/Toast.h"
#include "user/Lessons.h"
#include "user/UserStatus.h"

namespace Pages::Frame::QuestTop::SubPages::StorySecList {

COMPONENT(Main)

using base::Hash;
using engine::Stream;
using engine::Unit;
using SectionList::ElemInfo;

constexpr const char* DifficultyKey = "QuestDifficulty";

void Main::fields(engine::Fields& f) {
    head_.fields(f);
    f("holder_", holder_);
    f("difficultyBtn_", difficultyBtn_);
    f("visModeBtn_", visModeBtn_);
    f("showDifficultyBtn_", showDifficultyBtn_);
    f("onlyDfcObj_", onlyDfcObj_);
}

void Main::preSetup(Hash partId, Hash chapterId) {
    // A new chapter drops the old sections and the difficulty as well, so the next load asks the
    // server and the difficulty is chosen afresh. With part 0 all of it stays.
    if (partId != Hash()) backableData_g = {partId, chapterId, {}, 0, {}};
}

Stream<Unit> Main::StaticParameters::preLoadingProcess(const Unit&) {
    if (backableData_g.sections && !forceReload_) return Stream<Unit>::value({});
    forceReload_ = false;
    const QuestType* type = QuestType::SingleQuest();
    bgmName_ = ChapterHead::bgmOf(*type, backableData_g.chapterId);
    return SectionList::load(*type, backableData_g.partId, backableData_g.chapterId)
        .map([](const WebApi::Decoder::Api::Quest::GetSections& answer) {
            const auto sections = answer.Result().Sections();
            backableData_g.sections.emplace(sections.begin(), sections.end());
            backableData_g.festaUnreadCnt = int(answer.Result().FestaUnreadCount().value_or(0));
        });
}

// A battle that she can fight now and hasn't won yet.
static bool awaitsHer(const Section& section) {
    // The difficulty matters here because ElemInfo takes its status for one difficulty; a win on
    // normal is what counts.
    const ElemInfo info(section, Difficulty::Normal);
    return info.SecType() == ElemInfo::SectionType::Battle && !info.IsGotClearReward() && !info.IsNotStart();
}

// What she chose last. But who comes to a battle for the first time comes to it on normal.
static Difficulty firstDifficulty(const std::optional<Sections>& sections) {
    if (sections && std::ranges::any_of(*sections, awaitsHer)) return Difficulty::Normal;
    // The clamp keeps the saved number within the two difficulties: nothing saved gives 0, a saved
    // 5 would give 1.
    return Difficulty(std::clamp(AppInfo::loadInteger(DifficultyKey, 0), 0, 1));
}

void Main::setup(OnSelected onSelected, GotoNewChapList gotoNewChapList) {
    onSelected_ = std::move(onSelected);
    gotoNewChapList_ = std::move(gotoNewChapList);
    difficultyBtn_->setup(0, [this](int index) { changeDifficulty(Difficulty(index)); });
    // Must come before refreshList, which dereferences the difficulty that is set here. A
    // difficulty kept from earlier in this visit wins over the saved one.
    showDifficulty(backableData_g.difficulty ? *backableData_g.difficulty : firstDifficulty(backableData_g.sections));
    difficultyBtn_->object()->setActive(showDifficultyBtn_);
    visModeBtn_->setup(0, [this](int index) { holder_->visMode = SectionList::VisMode(index); });
    head_.setup(texManager_, {.questType = QuestType::SingleQuest(),
                              .id = backableData_g.chapterId,
                              .festaUnreadCnt = backableData_g.festaUnreadCnt});
    holder_->setup(texManager_, [this](const Info& info) { onSelect(info); });
    refreshList(0);
    guide();
}

// Runs on a tap of the switch and is the one place here that saves the choice. When take turns the
// list to normal it calls showDifficulty alone, so her saved preference stays.
void Main::changeDifficulty(Difficulty difficulty) {
    AppInfo::saveInteger(DifficultyKey, int(difficulty));
    showDifficulty(difficulty);
    refreshList(holder_->ViewPos());
    holder_->beginFadeIn({});
}

void Main::showDifficulty(Difficulty difficulty) {
    backableData_g.difficulty = difficulty;
    // select tells nobody, so this doesn't lead back into changeDifficulty.
    difficultyBtn_->select(int(difficulty));
    SectionList::showOnly(onlyDfcObj_, int(difficulty));
}

void Main::refreshList(float viewPos) {
    if (backableData_g.sections) holder_->refresh(*backableData_g.sections, *backableData_g.difficulty, viewPos);
}

// --- a section is chosen

void Main::onSelect(const Info& info) {
    Sound::Player::playSE("button_positive");
    if (!SectionList::isWhole(*info->questType, info->id)) Diagnostics::Error::stop("");
    // Asked before the type, so it holds back stories and small games as well as battles.
    if (info->IsNotStart())
        return Common::Toast::tell(info->isAfterNormal ? "P_QUESTTOP_MSG_SSEC_AFTER_NORMAL"
                                                       : "P_QUESTTOP_MSG_SSEC_NOT_START");
    if (info->SecType() == ElemInfo::SectionType::Battle) return onSelected_(info->rawData, info->difficulty);
    // A small game starts at once, however often it was played; a story asks first when it is
    // already complete.
    if (info->SecType() == ElemInfo::SectionType::SubGame || info->playStatus != ElemInfo::PlayStatus::Complete)
        return playScenario(info);
    Sub::UI::SimpleWindow::SimpleDialog::onYes(
        *this, {base::format(Configs::getMessageStr("P_QUESTTOP_MSG_SSEC_SENA_REPLAY"), info->title)},
        [this, info] { playScenario(info); });
}

void Main::playScenario(const Info& info) {
    if (playing_) return; // a second tap while the screen is being covered
    engine::track<Unit>(playing_,
                        toEnd([self = engine::Ref<Main>(this), info] { return play(self, info); }).bindTo(*this));
}

// A scene deactivates the page, so no routine of the page's own can wait for it.
engine::Routine Main::play(engine::Ref<Main> self, Info info) {
    // Fetched before the first wait, since self may be gone after the scene while the rewards
    // still need the page.
    BootupPage& page = *self->Parent()->ParentPage();
    // Cleared so that goOn can't lead to a chapter which an earlier play has opened.
    self->newChapId_ = {};
    const auto scene = playSection(page, *info, [self](const EndScenario& answer) {
                           if (self) self->take(answer);
                       }).run();
    co_await scene;
    // The error is read here and ends the routine, so a closed section brings neither rewards nor
    // a review.
    if (scene.error()) {
        reportPlay(scene.error());
        co_return;
    }
    if (!self || !scene.result()) co_return;
    co_await showRewardsOf(page, *scene.result(), false);
    const auto& reviews = *Singleton<ReviewTableAccessor>::Instance();
    for (Hash row : reviews.HashKeys()) {
        // The result can be present and yet hold an empty answer, when she has left a small game;
        // then no row matches. Otherwise the first row for this section asks for a review and the
        // loop ends.
        if (!*scene.result() || reviews.getTargetIdAndroid(row) != info->id) continue; // none for a game she has left
        co_await Common::SocialServiceUpdater::launchReview(true);
        break;
    }
    if (self) self->goOn(self->newChapId_);
}

// What the server says at the end of a story. What it has opened shows in this list, or in those before it.
void Main::take(const EndScenario& answer) {
    takeEnd(answer);
    const auto detail = answer.Result().Detail();
    // Each id overwrites the one before: if two chapters open, goOn gets the second.
    for (const auto& id : detail.OpenChapterIds().value_or(std::vector<std::optional<std::string>>()))
        newChapId_ = StrId::cnv(id);
    bool isMoved = false;
    for (const Section section : detail.ModifiedSections()) {
        if (StrId::cnv(section.PartId()) != backableData_g.partId ||
            StrId::cnv(section.ChapterId()) != backableData_g.chapterId)
            break;
        // With |= merge runs for each section, even when isMoved is already true. Changes at
        // places 0 and 3 send the view to the top; a change at place 0 alone leaves it where it
        // is.
        isMoved |= merge(*backableData_g.sections, section) > 0;
        if (awaitsHer(section)) showDifficulty(Difficulty::Normal);
    }
    refreshList(isMoved ? 0 : holder_->ViewPos());
    Parent()->markForceReload(false);
}

// After the rewards: where a lesson leads, or to the chapter that has opened.
void Main::goOn(Hash newChapter) {
    using Mode = Common::Suppression::Mode;
    const auto isEnabled = [](Mode mode) { return Common::Suppression::Instance()->isEnable(mode); };
    const auto& tutorial = UserStatus::Instance()->tutorialData;
    // The first case that fits wins, so a chapter that has just opened isn't gone to while one of
    // the two lessons is due.
    if (Lessons::isAtFrontier("fro_open") && isEnabled(Mode::Frontier))
        start(Guide::sayAndPoint("cbase_006_04", {"FRONTIER_KOE_10_1", "FRONTIER_KOE_10_2"}, "Back",
                                 "FRONTIER_ARW_20_1"));
    else if (tutorial.isFinishedFlag("labo_top_unlock") && !tutorial.isFinishedFlag("labo_top_welcome") &&
             isEnabled(Mode::Party) && isEnabled(Mode::Laboratory))
        start(Guide::sayAndPoint("cbase_004_01", {"MAINTENANCE_KOE_10_1"}, "Home", "MAINTENANCE_ARW_20_1"));
    else if (newChapter != Hash())
        gotoNewChapList_(QuestType::SingleQuest()->ChapTbl()->getPartId(newChapter), newChapter);
}

void Main::guide() {
    const auto section = Guide::section();
    if (!section || !Guide::canReach(holder_, section->id)) return;
    // Holds a share of the info, so the callback can still use it if the list is rebuilt before
    // she taps.
    Info target;
    for (const Info& info : holder_->Elements())
        if (info->id == section->id) target = info;
    if (!target) return;
    // Read now and captured, because the lesson may have moved on by the time of the tap.
    const bool isFirstQuest = Lessons::isAt("main_1stQuest");
    start(Guide::point(
        holder_, section->id, "MAIN_QUEST_SELECT_SEC", [self = engine::Ref<Main>(this), target, isFirstQuest] {
            if (!self) return;
            self->onSelect(target);
            if (!isFirstQuest) return;
            // The first quest leads home, but not before its play is over. A page that is gone
            // also ends the wait, so the condition never touches a null self.
            engine::untilTrue([self] { return !self || !self->playing_; }).bindTo(*self).subscribe([](Unit) {
                FramePageController::transHomePage(false);
            });
        }));
}

}
