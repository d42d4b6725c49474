/*
 * Plays a talk while a battle goes on, on top of what ScenarioPlayer does. The battle pauses and
 * resumes it through a global hook, set in created() and cleared in destroyed(). Lines are written
 * frame by frame in renderMessageWindow, and closeComeback gives back music, frame and screen at
 * the end. Scripts reach in through bind(), which sets the click state that isClick() reads and
 * keeps a slot for each voice the script itself has loaded.
 */
#include "battle/ScenarioPlayerBattle.h"
#include "battle/Battle.h"
#include "battle/areas/WaveManager.h"
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/time/AppTime.h"
#include "core/time/TimerStatics.h"
#include "engine/machine/Input.h"
#include "scenario/Loads.h"
#include "scenario/ScriptFunctions.h"
#include "scenario/view/EffectiveText.h"
#include "scenario/view/MirelLayoutComponents.h"
#include "sound/Player.h"
#include "ui/covers/Foreground.h"
#include "ui/covers/UniversalFader.h"
#include "ui/pages/FramePageController.h"

namespace Scenario {

COMPONENT(ScenarioPlayerBattle)

using base::Hash;
using engine::nextFrame, engine::Routine;
using Voices = Sound::MirelVoicePlayer;

void ScenarioPlayerBattle::created() {
    ScenarioPlayer::created();
    // There is one hook for the whole program: the player created last takes it over, and
    // destroyed() clears it without asking whose it is.
    Common::AppTime::onBattleScenarioPause_g =
        engine::whileAlive(*this, [this](bool isPause) { isPause ? pause() : resume(); });
}

void ScenarioPlayerBattle::destroyed() {
    // Cleared before the base takes itself down, so that no pause comes in halfway.
    Common::AppTime::onBattleScenarioPause_g = nullptr;
    ScenarioPlayer::destroyed();
}

// A special attack's film is hers who plays it: what others say meanwhile is heard, and not written across it.
void ScenarioPlayerBattle::eachLateUpdate() {
    ScenarioPlayer::eachLateUpdate();
    const UnitBase* player = UnitManager::currentPlayer();
    const bool isFilmed = player && player->SkillCtrl() && player->SkillCtrl()->IsExecSpSkill();
    // A scale of nothing hides the words while their objects and routines go on. With no player,
    // or no skill control, they are shown.
    const engine::Vector3 scale = isFilmed ? engine::Vector3() : engine::Vector3::one();
    MirelLayoutComponents* words = Layouter();
    if (words && words->transform()->localScale() != scale) words->transform()->setLocalScale(scale);
}

// --- lines

bool ScenarioPlayerBattle::isClick() {
    // The ignore time runs down only in calls that get past this line, and during it the base
    // still decides. With 0.5 s left and frames of 0.25 s, two calls go to the base, and the third
    // takes a press anywhere.
    if (isClickOverride_ && clickIgnoreTime_ <= 0) return engine::Input::mouseButtonDown(0);
    clickIgnoreTime_ = std::max(clickIgnoreTime_ - Common::AppTime::DeltaTime(), 0.f);
    return ScenarioPlayer::isClick();
}

// There are no figures, and nothing is kept to be read again.
Routine ScenarioPlayerBattle::renderMessageWindow(engine::Ref<EffectiveText> text, std::string message, Setting setting,
                                                  engine::Ref<EffectiveText> body) {
    speak(*setting, VoiceAsset::Scenario);
    auto& noise = setting->iconNoize;
    // Sorts the setting's own list by time; entries with the same StartSec keep their order.
    std::stable_sort(noise.begin(), noise.end(), [](auto& a, auto& b) { return a.StartSec < b.StartSec; });
    Routine writing = text->playCoroutine(message, true);
    const engine::Ref<EffectiveText> main = body ? body : text;
    // The writing is stepped before the flush is looked at, so it gets at least one step even if
    // the text is flushed already. Noise is applied only while the writing goes on.
    for (float t = 0; writing.step() && !main->IsFlushed();) {
        applyDue(noise, t);
        t += Timer::Statics::fixedDeltaT(2, false);
        co_await nextFrame();
    }
}

// --- the end

Routine ScenarioPlayerBattle::closeComeback(bool forceClose) {
    if (!request_->isComeback) co_return;
    // Taken out, so that a second call finds no music to give back. An empty name means that there
    // was none before, hence the stop.
    const Before before = std::exchange(before_, {});
    if (request_->isFade && before.bgm)
        before.bgm->empty() ? Sound::Player::stopBGM(0) : Sound::Player::playBGM(*before.bgm);
    if (!request_->isFrameVisible) Pages::FramePageController::visibleAll();
    auto* fader = Foreground::Instance() ? Foreground::Instance()->UniversalFader() : nullptr;
    if (!request_->isFade || request_->noFadeOut || !fader) co_return;
    // With forceClose the fade is still begun, but not waited for.
    fader->play(0, fader->FADE_SEC, nullptr, true, true);
    while (!forceClose && fader->IsRunning()) co_await nextFrame();
}

// --- for scripts

static Hash ownerOf(const ScrArg& id) { return ScriptFunctions::voiceOwner(Util::convArgtoHash(id)); }

// The time is tested before the first wait, so zero or less ends without losing a frame. At 0.25 s
// a frame, one second takes four frames.
static Routine waitForSeconds(float seconds) {
    for (float t = 0; t < seconds; t += Common::AppTime::DeltaTime()) co_await nextFrame();
}

void ScenarioPlayerBattle::bind(FunctionUtil::FunctionBinder& binder) {
    ScenarioPlayer::bind(binder);
    bindVoices(binder);
    const engine::Ref<ScenarioPlayerBattle> p = this;
    binder.bindSAE("waitForSeconds", [](ScrArg seconds) { return waitForSeconds(seconds.F()); });
    binder.bindSA("setClickOverride", [p](const ScrArg& isOn) { p->isClickOverride_ = isOn.Bool(); });
    // Without the override this sets 0, so a script has to call setClickOverride first.
    binder.bindSA("setClickIgnoreTime",
                  [p](const ScrArg& seconds) { p->clickIgnoreTime_ = p->isClickOverride_ ? seconds.F() : 0; });
    binder.bindSA("setScriptEnemyGroup", [](const ScrArg& group) {
        Battle::Instance()->WaveMan()->ScriptEnemyGroup(group.Str().value_or(""));
    });
}

void ScenarioPlayerBattle::bindVoices(FunctionUtil::FunctionBinder& binder) {
    const engine::Ref<ScenarioPlayerBattle> p = this;
    // Loads once for each owner. If the voices are there already, are on their way, or there is no
    // voice player, `ended` is called at once, or a waiting script would hang. The async form
    // passes no `ended`, hence the test.
    const auto load = [p](const ScrArg& id, Ended ended) {
        const Hash owner = ownerOf(id);
        const auto voices = Voices::Instance();
        // What a unit speaks with stays when the script gives back its own.
        if (voices && !p->btlVoiceLoadHandle_.contains(owner) && !voices->isLoadedVoiceAsset(owner, VoiceAsset::Battle))
            keepLoad<engine::Unit>(p->btlVoiceLoadHandle_[owner], voices->loadVoiceAsset(owner, VoiceAsset::Battle),
                                   "VOICEの読み込みに失敗", {}, std::move(ended));
        else if (ended)
            ended();
    };
    binder.bindSAE("loadBattleVoice", [load](ScrArg id) {
        return ScriptFunctions::untilEnded([=](Ended ended) { load(id, std::move(ended)); });
    });
    binder.bindSA("loadBattleVoiceAsync", [load](const ScrArg& id) { load(id, nullptr); });
    binder.bindSA("removeBattleVoice", [p](const ScrArg& id) {
        const Hash owner = ownerOf(id);
        // A slot exists only for what the script loaded itself. It is given up even if there is no
        // voice player any more.
        const bool isOwn = p->btlVoiceLoadHandle_.erase(owner) > 0;
        if (const auto voices = Voices::Instance(); voices && isOwn)
            voices->removeVoiceAsset(owner, VoiceAsset::Battle);
    });
    // Names no owner, so unlike removeBattleVoice it isn't limited to the script's own slots.
    binder.bindSA("removeAllBattleVoice", [p] {
        p->btlVoiceLoadHandle_.clear();
        if (const auto voices = Voices::Instance()) voices->removeVoiceAssetAll();
    });
    binder.bindSA("playBattleVoice", [](const ScrArg& id, const ScrArg& cue) {
        const auto voices = Voices::Instance();
        // The number goes back to the script, which can pass it to stopBattleVoice; -1 says that
        // there was no player to speak.
        return ScrArg::ret(voices ? voices->playVoice(ownerOf(id), VoiceAsset::Battle, cue.Str().value_or(""), 10)
                                  : -1);
    });
    binder.bindSA("stopBattleVoice", [](const ScrArg& handle) {
        if (const auto voices = Voices::Instance()) voices->stopVoice(handle.I32());
    });
    binder.bindSA("stopAllBattleVoice", [] {
        if (const auto voices = Voices::Instance()) voices->stopVoiceAll();
    });
}

}
