/*
 * Shares materials in two ways. MaterialLibrary gives back a living material with the same key and
 * owns none; CachedSharedMaterials makes copies for a shader, one for each name and look, and
 * keeps them until Dispose destroys them.
 */
#include "assets/AssetLibrary.h"
#include "base/Format.h"
#include "core/CachedSharedMaterials.h"
#include "engine/Object.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Renderer.h"
#include "tables/battle/BattledefinesTableAccessor.h"

using engine::Material;

namespace Container {

engine::Ref<Material> MaterialLibrary::find(Material* mtl) { return materials_.findOrAdd(createKey(*mtl), mtl); }

// A material "skin" with the shader "Toon" and the picture "body" is hashed as "skin:Toon:body";
// without a picture the last part stays empty.
base::Hash MaterialLibrary::createKey(const Material& mtl) {
    const engine::Texture* texture = mtl.mainTexture();
    return PMath::CRC32::compute(engine::Renderer::nameOfOriginal(mtl) + ":" + mtl.shader()->name() + ":" +
                                 (texture ? texture->name() : ""));
}

}

bool CachedSharedMaterials::cachedSharedMaterials_g() {
    static const bool isOn = BattledefinesTableAccessor().getValue("isSetSharedMaterials") == 1;
    return isOn;
}

// Materials of one name can look otherwise: those that a template tells in place are all called like their shader.
static std::string lookOf(const Material& material) {
    // The picture counts by its address, so two pictures of equal name still make two looks.
    std::string look = base::format(" {0}", int64_t(reinterpret_cast<intptr_t>(material.mainTexture())));
    for (const char* property : {"_Color", "_ShadeColor"}) {
        const engine::Colour colour = material.colour(property);
        for (const float part : {colour.r, colour.g, colour.b, colour.a}) look += base::format(" {0}", part);
    }
    return look;
}

engine::Ref<Material> CachedSharedMaterials::getOrNewCachedMaterial(engine::Shader* shader, Material* material) {
    static const std::string mark = "_ShaMatCache_";
    const std::string& name = material->name();
    const size_t marked = name.find(mark);
    // "skin" becomes "skin_ShaMatCache_Toon". If that copy comes in again for "Outline", the name
    // is cut at the mark first and gives "skin_ShaMatCache_Outline", so marks don't pile up.
    const std::string copyName =
        (marked == std::string::npos ? engine::Renderer::nameOfOriginal(*material) : name.substr(0, marked)) + mark +
        shader->name();
    const auto known = looks_.find(material); // a copy counts as what it was made from, whatever a battle did to it
    const std::string look = known != looks_.end() ? known->second : lookOf(*material);
    engine::Ref<Material>& copy = sharedMateriasDict_[copyName + look];
    if (!copy) {
        copy = new Material(*material);
        copy->setName(copyName);
        copy->setShader(shader);
        looks_[copy.get()] = look;
    }
    return copy;
}

void CachedSharedMaterials::Dispose() {
    // The looks are keyed by address. Left behind, they could be taken for those of a new material
    // that got the address of a destroyed copy.
    looks_.clear();
    for (auto& [name, copy] : std::exchange(sharedMateriasDict_, {})) {
        if (copy) engine::destroy(copy.get());
    }
}
