#pragma once
#include "engine/Ref.h"
#include <string>
#include <unordered_map>

namespace engine {
class Material;
class Shader;
}

// One copy of a material for each shader that replaces its own: all enemies of a battle that look alike share it.
class CachedSharedMaterials {
public:
    CachedSharedMaterials() = default;
    CachedSharedMaterials(const CachedSharedMaterials&) = delete;
    ~CachedSharedMaterials() { Dispose(); }

    // Whether enemies share copies at all, as the battle's constants say. Asked once.
    static bool cachedSharedMaterials_g();

    engine::Ref<engine::Material> getOrNewCachedMaterial(engine::Shader* shader, engine::Material* material);
    void Dispose(); // destroys the copies

private:
    std::unordered_map<std::string, engine::Ref<engine::Material>> sharedMateriasDict_;
    std::unordered_map<const engine::Material*, std::string> looks_; // of the copies
};
