#pragma once
#include "core/ComponentEx.h"
#include "engine/drawing/Mesh.h"

namespace engine {
class SkinnedMeshRenderer;
}

namespace Core::Mesh {

// On a skinned renderer that can be moved to another skeleton. Remembers how its mesh was made, so that it can be moved
// again at any time.
class RelocatedSkinMeshObj : public ComponentEx {
public:
    using BoneWeight = engine::BoneWeight;

    engine::SkinnedMeshRenderer* Skin() const { return skin_; }
    const std::vector<std::string>& BoneNames() const { return boneNames_; } // without the empty slots
    const std::vector<BoneWeight>& OriginalBoneWight() const;                // in the order of those names
    const std::vector<engine::Matrix4>& BindPoses() const;

    RelocatedSkinMeshObj* reCollectBones(); // null where there is no renderer
    void fields(engine::Fields& f) override;

private:
    std::vector<std::string> boneNames_;
    engine::Ref<engine::SkinnedMeshRenderer> skin_;
    engine::Ref<engine::Mesh> original_; // never changed: a moved renderer has a mesh of its own
};

}
