#pragma once
#include "core/ComponentEx.h"
#include "engine/drawing/Camera.h"

namespace Sub {

// The geometry of a camera that fingers slide over a scene. It takes down how the camera stands, and from then on tells
// where its eye rays meet a plane, and where it is in two spaces of its own:
//
//   camera space   right, up and forward, from where it stood
//   slide space    the same, or along a plane: right, up and normal
//
// With an orthographic camera the third number of both is a zoom level: each one halves what is seen.
class SlideCamera : public ComponentEx {
public:
    using Vector2 = engine::Vector2;
    using Vector3 = engine::Vector3;

    // As it stood at the last reset. Turned or zoomed since, it wants another one.
    Vector3 Forward, Up, Down, Left, Right;
    Vector3 ViewportTopVec, ViewportBottomVec, ViewportLeftVec, ViewportRightVec; // through the edges' middles
    Vector3 BasePos;
    float BaseOrthoRadiusY = 1;

    engine::Camera* Camera() const { return camera_; }
    float OrthoRadiusY() const { return camera_->orthographicSize(); } // half of what it sees
    void OrthoRadiusY(float radius) { camera_->setOrthographicSize(radius); }
    float OrthoRadiusX() const;
    void OrthoRadiusX(float radius);
    bool UseCameraLocalSpaceForSlide() const { return useCameraLocalSpaceForSlide_; }
    Vector3 SlideSpaceRight() const { return useCameraLocalSpaceForSlide_ ? Right : slideSpaceRight_; }
    Vector3 SlideSpaceUp() const { return useCameraLocalSpaceForSlide_ ? Up : slideSpaceUp_; }
    Vector3 SlideSpaceNormal() const { return useCameraLocalSpaceForSlide_ ? Forward : slideSpaceNormal_; }

    void resetBaseTransform(std::optional<Vector3> pos = {}, std::optional<engine::Quaternion> rot = {},
                            std::optional<float> orthoSize = {});
    void setSlidePlaneNormal(std::optional<Vector3> normal); // none: slide space is camera space

    // Screen points are pixels of the whole screen; without one the ray goes through its middle. A ray along the plane
    // gives numbers that aren't finite.
    Vector3 getEyeVector(std::optional<Vector2> screen = {}) const;
    Vector3 getEyeVectorStartPos(Vector2 screen) const;
    Vector3 getWorldPosOnPlaneFromScreen(Vector3 plane, Vector2 screen) const; // through `plane`, facing the origin
    Vector3 getWorldPosOnPlaneXYFromScreen(float posZ, std::optional<Vector2> screen = {}) const;
    Vector3 getWorldPosOnPlaneXZFromScreen(float posY, std::optional<Vector2> screen = {}) const;
    Vector3 getWorldPosOnPlaneYZFromScreen(float posX, std::optional<Vector2> screen = {}) const;
    Vector3 getScreenPosFromWorldPos(Vector3 world) const { return camera_->worldToScreen(world); }

    Vector3 getWorldVecFromLocalVec(Vector3 local) const;
    Vector3 getLocalVecFromWorldVec(Vector3 world) const;
    Vector3 getCameraPosFromWorldPos(Vector3 world) const { return getLocalVecFromWorldVec(world - BasePos); }
    Vector3 getWorldPosFromCameraPos(Vector3 pos) const { return BasePos + getWorldVecFromLocalVec(pos); }
    void setPosByCameraSpace(Vector3 pos);
    Vector3 getPosByCameraSpace() const;

    Vector3 getSlideSpaceVecFromWorldVec(Vector3 world) const;
    Vector3 getWorldVecFromSlideSpaceVec(Vector3 slide) const;
    Vector3 getSlideSpacePosFromWorld(Vector3 world) const { return getSlideSpaceVecFromWorldVec(world - BasePos); }
    Vector3 getWorldPosFromSlideSpace(Vector3 slide) const { return BasePos + getWorldVecFromSlideSpaceVec(slide); }
    void setPosBySlideSpace(Vector3 pos);
    Vector3 getPosBySlideSpace() const;

    // Moves something along the view so that it looks as before.
    void shiftDepthWithoutChangingRenderedVisual(engine::Transform& target, float amount) const;
    void shiftDepthWithoutChangingRenderedVisual(Vector3 pos, float amount, Vector3& newPos, float& scale) const;

    void created() override;
    void fields(engine::Fields& f) override;

private:
    Vector3 onPlane(float Vector3::* axis, float at, std::optional<Vector2> screen) const;
    Vector3 position() const;
    float zoomLevel() const;
    float takeZoom(float level); // an orthographic camera keeps its distance

    bool useCameraLocalSpaceForSlide_ = true;
    Vector3 slideSpaceNormal_{0, 0, 1}, slideSpaceRight_, slideSpaceUp_;
    engine::Ref<engine::Camera> camera_;
};

}
