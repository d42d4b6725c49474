#pragma once
#include "engine/Component.h"
#include "engine/drawing/Mesh.h"

namespace Scenario::DebugView {

// Lines in one of the planes through the axes, or in all of space, to line things up.
class Grid : public engine::Component {
public:
    enum class Face { XY, ZX, YZ, XYZ };
    struct Look {
        float gridSize_ = 1; // between two lines
        int size_ = 10;      // cells to each side
        engine::Colour color_ = engine::Colour::white();
        Face face_ = Face::XY;
        bool back_ = true; // things hide it
        bool operator==(const Look&) const = default;
    } look;

    void refresh(float gridSize, int size) { look.gridSize_ = gridSize, look.size_ = size; }
    void refresh(engine::Colour colour) { look.color_ = colour; }
    void showGrid(engine::Mesh& mesh);

    void started() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    Look shown_;
    engine::Ref<engine::Mesh> mesh_;
};
ENUM_NAMES(Grid::Face, {"XY", 0}, {"ZX", 1}, {"YZ", 2}, {"XYZ", 3})

}
