/*
 * Runs the page on which a frontier is played. Preloading fills the static `map_g` from the
 * server, and as that pointer outlives the page, a later visit can show the same map without
 * asking again. `setup` needs it filled; it wires the widgets, draws the map and starts `open`
 * with what time or a battle has changed. A tap leads to a selection, a story, a message or a
 * request, and the changes in an accepted answer go on to `refresh`. `goOn` is the other way out
 * of a request: it rebuilds `map_g` in place as the next map.
 */
#include "screens/frontier/FrontierMap.h"
#include "app/RegularGarbageCollector.h"
#include "app/RestartSceneRoot.h"
#include "base/Format.h"
#include "battle/Battle.h"
#include "battle/BattleResult.h"
#include "battle/BattleStartSetting.h"
#include "battle/EndBattleData.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "core/time/ServerClock.h"
#include "engine/Report.h"
#include "engine/Routine.h"
#include "net/webapi/caller/Frontier.h"
#include "screens/festa/OneShotFx.h"
#include "screens/frontier/HexFx.h"
#include "screens/frontier/HexGround.h"
#include "screens/frontier/MapBackground.h"
#include "screens/frontier/MapCamera.h"
#include "screens/frontier/MapPanels.h"
#include "screens/frontier/MapWindows.h"
#include "screens/frontier/Shared.h"
#include "screens/frontier/SkipPartyWin.h"
#include "screens/home/analyze/AnalyzeButton.h"
#include "screens/party/PartyEditManager.h"
#include "screens/quest/BattleReadyCheck.h"
#include "screens/quest/BootupPage.h"
#include "screens/quest/FestaBtn.h"
#include "screens/quest/SubPageRoot.h"
#include "screens/quest/briefing/OpenParam.h"
#include "screens/tutorial/TutorialMask.h"
#include "sound/Player.h"
#include "tables/frontier/FrontierTableAccessor.h"
#include "tables/frontier/Frontier_MapTableAccessor.h"
#include "ui/covers/Foreground.h"
#include "ui/covers/UniversalFader.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include "ui/pages/FramePageController.h"
#include "ui/windows/SimpleDialog.h"
#include "ui/windows/TimeG.h"
#include "user/Lessons.h"
#include "user/UserStatus.h"

