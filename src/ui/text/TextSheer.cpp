#include "ui/text/TextSheer.h"

namespace Common::UI {

COMPONENT(TextSheer)

void TextSheer::fields(engine::Fields& f) {
    f("x_", x_);
    f("y_", y_);
}

// Six vertices for each letter: upper left, upper right, lower right, and lower right, lower left, upper left.
void TextSheer::changeMesh(std::vector<engine::UiVertex>& triangles) {
    for (size_t i = 0; i < triangles.size(); ++i) {
        triangles[i].position.x += (i + 1) % 6 > 2 ? -x_ : x_;
        triangles[i].position.y += (i + 2) % 6 > 2 ? -y_ : y_;
    }
}

}
