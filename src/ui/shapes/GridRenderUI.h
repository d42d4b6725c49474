#pragma once
#include "engine/widgets/Graphic.h"

namespace Commmon::Grid {

// A square grid of lines around the rectangle's pivot.
class RenderUI : public engine::Graphic {
public:
    float GridSize() const { return gridSize_; }
    int GridCount() const { return gridCount_; }
    float Thickness() const { return thickness_; }
    void reset(float size, int count, float thickness, engine::Colour colour);
    void reset(float size, int count) { gridSize_ = size, gridCount_ = count; } // seen when it is drawn anew
    void reset(int count) { gridCount_ = count; }

    void fields(engine::Fields& f) override;

protected:
    void fillMesh(engine::MeshFill& fill) override;

private:
    float gridSize_ = 50; // between two lines
    int gridCount_ = 10;  // cells on a side
    float thickness_ = 2;
};

}
