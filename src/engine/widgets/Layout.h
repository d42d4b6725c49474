#pragma once
#include "engine/Component.h"
#include "engine/Math.h"

namespace engine {

// Places the children of a rectangle in cells of one size, from the upper left.
class GridLayout : public Component {
public:
    Vector2 cellSize() const { return cellSize_; }
    void setCellSize(Vector2 size);
    void setSpacing(Vector2 spacing);
    int columns() const; // as many as fit, unless told otherwise
    void arrange();      // happens by itself before drawing, and when children come or go

    void enabled() override { arrange(); }
    void childrenChanged() override { arrange(); }
    void animationApplied() override { arrange(); }
    void fields(Fields& f) override;

private:
    Vector2 cellSize_{100, 100}, spacing_;
    Vector4 padding_; // left, bottom, right, top
    int columns_ = 0;
    bool arranging_ = false;
};

// Keeps a rectangle's proportions.
class AspectFitter : public Component {
public:
    enum class Mode { None, WidthControlsHeight, HeightControlsWidth, FitInParent, EnvelopeParent };
    void setMode(Mode mode);
    void setRatio(float ratio);
    void fit();

    void enabled() override { fit(); }
    void parentChanged() override { fit(); }
    void animationApplied() override { fit(); }
    void fields(Fields& f) override;

private:
    Mode aspectMode_ = Mode::None;
    float aspectRatio_ = 1;
};
ENUM_NAMES(AspectFitter::Mode, {"None", 0}, {"WidthControlsHeight", 1}, {"HeightControlsWidth", 2}, {"FitInParent", 3},
           {"EnvelopeParent", 4})

}
