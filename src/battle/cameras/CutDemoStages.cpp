// What each kind of demo adds, and what the clips of cuts call.
#include "app/RegularGarbageCollector.h"
#include "base/Format.h"
#include "battle/Battle.h"
#include "battle/BattleLogManager.h"
#include "battle/BattleSoundPlayer.h"
#include "battle/BattleStartSetting.h"
#include "battle/NavigatorManager.h"
#include "battle/PlayerLog.h"
#include "battle/ProgressManager.h"
#include "battle/UnitVoiceManager.h"
#include "battle/areas/AreaManager.h"
#include "battle/areas/MapManager.h"
#include "battle/areas/WaveManager.h"
#include "battle/bullets/EffectManager.h"
#include "battle/cameras/BattleCameraCtrl.h"
#include "battle/cameras/CutDemoManager.h"
#include "battle/cameras/CutDemoPause.h"
#include "battle/cameras/FollowupCameraCtrl.h"
#include "battle/cameras/UnitGearBlinkCtrl.h"
#include "battle/control/StopDisposable.h"
#include "battle/control/UnitAvatarCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/enemies/EnemyParams.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/hud/banners/BattleFxCtrl.h"
#include "battle/hud/banners/BattleFxFader.h"
#include "battle/hud/banners/UICutInCtrl.h"
#include "battle/hud/banners/UIPerfect.h"
#include "battle/skills/UnitBadStatusCtrl.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/Singleton.h"
#include "engine/Time.h"
#include "engine/machine/Input.h"
#include "sound/MirelVoicePlayer.h"
#include "sound/Player.h"
#include "tables/battle/Actress_Start_Stage_DemoTableAccessor.h"
#include "tables/battle/Cutdemo_ParameterTableAccessor.h"
#include "tables/quest/Stage_Data_TableAccessor.h"
#include "tables/scenario/Actress_VoiceTableAccessor.h"
#include "ui/covers/Foreground.h"
#include "ui/covers/UniversalFader.h"

using BattleNavigator::NavigatorManager;
using BattleUI::BattleUICtrl, BattleUI::Fx::BattleFxCtrl, BattleUI::Fx::BattleFxFader;
using engine::Colour, engine::nextFrame, engine::Ref, engine::Routine, engine::Transform, engine::Vector3;
using FxType = BattleFxCtrl::FxType;
using PlayerSlot = CutDemoEvent::PlayerSlot;

static constexpr float FADE_TIME = 0.25f;

// Alpha 1 covers the screen and 0 uncovers it. Without a foreground the callback runs at once, so
// that whoever waits for it, as endAnimation's flag does, isn't held up for ever.
static void fadeCover(float alpha, float seconds, std::function<void()> callback = nullptr) {
    if (auto* foreground = Foreground::Instance())
        foreground->UniversalFader()->play(alpha, seconds, std::move(callback), true, true);
    else if (callback)
        callback();
}
static void uncover(float seconds, bool isNamingMusic) {
    // The foreground's camera goes off only when the fade is over, so the cover is drawn to its
    // end. Both instances are looked up at that moment, since they may have gone during the fade.
    fadeCover(0, seconds, [=] {
        if (auto* foreground = Foreground::Instance()) foreground->setCameraEnable(false);
        if (auto* display = BattleUICtrl::Instance(); display && isNamingMusic) display->setDispBGMInfo("", 0);
    });
}
static BattleFxFader* battleFader() {
    auto* effects = BattleFxCtrl::Instance();
    return effects ? effects->Fader() : nullptr;
}
static void tint(Colour colour, float seconds) {
    if (auto* fader = battleFader()) fader->play(colour, seconds, nullptr, false, true);
}
static void clearTint(float seconds, BattleFxFader::Callback callback = nullptr) {
    if (auto* fader = battleFader()) fader->stop(seconds, std::move(callback));
}
// With no effect control nothing counts as playing, so the loops that wait on this end at once.
static bool isEffectPlaying() { return BattleFxCtrl::Instance() && !BattleFxCtrl::Instance()->isFinishFx(); }
static bool isAlertPlaying() {
    const auto* effects = BattleFxCtrl::Instance();
    const auto* alert = effects ? effects->getFxBase(FxType::EmergencyAlert) : nullptr;
    return alert && alert->IsActive();
}
static bool isTapped() { return engine::Input::mouseButtonDown(0); }

// --- cuts

