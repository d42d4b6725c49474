#pragma once
#include "ui/controls/DragMove.h"

namespace UI {
class UIRawImageEx;
}
namespace engine {
class GridLayout;
class Texture;
}

// A board of tiles. One that is dropped on another changes places with it.
namespace Scenario::MiniGame::DragPuzzle::DragMove {

class Elem : public Common::UI::DragMove::ElemBase {
public:
    int Index = 0; // its own cell
    engine::Vector2 InitPosition;
    ::UI::UIRawImageEx* Image() const { return image_; }
    void setupParam(int index, engine::Vector2 position, engine::Rect part, engine::Texture* texture);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::UIRawImageEx> image_;
};

// Cells are counted by rows, from the upper left.
class Manager : public Common::UI::DragMove::ManagerBase {
public:
    enum class Direction { Top, Right, Bottom, Left };

    std::function<bool(Elem* current, Elem* target)> DragOutCheckCallback; // none: all may change places
    std::function<void(const std::vector<Elem*>& tiles)> DragEndPieceCallback;

    // As many columns and rows as cells fit into the area, and the parts of a picture that they show.
    void setupManager(engine::Canvas* canvas, engine::Vector2 area, const engine::GridLayout& grid);
    void setupElement(engine::Texture* texture);

    Elem* getElem(int cell) const;          // null: there is no such cell
    int getSlotIdx(const Elem* elem) const; // -1: it isn't on the board
    Elem* getFacingElem(const Elem* elem, Direction direction) const;
    static Direction convEnterDirection(Direction exit); // the side by which one comes into the next tile

    void elemArrange(bool isImmediate); // each into its own cell
    void elemShuffle(const std::vector<int>& excluded, bool isImmediate);

    void dragEnd(Common::UI::DragMove::ElemBase* elem, engine::Vector2 dropPosition) override;

private:
    std::vector<Elem*> tiles() const;
    int width_ = 0, height_ = 0;
};

}
