#include "screens/minigames/puzzle/DragMove.h"
#include "engine/Random.h"
#include "engine/RectTransform.h"
#include "engine/widgets/Layout.h"
#include "ui/UIImageEx.h"

COMPONENT(Scenario::MiniGame::DragPuzzle::DragMove::Elem)
COMPONENT(Scenario::MiniGame::DragPuzzle::DragMove::Manager)

namespace Scenario::MiniGame::DragPuzzle::DragMove {

using engine::Vector2;

void Elem::fields(engine::Fields& f) {
    ElemBase::fields(f);
    f("image_", image_);
}
void Elem::setupParam(int index, Vector2 position, engine::Rect part, engine::Texture* texture) {
    Index = index;
    InitPosition = position;
    if (!image_) return;
    image_->setUvRect(part);
    image_->setTexture(texture);
}

// --- cells

void Manager::setupManager(engine::Canvas* canvas, Vector2 area, const engine::GridLayout& grid) {
    setup(canvas);
    width_ = int(area.x / grid.cellSize().x);
    height_ = int(area.y / grid.cellSize().y);
}

void Manager::setupElement(engine::Texture* texture) {
    const int cells = std::min(ElemCount(), width_ * height_);
    for (int i = 0; i < cells; ++i) {
        const float w = 1 / float(width_), h = 1 / float(height_);
        const engine::Rect part{float(i % width_) * w, 1 - float(i / width_ + 1) * h, w, h};
        const engine::Rect& place = slotList_[size_t(i)].rect;
        getElem(i)->setupParam(i, {place.x, place.y}, part, texture);
    }
}

Elem* Manager::getElem(int cell) const {
    return cell >= 0 && cell < ElemCount() ? static_cast<Elem*>(slotList_[size_t(cell)].elem.get()) : nullptr;
}
int Manager::getSlotIdx(const Elem* elem) const {
    for (int i = 0; i < ElemCount(); ++i)
        if (getElem(i) == elem) return i;
    return -1;
}

Elem* Manager::getFacingElem(const Elem* elem, Direction direction) const {
    const int cell = getSlotIdx(elem);
    if (cell < 0 || width_ == 0) return nullptr;
    const int column = cell % width_;
    switch (direction) {
    case Direction::Top: return getElem(cell - width_);
    case Direction::Right: return column + 1 < width_ ? getElem(cell + 1) : nullptr;
    case Direction::Bottom: return getElem(cell + width_);
    case Direction::Left: return column > 0 ? getElem(cell - 1) : nullptr;
    }
    return nullptr;
}
Manager::Direction Manager::convEnterDirection(Direction exit) { return Direction((int(exit) + 2) % 4); }

std::vector<Elem*> Manager::tiles() const {
    std::vector<Elem*> all;
    for (int i = 0; i < ElemCount(); ++i) all.push_back(getElem(i));
    return all;
}

// --- moves

static void move(Elem& tile, Vector2 to, bool isImmediate) {
    isImmediate ? tile.forceMovePosition(to) : tile.setupMovePosition(to);
}

void Manager::elemArrange(bool isImmediate) {
    std::vector<Elem*> sorted = tiles();
    std::stable_sort(sorted.begin(), sorted.end(), [](Elem* a, Elem* b) { return a->Index < b->Index; });
    for (size_t i = 0; i < sorted.size(); ++i) {
        slotList_[i].elem = sorted[i];
        move(*sorted[i], sorted[i]->InitPosition, isImmediate);
    }
}

void Manager::elemShuffle(const std::vector<int>& excluded, bool isImmediate) {
    std::vector<size_t> cells;
    for (int i = 0; i < ElemCount(); ++i)
        if (std::find(excluded.begin(), excluded.end(), i) == excluded.end()) cells.push_back(size_t(i));
    std::vector<Elem*> drawn;
    std::vector<Vector2> places;
    for (size_t cell : cells) {
        drawn.push_back(getElem(int(cell)));
        places.push_back(drawn.back()->DestinationPosition());
    }
    for (size_t left = drawn.size(); left > 1; --left)
        std::swap(drawn[left - 1], drawn[size_t(engine::Random::range(0, int(left)))]);
    for (size_t i = 0; i < cells.size(); ++i) {
        slotList_[cells[i]].elem = drawn[i];
        move(*drawn[i], places[i], isImmediate);
    }
}

void Manager::dragEnd(Common::UI::DragMove::ElemBase* elem, Vector2 dropPosition) {
    ManagerBase::dragEnd(elem, dropPosition);
    const engine::RectTransform& rect = *elem->Target();
    const Vector2 at = rect.anchoredPosition() + rect.sizeDelta() / 2;
    Slot *current = nullptr, *target = nullptr;
    for (Slot& slot : slotList_)
        if (slot.elem == elem)
            current = &slot;
        else if (slot.rect.contains(at))
            target = &slot;
    if (!current || !target) return;
    auto *dragged = static_cast<Elem*>(elem), *other = static_cast<Elem*>(target->elem.get());
    if (DragOutCheckCallback && !DragOutCheckCallback(dragged, other)) return;
    other->setupMovePosition({current->rect.x, current->rect.y});
    dragged->setupMovePosition({target->rect.x, target->rect.y});
    std::swap(current->elem, target->elem);
    if (DragEndPieceCallback) DragEndPieceCallback(tiles());
}

}
