/*
 * Freezes what a set of renderers shows into one mesh. Skinned renderers are baked in their
 * present pose, plain ones give their mesh as it is, and each mesh is placed by its renderer's
 * world matrix before all are combined. Null or inactive renderers, and plain ones without a mesh,
 * add neither pieces nor materials.
 */
#include "engine/Object.h"
#include "engine/drawing/Renderer.h"
#include "gfx/bodies/SkinMeshUtility.h"

namespace Core::Mesh {

using engine::Ref;

std::pair<Ref<engine::Mesh>, std::vector<Ref<engine::Material>>>
SkinMeshUtility::createCombineBakeMesh(const std::vector<Ref<engine::Renderer>>& renderers, bool isMergeSubMeshes) {
    std::vector<Ref<engine::Mesh>> poses; // until they are combined
    std::vector<engine::Mesh::Piece> pieces;
    std::vector<Ref<engine::Material>> materials;
    const auto add = [&](const engine::Mesh& mesh, const engine::Renderer& renderer,
                         const std::vector<Ref<engine::Material>>& own) {
        const engine::Matrix4 place = renderer.transform()->toWorld();
        if (isMergeSubMeshes)
            pieces.push_back({&mesh, -1, place}); // each piece has all corners of its mesh
        else
            for (int part = 0; part < mesh.partCount(); part++) pieces.push_back({&mesh, part, place});
        // Pieces and materials grow in the same order. Unmerged, a mesh of two parts with two
        // materials gives two pieces that line up with them; a mesh with more or fewer materials
        // than parts shifts all that follow.
        materials.insert(materials.end(), own.begin(), own.end());
    };
    for (const auto& renderer : renderers) {
        if (!renderer || !renderer->object()->isActiveInHierarchy()) continue;
        if (auto* skin = dynamic_cast<engine::SkinnedMeshRenderer*>(renderer.get())) {
            skin->bake(*poses.emplace_back(new engine::Mesh));
            add(*poses.back(), *skin, skin->sharedMaterials());
        } else if (dynamic_cast<engine::MeshRenderer*>(renderer.get())) {
            const auto* filter = renderer->get<engine::MeshFilter>();
            if (filter && filter->sharedMesh()) add(*filter->sharedMesh(), *renderer, renderer->materials());
        }
    }
    Ref<engine::Mesh> combined = new engine::Mesh("baked");
    combined->combine(pieces, isMergeSubMeshes);
    // Comes last, since combining still has to read and fill the mesh.
    combined->dropReadable();
    return {combined, std::move(materials)};
}

}
