// What the scripts of areas can do. The player that calls these functions is the area manager's own, and dies with it.
#include "app/OptionParameters.h"
#include "battle/Battle.h"
#include "battle/BattleDefines.h"
#include "battle/BattleScore.h"
#include "battle/BattleStartSetting.h"
#include "battle/CommunicateTalk.h"
#include "battle/NavigatorManager.h"
#include "battle/ProgressManager.h"
#include "battle/UnitVoiceManager.h"
#include "battle/areas/AreaFinishCondition.h"
#include "battle/areas/AreaManager.h"
#include "battle/areas/BattleAreaInfo.h"
#include "battle/areas/BattleScriptActionEventType.h"
#include "battle/areas/MapManager.h"
#include "battle/areas/WaveManager.h"
#include "battle/cameras/BattleCameraCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/control/UnitMoveCtrl.h"
#include "battle/control/UnitSupportCtrl.h"
#include "battle/control/UnitTutorialCtrl.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/hud/UIAttention.h"
#include "battle/hud/UITutorialCtrl.h"
#include "battle/hud/banners/BattleFxCtrl.h"
#include "battle/sync/Synchronizer2.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/RxEx.h"
#include "core/Singleton.h"
#include "core/time/AppTime.h"
#include "script/FunctionBinder.h"
#include "script/MirelFennicPlayerWrapper.h"
#include "sound/Player.h"
#include "ui/covers/Fader.h"
#include "ui/covers/Foreground.h"
#include "ui/covers/UniversalFader.h"
#include "user/UserStatus.h"

using BattleUI::BattleUICtrl, BattleUI::Fx::BattleFxCtrl;
using Common::AppTime;
using engine::nextFrame, engine::Routine;
using FunctionUtil::FunctionBinder;

// Every binding below that touches the manager captures a bare this, so nothing keeps the manager
// alive for a script. Functions bound with bindSAE return something the script waits on. Those
// bound with bindSA finish within the call, and some hand a value back.
void AreaManager::bindFunctions(FunctionBinder& binder) {
    bindBattle(binder);
    bindUnits(binder);
    bindFacts(binder);
    bindDemos(binder);
    bindLessons(binder);
}

// --- the battle

void AreaManager::bindBattle(FunctionBinder& b) {
    // Alpha 1 covers the picture and 0 uncovers it, so the two script functions differ only in the
    // target they hand to waitFade.
    b.bindSAE("fadeout", [this](ScrArg time) { return waitFade(1, time.F()); });
    b.bindSAE("fadein", [this](ScrArg time) { return waitFade(0, time.F()); });
    b.bindSA("stopAllSE", [] { Sound::Player::stopAllSE(); });
    b.bindSAE("waitForSeconds", [](ScrArg) -> Routine { co_await nextFrame(); }); // one frame: `waitSec` waits longer

    b.bindSA("startWaveBattle", [this] { startWaveBattle(); });
    b.bindSAE("waitEndWaveBattle", [this] { return waitEndWaveBattle(); });
    b.bindSAE("waitEndSpecifiedWaveBattle", [this](ScrArg wave) { return waitEndSpecifiedWaveBattle(wave.I32()); });
    // Despite its name it waits for nothing: it only switches the speed particles off and ends. A
    // lambda that is a coroutine must not rely on captures, since they live in the lambda object
    // and not in the coroutine's frame; this one has none.
    b.bindSAE("waitEndWaveBattleTutorial", []() -> Routine {
        if (auto* camera = BattleCameraCtrl::Instance()) camera->enableSpeedParticle(false);
        co_return;
    });
    b.bindSAE("waitEndWaveOrActionEvent", [this] { return waitEndWaveOrActionEvent(); });
    b.bindSA("setClearArea", [this] { setClearArea(); });
    // It only raises the flag; the script runs on after it. setClearArea is a separate step that
    // leaves this flag alone.
    b.bindSA("setEndArea", [this] { isFinishArea_ = true; });
    b.bindSAE("waitSlowMotionEffect", [this] { return waitSlowMotionEffect(); });
    b.bindSAE("waitAction", [this] { return waitAction(); });
    // Scripts pass two arguments, but only the first one counts here.
    b.bindSAE("waitSameAllStatus", [](ScrArg mainStatus, ScrArg) {
        return Synchronizer2::Instance()->autoWaitSameAllProgress(mainStatus.I32(), nullptr);
    });
    // The flag is static, so it belongs to no single area and stays up until something lowers it;
    // among these bindings only continueWave does.
    b.bindSA("stopWave", [] { UnitManager::enemyPause_g = true; });
    b.bindSA("continueWave", [] { UnitManager::enemyPause_g = false; });
    // An argument that holds no string becomes an empty one, here and in the other bindings that
    // use value_or.
    b.bindSA("setScriptEnemyGroup",
             [this](const ScrArg& group) { waveManager_->ScriptEnemyGroup(group.Str().value_or("")); });
    b.bindSA("setDisableAutoPilot",
             [](const ScrArg& status) { Battle::Instance()->setDisableAutoPilot(status.Bool()); });
    b.bindSA("setDisableSyncUnit",
             [](const ScrArg& status) { Battle::Instance()->ProgressMan()->setDisableSyncUnit(status.Bool()); });
    b.bindSA("setEnableUnitVoice",
             [](const ScrArg& isEnable) { UnitVoiceManager::Instance()->IsEnableVoice(isEnable.Bool()); });

    b.bindSA("enableBattleUI", [](const ScrArg& status) { Battle::Instance()->IsEnableUI(status.Bool()); });
    b.bindSA("setHeaderAlpha",
             [](const ScrArg& status) { BattleUICtrl::Instance()->setHeaderAlpha(status.Bool() ? 1.f : 0.f); });
    b.bindSA("setTapToSearchDispStatus", [](const ScrArg& status) {
        if (auto* display = BattleUICtrl::Instance()) display->enableTapToSearch = status.Bool();
    });
    b.bindSA("setEnablePauseButton", [](const ScrArg& status, const ScrArg& isVisibleOnDisable) {
        BattleUICtrl::Instance()->setEnablePauseButton(status.Bool(), isVisibleOnDisable.Bool());
    });
}

