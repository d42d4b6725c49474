/*
 * Converts points between the screen, the world and a rectangle's own space. `reset` has to find
 * the canvas and its camera first; the conversions then go through world space, built on
 * `screenToWorld` and `worldToScreen`.
 */
#include "ui/input/RectTransTransformer.h"
#include "core/Diagnostics.h"
#include "engine/Object.h"
#include "engine/drawing/Camera.h"

using engine::Vector2;
using engine::Vector3;

namespace UI {

void RectTransTransformer::reset(engine::RectTransform* target) {
    target_ = target;
    // The order matters, as the camera and the canvas's rectangle are taken from the canvas. Each
    // step fills only what is still empty.
    if (!canvas_ && target) canvas_ = target->getInParent<engine::Canvas>(true);
    if (!camera_ && canvas_) camera_ = canvas_->worldCamera();
    if (!canvasTrans_ && canvas_) canvasTrans_ = canvas_->object()->rect();
}

Vector3 RectTransTransformer::screenToWorld(Vector2 p) const {
    if (!canvasTrans_ || !camera_) {
        Diagnostics::Error::warn("canvas下に置かれていません:" + (target_ ? target_->name() : std::string()));
        return {};
    }
    Vector3 world;
    engine::screenToWorld(*canvasTrans_, p, camera_, world);
    return world;
}

Vector2 RectTransTransformer::screenToLocal(Vector2 p) const { return target_->pointToLocal(screenToWorld(p)).xy(); }
Vector2 RectTransTransformer::worldToScreen(Vector3 p) const { return engine::worldToScreen(p, camera_); }
Vector2 RectTransTransformer::localToScreen(Vector2 p) const { return worldToScreen(target_->pointToWorld(p)); }

Vector2 RectTransTransformer::ScreenToCanvas(Vector2 p) const {
    Vector2 local;
    engine::screenToLocal(*target_, p, camera_, local);
    // Moves the origin from the pivot to the centre. With the pivot at (0, 0) and a size of 200 by
    // 100, the centre is (100, 50) locally, and adding (-100, -50) gives (0, 0).
    return local + (target_->pivot() - Vector2{0.5f, 0.5f}) * target_->size();
}

void RectTransTransformer::getSizeAndOffsetPosOfScreen(Vector2& size, Vector2& offsetPos) const {
    const Vector2 origin = localToScreen({0, 0});
    // The size is the difference of two converted points, as converting it alone would include the
    // rectangle's place on the screen.
    size = localToScreen(target_->boundsWithChildren().size()) - origin;
    offsetPos = origin - size * 0.5f;
}

void RectTransTransformer::setRectSize(engine::RectTransform& trans, Vector2 size) { trans.setSize(size); }
void RectTransTransformer::setRectWidth(engine::RectTransform& trans, float width) { trans.setWidth(width); }
void RectTransTransformer::setRectHeight(engine::RectTransform& trans, float height) { trans.setHeight(height); }

}
