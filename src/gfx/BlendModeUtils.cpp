/*
 * Tells light-like materials from solid ones by their shader's queue, and switches a material to a
 * blend mode by writing its tag, depth writing, keywords and queue from one table row.
 */
#include "gfx/BlendModeUtils.h"
#include "engine/drawing/Material.h"

bool Fx::BlendModeUtils::isLight(const engine::Material& material) {
    constexpr int LastSolidQueue = 2500;
    return material.shader() && material.shader()->queue() > LastSolidQueue; // a fade changes the material's own
}

void Fx::BlendModeUtils::setBlendMode(engine::Material& material, Mode blendMode) {
    // Mode is the index, so the rows must keep the order of the enum.
    static constexpr struct {
        const char* type;
        int depthWrite, queue;
        const char* keyword;
    } modes[] = {{"Opaque", 1, 2000, ""},
                 {"TransparentCutout", 1, 2450, "_ALPHATEST_ON"},
                 {"Transparent", 0, 3000, "_ALPHABLEND_ON"},
                 {"Transparent", 0, 3000, "_ALPHAPREMULTIPLY_ON"}};
    if (blendMode < Mode::Opaque || blendMode > Mode::Transparent) return;
    const auto& mode = modes[int(blendMode)];
    material.setTag("RenderType", mode.type);
    material.setInteger("_ZWrite", mode.depthWrite);
    // Keywords of the former mode are switched off here too; the empty one of Opaque matches none.
    for (const char* keyword : {"_ALPHATEST_ON", "_ALPHABLEND_ON", "_ALPHAPREMULTIPLY_ON"})
        material.setKeyword(keyword, std::string_view(mode.keyword) == keyword);
    material.setQueue(mode.queue);
}
