/*
 * Builds particle fields as single meshes and feeds their drift to the material. setupCore()
 * scatters the resting points and show() hangs up the mesh and sets isSetup_, without which the
 * late updates do nothing. From then on the vertices stay untouched and only a few material
 * numbers change each frame. A field builds itself at its start if startPlay_ is set; otherwise
 * setup() has to be called, as GPUParticle does for its group.
 */
#include "gfx/effects/GPUParticle.h"
#include "engine/Random.h"
#include "engine/Time.h"
#include "engine/drawing/Renderer.h"
#include <algorithm>
#include <cmath>

COMPONENT(Common::GPUP::Dance)
COMPONENT(Common::GPUP::DanceGradation)
COMPONENT(Common::GPUP::Debris)
COMPONENT(Common::GPUP::GPUParticle)

namespace Common::GPUP {

using engine::Vector2;
using engine::Vector3;

namespace {

// Brings a value into the range from 0 up to length, negative ones too: wrapped(-1, 8) is -1 + 8 =
// 7. The length must not be 0.
float wrapped(float value, float length) { return value - std::floor(value / length) * length; }

struct Ids {
    engine::Property range{"_Range"}, rangeR{"_RangeR"}, size{"_Size"}, moveTotal{"_MoveTotal"}, move{"_Move"},
        flutter{"_Flutter"};
};
// Built at the first call and shared by all fields, so the names are looked up once.
const Ids& ids() {
    static const Ids ids;
    return ids;
}

}

void Base::fields(engine::Fields& f) {
    f("startPlay_", startPlay_);
    f("renderer_", renderer_);
}

void Base::started() {
    if (startPlay_) setupCore();
}

std::vector<Vector3> Base::restPoints(int count, int perParticle, float range) const {
    std::vector<Vector3> points;
    points.reserve(size_t(count * perParticle));
    for (int i = 0; i < count; i++) {
        const float x = engine::Random::range(-range, range);
        const float y = engine::Random::range(-range, range);
        const float z = engine::Random::range(-range, range);
        // All vertices of one particle get the same point; their uvs tell them apart.
        points.insert(points.end(), size_t(perParticle), {x, y, z});
    }
    return points;
}

engine::Ref<engine::Mesh> Base::show(const char* name, const std::vector<Vector3>& vertices,
                                     const std::vector<Vector2>& uvs) {
    engine::Ref<engine::Mesh> mesh = new engine::Mesh(name);
    mesh->setPositions(vertices);
    mesh->setUv(std::span<const Vector2>(uvs));
    // The mesh has no indices or bounds yet; the callers add them to the one returned.
    object()->getOrAdd<engine::MeshFilter>()->setSharedMesh(mesh);
    isSetup_ = true;
    return mesh;
}

namespace {
const engine::Bounds Everywhere{{}, Vector3::one() * 5e7f}; // they drift wherever the camera is
}

// --- squares

void DanceBase::fields(engine::Fields& f) {
    Base::fields(f);
    f("count_", count_);
    f("size_", size_);
    f("range_", range_);
    f("flutter_", flutter_);
    f("direction_", direction_);
}

void DanceBase::setupCore() {
    // The upper limit gives 16000 * 4 = 64000 vertices, which still fit 16-bit indices.
    const int count = std::clamp(count_, COUNT_MIN, COUNT_MAX);
    std::vector<Vector2> uvs;
    std::vector<int> triangles;
    for (int i = 0; i < count; i++) {
        uvs.insert(uvs.end(), {{0, 0}, {1, 0}, {0, 1}, {1, 1}});
        // Two triangles share the edge between corners 1 and 2. Square 1 gets 4, 5, 6 and 6, 5, 7.
        for (int corner : {0, 1, 2, 2, 1, 3}) triangles.push_back(4 * i + corner);
    }
    const auto mesh = show("dance", restPoints(count, 4, range_), uvs);
    mesh->setTriangles(triangles, 0, false);
    mesh->setBounds(Everywhere);
}

void DanceBase::eachLateUpdate() {
    engine::Material* material = isSetup_ && renderer_ ? renderer_->material() : nullptr;
    if (!material) return;
    material->setNumber(ids().range, range_);
    // range_ must not be 0, as this and the wrapping below divide by it.
    material->setNumber(ids().rangeR, 1 / range_);
    material->setNumber(ids().size, size_);
    material->setVector(ids().moveTotal, {move_.x, move_.y, move_.z, 0});
    material->setVector(ids().flutter, {flutter_.x, flutter_.y, flutter_.z, 0});
    // Advanced after it is sent, so the first frame shows the field at rest.
    move_ += direction_ * engine::Time::delta();
    // Wraps at the edge length of the cube, which reaches from -range_ to range_. With a range of
    // 4, a drift of 8.5 becomes 0.5, and the number stays small however long the field runs.
    for (int axis = 0; axis < 3; axis++) move_[axis] = wrapped(move_[axis], 2 * range_);
}

void Dance::fields(engine::Fields& f) {
    DanceBase::fields(f);
    f("overrideTexture_", overrideTexture_);
    f("overrideColor_", overrideColor_);
    f("overrideAlphaNear_", overrideAlphaNear_);
    f("overrideAlphaFar_", overrideAlphaFar_);
}

void Dance::setupCore() {
    // The base comes first, as it builds the mesh even when there is no material to override.
    DanceBase::setupCore();
    engine::Material* material = renderer_ ? renderer_->material() : nullptr;
    if (!material) return;
    // An unset texture leaves the material's own; the alphas and the colour below are replaced in
    // any case.
    if (overrideTexture_) material->setMainTexture(overrideTexture_);
    material->setNumber("_AlphaNear", overrideAlphaNear_);
    material->setNumber("_AlphaFar", overrideAlphaFar_);
    material->setColour(overrideColor_);
}

// --- streaks

void Debris::fields(engine::Fields& f) {
    Base::fields(f);
    f("count_", count_);
    f("range_", range_);
    f("speed_", speed_);
    f("overrideColor_", overrideColor_);
}

void Debris::setupCore() {
    const int count = std::clamp(count_, COUNT_MIN, COUNT_MAX);
    std::vector<Vector2> uvs;
    std::vector<engine::Colour> colours;
    std::vector<int> indices;
    for (int i = 0; i < count; i++) {
        uvs.insert(uvs.end(), {{1, 0}, {1, 0}, {0, 1}});
        // Only the middle vertex is opaque, so a streak fades out towards both ends.
        colours.insert(colours.end(), {{1, 1, 1, 0}, {1, 1, 1, 1}, {1, 1, 1, 0}});
        for (int vertex = 0; vertex < 3; vertex++) indices.push_back(3 * i + vertex);
    }
    const auto mesh = show("debris", restPoints(count, 3, range_), uvs);
    mesh->setColours(std::span<const engine::Colour>(colours));
    mesh->setLines(indices);
    mesh->setBounds(Everywhere);
    if (engine::Material* material = renderer_ ? renderer_->material() : nullptr) material->setColour(overrideColor_);
}

void Debris::eachLateUpdate() {
    const float dt = engine::Time::delta();
    if (!isSetup_ || !(dt >= 0.0001f)) return; // a standing field keeps its streaks
    engine::Renderer* own = object()->get<engine::Renderer>();
    engine::Material* material = own ? own->material() : nullptr;
    if (!material) return;
    // A long frame counts as 0.0333 s at most, so a hitch can't stretch the streaks. At speed -10
    // a frame of 0.1 s moves -0.333 instead of -1, and move_ goes from 0 to 7.667 with a range of
    // 4.
    const float step = std::min(dt, 0.0333f) * speed_;
    material->setNumber(ids().range, range_);
    material->setNumber(ids().rangeR, 1 / range_);
    material->setNumber(ids().moveTotal, move_);
    material->setNumber(ids().move, step);
    move_ = wrapped(move_ + step, 2 * range_);
}

// --- groups

void GPUParticle::fields(engine::Fields& f) { f("gpup_", gpup_); }

void GPUParticle::setup(bool activate) {
    for (const auto& field : gpup_) {
        if (!field) continue;
        field->setup();
        field->object()->setActive(activate);
    }
}

void GPUParticle::activate(int bit) {
    // Bits 5 show fields 0 and 2. The test for 32 comes first because a shift by 32 or more is
    // undefined; later fields are hidden.
    for (size_t i = 0; i < gpup_.size(); i++)
        if (gpup_[i]) gpup_[i]->object()->setActive(i < 32 && (uint32_t(bit) >> i & 1));
}

// The argument's type picks the overload: activate(true) shows the whole group, activate(1) only
// field 0.
void GPUParticle::activate(bool active) {
    for (const auto& field : gpup_)
        if (field) field->object()->setActive(active);
}

}
