/*
 * Carries a scenario from its opening through its frames to its close. open() notes the music, the
 * header and the forced 9x16 in before_, clears what an earlier run has left and hands over to the
 * base class. While it runs, a frame takes input first and moves the actions after it. close()
 * covers the screen if need be, empties the data and puts back what before_ holds. request_ steers
 * both ends and has to stay until closeComeback is through. bind() gives scripts their functions,
 * and untilEnded makes a callback something they can wait for.
 */
#include "scenario/ScenarioPlayer.h"
#include "app/Game.h"
#include "avatar/MirelAvatarProvider.h"
#include "core/containers/GameObjPool.h"
#include "scenario/DateTimeBinder.h"
#include "scenario/ScriptFunctions.h"
#include "scenario/UserDataBinder.h"
#include "scenario/stage/Movie.h"
#include "scenario/stage/TheaterStage.h"
#include "scenario/view/EmotionAttitudeControl.h"
#include "scenario/view/MessageWindow.h"
#include "scenario/view/MirelLayoutComponents.h"
#include "scenario/view/ScenarioLog.h"
#include "sound/Player.h"
#include "ui/AutoSafeAreaRectTransform.h"
#include "ui/covers/Foreground.h"
#include "ui/covers/UniversalFader.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include "ui/pages/FramePageController.h"
#include "ui/pages/VexilHeader.h"

