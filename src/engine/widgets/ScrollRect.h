#pragma once
#include "engine/widgets/Selectable.h"

namespace engine {

// Moves its content by drags and the wheel.
class ScrollRect : public Component,
                   public PotentialDragHandler,
                   public BeginDragHandler,
                   public DragHandler,
                   public EndDragHandler,
                   public ScrollHandler {
public:
    enum class MovementType { Unrestricted, Elastic, Clamped };
    Listeners<Vector2> onChanged;

    virtual MovementType movementType() const { return movementType_; }
    virtual void setMovementType(MovementType type) { movementType_ = type; }
    void setContent(RectTransform* content) { content_ = content; }
    RectTransform* viewport() const; // without one its own rectangle
    void setHorizontal(bool on) { horizontal_ = on; }
    bool isWiderThanView() const;
    bool isHigherThanView() const;
    Vector2 position() const; // 0 to 1 from the lower left
    void setPosition(Vector2 position);
    void setVerticalPosition(float y) { setPosition({position().x, y}); }
    void stopMovement() { velocity_ = {}; }
    Scrollbar* horizontalBar() const { return horizontalScrollbar_; }
    Scrollbar* verticalBar() const { return verticalScrollbar_; }

    void potentialDrag(PointerEvent& event) override;
    void beginDrag(PointerEvent& event) override;
    void drag(PointerEvent& event) override;
    void endDrag(PointerEvent& event) override;
    void scroll(PointerEvent& event) override;
    void eachLateUpdate() override; // a derived class runs its own step first, then this one
    void enabled() override;
    void disabled() override;
    void fields(Fields& f) override;

private:
    Vector2 overrun(Vector2 moved = {}) const; // how far the content would have to go back into the view
    Rect contentBounds() const;                // in the viewport's space
    void move(Vector2 to);
    void updateBars();

    Ref<RectTransform> content_, viewport_;
    Ref<Scrollbar> horizontalScrollbar_, verticalScrollbar_;
    MovementType movementType_ = MovementType::Elastic;
    bool horizontal_ = true, vertical_ = true, inertia_ = true;
    float elasticity_ = 0.1f, decelerationRate_ = 0.135f, scrollSensitivity_ = 20;
    Vector2 velocity_, dragStart_, contentStart_, before_;
    bool dragging_ = false, fromBar_ = false, listening_ = false;
};
ENUM_NAMES(ScrollRect::MovementType, {"Unrestricted", 0}, {"Elastic", 1}, {"Clamped", 2})

}
