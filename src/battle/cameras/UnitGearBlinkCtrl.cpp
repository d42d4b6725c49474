/*
 * Blinks by sending a colour tween from black and back through a ShinyLook that others may share.
 * Each play takes a turn from it, so a later play or a stop ends the older tween, which then
 * leaves the newer colour alone.
 */
#include "battle/cameras/UnitGearBlinkCtrl.h"
#include "battle/cameras/ShinyLook.h"
#include "math/NTween.h"

using engine::Colour;

void UnitGearBlinkCtrl::stop() { look_->begin(); }

engine::Stream<engine::Unit> UnitGearBlinkCtrl::play(Colour colour, float duration) {
    const int turn = look_->begin();
    return PMath::NTween::tweenPingPongColorAsObservable(duration, Colour::black(), colour, PMath::NTweener::linear)
        .takeWhile([look = look_, turn](const Colour&) { return look->isRunning(turn); })
        .doOnValue([look = look_](Colour now) { look->show(forceDisable_g ? std::nullopt : std::optional(now)); })
        .asUnit()
        .finally([look = look_, turn] {
            if (look->isRunning(turn)) look->show({});
        });
}
