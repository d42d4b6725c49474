/*
 * Pairs each renderer with the shader name at the same place in the second list and sets that
 * shader on its material. The plain way takes the names as they are; the other swaps the ending of
 * names that begin with Toon for the given mode. Only with isAwake_ does the plain way run by
 * itself at creation.
 */
#include "gfx/RelocatedMeshShader.h"
#include "assets/SceneResources.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/Shader.h"
#include <algorithm>
#include <stdexcept>

COMPONENT(Core::Mesh::RelocatedMeshShader)

namespace Core::Mesh {

constexpr std::string_view Toon = "Mirel/Mirel_Toon_Line_";

void RelocatedMeshShader::fields(engine::Fields& f) {
    f("meshes_", meshes_);
    f("meshesShader_", meshesShader_);
    f("isAwake_", isAwake_);
}

void RelocatedMeshShader::created() {
    if (isAwake_) setShader();
}

void RelocatedMeshShader::each(const std::function<void(engine::Material&, const std::string&)>& set) const {
    for (const auto& mesh : meshes_) {
        // The place of the first equal entry: a renderer listed at 0 and 2 gets name 0 both times.
        const auto first = size_t(std::ranges::find(meshes_, mesh) - meshes_.begin());
        // Empty entries and those without a name are passed over.
        engine::Material* material = mesh && first < meshesShader_.size() ? mesh->material() : nullptr;
        if (material) set(*material, meshesShader_[first]);
    }
}

void RelocatedMeshShader::setShader() {
    each([](engine::Material& material, const std::string& shader) {
        material.setShader(engine::Shader::named(shader));
    });
}

void RelocatedMeshShader::setShader(const std::string& mode, engine::Texture* cubeTex) {
    each([&](engine::Material& material, const std::string& shader) {
        if (!shader.starts_with(Toon)) return material.setShader(engine::Shader::named(shader));
        const std::string name = std::string(Toon) + mode;
        const auto found = SceneResources::findShader(name);
        // Materials handled before this one keep their new shaders.
        if (!found) throw std::runtime_error("not found shader [" + name + "]");
        material.setShader(found);
        material.setKeyword("_ToonRamp", true);
        material.setTexture("_ToonRamp", cubeTex);
    });
}

}
