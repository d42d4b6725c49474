/*
 * Loads the episodes of a festa, lists them with what is still missing for each, and plays the one
 * that is tapped. preLoadingProcess fills the static data, and setup makes a row for each episode.
 * The rows share their ComuScenario objects with that data, so a change of state made while
 * playing is seen by both. Drawing a row isn't only drawing: conditionsOf, which refresh calls,
 * opens an episode whose conditions have come to be met. After an episode has been read, its row
 * and the next two are therefore refreshed.
 */
#include "screens/festa/EpisodeList.h"
#include "app/Configs.h"
#include "app/Game.h"
#include "base/Format.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "core/time/ServerClock.h"
#include "core/time/TimerStatics.h"
#include "engine/RectTransform.h"
#include "engine/Report.h"
#include "gfx/textures/ImageWithTexCluster.h"
#include "net/webapi/caller/Festa.h"
#include "net/webapi/records/Festa.h"
#include "scenario/Episode.h"
#include "screens/festa/FestaTop.h"
#include "screens/quest/lists/Sorted.h"
#include "sound/Player.h"
#include "tables/festa/FestaTableAccessor.h"
#include "tables/festa/Festa_ScenarioTableAccessor.h"
#include "ui/covers/Foreground.h"
#include "ui/covers/UniversalFader.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/SimpleDialog.h"
#include "ui/windows/Toast.h"