void CutDemoManager::playStartFuncStageStart(const Cut& cut) {
    Battle* battle = Battle::Instance();
    // A special demo goes without the navigator's greeting, the naming of the music and the wave's
    // own start music.
    const bool isSpecial = IsSpecialDemo();
    if (!isSpecial) NavigatorManager::Instance()->startStageTiming(battle->ProgressMan()->AreaInfo().areaNum);
    if (auto* effects = BattleFxCtrl::Instance()) effects->startFx(FxType::StageStart);
    Sound::Player::playSE("efx_logo_hop_up_001");
    if (auto* event = cut.live ? cut.live->get<CutDemoEvent>() : nullptr)
        event->SetLinkingAnimatorPlay(stageStartCamId_);
    uncover(FADE_TIME, !isSpecial);
    if (!isSpecial) {
        // A special demo's music replaces the battle's only if the table names one; otherwise what
        // is playing goes on.
        battle->WaveMan()->requestStartBgm("");
    } else if (const std::string music = battle->ActressDemoTable().getBgmName(vActressHash_); !music.empty()) {
        BattleSoundPlayer::Instance()->stopBGM(0);
        Sound::Player::playSE(music);
    }
}

// The timers below run beside the loops at the end and all count from the same frame: the
// navigator's second, the banner at 2.65 seconds and the perfect notice at 3.6. The routine itself
// waits for the clip, then the effects, then a short hold, and ends with the screen covered.
Routine CutDemoManager::playStartFuncStageEnd() {
    constexpr double BATTLE_CLEAR_DELAY_TIME = 2.65, BATTLE_CLEAR_SE_DELAY_TIME = 0.56, BATTLE_PARFECT_DELAY_TIME = 3.6,
                     NAVIGATOR_TIME = 1; // in which she begins
    EffectManager::Instance()->freeAll(true);
    clearTint(FADE_TIME);
    // The result tells of all treasures: here their notes would lie above her face.
    if (auto* notes = BattleUI::CutIn::UICutInCtrl::Instance()) notes->forceCutOut();
    Sound::Player::playSE("jgl_stage_clear");
    co_await nextFrame();
    engine::timer(BATTLE_CLEAR_DELAY_TIME).bindTo(*this).subscribe([this](int64_t) {
        // Leaving here also drops the second sound, whose timer starts only with the banner.
        // Otherwise it comes at 2.65 + 0.56 = 3.21 seconds.
        if (Battle::Instance()->IsTutorialFirstStage()) return;
        if (auto* effects = BattleFxCtrl::Instance())
            effects->startFx(FxType::MissionComplete, {.isCallFaderStopOnEnd = false, .isAutoHide = false});
        engine::timer(BATTLE_CLEAR_SE_DELAY_TIME).bindTo(*this).subscribe([](int64_t) {
            Sound::Player::playSE("efx_logo_hop_up_004");
        });
    });
    engine::timer(BATTLE_PARFECT_DELAY_TIME).bindTo(*this).subscribe([](int64_t) {
        const auto* setting = Battle::Instance()->StartSetting();
        auto* logs = Battle::Instance()->LogMan();
        // The notice needs a permanent frontier battle and a log that counts no bullet hits;
        // without a log it is not shown.
        if (setting->IsPermanentFrontier() && logs && logs->PlayerLog().getHitBulletCount() == 0)
            BattleUI::CutIn::UIPerfect::forcePlay(setting->perfectInfo);
    });
    // The navigator has the first word, the girl the next.
    engine::timer(NAVIGATOR_TIME).bindTo(*this).subscribe([this](int64_t) {
        // A missing navigator counts as having finished, so the girl's line still follows.
        const auto isOver = [] {
            return !NavigatorManager::Instance() || !NavigatorManager::Instance()->isPlayingNaviVoice();
        };
        engine::untilTrue(isOver).bindTo(*this).subscribe([](engine::Unit) {
            if (auto* voices = UnitVoiceManager::Instance()) voices->stageClear();
        });
    });

    while (!isAnimationEnd_g) co_await nextFrame();
    // A tap while the effects play ends this wait and the hold after it. If they end untouched,
    // the hold lasts up to 0.5 seconds and a tap still breaks it.
    bool isSkipped = false;
    while (isEffectPlaying() && !isSkipped) {
        isSkipped = isTapped();
        co_await nextFrame();
    }
    constexpr float hold = 0.5f;
    for (float time = 0; time < hold && !isSkipped && !isTapped(); time += engine::Time::delta()) co_await nextFrame();
    if (auto* foreground = Foreground::Instance()) {
        auto* fader = foreground->UniversalFader();
        using enum Common::UniversalFader::UniversalFadeCtrl::TexType;
        // The texture is changed before the fade begins and waited for, so that the cover doesn't
        // change its look halfway.
        if (fader->Ctrl()) co_await fader->Ctrl()->resetTexture(Rule).run();
        fader->play(1, FADE_TIME, nullptr, true, true);
        while (fader->IsRunning()) co_await nextFrame();
    }
}

