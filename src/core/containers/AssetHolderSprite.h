#pragma once
#include "engine/drawing/Texture.h"
#include "engine/files/DataAsset.h"
#include "math/CRC32.h"
#include <unordered_map>

namespace Container {

// Sprites by the CRC-32 of their names, so that a HUD can ask with numbers that it has at hand.
class AssetHolderSprite : public engine::DataAsset {
public:
    bool contain(base::Hash crc) const { return cachedMap_.contains(crc); }
    bool contain(const std::string& name) const { return contain(PMath::CRC32::compute(name)); }
    engine::Sprite* operator[](base::Hash crc) const; // throws std::out_of_range where there is none
    engine::Sprite* operator[](const std::string& name) const { return (*this)[PMath::CRC32::compute(name)]; }

    void fields(engine::Fields& f) override;
    void loaded() override;

private:
    std::vector<engine::Ref<engine::Sprite>> sprites_;
    std::unordered_map<base::Hash, engine::Ref<engine::Sprite>> cachedMap_;
};

}