namespace Pages::Frame::QuestTop::SubPages::FestaScenaList {

using base::Hash;
using engine::Routine, engine::Stream, engine::Unit;
using Festas = Singleton<FestaTableAccessor>;
using Episodes = Singleton<Festa_ScenarioTableAccessor>;

// --- an episode

ComuScenario::ComuScenario(const WebApi::Decoder::CommonFestaScenarioType& data)
    : scenarioUId(StrId::cnv(data.ScenarioId())),
      requiredPoint(int(data.RequiredPoint())),
      releaseAt(data.ReleaseAt().value_or(0)),
      status_(Status(int(data.Status()))) {}

// Counts as read from the start, so it is open, can be replayed, and doesn't hold back the episode
// after it.
ComuScenario::ComuScenario(const std::string& prologueKey)
    : scenarioUId(StrId::cnv(prologueKey)), isProlog(true), status_(Status::AlreadyRead) {}

namespace Holder {

COMPONENT(Elem)
COMPONENT(ScrollHolder)

static std::string textWithNumber(int index) { return base::format(Configs::getMessageStr("FESTA_MSG_FORMAT"), index); }

// Members are initialised in the order of the class, and the parameter is empty after the move. So
// scena has to stay the first of them, and the others read from it.
ElemInfo::ElemInfo(std::shared_ptr<ComuScenario> scenario)
    : scena(std::move(scenario)),
      status(scena->State()),
      index(Episodes::Instance()->getIndex(scena->scenarioUId)),
      title(Configs::getMessageStr(Episodes::Instance()->getName(scena->scenarioUId))),
      btnImage(Episodes::Instance()->getButton(scena->scenarioUId)) {}

std::string ElemInfo::name() const { return scena->IsOpen() ? title : textWithNumber(index); }

void Elem::fields(engine::Fields& f) {
    Common::PageLayout::BaseHolders::Elem<ElemInfo>::fields(f);
    row_.fields(f);
}

void Elem::reset(Sub::UI::FastScrollHolder::HolderBase& parent, const Common::PageLayout::BaseHolders::Entry& entry) {
    Common::PageLayout::BaseHolders::Elem<ElemInfo>::reset(parent, entry);
    // Comes after the base's reset, as it works with the row's Info(). The cast holds as long as
    // these rows are used in this list only.
    refresh(static_cast<ScrollHolder&>(parent), Info());
}

void Elem::refresh(ScrollHolder& list, const std::shared_ptr<ElemInfo>& info) {
    // Has to come before IsOpen() is asked, because it may open the episode.
    const std::string missing = list.conditionsOf(info);
    if (info->scena->IsOpen())
        row_.showOpen(info->title, info->scena->IsNew());
    else
        row_.showClosed(info->name(), missing);
}

// --- all of them

void ScrollHolder::setup(Common::PageLayout::BaseHolders::TexManager* texManager, int64_t festaPoint,
                         std::function<void(const Info&)> onTapped) {
    // conditionsOf compares with these points, so they have to be set before a row is filled.
    festaPoint_ = festaPoint;
    setupCore(rows(texManager, std::move(onTapped)));
}

float ScrollHolder::ElemHeight() const { return row_->rectTransform()->size().y; }

float ScrollHolder::findNewPos() const {
    return Common::PageLayout::viewPosOfFirst(*this, [](const Info& info) { return info->scena->IsNew(); });
}

void ScrollHolder::push(const Info& info) {
    pushSorted(*this, info, [](const ElemInfo& a, const ElemInfo& b) { return a.index > b.index; });
}

ScrollHolder::Info ScrollHolder::findIndexInfo(int index) const {
    for (const Info& info : Elements())
        if (info->index == index) return info;
    return nullptr;
}

Elem* ScrollHolder::findIndexElem(int index) const {
    // Only rows in use are looked through. One that is out of view needs no refresh, since reset
    // fills it when it comes back.
    for (auto* each : AllActiveElemObj())
        if (auto* elem = dynamic_cast<Elem*>(each); elem && elem->Info() && elem->Info()->index == index) return elem;
    return nullptr;
}

std::string ScrollHolder::conditionsOf(const Info& info) {
    const ComuScenario& scenario = *info->scena;
    const auto text = [](const char* key) { return Configs::getMessageStr(key); };
    // Exactly the required points are enough, and a release time of 0 is never early.
    const bool isShort = festaPoint_ < scenario.requiredPoint;
    const bool isEarly = Timer::ServerClock::CurrentUTS() < scenario.releaseAt;
    std::string missing;
    if (isShort) missing += base::format(text("P_QUESTTOP_MSG_FESEPI_LOCK_SHORT_POINT"), scenario.requiredPoint) + "\n";
    if (isEarly) {
        const base::DateTime at = Timer::Statics::uts2JPTime(scenario.releaseAt);
        missing +=
            base::format(text("P_QUESTTOP_MSG_FESEPI_LOCK_RELEASE_AT"), at.month(), at.day(), at.hour(), at.minute()) +
            "\n";
    }
    // An episode without a predecessor in the list is not opened here; it keeps the state that the
    // server gave it.
    if (const Info before = findIndexInfo(info->index - 1)) {
        missing += base::format(text("P_QUESTTOP_MSG_FESEPI_LOCK_SCENARIO"), before->name()) + "\n";
        // info->status is the state at loading. Up to ShortScenario (10) nothing but the order
        // stood in the way; with 60 or 70 the server itself saw too few points or too early a
        // time, and the episode stays closed until the list is loaded again. The text isn't empty
        // even when the episode has just been opened, so callers go by IsOpen().
        if (before->scena->IsRead() && int(info->status) <= int(ComuScenario::Status::ShortScenario) && !isShort &&
            !isEarly)
            info->scena->forceOpen();
    }
    // Each condition ends with a line break; the last one would leave an empty line.
    if (!missing.empty()) missing.pop_back();
    return missing;
}

}

// --- the page

COMPONENT(Main)

void Main::fields(engine::Fields& f) {
    SubPageBaseT::fields(f);
    f("banner_", banner_);
    f("holder_", holder_);
}

Stream<Unit> Main::StaticParameters::preLoadingProcess(const PreLoadingPrm& wanted) {
    // Without an id the festa stays the same, but its episodes are asked for again all the same.
    if (wanted.fesId != Hash()) backableData_g = {wanted.fesId, {}, {}};
    return WebApi::Caller::api_festa_get_scenarios(
               {{"festa_id", Festas::Instance()->getKeyFromHash(backableData_g.fesId).value_or("")}})
        .map([](const WebApi::Decoder::Api::Festa::GetScenarios& answer) {
            auto& all = backableData_g.scenarios;
            // On a return to the same festa the old episodes are still there and would be listed
            // twice.
            all.clear();
            for (const auto scenario : answer.Result().FestaScenarios())
                all.push_back(std::make_shared<ComuScenario>(scenario));
            const std::string prologue = Festas::Instance()->getPrologueScriptName(backableData_g.fesId);
            if (!prologue.empty()) all.push_back(std::make_shared<ComuScenario>(prologue));
            backableData_g.userFesta = answer.Result().UserFesta();
        });
}

void Main::setup() {
    const std::string picture = Festas::Instance()->getTopBanner(backableData_g.fesId);
    banner_->setup(texManager_);
    banner_->load(picture, picture);
    // The rows and points have to be there before the first push, and all episodes before the view
    // is moved to the first new one.
    holder_->setup(texManager_, backableData_g.userFesta.Point(), [this](const Info& info) { onTapped(info); });
    for (const auto& scenario : backableData_g.scenarios) holder_->push(std::make_shared<Holder::ElemInfo>(scenario));
    holder_->resetViewPos(holder_->findNewPos());
}

void Main::onTapped(const Info& info) {
    if (!info->scena->IsOpen()) return Common::Toast::tell("P_ARMATOP_MSG_SCENALIST_NOT_OPEN");
    Sound::Player::playSE("button_positive");
    // A new episode starts at once; one that has been read asks first.
    if (info->scena->IsNew()) return play(info);
    Sub::UI::SimpleWindow::SimpleDialog::onYes(
        *this,
        {.text = base::format(Configs::getMessageStr("P_ARMATOP_MSG_SCENALIST_REPLAY"), info->title),
         .isOkCancel = true},
        [this, info] { play(info); });
}

void Main::play(const Info& info) {
    playing_ =
        Stream<Unit>::fromRoutine([self = engine::Ref<Main>(this), info](engine::Observer<Unit>, engine::CancelFlag) {
            return playCore(self, info);
        }).subscribe();
}

// Whatever goes wrong, the screen doesn't stay covered.
Routine Main::playCore(engine::Ref<Main> self, Info info) {
    // self and info are taken by value, as a routine outlives the call that started it. The page
    // may go while it waits, so self is tested before use.
    auto* fader = Foreground::Instance()->UniversalFader();
    co_await fader->playAsStream(true, true);
    try {
        if (self) co_await playSteps(self, info);
    } catch (...) {
        engine::report(std::current_exception(), "playing an episode of a festa");
    }
    // Stands behind the try block, so it is reached after a failure as well; the fader doesn't
    // belong to the page and works without it.
    fader->play(false, nullptr, true);
}

Routine Main::playSteps(engine::Ref<Main> self, Info info) {
    const Hash id = info->scena->scenarioUId;
    // Asked before readDone(), after which the episode is no longer new.
    const bool isFirst = info->scena->IsNew();
    // The server is told before anything changes here. If that throws, the episode is neither
    // marked as read nor played. The prologue is left out, as the server doesn't know it.
    if (!info->scena->isProlog)
        co_await WebApi::Caller::api_festa_read_scenario(
            {{"festa_id", Festas::Instance()->getKeyFromHash(backableData_g.fesId).value_or("")},
             {"scenario_id", Episodes::Instance()->getKeyFromHash(id).value_or("")}});
    FestaTop::Main::markForceReload();
    info->scena->readDone();
    // Done while the screen is covered, so the rows are up to date when it opens.
    if (self) self->refreshFrom(info);
    co_await Game::gcCollectAsObservable();
    co_await Scenario::playEpisode(Episodes::Instance()->getScenarioScript(id), Episodes::Instance()->getTips(id),
                                   isFirst, true);
}

void Main::refreshFrom(const Info& read) {
    // After episode 3 its own row loses the mark of a new one, 4 may open, and 5 then names 4 by
    // its title instead of its number. The order matters: 4 has to be open before 5 asks for its
    // name.
    for (int index = read->index; index <= read->index + 2; ++index)
        if (Holder::Elem* row = holder_->findIndexElem(index)) row->refresh(*holder_, row->Info());
}

}
