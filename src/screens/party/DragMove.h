#pragma once
#include "ui/controls/DragMove.h"

namespace Pages::Frame::PartyTop {

// A member of a party that the player drags over another one.
class DragMoveObject : public Common::UI::DragMove::ElemBase {};

// Where the members stand. While one is over another, the two change places at once.
class DragMoveManager : public Common::UI::DragMove::ManagerBase {
public:
    std::function<bool(DragMoveObject* current, DragMoveObject* target)> ExchangeCheckCallback; // none: all may

    void moveDragElem(Common::UI::DragMove::ElemBase* elem, engine::Vector2 dragEndLocalPos) override;
};

}
