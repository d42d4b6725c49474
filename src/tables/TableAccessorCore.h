#pragma once
#include "tables/MsgPackTableAccessorBase.h"

// Any table by its file name, for who knows neither its columns nor whether it is there before the game runs. A restart
// takes the files away from all that are singletons.
class TableAccessorCore {
public:
    virtual ~TableAccessorCore() = default;

    bool reset(const std::string& filename, const std::string& rootKey); // throws where there is no such file
    void release() { table_.release(); }
    static void releaseAll();

    ParameterTable::Map get(std::string_view key) const { return table_.get(key); }
    bool containsKey(std::string_view key) const { return table_.containsKey(key); }
    const std::vector<std::string>& Keys() const { return table_.Keys(); }
    const std::vector<base::Hash>& HashKeys() const { return table_.HashKeys(); }
    int Count() const { return table_.Count(); }
    std::string getKeyFromHash(base::Hash keyHash) const; // throws std::out_of_range for a hash that no row has
    base::Hash getHashFromKey(std::string_view key) const { return table_.getHashFromKey(key); }
    // The first row that has this text in a column, or none.
    std::optional<std::string> lookupKey(std::string_view valueKey, std::string_view valueValue) const;

private:
    MsgPackTableAccessorBase table_;
};
