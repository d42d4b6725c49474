#pragma once
#include "core/ComponentEx.h"

namespace engine {
class Material;
class MeshRenderer;
class SkinnedMeshRenderer;
}

namespace Core::Mesh {

class RelocatedSkinMeshObj;

// On the root of every part of a character: its renderers and materials. Where the template names none, it lists them
// itself.
class RelocatedSkinMeshTemplate : public ComponentEx {
public:
    const std::vector<engine::Ref<RelocatedSkinMeshObj>>& Skins() const { return skins_; }
    // Those with blend shapes: they stay on their own bones.
    const std::vector<engine::Ref<engine::SkinnedMeshRenderer>>& OtherSkins() const { return otherSkins_; }
    const std::vector<engine::Ref<engine::MeshRenderer>>& Meshes() const { return meshes_; }
    const std::vector<engine::Ref<engine::Material>>& AllMaterials() const { return allMaterial_; }
    const std::vector<std::string>& AllMaterialShader() const { return allMaterialShader_; } // beside them

    // Lists all below this object anew, for instance after something was hung there.
    RelocatedSkinMeshTemplate* reRelocatedSkeltonObj();
    void setAllMaterialsInfo();

    void loaded() override;
    void fields(engine::Fields& f) override;

private:
    std::vector<engine::Ref<RelocatedSkinMeshObj>> skins_;
    std::vector<engine::Ref<engine::SkinnedMeshRenderer>> otherSkins_;
    std::vector<engine::Ref<engine::MeshRenderer>> meshes_;
    std::vector<engine::Ref<engine::Material>> allMaterial_;
    std::vector<std::string> allMaterialShader_;
};

}
