/*
 * Tells whether the pointer is on a graphic, and goes on saying so for a moment after it has left.
 * Pointer events set the present flag, and eachUpdate hands it down to two older ones. The hidden
 * collider is for objects whose own graphics take no hits.
 */
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include "ui/UIImageEx.h"
#include "ui/input/FingerInput.h"

namespace UI {

COMPONENT(UIGraphicPointerInsideChecker)
COMPONENT(UIGraphicHiddenCollider)

bool UIGraphicPointerInsideChecker::IsPointerInsideLast() const {
    return isActiveAndEnabled() && (isPointerInside_[0] || isPointerInside_[1] || isPointerInside_[2]);
}

void UIGraphicPointerInsideChecker::forceBlind4BugUI(int frames) {
    // Clears the flags too, so a pointer already inside counts again only when it enters anew
    // after these frames.
    disabled();
    forceBlind4BugUIFrameLength_ = frames;
}

void UIGraphicPointerInsideChecker::pointerEnter(engine::PointerEvent& event) {
    if (forceBlind4BugUIFrameLength_ != 0) return;
    isPointerInside_[0] = true;
    LastPointerPos = event.position;
}

void UIGraphicPointerInsideChecker::pointerExit(engine::PointerEvent&) { isPointerInside_[0] = false; }

void UIGraphicPointerInsideChecker::eachUpdate() {
    isPointerInside_[2] = isPointerInside_[1];
    // wasInside_ is the flag as the last update left it. After a longer stay, a pointer that
    // leaves still counts through two updates and is gone with the third.
    isPointerInside_[1] = wasInside_;
    if (forceBlind4BugUIFrameLength_ != 0) --forceBlind4BugUIFrameLength_;
    if (!InputSystem::FingerInput::getPointerPosGlobal()) isPointerInside_[0] = false;
    wasInside_ = isPointerInside_[0];
}

void UIGraphicPointerInsideChecker::disabled() {
    std::fill(std::begin(isPointerInside_), std::end(isPointerInside_), false);
    wasInside_ = false;
}

UIGraphicHiddenCollider* UIGraphicHiddenCollider::create(engine::RectTransform* parent) {
    engine::Object* object = engine::Object::createRect("collider", parent);
    auto* collider = object->add<UIGraphicHiddenCollider>();
    object->rect()->stretch();
    return collider;
}

void UIGraphicHiddenCollider::ensure(engine::Object& object) {
    // One graphic that takes hits is enough. An object without graphics gets a collider too.
    for (const engine::Graphic* each : object.getAll<engine::Graphic>()) {
        const auto* image = dynamic_cast<const UIImageEx*>(each);
        const auto* raw = dynamic_cast<const UIRawImageEx*>(each);
        const bool letsThrough = (image && image->ForceCutoffRaycast()) || (raw && raw->ForceCutoffRaycast());
        if (each->takesHits() && !letsThrough) return;
    }
    object.add<UIGraphicHiddenCollider>();
}

}
