/*
 * Lights a figure in three steps: a short fade-in from black, a hold until the stop handle is
 * disposed, and a fade-out. They all write through one ShinyLook, whose turn number decides who
 * may: each play and Dispose take a new one, and an older stream then ends without touching the
 * look.
 */
#include "battle/cameras/UnitShiningCtrl.h"
#include "avatar/AttachmentParts.h"
#include "avatar/MirelAvatarProvider.h"
#include "avatar/TemplateSkinMeshs.h"
#include "battle/cameras/ShinyLook.h"
#include "math/NTween.h"

using engine::Colour;
using PMath::NTween, PMath::NTweener;

void UnitShiningCtrl::setup(Common::Avatar::MirelAvatarProvider* provider) {
    if (!provider) return;
    auto materials = provider->AllMaterials();
    auto renderers = provider->AllRenderers();
    for (const auto& jets : provider->getVernier()) { // they aren't among them, and would stand out from her glow
        if (!jets->Mesh()) continue;
        materials.insert(materials.end(), jets->AllMaterial().begin(), jets->AllMaterial().end());
        const auto more = jets->Mesh()->getAllRenderers();
        renderers.insert(renderers.end(), more.begin(), more.end());
    }
    look_ = std::make_shared<ShinyLook>("_RimColor", materials, std::move(renderers));
}

void UnitShiningCtrl::Dispose() {
    if (look_) look_->begin();
}

UnitShiningCtrl::Done UnitShiningCtrl::play(Colour colour, bool keep, StopHandle stop) {
    // Without a figure it is done at once, so callers can chain on it all the same.
    if (!look_) return Done::value({});
    constexpr float fadeIn = 0.049f, fadeOut = 0.16f;
    const int turn = look_->begin();
    const auto isMine = [look = look_, turn](const auto&) { return look->isRunning(turn); };
    // The stop handle ends the fade-in and the hold, but not the fade-out, which asks for isMine
    // alone and so still runs after a stop.
    const auto isHeld = [=](const auto& value) { return isMine(value) && !(stop && stop->IsDisposed()); };
    const auto show = [look = look_](Colour now) { look->show(forceDisable_g ? std::nullopt : std::optional(now)); };
    // wasOff starts as true so that the full colour is written once on the first frame. After that
    // it is written again when forceDisable_g changes, or on each frame with `keep`.
    const auto hold = [=, wasOff = true](const engine::Unit&) mutable {
        if (keep || wasOff != forceDisable_g) show(colour);
        wasOff = forceDisable_g;
    };
    return NTween::tweenColorAsObservable(fadeIn, Colour::black(), colour, NTweener::linear)
        .takeWhile(isHeld)
        .doOnValue(show)
        .asUnit()
        .concat(engine::everyUpdate().takeWhile(isHeld).doOnValue(hold))
        .concat(NTween::tweenColorAsObservable(fadeOut, colour, Colour::black(), NTweener::linear)
                    .takeWhile(isMine)
                    .doOnValue(show)
                    .asUnit())
        .finally([look = look_, turn] {
            if (look->isRunning(turn)) look->show({});
        });
}

// The time runs from this call and includes the fade-in but not the fade-out: 1 second gives about
// 0.95 of full colour after the fade-in, and the figure is dark at about 1.16.
UnitShiningCtrl::Done UnitShiningCtrl::play(Colour colour, float seconds) {
    const auto stop = std::make_shared<StopDisposable>();
    engine::timer(seconds).subscribe([stop](int64_t) { stop->Dispose(); });
    return play(colour, false, stop);
}
