/*
 * Finds where screen points meet planes, and reads or sets the camera's place relative to a base
 * pose. resetBaseTransform takes down that pose, its axes and the vectors through the screen
 * edges; rays and conversions use these and not the present rotation, so it must run first, and
 * again after a turn. Camera space and slide space differ in their axes only, and both setters
 * share takeZoom for the third number.
 */
#include "ui/input/SlideCamera.h"
#include "engine/Transform.h"
#include "engine/machine/Screen.h"
#include <cmath>
#include <numbers>

namespace Sub {

COMPONENT(SlideCamera)

using engine::Vector2;
using engine::Vector3;

void SlideCamera::fields(engine::Fields& f) {
    f("useCameraLocalSpaceForSlide_", useCameraLocalSpaceForSlide_);
    f("slideSpaceNormal_", slideSpaceNormal_);
}

void SlideCamera::created() {
    camera_ = get<engine::Camera>();
    resetBaseTransform();
    if (!useCameraLocalSpaceForSlide_) setSlidePlaneNormal(slideSpaceNormal_);
}

Vector3 SlideCamera::position() const { return transform()->localPosition(); }

float SlideCamera::OrthoRadiusX() const {
    const Vector2 screen = engine::Screen::size();
    return OrthoRadiusY() * screen.x / screen.y;
}
void SlideCamera::OrthoRadiusX(float radius) {
    const Vector2 screen = engine::Screen::size();
    OrthoRadiusY(radius * screen.y / screen.x);
}

// A given orthoSize only becomes the size that counts as zoom level 0; the camera's own size stays
// as it is.
void SlideCamera::resetBaseTransform(std::optional<Vector3> pos, std::optional<engine::Quaternion> rot,
                                     std::optional<float> orthoSize) {
    if (pos) transform()->setLocalPosition(*pos);
    if (rot) transform()->setLocalRotation(*rot);
    BasePos = position();
    BaseOrthoRadiusY = orthoSize.value_or(camera_->orthographicSize());
    Forward = transform()->forward();
    Up = transform()->up();
    Right = transform()->right();
    Down = -Up;
    Left = -Right;
    // Half the view angle in radians: 60 degrees give tan(30°) = 0.577, the height of the view's
    // upper half at distance 1.
    const float high = std::tan(camera_->fieldOfView() * std::numbers::pi_v<float> / 360),
                wide = high * camera_->aspect();
    ViewportTopVec = Forward + Up * high;
    ViewportBottomVec = Forward - Up * high;
    ViewportRightVec = Forward + Right * wide;
    ViewportLeftVec = Forward - Right * wide;
}

// Takes from Right and Up their part along the normal. When the camera looks down at 45 degrees
// and the normal is (0, 1, 0), Up (0, 0.71, 0.71) becomes (0, 0, 1). Both come from the last
// reset, so call this again after one that turned the camera. A normal parallel to either leaves
// nothing to normalize.
void SlideCamera::setSlidePlaneNormal(std::optional<Vector3> normal) {
    useCameraLocalSpaceForSlide_ = !normal;
    if (!normal) return;
    const Vector3 n = slideSpaceNormal_ = normal->normalized();
    slideSpaceRight_ = (Right - n * dot(Right, n)).normalized();
    slideSpaceUp_ = (Up - n * dot(Up, n)).normalized();
}

// --- eye rays

Vector3 SlideCamera::getEyeVector(std::optional<Vector2> screen) const {
    if (!screen || camera_->isOrthographic()) return Forward;
    const Vector2 at = *screen / engine::Screen::size();
    // In the middle each pair adds up to Forward, so one Forward is taken away again. The ray
    // isn't normalized: it goes 1 forward, whatever its slant.
    return ViewportLeftVec * (1 - at.x) + ViewportRightVec * at.x + ViewportBottomVec * (1 - at.y) +
           ViewportTopVec * at.y - Forward;
}

Vector3 SlideCamera::getEyeVectorStartPos(Vector2 screen) const {
    if (!camera_->isOrthographic()) return position();
    // Parallel rays differ in where they start. A radius of 5 on 1000 pixels is 0.01 units for a
    // pixel, so 250 pixels above the middle starts 2.5 higher.
    const Vector2 size = engine::Screen::size(), way = (screen - size / 2) * (OrthoRadiusY() * 2 / size.y);
    return position() + Right * way.x + Up * way.y;
}

Vector3 SlideCamera::getWorldPosOnPlaneFromScreen(Vector3 plane, Vector2 screen) const {
    const Vector3 eye = getEyeVector(screen), start = getEyeVectorStartPos(screen);
    // `plane` is a point and the normal at once, so it can't be zero. From (0, 10, 0) along (0,
    // -1, 1) to the plane (0, 2, 0) the factor is -16 / -2 = 8, which gives (0, 2, 8).
    return start + eye * (dot(plane - start, plane) / dot(eye, plane));
}

Vector3 SlideCamera::onPlane(float Vector3::* axis, float at, std::optional<Vector2> screen) const {
    const Vector3 eye = getEyeVector(screen), start = screen ? getEyeVectorStartPos(*screen) : position();
    // A negative factor is a place behind the camera, and is returned like any other.
    return start + eye * ((at - start.*axis) / eye.*axis);
}
Vector3 SlideCamera::getWorldPosOnPlaneXYFromScreen(float posZ, std::optional<Vector2> screen) const {
    return onPlane(&Vector3::z, posZ, screen);
}
Vector3 SlideCamera::getWorldPosOnPlaneXZFromScreen(float posY, std::optional<Vector2> screen) const {
    return onPlane(&Vector3::y, posY, screen);
}
Vector3 SlideCamera::getWorldPosOnPlaneYZFromScreen(float posX, std::optional<Vector2> screen) const {
    return onPlane(&Vector3::x, posX, screen);
}

// --- camera space

Vector3 SlideCamera::getWorldVecFromLocalVec(Vector3 local) const {
    return Right * local.x + Up * local.y + Forward * (camera_->isOrthographic() ? 0 : local.z);
}

Vector3 SlideCamera::getLocalVecFromWorldVec(Vector3 world) const {
    return {dot(world, Right), dot(world, Up), camera_->isOrthographic() ? 0 : dot(world, Forward)};
}

float SlideCamera::zoomLevel() const { return -std::log2(OrthoRadiusY() / BaseOrthoRadiusY); }

// With a base radius of 8, level 1 sets 4 and level -1 sets 16. The level is spent on the size, so
// 0 is left as the way along the third axis.
float SlideCamera::takeZoom(float level) {
    if (!camera_->isOrthographic()) return level;
    OrthoRadiusY(BaseOrthoRadiusY * std::exp2(-level));
    return 0;
}

void SlideCamera::setPosByCameraSpace(Vector3 pos) {
    pos.z = takeZoom(pos.z);
    transform()->setLocalPosition(getWorldPosFromCameraPos(pos));
}

Vector3 SlideCamera::getPosByCameraSpace() const {
    Vector3 pos = getCameraPosFromWorldPos(position());
    if (camera_->isOrthographic()) pos.z = zoomLevel();
    return pos;
}

// --- slide space

Vector3 SlideCamera::getSlideSpaceVecFromWorldVec(Vector3 world) const {
    return {dot(world, SlideSpaceRight()), dot(world, SlideSpaceUp()), dot(world, SlideSpaceNormal())};
}

Vector3 SlideCamera::getWorldVecFromSlideSpaceVec(Vector3 slide) const {
    return SlideSpaceRight() * slide.x + SlideSpaceUp() * slide.y + SlideSpaceNormal() * slide.z;
}

void SlideCamera::setPosBySlideSpace(Vector3 pos) {
    pos.z = takeZoom(pos.z);
    transform()->setLocalPosition(getWorldPosFromSlideSpace(pos));
}

Vector3 SlideCamera::getPosBySlideSpace() const {
    Vector3 pos = getSlideSpacePosFromWorld(position());
    if (camera_->isOrthographic()) pos.z = zoomLevel();
    return pos;
}

// --- depth

void SlideCamera::shiftDepthWithoutChangingRenderedVisual(Vector3 pos, float amount, Vector3& newPos,
                                                          float& scale) const {
    const Vector3 way = pos - transform()->position();
    // 5 more at a depth of 10 is a share of 0.5: the thing goes 1.5 times as far away and grows
    // 1.5 times. The depth must not be 0.
    const float share = camera_->isOrthographic() ? 0 : amount / dot(way, Forward);
    newPos = camera_->isOrthographic() ? pos + Forward * amount : pos + way * share;
    scale = 1 + share;
}

void SlideCamera::shiftDepthWithoutChangingRenderedVisual(engine::Transform& target, float amount) const {
    Vector3 pos;
    float scale = 1;
    shiftDepthWithoutChangingRenderedVisual(target.position(), amount, pos, scale);
    target.setPosition(pos);
    target.setLocalScale(target.localScale() * scale);
}

}
