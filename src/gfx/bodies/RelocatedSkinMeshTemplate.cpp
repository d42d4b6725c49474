/*
 * Sorts the renderers below a part into movable skins, other skins and plain meshes, and lists
 * their materials with the names of their shaders. On loading, lists that came with the fields are
 * kept and only the skins' bones are collected; if all three are empty, the hierarchy is searched
 * instead.
 */
#include "gfx/bodies/RelocatedSkinMeshTemplate.h"
#include "engine/drawing/Renderer.h"
#include "gfx/bodies/RelocatedSkinMeshObj.h"

COMPONENT(Core::Mesh::RelocatedSkinMeshTemplate)

namespace Core::Mesh {

void RelocatedSkinMeshTemplate::fields(engine::Fields& f) {
    f("skins_", skins_);
    f("otherSkins_", otherSkins_);
    f("meshes_", meshes_);
}

void RelocatedSkinMeshTemplate::loaded() {
    if (skins_.empty() && otherSkins_.empty() && meshes_.empty()) {
        reRelocatedSkeltonObj();
        return;
    }
    for (const auto& skin : skins_)
        if (skin) skin->reCollectBones();
    setAllMaterialsInfo();
}

RelocatedSkinMeshTemplate* RelocatedSkinMeshTemplate::reRelocatedSkeltonObj() {
    transform()->setLocal({}, {}, transform()->localScale());
    // Emptied first, so that a repeated call doesn't list a renderer twice.
    skins_.clear();
    otherSkins_.clear();
    meshes_.clear();
    for (engine::MeshRenderer* mesh : object()->getAllInChildren<engine::MeshRenderer>(true))
        meshes_.emplace_back(mesh);
    for (engine::SkinnedMeshRenderer* skin : object()->getAllInChildren<engine::SkinnedMeshRenderer>(true)) {
        if (!skin->sharedMesh()) continue;
        // Skins with blend shapes are kept apart and get no RelocatedSkinMeshObj.
        if (!skin->sharedMesh()->blendShapes.empty())
            otherSkins_.emplace_back(skin);
        else if (auto* relocated = skin->object()->getOrAdd<RelocatedSkinMeshObj>()->reCollectBones())
            skins_.emplace_back(relocated);
    }
    setAllMaterialsInfo();
    return this;
}

void RelocatedSkinMeshTemplate::setAllMaterialsInfo() {
    allMaterial_.clear();
    allMaterialShader_.clear();
    const auto add = [&](const engine::Renderer* renderer) {
        if (!renderer) return;
        for (const auto& material : renderer->sharedMaterials()) {
            allMaterial_.push_back(material);
            // An empty name is added where a material or its shader is missing, so both lists keep
            // the same length and order.
            allMaterialShader_.push_back(material && material->shader() ? material->shader()->name() : "");
        }
    };
    for (const auto& skin : skins_)
        if (skin) add(skin->Skin());
    for (const auto& skin : otherSkins_) add(skin);
    for (const auto& mesh : meshes_) add(mesh);
}

}
