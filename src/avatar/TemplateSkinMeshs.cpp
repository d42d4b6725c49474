/*
 * Holds a template's renderers, remembers which shader each of their materials had at first, and
 * swaps shaders for the variant of a given mode. `loaded` fills the renderer lists if the fields
 * left them empty; `created` then records the materials, so the lists must be complete by then.
 * Changes go through resetShader, which spares certain materials, to changeShader, which finds the
 * variant's name. Only setShader() without a mode sets shaders by their listed names.
 */
#include "avatar/TemplateSkinMeshs.h"
#include "assets/SceneResources.h"
#include "core/Diagnostics.h"
#include "engine/drawing/Renderer.h"
#include "gfx/bodies/RelocatedSkinMeshObj.h"

namespace Common::Avatar {

COMPONENT(TemplateSkinMeshs)

// The name that a shader's variants begin with; "" where it has none.
static std::string baseNameOf(const std::string& shader) {
    // Whole names are compared, as the matcap names also begin with the toon name.
    // "Mirel/Mirel_Toon_Line_01_Matcap_Home" gives "Mirel/Mirel_Toon_Line_01_Matcap".
    static constexpr const char* variants[] = {"", "_Battle", "_Home", "_Organization"};
    const std::string toon = "Mirel/Mirel_Toon_Line_01", matcap = toon + "_Matcap";
    for (const std::string& base : {toon, matcap})
        for (const char* variant : variants)
            if (shader == base + variant) return base;
    // Eyebrows count as toon, so a change of mode gives them the toon shader of that mode.
    return shader == toon + "_Eyebrows" ? toon : "";
}

std::vector<engine::Ref<engine::Renderer>> TemplateSkinMeshs::getAllRenderers() const {
    std::vector<engine::Ref<engine::Renderer>> all;
    // A missing skin leaves a null in the list; callers must test for it.
    for (const auto& skin : skins_) all.push_back(skin ? skin->Skin() : nullptr);
    all.insert(all.end(), otherSkins_.begin(), otherSkins_.end());
    all.insert(all.end(), meshes_.begin(), meshes_.end());
    return all;
}

std::unordered_map<int, std::string> TemplateSkinMeshs::getMaterialShaderInfo() const {
    std::unordered_map<int, std::string> info;
    for (size_t i = 0; i < allMaterial_.size(); ++i) info.emplace(allMaterial_[i].instanceId(), allMaterialShader_[i]);
    return info;
}

// Both lists grow in the same step, so that an index means the same material in each; a material
// without a shader gets an empty name. Names are taken before any mode is set and stay as they are
// afterwards.
void TemplateSkinMeshs::created() {
    for (engine::Renderer* renderer : getAllRenderers())
        for (engine::Material* material :
             renderer ? renderer->materials() : std::vector<engine::Ref<engine::Material>>()) {
            if (!material) continue;
            allMaterial_.push_back(material);
            allMaterialShader_.push_back(material->shader() ? material->shader()->name() : "");
        }
}

void TemplateSkinMeshs::setShaderAll(const std::string& mode) {
    for (engine::Material* material : allMaterial_) resetShader(material, mode);
}

// Reaches only the materials of meshes_, whereas setShaderAll reaches all that were recorded.
void TemplateSkinMeshs::setShader(const std::string& mode) {
    for (engine::MeshRenderer* mesh : meshes_)
        if (mesh)
            for (engine::Material* material : mesh->materials()) resetShader(material, mode);
}

void TemplateSkinMeshs::setShader() {
    // Mesh and shader belong together by index, and whatever the longer list has beyond the other
    // is left out. Only material() of each mesh is set.
    for (size_t i = 0; i < std::min(meshes_.size(), meshesShader_.size()); ++i)
        if (engine::Material* material = meshes_[i] ? meshes_[i]->material() : nullptr)
            material->setShader(SceneResources::findShader(meshesShader_[i]));
}

void TemplateSkinMeshs::resetShader(engine::Material* material, const std::string& mode) {
    if (material && !material->name().starts_with("xx_") && !material->name().starts_with("yy_"))
        changeShader(*material, mode);
}

// `mode` comes without the underscore: "Battle" turns "Mirel/Mirel_Toon_Line_01_Home" into
// "Mirel/Mirel_Toon_Line_01_Battle". A shader outside the two families is looked up under its own
// name and stays if that isn't found. Inside them a missing variant throws, which also ends the
// caller's loop over materials.
void TemplateSkinMeshs::changeShader(engine::Material& material, const std::string& mode) {
    const std::string now = material.shader() ? material.shader()->name() : "", base = baseNameOf(now);
    const engine::Ref<engine::Shader> shader = SceneResources::findShader(base.empty() ? now : base + "_" + mode);
    if (shader)
        material.setShader(shader);
    else if (!base.empty())
        throw Diagnostics::SystemError("not found shader [" + base + "_" + mode + "]");
}

// Where the template names nothing, all that it has.
void TemplateSkinMeshs::loaded() {
    // A single entry in any of the three lists is enough to keep the search from running. What it
    // finds goes to otherSkins_ and meshes_, never to skins_.
    if (!skins_.empty() || !otherSkins_.empty() || !meshes_.empty()) return;
    for (engine::SkinnedMeshRenderer* skin : object()->getAllInChildren<engine::SkinnedMeshRenderer>(true))
        otherSkins_.emplace_back(skin);
    for (engine::MeshRenderer* mesh : object()->getAllInChildren<engine::MeshRenderer>(true))
        meshes_.emplace_back(mesh);
}

void TemplateSkinMeshs::fields(engine::Fields& f) {
    f("skins_", skins_);
    f("skinShader_", skinShader_);
    f("otherSkins_", otherSkins_);
    f("meshes_", meshes_);
    f("meshesShader_", meshesShader_);
}

}
