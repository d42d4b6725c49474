/*
 * Keeps a band of points behind a moving object, cut to a fixed length. stepAll() runs in the
 * layout phase and moves each enabled trail on: step() fades it, adds points at the front and cuts
 * the far end, and draw() hands the points to drawBand(). Enabling starts a trail afresh.
 */
#include "engine/drawing/RibbonTrail.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "engine/drawing/TrailRenderer.h"
#include <cmath>

namespace engine {

COMPONENT(RibbonTrail)

static World::System ribbons{Phase::Layout, [] { RibbonTrail::stepAll(Time::delta()); }};

static std::vector<RibbonTrail*> flying;

RibbonTrail::RibbonTrail() { setSharedMaterial(Material::named("Engine/Sprite")); }

void RibbonTrail::fields(Fields& f) {
    Renderer::fields(f);
    f("length", length);
    f("segments", segments);
    f("width", width);
    f("widthCurve", widthCurve);
    f("colours", colours);
    f("fadeTime", fadeTime_);
    f("nearest", nearest);
}

void RibbonTrail::restart() {
    points_.clear();
    alpha_ = 1;
    fades_ = false;
}

void RibbonTrail::fade() { fades_ = true; }

void RibbonTrail::enabled() {
    flying.push_back(this);
    restart();
}

void RibbonTrail::disabled() { std::erase(flying, this); }

Bounds RibbonTrail::localBounds() const { return {{}, {INFINITY, INFINITY, INFINITY}}; }

void RibbonTrail::step(float delta) {
    // With a fade time of 0.3 s, a frame of 0.1 s takes a third. A time of 0 ends it at once.
    if (fades_) alpha_ = fadeTime_ > 0 ? std::max(0.f, alpha_ - delta / fadeTime_) : 0;
    // The last point is the present place. What lies a whole segment behind it stays.
    const Vector3 here = transform()->position();
    const float segment = length / float(std::max(1, segments));
    if (points_.size() < 2) {
        points_.push_back(here);
    } else {
        points_.back() = here;
        for (int i = 0; i < segments; ++i) { // it may fly several of them in a frame
            const Vector3 before = points_[points_.size() - 2];
            const float gone = distance(before, here);
            if (gone <= segment) break;
            // With segments of 0.25 m and 0.6 m flown, points are set at 0.25 and 0.5, and the
            // last stays at 0.6.
            points_.back() = lerp(before, here, segment / gone);
            points_.push_back(here);
        }
    }
    // What is too long goes from the other end, little by little.
    float rest = length;
    for (size_t i = points_.size() - 1; i > 0; --i) {
        const float part = distance(points_[i], points_[i - 1]);
        if (part < rest) {
            rest -= part;
            continue;
        }
        // The length ends within this part: with 0.1 m left of 0.25 the older point moves to 0.4
        // of the way, and all before it go.
        points_[i - 1] = lerp(points_[i], points_[i - 1], part > 0 ? rest / part : 0);
        points_.erase(points_.begin(), points_.begin() + ptrdiff_t(i) - 1);
        break;
    }
}

void RibbonTrail::draw(int, const Material::Space& space, Material& material) {
    drawBand({points_, width, widthCurve, colours, nullptr, alpha_, nearest}, space, material);
}

void RibbonTrail::stepAll(float delta) {
    for (RibbonTrail* each : flying) each->step(delta);
}

}
