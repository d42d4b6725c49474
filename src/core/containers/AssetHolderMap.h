#pragma once
#include "engine/files/DataAsset.h"
#include <stdexcept>
#include <unordered_map>

namespace Container {

// A table of values by name, as people write it into a data asset.
template <class T>
class AssetHolderMap : public engine::DataAsset {
public:
    bool tryGetValue(const std::string& key, T& ret) const {
        auto found = cachedMap_.find(key);
        ret = found == cachedMap_.end() ? T() : values_[found->second];
        return found != cachedMap_.end();
    }
    T operator[](const std::string& key) const { // T() for a name that it doesn't hold
        T value;
        tryGetValue(key, value);
        return value;
    }

    void loaded() override {
        cachedMap_.clear();
        for (size_t i = 0; i < keys_.size() && i < values_.size(); i++)
            if (!cachedMap_.emplace(keys_[i], i).second)
                throw std::invalid_argument("\"" + keys_[i] + "\" comes twice");
    }
    void fields(engine::Fields& f) override {
        f("keys_", keys_);
        f("values_", values_);
    }

private:
    std::vector<std::string> keys_;
    std::vector<T> values_;
    std::unordered_map<std::string, size_t> cachedMap_;
};

}
