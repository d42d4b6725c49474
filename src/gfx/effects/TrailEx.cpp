/*
 * Builds a ribbon from the places an object has passed and uploads it each frame. created sizes
 * the arrays and the strip of triangles once for segmentNum pairs, of which the first useLineNum_
 * are in use. In a frame, takeSamples decides whether the pairs move on and whether their number
 * changes, moveHead ties pair 0 to the object, shrinkEnd draws in the oldest piece, and
 * writeCoordinates turns lengths and speeds into UVs. This order matters, as each step works on
 * what the one before has left.
 */
#include "gfx/effects/TrailEx.h"
#include "engine/Time.h"
#include "engine/Transform.h"
#include "engine/drawing/Renderer.h"
#include "math/NTweener.h"
#include "math/Statics.h"
#include <cmath>

COMPONENT(Common::Fx::TrailEx)

namespace Common::Fx {

using engine::clamp01;
using engine::Vector2;
using engine::Vector3;

void TrailEx::fields(engine::Fields& f) {
    f("material_", material_);
    f("delayTLen_", delayTLen_);
    f("segmentNum", segmentNum);
    f("meshRenderer_", meshRenderer_);
    f("meshFilter_", meshFilter_);
    f("_color", color_);
    f("_width", width_);
    f("_zOffset", zOffset_);
    f("_curveOffset", curveOffset_);
    f("_minSpd", minSpd_);
    f("_maxSpd", maxSpd_);
    f("_useRepeatPatternMode", useRepeatPatternMode_);
    f("_uvRepeatLen", uvRepeatLen_);
}

void TrailEx::created() {
    segmentNum = std::max(segmentNum, 2);
    const size_t vertices = size_t(segmentNum) * 2;
    vert_.assign(vertices, {});
    nml_.assign(vertices, {});
    tng_.assign(vertices, {});
    uv1_.assign(vertices, {});
    uv0_.assign(vertices, {});
    for (size_t i = 0; i < vertices; i++) uv0_[i] = {i < vertices - 2 ? 0.f : 1.f, float(i % 2)};
    spd_.assign(size_t(segmentNum), 0);
    len_.assign(size_t(segmentNum), 0);
    std::vector<int> strip;
    // Each triple starts one vertex further on: 0 1 2, 1 2 3 and so on. Ten pairs give 54 indices,
    // the last of which is 17 + 2 = 19, the last vertex.
    for (int i = 0; i < 6 * segmentNum - 6; i++) strip.push_back(i / 3 + i % 3);

    mesh_ = new engine::Mesh("trail");
    mesh_->setPositions(vert_);
    mesh_->setTriangles(strip, 0, false);
    mesh_->setBounds({{}, Vector3::one() * 1.7e36f}); // it lies in the world, not at its object
    if (!meshFilter_) meshFilter_ = object()->getOrAdd<engine::MeshFilter>();
    if (!meshRenderer_) meshRenderer_ = object()->getOrAdd<engine::MeshRenderer>();
    meshFilter_->setSharedMesh(mesh_);
    meshRenderer_->setSharedMaterial(material_);
    refreshPropBlock();
}

void TrailEx::refreshPropBlock() {
    // These values go to the renderer and not into material_, which is shared, so ribbons with the
    // same material can differ.
    engine::PropertyBlock block;
    block.setColour("_Color", color_);
    block.setNumber("_Width", width_);
    block.setNumber("_ZOffset", zOffset_);
    block.setNumber("_CurveOffset", curveOffset_);
    meshRenderer_->apply(block);
}

void TrailEx::eachUpdate() {
    // The first frame gathers the whole ribbon at the object; otherwise it would reach back to the
    // positions that created filled in.
    if (!std::exchange(isPlaced_, true)) std::ranges::fill(vert_, transform()->position());
    // With 10 segments in 0.8 s, a frame of 0.02 s is 0.25, so a sample falls due every fourth
    // frame.
    float step = engine::Time::delta() * float(segmentNum) / delayTLen_; // in segments
    tRate_ += step;
    tCnt_ += engine::Time::delta();
    takeSamples(step);
    moveHead();
    if (useLineNum_ != 2) shrinkEnd(step);
    writeCoordinates();
    mesh_->setPositions(vert_);
    mesh_->setNormals(nml_);
    mesh_->setTangents(tng_);
    mesh_->setUv(std::span<const Vector2>(uv0_), 0);
    mesh_->setUv(std::span<const Vector2>(uv1_), 1);
}

void TrailEx::copyPair(int from, int to) {
    for (int side = 0; side < 2; side++) {
        const auto source = size_t(2 * from + side), target = size_t(2 * to + side);
        vert_[target] = vert_[source];
        nml_[target] = nml_[source];
        tng_[target] = tng_[source];
    }
    spd_[size_t(to)] = spd_[size_t(from)];
    len_[size_t(to)] = len_[size_t(from)];
}

void TrailEx::takeSamples(float& step) {
    const float segment = delayTLen_ / float(segmentNum), shortest = segment * minSpd_;
    const auto push = [&](int last) {
        // From the back forwards, so that no pair is overwritten before it has been copied. Pair 0
        // keeps its values until moveHead, and its length is always 0, so the new pair 1 starts
        // with length 0 at the last head.
        for (int pair = last; pair > 0; pair--) copyPair(pair - 1, pair);
        tCnt_ = std::fmod(engine::Time::delta(), segment);
    };
    if (useLineNum_ != 2 && tRate_ >= 1) {
        // With the defaults a segment takes 0.08 s, so at minSpd_ 1 the limit is 0.08; above twice
        // that, 0.16, the branch below adds a pair early.
        if (len_[1] < shortest) // it hardly moves: the trail grows shorter
            spd_[size_t(--useLineNum_)] = 0;
        else
            push(useLineNum_ - 1);
        tRate_ = std::fmod(tRate_, 1.f);
    } else if (useLineNum_ != segmentNum && len_[1] > 2 * shortest) { // it has run ahead
        push(useLineNum_);
        // While only two pairs are in use, nothing takes whole segments off tRate_, so it has
        // piled up. Count and step start anew, which also keeps shrinkEnd from shortening the end
        // in this frame.
        if (useLineNum_ == 2) tRate_ = step = 0;
        useLineNum_++;
    }
}

void TrailEx::moveHead() {
    const Vector3 head = transform()->position();
    vert_[0] = vert_[1] = head;
    // The small addend keeps the divisions by this length from 0 when the object rests on its last
    // sample.
    const float before = std::exchange(len_[1], (vert_[2] - head).length() + 0.0001f);
    migrationLen_ = PMath::Statics::wrap(migrationLen_ + len_[1] - before, 0.f, uvRepeatLen_);
    spd_[0] = spd_[1] = len_[1] < 0.01f || tCnt_ <= 0 ? 0 : len_[1] / tCnt_;
    const Vector3 back = (vert_[2] - head) / len_[1];
    nml_[0] = nml_[1] = back;
    // Pairs 0 and 1 both get it. Once sampled, a pair thus holds the direction of the older piece
    // in its normal and that of the newer piece in its tangent.
    for (size_t vertex = 0; vertex < 4; vertex++) tng_[vertex] = {back.x, back.y, back.z, 0};
}

void TrailEx::shrinkEnd(float step) {
    const auto end = size_t(useLineNum_ - 1);
    // tRate_ already contains step, so step + left is what remained before this frame. At step
    // 0.25 and tRate_ 0.5 the rate is 0.5 / 0.75, and over the frames the piece goes evenly from
    // 0.75 to 0.5 to 0.25 of its length.
    const float left = 1 - tRate_, rate = clamp01(left / clamp01(step + left + 0.00001f));
    vert_[2 * end] = vert_[2 * end + 1] = lerpUnclamped(vert_[2 * end - 2], vert_[2 * end], rate);
    spd_[end] = engine::lerpUnclamped(spd_[end - 1], spd_[end], rate);
    len_[end] *= rate;
}

void TrailEx::writeCoordinates() {
    const auto set = [](std::vector<Vector2>& uvs, int pair, float Vector2::* part, float value) {
        uvs[size_t(2 * pair)].*part = uvs[size_t(2 * pair + 1)].*part = value;
    };
    const int end = useLineNum_ - 1;
    float whole = 0, along = useRepeatPatternMode_ ? migrationLen_ : 0;
    for (int pair = 1; pair <= end; pair++) whole += len_[size_t(pair)];
    const float unit = useRepeatPatternMode_ ? uvRepeatLen_ : whole;
    for (int pair = 0; pair <= end; pair++) {
        // Stretched, lengths 1 and 3 give 0, 0.25 and 1. Repeating, it counts down from how far
        // the object flew, so a place keeps its part of the texture while the head moves on.
        if (pair > 0) along += useRepeatPatternMode_ ? -len_[size_t(pair)] : len_[size_t(pair)];
        set(uv0_, pair, &Vector2::x, along / unit);
        set(uv1_, pair, &Vector2::y, pair == end ? 1 : (float(pair) + 2 - tRate_) / float(useLineNum_));
        if (pair == 0) continue;
        const float fast = clamp01((spd_[size_t(pair)] - minSpd_) / (maxSpd_ - minSpd_));
        set(uv1_, pair, &Vector2::x, pair == end ? 0 : PMath::NTweener::easeInOut(0, 1, fast));
    }
    // The triangles behind the last used pair remain in the mesh; with the same x on both sides,
    // the texture doesn't run on across them.
    if (useLineNum_ != segmentNum) set(uv0_, useLineNum_, &Vector2::x, uv0_[size_t(2 * end)].x);
}

}
