#include "assets/AssetPathConverterBase.h"
#include "assets/Loader.h"

namespace IO {

const AssetPathConverterBase::PrefixNameMap& AssetPathConverterBase::PrefixNames() const {
    static const PrefixNameMap none;
    return none;
}

std::string AssetPathConverterBase::pathOf(const std::string& name, const std::string& file, bool isFirst) const {
    std::string path = DeafultFilePathName() + file;
    for (const auto& [beginning, prefix] : PrefixNames()) {
        if (!name.starts_with(beginning)) continue;
        const char* quality = prefix.qualityFolders[size_t(AssetQualityIndex())];
        path = Loader::combineURL(Loader::combineURL(quality, prefix.folder), file);
        if (isFirst) break;
    }
    return path;
}

std::string AssetPathConverterBase::convertAssetBundlePath(const std::string& name) const {
    return pathOf(name, name + EXTENSION_NAME, false);
}

std::string AssetPathConverterBase::convertBundleUrl(const std::string& name) const {
    return pathOf(name, name + EXTENSION_NAME, true);
}

std::string AssetPathConverterBase::convertUrl(const std::string& name) const { return pathOf(name, name, true); }

bool AssetPathConverterBase::checkAssetPath(const std::string& name) const {
    return PrefixNames().contains(name.substr(0, name.find('_')));
}

}
