/*
 * Records a skinned renderer's bone names and mesh the first time they are collected, and serves
 * the original weights and bind poses from that mesh.
 */
#include "gfx/bodies/RelocatedSkinMeshObj.h"
#include "engine/drawing/Renderer.h"

COMPONENT(Core::Mesh::RelocatedSkinMeshObj)

namespace Core::Mesh {

const std::vector<engine::BoneWeight>& RelocatedSkinMeshObj::OriginalBoneWight() const {
    static const std::vector<engine::BoneWeight> none;
    return original_ ? original_->boneWeights : none;
}
const std::vector<engine::Matrix4>& RelocatedSkinMeshObj::BindPoses() const {
    static const std::vector<engine::Matrix4> none;
    return original_ ? original_->bindPoses : none;
}

void RelocatedSkinMeshObj::fields(engine::Fields& f) { f("skin_", skin_); }

RelocatedSkinMeshObj* RelocatedSkinMeshObj::reCollectBones() {
    skin_ = get<engine::SkinnedMeshRenderer>();
    if (!skin_) return nullptr;
    // Later calls keep the first names and mesh, because by then the renderer may already use
    // another skeleton and a mesh of its own.
    if (boneNames_.empty())
        for (engine::Transform* bone : skin_->bones())
            if (bone) boneNames_.push_back(bone->name());
    if (!original_) original_ = skin_->sharedMesh();
    return this;
}

}