// The coroutine resumes only when the fader calls faded, so a script stands still for the whole
// fade. Alpha and seconds are captured by value.
Routine AreaManager::waitFade(float alpha, float seconds) {
    co_await RxEx::makeFromCB([=](std::function<void()> faded) {
        ServiceLocator<Fx::Fader>::Instance()->play(alpha, seconds, true, std::move(faded));
    });
}

// Clock and finish condition are reset before the waves start, so time spent in the script before
// the battle does not count towards the area. isInAction_ goes up last, when the elapsed time is
// back at zero and the display is ready. The camera and the display may be absent and are then
// skipped.
void AreaManager::startWaveBattle() {
    AppTime::Instance()->clearAreaTime();
    finishCondition_->areaStart();
    waveManager_->startWaveBattle();
    BattleNavigator::NavigatorManager::Instance()->battleStart();
    if (auto* camera = BattleCameraCtrl::Instance()) camera->enableSpeedParticle(true);
    inActionElapsedTime_ = 0;
    if (auto* display = BattleUICtrl::Instance()) {
        display->setEnablePauseButton(true, false);
        if (Battle::Instance()->IsEnableCautionVexil()) display->showInvActWarn();
        if (waveManager_->hasVMedium()) display->LockCtrl()->createVMedium(waveManager_->VMedium());
    }
    isInAction_ = true;
}

// The counterpart of startWaveBattle: it takes the players and the navigators out of the battle
// and lowers isInAction_. It neither waits nor marks the area as finished.
void AreaManager::setClearArea() {
    UnitManager::Instance()->onClearAreaPlayerUnit();
    BattleNavigator::NavigatorManager::Instance()->battleEnd();
    isInAction_ = false;
}

static void stopSpeedParticle() {
    if (auto* camera = BattleCameraCtrl::Instance()) camera->enableSpeedParticle(false);
}

// A script goes on in the next frame while the area finishes; the engine waits for that.
Routine AreaManager::waitEndWaveBattle() {
    while (!waveManager_->IsClearedBattle()) co_await nextFrame();
    // The last area of the stage ends in a white fade, each earlier one with a banner. Either
    // ending is awaited in full before the speed particles stop.
    const bool isFinal = Battle::Instance()->ProgressMan()->IsFinalArea();
    co_await start(isFinal ? onFinishLastWave() : onFinishAreaEnd());
    stopSpeedParticle();
}

