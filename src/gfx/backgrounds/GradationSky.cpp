/*
 * Builds a whole sphere whose texture coordinate follows the height of a point rather than its
 * angle.
 */
#include "gfx/backgrounds/GradationSky.h"
#include <cmath>

COMPONENT(Common::Fx::GradationSky::Root)

namespace Common::Fx::GradationSky {

void MeshBuilderBG::rebuild(int divThetaCnt, int divPhiCnt, engine::Material* mat) {
    mat_ = mat;
    // The sine is the height: the lower pole gets 0, the horizon 0.5, 30 degrees above it 0.75,
    // the upper pole 1.
    build(divThetaCnt, divPhiCnt, -1.5707964f, 1.5707964f, false,
          [](const Point& p) { return engine::Vector2{std::sin(p.phi) * 0.5f + 0.5f, 0}; });
}

void Root::rebuild() {
    meshBldrBG_.rebuild(divThetaCnt_, divPhiCnt_, mat_);
    show({&meshBldrBG_, &meshBldrExBounds_});
}

void Root::fields(engine::Fields& f) {
    f("mat_", mat_);
    f("divThetaCnt_", divThetaCnt_);
    f("divPhiCnt_", divPhiCnt_);
}

}
