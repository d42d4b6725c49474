#pragma once
#include "engine/widgets/Graphic.h"

namespace Common::UI {

// Slants every letter of the text beside it.
class TextSheer : public engine::MeshEffect {
public:
    void changeMesh(std::vector<engine::UiVertex>& triangles) override;
    void fields(engine::Fields& f) override;

private:
    float x_ = 1, y_ = 1; // pixels: the upper edge to the right, the left edge upwards
};

}