// Waits for one wave only and plays no ending, so a script can go on between waves while later
// ones are still to come.
Routine AreaManager::waitEndSpecifiedWaveBattle(int wave) {
    while (!waveManager_->IsClearWave(wave)) co_await nextFrame();
    stopSpeedParticle();
}

// Returns on whichever comes first, an event or the end of the waves. After an event the script
// reads it with getActionEvent, and may call this again for the next one.
Routine AreaManager::waitEndWaveOrActionEvent() {
    // Events left over from before the call would otherwise end the wait at once. A script must
    // therefore read an event before it waits again.
    resetActionEvent();
    while (!waveManager_->IsClearedBattle()) {
        if (!actionEvents_.empty()) co_return;
        co_await nextFrame();
    }
    // The end of the waves is reported as an event too, so the script can tell the two outcomes
    // apart in one place. No unit caused it, hence the nullptr.
    pushActionEvent(nullptr, BattleScriptActionEventType::WaveBattleEnd);
    // Deliberately not awaited: the ending plays beside the script. A script that needs the ending
    // to be over calls waitSlowMotionEffect.
    start(waitEndWaveBattle());
    co_await nextFrame();
}

// The order is slow motion, a pause, the last words, a fade to white, and only then the tidying of
// the units, which the white picture hides. Normal speed returns at the very end.
Routine AreaManager::onFinishLastWave() {
    // The exchange uses the request up, so it skips one ending and not the following ones. The
    // return comes before completeFinishLastWaveFade_ is touched, which keeps its old value.
    if (std::exchange(isSkipLastWaveSlowEffect_, false)) co_return;
    StartSlowMotion(false);
    completeFinishLastWaveFade_ = false;
    co_await engine::seconds(LastWaveFadeStart);
    co_await hearOut();
    auto* fader = Foreground::Instance()->UniversalFader();
    fader->Ctrl()->setColor(engine::Colour::white());
    co_await RxEx::makeFromCB(
        [fader](std::function<void()> isWhite) { fader->play(1, LastWaveFadeInTime, std::move(isWhite), true, true); });
    // Raised as soon as the picture is white, which releases waitSlowMotionEffect.
    completeFinishLastWaveFade_ = true;
    UnitManager::Instance()->onFinishAreaEnd();
    UnitManager::Instance()->abortPlayerUnitAction();
    EndSlowMotion();
}

// Who still speaks is seen: the picture turns white behind her last word. Nothing can be lost any more.
Routine AreaManager::hearOut() {
    const CommunicateTalk* talks = Battle::Instance()->CommTalk();
    // IsExitQueue is true as long as there is talk left, as the loop below shows. With nobody
    // speaking, this returns before anything changes and the slow motion lasts through the fade.
    if (!talks || !talks->IsExitQueue()) co_return;
    // The battle is decided, so the time spent listening must not change its outcome: the action
    // ends and the players can neither be hurt nor fall. None of this is undone here.
    isInAction_ = false;
    setAllPlayerEnableDamage(false);
    setAllPlayerEnableDeath(false);
    // Ends the slow pace early, so that the talk is heard out at normal speed.
    AppTime::timeScale_g = 1;
    while (talks->IsExitQueue()) co_await nextFrame();
}

// The clear demo begins.
void AreaManager::finishLastWaveFadeOut() {
    engine::Ref<Common::UniversalFader::UniversalFader> fader = Foreground::Instance()->UniversalFader();
    // A target of 0 means there is no white to take away, for instance because the ending was
    // skipped.
    if (!fader->CurrentTarget()) return;
    // The colour turns back to black only in the callback, after the fade; changed earlier, the
    // white would turn black in full view. Later fades then find the black they expect.
    fader->play(0, LastWaveFadeOutTime, [fader] { fader->Ctrl()->setColor(engine::Colour::black()); }, true, true);
}

