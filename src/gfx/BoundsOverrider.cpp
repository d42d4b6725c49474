/*
 * Gives a mesh new bounds from half of size_ when started, first looking up the filter and mesh
 * that weren't set.
 */
#include "gfx/BoundsOverrider.h"
#include "engine/drawing/Renderer.h"

COMPONENT(Core::Mesh::BoundsOverrider)

namespace Core::Mesh {

void BoundsOverrider::fields(engine::Fields& f) {
    f("size_", size_);
    f("meshFilter_", meshFilter_);
    f("mesh_", mesh_);
}

void BoundsOverrider::started() {
    if (!meshFilter_) meshFilter_ = get<engine::MeshFilter>();
    if (!mesh_ && meshFilter_) mesh_ = meshFilter_->sharedMesh();
    if (mesh_) mesh_->setBounds({{}, size_ * 0.5f});
}

}