Routine CutDemoManager::playStartFuncAreaStart() {
    co_await nextFrame();
    const Battle* battle = Battle::Instance();
    const bool isFirst = battle->ProgressMan()->IsFirstArea();
    // The music is named here unless playStartFuncStageStart has already done it, which is the
    // case for the first area of an ordinary stage. A special demo didn't name it there, so its
    // first area does. The first area of a tutorial fades in over 2 seconds instead of 0.25.
    uncover(isFirst && battle->IsTutorial() ? 2 : FADE_TIME, !isFirst || IsSpecialDemo());
    battle->WaveMan()->requestStartBgm("");
}

void CutDemoManager::playStartFuncAreaEnd() { clearTint(FADE_TIME); }

void CutDemoManager::playStartFuncAreaResult() {
    // Takes away at once the cover that endAnimation laid over the end of the area, under the same
    // condition.
    if (isSavingMemory_) fadeCover(0, 0);
}

// --- bosses

// Without a camera move of its own, or any at all, the demo goes on the same.
CutDemoManager::BossCamera CutDemoManager::playBossCamera(const EnemyBase* boss, size_t index, Transform* target) {
    // The index picks the boss's own camera move: requestEmergencyAlert asks for 0 and
    // targetDestruction for 1. No boss, a list too short or an empty name all lead to the common
    // move.
    const EnemyParams* params = boss ? boss->enemyParams() : nullptr;
    std::string name = params && index < params->demoCameras.size() ? params->demoCameras[index] : "";
    if (name.empty()) name = "follow_0002";
    FollowupCameraCtrl* moves = Battle::Instance()->FollowupCam();
    const FollowupCamera* move = moves ? moves->getFollowupCamera(name) : nullptr;
    // Both flags are set even when there is no move, so the demo goes ahead without one.
    isAnimationPlayReady_ = true;
    isAnimationPlayTiming_ = true;
    // Set before requestPlay, so that an end reported at once isn't overwritten. Without a move it
    // is false, and the callers' loops on it fall through.
    isPlaying_ = move;
    if (!move) return {0.2f, 0};
    // The end may be reported after this manager is gone; whileAlive keeps the callback from
    // touching it then.
    moves->requestPlay(
        {.cameraName = name, .target = target, .onEnd = whileAlive(*this, [this] { isPlaying_ = false; })});
    return {move->fadeinTime, move->fadeinWait};
}

static EnemyBase* enemyOf(const Ref<UnitBase>& unit) { return unit ? unit->EnemyBase() : nullptr; }

static void lookFromBehind() {
    if (auto* camera = BattleCameraCtrl::Instance()) camera->resetCamera(camera->getOwnerPosition());
}

