/*
 * Tells which rewards the missions of the last battle's stage have brought, in a window or, if the
 * option for it is off, by toasts. create() reads the progress from UserStatus and chooses between
 * the two; without progress it goes straight to onClose. In the window, setup() fills the mission
 * rows, the list of rewards and the extra reward for clearing all. Missions just cleared get
 * staggered start times from playEffectTime_, and its final value is the time for which
 * updateComp() holds back the effect of the extra reward.
 */
#include "screens/shop/MissionRewardWin.h"
#include "app/Configs.h"
#include "app/OptionParameters.h"
#include "base/Format.h"
#include "battle/BattleResult.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "core/time/TimerStatics.h"
#include "engine/animation/Animator.h"
#include "engine/drawing/ParticleSystem.h"
#include "engine/widgets/Canvas.h"
#include "screens/catalog/CatalogIcon.h"
#include "screens/shop/CatalogDetail.h"
#include "screens/shop/ItemWin.h"
#include "tables/items/CatalogTableAccessor.h"
#include "tables/quest/Stage_MissionTableAccessor.h"
#include "ui/UIImageEx.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/CountUpFx.h"
#include "ui/text/UITextEx.h"
#include "user/UserStatus.h"

namespace Common::RewardWin {

COMPONENT(MissionBody)

using base::Hash;
using Sub::UI::SimpleWindow::SimpleWindow;
using Progresses = WebApi::Decoder::CommonSingleEndStageOutputDetailType::StageMissionProgressesType;

// Compared with the status in the decoded server answer, so these numbers can't be chosen freely.
enum Status { NotCleared = 0, Current = 10, Cleared = 20 }; // "current": by the last battle
constexpr float DelayEffectTime = 0.35f;

void MissionBody::Mission::fields(engine::Fields& f) {
    f("text", text);
    f("check", check);
    f("nonCheck", nonCheck);
    f("tag", tag);
}

void MissionBody::Comp::fields(engine::Fields& f) {
    f("icon", icon);
    f("amount", amount);
    f("check", check);
    f("particle", particle);
    f("canvas", canvas);
    f("tag", tag);
    f("btn", btn);
    f("pic", pic);
}

void MissionBody::fields(engine::Fields& f) {
    f("titleText_", titleText_);
    f("closeBtn_", closeBtn_);
    f("missions_", missions_, 3);
    f("holder_", holder_);
    f("comp_", comp_);
    f("effAnim_", effAnim_);
}

// --- window or toasts

static Progresses lastProgresses() { // none where the stage has no missions
    const base::Value& told = UserStatus::Instance()->btlResult->missionProg;
    const base::Value* missions = told.isNull() ? nullptr : told.find("missions");
    // A null answer, a missing or null list and an empty one all give an empty Progresses, which
    // create() takes as nothing to tell.
    return missions && !missions->isNull() && missions->size() > 0 ? Progresses(told) : Progresses();
}

static void toast(const Progresses& progresses) {
    auto tell = [](const MissionBody::Progress& mission, const char* key) {
        // Skips an absent entry, which the one for clearing all can be, and whatever wasn't
        // cleared by the last battle, so old rewards aren't announced again.
        if (!mission || mission.Status() != Current) return;
        // One toast for each reward, so a mission with two of them gives two.
        for (const auto reward : mission.Rewards()) {
            Toast::Root::show(Toast::Mode::Normal,
                              base::format(Configs::getMessageStr(key),
                                           CatalogTableAccessor::nameOf(StrId::cnv(reward.CatalogId())),
                                           reward.Amount()),
                              true);
        }
    };
    for (const auto mission : progresses.Missions()) tell(mission, "TOAST_MSG_MISSION_REWARDWIN_SMPL_TST");
    tell(progresses.Complete(), "TOAST_MSG_MISSION_COMP_REWARDWIN_SMPL_TST");
}

void MissionBody::create(const std::string& titleKey, TexMngr* texRoot, Action onClose, engine::RectTransform* parent) {
    const Progresses progresses = lastProgresses();
    if (progresses && Singleton<Config::OptionParameters>::Instance()->IsShowRewardWin) {
        SimpleWindow::create<MissionBody>(parent ? parent : Pages::FramePageController::WindowRoot(),
                                          "MissionRewardWindow",
                                          {.size = engine::Vector2{675, 600},
                                           .backButtonCallback = SimpleWindow::closing(onClose),
                                           .showCloseButton = false,
                                           .showBodyFrame = false},
                                          [=](MissionBody* body) { body->setup(texRoot, titleKey, onClose); });
        // The window has been given onClose for both its back and its close button. Going on from
        // here would run it right away as well.
        return;
    }
    if (progresses) toast(progresses);
    // Reached with toasts and with no progress at all, so a caller that waits for onClose goes on
    // in either case.
    if (onClose) onClose();
}

// --- the window

void MissionBody::setup(TexMngr* texRoot, const std::string& titleKey, Action onClose) {
    titleText_->setText(Configs::getMessageStr(titleKey));
    closeBtn_->onClick.add([this, onClose] { close(onClose, false); });
    confirmBy(closeBtn_);
    holder_->setup(texRoot);
    // Read anew and not passed on by create(), so the battle result in UserStatus must still be
    // the same one.
    const Progresses progresses = lastProgresses();
    const auto missions = progresses.Missions();
    // Goes up to the shorter of the two. With two missions and three rows, the third row isn't
    // touched; missions beyond the rows would get neither a text nor an entry in the list.
    for (size_t i = 0; i < std::min(missions.size(), missions_.size()); i++) setMissionReward(int(i), missions[i]);
    // Only the first reward for clearing all has a place in the window, whereas the toasts name
    // each of them.
    if (const Progress all = progresses.Complete(); all && !all.Rewards().empty())
        comp_.setup(texRoot, all.Rewards()[0], all.Status());
}

void MissionBody::setMissionReward(int row, const Progress& mission) {
    const Mission& shown = missions_[size_t(row)];
    const int64_t status = mission.Status();
    const bool isCurrent = status == Current;
    shown.text->setText(Configs::getMessageStr(
        Singleton<Stage_MissionTableAccessor>::Instance()->getName(StrId::cnv(mission.MissionId()))));
    // A mission cleared just now already has its mark here, before its effect plays. A status
    // other than the three known ones hides both marks.
    shown.check->object()->setActive(isCurrent || status == Cleared);
    shown.nonCheck->object()->setActive(status == NotCleared);
    ElemInfo::DetailInfo detail{.IsCleard = isCurrent || status == Cleared, .IsCurrent = isCurrent};
    if (isCurrent) {
        detail.PlayEffectTime = playEffectTime_;
        // The effect comes later than this call and uses the body, so the closure is bound to the
        // body's life by whileAlive.
        detail.OnPlayEffect = engine::whileAlive(*this, [this, row] { light(row); });
        // Only missions just cleared move the time on. With a start of 0 and the first and third
        // just cleared, their effects get 0 and 0.35, and the extra reward waits until 0.7.
        playEffectTime_ += DelayEffectTime;
    }
    // All rewards of a mission carry the same detail, and with it the same start time and
    // callback.
    for (const auto reward : mission.Rewards())
        holder_->push(std::make_shared<ElemInfo>(StrId::cnv(reward.CatalogId()), reward.Amount(), detail));
}

// The trigger needs both a tag and an animator, but the marks are set without them too.
void MissionBody::light(int row) {
    const Mission& shown = missions_[size_t(row)];
    if (!shown.tag.empty() && effAnim_) effAnim_->setTrigger(shown.tag);
    shown.check->object()->setActive(true);
    shown.nonCheck->object()->setActive(false);
}

// --- what there is for all of them

void MissionBody::Comp::setup(TexMngr* texRoot, const WebApi::Decoder::CommonRewardType& reward, int64_t status) {
    CatalogId = StrId::cnv(reward.CatalogId());
    Amount = reward.Amount();
    // The icon is set up only once, while the picture is loaded at each call.
    if (!icon->IsInitialized()) icon->setup(texRoot);
    icon->load(CatalogId);
    IsCurrent = status == Current;
    // Cleared just now counts as cleared; IsCurrent alone decides whether updateComp() plays an
    // effect.
    IsCleared = IsCurrent || status == Cleared;
    amount->setTargetValue(Amount);
    canvas->setAlpha(1);
    check->object()->setActive(IsCleared);
    // Both are put back so that updateComp() starts counting from this setup and can play the
    // effect again.
    elapsedTime = 0;
    endAnim = false;
}

void MissionBody::eachUpdate() {
    // Without a picture to touch, the pointer counts as outside.
    fingerInput_.update(comp_.pic && comp_.pic->IsPointerInside());
    const bool isTapped = fingerInput_.IsLastTapped && fingerInput_.LastTappedParam.isShortTap;
    // Two gestures open the details: a short tap, or a drag that reports isCompHoldFirst.
    if (isTapped || (fingerInput_.IsLastDragged && fingerInput_.LastDraggedParam.isCompHoldFirst)) {
        showCompRewardDetailWin();
        if (comp_.btn) comp_.btn->pressReset();
    }
    updateComp(Timer::Statics::fixedDeltaT(2, false));
}

void MissionBody::updateComp(float dt) {
    // The order of the tests matters: time is added only for a reward won just now whose effect is
    // still to come. With a wait of 0.7 and steps of 0.25, the first two calls return and the
    // third, at 0.75, goes on.
    if (!comp_.IsCurrent || comp_.endAnim || (comp_.elapsedTime += dt) < playEffectTime_) return;
    // Set before the effects start, and from then on the test above returns early, so they play
    // once per setup.
    comp_.endAnim = true;
    if (comp_.particle) comp_.particle->play();
    comp_.canvas->setAlpha(1);
    comp_.check->object()->setActive(true);
    if (!comp_.tag.empty() && effAnim_) effAnim_->setTrigger(comp_.tag);
}

void MissionBody::showCompRewardDetailWin() {
    // An id of Hash() means that there is no reward to show, so a tap does nothing.
    if (comp_.CatalogId == Hash()) return;
    engine::RectTransform* parent = CatalogDetail::topOfWindows();
    // The general reward window is the fallback for whatever showArmament() doesn't take. It gets
    // no onClose, as nothing here has to follow its closing.
    if (!CatalogDetail::showArmament(parent, comp_.CatalogId))
        ItemWin::RewardItemDetailWindow::create(parent, comp_.CatalogId, "ITEM_WINDOW_MSG_DETAIL_TITLE",
                                                int(comp_.Amount), nullptr);
}

}
