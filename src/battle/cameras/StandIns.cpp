// Bodies for what is still to come in this room. A battle runs on them.
#include "battle/Battle.h"
#include "battle/cameras/CutDemoManager.h"
#include "battle/cameras/FollowupCameraCtrl.h"
#include "battle/cameras/LiveCameraCtrl.h"
#include "battle/cameras/LiveCameraManager.h"
#include "battle/cameras/LiveCameraUIObject.h"
#include "battle/cameras/TransAmClone.h"
#include "battle/cameras/WindTrail.h"
#include "battle/hud/BattleUICtrl.h"
#include "ui/Foreground.h"
#include "ui/UniversalFader.h"

COMPONENT(CutDemoManager)
COMPONENT(FollowupCameraCtrl)
COMPONENT(LiveCameraCtrl)
COMPONENT(LiveCameraManager)
COMPONENT(LiveCameraUIObject)
COMPONENT(TransAmClone)
COMPONENT(WindTrail)

engine::Routine FollowupCameraCtrl::addAsyncFollowupCameras(std::vector<std::string>) { co_return; }
// Calls onStart on its way in and onEnd half a second later, so that whoever waits for the end can
// go on. Either may be empty.
engine::Routine FollowupCameraCtrl::run(Play play) {
    if (play.onStart) play.onStart();
    co_await engine::seconds(0.5);
    if (play.onEnd) play.onEnd();
}
void FollowupCameraCtrl::requestPlay(Play play) { start(run(std::move(play))); }

void CutDemoManager::setupStageData(const std::string&, base::Hash, base::Hash) {}
// An area begins with the buttons of both armaments.
static void showArmaments(CutType cut) {
    auto* display = BattleUI::BattleUICtrl::Instance();
    if (cut != CutType::AreaStart || !display) return;
    for (const auto type : {BattleUI::SkillType::First, BattleUI::SkillType::Second})
        display->playSkillWindow(type, true);
}

void CutDemoManager::play(CutType cut, bool, UnitBase*, bool isEnd, Callback completion) {
    showArmaments(cut);
    // On a retry the buttons still come up, but run isn't started, and it is run that calls the
    // completion.
    if (!Battle::Instance() || !Battle::Instance()->IsRetry()) start(run(isEnd, std::move(completion)));
}
// One cut at a time: a later one looks each frame whether the earlier has cleared isRunning_. Then
// ready goes up, timing a frame after it, and the end flag half a second after that.
engine::Routine CutDemoManager::run(bool isEnd, Callback completion) {
    while (isRunning_) co_await engine::nextFrame();
    isRunning_ = true;
    isAnimationEnd_g = false;
    isAnimationPlayReady_ = true;
    co_await engine::nextFrame();
    isAnimationPlayTiming_ = true;
    if (auto* foreground = Foreground::Instance()) foreground->UniversalFader()->play(false, nullptr, true);
    co_await engine::seconds(0.5);
    isAnimationEnd_g = true;
    if (isEnd) stopAll();
    // The flags go down before the completion is called, so that a cut it asks for doesn't have to
    // wait for this one.
    isRunning_ = false;
    isAnimationPlayReady_ = isAnimationPlayTiming_ = false;
    if (completion) completion();
}
// An assignment, not a comparison: it raises the end flag and returns true.
bool CutDemoManager::changeAnimationPlay(const std::string&) { return isAnimationEnd_g = true; }
void CutDemoManager::stopAll() {}
