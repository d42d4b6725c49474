#pragma once
#include "engine/Transform.h"
#include "ui/controls/DragMove.h"

namespace BattleUI::Builder::DragMove {

class Manager : public Common::UI::DragMove::ManagerBase {};

// An element of the display under the finger. It stays where it is dropped.
class Elem : public Common::UI::DragMove::ElemBase {
public:
    static constexpr int CORRECT_FRAME = 4; // a finger that only trembles moves nothing

    static engine::Vector2 usualScale(engine::Vector2 scale); // that counts at the edges

    void reset(engine::Transform* newParent); // none: its own; it stays in its place on the screen

    void setup(Common::UI::DragMove::ManagerBase* manager) override;
    void pointerClick(engine::PointerEvent& event) override;
    void beginDrag(engine::PointerEvent& event) override;
    void drag(engine::PointerEvent& event) override;
    void endDrag(engine::PointerEvent& event) override;
    void eachUpdate() override {}

protected:
    engine::Vector2 calcInsidePos(engine::Vector2 localPos, engine::Vector2 sizeDelta,
                                  engine::Vector2 scale) const override;

private:
    engine::Ref<engine::Transform> preElemParent_;
    std::optional<engine::PointerEvent> begin_; // a drag that doesn't move it yet
    int crrectFrame_ = 0;
};

}
