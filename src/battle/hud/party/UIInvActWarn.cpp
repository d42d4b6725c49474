/*
 * Shows a warning that glides towards the current player's place on the screen and tilts with its
 * distance from the centre. show() makes the body from a template, update() moves it, and hide()
 * just starts the fade. The body is destroyed by a later update(), once its animator reaches
 * "Hidden".
 */
#include "battle/hud/party/UIInvActWarn.h"
#include "battle/cameras/BattleCameraCtrl.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "engine/RectTransform.h"
#include "engine/animation/Animator.h"
#include "engine/drawing/Camera.h"
#include <cmath>

COMPONENT(BattleUI::UIInvActWarn)

namespace BattleUI {

void UIInvActWarn::fields(engine::Fields& f) {
    f("bodyTemplate_", bodyTemplate_);
    f("rotRate_", rotRate_);
    f("fadeHL_", fadeHL_);
}

void UIInvActWarn::show() {
    // One body at a time: while the old one still fades out, a new call does nothing.
    if (body_ || !bodyTemplate_) return;
    engine::Object* made = engine::instantiate(bodyTemplate_.get(), transform());
    made->setActive(true);
    body_ = made->get<engine::Animator>();
    tgtPos_ = {0.5f, 0.5f};
    update(0);
}

void UIInvActWarn::hide() {
    // The check of the states keeps repeated calls from starting the fade over.
    if (body_ && (body_->current().is("FadeIn") || body_->current().is("Idle"))) body_->play("FadeOut", 0, 0);
}

void UIInvActWarn::update(float dt) {
    if (!body_) return;
    if (body_->current().is("Hidden")) {
        engine::destroy(body_->object());
        body_ = nullptr;
        return;
    }
    const UnitBase* unit = UnitManager::Instance() ? UnitManager::Instance()->getCurrentPlayer() : nullptr;
    const engine::Camera* camera =
        BattleCameraCtrl::Instance() ? BattleCameraCtrl::Instance()->getCameraComponent() : nullptr;
    if (unit && camera) {
        const engine::Vector3 seen = camera->worldToViewport(unit->transform()->position());
        // Limited to the screen's edges. Without a unit or camera the last target stays.
        tgtPos_ = {engine::clamp01(seen.x), engine::clamp01(seen.y)};
    }
    engine::RectTransform* rect = body_->object()->rect();
    // After fadeHL_ half the distance is left: from 0.5 towards 0.9 it has reached 0.7, whatever
    // the frame rate. fadeHL_ must not be 0, as show() already calls this with dt 0.
    const float keep = std::pow(0.5f, dt / fadeHL_);
    const engine::Vector2 place = rect->anchorMin() * keep + tgtPos_ * (1 - keep);
    rect->setAnchors(place, place);
    auto* display = BattleUICtrl::Instance(); // a great attack's name stands where it would point
    rect->setLocalScale(display && display->LockCtrl()->isActiveLimitGauge() ? engine::Vector3()
                                                                             : engine::Vector3::one());
    rect->setLocalAngles({(place.y - 0.5f) * rotRate_.y, (place.x - 0.5f) * rotRate_.x, 0});
}

}
