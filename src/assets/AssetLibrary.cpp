#include "assets/AssetLibrary.h"
#include "core/CachedSharedMaterials.h"
#include "engine/Material.h"
#include "engine/Object.h"
#include "engine/Renderer.h"
#include "tables/BattledefinesTableAccessor.h"

using engine::Material;

namespace Container {

engine::Ref<Material> MaterialLibrary::find(Material* mtl) { return materials_.findOrAdd(createKey(*mtl), mtl); }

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

engine::Ref<Material> CachedSharedMaterials::getOrNewCachedMaterial(engine::Shader* shader, Material* material) {
    static const std::string mark = "_ShaMatCache_";
    const std::string& name = material->name();
    const size_t marked = name.find(mark);
    const std::string copyName =
        (marked == std::string::npos ? engine::Renderer::nameOfOriginal(*material) : name.substr(0, marked)) + mark +
        shader->name();
    engine::Ref<Material>& copy = sharedMateriasDict_[copyName];
    if (!copy) {
        copy = new Material(*material);
        copy->setName(copyName);
        copy->setShader(shader);
    }
    return copy;
}

void CachedSharedMaterials::Dispose() {
    for (auto& [name, copy] : std::exchange(sharedMateriasDict_, {})) {
        if (copy) engine::destroy(copy.get());
    }
}
