#pragma once
#include "engine/Ref.h"
#include "engine/widgets/Canvas.h"

namespace engine {
class Camera;
}

namespace UI {

// Leads from the screen into a rectangle's own space and back, through the canvas above it and the camera that draws
// that. What was found is kept, also when the rectangle moves to another canvas.
class RectTransTransformer {
public:
    explicit RectTransTransformer(engine::RectTransform* target) { reset(target); }
    void reset(engine::RectTransform* target); // also finds what was missing so far

    bool IsEnable() const { return canvas_ && camera_; }
    engine::Vector3 screenToWorld(engine::Vector2 p) const; // on the canvas's plane
    engine::Vector2 screenToLocal(engine::Vector2 p) const;
    engine::Vector2 worldToScreen(engine::Vector3 p) const;
    engine::Vector2 localToScreen(engine::Vector2 p) const;
    engine::Vector2 ScreenToCanvas(engine::Vector2 p) const; // from the rectangle's centre
    void getSizeAndOffsetPosOfScreen(engine::Vector2& size, engine::Vector2& offsetPos) const;

    // The pivot keeps its place.
    static void setRectSize(engine::RectTransform& trans, engine::Vector2 size);
    static void setRectWidth(engine::RectTransform& trans, float width);
    static void setRectHeight(engine::RectTransform& trans, float height);

private:
    engine::Ref<engine::RectTransform> target_, canvasTrans_;
    engine::Ref<engine::Canvas> canvas_;
    engine::Ref<engine::Camera> camera_;
};

}
