#pragma once
#include "engine/Component.h"
#include "engine/RectTransform.h"

namespace engine {

class Camera;
class CanvasRenderer;
class Material;

enum class CanvasMode { Overlay, Camera, World }; // over all cameras, by one camera, or standing in the world
ENUM_NAMES(CanvasMode, {"Overlay", 0}, {"Camera", 1}, {"World", 2})

// What widgets are drawn on. Its rectangle is the screen's, or the picture of its camera, scaled to the reference
// resolution; the scale is the object's own local scale. Canvases nest: an inner one is a part of the outer one, with a
// sort order of its own.
class Canvas : public Component {
public:
    static constexpr bool Scripted = false;
    using Requires = Needs<RectTransform>;

    CanvasMode mode() const { return mode_; }
    void setMode(CanvasMode mode);
    Camera* worldCamera() const; // of the outermost canvas; null for an overlay
    void setWorldCamera(Camera* camera);
    void setDistance(float distance);
    int sortOrder() const { return sortOrder_; }
    void setSortOrder(int order) { sortOrder_ = order; }
    bool isPixelPerfect() const;

    // Scaler.
    enum class ScaleMode { Constant, WithScreen, PhysicalSize };
    enum class MatchMode { WidthOrHeight, Expand, Shrink };
    ScaleMode scaleMode = ScaleMode::WithScreen;
    MatchMode matchMode = MatchMode::Expand; // all of the reference fits on every screen
    Vector2 referenceResolution{720, 1280};
    float match = 0; // with WidthOrHeight: 0 width … 1 height
    float scaleFactor = 1;
    float referencePixelsPerUnit = 100;
    void refresh(); // after the scaler's fields were changed by code; also follows the screen and the camera at once

    bool isRoot() const;
    Canvas* root() const;
    static Canvas* of(const Component& component); // the nearest at or above
    Vector2 pixels() const;                        // size of the picture that it fills

    // Children from back to front, as they are drawn and hit.
    static std::vector<Canvas*> inOrder(); // roots that can be seen, the hindmost first
    static void refreshAll();

    void loaded() override;
    void created() override;
    void enabled() override;
    void disabled() override;
    void parentChanged() override;
    void animationApplied() override { refresh(); }
    void fields(Fields& f) override;

private:
    friend class CanvasPainter;
    Camera* cameraNow() const;

    CanvasMode mode_ = CanvasMode::Overlay;
    Ref<Camera> camera_;
    float distance_ = 100;
    int sortOrder_ = 0;
    bool pixelPerfect_ = false;
};
ENUM_NAMES(Canvas::MatchMode, {"WidthOrHeight", 0}, {"Expand", 1}, {"Shrink", 2})
ENUM_NAMES(Canvas::ScaleMode, {"Constant", 0}, {"WithScreen", 1}, {"PhysicalSize", 2})

// Whether pressed, seen and reached by pointers: for all that hangs below.
class CanvasGroup : public Component {
public:
    static constexpr bool Scripted = false;

    float alpha() const { return alpha_; }
    void setAlpha(float alpha) { alpha_ = alpha; }
    void setInteractable(bool on);
    bool takesHits() const { return blocksRaycasts_; }
    void setTakesHits(bool on) { blocksRaycasts_ = on; }
    bool ignoresGroupsAbove() const { return ignoreParentGroups_; }

    // Of all groups at and above an object.
    struct Sum {
        float alpha = 1;
        bool interactable = true, takesHits = true;
    };
    static Sum above(const Component& component);

    void enabled() override;
    void disabled() override;
    void animationApplied() override;
    void fields(Fields& f) override;

private:
    float alpha_ = 1;
    bool interactable_ = true, blocksRaycasts_ = true, ignoreParentGroups_ = false;
    bool forbids_ = false; // what the widgets below were last told
};

// Between the screen and the plane of a rectangle, through the canvas's camera; no camera: the rectangle's own world is
// the screen's pixels. What can't be told gives (0, 0) and false.
bool screenToWorld(const RectTransform& rect, Vector2 screen, const Camera* camera, Vector3& world);
bool screenToLocal(const RectTransform& rect, Vector2 screen, const Camera* camera, Vector2& local);
Vector2 worldToScreen(Vector3 world, const Camera* camera);
bool isOnScreenIn(const RectTransform& rect, Vector2 screen, const Camera* camera); // the point lies in the rectangle

}