// Shows the clear message and waits until the banner reports its end through
// completeFinishLastWaveFade_. isExecFinishLastWaveFade_ stays up from the start until the
// players' actions are broken off.
Routine AreaManager::onFinishAreaEnd() {
    if (std::exchange(isSkipLastWaveSlowEffect_, false)) co_return;
    isExecFinishLastWaveFade_ = true;
    completeFinishLastWaveFade_ = false;
    const auto banner = std::make_shared<BattleUI::Fx::FxParam>();
    banner->texts = {Battle::Instance()->Defines()->getString("areaClearMessage")};
    // The banner may outlast the manager, so whileAlive guards the callback that writes to its
    // field.
    BattleFxCtrl::Instance()->startFx(
        BattleFxCtrl::FxType::StartOperations1,
        {.param = banner, .callback = engine::whileAlive(*this, [this] { completeFinishLastWaveFade_ = true; })});
    while (!completeFinishLastWaveFade_) co_await nextFrame();
    UnitManager::Instance()->abortPlayerUnitAction();
    isExecFinishLastWaveFade_ = false;
}

// Waits for the flag that both endings raise, and afterwards drops a skip request that was not
// used, so that it cannot carry over to a later ending.
Routine AreaManager::waitSlowMotionEffect() {
    while (!completeFinishLastWaveFade_) co_await nextFrame();
    isSkipLastWaveSlowEffect_ = false;
}

// Waits until no wave runs, nobody speaks, the units have completed their actions and no change of
// player is under way. All four must hold in the same frame.
Routine AreaManager::waitAction() {
    const Battle* battle = Battle::Instance();
    const UnitManager* units = UnitManager::Instance();
    // The frame comes before the first check, so that what the script has just set off can show up
    // in these states.
    do co_await nextFrame();
    while (waveManager_->IsRunning() || battle->CommTalk()->IsExitQueue() || !units->isCompleteAction() ||
           units->isExecChangePlayer());
}

// --- units

// Those of other players obey their own devices.
static bool isReceiver(const UnitBase& unit) { return unit.MainCtrl() && unit.MainCtrl()->Receiver; }
static bool isSupporter(const UnitBase& unit) { return unit.MainCtrl() && unit.MainCtrl()->Supporter; }

// Empty entries in the list are passed over, so f can take a reference and need not check for
// null.
void AreaManager::eachPlayer(const std::function<void(UnitBase&)>& f) {
    for (const engine::Ref<UnitBase>& unit : UnitManager::Instance()->getPlayerList())
        if (unit) f(*unit);
}

// Receivers are switched off whatever the status: with true, a receiver still gets
// EnableDead(false), the others EnableDead(true). Damage follows the same rule below.
void AreaManager::setAllPlayerEnableDeath(bool status) {
    eachPlayer([=](UnitBase& unit) { unit.EnableDead(status && !isReceiver(unit)); });
}
void AreaManager::setAllPlayerEnableDamage(bool status) {
    eachPlayer([=](UnitBase& unit) { unit.EnableDamage(status && !isReceiver(unit)); });
}

// It waits until there are any. After the last one has fallen, none will come.
Routine AreaManager::setAllEnemies(std::function<void(UnitBase&)> f) {
    while (UnitManager::Instance()->getEnemyList().empty() && !waveManager_->IsClearedBattle()) co_await nextFrame();
    for (const engine::Ref<UnitBase>& unit : UnitManager::Instance()->getEnemyList())
        if (unit) f(*unit);
}

// Switching off holds for each player unit with a main control. Switching on is selective: a
// supporter never gets the normal control back, but starts its support again if it is resident,
// and otherwise stays as it was.
void AreaManager::setPlayerEnableCtrl(bool status) {
    eachPlayer([=](UnitBase& unit) {
        UnitMainCtrl* main = unit.MainCtrl();
        if (!main) return;
        if (!status)
            main->disableCtrl(false, false);
        else if (!main->Supporter)
            main->enableCtrl(false, false);
        else if (auto* support = main->getSupportCtrl(); support && support->isResident())
            support->startResidentSupport();
    });
}

// The setter is a parameter because the normal and the tutorial binding switch different inputs
// under the same rules. Supporters can lose input here but not gain it.
static void setInput(bool status, void (UnitMainCtrl::*set)(bool), UnitBase& unit) {
    UnitMainCtrl* main = unit.MainCtrl();
    if (!main || (status && main->Supporter)) return;
    (main->*set)(status);
    // Without this a unit that was moving when its input went could carry on with the move.
    if (!status && unit.MoveCtrl()) unit.MoveCtrl()->finishMove();
}

void AreaManager::setPlayerEnableInput(bool status) {
    eachPlayer([=](UnitBase& unit) { setInput(status, &UnitMainCtrl::setEnableInput, unit); });
}

