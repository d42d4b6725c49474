#pragma once
#include "core/ComponentEx.h"
#include <unordered_map>

namespace Core::Mesh {
class RelocatedSkinMeshObj;
}
namespace engine {
class Material;
class MeshRenderer;
class Renderer;
class SkinnedMeshRenderer;
}

namespace Common::Avatar {

// On a model that hangs on a body or stands for itself: its renderers, and the materials that they had at first. Each
// place in the game where a character is shown has its own variant of her shaders.
class TemplateSkinMeshs : public ComponentEx {
public:
    const std::vector<engine::Ref<Core::Mesh::RelocatedSkinMeshObj>>& Skins() const { return skins_; }
    const std::vector<std::string>& SkinShader() const { return skinShader_; }
    const std::vector<engine::Ref<engine::SkinnedMeshRenderer>>& OtherSkins() const { return otherSkins_; }
    const std::vector<engine::Ref<engine::MeshRenderer>>& Meshes() const { return meshes_; }
    const std::vector<std::string>& MeshesShader() const { return meshesShader_; }
    const std::vector<engine::Ref<engine::Material>>& AllMaterial() const { return allMaterial_; }

    std::vector<engine::Ref<engine::Renderer>> getAllRenderers() const;
    std::unordered_map<int, std::string> getMaterialShaderInfo() const; // shader names by the materials' instance ids

    void setShaderAll(const std::string& mode); // "Battle", "Home", …
    void setShader(const std::string& mode);    // of the plain meshes only
    void setShader();                           // as the model says
    // Throws Diagnostics::SystemError where there is no such variant. Some materials keep theirs: "xx_…", "yy_…".
    static void resetShader(engine::Material* material, const std::string& mode);
    static void changeShader(engine::Material& material, const std::string& mode); // whatever its name

    void loaded() override;
    void created() override;
    void fields(engine::Fields& f) override;

private:
    std::vector<engine::Ref<Core::Mesh::RelocatedSkinMeshObj>> skins_;
    std::vector<std::string> skinShader_, meshesShader_, allMaterialShader_;
    std::vector<engine::Ref<engine::SkinnedMeshRenderer>> otherSkins_;
    std::vector<engine::Ref<engine::MeshRenderer>> meshes_;
    std::vector<engine::Ref<engine::Material>> allMaterial_;
};

}
