/*
 * Gathers the materials and renderers of a character's template, and changes their shaders and
 * root bones. The two list getters pick their skins through boundAvatar: the avatar's own list if
 * it returns one, else the template's Skins(). Other skins and meshes follow in both cases. Shader
 * changes don't ask boundAvatar; they walk the template itself and end in
 * TemplateSkinMeshs::changeShader. Nothing is kept between calls.
 */
#include "avatar/RelocatedSkinMeshTemplateExtension.h"
#include "avatar/MirelAvatar.h"
#include "avatar/TemplateSkinMeshs.h"
#include "engine/drawing/Renderer.h"
#include "gfx/bodies/RelocatedSkinMeshObj.h"
#include "gfx/bodies/RelocatedSkinMeshTemplate.h"

namespace Common::Avatar {

using Extension = RelocatedSkinMeshTemplateExtension;
using engine::Material, engine::Ref, engine::Renderer;

// Null where the parts stand for themselves: with arms or legs from elsewhere her body has renderers of its own.
static const MirelAvatar* boundAvatar(const Extension::Template& m) {
    const auto* avatar = m.get<MirelAvatar>();
    return avatar && avatar->Setting().isLoad(AvatarSetting::Arm | AvatarSetting::Leg) ? avatar : nullptr;
}

std::vector<Ref<Material>> Extension::getMaterialList(const Template& m) {
    std::vector<Ref<Material>> all;
    const auto add = [&](const std::vector<Ref<Material>>& more) { all.insert(all.end(), more.begin(), more.end()); };
    if (const MirelAvatar* avatar = boundAvatar(m)) {
        // The avatar's skins give their materials(), while everything else in this list gives
        // sharedMaterials().
        for (const auto& skin : avatar->SkinList())
            if (skin && !skin->sharedMaterials().empty()) add(skin->materials());
    } else {
        for (const auto& skin : m.Skins())
            if (skin && skin->Skin()) add(skin->Skin()->sharedMaterials());
    }
    for (const auto& skin : m.OtherSkins())
        if (skin) add(skin->sharedMaterials());
    for (const auto& mesh : m.Meshes())
        if (mesh) add(mesh->sharedMaterials());
    return all;
}

// Entries can be null: the avatar's list, the other skins and the meshes are copied unchecked, and
// a skin may have no renderer. Callers must test each one.
std::vector<Ref<Renderer>> Extension::getRendererList(const Template& m) {
    std::vector<Ref<Renderer>> all;
    if (const MirelAvatar* avatar = boundAvatar(m))
        all.assign(avatar->SkinList().begin(), avatar->SkinList().end());
    else
        for (const auto& skin : m.Skins())
            if (skin) all.emplace_back(skin->Skin());
    all.insert(all.end(), m.OtherSkins().begin(), m.OtherSkins().end());
    all.insert(all.end(), m.Meshes().begin(), m.Meshes().end());
    return all;
}

// Pairs the two lists by index, so AllMaterialShader() must be at least as long as AllMaterials().
// For an id that occurs twice, emplace keeps the first name.
std::unordered_map<int, std::string> Extension::getMaterialShaderInfo(const Template& m) {
    std::unordered_map<int, std::string> info;
    for (size_t i = 0; i < m.AllMaterials().size(); ++i)
        info.emplace(m.AllMaterials()[i].instanceId(), m.AllMaterialShader()[i]);
    return info;
}

void Extension::setShader(const Template& m, const std::string& mode, bool overrideShaderFlag) {
    const auto change = [&](Renderer* renderer) {
        if (!renderer) return;
        for (Material* material : renderer->materials())
            if (material) setShader(mode, *material, overrideShaderFlag);
    };
    for (const auto& skin : m.OtherSkins()) change(skin);
    for (const auto& skin : m.Skins())
        if (skin) change(skin->Skin());
    for (const auto& mesh : m.Meshes()) change(mesh);
}
void Extension::setShader(const std::string& mode, Material& material, bool overrideShaderFlag) {
    // A material "yy_a" keeps its shader in any case; "xx_a" keeps it unless overrideShaderFlag is
    // true. Other names go on to changeShader, which can throw and so end the walk over the
    // template early.
    if (material.name().starts_with("yy_") || (material.name().starts_with("xx_") && !overrideShaderFlag)) return;
    TemplateSkinMeshs::changeShader(material, mode);
}

// Swaps root bones for the nodes of the same name below `parentBone`, which must not be null.
// Where a name occurs twice the first node visited counts, and a renderer whose bone has no
// namesake keeps the one it has.
void Extension::setRootBone(const Template& m, engine::Object* parentBone) {
    std::unordered_map<std::string, engine::Transform*> nodes;
    parentBone->visit(false, [&](engine::Object& node) {
        nodes.emplace(node.name(), node.transform());
        return false;
    });
    for (const auto& skin : m.Skins()) {
        engine::SkinnedMeshRenderer* renderer = skin ? skin->Skin() : nullptr;
        if (!renderer || !renderer->rootBone()) continue;
        if (const auto node = nodes.find(renderer->rootBone()->name()); node != nodes.end())
            renderer->setRootBone(node->second);
    }
}

}
