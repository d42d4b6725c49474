#pragma once
#include "assets/AssetBundleManifestAccessor.h"
#include "base/OrderedMap.h"
#include <array>

namespace IO {

// Tells where an asset lies from the beginning of its short name: "chr3_1001" is the bundle
// "hd/image/chara/chr3_1001.bundle".
class AssetPathConverterBase {
public:
    static constexpr const char* EXTENSION_NAME = ".bundle";

    // Folders by the beginning of a name, each with the folder of every picture quality above it.
    struct Prefix {
        const char* folder;
        std::array<const char*, 3> qualityFolders;
    };
    using PrefixNameMap = base::OrderedMap<std::string, Prefix>;

    virtual ~AssetPathConverterBase() = default;

    virtual const PrefixNameMap& PrefixNames() const;
    virtual std::string DeafultFilePathName() const { return ""; }

    // Where beginnings overlap the last one of the table counts here, and the first one in convertBundleUrl and
    // convertUrl. What fits none lies in the default folder.
    std::string convertAssetBundlePath(const std::string& name) const;
    engine::Stream<std::string> convertAssetBundlePathAsync(const std::string& name) const;
    std::string convertBundleUrl(const std::string& name) const;
    std::string convertUrl(const std::string& name) const; // of a plain file
    // Of a plain file, by its last part; `extension` may be empty. A full path begins with the server's address where
    // the file doesn't come with the game.
    std::string convertPath(const std::string& name, const std::string& extension, bool isFullPath) const;
    std::string getAssetBundleName(const std::string& name) const; // the bundle of all files of its kind

    // Addresses on the asset server: of a list of files, and of a bundle that a list names.
    std::string convertManifestPath(const std::string& name, int revision, bool isInternal) const;
    std::string convertManifestAssetBundlePath(const std::string& name, const AssetBundleManifestAccessor::Param& param,
                                               bool isInternal) const;

    // Whether the name's part before the first "_" is a beginning of its own.
    bool checkAssetPath(const std::string& name) const;

    int AssetQualityIndex() const; // of the folders above

private:
    std::string pathOf(const std::string& name, const std::string& file, bool isFirst) const;
};

}
