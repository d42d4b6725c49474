#pragma once
#include "engine/Transform.h"

namespace engine {

// A transform with a rectangle. Anchors, pivot, anchored position and size delta are kept and all else follows: each
// number is right in the very next line, also on a template that was never shown. An object that gets one keeps its
// transform, which from then on is this.
class RectTransform : public Transform {
public:
    Rect rect() const; // own space: origin at the pivot, y up
    Vector2 size() const { return rect().size(); }

    Vector2 anchorMin() const { return rect_->anchorMin; }
    Vector2 anchorMax() const { return rect_->anchorMax; }
    Vector2 pivot() const { return rect_->pivot; }
    Vector2 anchoredPosition() const { return rect_->anchored; }
    Vector2 sizeDelta() const { return rect_->sizeDelta; }
    Vector2 offsetMin() const; // lower left corner from the lower left anchor
    Vector2 offsetMax() const;
    void setAnchorMin(Vector2 v);
    void setAnchorMax(Vector2 v);
    void setAnchors(Vector2 min, Vector2 max);
    void setPivot(Vector2 v);
    void setAnchoredPosition(Vector2 v);
    void setSizeDelta(Vector2 v);
    void setOffsetMin(Vector2 v);
    void setOffsetMax(Vector2 v);
    void setWidth(float width); // whatever the anchors
    void setHeight(float height);
    void setSize(Vector2 size);
    void stretch(); // over the whole parent

    void corners(Vector3 (&corners)[4]) const; // in the world: lower left, upper left, upper right, lower right
    Rect boundsWithChildren(const Transform* in = nullptr) const; // of all rectangles of the branch, in that space

    // Another number whenever the size has changed.
    uint32_t layoutVersion() const { return rect_->layoutVersion; }

private:
    friend class Transform;
    friend class Object;
    RectTransform() = default;
    void resized();
};

}
