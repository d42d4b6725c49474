/*
 * Builds two kinds of sky mesh from settings: squares scattered in a box, and a section of a
 * sphere. In both, rebuild() of the component passes its form and material to a builder, which
 * fills the mesh data, and then hands that builder to show() together with a second one. The
 * scattered squares depend on a seed that is drawn once per component, so a later rebuild with the
 * same form gives the same picture.
 */
#include "gfx/backgrounds/CloudSky.h"
#include "engine/Time.h"
#include "math/Xorshift.h"
#include <cmath>

COMPONENT(Common::Fx::CloudSky::Colony)
COMPONENT(Common::Fx::CloudSky::SphericalBG)

namespace Common::Fx::CloudSky {

using engine::Vector3;

void MeshBuilderColony::rebuild(const Form& form, engine::Material* mat) {
    vert_.clear();
    uv_[0].clear();
    uv_[1].clear();
    col_.clear();
    idx_.clear();
    mat_ = mat;
    PMath::Xorshift random(rndSeed_);
    const auto [width, height] = form.size;
    const float cellWidth = 1 / float(form.uvDivX), cellHeight = 1 / float(form.uvDivY);
    for (int i = 0; i < form.particleCnt; i++) {
        const float x = random.range(-1.f, 1.f);
        const float y = random.range(-1.f, 1.f);
        const float z = random.range(-1.f, 1.f);
        const Vector3 centre = form.range * Vector3{x, y, z};
        const float u = float(random.range(0, form.uvDivX - 1)) * cellWidth;
        const float v = float(random.range(0, form.uvDivY - 1)) * cellHeight;
        // Rises from square to square, as the random part stays below one step: square 3 of 30
        // with 0.4 gets 3.4 / 30, about 0.113.
        const float own = (float(i) + random.range(0.f, 0.8f)) / float(form.particleCnt);
        vert_.insert(vert_.end(), {centre + Vector3{-width, -height}, centre + Vector3{width, -height},
                                   centre + Vector3{width, height}, centre + Vector3{-width, height}});
        uv_[0].insert(uv_[0].end(), {{u, v}, {u + cellWidth, v}, {u + cellWidth, v + cellHeight}, {u, v + cellHeight}});
        uv_[1].insert(uv_[1].end(), 4, {own, 0});
        col_.insert(col_.end(), 4, form.color);
        // Two triangles share the diagonal from corner 1 to corner 3. Square 2 starts at vertex 8
        // and gives 8, 9, 11 and 9, 10, 11.
        for (int corner : {0, 1, 3, 1, 2, 3}) idx_.push_back(4 * i + corner);
    }
}

static uint32_t made_g = 0; // no two of a frame look alike

void Colony::rebuild() {
    if (!meshBldrColony_) meshBldrColony_.emplace(uint32_t(engine::Time::frame()) + made_g++);
    // A copy, so that the queue set below doesn't change the source material, which others may
    // use.
    mat_ = srcMat_ ? new engine::Material(*srcMat_) : nullptr;
    if (mat_) mat_->setQueue(renderQueue_);
    meshBldrColony_->rebuild(form_, mat_);
    show({&*meshBldrColony_, &meshBldrExBounds_});
}

void Colony::fields(engine::Fields& f) {
    f("srcMat_", srcMat_);
    f("col_", form_.color);
    f("particleCnt_", form_.particleCnt);
    f("uvDivX_", form_.uvDivX);
    f("uvDivY_", form_.uvDivY);
    f("size_", form_.size);
    f("range_", form_.range);
    f("renderQueue_", renderQueue_);
}

void MeshBuilderSphericalBG::rebuild(const Form& form, engine::Material* mat) {
    mat_ = mat;
    if (form.uvType == UVType::PolarCoord) {
        build(form.divThetaCnt, form.divPhiCnt, form.minPhi, form.maxPhi, true, [&](const Point& p) {
            return engine::Vector2{float(p.column) / float(form.divThetaCnt), float(p.row) / float(form.divPhiCnt)};
        });
        return;
    }
    // The ring that lies next to the horizon gets the widest circle, a pole its centre.
    const float nearest = form.maxPhi < 0 ? form.maxPhi : std::max(form.minPhi, 0.f), quarter = 1.5707964f;
    // With a section from the lower pole to the horizon, a ring at −45 degrees gets the radius
    // 0.707 from above or 0.5 with even rings; a uvSwing of 0.5 gives 0.604. A radius of 1 reaches
    // the texture's edge, as 1 * 0.5 + 0.5 = 1.
    build(form.divThetaCnt, form.divPhiCnt, form.minPhi, form.maxPhi, false, [&](const Point& p) {
        const float fromAbove = std::cos(p.phi) / std::cos(nearest);
        const float even = (quarter - std::abs(p.phi)) / (quarter - std::abs(nearest));
        const float radius = engine::lerp(fromAbove, even, form.uvSwing);
        return engine::Vector2{radius * std::cos(p.theta) * 0.5f + 0.5f, radius * std::sin(p.theta) * 0.5f + 0.5f};
    });
}

void SphericalBG::rebuild() {
    meshBldrBG_.rebuild(form_, mat_);
    show({&meshBldrBG_, &meshBldrExBounds_});
}

void SphericalBG::fields(engine::Fields& f) {
    f("mat_", mat_);
    f("divThetaCnt_", form_.divThetaCnt);
    f("divPhiCnt_", form_.divPhiCnt);
    f("minPhi_", form_.minPhi);
    f("maxPhi_", form_.maxPhi);
    f("uvType_", form_.uvType);
    f("uvSwing_", form_.uvSwing);
}

}
