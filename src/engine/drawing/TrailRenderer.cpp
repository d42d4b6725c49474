/*
 * Builds the streaks behind moving objects and draws them as bands of triangles. `enabled` and
 * `disabled` keep the list `running`; in the layout phase `stepAll` moves on the points of each
 * trail in it and destroys objects whose streak is over. `draw` passes the points to `drawBand`,
 * which knows nothing of trails and can draw any band.
 */
#include "engine/drawing/TrailRenderer.h"
#include "engine/Object.h"
#include "engine/Time.h"
#include "engine/Transform.h"
#include "engine/World.h"
#include <cmath>

namespace engine {

COMPONENT(TrailRenderer)

static World::System trails{Phase::Layout, [] { TrailRenderer::stepAll(Time::delta()); }};

static std::vector<TrailRenderer*> running;

TrailRenderer::TrailRenderer() { setSharedMaterial(Material::named("Engine/Sprite")); }

void TrailRenderer::fields(Fields& f) {
    Renderer::fields(f);
    f("lifetime", lifetime);
    f("minDistance", minDistance);
    f("width", width);
    f("widthCurve", widthCurve);
    f("colours", colours);
    f("facing", facing);
    f("nearest", nearest);
    f("emitting", emitting);
    f("autodestruct", autodestruct);
}

void TrailRenderer::clear() {
    trail.clear();
    moved_ = false;
}

void TrailRenderer::enabled() {
    running.push_back(this);
    clear();
}

void TrailRenderer::disabled() {
    std::erase(running, this);
    clear();
}

// The points stay at their world places while the object moves on, so no box fixed to it would
// hold them.
Bounds TrailRenderer::localBounds() const { return {{}, {INFINITY, INFINITY, INFINITY}}; }

void TrailRenderer::draw(int, const Material::Space& space, Material& material) {
    static std::vector<Vector3> places;
    places.clear();
    for (const auto& point : trail.points()) places.push_back(point.position);
    const Vector3 forward = transform()->forward();
    drawBand({.points = places,
              .width = width,
              .widthCurve = widthCurve,
              .colours = colours,
              .towards = facing == Facing::Object ? &forward : nullptr,
              .nearest = nearest},
             space, material);
}

void drawBand(const Band& band, const Material::Space& space, Material& material) {
    const auto& points = band.points;
    // Needs at least two points, as `last` is a divisor below. For trails `isShown` demands them.
    const size_t last = points.size() - 1;
    static std::vector<Vector3> sides;
    sides.resize(points.size());
    for (size_t i = 0; i <= last; ++i) {
        // From the neighbour before to the one after, so that the two pieces meeting here share an
        // edge. An end point stands in for its missing neighbour.
        const Vector3 along = points[std::min(i + 1, last)] - points[i ? i - 1 : 0];
        const Vector3 towards = band.towards ? *band.towards : space.camera - points[i];
        sides[i] = cross(along, towards).normalized() *
                   (band.width * band.widthCurve.evaluate(1 - float(i) / float(last)) / 2);
    }
    static std::vector<gpu::Vertex> vertices;
    vertices.clear();
    for (size_t i = 0; i < last; ++i) {
        // Two triangles a piece: three points make two pieces and 12 vertices.
        for (const auto& [k, side] : {std::pair(0, -1), {0, 1}, {1, 1}, {1, 1}, {1, -1}, {0, -1}}) {
            const size_t at = i + size_t(k);
            const float part = 1 - float(at) / float(last); // from the present place to the end
            const Vector3 corner = points[at] + sides[at] * float(side);
            Colour colour = band.colours.evaluate(part);
            colour.a *= band.alpha;
            // With `nearest` 2, the factor is 0 at 2 m, 0.5 at 3 m and 1 from 4 m on.
            if (band.nearest > 0) colour.a *= clamp01((space.camera - points[at]).length() / band.nearest - 1);
            vertices.push_back({corner.x, corner.y, corner.z, Colour32(colour).packed(), part, side < 0 ? 0.f : 1.f});
        }
    }
    static const Matrix4 one;
    Material::Space world = space;
    // The points are world places already; the object's matrix would move them twice.
    world.model = &one;
    material.eachPass(world, [&] { gpu::drawVertices(vertices.data(), int(vertices.size())); });
}

void TrailRenderer::stepAll(float delta) {
    for (TrailRenderer* each : running) {
        each->trail.step(delta, each->lifetime, each->transform()->position(), each->minDistance, each->emitting);
        // Stays set until `clear`, so a trail that has only begun isn't taken for one that is
        // gone.
        each->moved_ |= each->trail.points().size() > 2;
        // Once it has left a streak and that is gone.
        if (each->autodestruct && each->moved_ && each->trail.points().size() <= 2) destroy(each->object());
    }
}

}
