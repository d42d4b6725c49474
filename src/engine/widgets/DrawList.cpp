#include "engine/widgets/DrawList.h"
#include "engine/drawing/ShaderText.h"
#include "engine/widgets/GlyphAtlas.h"

namespace engine {

gpu::Vertex* DrawList::add(gpu::Texture texture, bool blend, int count) {
    if (parts.empty() || parts.back().texture != texture || parts.back().blend != blend)
        parts.push_back({texture, blend, int(vertices.size()), 0});
    parts.back().count += count;
    vertices.resize(vertices.size() + size_t(count));
    return &vertices[vertices.size() - size_t(count)];
}

void DrawList::draw(const float matrix[16]) const {
    if (empty() || !gpu::open()) return;
    struct Plain {
        gpu::Program program = 0;
        int matrix = -1, model = -1, texture = -1, scale = -1, colour = -1;
    };
    static Plain plain;
    if (!plain.program) {
        ShaderText text = ShaderText::read(builtinShaders().front());
        std::string log;
        plain.program = gpu::compile(text.code(text.passes[0], true, {}), text.code(text.passes[0], false, {}), log);
        for (const gpu::Uniform& uniform : gpu::uniformsOf(plain.program)) {
            if (uniform.name == "uViewProjection") plain.matrix = uniform.location;
            if (uniform.name == "uModel") plain.model = uniform.location;
            if (uniform.name == "_MainTex") plain.texture = uniform.location;
            if (uniform.name == "_MainTex_ST") plain.scale = uniform.location;
            if (uniform.name == "_Color") plain.colour = uniform.location;
        }
    }
    static constexpr float ONE[16] = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1}, WHITE[4] = {1, 1, 1, 1},
                           WHOLE[4] = {1, 1, 0, 0};
    gpu::use(plain.program);
    gpu::set(plain.matrix, gpu::Kind::Matrix, matrix);
    gpu::set(plain.model, gpu::Kind::Matrix, ONE);
    gpu::set(plain.scale, gpu::Kind::Vector4, WHOLE);
    gpu::set(plain.colour, gpu::Kind::Vector4, WHITE);
    gpu::State state;
    state.depth = gpu::Compare::Always;
    state.depthWrite = false;
    state.cull = 0;
    for (const Part& part : parts) {
        state.blendSource = part.blend ? 5 : 1;
        state.blendTarget = part.blend ? 10 : 0;
        gpu::setState(state);
        gpu::bindTexture(plain.texture, 0, part.texture ? part.texture : GlyphAtlas::instance().texture());
        gpu::drawVertices(&vertices[size_t(part.first)], part.count);
    }
}

}
