#include "screens/quest/lists/EventSecList.h"
#include "app/Configs.h"
#include "base/Format.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "net/webapi/records/Quest.h"
#include "screens/quest/SubPageRoot.h"
#include "screens/quest/lists/ChapterList.h"
#include "sound/Player.h"
#include "tables/quest/Quest_ChapterTableAccessor.h"
#include "ui/windows/SimpleDialog.h"
#include "ui/windows/TimeG.h"
#include "ui/windows/Toast.h"

namespace Pages::Frame::QuestTop::SubPages::EventSecList {

COMPONENT(Main)

using base::Hash;
using Common::TimeG::ExpireChecker;
using engine::Stream;
using engine::Unit;
using SectionList::ElemInfo;

void Main::fields(engine::Fields& f) {
    head_.fields(f);
    f("holder_", holder_);
    f("visModeBtn_", visModeBtn_);
    f("onlyDfcObj_", onlyDfcObj_);
}

Stream<Unit> Main::StaticParameters::preLoadingProcess(const OpenParam& prm) {
    if (prm.partId != Hash()) backableData_g = {prm.partId, prm.chapId, {}, {}, 0};
    if (backableData_g.sections && !forceReload_) return Stream<Unit>::value({});
    forceReload_ = false;
    const QuestType* type = QuestType::SingleEvent();
    bgmName_ = ChapterHead::bgmOf(*type, backableData_g.chapterId);
    return SectionList::load(*type, backableData_g.partId, backableData_g.chapterId)
        .map([](const WebApi::Decoder::Api::Quest::GetSections& answer) {
            const auto result = answer.Result();
            const auto chapters = result.Chapters();
            backableData_g.chapter = chapters.empty() ? WebApi::Decoder::CommonQuestChapterType() : chapters[0];
            const auto sections = result.Sections();
            backableData_g.sections.emplace(sections.begin(), sections.end());
            backableData_g.festaUnreadCnt = int(result.FestaUnreadCount().value_or(0));
        });
}

bool Main::onTappedBackBtnCore() {
    EventChapList::Main::markForceReload();
    return true;
}

void Main::setup(Ways ways) {
    ways_ = std::move(ways);
    SectionList::showOnly(onlyDfcObj_, 0);
    visModeBtn_->setup(0, [this](int index) { holder_->visMode = SectionList::VisMode(index); });
    if (!backableData_g.chapter || !backableData_g.sections) return ExpireChecker::openEndedDiag(ways_.backToPartList);
    head_.setup(texManager_, {QuestType::SingleEvent(), backableData_g.chapterId,
                              backableData_g.chapter.ExpireAt().value_or(0), backableData_g.festaUnreadCnt});
    holder_->setup(texManager_, [this](const Info& info) { onTapped(info); });
    refreshList(0);
}

void Main::refreshList(float viewPos) { holder_->refresh(*backableData_g.sections, Difficulty::Normal, viewPos); }

// --- a section is chosen

void Main::onTapped(const Info& info) {
    Sound::Player::playSE("button_positive");
    if (ExpireChecker::isExpire(info->expireAt)) return ExpireChecker::openEndedDiag(ways_.backToPartList);
    if (info->IsNotStart()) return Common::Toast::tell("P_QUESTTOP_MSG_EVENT_NOT_START_AT");
    if (!SectionList::isWhole(*info->questType, info->id)) return Diagnostics::Error::stop("");
    if (info->SecType() == ElemInfo::SectionType::Battle) return ways_.onSelected(info->rawData, Difficulty::Normal);
    if (info->SecType() == ElemInfo::SectionType::SubGame || info->playStatus != ElemInfo::PlayStatus::Complete)
        return playScenario(info);
    Sub::UI::SimpleWindow::SimpleDialog::onYes(
        *this, {base::format(Configs::getMessageStr("P_QUESTTOP_MSG_EVENT_SENA_REPLAY"), info->title)},
        [this, info] { playScenario(info); });
}

void Main::playScenario(const Info& info) {
    if (playScenarioHandle_) return;
    engine::track<Unit>(playScenarioHandle_,
                        toEnd([self = engine::Ref<Main>(this), info] { return play(self, info); }).bindTo(*this));
}

engine::Routine Main::play(engine::Ref<Main> self, Info info) {
    BootupPage& page = *self->Parent()->ParentPage();
    self->hasNewPart_ = false;
    self->newChapId_ = {};
    const auto scene = playSection(page, *info, [self](const EndScenario& answer) {
                           if (self) self->take(answer);
                       }).run();
    co_await scene;
    if (scene.error()) {
        reportPlay(scene.error());
        co_return;
    }
    if (!self || !scene.result()) co_return;
    co_await showRewardsOf(page, *scene.result(), true);
    if (!self) co_return;
    if (self->hasNewPart_)
        self->ways_.backToPartList();
    else if (self->newChapId_ != Hash())
        self->ways_.backToChapList(self->newChapId_);
}

void Main::take(const EndScenario& answer) {
    takeEnd(answer);
    for (const Section section : answer.Result().Detail().ModifiedSections()) {
        if (StrId::cnv(section.PartId()) != backableData_g.partId) {
            hasNewPart_ = true;
            break;
        }
        if (const Hash chapter = StrId::cnv(section.ChapterId()); chapter != backableData_g.chapterId) {
            newChapId_ = chapter;
            break;
        }
        merge(*backableData_g.sections, section);
    }
    refreshList(holder_->ViewPos());
}

}
