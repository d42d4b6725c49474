#include "tables/TableHashMap.h"
#include <bit>
#include <stdexcept>

void TableHashMap::resetHash2KeyMap(std::shared_ptr<const std::vector<std::string>> keys) {
    keys_ = std::move(keys);
    hashKeys_.clear();
    slots_.clear();
    if (!keys_) return;

    hashKeys_.reserve(keys_->size());
    slots_.resize(std::bit_ceil(keys_->size() * 3 / 2 + 1));
    for (const std::string& key : *keys_) {
        base::Hash hash = base::hashName(key);
        size_t at = hash.value & (slots_.size() - 1);
        for (; slots_[at]; at = (at + 1) & (slots_.size() - 1)) {
            if (hashKeys_[slots_[at] - 1] != hash) continue;
            std::string other = (*keys_)[slots_[at] - 1];
            resetHash2KeyMap(nullptr);
            throw std::runtime_error("two row keys have one hash: " + other + ", " + key);
        }
        hashKeys_.push_back(hash);
        slots_[at] = static_cast<uint32_t>(hashKeys_.size());
    }
}

const std::vector<std::string>& TableHashMap::hashedKeys() const {
    static const std::vector<std::string> none;
    return keys_ ? *keys_ : none;
}

int TableHashMap::placeOf(base::Hash keyHash) const {
    if (slots_.empty()) return -1;
    for (size_t at = keyHash.value & (slots_.size() - 1); slots_[at]; at = (at + 1) & (slots_.size() - 1)) {
        if (hashKeys_[slots_[at] - 1] == keyHash) return static_cast<int>(slots_[at]) - 1;
    }
    return -1;
}

const std::string* TableHashMap::keyOf(base::Hash keyHash) const {
    int place = placeOf(keyHash);
    return place < 0 ? nullptr : &(*keys_)[place];
}

std::optional<std::string> TableHashMap::getKeyFromHash(base::Hash keyHash) const {
    const std::string* key = keyOf(keyHash);
    return key ? std::optional(*key) : std::nullopt;
}

base::Hash TableHashMap::getHashFromKey(std::string_view key) const {
    base::Hash hash = base::hashName(key);
    const std::string* known = keyOf(hash);
    return known && *known == key ? hash : base::Hash();
}
