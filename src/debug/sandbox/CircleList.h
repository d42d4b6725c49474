#pragma once
#include "engine/Component.h"
#include "engine/widgets/PointerEvent.h"

namespace Sandbox::MirelViewer {

// Things on a ring, all turned to its centre. Dragging up and down turns the ring.
class CircleList : public engine::Component, public engine::PointerDownHandler, public engine::DragHandler {
public:
    void moveList(float baseAngle); // degrees

    void started() override { moveList(0); }
    void pointerDown(engine::PointerEvent& event) override { startPos_ = event.position; }
    void drag(engine::PointerEvent& event) override;
    void fields(engine::Fields& f) override;

private:
    std::vector<engine::Ref<engine::Object>> listItem_;
    engine::Ref<engine::Object> center_;
    float redius_ = 1, baseAngle_ = 0;
    engine::Vector2 startPos_;
};

}
