/*
 * Eases a cover between open and closed and turns its alpha into the cutoff of a picture's
 * material. A running fade advances a share of the way, and eachUpdate blends the last and the
 * target alpha by it and hands one minus the result to the control. The scene transition and the
 * tips are two singletons on top, each needing a fader from setup first. Closing the transition
 * can open the tips above it, and both note their run in one shared place, so that a loaded page
 * doesn't open a cover that is still closing.
 */
#include "ui/covers/UniversalFader.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "core/time/TimerStatics.h"
#include "engine/Random.h"
#include "tables/home/TipsTableAccessor.h"
#include "tables/home/Universal_TipsTableAccessor.h"
#include "ui/covers/Foreground.h"
#include <cmath>

using engine::Unit;

namespace Common::UniversalFader {

COMPONENT(UniversalFader)

void UniversalFader::fields(engine::Fields& f) { f("universalFadeCtrl_", universalFadeCtrl_); }

void UniversalFader::created() {
    // A control that has been assigned already is kept.
    if (!universalFadeCtrl_) universalFadeCtrl_ = get<UniversalFadeCtrl>();
}

void UniversalFader::started() { refreshDrawing(); }

// Goes by the alpha reached and not by the target, so a cover is still drawn while it opens.
void UniversalFader::refreshDrawing() {
    if (universalFadeCtrl_) universalFadeCtrl_->setDrawEnabled(currentAlpha_ > THRESHOLD);
}

// Starts from the alpha reached, whatever an earlier fade was doing; that fade's callback is
// dropped unless it has been queued already. Where nothing has to fade, the returned run is empty
// and the callback has been called before the return.
engine::Run UniversalFader::play(float targetAlpha, float seconds, std::function<void()> callback,
                                 bool disabledEventSystem, bool useSysBtnListener) {
    if (Foreground* foreground = Foreground::Instance()) foreground->setCameraEnable(true);
    stop();
    // A fade from 0 would stay unseen without this, as refreshDrawing next runs at its end.
    if (universalFadeCtrl_) universalFadeCtrl_->setDrawEnabled(true);
    // Holds already in place are kept and not taken twice, and a play that asks for none doesn't
    // lift them.
    if (useSysBtnListener && !blockerSysBtnLstnr_)
        blockerSysBtnLstnr_ = InputSystem::SystemButtonListener::create(
            nullptr, InputSystem::SystemButtonListener::Priority::Frontmost, 0.1f);
    if (disabledEventSystem && !disabledEventSystem_)
        disabledEventSystem_ = engine::EventSystem::Block(engine::EventSystem::current());

    seconds = std::fabs(seconds);
    // The new blend begins where the old one stood: turned back at 0.4, the cover goes on from 0.4
    // without a jump.
    lastAlpha_ = currentAlpha_;
    if (seconds == 0 || std::fabs(targetAlpha - currentAlpha_) < THRESHOLD) {
        currentAlpha_ = targetAlpha_ = targetAlpha;
        percentFadeInOrOut_ = 1;
        if (targetAlpha <= THRESHOLD) release();
        if (callback) callback();
        refreshDrawing();
        return {};
    }
    targetAlpha_ = targetAlpha;
    percentFadeInOrOut_ = 0;
    engine::Routine routine = fade(seconds, std::move(callback));
    routine.step(); // begins two steps into it
    return currentFadingCoroutine_ = start(std::move(routine));
}

engine::Routine UniversalFader::fade(float seconds, std::function<void()> callback) {
    for (float t = 0;;) {
        t += Timer::Statics::fixedDeltaT(2, false);
        percentFadeInOrOut_ = t / seconds;
        if (percentFadeInOrOut_ >= 1) break;
        co_await engine::nextFrame();
    }
    // IsRunning says no from here on, while the coroutine has a frame to go. A stop within that
    // frame still drops the callback.
    percentFadeInOrOut_ = 1;
    co_await engine::nextFrame(); // the covered screen is drawn once before anybody goes on
    // Called a frame later, so that the run, the holds and the alpha below are settled before it
    // can play the next fade.
    if (callback) engine::oneFrame().bindTo(*this).subscribe([callback](const Unit&) { callback(); });
    currentFadingCoroutine_ = {}; // it isn't stopped: others may wait for its end
    if (targetAlpha_ <= THRESHOLD) release();
    currentAlpha_ = targetAlpha_; // also where it took less than a frame
    refreshDrawing();
}

void UniversalFader::release() {
    if (blockerSysBtnLstnr_) engine::destroy(blockerSysBtnLstnr_->object());
    blockerSysBtnLstnr_ = nullptr;
    disabledEventSystem_.release();
}

// The callback is this call's own; that of the stopped fade is lost. With the share at 1 the next
// eachUpdate lands on the target, unless play begins a new blend first.
void UniversalFader::stop(std::function<void()> callback) {
    if (!currentFadingCoroutine_.isRunning()) return;
    std::exchange(currentFadingCoroutine_, {}).stop();
    percentFadeInOrOut_ = 1;
    if (targetAlpha_ <= THRESHOLD) release();
    if (callback) callback();
    refreshDrawing();
}

engine::Routine UniversalFader::fading() {
    while (IsRunning()) co_await engine::nextFrame();
}

engine::Stream<Unit> UniversalFader::playAsStream(bool tgtFaderVis, bool disabledEventSystem) {
    engine::Ref<UniversalFader> self = this;
    // Nothing plays before subscription. The stream also ends when the fader is gone, since the
    // reference is tested first.
    return engine::Stream<Unit>::defer([=] {
        self->play(tgtFaderVis, nullptr, disabledEventSystem);
        return engine::untilTrue([self] { return !self || !self->IsRunning(); });
    });
}

void UniversalFader::eachUpdate() {
    if (!universalFadeCtrl_) return;
    currentAlpha_ = engine::lerp(lastAlpha_, targetAlpha_, percentFadeInOrOut_);
    // An alpha of 0.25 gives a cutoff of 0.75. When the cover opens, one last write brings the
    // cutoff to 1, and after that the material is left alone.
    if (universalFadeCtrl_->Cutoff() < 1 || currentAlpha_ > 0) universalFadeCtrl_->setCutoff(1 - currentAlpha_);
}

void UniversalFader::destroyed() {
    if (blockerSysBtnLstnr_) engine::destroyNow(blockerSysBtnLstnr_->object());
    disabledEventSystem_.release();
}

// --- Presets

namespace {

// Indexed by the value of Trans, so the order must be that of the enum. The null gives id 0, for
// which fadeOut goes back to the scene's own pictures.
constexpr const char* fadeKeys[] = {nullptr,
                                    "fade_trans_home",
                                    "fade_trans_storyquest",
                                    "fade_trans_updatequest",
                                    "fade_trans_charalist",
                                    "fade_trans_armamentlist",
                                    "fade_trans_party",
                                    "fade_trans_hanger",
                                    "fade_trans_gacha",
                                    "fade_trans_analize",
                                    "fade_trans_config",
                                    "fade_trans_laboratory",
                                    "fade_trans_festa"};

bool checkFader(const engine::Ref<UniversalFader>& fader) {
    if (!fader) {
        Diagnostics::Error::stop("UniversalFaderが設定されていません。setupで設定してください。");
        return false;
    }
    if (!fader->Ctrl()) Diagnostics::Error::stop(fader->name() + "のコントローラが在りません。");
    return fader->Ctrl();
}

uint32_t idOf(const char* key) { return key ? base::hashName(key).value : 0; }

}

// The cover that somebody has last asked for, or the tips above it.
static engine::Run& closing() {
    static engine::Run run;
    return run;
}

TransitionFade& TransitionFade::Instance() {
    static TransitionFade instance;
    return instance;
}

void TransitionFade::setup(UniversalFader* fader) { fader_ = fader; }

// A cover that is still closing belongs to somebody who leaves: what has loaded meanwhile isn't what it waits for.
void TransitionFade::openUnivFade() {
    auto* fader = Instance().Fader();
    if (fader && fader->CurrentTarget() && !closing().isRunning()) Instance().fadeIn(nullptr);
}

// Only a transition with a key gets tips. Without a fader no key is looked up, and the overload
// below reports the lack.
void TransitionFade::fadeOut(Trans trans, std::function<void()> callback) {
    const char* key = fader_ ? fadeKeys[int(trans)] : nullptr;
    fadeOut(idOf(key), key ? idOf("tips2_030") : 0, std::move(callback));
}

void TransitionFade::fadeOut(uint32_t fadeId, uint32_t tipsId, std::function<void()> callback) {
    if (!checkFader(fader_)) return;
    UniversalFadeCtrl& ctrl = *fader_->Ctrl();
    disp_ = (fadeId ? ctrl.setup(fadeId) : ctrl.resetup(true, false, false, true)).subscribe();
    const engine::Run cover = fader_->play(
        true,
        [=, this] {
            // A page that came in the last frame may have opened it again.
            if (!fader_->CurrentTarget()) fader_->play(1, 0, nullptr, true, true);
            constexpr float calm = 1; // who waits shorter than that would see it flash up, and read nothing
            if (tipsId)
                Tips::Instance().open(tipsId, callback, calm);
            else if (callback)
                callback();
        },
        true);
    if (cover.isRunning()) closing() = cover; // else the tips above it have begun already
}

void TransitionFade::fadeIn(std::function<void()> callback) {
    if (!checkFader(fader_)) return;
    disp_ = nullptr;
    // Two ends are awaited, that of the tips and that of the cover. Without tips, ended runs at
    // once and takes 2 to 1; the cover's end makes it 0, so the callback comes once and last.
    auto open = std::make_shared<int>(2);
    auto ended = [open, callback] {
        if (--*open == 0 && callback) callback();
    };
    Tips& tips = Tips::Instance();
    if (tips.Fader() && tips.Fader()->CurrentTarget())
        tips.close(ended, UniversalFader::FADE_SEC, nullptr, true);
    else
        ended();
    fader_->play(
        false,
        [this, ended] {
            // Done only when the cover has opened, as its pictures are in sight until then.
            engine::track(disp_, fader_->Ctrl()->resetup(true, true, true, true));
            ended();
        },
        true);
}

void TransitionFade::cacheClear() {
    if (auto fader = Instance().fader_; fader && fader->Ctrl()) fader->Ctrl()->cacheClear();
}

Tips& Tips::Instance() {
    static Tips instance;
    return instance;
}

void Tips::setup(UniversalFader* fader) { fader_ = fader; }

// The id may name a group, from which one member is drawn at random, or a single row. An empty
// group is tried as a row too, and what is neither gives 0.
uint32_t Tips::getUniTipsid(uint32_t tipsId) {
    const base::Hash key{tipsId};
    const auto& groups = *Singleton<TipsTableAccessor>::Instance();
    if (groups.containsKeyHash(key)) {
        auto ids = groups.getTipsIds(key);
        if (ids.Count() > 0) return ids[engine::Random::range(0, ids.Count())].value;
    }
    return Singleton<Universal_TipsTableAccessor>::Instance()->containsKeyHash(key) ? tipsId : 0;
}

engine::Run Tips::open(uint32_t tipsId, std::function<void()> callback, float calm) {
    if (!checkFader(fader_)) return {};
    disp_ = nullptr; // its end would say that this one is ready
    isBusy_ = true;
    // The random choice is made now, though the picture is set only after the calm. A close within
    // that time drops disp_, and the picture isn't asked for.
    const auto draw = [fader = fader_, id = getUniTipsid(tipsId)](auto) {
        return fader ? fader->Ctrl()->setup(id) : engine::Stream<Unit>::value({});
    };
    disp_ = (calm > 0 ? engine::timer(calm, engine::Clock::Unscaled).flatMap(draw) : draw(0))
                .finally([this] { isBusy_ = false; })
                .subscribe();
    return closing() = fader_->play(true, std::move(callback), true);
}

engine::Run Tips::close(std::function<void()> uncovered, float seconds, std::function<void()> unloaded, bool callGC) {
    if (!checkFader(fader_)) return {};
    // Must come before the flag is set, since the end of the earlier work clears isBusy_.
    disp_ = nullptr;
    isBusy_ = true;
    return fader_->play(
        0, seconds,
        [=, this] {
            if (uncovered) uncovered();
            // The tips stay busy beyond the uncovering, until the pictures have been given back.
            disp_ = fader_->Ctrl()->resetup(true, true, true, callGC).subscribe({}, {}, [=, this] {
                isBusy_ = false;
                if (unloaded) unloaded();
            });
        },
        true, true);
}

void Tips::cacheClear() {
    if (auto fader = Instance().fader_; fader && fader->Ctrl()) fader->Ctrl()->cacheClear();
}

}