Routine CutDemoManager::requestEmergencyAlert(Ref<Transform> target, Callback completion) {
    while (isRunning_) co_await nextFrame();
    // Taken in the same step in which the loop above finds it free, with no wait between, so two
    // demos can't both start.
    isRunning_ = isRunningBossWarning_ = true;
    AreaManager* area = Battle::Instance()->AreaMan();
    WaveManager* waves = Battle::Instance()->WaveMan();
    area->IsInAction(false);
    waves->IsWarning(true);
    // The target is spared from hiding. It is asked for through enemyOf again after each wait,
    // because the unit can vanish while the routine is suspended.
    inBattleDemoSetup(enemyOf(targetUnit_));
    const BossCamera camera = playBossCamera(enemyOf(targetUnit_), 0, target);
    const int jingle = Sound::Player::playSE("jingle_0003");
    if (const EnemyBase* boss = enemyOf(targetUnit_); boss && boss->enemyParams())
        NavigatorManager::Instance()->enemyAppearanceTiming(int(boss->enemyParams()->type),
                                                            boss->enemyParams()->enemyId, boss->enemyParams()->model);
    // The jingle gets 2 seconds, and the alert starts 0.2 later. The 0.6 seconds after that give
    // the alert time to become active before the loop asks whether it still is.
    co_await engine::seconds(2);
    Sound::Player::stopSE(jingle);
    co_await engine::seconds(0.2);
    if (auto* effects = BattleFxCtrl::Instance())
        effects->startFx(FxType::EmergencyAlert, {.isCallFaderStopOnEnd = false});
    co_await engine::seconds(0.6);
    while (isAlertPlaying()) co_await nextFrame(); // its words end before the fight goes on
    // Black at once, so that the return of the boss and players to their places isn't seen.
    tint(Colour::black(), 0);
    while (isPlaying_) co_await nextFrame();

    // Started under the black and awaited further down, before the picture returns, so a hitch
    // from collecting stays hidden.
    const auto cleaning = RegularGarbageCollector::gcCollectAsync().run();
    EnemyBase* boss = enemyOf(targetUnit_);
    // The boss is moved before the release, which turns the players towards the position it has by
    // then.
    if (boss && Battle::Instance()->ProgressMan()->IsEnableResetBossPosition())
        boss->transform()->setPosition(boss->SpawnPosition());
    inBattleDemoRelease(true, boss ? std::optional(boss->transform()->position()) : std::nullopt);
    if (Battle::Instance()->IsTutorial()) area->setAllPlayerEnableDeath(false);
    waves->IsWarning(false);
    area->IsInAction(true);
    lookFromBehind();
    if (auto* fader = battleFader()) fader->play(Colour::black(), 0, nullptr, true, true); // taps count from now on
    co_await engine::until([&] { return cleaning.isDone(); });
    if (camera.fadeinWait > 0) co_await engine::seconds(camera.fadeinWait);
    // The boss's status appears only once the black has cleared.
    clearTint(camera.fadeinTime, [] {
        if (auto* display = BattleUICtrl::Instance()) display->showBossStatus();
    });
    isFinishBossWarning_ = true;
    finish(completion);
}

Routine CutDemoManager::targetDestruction(Ref<Transform> target, Callback completion, bool isEscape) {
    // The black comes before any waiting, so the field is covered even while another demo is still
    // running.
    tint(Colour::black(), 0);
    co_await nextFrame();
    while (isRunning_) co_await nextFrame();
    isRunning_ = true;
    if (targetUnit_ && targetUnit_->BadStatusCtrl()) targetUnit_->BadStatusCtrl()->reset();
    AreaManager* area = Battle::Instance()->AreaMan();
    WaveManager* waves = Battle::Instance()->WaveMan();
    // Used before the demo and again after the release, so the players can be neither hurt nor
    // killed once they have their control back.
    const auto protect = [area] {
        area->setAllPlayerEnableDamage(false);
        area->setAllPlayerEnableDeath(false);
    };
    area->IsInAction(false);
    area->IsSkipLastWaveSlowEffect(true);
    area->skipFinishLastWave();
    area->EndSlowMotion();
    protect();
    waves->IsWarning(true);
    inBattleDemoSetup(enemyOf(targetUnit_));
    FollowupCameraCtrl* moves = Battle::Instance()->FollowupCam();
    // A move that is still running is broken off before the boss's own is requested.
    if (moves) moves->breakFollowup();
    const BossCamera camera = playBossCamera(enemyOf(targetUnit_), 1, target);
    if (camera.fadeinWait > 0) co_await engine::seconds(camera.fadeinWait);
    clearTint(camera.fadeinTime);
    // An escape gets neither the navigator's words nor the destruction effect, but keeps the same
    // camera and timing.
    if (!isEscape) {
        if (const EnemyBase* boss = enemyOf(targetUnit_); boss && boss->enemyParams())
            NavigatorManager::Instance()->defeatedBossTiming(boss->enemyParams()->enemyId);
        if (auto* effects = BattleFxCtrl::Instance()) effects->startFx(FxType::TargetDestruction);
    }
    // The wait already spent is taken off, so white begins about 4 seconds after the camera
    // whatever its settings: a fadeinWait of 0.5 leaves 3.5 here.
    co_await engine::seconds(4 - camera.fadeinWait);
    // The white is still on when this routine ends; playStartFuncAreaEnd and playStartFuncStageEnd
    // each clear the tint.
    tint(Colour::white(), 1);
    // The camera is waited for only as long as the boss is there. If it is destroyed or switched
    // off, the loop doesn't depend on the move's end, and the move is broken off below.
    const auto isBossThere = [this] { return enemyOf(targetUnit_) && targetUnit_->object()->isActiveInHierarchy(); };
    while (isEffectPlaying() || (isPlaying_ && isBossThere())) co_await nextFrame();

    if (MapManager* map = area->MapMan()) map->setActiveAuraSky(false);
    // Not awaited, unlike in requestEmergencyAlert; the demo goes on while it runs.
    RegularGarbageCollector::gcCollectAsync().subscribe();
    if (moves) moves->breakFollowup();
    // No second return to the start: the setup has already put the players there. With no target
    // they keep facing forward.
    inBattleDemoRelease(false, {});
    protect();
    waves->IsWarning(false);
    lookFromBehind();
    finish(completion);
}

