// What the player sees of an answer, from the first hex that lights up to the last window.
#include "base/Format.h"
#include "core/RxEx.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "engine/Routine.h"
#include "net/webapi/caller/Frontier.h"
#include "screens/festa/OneShotFx.h"
#include "screens/frontier/FrontierMap.h"
#include "screens/frontier/HexFx.h"
#include "screens/frontier/HexGround.h"
#include "screens/frontier/MapBackground.h"
#include "screens/frontier/MapCamera.h"
#include "screens/frontier/MapPanels.h"
#include "screens/frontier/Shared.h"
#include "screens/home/analyze/AnalyzeButton.h"
#include "screens/quest/BootupPage.h"
#include "screens/quest/SubPageRoot.h"
#include "screens/tutorial/TipsWin.h"
#include "screens/tutorial/TutorialMask.h"
#include "sound/Player.h"
#include "tables/frontier/Frontier_MapTableAccessor.h"
#include "ui/input/SystemButtonListener.h"
#include "user/UserStatus.h"

namespace Pages::Frame::QuestTop::SubPages::FrontierMap {

using base::Hash;
using Common::LoadingEffect;
using Fx::HexFx::FxType;
using Status = HexData::Status;
namespace Api = WebApi::Decoder::Api::Frontier;

// The map can be used, whatever fails before.
engine::Routine Main::open(Numbers released, Changes changes, bool isFirst) {
    // A failure is kept until the camera has begun and the lesson is no longer held, then thrown
    // on, so the caller still learns of it.
    std::exception_ptr error;
    // On the first visit the head waits for the opening. A failure can skip the call that brings
    // it back, so the handler makes it too.
    head_->appear(!isFirst);
    try {
        co_await bgHdl_->build(map_g->id());
        if (isFirst) {
            ground_->appear();
            co_await showBgOpening();
            head_->appear(true);
        }
        co_await refresh(changes);
        if (!released.empty()) co_await release(released);
    } catch (...) {
        error = std::current_exception();
        head_->appear(true);
    }
    camera_->begin(map_g->grid.size());
    analyze_->holdsLesson = false;
    if (error) std::rethrow_exception(error);
}

// Takes the hexes one by one: the camera goes there, has half a second to arrive, and only then
// does the time lock fall. Three hexes take 1 + 3 * 0.7 = 3.1 seconds. The status stays as it is.
engine::Routine Main::release(Numbers hexes) {
    const Common::LoadingMark block(LoadingEffect::Type::Clear);
    co_await engine::seconds(1);
    for (const int64_t number : hexes) {
        const HexPtr hex = map_g->numbered(number);
        camera_->focus(placeOf(hex));
        co_await engine::seconds(0.5);
        hex->isTimed = false;
        change(hex, hex->status, FxType::RelTimed);
        co_await engine::seconds(0.2);
    }
}

void Main::showFx(const HexPtr& hex, FxType fx) { fxHexFx_->show(*hex, fx, placeOf(hex)); }

// The ground and the progress are drawn from the map, so the status has to be stored first. For
// the same reason callers clear isTimed or isGuarded before they call this.
void Main::change(const HexPtr& hex, Status status, FxType fx) {
    hex->status = status;
    ground_->build(*map_g);
    showFx(hex, fx);
    head_->flash();
    head_->showProgress(*map_g);
}

// Sorts the records of an answer by how they are shown. Building it already writes the buffs and
// the times into the hexes, but leaves status and isGuarded alone: the difference between old and
// new is what showOnMap() plays, and it stores them step by step.
struct Main::Sorted {
    using Opened = std::vector<std::pair<HexPtr, Status>>;
    std::vector<HexPtr> released, cleared;
    Opened near, far; // of what was cleared

