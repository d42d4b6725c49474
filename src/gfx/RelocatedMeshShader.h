#pragma once
#include "core/ComponentEx.h"

namespace engine {
class Material;
class MeshRenderer;
class Texture;
}

namespace Core::Mesh {

// Gives the renderers of a template their shaders, by name.
class RelocatedMeshShader : public ComponentEx {
public:
    const std::vector<engine::Ref<engine::MeshRenderer>>& Meshes() const { return meshes_; }
    const std::vector<std::string>& MeshesShader() const { return meshesShader_; }

    void setShader();
    // Those drawn like characters get this variant of that shader. Throws when there is none.
    void setShader(const std::string& mode, engine::Texture* cubeTex);

    void created() override;
    void fields(engine::Fields& f) override;

private:
    void each(const std::function<void(engine::Material& material, const std::string& shader)>& set) const;

    std::vector<engine::Ref<engine::MeshRenderer>> meshes_;
    std::vector<std::string> meshesShader_; // of each
    bool isAwake_ = false;
};

}
