#pragma once
#include "tables/JsonTableAccessorCore.h"
#include <unordered_map>

namespace IO {

// Lists the game's own bundles: "jp/assets/scene/globalAssets.bundle", under their names and under those that they are
// stored by. What isn't listed counts as external. Reached as a Singleton.
class FileDataBase : public JsonTableAccessorCore {
public:
    static constexpr const char* TABLE_FILENAME = "assetbundle.json";
    static constexpr const char* ROOT_KEY_NAME = "assetbundle";

    FileDataBase();
    bool isExist(std::string_view key) const { return get(key); }
    std::string getName(std::string_view key) const; // empty where there is no such file
    std::string getPath(std::string_view key) const;
    std::vector<std::string> getNames() const;
    const base::Value* get(std::string_view key) const override;

private:
    base::OrderedMap<std::string, std::string> hashedNames_; // to their keys
};

}