// Units, display and the stored option are set together so that they agree. Supporters keep their
// mode, as no player steers them.
void AreaManager::setAllUnitAssistance(bool status) {
    eachPlayer([=](UnitBase& unit) {
        if (unit.MainCtrl() && !isSupporter(unit)) unit.MainCtrl()->setAssistMode(status);
    });
    if (auto* display = BattleUICtrl::Instance()) display->setViewMode(status);
    Singleton<Config::OptionParameters>::Instance()->IsBattleOperationAssistance = status;
}

// Scripts pass plain numbers. 5 does nothing, and 6 is no flag but a permission for charge shots:
// true grants it, false resets the permitted shot command. Any other number is cast to
// ConstraintType unchecked.
static void setConstraint(UnitTutorialCtrl& lessons, int type, bool status) {
    if (type == 5) return;
    if (type != 6) return lessons.setConstraintFlag(UnitTutorialCtrl::ConstraintType(type), status);
    status ? lessons.setPermitChargeShot() : lessons.resetPermitShotCommand();
}

void AreaManager::bindUnits(FunctionBinder& b) {
    // The status is read when the script calls, not when enemies turn up, so the lambda carries a
    // plain bool through the wait.
    b.bindSAE("setAllEnemyEnableDeath", [this](ScrArg status) {
        return setAllEnemies([on = status.Bool()](UnitBase& unit) { unit.EnableDead(on && !isReceiver(unit)); });
    });
    b.bindSAE("setAllEnemyEnableDamage", [this](ScrArg status) {
        return setAllEnemies(
            [on = status.Bool()](UnitBase& unit) { unit.EnableBulletDamage(on && !isReceiver(unit)); });
    });
    b.bindSA("setAllPlayerEnableDeath", [this](const ScrArg& status) { setAllPlayerEnableDeath(status.Bool()); });
    b.bindSA("setAllPlayerEnableDeathTutorial", [](const ScrArg& status) {
        eachPlayer([on = status.Bool()](UnitBase& unit) {
            if (unit.TutorialCtrl()) unit.TutorialCtrl()->enableDead(on);
        });
    });
    b.bindSA("setAllPlayerEnableDamage", [this](const ScrArg& status) { setAllPlayerEnableDamage(status.Bool()); });
    // The bar is refreshed by hand after each recovery so that it shows the new hit points.
    b.bindSA("setAllPlayerRecoverRatio", [](const ScrArg& ratio) {
        eachPlayer([share = ratio.F()](UnitBase& unit) {
            unit.recoverHitPoint(share);
            unit.refreshHitPointBar();
        });
    });
    b.bindSA("setPlayerEnableCtrl", [](const ScrArg& status) { setPlayerEnableCtrl(status.Bool()); });
    b.bindSA("setPlayerEnableInput", [](const ScrArg& status) { setPlayerEnableInput(status.Bool()); });
    b.bindSA("setPlayerEnableInputTutorial", [](const ScrArg& status) {
        eachPlayer([on = status.Bool()](UnitBase& unit) { setInput(on, &UnitMainCtrl::setInput, unit); });
    });
    b.bindSA("setPlayerConstraintType", [](const ScrArg& type, const ScrArg& status) {
        eachPlayer([kind = type.I32(), on = status.Bool()](UnitBase& unit) {
            if (unit.TutorialCtrl()) setConstraint(*unit.TutorialCtrl(), kind, on);
        });
    });
    b.bindSA("setAllUnitAssistance", [](const ScrArg& status) { setAllUnitAssistance(status.Bool()); });
    b.bindSA("setEnemyDisableAttack", [](const ScrArg& status) { UnitManager::enemyAttackDisable_g = status.Bool(); });
}

// --- facts and rules

void AreaManager::setAreaTimeLimit(bool isAreaClear, float second) {
    finishCondition_->setLimitTime(isAreaClear, second);
    Battle::Instance()->ProgressMan()->setupBattleWarning(second);
    if (auto* score = BattleScore::Instance()) score->setAreaMaxTime(second, isAreaClear);
    AppTime::Instance()->resetDeltaRatio();
    AppTime::Instance()->clearAreaTime();
    showRemainingTime();
    // A limit that begins at or below the alert time counts as announced already. With an alert at
    // 60, a limit of 45 sets isRemainingTimeTold_, while one of 90 leaves it as it is.
    const auto& limit = finishCondition_->LimitTimeInfo();
    if (limit.IsValid() && limit.Second() <= Battle::Instance()->Defines()->QuestRemainingTimeAlert())
        isRemainingTimeTold_ = true;
}

