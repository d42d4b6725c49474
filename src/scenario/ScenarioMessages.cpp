// How a scene says its lines, and what scripts set for the next one.
#include "assets/Loader.h"
#include "avatar/AvatarBuilder.h"
#include "avatar/MirelAvatar.h"
#include "avatar/MirelAvatarProvider.h"
#include "core/Diagnostics.h"
#include "core/time/TimerStatics.h"
#include "engine/machine/Input.h"
#include "scenario/ScenarioPlayer.h"
#include "scenario/ScriptFunctions.h"
#include "scenario/view/BalloonAim.h"
#include "scenario/view/IconMsgWindow.h"
#include "scenario/view/MirelLayoutComponents.h"
#include "scenario/view/ScenarioLog.h"
#include "ui/covers/UniversalFader.h"
#include "ui/input/SystemButtonListener.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"

namespace Scenario {

using base::Hash, base::hashName;
using engine::nextFrame, engine::Routine;
using Line = MessageSetting; // one and what happens meanwhile

static float frameStep() { return Timer::Statics::fixedDeltaT(2, false); }

// --- windows

static MessageWindow* windowIn(const MirelLayoutComponents& layout, Hash id) {
    const auto* found = layout.MessageWindows().find(id);
    if (found && *found) return *found;
    Diagnostics::Error::stop(" 指定されたメッセージウィンドウは存在しません。 : " + std::to_string(id.value));
    return nullptr;
}

engine::Transform* ScenarioPlayer::headOfSpeaker(const Line& line) const {
    auto speaker = getLinkedAvatarModels(line.lipSync.Handle);
    if (!speaker) speaker = getLinkedAvatarModels(line.msgSetting.tellerId);
    const auto* figure = speaker ? speaker->provider() : nullptr;
    engine::Object* head = figure ? figure->object()->findDeep("Body_5_head") : nullptr;
    return head ? head->transform() : nullptr;
}

EffectiveText* ScenarioPlayer::openMessageWindow(const Line& setting, bool isCurrent, Hash id) {
    if (!layout_.cmpt) return nullptr;
    if (!id.value) id = setting.msgAssignId;
    MessageWindow* window = id.value ? windowIn(*layout_.cmpt, id) : layout_.cmpt->MessageWindow();
    if (!window) return nullptr;
    window->setWindowActive(true, "0");
    MessageWindow::GetAutoPos moveThere;
    if (const auto& way = setting.msgSetting.autoPosition)
        moveThere = [self = engine::Ref<ScenarioPlayer>(this), way = *way,
                     node = hashName(window->name())](auto place) {
            self->setLinkedVariationList(node, way.srcPos, true);
            self->playNodeTransform(node, {way.easeType, 0});
            self->setLinkedVariationList(node, {place.x, place.y, 0}, true);
            self->playNodeTransform(node, {way.easeType, way.sec});
        };
    window->setting(setting.msgSetting, true, std::move(moveThere));
    if (auto* aim = window->get<BalloonAim>())
        setting.msgSetting.autoPosition ? aim->release() : aim->aim(headOfSpeaker(setting));
    if (isCurrent) curMsgWindow_ = window;
    return window->EffectiveText();
}

void ScenarioPlayer::closeMsgWin() {
    if (curMsgWindow_ && !curMsgWindow_->IsStray()) curMsgWindow_->setWindowActive(false);
}

void ScenarioPlayer::closeMsgWin(Hash id) {
    if (!layout_.cmpt) return;
    if (MessageWindow* window = windowIn(*layout_.cmpt, id)) window->setWindowActive(false);
}

void ScenarioPlayer::closeStrayMsgWin() {
    if (!layout_.cmpt) return;
    for (auto& [id, window] : layout_.cmpt->MessageWindows())
        if (window && window->IsStray()) window->setWindowActive(false);
}

// --- a line

std::string ScenarioPlayer::shownText(const std::string& text, const Line& setting) const {
    return Util::convVarTag(Util::convMessage(text), setting.variable);
}

Routine ScenarioPlayer::renderMessage(std::string message) {
    if (ReopenMessage()) closeMsgWin();
    const Setting setting = messageSetting_;
    EffectiveText* text = openMessageWindow(*setting, true);
    if (!text) co_return;
    Routine main = renderMessageWindow(text, shownText(message, *setting), setting, nullptr);
    struct Other {
        Hash window;
        Setting setting;
        Routine writing;
    };
    std::vector<Other> others;
    for (auto& [window, line] : setting->addMsgList)
        if (EffectiveText* beside = openMessageWindow(*line.Setting, false, window))
            others.push_back({window, line.Setting,
                              renderMessageWindow(beside, shownText(line.Msg, *line.Setting), line.Setting, text)});
    while (main.step()) {
        for (Other& other : others) {
            isClickTaken_ = false; // one tap is for all windows of a line
            other.writing.step();
        }
        co_await nextFrame();
    }
    mwReset(*setting);
    for (Other& other : others) {
        mwReset(*other.setting);
        closeMsgWin(other.window);
    }
    setting->addMsgList = {};
}

template <class F>
static void eachList(Line& line, F f) {
    f(line.animationList);
    f(line.emotionList);
    f(line.iconNoize);
    f(line.avatarCheek);
    f(line.avatarFace);
}

Routine ScenarioPlayer::renderMessageWindow(engine::Ref<EffectiveText> text, std::string message, Setting setting,
                                            engine::Ref<EffectiveText> body) {
    const bool isHeard = speak(*setting, VoiceAssetType()); // else her lips follow the letters
    if (setting->lipSync.Enabled)
        playAvatarLipSync(setting->lipSync.Handle, message, setting->isFullVoice && isHeard, setting->lipSync.Speed);
    if (setting->isRecordLog) {
        addLog(message, setting->msgSetting, true);
        if (log_) log_->resetupList(logList_, 1, false);
    }
    eachList(*setting, [](auto& changes) {
        std::stable_sort(changes.begin(), changes.end(), [](auto& a, auto& b) { return a.StartSec < b.StartSec; });
    });
    Routine writing = text->playCoroutine(message, true);
    const engine::Ref<EffectiveText> main = body ? body : text; // all end with it
    for (float t = 0; writing.step() && !main->IsFlushed();) {
        eachList(*setting, [&](auto& changes) { applyDue(changes, t); });
        t += frameStep();
        co_await nextFrame();
    }
}

void ScenarioPlayer::stopLineVoices() {
    const auto voices = Sound::MirelVoicePlayer::Instance();
    for (const int voice : std::exchange(voiceHashList_, {}))
        if (voices) voices->stopVoice(voice);
}

bool ScenarioPlayer::speak(const Line& line, VoiceAsset type) {
    const auto voices = Sound::MirelVoicePlayer::Instance();
    if (!line.voice.Enabled || !voices) return false;
    stopLineVoices();
    const int voice = voices->playVoice(line.voice.ActressId, type, line.voice.VoiceId, -1);
    voiceHashList_.push_back(voice);
    return voices->isPlayVoice(voice);
}

void ScenarioPlayer::apply(const Line::Animation& change) {
    playAvatarAnim(change.Handle, change.State, change.TransDuration, change.NormalizedTime);
}
void ScenarioPlayer::apply(const Line::Emotion& change) { playAvatarEmotion(change.Handle, change.Emote); }
void ScenarioPlayer::apply(const Line::IconNoize& change) {
    if (auto* window = dynamic_cast<BattleMsgWindow*>(curMsgWindow_.get())) window->noizeAnim(change.Enabled);
}
void ScenarioPlayer::apply(const Line::AvatarCheek& change) { setAvatarCheek(change.Handle, change.Rate); }
void ScenarioPlayer::apply(const Line::AvatarFace& change) {
    if (change.FaceId.empty())
        stopAvatarFace(change.Handle, change.TransDuration);
    else
        setAvatarFace(change.Handle, change.FaceId, change.TransDuration, change.StartNormalizeT);
}

// Whatever the line would still have brought: everybody stands at its end as it says.
void ScenarioPlayer::mwReset(Line& setting) {
    eachList(setting, [this](auto& changes) {
        if (!changes.empty()) apply(changes.back());
    });
    if (auto lips = lipsyncDisp_.find(setting.lipSync.Handle); lips != lipsyncDisp_.end()) lips->second = nullptr;
    setting.endLine();
}

// --- until the reader goes on

Routine ScenarioPlayer::waitSec(float sec, std::function<void(float rate)> onNext) {
    if (!(sec > 0)) co_return;
    for (float t = 0;;) {
        t += frameStep();
        if (onNext) onNext(t / sec);
        if (t / sec >= 1) co_return;
        co_await nextFrame();
    }
}

Routine ScenarioPlayer::waitForReader(NextMarks marks) {
    const bool isShown = messageSetting_->showNextIcon, isAuto = messageSetting_->autoNextSec >= 0;
    Routine autoWait = waitSec(messageSetting_->autoNextSec, marks.progress), holdWait = waitSec(AUTO_PLAY_MIN_SEC, {});
    for (;; co_await nextFrame()) {
        const bool isAsked = takeClick() || isAutoPlayNext(holdWait, isAuto);
        if (isLogShown()) continue;
        if (isAsked) break;
        if (!marks.isReady()) continue;
        marks.show(isShown, isAuto);
        if (isAuto && !autoWait.step()) break;
    }
    marks.show(false, false);
}

Routine ScenarioPlayer::processNextWait() {
    if (!layout_.cmpt) co_return;
    const auto window = [self = engine::Ref<ScenarioPlayer>(this)] {
        return self ? self->curMsgWindow_.get() : nullptr;
    };
    co_await waitForReader({.isReady = [window] { return window() && window()->IsPaused(); },
                            .show =
                                [window](bool isShown, bool isAuto) {
                                    if (!window()) return;
                                    window()->setNextIconActive(isShown && !isAuto);
                                    window()->setAutoIconActive(isShown && isAuto);
                                },
                            .progress =
                                [window](float rate) {
                                    if (window()) window()->setAutoIconProgress(rate);
                                }});
}

// Keys turn the page where the back key would be heard, too: no window lies over the story, and no log.
bool ScenarioPlayer::isKeyClick() const {
    const auto* keys = layout_.cmpt ? layout_.cmpt->SysBtnLsnr() : nullptr;
    if (!keys || isLogShown() || !inputChecker_.active) return false;
    const auto* area = layout_.cmpt->Collider();
    if (!area || !area->isActiveAndEnabled()) return false; // scripts switch it off
    return keys->IsNextKeyTapped();
}

bool ScenarioPlayer::isClick() {
    return isKeyClick() || (fingerInput_.IsLastTapped && fingerInput_.LastTappedParam.isShortTap);
}
bool ScenarioPlayer::takeClick() { return !isClickTaken_ && (isClickTaken_ = isClick()); }
bool ScenarioPlayer::isHold() const {
    return fingerInput_.IsLastDragged && fingerInput_.LastDraggedParam.isOutOfShortTap;
}

bool ScenarioPlayer::isAutoPlayNext(Routine& holdWait, bool isAuto) const {
    if (isAuto || !isHold()) return false;
    const bool isLongEnough = !holdWait.step();
    if (actions_.holdsAdvance()) return false;
    for (auto& [id, avatar] : avatarModels_)
        if (avatar->AvatarBuilder && avatar->AvatarBuilder->IsVisible() && avatar->model() &&
            avatar->model()->IsInMotion())
            return false;
    return isLongEnough;
}

void ScenarioPlayer::onTaped() {
    if (!tapSkipEnabled_) return;
    actions_.skipAll();
    const ScenarioPlayer* owner = linkedParent() ? linkedParent() : this;
    for (auto& [id, avatar] : owner->avatarModels_)
        if (auto* figure = avatar->provider(); figure && !avatar->isAttribute(Character::Avatar::NoSkip))
            figure->playAnimationEnd("", nullptr);
    if (auto voices = Sound::MirelVoicePlayer::Instance()) voices->stopVoiceAll();
    for (auto& [id, lips] : lipsyncDisp_) lips = nullptr;
}

// --- what was said

bool ScenarioPlayer::isLogShown() const { return log_ && log_->IsVisibled(); }

void ScenarioPlayer::addLog(const std::string& message, const WindowSetting& setting, bool isMessage) {
    logList_.push_back({message, setting, isMessage});
}

void ScenarioPlayer::openLog() {
    if (!layout_.cmpt || !layout_.cmpt->LogBaseObj() || !layout_.cmpt->LogPrefab()) return;
    if (!log_) {
        log_ =
            engine::instantiate(layout_.cmpt->LogPrefab(), layout_.cmpt->LogBaseObj()->transform())->get<ScenarioLog>();
        if (!log_) return;
        log_->initialize(TexManager());
    }
    log_->setVisibled(true);
    log_->resetupList(logList_, 1, false);
}

void ScenarioPlayer::closeLog() {
    if (log_) log_->setVisibled(false);
}

// --- what scripts set

void ScenarioPlayer::playLoadEffect(bool isEnabled, Common::LoadingEffect::Type type) {
    using Priority = IO::Loader::LoadingPriorityType;
    IO::Loader::LoadingPriority(isEnabled ? Priority::High : Priority::Low);
    if (auto shown = std::exchange(loadHdl_, nullptr)) shown->Dispose();
    if (isEnabled) loadHdl_ = Common::LoadingEffect::play(type);
}

void ScenarioPlayer::setLoadEffectEnabled(const ScrArg& enabled) {
    playLoadEffect(enabled.Bool(), Common::LoadingEffect::Type::SetupBattle);
}

static void setTips(Hash tips, bool isShown, std::function<void()> ended) {
    auto& screen = Common::UniversalFader::Tips::Instance();
    if (!tips.value || !screen.Fader()) return;
    const bool isThere = screen.Fader()->CurrentTarget() && !screen.Fader()->IsRunning();
    if (isShown && isThere)
        ended(); // opened anew it would flicker
    else if (isShown)
        screen.open(tips.value, std::move(ended));
    else
        screen.close(std::move(ended), 0.25f, nullptr, true);
}

void ScriptFunctions::bindMessages(Binder& binder, Player p) {
    binder.bindSA("setLoadEffectEnabled", [p](const ScrArg& enabled) { p->setLoadEffectEnabled(enabled); });
    binder.bindSAE("setTipsEnabled", [p](ScrArg enabled) {
        const Hash tips = p->request_ ? p->request_->tipsId : Hash();
        return untilEnded([=](Ended ended) { setTips(tips, enabled.Bool(), std::move(ended)); });
    });
    binder.bindSA("getStartLabel", [p] { return ScrArg::ret(p->request_->labelId); });

    // The window.
    const auto line = [p]() -> Line& { return *p->messageSetting_; };
    binder.bindSA("msgSetMessageAssign", [line](const ScrArg& window) { line().msgAssignId = id(window); });
    binder.bindSA("msgAddMessageAssign", [line](const ScrArg& window, const ScrArg& message) {
        line().addMsgList[id(window)] = {text(message), line().copyForAdditional()};
    });
    binder.bindSA("msgSetMessageSpeed", [line](const ScrArg& speed) { line().msgSetting.messageSpeed = speed.F(); });
    binder.bindSA("msgSetStray", [line](const ScrArg& stray) { line().msgSetting.isStray = stray.Bool(); });
    binder.bindSA("msgSetFontSize", [line](const ScrArg& size) { line().msgSetting.fontSize = size.F(); });
    binder.bindSA("msgSetBalloonStyle", [line](const ScrArg& style) { line().msgSetting.balloonStyle = id(style); });
    binder.bindSA("msgSetBalloonTail", [line](const ScrArg& tails) { line().msgSetting.balloonTaill = tails.I32(); });
    binder.bindSA("msgSetVisibleMessage",
                  [line](const ScrArg& visible) { line().msgSetting.isMessageVisible = visible.Bool(); });
    binder.bindSA("msgSetStoryteller", [line](const ScrArg& teller) {
        line().msgSetting.tellerId = text(teller) == "user" ? Hash() : id(teller);
    });
    binder.bindSA("msgSetVisibleStoryteller",
                  [line](const ScrArg& visible) { line().msgSetting.isTellerVisible = visible.Bool(); });
    binder.bindSA("msgSetAutoPosition", [line](const ScrArg& srcX, const ScrArg& srcY, const ScrArg& dstX,
                                               const ScrArg& dstY, const ScrArg& ease, const ScrArg& seconds) {
        line().msgSetting.autoPosition = {.dstPos = {dstX.F(), dstY.F(), 0},
                                          .srcPos = {srcX.F(), srcY.F(), 0},
                                          .easeType = text(ease),
                                          .sec = seconds.F()};
    });
    binder.bindSA("msgSetRecordLog", [line](const ScrArg& enabled) { line().isRecordLog = enabled.Bool(); });
    const auto setTaken = [p, line](bool isTaken) { // whether taps lead to the next line
        line().isClick2Next = isTaken;
        if (p->Layouter() && p->Layouter()->Collider()) p->Layouter()->Collider()->object()->setActive(isTaken);
    };
    binder.bindSA("msgResetSetting", [line, setTaken] {
        const bool wasTaken = line().isClick2Next;
        line().reset();
        if (!wasTaken) setTaken(true);
    });

    // How it goes on.
    binder.bindSA("msgAutoStream", [line](const ScrArg& seconds) { line().autoNextSec = seconds.F(); });
    binder.bindSA("msgSetNextIconEnabled", [line](const ScrArg& shown) { line().showNextIcon = shown.Bool(); });
    binder.bindSA("msgSetClickActive", [setTaken](const ScrArg& active) { setTaken(active.Bool()); });

    // Its words.
    binder.bindSA("msgAddVariable",
                  [line](const ScrArg& name, const ScrArg& value) { line().variable.set(text(name), text(value)); });
    binder.bindSA("msgResetVariable", [line] { line().variable = {}; });

    // Its voice.
    binder.bindSA("msgSetVoice", [line](const ScrArg& owner, const ScrArg& voice) {
        line().voice = {true, voiceOwner(id(owner)), text(voice)};
    });
    binder.bindSA("msgFullVoice", [line](const ScrArg& full) { line().isFullVoice = full.Bool(); });
    binder.bindSA("msgResetVoice", [line] { line().voice = {}; });
    binder.bindSA("msgSetLipSync", [line](const ScrArg& handle) {
        line().lipSync.Enabled = true;
        line().lipSync.Handle = id(handle);
    });
    binder.bindSA("msgResetLipSync", [line] { line().lipSync.reset(); });
    binder.bindSA("msgSetLipSpeed", [line](const ScrArg& speed) { line().lipSync.Speed = speed.F(); });

    // What happens meanwhile.
    const auto addAnim = [line](const ScrArg& handle, const ScrArg& state, const ScrArg& at, float transition,
                                float begin) {
        line().animationList.push_back({{at.F()}, id(handle), id(state), transition, begin});
    };
    binder.bindSA("msgAddAvatarAnim", [addAnim](const ScrArg& handle, const ScrArg& state, const ScrArg& at) {
        addAnim(handle, state, at, -1, Line::DefaultStart);
    });
    binder.bindSA("msgAddAvatarAnim", [addAnim](const ScrArg& handle, const ScrArg& state, const ScrArg& at,
                                                const ScrArg& begin) { addAnim(handle, state, at, -1, begin.F()); });
    binder.bindSA("msgAddAvatarAnimCrossFade",
                  [addAnim](const ScrArg& handle, const ScrArg& state, const ScrArg& at, const ScrArg& transition) {
                      addAnim(handle, state, at, transition.F(), Line::DefaultStart);
                  });
    binder.bindSA("msgAddAvatarAnimCrossFade",
                  [addAnim](const ScrArg& handle, const ScrArg& state, const ScrArg& at, const ScrArg& transition,
                            const ScrArg& begin) { addAnim(handle, state, at, transition.F(), begin.F()); });
    binder.bindSA("msgResetAvatarAnim", [line] { line().animationList.clear(); });
    binder.bindSA("msgAddAvatarEmotion", [line](const ScrArg& handle, const ScrArg& emotion, const ScrArg& at) {
        line().emotionList.push_back({{at.F()}, id(handle), id(emotion)});
    });
    binder.bindSA("msgResetAvatarEmotion", [line] { line().emotionList.clear(); });
    binder.bindSA("msgAddAvatarCheek", [line](const ScrArg& handle, const ScrArg& rate, const ScrArg& at) {
        line().avatarCheek.push_back({{at.F()}, id(handle), rate.F()});
    });
    const auto addFace = [line](const ScrArg& handle, const ScrArg& face, const ScrArg& at, float transition,
                                float begin) {
        line().avatarFace.push_back({{at.F()}, id(handle), text(face), transition, begin});
    };
    binder.bindSA("msgAddAvatarFace", [addFace](const ScrArg& handle, const ScrArg& face, const ScrArg& at) {
        addFace(handle, face, at, 0, 0);
    });
    binder.bindSA("msgAddAvatarFace", [addFace](const ScrArg& handle, const ScrArg& face, const ScrArg& at,
                                                const ScrArg& begin) { addFace(handle, face, at, 0, begin.F()); });
    binder.bindSA("msgAddAvatarFaceCrossFade",
                  [addFace](const ScrArg& handle, const ScrArg& face, const ScrArg& at, const ScrArg& transition) {
                      addFace(handle, face, at, transition.F(), 0);
                  });
    binder.bindSA("msgAddAvatarFaceCrossFade",
                  [addFace](const ScrArg& handle, const ScrArg& face, const ScrArg& at, const ScrArg& transition,
                            const ScrArg& begin) { addFace(handle, face, at, transition.F(), begin.F()); });
    binder.bindSA("msgSetIconNoize", [line](const ScrArg& enabled, const ScrArg& at) {
        line().iconNoize.push_back({{at.F()}, enabled.Bool()});
    });
}

}