namespace Scenario {

COMPONENT(ScenarioPlayer)

using Common::UniversalFader::UniversalFader;
using Core::SafeArea::AutoSafeAreaRectTransform;
using engine::nextFrame, engine::Routine;

ScenarioPlayer::ScenarioPlayer() = default;
ScenarioPlayer::~ScenarioPlayer() = default;

void ScenarioPlayer::destroyed() {
    // Emptied, not unset: closeComeback takes an empty name as an order to stop the music, where
    // the old name would start it again.
    if (before_.bgm) before_.bgm = ""; // whoever comes next has music of her own
    ScenarioPlayerBase::destroyed();
}

void ScenarioPlayer::bind(FunctionUtil::FunctionBinder& binder) {
    // The bound functions hold this reference instead of a bare this, so that they can ask whether
    // the player is still there.
    const engine::Ref<ScenarioPlayer> self = this;
    UserDataBinder::bind(binder);
    DateTimeBinder::bind(binder);
    ScriptFunctions::bindMessages(binder, self);
    ScriptFunctions::bindScene(binder, self);
    ScriptFunctions::bindFaders(binder, self);
    ScriptFunctions::bindFigures(binder, self);
    ScriptFunctions::bindObjects(binder, self);
    ScriptFunctions::bindStages(binder, self);
    ScriptFunctions::bindLooks(binder, self);
    ScriptFunctions::bindFades(binder, self);
    ScriptFunctions::bindNodes(binder, self);
    ScriptFunctions::bindFields(binder);
    ScriptFunctions::bindEffects(binder, self);
    ScriptFunctions::bindCharacters(binder, self);
    ScriptFunctions::bindSounds(binder, self);
    ScriptFunctions::bindGame(binder, self);
}

// Waits until ended is called or nobody holds it any more. The callback owns the flag and the
// routine merely watches it, so a begin that gives up and drops ended does not leave the script
// waiting for good. If ended is called within begin, not one frame is waited.
Routine ScriptFunctions::untilEnded(std::function<void(Ended ended)> begin) {
    auto running = std::make_shared<bool>(true);
    const std::weak_ptr<bool> watch = running;
    begin([running = std::move(running)] { *running = false; });
    const auto isRunning = [](const std::weak_ptr<bool>& flag) {
        const auto left = flag.lock();
        return left && *left;
    };
    while (isRunning(watch)) co_await nextFrame();
}

TexClusterForImage::ManagerRoot* ScenarioPlayer::TexManager() const {
    // A request may bring its own manager; otherwise the game's is used.
    return request_ && request_->texManager ? request_->texManager : Game::TexManager();
}

// --- frames

void ScenarioPlayer::eachUpdate() {
    ScenarioPlayerBase::eachUpdate();
    if (!isUpdate_) return;
    layout_.update();
    fingerInput_.update(inputChecker_.IsInput());
    // Reset before the tap is handed out, so that a click taken in the last frame does not count
    // in this one.
    isClickTaken_ = false;
    if (isClick()) onTaped();
    if (isHold()) onHold();
    // After the input, so that a status set by a tap takes effect in the same frame.
    actions_.update();
}

void ScenarioPlayer::eachLateUpdate() {
    if (isUpdate_) emotion_.lateUpdate();
}

bool ScenarioPlayer::InputChecker::IsInput() const {
    // Areas may be null and are passed over.
    return active && std::any_of(map_.begin(), map_.end(),
                                 [](auto& area) { return area.second && area.second->IsPointerInside(); });
}

static void setAnimated(const ScenarioPlayer::Avatars& avatars, bool isAnimated) {
    for (auto& [id, avatar] : avatars)
        if (auto* figure = avatar->provider()) figure->setAnimationEnable(isAnimated);
}

void ScenarioPlayer::pause() {
    ScenarioPlayerBase::pause();
    setAnimated(avatarModels_, false);
}

void ScenarioPlayer::resume() {
    ScenarioPlayerBase::resume();
    setAnimated(avatarModels_, true);
}

// --- the beginning

static UniversalFader* screen() { return Foreground::Instance() ? Foreground::Instance()->UniversalFader() : nullptr; }

static void fadeScreen(float alpha) {
    if (auto* fader = screen()) fader->play(alpha, UniversalFader::FADE_SEC, nullptr, true, true);
}
// Without a foreground nothing fades, so the loops that wait for this end at once.
static bool isScreenFading() { return screen() && screen()->IsRunning(); }

Routine ScenarioPlayer::open() {
    if (!request_) co_return;
    // Held by a local copy, so that the waits below do not depend on request_ staying the same.
    const auto request = request_;
    if (auto shown = std::exchange(loadHdl_, nullptr)) shown->Dispose();
    // Noted before the fade: once the music is stopped, its name could no longer be asked for.
    before_ = {.bgm = Sound::Player::BgmId(), .isHeaderVisible = {}, .is9x16 = {}};
    if (request->isFade) {
        if (!Sound::Player::IsBgmFading()) Sound::Player::stopBGM(1);
        fadeScreen(1);
        while (isScreenFading() || Sound::Player::IsBgmFading()) co_await nextFrame();
    }
    if (!request->isFrameVisible) Pages::FramePageController::invisibleAll();
    if (auto header = Common::VexilHeader::Root::Instance()) {
        before_.isHeaderVisible = header->IsVisible.value();
        if (const auto wanted = VexilHeaderVisOverride()) header->IsVisible = *wanted;
    }
    // Read before it is overwritten in the next line, and noted even if the request forces
    // nothing.
    before_.is9x16 = AutoSafeAreaRectTransform::ForceSet9x16();
    if (request->withForce9x16) AutoSafeAreaRectTransform::setForceSet9x16(true);
    tapSkipEnabled_ = false;
    resetLayouter();
    resetModelList();
    nodeMap_.clear();
    isGameAwaited_ = hasLeftGame_ = hasSkipped_ = false;
    inputChecker_.map_ = {};
    tmpInfo_ = {.focusHandleId = {}, .character = request->character, .ignoreActIdList = {}};
    variationList_.clear();
    voiceHashList_.clear();
    seHashList_.clear();
    seIgnoreHashList_.clear();
    // Last, so that the base class starts from the cleared state.
    co_await ScenarioPlayerBase::open();
}

ScenarioPlayerBase::LoadEffect ScenarioPlayer::onLoadEffect() {
    return Common::LoadingEffect::play(Common::LoadingEffect::Type::SetupBattle);
}

// --- the end

void ScenarioPlayer::skip() {
    stop(false);
    // closeFadeOut covers the screen only if isSkip_ is set.
    isSkip_ = hasSkipped_ = true;
    hasLeftGame_ = isGameAwaited_;
}

// A forced one begins the same fades and leaves them to themselves.
Routine ScenarioPlayer::close(bool forceClose) {
    if (!isOpen()) co_return;
    if (auto shown = std::exchange(loadHdl_, nullptr)) shown->Dispose();
    // The order matters: the data goes after the screen has been covered, and the base class
    // closes last, since both fades still read request_.
    co_await closeFadeOut(forceClose);
    closeData();
    co_await closeComeback(forceClose);
    co_await ScenarioPlayerBase::close(forceClose);
}

Routine ScenarioPlayer::closeFadeOut(bool forceClose) {
    auto& tips = Common::UniversalFader::Tips::Instance();
    const UniversalFader* tip = tips.Fader();
    if (request_->tipsId.value && tip && tip->CurrentTarget() && !tip->IsRunning())
        tips.close(nullptr, UniversalFader::FADE_SEC, nullptr, true);
    // A scenario that ran to its end is not covered here, nor is one whose request wants no fade.
    if (!isSkip_ || !request_->isFade) co_return;
    fadeScreen(1);
    while (!forceClose && (isScreenFading() || Sound::Player::IsBgmFading())) co_await nextFrame();
}

void ScenarioPlayer::closeData() {
    closeLog();
    nodeMap_.clear();
    inputChecker_.map_ = {};
    tmpInfo_ = {};
    actions_.clear();
    emotion_.destroy();
    postEffectDisp_ = nullptr;
    for (Slots* slots : {&texLoadHandle_, &lipsyncDisp_}) {
        for (auto& [key, slot] : *slots) slot = nullptr; // each may look for its slot once more
        slots->clear();
    }
    stopLineVoices();
    for (auto& [owner, voice] : voiceLoadHandle_) voice.release();
    voiceLoadHandle_.clear();
    // Effects on the ignore list play on: of 3, 5 and 8 with 5 ignored, 3 and 8 are stopped. That
    // list is therefore cleared after the loop.
    for (const int effect : std::exchange(seHashList_, {}))
        if (std::find(seIgnoreHashList_.begin(), seIgnoreHashList_.end(), effect) == seIgnoreHashList_.end())
            Sound::Player::stopSE(effect);
    seIgnoreHashList_.clear();
    loadBGMDisp_ = nullptr;
    loadBGMList_.clear();
    Common::Movie::Player::delete_();
    movieDisp_ = nullptr;
    // The models go last, after the actions, voices and emotion that may still work on them.
    destroyModels();
}

Routine ScenarioPlayer::closeComeback(bool forceClose) {
    if (!request_->isComeback) co_return;
    const Before before = std::exchange(before_, {}); // once, also when a forced close comes to a plain one
    // Three cases: unset leaves the music alone, empty stops it, and a name plays that track
    // again.
    if (before.bgm) before.bgm->empty() ? Sound::Player::stopBGM(0) : Sound::Player::playBGM(*before.bgm);
    // Put back only under the condition on which open() changed it.
    if (auto header = Common::VexilHeader::Root::Instance();
        header && before.isHeaderVisible && VexilHeaderVisOverride())
        header->IsVisible = *before.isHeaderVisible;
    if (before.is9x16) AutoSafeAreaRectTransform::setForceSet9x16(*before.is9x16);
    if (!request_->isFrameVisible) Pages::FramePageController::visibleAll();
    // With noFadeOut the screen is left as it is.
    if (!request_->isFade || request_->noFadeOut) co_return;
    fadeScreen(0);
    while (!forceClose && isScreenFading()) co_await nextFrame();
}

}
