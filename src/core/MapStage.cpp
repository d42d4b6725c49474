/*
 * Moves a camera root towards the place chosen by index and shows an icon there. The stage's
 * update compares the index with the last one it saw, starts the icon on a change, and then drives
 * icon, animator and camera root. The icon's place is projected into the camera's view by hand,
 * and the icon turns the result into a position on its rect and an opacity. Setup has to run
 * before update, which dereferences the transformer that setup creates.
 */
#include "core/MapStage.h"
#include "engine/Animator.h"
#include "engine/Camera.h"
#include "engine/Canvas.h"
#include "engine/Random.h"
#include "engine/RectTransform.h"
#include "engine/Screen.h"
#include "math/Statics.h"
#include <cmath>

using engine::Vector3;

namespace Common::MapStage {

COMPONENT(Root)
COMPONENT(PlaceIcon::Locator)
COMPONENT(PlaceIcon::IconActress)
COMPONENT(PlaceIcon::Root)

// --- icons

void PlaceIcon::IconBase::hide() { object()->setActive(false); }

void PlaceIcon::IconBase::showCore() {
    object()->setActive(true);
    visTimeCnt_ = 0;
}

// In `fPos`, x and y run from -1 to 1 across the screen, and z is the depth as a share of
// `camFar_`.
void PlaceIcon::IconBase::update(float dt, Vector3 fPos, const UI::RectTransTransformer& rtt) {
    visTimeCnt_ += dt;
    const engine::Vector2 screen{(fPos.x + 1) * 0.5f * float(engine::Screen::width()),
                                 (fPos.y + 1) * 0.5f * float(engine::Screen::height())};
    transform()->setLocalPosition(rtt.screenToLocal(screen));
    // 0 up to 0.9, then rising to 1 at 1. x and y go in squared, so both sides fade alike: at x =
    // 0.97 the square is 0.94, which takes about 0.41 off the opacity.
    const auto edge = [](float v) { return std::max(0.0f, (v - 0.9f) / 0.1f); };
    const float inner = std::max(0.0f, 1 - edge(fPos.x * fPos.x) - edge(fPos.y * fPos.y) - edge(fPos.z));
    rootCG_->setAlpha(inner * std::clamp(visTimeCnt_ * 2, 0.0f, 1.0f));
}

void PlaceIcon::IconBase::fields(engine::Fields& f) { f("rootCG_", rootCG_); }

void PlaceIcon::IconActress::show(Vector3 pos) {
    showCore();
    Pos = pos;
    anim_->play("Begin", 0, 0);
}

void PlaceIcon::IconActress::fields(engine::Fields& f) {
    IconBase::fields(f);
    f("anim_", anim_);
}

void PlaceIcon::Root::setup(engine::Camera* camera) {
    camera_ = camera;
    rtt_.emplace(object()->rect());
    iconActress_->setup();
}

// Works in the locator's space, in which `pos` is given, so the camera is brought there first.
// With a field of view of 90 and an aspect of 2, height is 1 and width 2; a point 10 ahead and 10
// to the side gets x = 10 / (10 * 2) = 0.5.
Vector3 PlaceIcon::Root::frustumPosition(Vector3 pos) const {
    const engine::Transform& locator = *locator_->transform();
    const Vector3 forward = locator.vectorToLocal(camera_->transform()->forward());
    const Vector3 side = cross(Vector3::up(), forward).normalized();
    const Vector3 up = cross(forward, side);
    const Vector3 delta = pos - locator.pointToLocal(camera_->transform()->position());
    const float height = std::tan(camera_->fieldOfView() * 0.017453292f * 0.5f), width = height * camera_->aspect();
    const float depth = dot(delta, forward);
    return {dot(delta, side) / (depth * width), dot(delta, up) / (depth * height), depth / camFar_};
}

void PlaceIcon::Root::update(float dt) { iconActress_->update(dt, frustumPosition(iconActress_->Pos), *rtt_); }

void PlaceIcon::Root::parentChanged() {
    // The parent may change before setup has made the transformer.
    if (rtt_) rtt_->reset(object()->rect());
}

void PlaceIcon::Root::fields(engine::Fields& f) {
    f("locator_", locator_);
    f("iconActress_", iconActress_);
    f("camFar_", camFar_);
}

// --- the stage

void Root::setup() {
    placeIcons_->setup(camera_);
    // Equal indices mean no change, so no icon starts until a place is chosen.
    camPlaceIdx = lastCamPlaceIdx_ = -1;
}

void Root::update(float dt) {
    if (camPlaceIdx != lastCamPlaceIdx_) {
        placeIcons_->showActIcon(camPlaces_.at(size_t(camPlaceIdx))->localPosition());
        lastCamPlaceIdx_ = camPlaceIdx;
    }
    placeIcons_->update(dt);
    mainAnim_->setInteger("ShotIdx", camPlaceIdx == -1 ? -1 : engine::Random::range(0, 3));
    // The camera root stays where it is until the fade-in is over.
    if (camPlaceIdx == -1 || mainAnim_->current(0).is("FadeIn")) return;
    // The share of the distance that is left after this step: at 0.25, a distance of 8 shrinks to
    // 2.
    const float rest = PMath::Statics::calcRateByHalfLife(camPlaceFadeHL_, dt);
    const Vector3 target = camPlaces_[size_t(camPlaceIdx)]->localPosition();
    camPlaceRoot_->setLocalPosition(target + (camPlaceRoot_->localPosition() - target) * rest);
}

void Root::fields(engine::Fields& f) {
    f("mainAnim_", mainAnim_);
    f("camera_", camera_);
    f("placeIcons_", placeIcons_);
    f("camPlaceRoot_", camPlaceRoot_);
    f("camPlaceFadeHL_", camPlaceFadeHL_);
    f("camPlaces_", camPlaces_);
}

}
