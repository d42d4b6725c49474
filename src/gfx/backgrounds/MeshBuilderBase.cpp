/*
 * Joins the arrays of several builders into one mesh, with a part and a material for each, and
 * shows it on a background's object. Vertex channels are laid end to end, so each builder can
 * count its indices from zero and have them shifted here. The builders must be rebuilt before they
 * are shown, as the mesh gets copies of what they hold at that moment.
 */
#include "gfx/backgrounds/MeshBuilderBase.h"
#include "engine/drawing/Renderer.h"
#include <algorithm>

using engine::Vector3;

namespace Common::Fx::SpaceBox {

namespace {

// Each builder's channel behind the other's; zeros for one that lacks it. Empty when all of them do.
template <class T>
std::vector<T> joined(std::initializer_list<const MeshBuilderBase*> builders, const auto& channelOf) {
    std::vector<T> all;
    if (std::ranges::all_of(builders, [&](const auto* builder) { return channelOf(*builder).empty(); })) return all;
    for (const MeshBuilderBase* builder : builders) {
        const std::vector<T>& channel = channelOf(*builder);
        all.insert(all.end(), channel.begin(), channel.end());
        // Without this padding, the entries of later builders would slide onto the wrong vertices.
        if (channel.empty()) all.resize(all.size() + size_t(builder->VertNum()), T{});
    }
    return all;
}

}

void MeshBuilderBase::aplly(engine::Mesh& mesh, engine::Renderer& renderer,
                            std::initializer_list<const MeshBuilderBase*> builders) {
    mesh.clear();
    mesh.setPositions(joined<Vector3>(builders, [](auto& b) -> auto& { return b.vert_; }));
    const auto normals = joined<Vector3>(builders, [](auto& b) -> auto& { return b.nml_; });
    if (!normals.empty()) mesh.setNormals(normals);
    auto colours = joined<engine::Colour>(builders, [](auto& b) -> auto& { return b.col_; });
    if (!colours.empty()) mesh.setColours(std::span<const engine::Colour>(colours));
    for (int set = 0; set < 4; set++) {
        const auto uvs = joined<engine::Vector4>(builders, [set](auto& b) -> auto& { return b.uv_[set]; });
        if (!uvs.empty()) mesh.setUv(std::span<const engine::Vector4>(uvs), set);
    }

    mesh.setPartCount(int(builders.size()));
    std::vector<engine::Ref<engine::Material>> materials;
    int first = 0;
    for (const MeshBuilderBase* builder : builders) {
        std::vector<int> indices = builder->idx_;
        // If two builders with 8 vertices each come first, index 0 of the third becomes 16.
        for (int& index : indices) index += first;
        first += builder->VertNum();
        // The part's number is the count of materials so far, which keeps both lists in step.
        mesh.setTriangles(indices, int(materials.size()), false);
        materials.push_back(builder->mat_);
    }
    mesh.updateBounds();
    renderer.setSharedMaterials(std::move(materials));
}

const std::array<Vector3, 8> MeshBuilderExBounds::Corners{
    {{1, 1, 1}, {-1, 1, 1}, {1, -1, 1}, {-1, -1, 1}, {1, 1, -1}, {-1, 1, -1}, {1, -1, -1}, {-1, -1, -1}}};

// Each triangle names one corner three times, so it has no area, yet its vertex counts for the
// bounds. Twice Far, the width of the box, still fits into a float.
void MeshBuilderExBounds::rebuild() {
    vert_.clear();
    idx_.clear();
    for (const Vector3& corner : Corners) {
        idx_.insert(idx_.end(), 3, int(vert_.size()));
        vert_.push_back(corner * Far);
    }
}

}

namespace Common::Fx {

engine::MeshRenderer* BuiltBackground::renderer() const { return object()->getOrAdd<engine::MeshRenderer>(); }

void BuiltBackground::show(std::initializer_list<const SpaceBox::MeshBuilderBase*> builders) {
    // Made at the first call, then refilled by later ones.
    if (!mesh_) mesh_ = new engine::Mesh(object()->name());
    object()->getOrAdd<engine::MeshFilter>()->setSharedMesh(mesh_);
    SpaceBox::MeshBuilderBase::aplly(*mesh_, *renderer(), builders);
}

}
