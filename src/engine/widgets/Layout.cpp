#include "engine/widgets/Layout.h"
#include "engine/Object.h"
#include "engine/RectTransform.h"
#include "engine/World.h"
#include <cmath>

namespace engine {

COMPONENT(GridLayout)
COMPONENT(AspectFitter)

// Cells that were switched on, and parents that have grown, tell nobody.
static const World::System layouts{Phase::Layout,
                                   [] {
                                       for (auto* type : {&typeid(GridLayout), &typeid(AspectFitter)}) {
                                           for (Component* c : Object::findComponents(*type)) {
                                               if (auto* grid = dynamic_cast<GridLayout*>(c)) grid->arrange();
                                               if (auto* fitter = dynamic_cast<AspectFitter*>(c)) fitter->fit();
                                           }
                                       }
                                   },
                                   -1};

void GridLayout::setCellSize(Vector2 size) {
    if (size.x == cellSize_.x && size.y == cellSize_.y) return;
    cellSize_ = size;
    arrange();
}
void GridLayout::setSpacing(Vector2 spacing) {
    spacing_ = spacing;
    arrange();
}

int GridLayout::columns() const {
    if (columns_ > 0) return columns_;
    float room = object()->rect()->size().x - padding_.x - padding_.z + spacing_.x + 0.001f;
    return std::max(1, int(room / std::max(1.f, cellSize_.x + spacing_.x)));
}

void GridLayout::arrange() {
    if (arranging_ || !object() || !object()->rect() || !isEnabled()) return;
    arranging_ = true;
    int across = columns(), i = 0;
    for (Transform* child : std::vector(transform()->children())) {
        RectTransform* rect = child->asRect();
        if (!rect || !child->object()->isActive() || child->object()->isDying()) continue;
        rect->setAnchors({0, 1}, {0, 1});
        rect->setSizeDelta(cellSize_);
        Vector2 corner{padding_.x + float(i % across) * (cellSize_.x + spacing_.x),
                       -padding_.w - float(i / across) * (cellSize_.y + spacing_.y)};
        rect->setAnchoredPosition(corner + Vector2{rect->pivot().x, rect->pivot().y - 1} * cellSize_);
        ++i;
    }
    arranging_ = false;
}

void GridLayout::fields(Fields& f) {
    f("cellSize", cellSize_);
    f("spacing", spacing_);
    f("padding", padding_);
    f("columns", columns_);
}

void AspectFitter::setMode(Mode mode) {
    aspectMode_ = mode;
    fit();
}
void AspectFitter::setRatio(float ratio) {
    aspectRatio_ = ratio;
    fit();
}

void AspectFitter::fit() {
    RectTransform* rect = object() ? object()->rect() : nullptr;
    if (!rect || aspectRatio_ <= 0 || aspectMode_ == Mode::None || !isEnabled()) return;
    if (aspectMode_ == Mode::WidthControlsHeight) return rect->setHeight(rect->size().x / aspectRatio_);
    if (aspectMode_ == Mode::HeightControlsWidth) return rect->setWidth(rect->size().y * aspectRatio_);
    RectTransform* parent = transform()->parent() ? transform()->parent()->asRect() : nullptr;
    if (!parent || parent->size().y <= 0) return;
    Vector2 room = parent->size();
    bool byHeight = (room.y * aspectRatio_ < room.x) == (aspectMode_ == Mode::FitInParent);
    rect->setAnchors({0, 0}, {1, 1});
    rect->setAnchoredPosition({});
    rect->setSize(byHeight ? Vector2{room.y * aspectRatio_, room.y} : Vector2{room.x, room.x / aspectRatio_});
}

void AspectFitter::fields(Fields& f) {
    f("aspectMode", aspectMode_);
    f("aspectRatio", aspectRatio_);
}

}