    Sorted(const MapData& map, const Changes& changes) {
        if (!changes.hexes) return;
        Opened opened;
        for (const auto record : changes.hexes) {
            const HexPtr hex = map.numbered(record.HexId());
            if (!hex) continue;
            hex->buffs =
                std::make_shared<const BuffData>(StrId::cnv(record.EffectiveBuffs()).value_or(std::vector<Hash>()));
            hex->takeTime(record); // it has come into reach, and its hour hasn't
            // Asked before the statuses are compared, since a guard can fall while the status
            // stays. A hex can therefore be in this list and in one of the others.
            if (record.LockStatus() == 20 && hex->isGuarded) released.push_back(hex);
            const Status status = Status(record.Status());
            // What the map already shows is dropped, so a repeated status plays no effect again.
            if (status == hex->status) continue;
            if (status == Status::Clear)
                cleared.push_back(hex);
            else
                opened.emplace_back(hex, status);
        }
        // This needs a second pass, because a cleared hex may come after its neighbours in the
        // answer.
        for (const auto& each : opened) {
            // Near means at most one step from every cleared hex: beside one but three steps from
            // another is far. If nothing was cleared, the condition holds for all, and the camera
            // doesn't travel.
            const bool isNear = std::ranges::all_of(
                cleared, [&](const HexPtr& hex) { return hex->cell.stepsTo(each.first->cell) <= 1; });
            // What only comes into sight needs no journey.
            (isNear || each.second != Status::UnLock ? near : far).push_back(each);
        }
    }

