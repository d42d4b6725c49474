/*
 * Brings up the main page of a festa and plays its prologue and unread episodes. preLoadingProcess
 * gets the data or reuses what is there; setup then either sends the player home, if the festa is
 * over, or starts enter, which loads the body, plays a prologue on the first visit and uncovers
 * the screen. Data is held through shared pointers, so a routine can finish with its own even when
 * the page is gone or another festa has been loaded. After each wait the routines test the page
 * before they use it again.
 */
#include "screens/festa/FestaTop.h"
#include "app/Configs.h"
#include "app/Game.h"
#include "app/RestartSceneRoot.h"
#include "base/Format.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "core/time/ServerClock.h"
#include "core/time/TimerStatics.h"
#include "engine/RectTransform.h"
#include "engine/Report.h"
#include "engine/animation/Animator.h"
#include "net/webapi/caller/Festa.h"
#include "scenario/Episode.h"
#include "screens/festa/Body.h"
#include "screens/festa/Footer.h"
#include "screens/quest/SubPageRoot.h"
#include "sound/Player.h"
#include "tables/festa/FestaTableAccessor.h"
#include "tables/festa/Festa_ScenarioTableAccessor.h"
#include "ui/covers/Foreground.h"
#include "ui/covers/LoadingMark.h"
#include "ui/covers/UniversalFader.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/SimpleDialog.h"

