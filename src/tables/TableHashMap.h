#pragma once
#include "base/Hash.h"
#include <memory>
#include <optional>
#include <string>
#include <vector>

// The row keys of a table and their hashes, in the order of the file. All accessors of the file share them.
class RowKeys {
public:
    explicit RowKeys(std::vector<std::string> names = {}); // throws where two have one hash

    const std::vector<std::string>& names() const { return names_; }
    const std::vector<base::Hash>& hashes() const { return hashes_; }
    int placeOf(base::Hash hash) const; // -1 for one that no key has

private:
    std::vector<std::string> names_;
    std::vector<base::Hash> hashes_;
    std::vector<uint32_t> slots_; // a key's place plus one; 0 is free
};

// What all accessors have in common: from a row's key to its hash and back.
class TableHashMap {
public:
    TableHashMap() = default;
    virtual ~TableHashMap() = default;
    TableHashMap(const TableHashMap&) = delete;
    TableHashMap& operator=(const TableHashMap&) = delete;

    const std::vector<base::Hash>& HashKeys() const { return keys_->hashes(); }
    std::optional<std::string> getKeyFromHash(base::Hash keyHash) const; // none for a hash that no row has
    base::Hash getHashFromKey(std::string_view key) const;               // 0 for a key that no row has
    const std::shared_ptr<const RowKeys>& sharedKeys() const { return keys_; }

protected:
    void resetHash2KeyMap(std::shared_ptr<const RowKeys> keys = nullptr) { keys_ = keys ? std::move(keys) : none(); }
    const std::vector<std::string>& hashedKeys() const { return keys_->names(); }
    const std::string* keyOf(base::Hash keyHash) const;
    int placeOf(base::Hash keyHash) const { return keys_->placeOf(keyHash); }

private:
    static const std::shared_ptr<const RowKeys>& none();

    std::shared_ptr<const RowKeys> keys_ = none();
};
