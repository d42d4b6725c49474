/*
 * Feeds the second finger's touches to a button as ordinary pointer events. started() registers a
 * handler with the battle's MouseCtrl; from then on onMultiTouch turns each phase and hit into
 * enter, exit, down, up or click calls. Between touches' phases, isDown_ and preHover_ remember
 * whether the press began on the button and whether the last phase was on it.
 */
#include "battle/hud/buttons/AddMultiTouchButtonEvent.h"
#include "battle/Battle.h"
#include "engine/machine/Input.h"
#include "engine/widgets/PointerEvent.h"
#include "ui/controls/UIButtonEx.h"

COMPONENT(BattleUI::AddMultiTouchButtonEvent)

namespace BattleUI {

void AddMultiTouchButtonEvent::fields(engine::Fields& f) { f("btn_", btn_); }

void AddMultiTouchButtonEvent::started() {
    // A second registration would deliver each touch twice.
    if (std::exchange(isInitialize_, true)) return;
    if (!btn_) btn_ = get<UI::UIButtonEx>();
    MouseCtrl* touch = Battle::Instance() ? Battle::Instance()->getMouseCtrl() : nullptr;
    if (!touch) return;
    touch->Touch().addEvent(
        1, engine::whileAlive(*this, [this](engine::PointerEvent& event, std::span<const engine::Hit> hits,
                                            engine::TouchPhase phase) {
            const bool isHit =
                std::ranges::any_of(hits, [&](const engine::Hit& hit) { return hit.object && hit.object == object(); });
            onMultiTouch(event, isHit, phase);
        }));
}

void AddMultiTouchButtonEvent::onMultiTouch(engine::PointerEvent& event, bool isHit, engine::TouchPhase phase) {
    using engine::TouchPhase;
    if (!btn_ || btn_->isEnableMultiTap) return; // it takes all fingers by itself
    const auto leave = [&] {
        if (!preHover_) return;
        btn_->pointerExit(event);
        btn_->pointerUp(event);
    };
    switch (phase) {
    case TouchPhase::Began:
        isDown_ = isHit;
        if (!isHit) break;
        btn_->pointerDown(event);
        btn_->pointerEnter(event);
        break;
    case TouchPhase::Moved:
        if (isHit)
            btn_->pointerEnter(event);
        else if (preHover_)
            btn_->pointerExit(event);
        break;
    case TouchPhase::Stationary: break;
    case TouchPhase::Ended:
        // The button gets exit, up and then click. The click needs a press that began on the
        // button and a release on it, so a finger that slides on from outside gives hover but no
        // click.
        leave();
        if (isHit && isDown_) btn_->pointerClick(event);
        isDown_ = false;
        break;
    case TouchPhase::Cancelled:
        leave();
        isDown_ = false;
        break;
    }
    preHover_ = isHit;
}

}
