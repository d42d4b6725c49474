/*
 * Runs small tapping games for a script. Each body binds reset, play and result under its own
 * prefix. A play is a coroutine that switches the input on, looks for a tap once a frame and
 * switches the input off again; result then reads what the play left behind. The button's callback
 * and the coroutine meet in isTapped_, which each play clears at its start. BiologicalClock binds
 * the same names but plays nothing.
 */
#include "screens/minigames/tap/TapAction.h"
#include "core/time/TimerStatics.h"
#include "engine/Random.h"
#include "engine/Time.h"
#include "engine/widgets/Canvas.h"
#include "math/Statics.h"
#include "script/FunctionBinder.h"
#include "ui/GaugeBar.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include "ui/text/NumericText.h"
#include <cmath>

COMPONENT(Scenario::MiniGame::TapAction::KineticVision::Body)
COMPONENT(Scenario::MiniGame::TapAction::Momentary::Body)
COMPONENT(Scenario::MiniGame::TapAction::BiologicalClock::Body)

namespace Scenario::MiniGame::TapAction {

using engine::Routine;

void BodyBase::fields(engine::Fields& f) {
    f("btn_", btn_);
    f("collider_", collider_);
}
void BodyBase::started() {
    // Only raises a flag, which stays up until the next play clears it, so a press between two
    // looks of the coroutine is not lost.
    if (btn_) btn_->OnPressedBegin.add([this] { isTapped_ = true; });
}
void BodyBase::setEnableInput(bool enabled) {
    if (btn_) btn_->object()->setActive(enabled);
    if (collider_) collider_->object()->setActive(enabled);
}

// --- a gauge

void KineticVision::Body::fields(engine::Fields& f) {
    BodyBase::fields(f);
    f("uiCG_", uiCG_);
    f("gauge_", gauge_);
}

void KineticVision::Body::setup(ScenarioPlayer* player) {
    BodyBase::setup(player);
    reset();
}
void KineticVision::Body::reset() {
    setEnableInput(false);
    uiCG_->setAlpha(0);
    gauge_->setValue(0);
}

void KineticVision::Body::bind(FunctionUtil::FunctionBinder& binder) {
    BodyBase::bind(binder);
    binder.bindSA(BinderPrefix() + "reset", [this] { reset(); });
    binder.bindSAE(BinderPrefix() + "play", [this](ScrArg period) { return play(period.F()); });
    binder.bindSA(BinderPrefix() + "result", [this](const ScrArg& target) {
        // Reads the gauge itself, which keeps its last value after play and goes back to 0 with
        // reset. Any other name gives 0.
        return target.Str() == "rate" ? ScrArg::ret(gauge_->Value()) : ScrArg::ret(0);
    });
}

Routine KineticVision::Body::play(float period) {
    setEnableInput(true);
    uiCG_->setAlpha(1);
    // Without this a tap left from the last play would stop the new one in its first pass.
    isTapped_ = false;
    for (float t = 0;; co_await engine::nextFrame()) {
        t += Timer::Statics::fixedDeltaT(2, false);
        const float rounds = PMath::Statics::divSafe(t, period);
        // Keeps the part after the whole rounds: with a period of 2, t = 5 is 2.5 rounds and shows
        // 0.5. At exactly 4 it shows 0, so the gauge drops to empty and does not stop at full. It
        // is set before the tap is looked at, so the result is the value of that same frame.
        gauge_->setValue(engine::clamp01(rounds - std::floor(rounds)));
        if (isTapped_ || isNextTapped()) break;
    }
    setEnableInput(false);
}

// --- a flag

void Momentary::Body::fields(engine::Fields& f) {
    BodyBase::fields(f);
    f("flag_", flag_);
    f("fakeList_", fakeList_);
    f("timer_", timer_);
}

void Momentary::Body::setup(ScenarioPlayer* player) {
    BodyBase::setup(player);
    reset();
}
void Momentary::Body::reset() {
    setEnableInput(false);
    timer_->setValue(0, true);
    flag_->setActive(false);
    for (const auto& fake : fakeList_) fake->setActive(false);
}

void Momentary::Body::bind(FunctionUtil::FunctionBinder& binder) {
    BodyBase::bind(binder);
    binder.bindSA(BinderPrefix() + "reset", [this] { reset(); });
    binder.bindSAE(BinderPrefix() + "play", [this](ScrArg whole, ScrArg flag, ScrArg isFlag) {
        return play(whole.I32(), flag.I32(), isFlag.Bool());
    });
    binder.bindSA(BinderPrefix() + "result",
                  [this](const ScrArg& target) { return result(target.Str().value_or("")); });
}

const ScrArg* Momentary::Body::result(const std::string& target) const {
    // The script gets the result as the number of its place in the enum: 0 Play, 1 Win, 2 Lose, 3
    // Draw. A new order there would change what scripts see. An unknown name gives 0 too.
    return ScrArg::ret(target == "time" ? lasted_ : target == "result" ? int64_t(result_) : 0);
}

void Momentary::Body::flagup(bool isFlag) {
    flag_->setActive(isFlag);
    const int drawn = engine::Random::range(0, int(fakeList_.size()));
    for (int i = 0; i < int(fakeList_.size()); ++i) fakeList_[size_t(i)]->setActive(!isFlag && i == drawn);
}

// By the clock on the wall: what counts is how fast the player is.
Routine Momentary::Body::play(int wholeMs, int flagMs, bool isFlag) {
    const auto now = [] { return int64_t(engine::Time::realtime() * 1000); };
    setEnableInput(true);
    timer_->setValue(0, true);
    result_ = Result::Play;
    isTapped_ = false;
    const int64_t start = now();
    // Empty until the flag time has come; until then sinceRaised gives 0, so a tap that is too
    // early leaves the timer at 0.
    std::optional<int64_t> raised;
    const auto sinceRaised = [&] { return raised ? double(now() - *raised) * 0.001 : 0; };
    while (result_ == Result::Play) {
        if (now() - start >= flagMs) {
            if (!raised) {
                raised = now();
                flagup(isFlag);
            }
            timer_->setValue(sinceRaised());
        }
        // With flagMs 1000, wholeMs 3000 and a real flag, a tap at 700 loses, one at 1200 wins,
        // and none by 3000 loses. With a fake any tap loses and waiting to the end is a draw. The
        // tap is asked first, so it still counts in the frame in which time runs out.
        if (isTapped_ || isNextTapped())
            result_ = isFlag && now() - start >= flagMs ? Result::Win : Result::Lose;
        else if (now() - start >= wholeMs)
            result_ = isFlag ? Result::Lose : Result::Draw;
        else
            co_await engine::nextFrame();
    }
    setEnableInput(false);
    // Counts from the start of the play, while the timer counts from the raising: a tap at 1200
    // with the flag at 1000 gives 1200 here and about 0.2 there.
    lasted_ = now() - start;
    timer_->setValue(sinceRaised(), true);
}

// --- nothing

static Routine nothing() { co_return; }

void BiologicalClock::Body::bind(FunctionUtil::FunctionBinder& binder) {
    BodyBase::bind(binder);
    binder.bindSA(BinderPrefix() + "reset", [] {});
    // The script waits for a routine, so it gets one that is over at once.
    binder.bindSAE(BinderPrefix() + "play", [] { return nothing(); });
    binder.bindSA(BinderPrefix() + "result", [](const ScrArg&) { return ScrArg::ret(0); });
}

}
