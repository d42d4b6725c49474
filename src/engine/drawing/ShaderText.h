#pragma once
#include "engine/drawing/Gpu.h"
#include <numbers>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// What a shader file says. A line is a statement, `#` begins a comment; the code of a pass is GLSL.
//
//   shader Hvc/Common/Example          # a name that ends in * stands for all that begin so
//   queue 3000                         # 2000 solid, 2450 cut out, 3000 see-through
//   texture _MainTex white             # white, black, grey, normal, clear: what stands in for no texture
//   colour _Color 1 1 1 1
//   vector _Range 0 1 0 0
//   number _Power 0.5
//   integer _BlendSrc 5
//   matrix _Turn
//   keywords _CLIP _NOISE              # on a material that enables one, the code sees it defined
//   fragment                           # before the first pass: functions for the fragments of all
//   end
//   pass
//     unless _CLIP                     # with one of these keywords the pass draws nothing
//     blend 5 10                       # factors, or integer properties
//     operation 0
//     depth test 4 write 1             # 1 never, 2 less, 3 equal, 4 less or equal ... 8 always
//     cull 2                           # 0 both sides, 1 front faces, 2 back faces
//     mask 15
//     offset 0 0
//   vertex                             # may be left out: then the usual one, with vUv and vColour
//   fragment
//   end
struct ShaderText {
    struct Property {
        std::string name;
        gpu::Kind kind = gpu::Kind::Float;
        bool colour = false;
        float value[4] = {0, 0, 0, 0};
        std::string texture;
    };
    // A number, or the name of the integer property that holds it.
    struct Setting {
        float number = 0;
        std::string property;
    };
    struct Pass {
        std::string name;
        Setting blendSource{1, {}}, blendTarget{0, {}}, operation{0, {}}, depthTest{4, {}}, depthWrite{1, {}},
            cull{2, {}}, mask{15, {}}, offsetFactor, offsetUnits;
        std::string vertex, fragment;
        std::vector<std::string> unless;
    };

    // In seconds. Floats grow too coarse, so `_SceneTime` begins anew then; a shader reads it as `_SceneRound`.
    static constexpr double SceneRound = 1200 * std::numbers::pi;

    std::string name;
    bool forPrefix = false;
    int queue = 2000;
    std::vector<Property> properties;
    std::vector<std::string> keywords;
    std::string functions; // for the fragments of all passes
    std::vector<Pass> passes;

    // Throws std::runtime_error that names the line.
    static ShaderText read(std::string_view text);
    // The whole source of one stage: version, the engine's uniforms, this shader's properties and the keywords.
    std::string code(const Pass& pass, bool vertex, const std::vector<std::string>& defined) const;
};

// The shaders that the engine itself needs, in the form above.
const std::vector<std::string_view>& builtinShaders();

}