void AreaManager::bindFacts(FunctionBinder& b) {
    b.bindSA("isOnlineMode", [] { return ScrArg::ret(Battle::Instance()->IsOnlineMode()); });
    b.bindSA("isClearedStage", [] { return ScrArg::ret(Battle::Instance()->Setting()->isCleared); });
    b.bindSA("isFirstArea", [this] { return ScrArg::ret(IsFirstArea()); });
    b.bindSA("isLastArea", [this] { return ScrArg::ret(areaInfo_->isLastArea); });
    // Two names for one value, so scripts may use either.
    for (const char* name : {"getStageConditionArg1", "getStageConditionArgNum1"})
        b.bindSA(name, [this] { return ScrArg::ret(double(areaInfo_->conditionArgNum1)); });
    b.bindSA("getStageConditionArgNum2", [this] { return ScrArg::ret(double(areaInfo_->conditionArgNum2)); });
    b.bindSA("getStageConditionArgStr1", [this] { return ScrArg::ret(std::optional(areaInfo_->conditionArgStr1)); });
    // Finished means that the current step has no next one. Without a current step the answer is
    // false.
    b.bindSA("isFinishedTutorial", [] {
        const auto* progress = UserStatus::Instance()->tutorialData.CurMainProg();
        return ScrArg::ret(progress && !progress->Next());
    });

    b.bindSA("setEnemyAllDestroyCondition",
             [this](const ScrArg& isValid) { finishCondition_->setEnemyAllDestroy(true, isValid.Bool()); });
    b.bindSA("setAreaTimeLimit", [this](const ScrArg& isAreaClear, const ScrArg& second) {
        setAreaTimeLimit(isAreaClear.Bool(), second.F());
    });
    b.bindSA("setAreaDestroyTarget", [this](const ScrArg& isAreaClear, const ScrArg& target, const ScrArg& num) {
        finishCondition_->setDestroyTarget(isAreaClear.Bool(), target.Str().value_or(""), num.I32());
    });
    b.bindSA("setRegisterStrings", [this](const ScrArg& key, const ScrArg& val) {
        setRegisterStrings(key.Str().value_or(""), val.Str().value_or(""));
    });
    b.bindSA("getRegisterStrings", [this](const ScrArg& key) {
        return ScrArg::ret(std::optional(getRegisterStrings(key.Str().value_or(""))));
    });
    b.bindSA("setBoundaryMarkerStatus", [this](const ScrArg& status) {
        if (auto* marker = mapManager_->BoundaryMarker()) marker->setActive(status.Bool());
    });

    // Reads the oldest event without removing it, so asking twice gives the same answer until
    // resetActionEvent or a new wait clears the list. With no event the script gets the word None,
    // not an empty value.
    b.bindSA("getActionEvent", [this] {
        return ScrArg::ret(std::optional<std::string>(actionEvents_.empty() ? "None" : actionEvents_.front()));
    });
    b.bindSA("resetActionEvent", [this] { resetActionEvent(); });
    b.bindSA("setTimeActEvent", [this](const ScrArg& eventName, const ScrArg& time) {
        setTimeActEvent(eventName.Str().value_or(""), time.F());
    });
    // Writes the same flag that startWaveBattle raises and that setClearArea and hearOut lower, so
    // the latest call wins.
    b.bindSA("setEnableInAction", [this](const ScrArg& isEnable) { isInAction_ = isEnable.Bool(); });
    b.bindSA("addIndestructibleSignEnemyId",
             [this](const ScrArg& enemyId) { indestructibleEnemies_.insert(enemyId.Str().value_or("")); });
    // Actresses are kept by the hash of their id, enemies above by the id itself; whoever looks
    // them up must use the same form.
    b.bindSA("addIndestructibleSignExcludeActressId", [this](const ScrArg& actressId) {
        indestructibleExcludedActresses_.insert(base::hashName(actressId.Str().value_or("")));
    });
}
