#pragma once
#include "engine/drawing/Gpu.h"
#include "engine/widgets/TextLayout.h"
#include <string_view>
#include <vector>

namespace engine {

// Coloured and textured triangles in drawing order; what shares a texture is drawn in one call.
class DrawList {
public:
    struct Part {
        gpu::Texture texture; // 0 = the glyph atlas, which also holds plain white
        bool blend;
        int first, count;
    };
    std::vector<gpu::Vertex> vertices;
    std::vector<Part> parts;

    bool empty() const { return vertices.empty(); }
    void clear() { vertices.clear(), parts.clear(); }
    // Room for `count` vertices, which the caller fills.
    gpu::Vertex* add(gpu::Texture texture, bool blend, int count);
    // `matrix` leads to clip space, columns one after another.
    void draw(const float matrix[16]) const;
};

}