namespace Pages::Frame::QuestTop::SubPages::FrontierMap {

COMPONENT(Main)

using base::Hash;
using engine::Stream, engine::Unit;
using Status = HexData::Status;
namespace Api = WebApi::Decoder::Api::Frontier;

// --- its data

std::string Main::StaticParameters::BgmName() const {
    return map_g ? Singleton<Frontier_MapTableAccessor>::Instance()->getBgm(map_g->id()) : "";
}

// Only the keys of the wanted frontier are filled in. The hexes stay empty, by which
// `preLoadingProcess` knows that no answer has come yet.
static std::shared_ptr<MapData> begin(const PreLoadingPrm& wanted) {
    auto map = std::make_shared<MapData>();
    map->questType = wanted.questType;
    map->partId = wanted.partId;
    map->frontierId = Singleton<FrontierTableAccessor>::Instance()->getKeyFromHash(wanted.id).value_or("");
    return map;
}

Stream<Numbers> Main::StaticParameters::preLoadingProcess(const PreLoadingPrm& wanted) {
    // A static map would survive a restart of the scene, so the reset drops it. It is registered
    // only while there is no map, so visits to a loaded one don't pile up further resets.
    if (!map_g) Restart::SceneRoot::addStaticResetProcess([] { map_g = nullptr; });
    const bool isOutOfDate = std::exchange(forceReload_, false);
    // A given quest type makes a fresh map, which is asked for in any case. Without one the last
    // map is kept, and the request is spared if its hexes are there and no reload was demanded.
    // The demand has been cleared by the exchange above, so it counts for one call.
    if (wanted.questType)
        map_g = begin(wanted);
    else if (!map_g)
        throw Diagnostics::SystemError("no frontier was shown before");
    else if (!map_g->hexes.empty() && !isOutOfDate)
        return Stream<Numbers>::value({});
    // The answer goes into the map it was asked for: the lambda holds that map itself, so a change
    // of `map_g` in the meantime can't misdirect it.
    const auto top =
        WebApi::Caller::api_frontier_top({{"frontier_id", map_g->frontierId}})
            .map([map = map_g](const Api::Top& answer) {
                const auto result = answer.Result();
                map->bonus = result.AccumBonus();
                map->unreadFesta = int(result.FestaUnreadCount().value_or(0));
                const bool isNew = map->hexes.empty(); // then nobody could tell its music before
                map->build(result.Frontier(), result.Hexes());
                if (isNew) playBgmWithFade(Singleton<Frontier_MapTableAccessor>::Instance()->getBgm(map->id()));
                Numbers released;
                // A number counts only if the map knows it and its hex is past `Disable`. What
                // remains becomes the `released` of `setup`.
                if (const auto hexes = result.TimeReleaseHexes())
                    for (const auto record : hexes)
                        if (const HexPtr hex = map->numbered(record.HexId()); hex && hex->status > Status::Disable) {
                            hex->isTimed = true; // until the player sees it open
                            released.push_back(hex->number);
                        }
                return released;
            });
    return connecting(top);
}

// --- the page

void Main::fields(engine::Fields& f) {
    SubPageBaseT::fields(f);
    f("touch_", touch_);
    f("camera_", camera_);
    f("ground_", ground_);
    f("bgHdl_", bgHdl_);
    f("fxHexFx_", fxHexFx_);
    f("fxStgClr_", fxStgClr_);
    f("fxStgCmp_", fxStgCmp_);
    f("detail_", detail_);
    f("head_", head_);
    f("festa_", festa_);
    f("analyze_", analyze_);
}

void Main::setup(const Numbers& released, bool fromBattle, Ways ways) {
    ways_ = std::move(ways);
    // The point on the ground becomes a cell and the cell a hex. `tap` also accepts null, and then
    // at most closes the detail.
    camera_->setup(touch_.get(), [this](engine::Vector3 ground) {
        if (!isOver()) tap(map_g->at(map_g->grid.at(ground)));
    });
    // Each callback takes its own pointer to the hex at the moment of the press. It has to,
    // because `go` and `ask` begin by clearing the selection, and the hex is still needed after
    // that.
    detail_->setup(texManager_, {.go =
                                     [this] {
                                         if (const HexPtr hex = detail_->hex(); hex && !isOver()) go(hex);
                                     },
                                 .skip =
                                     [this] {
                                         if (const HexPtr hex = detail_->hex(); hex && !isOver()) askHowToSkip(hex);
                                     },
                                 .close =
                                     [this] {
                                         if (!isOver()) select(nullptr);
                                     }});
    head_->setup([this] { askForNext(); }, [this] { showInfo(); });
    festa_->setup(texManager_, map_g->unreadFesta);
    showMap(map_g->firstLook());
    analyze_->holdsLesson = true; // the map's own story and hints come first
    Changes changes;
    const auto& result = UserStatus::Instance()->btlResult;
    static std::weak_ptr<const EndBattleData> told; // a battle that is given up leaves the last one's result there
    // Each result is used once: coming back with the same `endBattle` finds it in `told` and
    // leaves `changes` empty. The weak pointer doesn't keep an old result in memory just for this
    // comparison.
    if (fromBattle && result && result->endBattle && result->endBattle != told.lock()) {
        told = result->endBattle;
        if (const auto& answer = result->endBattle->apiResultFro) changes = Changes::of(answer.Detail());
    }
    if (!changes.hexes) ground_->appear(); // a place that lights up wants its map around it
    if (!isAtLesson("fro_intro")) {
        start(open(released, changes, false));
        return;
    }
    // During the first lesson the map opens only after the story. `released` and `changes` are
    // copied, since the story ends long after the caller's references are gone.
    playLesson("frontier_scr0001").bindTo(*this).subscribe([this, released, changes](Unit) {
        start(open(released, changes, true));
    });
}

void Main::destroyed() {
    if (shownFx_) engine::destroy(shownFx_->object());
    SubPageBaseT::destroyed();
}

bool Main::update(float dt) {
    if (!SubPageBaseT::update(dt)) return false;
    // The camera moves first, because ground and background read its transform in the same frame
    // and would otherwise trail one frame behind.
    camera_->update(dt, detail_->hex() != nullptr);
    ground_->update(dt, *camera_->transform());
    bgHdl_->update(*camera_->transform());
    fxHexFx_->update(dt);
    return true;
}

// Serves both the first look and the step to the next map, so whatever may still show the former
// map is reset here: effects, choice, camera and head.
void Main::showMap(Cell seen) {
    fxHexFx_->reset();
    ground_->build(*map_g);
    ground_->choose(nullptr);
    camera_->reset(map_g->grid.place(seen));
    head_->reset(*map_g);
}

// The player can do nothing meanwhile.
Stream<Unit> Main::showBgOpening() {
    // Deferred, so that neither the block nor the hidden footer comes before somebody runs the
    // stream; `goOn` does so just before the cover lifts.
    return Stream<Unit>::defer([this] {
        const auto block = ::Common::showLoading(::Common::LoadingEffect::Type::Clear);
        Parent()->FooterVis(false);
        // `finally` also covers a failure, after which the player must be able to act again. The
        // block is ended in any case, the footer brought back only if its page still exists.
        return bgHdl_->showOpening(*camera_->object()->get<engine::Camera>())
            .finally([block, root = engine::Ref<SubPageRoot>(Parent())] {
                block->end();
                if (root) root->FooterVis(true);
            });
    });
}

// More than a question: when the time is up it also opens the dialog that leads back. Callers
// therefore ask it last, after their other conditions, and stop when it says true.
bool Main::isOver() {
    if (!Common::TimeG::ExpireChecker::isExpire(map_g->endAt)) return false;
    Common::TimeG::ExpireChecker::openEndedDiag(ways_.back);
    return true;
}

// --- the lessons of the first frontier

bool Main::isAtLesson(std::string_view step) {
    return map_g->frontierId == "fro_std_001" && Lessons::isAtFrontier(step);
}

void Main::finishLesson() {
    if (auto* guide = Common::TutorialMask::Root::Instance()) guide->advanceFroTutoStep().subscribe();
}

Stream<Unit> Main::playLesson(const std::string& script) {
    // `play` turns a failed story into a value, so the lesson moves on even then and can't get
    // stuck at a broken scene.
    return play(script, false, base::hashName("story1")).doOnValue([](Unit) { finishLesson(); });
}

// --- what the player does

void Main::lookAt(const HexPtr& hex) {
    // The cell is noted in the map, not in the page, and so outlasts the page.
    map_g->look = hex->cell;
    camera_->focus(placeOf(hex));
}

void Main::select(const HexPtr& hex) {
    ground_->choose(hex.get());
    head_->makeRoom(hex != nullptr);
    if (!hex) return detail_->hide();
    detail_->show(hex, *map_g);
    lookAt(hex);
}

void Main::tap(const HexPtr& hex) {
    const auto playSE = [](const char* name) { ::Sound::Player::playSE(name); };
    // The order of the cases below decides what a tap means, since several can hold for one hex.
    // Another tap on the selected hex does nothing.
    if (hex && hex == detail_->hex()) return;
    // At a `releaseAt` of 1000 the hex opens from second 1000 on, by the server's clock; 0 means
    // that there is no hour to wait for. The mark has to go before the cases are told apart: an
    // open hex without battle or guard is then occupied by this same tap, where a moment earlier
    // it would only have been selected.
    if (hex && hex->isTimed && hex->releaseAt > 0 && hex->releaseAt <= Timer::ServerClock::CurrentUTS()) {
        hex->isTimed = false; // its hour came while the map was open
        change(hex, hex->status, Fx::HexFx::FxType::RelTimed);
    }
    const bool isOpen = hex && hex->status == Status::UnLock, isClear = hex && hex->isClear();
    // Selected is what needs a decision or a wait: an open hex with a battle, a guard or an hour
    // to come, or a cleared endless one without a story. Any other open hex is occupied at once.
    if ((isOpen && (hex->isBattle || hex->isGuarded || hex->isTimed)) ||
        (isClear && hex->type == HexData::Type::Endless && hex->scenario.empty())) {
        playSE("p_fro_hex_select");
        select(hex);
    } else if (isOpen) {
        playSE("p_fro_hex_decide");
        lookAt(hex);
        occupy(hex);
    } else if (isClear && !hex->scenario.empty()) {
        playSE("button_positive");
        Sub::UI::SimpleWindow::SimpleDialog::onYes(
            *this, {Configs::getMessageStr("P_QUESTTOP_MSG_FRONTIER_HEXDETAIL_SCENARIO")},
            [this, hex] { play(hex->scenario, true, hex->tips).bindTo(*this).subscribe(); });
    } else if (auto* guide = Common::TutorialMask::Root::Instance();
               guide && isClear && hex->hint != Hash() && hex->repeatsHint) {
        // Reached only without a story, because the case above takes every cleared hex that has
        // one.
        playSE("button_positive");
        guide->blockWaitSt(0.1, [guide, hint = hex->hint] { return guide->showHitokoe(hint); })({})
            .bindTo(*this)
            .subscribe();
    } else if (hex && !isClear && hex->term == HexData::Term::End && hex->status != Status::Secret) {
        toast(hex->desc); // what it still wants
    } else if (detail_->hex()) {
        // With a detail open, a tap on empty ground or on most hexes that can't be used only
        // closes it. The messages below need a second tap.
        playSE("p_fro_hex_deselect");
        select(nullptr);
    } else if (hex && hex->status != Status::Secret) {
        // Secret hexes stay silent, as empty ground does, so that a tap doesn't give them away.
        toast(isClear ? base::format(Configs::getMessageStr("P_QUESTTOP_MSG_FRONTIER_TOAST_CLEAR"), hex->name)
                      : Configs::getMessageStr("P_QUESTTOP_MSG_FRONTIER_TOAST_LOCKED"));
    }
}

void Main::go(const HexPtr& hex) {
    select(nullptr);
    // The guard comes before the battle: a hex with both is released first, and its battle waits
    // for another go.
    if (hex->isGuarded)
        ask(WebApi::Caller::api_frontier_release_hex({{"frontier_id", map_g->frontierId}, {"hex_id", hex->number}}),
            [this](const Changes& changes) { start(refresh(changes)); });
    else if (hex->isBattle)
        ways_.toBattle(StoryBriefing::OpenParamFrontier::create({.questType = map_g->questType,
                                                                 .expireAt = map_g->endAt,
                                                                 .mapId = map_g->mapId,
                                                                 .hexIdIndex = hex->number,
                                                                 .buff = hex->buffs,
                                                                 .isClear = hex->isClear()}));
    else
        occupy(hex);
}

// What is refused changes nothing.
template <class Answer>
void Main::ask(const Stream<Answer>& call, std::function<void(const Changes&)> next) {
    // The selection goes before the answer comes, as the detail would show a state that the answer
    // may change. `next` gets the changes and decides how they are shown.
    select(nullptr);
    connecting(call).bindTo(*this).subscribe(
        [next](const Answer& answer) { next(Changes::of(answer.Result().Detail())); });
}

void Main::occupy(const HexPtr& hex) {
    ask(WebApi::Caller::api_frontier_occupy_hex({{"frontier_id", map_g->frontierId}, {"hex_id", hex->number}}),
        [this, hex](const Changes& changes) {
            // Copies the changes, because it may run only after the story, when the answer is
            // gone. A story is played before `refresh`, so the map shows the new state once the
            // player is back.
            const auto follow = [this, changes] { start(refresh(changes)); };
            if (!changes.hexes) return follow();
            if (hex->scenario.empty()) {
                if (Battle::isEnableMarch) BattleStartSetting::march.refresh(0.5f, 1); // the party has had a rest
                return follow();
            }
            play(hex->scenario, hex->isClear(), hex->tips).bindTo(*this).subscribe([follow](Unit) { follow(); });
        });
}

// The pages are away meanwhile. Whatever happens there, it ends with a value.
Stream<Unit> Main::play(const std::string& script, bool isClear, Hash tips) {
    select(nullptr);
    return Parent()
        ->ParentPage()
        ->playScenarioStream({.scriptName = script,
                              .isClear = isClear,
                              .tipsId = tips,
                              .beginAPIStream = [map = map_g] { return Stream<bool>::value(map->hasTrailer); }})
        .asUnit()
        .catchError([](std::exception_ptr error) {
            // Callers hang their next step on the value. If the error went through, `occupy` would
            // never show what the server has already changed.
            engine::report(error, "playing the story of a hex");
            return Stream<Unit>::value({});
        });
}

// For tickets one of her parties goes there.
void Main::askHowToSkip(const HexPtr& hex) {
    // The windows can stay open longer than the page, so each step asks `self` again before it
    // touches anything. The hex is held by the lambdas themselves.
    const engine::Ref<Main> self(this);
    const auto byParty = [self, hex] {
        if (!self) return;
        SkipPartyWin::create(self->texManager_, hex->skipTickets, [self, hex] {
            if (self) self->skip(hex, false);
        });
    };
    const auto byGold = [self, hex] {
        if (!self) return;
        PaymentWin::createForHex(*hex, [self, hex] {
            if (self) self->skip(hex, true);
        });
    };
    HexSkipWin::create(hex, byParty, byGold);
}

void Main::skip(const HexPtr& hex, bool withGold) {
    // Time passes in the windows before this runs, hence the new look at the expiry here. The
    // party number is read here too, after the party window has closed.
    const auto begin = engine::whileAlive(*this, [this, hex, withGold] {
        if (isOver()) return;
        if (!withGold) ::Sound::Player::playSE("p_fro_hex_skip_tkt_submit");
        ask(WebApi::Caller::api_frontier_subcontract_hex(
                {{"frontier_id", map_g->frontierId},
                 {"hex_id", hex->number},
                 {"cost_case", withGold ? "gold" : "ticket"},
                 {"party_number", PartyTop::PartyEditManager::Instance()->showingNormalPartyIdx}}),
            [this](const Changes& changes) { start(refresh(changes)); });
    });
    // Gold needs no check of readiness. With tickets, a failed check hands `begin` to its window,
    // which may still carry on from there.
    if (withGold) return begin();
    BattleReadyCheck::Result ready = BattleReadyCheck::evaluateHexSkip();
    if (!ready.isReady) return ready.requestErrorWindow(begin, nullptr);
    ready.tryShowToast();
    begin();
}

void Main::showInfo() {
    if (isOver()) return;
    MapInfoWin::create(texManager_, map_g, [self = engine::Ref<Main>(this)](bool withGold) {
        if (!self) return;
        PaymentWin::createForMap(map_g->id(), withGold, [self, withGold] {
            // Page and time are both asked again, since the payment window was open in between.
            // Giving up then takes the same way as an achieved map: `goOn` shows whatever map the
            // server names.
            if (!self || self->isOver()) return;
            self->start(self->goOn(WebApi::Caller::api_frontier_give_up(
                {{"frontier_id", map_g->frontierId}, {"cost_case", withGold ? "gold" : "gem"}})));
        });
    });
}

void Main::askForNext() {
    if (isOver()) return;
    const auto next = [this] {
        start(goOn(WebApi::Caller::api_frontier_achieve_map({{"frontier_id", map_g->frontierId}})));
    };
    // A complete map goes on at once; only one with something left asks the player first.
    if (map_g->isComplete()) return next();
    Sub::UI::SimpleWindow::SimpleDialog::onYes(
        *this,
        {.text = Configs::getMessageStr("P_QUESTTOP_MSG_FRONTIER_MAPNEXT_DESC"),
         .title = Configs::getMessageStr("P_QUESTTOP_MSG_FRONTIER_MAPNEXT_TITLE"),
         .isFinal = true},
        next);
}

// To the next map. The screen is covered only when the server has told which one that is.
template <class Answer>
engine::Routine Main::goOn(Stream<Answer> call) {
    ::Sound::Player::playSE("p_fro_next_btn_tap");
    select(nullptr);
    // Lives as long as the routine, so the early return below is covered too. The full way ends it
    // by hand once the new map is in view.
    MapHead::Away away(*head_);
    const Answer answer = co_await connecting(call);
    const auto next = answer.Result().Detail();
    // Nothing of the map has been touched up to here, so a refused answer leaves the old one
    // standing and playable.
    if (answer.Result().Status() != 0 || !next) {
        Diagnostics::Error::warn("invalid status:" + std::to_string(answer.Result().Status()));
        co_return;
    }
    // Decided for each answer type when compiling: one whose detail has no `Resource()` skips the
    // update, so both calls can share this routine.
    if constexpr (requires { next.Resource(); }) UserStatus::Instance()->updateUserParams({}, next.Resource(), {});
    map_g->build(next.Frontier(), next.Hexes());
    auto* fader = Foreground::Instance()->UniversalFader();
    // Waits for the full cover; the exchange of ground and background below would be visible
    // otherwise.
    co_await fader->playAsStream(true, true);
    try {
        showMap(map_g->startCell());
        co_await bgHdl_->build(map_g->id());
        playBgmWithFade(statics().BgmName());
        co_await RegularGarbageCollector::unloadResources(); // what only the map before has used
    } catch (...) {
        engine::reportCurrent("showing the next map"); // the screen doesn't stay covered
    }
    ground_->appear();
    // Started before the cover lifts, so that the opening is already running when it comes into
    // view. Both are awaited before the head returns and the camera begins.
    auto opening = showBgOpening().run();
    co_await fader->playAsStream(false, true);
    co_await opening;
    away.end();
    camera_->begin(map_g->grid.size());
    const bool isAtEnding = isAtLesson("fro_ending"); // who went on before the last map could tell it
    co_await showHints({});
    if (isAtEnding) endLesson();
}

}
