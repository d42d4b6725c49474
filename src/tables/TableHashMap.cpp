/*
 * Finds rows by the hash of their key, through an open-addressed index that is built once in the
 * constructor. The probe in `placeOf` has to walk the slots just as the constructor filled them.
 */
#include "tables/TableHashMap.h"
#include <bit>
#include <stdexcept>

RowKeys::RowKeys(std::vector<std::string> names) : names_(std::move(names)) {
    hashes_.reserve(names_.size());
    // A power of two lets the mask replace a modulo, and one slot at least stays free, which ends
    // every probe: 5 names give 7 + 1 = 8 slots, no names give 1.
    slots_.resize(std::bit_ceil(names_.size() * 3 / 2 + 1));
    for (const std::string& name : names_) {
        const base::Hash hash = base::hashName(name);
        size_t at = hash.value & (slots_.size() - 1);
        for (; slots_[at]; at = (at + 1) & (slots_.size() - 1)) {
            if (hashes_[slots_[at] - 1] == hash)
                throw std::runtime_error("two row keys have one hash: " + names_[slots_[at] - 1] + ", " + name);
        }
        hashes_.push_back(hash);
        slots_[at] = static_cast<uint32_t>(hashes_.size());
    }
}

int RowKeys::placeOf(base::Hash hash) const {
    for (size_t at = hash.value & (slots_.size() - 1); slots_[at]; at = (at + 1) & (slots_.size() - 1)) {
        if (hashes_[slots_[at] - 1] == hash) return static_cast<int>(slots_[at]) - 1;
    }
    return -1;
}

const std::shared_ptr<const RowKeys>& TableHashMap::none() {
    static const auto none = std::make_shared<const RowKeys>();
    return none;
}

const std::string* TableHashMap::keyOf(base::Hash keyHash) const {
    const int place = placeOf(keyHash);
    return place < 0 ? nullptr : &hashedKeys()[place];
}

std::optional<std::string> TableHashMap::getKeyFromHash(base::Hash keyHash) const {
    const std::string* key = keyOf(keyHash);
    return key ? std::optional(*key) : std::nullopt;
}

base::Hash TableHashMap::getHashFromKey(std::string_view key) const {
    base::Hash hash = base::hashName(key);
    const std::string* known = keyOf(hash);
    // The text is compared too, since an unknown key can share its hash with a row's key.
    return known && *known == key ? hash : base::Hash();
}