namespace Pages::Frame::QuestTop::SubPages::FestaTop {

COMPONENT(Main)

using base::Hash;
using engine::Routine, engine::Stream, engine::Unit;
using Fade = Common::UniversalFader::TransitionFade;
using Festas = Singleton<FestaTableAccessor>;
using Episodes = Singleton<Festa_ScenarioTableAccessor>;
using GetInfo = WebApi::Decoder::Api::Festa::GetInfo;

constexpr double LongestWait = 10; // s, for what a festa shows

// Looks at the battles only. Between their end and that of the festa the page can still be
// visited, with a label that says they are over.
bool BackableData::IsOpen() const { return !id().empty() && Timer::ServerClock::CurrentUTS() < battlesEndAt(); }
bool BackableData::IsEnd() const { // of one that is over the server tells when it comes back
    const int64_t now = Timer::ServerClock::CurrentUTS();
    return id().empty() || fesData.EndAt() <= now || now < fesData.StartAt();
}

// --- its data

Stream<Unit> Main::StaticParameters::preLoadingProcess(const PreLoadingPrm& wanted) {
    // Static data would survive a restart of the game, so it is handed over to be dropped there.
    if (!backableData_g) Restart::SceneRoot::addStaticResetProcess([] { backableData_g = nullptr; });
    if (!backableData_g || wanted.fesId != Hash()) {
        // A new object instead of a cleared one: a page or request that still holds the old data
        // isn't disturbed.
        const DataPtr before = std::exchange(backableData_g, std::make_shared<BackableData>());
        backableData_g->fesId = wanted.fesId;
        // isFirst is cleared only when enter gets as far as the prologue. If the page was left
        // before that, the flag is carried over here, because the server won't tell it again.
        backableData_g->isFirst = before && before->fesId == wanted.fesId && before->isFirst; // the prologue never came
    }
    const DataPtr data = backableData_g;
    const std::string bgm = Festas::Instance()->getBgm(data->fesId);
    // Taken and cleared at once, so one mark leads to one reload.
    const bool isOutOfDate = std::exchange(forceReload_, false);
    const bool isKnown = data->fesData && !isOutOfDate;
    // Empty while data has to be fetched: the music then starts with the answer, or after the
    // prologue on a first visit.
    bgmName_ = isKnown ? bgm : "";
    if (isKnown) return Stream<Unit>::value({});
    return WebApi::Caller::api_festa_get_info(
               {{"festa_id", Festas::Instance()->getKeyFromHash(data->fesId).value_or("")}})
        .map([data, bgm](const GetInfo& answer) {
            const auto info = answer.Result();
            // Or-ed, so that a later "no" from the server doesn't wipe out a prologue that is
            // still owed.
            data->isFirst |= info.IsFirst();
            if (!data->isFirst) playBgmWithFade(bgm); // else after the prologue
            data->fesData = info.Festa();
            data->userFesData = info.UserFesta();
            data->fesScenarios = info.FestaScenarios();
            data->unreadSenaCnt = int(info.UnreadCount());
            data->gachaIds = StrId::cnv(info.GachaList()).value_or(std::vector<Hash>());
            data->facilities = info.Facilities();
            data->product = info.Product();
        });
}

// --- the page

void Main::fields(engine::Fields& f) {
    SubPageBaseT::fields(f);
    f("mainAnim_", mainAnim_);
    f("bodyRoot_", bodyRoot_);
    f("periodLbl_", periodLbl_);
    f("scenarioPlayer_", scenarioPlayer_);
    f("footer_", footer_);
}

void Main::showEnded() {
    Sub::UI::SimpleWindow::SimpleDialog::tell(
        {.text = Configs::getMessageStr("P_QUESTTOP_MSG_FESTOP_ENDED_DLG"), .mayGoBack = false},
        [] { FramePageController::transHomePage(false); });
}

void Main::setup(OnWay onBattle, OnWay onScena) {
    transform()->setFirst();
    // The page keeps its own share and stays with this festa even if the static data is replaced.
    data_ = backableData_g;
    // Nothing is loaded for a festa that is over. The cover has to open first, or the dialog would
    // lie beneath it.
    if (data_->IsEnd()) {
        Fade::openUnivFade();
        return showEnded();
    }
    // The screen stays covered until all is there. Who waits in vain gets the way back.
    uncovering_ = engine::timer(LongestWait, engine::Clock::Unscaled).bindTo(*this).subscribe([](int64_t) {
        Fade::openUnivFade();
    });
    const base::DateTime end = Timer::Statics::uts2JPTime(data_->battlesEndAt());
    periodLbl_->setText(data_->IsOpen() ? base::format(Configs::getMessageStr("P_QUESTTOP_MSG_FESTOP_PERIOD"),
                                                       end.minute(), end.hour(), end.day(), end.month(), end.year())
                                        : Configs::getMessageStr("P_QUESTTOP_MSG_FESTOP_PERIOD_OVER"));
    // A scene ends the page's own routines.
    Stream<Unit>::fromRoutine(
        [self = engine::Ref<Main>(this), onBattle, onScena](engine::Observer<Unit>, engine::CancelFlag) {
            return enter(self, onBattle, onScena);
        })
        .bindTo(*this)
        .subscribe();
}

// The server tells of the first visit once. So nobody leaves before the prologue, unless the street doesn't come.
static Common::LoadingMarkPtr holdForPrologue() {
    auto mark = Common::showLoading(Common::LoadingEffect::Type::Clear);
    // The timer holds the mark weakly. A shared pointer would keep it alive for the full ten
    // seconds, even after enter has let go of it.
    engine::timer(LongestWait, engine::Clock::Unscaled).subscribe([weak = std::weak_ptr(mark)](int64_t) {
        if (const auto held = weak.lock()) held->end();
    });
    return mark;
}

// Who comes from home reads on until it begins.
static Routine playPrologue(std::string episode) {
    auto* fader = Foreground::Instance()->UniversalFader();
    const auto* tips = Common::UniversalFader::Tips::Instance().Fader();
    // A current target means that tips are on the screen already. Only then is the cover set up
    // anew and the episode given tips; otherwise it gets none.
    const bool isReading = tips && tips->CurrentTarget();
    co_await fader->playAsStream(true, true);
    if (isReading) co_await fader->Ctrl()->resetup(true, true, true, true);
    co_await Scenario::playEpisode(Episodes::Instance()->getScenarioScript(episode),
                                   isReading ? Episodes::Instance()->getTips(episode) : Hash(), false, true);
    fader->play(false, nullptr, true);
}

Routine Main::enter(engine::Ref<Main> self, OnWay onBattle, OnWay onScena) {
    // Held here, as the page may be gone after the next wait.
    const DataPtr data = self->data_;
    Common::LoadingMarkPtr hold = data->isFirst ? holdForPrologue() : nullptr;
    const engine::Ref<Bodies::Base> body = co_await Bodies::Base::load(
        self->bodyRoot_.get(),
        {.page = self, .texManager = self->texManager_, .onBattle = onBattle, .onScena = onScena});
    // Leaving here keeps isFirst, so the prologue comes on the next visit.
    if (!self) co_return;
    // Ends the timer from setup, which could otherwise open the cover in the middle of the
    // prologue.
    self->uncovering_ = nullptr;
    self->body_ = body;
    self->scenarioPlayer_->setup(Festas::Instance()->getScriptName(data->fesId));
    self->informScenario();
    const std::string prologue = Festas::Instance()->getPrologueScriptName(data->fesId);
    // Cleared before the prologue plays, so one that is broken off isn't shown again.
    if (std::exchange(data->isFirst, false)) {
        hold = nullptr; // a cover holds her from here on
        if (!prologue.empty()) co_await playPrologue(prologue);
        if (!self) co_return;
        // On a first visit the loading left the music out, so it starts here, with or without a
        // prologue.
        Sound::Player::playBGM(Festas::Instance()->getBgm(data->fesId));
    }
    Fade::openUnivFade();
    // Comes after the uncovering, so that the opening animation isn't spent behind the cover.
    self->begin();
    if (self->body_) self->body_->begin();
}

void Main::begin() {
    // playAll calls this too, to start the player again after it was stopped for the episodes.
    scenarioPlayer_->play();
    mainAnim_->setFlag("IsLoaded", true);
}

void Main::informScenario() {
    auto& known = scenarioPlayer_->fesParam_;
    known.FesId = data_->fesId;
    known.FesData = data_->fesData;
    known.UserFesData = data_->userFesData;
    known.FesScenarios = data_->fesScenarios;
    known.Product = data_->product;
    known.Facilities = data_->facilities;
}

bool Main::update(float dt) {
    if (!SubPageBaseT::update(dt)) return false;
    if (!body_) return true;
    body_->update(dt);
    // Repeated each frame, because data_ changes while the page is open, for example the unread
    // episodes' surroundings; the player works on copies.
    informScenario();
    return true;
}

void Main::hide(bool isImmediate, bool fadeDirSign) {
    scenarioPlayer_->object()->setActive(false);
    // setFooterVis goes through Parent(), so it must not be called without one.
    if (Parent()) setFooterVis(true); // a window of the body may have hidden it
    SubPageBaseT::hide(isImmediate, fadeDirSign);
}

void Main::setFooterVis(bool visible) {
    footer_->visible = visible;
    Parent()->FooterVis(visible);
}

void Main::takeButtons(engine::RectTransform& buttons) { buttons.setParent(footer_->transform(), false); }

// --- episodes

Stream<Unit> Main::playUnread(Hash scenaId) {
    return Stream<Unit>::fromRoutine(
        [self = engine::Ref<Main>(this), scenaId](engine::Observer<Unit> observer, engine::CancelFlag) {
            return playAll(self, scenaId, observer);
        });
}

// Whatever goes wrong, the screen doesn't stay covered.
Routine Main::playAll(engine::Ref<Main> self, Hash scenaId, engine::Observer<Unit> observer) {
    auto* fader = Foreground::Instance()->UniversalFader();
    co_await fader->playAsStream(true, true);
    // Stopped only once the screen is covered, so nobody sees it break off.
    if (self) self->scenarioPlayer_->stop(true);
    try {
        // readAll gets the data and not the page, so it can go on if the page disappears
        // meanwhile.
        if (self) co_await readAll(self->data_, scenaId);
    } catch (...) {
        engine::report(std::current_exception(), "playing the episodes of a festa");
    }
    if (self) self->begin();
    // Waited for, unlike in playPrologue, because the observer is to hear of it only when the
    // screen is open. If the page is gone it hears nothing.
    co_await fader->playAsStream(false, true);
    if (self) observer.yield({}); // what follows is seen from its beginning
}

// Follows a chain: each answer names the next unread episode, and a zero hash ends it. If A's
// answer names B and B's names none, two episodes are played; a zero scenaId plays nothing.
Routine Main::readAll(DataPtr data, Hash scenaId) {
    for (Hash next = scenaId; next != Hash();) {
        const auto read = co_await WebApi::Caller::api_festa_read_scenario(
            {{"festa_id", data->id()}, {"scenario_id", Episodes::Instance()->getKeyFromHash(next).value_or("")}});
        // The episode is reported before it is played, so one that fails or is broken off counts
        // as read, and the count already leaves it out.
        data->unreadSenaCnt = int(read.Result().UnreadCount());
        co_await Game::gcCollectAsObservable();
        co_await Scenario::playEpisode(Episodes::Instance()->getScenarioScript(next),
                                       Episodes::Instance()->getTips(next), true, true);
        co_await Game::gcCollectAsObservable();
        // The answer from before the episode is still used here; no second request is made to find
        // the next one.
        next = StrId::cnv(read.Result().NewUnreadScenarioId());
    }
}

}
