/*
 * Fills the table from checksum to sprite when the asset is loaded; lookups read only this table.
 */
#include "core/containers/AssetHolderSprite.h"
#include <stdexcept>

DATA_ASSET(Container::AssetHolderSprite)

namespace Container {

engine::Sprite* AssetHolderSprite::operator[](base::Hash crc) const { return cachedMap_.at(crc); }

void AssetHolderSprite::fields(engine::Fields& f) { f("sprites_", sprites_); }

void AssetHolderSprite::loaded() {
    cachedMap_.clear();
    for (auto& sprite : sprites_) {
        // Different names with the same checksum end here too, since the table couldn't tell them
        // apart.
        if (!cachedMap_.emplace(PMath::CRC32::compute(sprite->name()), sprite).second)
            throw std::invalid_argument("two sprites \"" + sprite->name() + "\"");
    }
}

}
