/*
 * Runs the result page of a battle fought together. setup() fills the list with the other players
 * and the player's own part with units, score and title, then timers start the counting once the
 * page has faded in. The button ends in onClose(), which brings every count to its end and calls
 * the action given to setup(), after a notice if the player didn't contribute. Data comes from the
 * room and from the battle result in UserStatus, which must exist by then.
 */
#include "screens/result/Multi.h"
#include "app/Configs.h"
#include "app/Game.h"
#include "battle/BattleResult.h"
#include "battle/BattleScoreInfo.h"
#include "battle/EndBattleData.h"
#include "battle/sync/Synchronizer2.h"
#include "core/Singleton.h"
#include "engine/RectTransform.h"
#include "engine/animation/Animator.h"
#include "gfx/textures/ImageWithTexCluster.h"
#include "screens/result/Player.h"
#include "screens/result/PlayerList.h"
#include "screens/result/ResultScoreDetailWin.h"
#include "screens/result/Single.h"
#include "screens/result/UnitPair.h"
#include "sound/Player.h"
#include "tables/items/Title_BaseTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/text/CountUpFx.h"
#include "ui/windows/SimpleDialog.h"
#include "user/Unit.h"
#include "user/UserStatus.h"

namespace Pages::Frame::StageResult::SubPages::Multi {

COMPONENT(Main)

using engine::Stream, engine::Unit;
using Sub::UI::SimpleWindow::SimpleDialog;

void Main::Score::fields(engine::Fields& f) {
    f("score", score);
    f("detailButton", detailButton);
}

void Main::fields(engine::Fields& f) {
    f("list_", list_);
    f("score_", score_);
    f("unitPairTemplate_", unitPairTemplate_);
    f("unitRoot_", unitRoot_);
    f("player_", player_);
    f("title_", title_);
    f("nextButton_", nextButton_);
    f("ptUpAnim_", ptUpAnim_);
    f("lost_", lost_);
    f("windowRoot_", windowRoot_);
}

static BattleResult& result() { return *UserStatus::Instance()->btlResult; }

static int pointsOf(int slot) {
    // No score info, or no entry for the slot, counts as 0 points.
    const int* points = result().scoreInfo ? result().scoreInfo->UnitsPoint.find(slot) : nullptr;
    return points ? *points : 0;
}

void Main::setup(std::function<void()> action) {
    auto* room = Synchronizer2::Instance();
    // Without a room or the data of the battle's end there is nothing to show, so the action is
    // run at once and the page stays unfilled.
    if (!room || !room->IsInRoom() || !result().endBattle) return action();
    isContribute_ = result().endBattle->isContribute;
    onClickDialog_ = std::move(action);
    nextButton_->onClick.add([this] { onClose(); });
    confirmBy(nextButton_);
    // Slots are counted from 1 in the room but from 0 in its lists and in the points: slot 3 is
    // index 2.
    const int own = Synchronizer2::BattlePlayerSlotNum() - 1;
    showOthers(own);
    showOwn(own);
    player_->setup(windowRoot_, FADE_IN_SEC, true);
    if (lost_) lost_->setActive(!result().isCleared);
    // It looks as if it couldn't be pressed, and opens all the same.
    score_.detailButton->OnClickDisabled.add([this] { openDetail(); });
    score_.detailButton->setInteractable(false);
    showTitleRewards(texManager_);
}

void Main::showOthers(int own) {
    const Synchronizer2& room = *Synchronizer2::Instance();
    list_->setup(Game::TexManager());
    for (const auto& member : *room.MemberList()) {
        const int slot = member.Slot - 1;
        if (slot == own || slot < 0 || slot >= int(room.UserInfos().size())) continue;
        const auto& user = room.UserInfos()[size_t(slot)];
        const auto& unit = room.RoomPlayerSettings()[size_t(slot)];
        const int* points = result().scoreInfo ? result().scoreInfo->UnitsPoint.find(slot) : nullptr;
        // A player is listed only if user, units and points are all known; missing points leave
        // him out here, while pointsOf() would make them 0.
        if (user && unit && points) list_->push(std::make_shared<PlayerList::ElemInfo>(slot, user, unit, *points));
    }
    list_->resetViewPos(0);
}

void Main::showOwn(int own) {
    score_.score->setTargetValue(0, true);
    unitPair_ = engine::instantiate(unitPairTemplate_, unitRoot_);
    const auto& units = Synchronizer2::Instance()->RoomPlayerSettings();
    // A negative slot turns into a huge size_t and fails the comparison too, so the pair is then
    // set up with no units.
    const auto counting =
        unitPair_->setup(texManager_, size_t(own) < units.size() ? units[size_t(own)].get() : nullptr, false);
    // Fires just before the fade-in is over, so the sounds start with the gauges.
    engine::timer(FADE_IN_SEC - 0.01).bindTo(*this).subscribe([this, counting](int64_t) {
        // The timer still fires after a tap on the button, and by then the gauges are at their
        // end.
        if (isClickClose_) return;
        ::Sound::Player::playSE("result_gauge_move");
        const int sound = ::Sound::Player::playSE("gen_gauge_move");
        // The second sound has to be stopped by hand, so its handle is kept until the counting is
        // over.
        counting.finally([sound] { ::Sound::Player::stopSE(sound); }).bindTo(*this).subscribe();
    });
    scoreUp(pointsOf(own)).bindTo(*this).subscribe();
    if (!title_) return;
    title_->setup(Game::TexManager());
    const std::string picture =
        Singleton<Title_BaseTableAccessor>::Instance()->getImage(UserStatus::Instance()->userData.Title());
    if (!picture.empty()) title_->load(picture, picture);
}

Stream<Unit> Main::scoreUp(int64_t score) {
    return engine::timer(WAIT_SEC).flatMap([this, score](int64_t) {
        if (!isClickClose_) score_.score->setTargetValue(score);
        // Looks in each frame whether the shown number has reached its target, and only then shows
        // ptUpAnim_. A target of 0 is reached straight away; a lost battle doesn't get the
        // animation at all.
        return UpdateAsObservable()
            .where([this](Unit) { return score_.score->CurrentValue() == score_.score->TargetValue(); })
            .doOnValue([this](Unit) {
                if (ptUpAnim_ && result().isCleared) ptUpAnim_->object()->setActive(true);
            });
    });
}

void Main::openDetail() {
    // The gauges jump to their end first, so they don't go on counting behind the window.
    unitPair_->forceEnd();
    scoreWin_ = ResultScoreDetailWin::create([] {});
}

void Main::onClose() {
    // Set before all else: the timers that are still waiting read it, and would otherwise start a
    // sound or a new count.
    isClickClose_ = true;
    unitPair_->forceEnd();
    player_->forceEnd();
    score_.score->reset(true);
    // Who contributed goes on directly; anyone else has to close the notice first, and the action
    // follows from its callback.
    if (isContribute_) return onClickDialog_();
    contWin_ = SimpleDialog::createOk(windowRoot_, Configs::getMessageStr("P_RESULT_MSG_MULTI_NOT_CONTRIBUTE_TITLE"),
                                      Configs::getMessageStr("P_RESULT_MSG_MULTI_NOT_CONTRIBUTE_DESC"),
                                      [self = engine::Ref<Main>(this)](SimpleDialog*) {
                                          // The dialog can outlast the page, so the page is held
                                          // by a reference that is checked before use.
                                          if (self) self->onClickDialog_();
                                          return true;
                                      });
}

void Main::onExit() {
    // Either window may never have been opened or be gone already, hence the check for null.
    for (auto* window : {contWin_.get(), scoreWin_.get()})
        if (window) window->close();
}

}
