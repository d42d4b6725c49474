/*
 * Turns two parallel lists, names and places, into a map and answers look-ups from it. `loaded`
 * must run once the lists are filled; until then every name is unknown.
 */
#include "core/NodesPosHolder.h"
#include "engine/Fields.h"
#include <stdexcept>

COMPONENT(Container::NodesPosHolder)
DATA_ASSET(Container::AssetHolderNodes)

namespace Container {

void AssetHolderNodes::loaded() {
    // Otherwise a second load would find its own names as duplicates.
    cachedMap_.clear();
    for (size_t i = 0; i < keys_.size() && i < values_.size(); ++i) {
        if (!cachedMap_.emplace(keys_[i], values_[i]).second)
            throw std::invalid_argument("two nodes \"" + keys_[i] + "\"");
    }
}

engine::Vector3 AssetHolderNodes::operator[](const std::string& key) const {
    engine::Vector3 out;
    tryGetValue(key, out);
    return out;
}

bool AssetHolderNodes::tryGetValue(const std::string& key, engine::Vector3& ret) const {
    auto found = cachedMap_.find(key);
    // A miss overwrites `ret` with zero too.
    ret = found == cachedMap_.end() ? engine::Vector3() : found->second;
    return found != cachedMap_.end();
}

void AssetHolderNodes::fields(engine::Fields& f) {
    f("keys_", keys_);
    f("values_", values_);
}

void NodesPosHolder::fields(engine::Fields& f) { f("nodeContainer_", nodeContainer_); }

}