// --- called by the clips of cuts

void CutDemoManager::endAnimation() {
    // In these cases the end is reported only when the cover is complete, so whoever waits for the
    // flag goes on behind it. In all others the flag is set at once.
    const bool isCovered = nowType_ == CutType::StageStart || (nowType_ == CutType::AreaEnd && isSavingMemory_);
    if (isCovered)
        fadeCover(1, FADE_TIME, [] { isAnimationEnd_g = true; });
    else
        isAnimationEnd_g = true;
}

// Slots count from 1 and players from 0, so slot 1 is player 0. None must be ruled out first, as
// isThere does.
static int playerOf(PlayerSlot slot) { return int(slot) - 1; }
static bool isThere(PlayerSlot slot) {
    return slot != PlayerSlot::None && Battle::Instance() && Battle::Instance()->isExistPlayer(playerOf(slot));
}

void CutDemoManager::cutDemoPlaySe(PlayerSlot slot, int number) {
    // None stands for a sound that belongs to no player and is let through; a slot whose player is
    // absent is silent.
    if (slot != PlayerSlot::None && !isThere(slot)) return;
    const auto table = Singleton<Cutdemo_ParameterTableAccessor>::Instance();
    // The number is padded to four digits, so 7 reads the row se_0007.
    const std::string row = base::format("se_{0:D4}", number);
    std::string sound = table->getArg0(row);
    // The first argument is a sound common to all. Only when it is empty does the player's leg
    // choose from the list in the second; a negative index or one past the end leaves no sound.
    if (sound.empty() && slot != PlayerSlot::None) {
        const auto others = table->getArg1(row).toArray();
        const int leg = Battle::Instance()->getCollaboLegListIndex(playerOf(slot));
        if (leg >= 0 && size_t(leg) < others.size()) sound = others[size_t(leg)];
    }
    if (!sound.empty()) Sound::Player::playSE(sound);
}

void CutDemoManager::cutDemoPlayVoice(PlayerSlot slot, int number) {
    if (!isThere(slot)) return;
    const UnitBase* unit = UnitManager::Instance()->getPlayer(playerOf(slot));
    const base::Hash actress = unit && unit->MainCtrl() ? unit->MainCtrl()->ExActressId : base::Hash();
    const auto lines = Singleton<Cutdemo_ParameterTableAccessor>::Instance();
    // The table's text is itself a pattern, into which the actress's voice identifier is put.
    // Number 12 looks it up under voice_0012.
    const std::string voice =
        base::format(std::string(lines->getArg0(base::format("voice_{0:D4}", number))),
                     Singleton<Actress_VoiceTableAccessor>::Instance()->getVoiceIdentifier(actress));
    if (auto voices = Sound::MirelVoicePlayer::Instance())
        voices->playVoice(actress, Sound::MirelVoicePlayer::AssetType::Battle, voice, -1);
}

void CutDemoManager::cutDemoSpecialPlayVoice() {
    const auto* line = Battle::Instance() ? Battle::Instance()->NowStageDataLine() : nullptr;
    if (!line || !IsSpecialDemo()) return;
    const auto& demos = Battle::Instance()->ActressDemoTable();
    const auto voices = demos.getVoiceIds(vActressHash_).toArray();
    const auto delays = demos.getVoiceDelayTimes(vActressHash_).toArray(),
               rests = demos.getTimeAfterPlayback(vActressHash_).toArray();
    // Demos count from 1, so demo 1 reads entry 0. A number of 0 wraps round to the largest size_t
    // and is caught by the check below.
    const size_t i = size_t(line->startDemoNum) - 1;
    if (i >= voices.size()) return;
    // The lists of times may be shorter than that of voices; a missing entry counts as 0 seconds.
    const auto valueOf = [i](const auto& list) { return i < list.size() ? list[i] : 0.f; };
    NavigatorManager::Instance()->playSituationSpecialVoice(
        BattleNavigator::SituationType::StartQuest, voices[i], valueOf(delays), valueOf(rests),
        vActressHash_ != base::Hash()
            ? std::string(Singleton<Actress_VoiceTableAccessor>::Instance()->getBattleAcbFile(vActressHash_))
            : "");
}

