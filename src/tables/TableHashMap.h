#pragma once
#include "base/Hash.h"
#include <memory>
#include <optional>
#include <string>
#include <vector>

// The row keys of a table and their hashes: what all accessors have in common.
class TableHashMap {
public:
    TableHashMap() = default;
    virtual ~TableHashMap() = default;
    TableHashMap(const TableHashMap&) = delete;
    TableHashMap& operator=(const TableHashMap&) = delete;

    const std::vector<base::Hash>& HashKeys() const { return hashKeys_; }
    std::optional<std::string> getKeyFromHash(base::Hash keyHash) const; // none for a hash that no row has
    base::Hash getHashFromKey(std::string_view key) const;               // 0 for a key that no row has
    const std::shared_ptr<const std::vector<std::string>>& sharedKeys() const { return keys_; }

protected:
    // Throws where two keys have one hash.
    void resetHash2KeyMap(std::shared_ptr<const std::vector<std::string>> keys);
    const std::vector<std::string>& hashedKeys() const;
    const std::string* keyOf(base::Hash keyHash) const;
    int placeOf(base::Hash keyHash) const; // in the order of the keys; -1 for a hash that no row has

private:
    std::shared_ptr<const std::vector<std::string>> keys_;
    std::vector<base::Hash> hashKeys_;
    std::vector<uint32_t> slots_; // a key's place plus one; 0 is free
};
