#pragma once
#include "engine/Math.h"
#include "engine/Ref.h"

namespace engine {

class Camera;
class Graphic;
class Object;

struct Hit {
    Ref<Object> object;
    Graphic* graphic = nullptr;
    Vector2 screen;
    Vector3 world;
    int index = 0; // among the hits, the topmost first
    explicit operator bool() const { return object != nullptr; }
};

enum class PointerButton { Left, Right, Middle };

// What one pointer does. Made-up ones work the same: they pass for the left mouse button.
struct PointerEvent {
    int id = -1; // -1, -2, -3: mouse buttons left, right, middle; from 0 on fingers
    Vector2 position, movement, pressPosition;
    PointerButton button = PointerButton::Left;
    Vector2 scroll;
    int clickCount = 0;
    float clickTime = 0; // unscaled
    Ref<Object> entered, pressed, rawPressed, dragged;
    Hit hit, pressHit;
    bool isEligibleForClick = false, isDragging = false, usesDragThreshold = true;
    Ref<Object> selected; // by events that were made up

    Camera* pressCamera() const;
    bool isUsed = false;
    void use() { isUsed = true; }
};

struct MoveEvent : PointerEvent {
    Vector2 direction;
};

// What a component can take. One is made for each event, so that a class names exactly those it wants:
//     class Knob : public engine::Component, public engine::PointerDownHandler { … };
#define ENGINE_HANDLER(Name, call)                                                                                     \
    struct Name {                                                                                                      \
        virtual void call(PointerEvent& event) = 0;                                                                    \
                                                                                                                       \
    protected:                                                                                                         \
        ~Name() = default;                                                                                             \
    };
ENGINE_HANDLER(PointerEnterHandler, pointerEnter)
ENGINE_HANDLER(PointerExitHandler, pointerExit)
ENGINE_HANDLER(PointerDownHandler, pointerDown)
ENGINE_HANDLER(PointerUpHandler, pointerUp)
ENGINE_HANDLER(PointerClickHandler, pointerClick)
ENGINE_HANDLER(PotentialDragHandler, potentialDrag)
ENGINE_HANDLER(BeginDragHandler, beginDrag)
ENGINE_HANDLER(DragHandler, drag)
ENGINE_HANDLER(EndDragHandler, endDrag)
ENGINE_HANDLER(DropHandler, drop)
ENGINE_HANDLER(ScrollHandler, scroll)
ENGINE_HANDLER(SelectHandler, select)
ENGINE_HANDLER(DeselectHandler, deselect)
ENGINE_HANDLER(UpdateSelectedHandler, updateSelected)
ENGINE_HANDLER(SubmitHandler, submit)
#undef ENGINE_HANDLER
struct MoveHandler {
    virtual void move(MoveEvent& event) = 0;

protected:
    ~MoveHandler() = default;
};

}