// The gear flashes, and its button appears.
void CutDemoManager::playBlink(bool isArm, float seconds) {
    constexpr float blinkTime = 0.6f, skillIconPopupDelayTime = 0.3f;
    auto* display = BattleUICtrl::Instance();
    if (!display) return;
    const auto type = isArm ? BattleUI::SkillType::First : BattleUI::SkillType::Second;
    // A window that isn't enabled, or a button without a colour, is dealt with at once: no flash,
    // no delayed popup and no timed stop.
    if (!display->enableSkillWindow(type)) return display->playSkillWindow(type, true);
    const auto colour = display->getSkillButtonColor(type);
    if (!colour) return display->playSkillWindow(type, false);

    const UnitBase* unit = UnitManager::Instance()->getCurrentPlayer();
    const UnitAvatarCtrl* avatar = unit ? unit->AvatarCtrl() : nullptr;
    const auto blink = avatar ? isArm ? avatar->ArmBlinkCtrl : avatar->LegBlinkCtrl : nullptr;
    // Arm and leg have their own flag and subscription, so both can flash together. The flag is
    // raised before subscribing, so a blink that completes at once still leaves it false.
    bool& isBlinking = isArm ? isArmBlink_ : isLegBlink_;
    isBlinking = bool(blink);
    engine::Serial& running = isArm ? armBlinkDisposable_ : legBlinkDisposable_;
    // Storing the new subscription ends the previous blink of the same gear, and an empty one does
    // so when there is nothing to flash.
    running =
        blink ? blink->play(*colour, blinkTime).bindTo(*this).subscribe({}, {}, [&isBlinking] { isBlinking = false; })
              : engine::Subscription();
    engine::timer(skillIconPopupDelayTime).bindTo(*this).subscribe([type](int64_t) {
        if (auto* display = BattleUICtrl::Instance()) display->playSkillWindow(type, false);
    });
    // Counted from this call and not from the popup: with 2 seconds the window shows from 0.3 to
    // 2, which is 1.7 seconds.
    engine::timer(seconds).bindTo(*this).subscribe([](int64_t) {
        if (auto* display = BattleUICtrl::Instance()) display->stopSkillWindow();
    });
}

// Asked anew on each call, since the current player can change between two events of a clip. Null
// means no player or no control, and the callers then do nothing.
static UnitMainCtrl* currentMain() {
    return UnitManager::currentPlayer() ? UnitManager::currentPlayer()->MainCtrl() : nullptr;
}

void CutDemoManager::avatarFlashOn(CutDemoEvent::ColorType type) {
    const UnitBase* unit = UnitManager::currentPlayer();
    if (!unit) return;
    // The earlier flash is told to stop before its handle is replaced; afterwards nothing here
    // could reach it. Each flash gets a handle of its own, so a stop meant for the last one can't
    // end the next.
    avatarFlashStopHandle_->Dispose();
    avatarFlashStopHandle_ = std::make_shared<StopDisposable>();
    avatarFlashDisposable_ = nullptr;
    if (unit->AvatarCtrl())
        avatarFlashDisposable_ = unit->AvatarCtrl()
                                     ->playShining(UnitSkillCtrl::getFlashColor(type), avatarFlashStopHandle_)
                                     .bindTo(*unit)
                                     .subscribe();
}
// Only the handle is used and the subscription stays, which leaves the shining to end by itself.
void CutDemoManager::avatarFlashOff() { avatarFlashStopHandle_->Dispose(); }

void CutDemoManager::avatarTransAmOn(int color) {
    const auto power = UnitSkillCtrl::getColorParams(color);
    if (auto* main = currentMain())
        main->setEnableAvatarSpTransAmEffect(true, power.color, TransAmEffectType(power.effectType));
}
void CutDemoManager::avatarTransAmOff() {
    if (auto* main = currentMain()) main->setEnableAvatarSpTransAmEffect(false);
}
void CutDemoManager::avatarTransAmInterval(float seconds) {
    if (auto* main = currentMain()) main->setTransAmInterval(seconds);
}
void CutDemoManager::avatarTransAmKeep(float seconds) {
    if (auto* main = currentMain()) main->setTransAmKeep(seconds);
}
