/*
 * Adds the tap and mask settings to the engine's images.
 */
#include "ui/UIImageEx.h"

namespace UI {

COMPONENT(UIImageEx)
COMPONENT(UIRawImageEx)

bool UIImageEx::isHit(engine::Vector2 screen, const engine::Camera* camera) const {
    // The flag is asked first, and only without it does the image's own test count.
    return !forceCutoffRaycast_ && Image::isHit(screen, camera);
}

void UIImageEx::enabled() {
    Image::enabled();
    // Applied anew at each enabling, after the base has done its part.
    setMaskable(isMaskable_);
}

void UIImageEx::fields(engine::Fields& f) {
    Image::fields(f);
    f("forceCutoffRaycast_", forceCutoffRaycast_);
    f("isMaskable_", isMaskable_);
}

void UIRawImageEx::fields(engine::Fields& f) {
    RawImage::fields(f);
    f("forceCutoffRaycast_", forceCutoffRaycast_);
}

}
