#pragma once
#include "ui/shapes/Shape.h"

namespace engine {
enum class TextAlignment;
}

namespace Common::UI::Unit {

// A rectangle with cut corners. It can be filled in part, from the side or corner that the anchor names.
class Octagon : public Shape {
public:
    float CornerSize() const { return cornerSize_; }
    float FillRate() const { return fillRate_; }
    int FillAnchor() const { return int(fillAnchor_); } // 0 upper left … 8 lower right
    void setCornerSize(float size) { change(cornerSize_, size); }
    void setFillRate(float rate) { change(fillRate_, rate); }
    void setFillAnchor(engine::TextAlignment anchor) { change(fillAnchor_, float(int(anchor)) + 0.5f); }

    void fields(engine::Fields& f) override;

protected:
    void fillMesh(engine::MeshFill& fill) override;

private:
    float cornerSize_ = 4, fillRate_ = 1;
    float fillAnchor_ = 4.5f; // its number and a half, so that clips can change it
};

}
