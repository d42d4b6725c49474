/*
 * Gives scripts their basic functions: waits, frame times, random numbers, string tests, rounding,
 * storage and screen fades. Plain ones compute or start something and return within the call;
 * waits and fades are coroutines that hand control back once a frame until they are done. waitSec
 * counts in the same fixed step that fixedDeltaTime returns, while deltaTime gives the engine's
 * own.
 */
#include "app/Game.h"
#include "core/time/TimerStatics.h"
#include "engine/Random.h"
#include "engine/Stream.h"
#include "engine/Time.h"
#include "scenario/Storage.h"
#include "scenario/Util.h"
#include "script/player/MirelFennicPlayer.h"
#include "ui/covers/Foreground.h"
#include "ui/covers/UniversalFader.h"
#include <cmath>

namespace Common::FennicScript {

using engine::nextFrame;
using engine::Routine;

static Routine waitSec(ScrArg seconds) {
    // Written this way round, NaN ends the wait at once, as 0 and negative numbers do.
    if (!(seconds.F() > 0)) co_return;
    float elapsed = 0;
    for (;;) {
        // The step is counted before the first yield. With steps of 0.02, 0.05 seconds take three
        // additions (0.02, 0.04, 0.06) and two yields; a wait no longer than one step takes no
        // frame.
        elapsed += Timer::Statics::fixedDeltaT(2, false);
        if (elapsed / seconds.F() >= 1) co_return;
        co_await nextFrame();
    }
}

static Routine waitOneFrame() { co_await nextFrame(); }

static Routine fade(float alpha, float seconds) {
    Foreground* foreground = Foreground::Instance();
    engine::Ref<UniversalFader::UniversalFader> fader = foreground ? foreground->UniversalFader() : nullptr;
    // Without a fader there is nothing to wait for, and the script goes on.
    if (!fader || !fader->Ctrl()) co_return;
    fader->play(alpha, seconds, nullptr, true, true);
    while (fader && fader->IsRunning()) co_await nextFrame();
}

void MirelFennicBinder::bind(FunctionUtil::FunctionBinder& binder) {
    binder.bindSA("print", [](const ScrArg&) {});
    binder.bindSAE("waitSec", [](ScrArg seconds) { return waitSec(seconds); });
    binder.bindSAE("waitOneFrame", [] { return waitOneFrame(); });
    binder.bindSA("deltaTime", [] { return ScrArg::ret(engine::Time::delta()); });
    binder.bindSA("fixedDeltaTime", [] { return ScrArg::ret(Timer::Statics::fixedDeltaT(2, false)); });
    binder.bindSA("randomRange", [](const ScrArg& min, const ScrArg& max) {
        return ScrArg::ret(engine::Random::range(min.I32(), max.I32()));
    });
    binder.bindSA("randomRangeF", [](const ScrArg& min, const ScrArg& max) {
        return ScrArg::ret(engine::Random::range(min.F(), max.F()));
    });
    binder.bindSA("unloadResources", [] { Game::gcCollectAsObservable().subscribe(); });
    binder.bindSA("strStartsWith", [](const ScrArg& a, const ScrArg& b) {
        // A missing string counts as empty, so a missing prefix gives true.
        return ScrArg::ret(a.Str().value_or("").starts_with(b.Str().value_or("")));
    });
    binder.bindSA("strEndsWith", [](const ScrArg& a, const ScrArg& b) {
        return ScrArg::ret(a.Str().value_or("").ends_with(b.Str().value_or("")));
    });
    binder.bindSA("mathfCeil", [](const ScrArg& x) { return ScrArg::ret(std::ceil(x.F())); });
    binder.bindSA("mathfFloor", [](const ScrArg& x) { return ScrArg::ret(std::floor(x.F())); });
    // Halves go to the even neighbour in the default rounding mode: 2.5 gives 2, 3.5 gives 4.
    binder.bindSA("mathfRound", [](const ScrArg& x) { return ScrArg::ret(std::nearbyint(x.F())); });
    binder.bindSA("setStorage", [](const ScrArg& id, const ScrArg& value) {
        Scenario::Storage::Instance()->setData(Scenario::Util::convArgtoHash(id), value);
    });
    binder.bindSA("getStorage", [](const ScrArg& id) {
        return Scenario::Storage::Instance()->getData(Scenario::Util::convArgtoHash(id));
    });
    binder.bindSAE("fadeIn", [](ScrArg seconds) { return fade(0, seconds.F()); });
    binder.bindSAE("fadeOut", [](ScrArg seconds) { return fade(1, seconds.F()); });
}

}