    // Where the player can go on, if that lies beside an upright screen. At the goal she sees its light.
    HexPtr nextFarAway(const MapData& map) const {
        if (cleared.empty() || cleared.front()->term == HexData::Term::End) return nullptr;
        constexpr int StepsInView = 2;
        const auto steps = [from = cleared.front()->cell](const HexPtr& hex) { return hex->cell.stepsTo(from); };
        HexPtr next;
        // The nearest open hex without a time lock; at equal distance the first in the map's order
        // stays. This relies on the new statuses being stored, so it is asked after the hexes have
        // changed.
        for (const HexPtr& hex : map.hexes)
            if (hex->status == Status::UnLock && !hex->isTimed && (!next || steps(hex) < steps(next))) next = hex;
        // Two steps away is still in view and gives nothing; three steps away is worth a journey.
        return next && steps(next) > StepsInView ? next : nullptr;
    }
};

// The back key does nothing meanwhile. What comes in front of the page has it all the same.
struct WithoutBackKey {
    using Listener = InputSystem::SystemButtonListener;
    explicit WithoutBackKey(engine::Transform* page)
        : taker(Listener::create(page, Listener::Priority::Normal, 0.1f)) {}
    // A copy would destroy the same listener a second time.
    WithoutBackKey(const WithoutBackKey&) = delete;
    ~WithoutBackKey() {
        // The listener hangs on the page and may have gone with it.
        if (taker) engine::destroy(taker->object());
    }
    engine::Ref<Listener> taker;
};

// Plays one answer in a fixed order: the map, the full gauge, the celebrations, the reward
// windows, the hints, then the keys and the way on. Each step is awaited, so that no two of them
// cover each other.
engine::Routine Main::refresh(Changes changes) {
    const MapPtr shown = map_g; // another one may begin before this page has gone
    MapData& map = *shown;
    const bool isMapDone = Changes::has(changes.mapClearRewards) || Changes::has(changes.mapCompleteRewards);
    const bool hasNewKeys = std::ranges::any_of(changes.newKeys, [](int64_t count) { return count != 0; });
    if (isMapDone) head_->hideHint(true);
    UserStatus::Instance()->updateUserParams(changes.inventory, changes.resource, {});
    if (changes.frontier) map.keys = changes.frontier.MapItems();
    // New keys leave the old count on show until tellKeys() presents them near the end.
    if (!hasNewKeys) head_->showKeys(map);
    if (changes.bonus) map.bonus = changes.bonus;
    if (changes.hexes) Parent()->markForceReload(false);
    const Sorted hexes(map, changes);
    const bool hasWindow = Changes::has(changes.clearRewards) || Changes::has(changes.treasures);
    // Empty when there is nothing to tell. Otherwise it lasts until the routine ends, also when
    // that happens through an exception.
    std::optional<WithoutBackKey> stays; // who left before all is told would never hear of it
    if (isMapDone || hasWindow || hasNewKeys || !hexes.cleared.empty()) stays.emplace(transform());

    // The gauge rises before a window hides it.
    const bool rises = changes.bonus && changes.bonus.Addition();
    // 1.3 seconds give the rising gauge time when a reward window follows. When the map is done,
    // celebrations come in between, and the short rest will do.
    co_await showOnMap(hexes, hasWindow && rises && !isMapDone ? 1.3f : 0.5f);
    co_await giveGifts();
    if (Changes::has(changes.mapClearRewards)) co_await celebrate(fxStgClr_);
    if (Changes::has(changes.mapCompleteRewards)) co_await celebrate(fxStgCmp_);
    co_await showRewards(changes, hexes.cleared);
    // Read before the hints, because showHints() can finish a lesson. A step reached only that way
    // must not count as the ending in this pass.
    const bool isAtEnding = isAtLesson("fro_ending");
    co_await showHints(hexes.cleared);

    Common::LoadingMark block(LoadingEffect::Type::Clear);
    const bool isAtGoal = // one that was moved brings nothing again
        std::ranges::any_of(hexes.cleared, [](const HexPtr& hex) { return hex->term == HexData::Term::End; });
    if (isAtGoal || Changes::has(changes.mapClearRewards)) {
        co_await engine::seconds(0.5);
        head_->enableNext(true);
    }
    if (hasNewKeys) {
        co_await engine::seconds(0.5);
        co_await head_->tellKeys(map.id(), map.keys);
    }
    // Ended by hand, as what follows can lead to another chapter and the mark would otherwise last
    // to the end of the routine.
    block.end();
    // With a new chapter the hint stays hidden, since the player is led away. Otherwise what was
    // hidden at the start comes back.
    if (!changes.newChapter.empty())
        ways_.toNewChapter(map.questType, map.partId, base::hashName(changes.newChapter));
    else if (isMapDone)
        head_->hideHint(false);
    if (isAtEnding) endLesson();
}

// What clearing them has spread, by name.
static std::string buffsOf(const std::vector<HexPtr>& cleared) {
    std::string names;
    // Effects are added up within a hex but not across hexes: two hexes with the same buff name it
    // twice. The result is empty when nothing was spread, which showOnMap() uses to skip the
    // toast.
    for (const HexPtr& hex : cleared)
        for (const auto& effect : hex->clearBuffs->effects()) names += (names.empty() ? "" : "、") + effect.name();
    return names;
}

// Goes from guards to cleared hexes, the gauge, the buffs, the near hexes and at last the far
// ones. The lists are taken by value, because the routine is suspended many times while it uses
// them.
engine::Routine Main::showOnMap(Sorted hexes, float rest) {
    const Common::LoadingMark block(LoadingEffect::Type::Clear);
    for (const HexPtr& hex : hexes.released) {
        hex->isGuarded = false;
        change(hex, hex->status, FxType::RelGuard);
    }
    if (!hexes.released.empty() && !hexes.cleared.empty()) co_await engine::seconds(0.2);
    for (const HexPtr& hex : hexes.cleared) change(hex, Status::Clear, FxType::Clear);
    // With a cleared hex the gauge is filled from its place on the map; without one it is just
    // brought up to date.
    if (hexes.cleared.empty())
        head_->showBonus(*map_g);
    else
        head_->fillBonus(*map_g, *camera_->object()->get<engine::Camera>(), placeOf(hexes.cleared.front()));
    const std::string buffs = buffsOf(hexes.cleared);
    if (!buffs.empty()) {
        co_await engine::seconds(0.25);
        toast(Configs::getMessageStr("P_QUESTTOP_MSG_FRONTIER_BUFF_OCCURRED") + "\n" + buffs);
    }
    if (!hexes.near.empty()) {
        // The near hexes follow half a second after the clearing in both cases: 0.25 before the
        // toast and 0.25 after it, or 0.5 at once.
        co_await engine::seconds(buffs.empty() ? 0.5 : 0.25);
        // All statuses are stored before the one build, so the group appears together. Calling
        // change() for each would rebuild the ground every time.
        for (const auto& [hex, status] : hexes.near) hex->status = status;
        for (const auto& [hex, status] : hexes.near)
            if (status == Status::UnLock) showFx(hex, FxType::Open);
        ground_->build(*map_g);
        head_->flash();
    }
    if (!hexes.far.empty()) co_await engine::seconds(0.2);
    for (const auto& [hex, status] : hexes.far) {
        co_await engine::seconds(0.2);
        camera_->focus(placeOf(hex));
        co_await engine::seconds(0.5);
        change(hex, status, FxType::OpenRemote);
    }
    const HexPtr next = hexes.nextFarAway(*map_g);
    // The map's look moves to the next hex, so the journey below ends there rather than at the old
    // place.
    if (next) map_g->look = next->cell;
    // The camera also returns after a visit to far hexes. If no look is set, it stays at the last
    // one.
    if ((next || !hexes.far.empty()) && map_g->look) {
        co_await engine::seconds(0.6);
        camera_->focus(map_g->grid.place(*map_g->look));
    }
    if (!hexes.cleared.empty() || !hexes.near.empty()) co_await engine::seconds(rest);
}

// When the gauge is full, the player takes something of it.
engine::Routine Main::giveGifts() {
    // Of 100 needed points, 99 end here and 100 go on.
    if (!map_g->bonus || map_g->bonus.CurrentPoint() < map_g->bonus.NeedPoint()) co_return;
    {
        const Common::LoadingMark block(LoadingEffect::Type::Clear);
        co_await engine::seconds(1.2);
    }
    // A refused choice gives back the same full gauge, so the next answer brings the window up
    // again.
    map_g->bonus = co_await AccumReachedWin::show(head_, head_->reachedWin(), texManager_, map_g->bonus);
    head_->showBonus(*map_g);
}

// The stream goes on when the effect reports its end, which lets refresh() await it like a
// routine.
engine::Stream<engine::Unit> Main::celebrate(const engine::Ref<FestaTop::OneShotUIFx>& fx) {
    return RxEx::makeFromCB(
        [this, fx](std::function<void()> done) { shownFx_ = FestaTop::OneShotUIFx::show(fx, std::move(done)); });
}

engine::Routine Main::showRewards(Changes changes, std::vector<HexPtr> cleared) {
    const auto show = [page = Parent()->ParentPage()](const BootupPage::Rewards& rewards) {
        return page->showRewards(rewards);
    };
    // Names the first cleared hex, or else the one the map looks at. There may be none at that
    // cell, and the title then gets an empty name.
    const HexPtr hex = cleared.empty() ? map_g->at(map_g->look.value_or(map_g->firstLook())) : cleared.front();
    const std::string title = base::format(Configs::getMessageStr("P_QUESTTOP_MSG_FRONTIER_HEXCLRRWD_WIN_TTL"),
                                           hex ? hex->name : std::string());
    if (Changes::has(changes.treasures)) co_await show({.rewardWinTtl = title, .treasuresRwd = changes.treasures});
    if (Changes::has(changes.clearRewards)) co_await show({.rewards = changes.clearRewards, .rewardWinTtl = title});
    if (Changes::has(changes.mapClearRewards))
        co_await show({.rewards = changes.mapClearRewards,
                       .rewardWinTtl = Configs::getMessageStr("P_QUESTTOP_MSG_FRONTIER_MAPCLRRWD_WIN_TTL")});
    if (Changes::has(changes.mapCompleteRewards))
        co_await show({.rewards = changes.mapCompleteRewards,
                       .showGPWin = true,
                       .rewardWinTtl = Configs::getMessageStr("P_QUESTTOP_MSG_FRONTIER_CMPRWD_WIN_TTL"),
                       .showReview = true});
}

// What the laboratory can do since the first frontier is over.
static engine::Routine showNewsOfLaboratory(Common::TutorialMask::Root* guide) {
    const Common::TutorialMask::Explanation explanation;
    auto& lessons = UserStatus::Instance()->tutorialData;
    // Each novelty is told once, when its "unlock" flag is finished and its "guide" flag isn't.
    // For "mmc" these are "labo_mmc_unlock" and "labo_mmc_guide".
    for (const std::string what : {"inheri", "mmc"}) {
        const std::string guided = "labo_" + what + "_guide";
        if (!lessons.isFinishedFlag(base::hashName("labo_" + what + "_unlock")) ||
            lessons.isFinishedFlag(base::hashName(guided)))
            continue;
        // Set before the words are shown, so an interruption doesn't make them come again.
        lessons.finishFlag(base::hashName(guided));
        const std::string key = what == "mmc" ? "LABO_MMC_UNLOCK_KOE_10_" : "LABO_INHERI_UNLOCK_KOE_10_";
        const std::vector<std::string> words{key + "1", key + "2"};
        co_await guide->blockWaitSt(0.5, [=] { return guide->showHitokoe_OLD("cbase_004_01", words); })({});
    }
}

// A routine would end with the scene, during which the pages are away.
void Main::endLesson() {
    // The news starts from the callback, as a new routine, once the scene is over. The guide is
    // looked up only then.
    playLesson("frontier_scr0003").bindTo(*this).subscribe([this](engine::Unit) {
        if (auto* guide = Common::TutorialMask::Root::Instance()) start(showNewsOfLaboratory(guide));
    });
}

engine::Routine Main::showHints(std::vector<HexPtr> cleared) {
    auto* guide = Common::TutorialMask::Root::Instance();
    if (!guide) co_return;
    const Common::TutorialMask::Explanation explanation;
    if (isAtLesson("fro_finish")) co_await showNewsOfLaboratory(guide);
    // Hints are told in the order they are added: the lesson's or else the map's own, then those
    // of the cleared hexes. At "fro_1stHex" the first one is "htk_fro_1stHex".
    std::vector<Hash> hints;
    for (const std::string step : {"fro_1stHex", "fro_2ndHex", "fro_3rdHex", "fro_4thHex", "fro_goalHex1"})
        if (isAtLesson(step)) hints.push_back(base::hashName("htk_" + step));
    const auto maps = Singleton<Frontier_MapTableAccessor>::Instance();
    const bool isLesson = !hints.empty() || isAtLesson("fro_ending"); // what the map itself tells comes after those
    if (!isLesson) hints.push_back(maps->getHitokoeId(map_g->id()));
    for (const HexPtr& hex : cleared) hints.push_back(hex->hint);
    for (const Hash hint : hints)
        if (hint != Hash()) co_await guide->blockWaitSt(0.5, [=] { return guide->showHitokoe(hint); })({});
    // Comes after the last spoken hint, and like the map's own hint it is left out during a
    // lesson.
    if (const Hash tips = maps->getTutoTipsId(map_g->id()); !isLesson && tips != Hash())
        co_await RxEx::makeFromCB(
            [tips](std::function<void()> done) { Common::TutorialTipsWin::Handler::tryOpen(tips, std::move(done)); });
    // Finished only when everything has been told; a routine that is cut short before this leaves
    // the step open.
    if (isAtLesson("fro_goalHex1")) finishLesson();
}

}
