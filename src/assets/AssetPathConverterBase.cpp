/*
 * Turns short asset names into relative paths and server addresses. A table from a subclass ties
 * beginnings of names to folders, and the current quality rate picks one of three quality folders.
 * Most path methods go through pathOf, while getAssetBundleName walks the table itself. An empty
 * name is reported and answered with an empty string.
 */
#include "assets/AssetPathConverterBase.h"
#include "app/Configs.h"
#include "assets/FileDataBase.h"
#include "assets/Loader.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "engine/Stream.h"

namespace IO {

static bool isEmpty(const std::string& name) {
    if (name.empty()) Diagnostics::Error::stop("name is empty");
    return name.empty();
}

const AssetPathConverterBase::PrefixNameMap& AssetPathConverterBase::PrefixNames() const {
    static const PrefixNameMap none;
    return none;
}

int AssetPathConverterBase::AssetQualityIndex() const {
    // A rate of 1 gives 2, 0.5 gives 1 and 0.49 gives 0. The result indexes qualityFolders
    // unchecked, so it has to stay within 0 to 2.
    float rate = Configs::CurrentQualityRate();
    return rate >= 1 ? 2 : rate >= 0.5f ? 1 : 0;
}

std::string AssetPathConverterBase::pathOf(const std::string& name, const std::string& file, bool isFirst) const {
    // `name` is matched and `file` is what ends up in the path. If the table yields "chr" before
    // "chr3", "chr3_1001" lies in the folder of "chr" with isFirst and in that of "chr3" without.
    // The default folder is simply put in front, so it has to bring its own "/".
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
    return isEmpty(name) ? "" : pathOf(name, name + EXTENSION_NAME, false);
}

engine::Stream<std::string> AssetPathConverterBase::convertAssetBundlePathAsync(const std::string& name) const {
    // The path is worked out during the call and not at subscription, so a later change of quality
    // doesn't affect it.
    return engine::Stream<std::string>::value(convertAssetBundlePath(name));
}

std::string AssetPathConverterBase::convertBundleUrl(const std::string& name) const {
    return isEmpty(name) ? "" : pathOf(name, name + EXTENSION_NAME, true);
}

std::string AssetPathConverterBase::convertUrl(const std::string& name) const {
    return isEmpty(name) ? "" : pathOf(name, name, true);
}

bool AssetPathConverterBase::checkAssetPath(const std::string& name) const {
    // Unlike in pathOf the part has to equal a beginning: "chr3_1001" needs an entry "chr3", and
    // "chr" won't do. A name without "_" is looked up whole.
    return PrefixNames().contains(name.substr(0, name.find('_')));
}

// The path alone where the file comes with the game.
static std::string onServer(const std::string& path) {
    // The language is part of the key in the data base but not of the path that is returned.
    if (Singleton<FileDataBase>::Instance()->isExist(Loader::combineURL(Configs::Language(), path))) return path;
    return Loader::getBaseUrl(path, Configs::LoadTarget::Server, false, false) + path;
}

std::string AssetPathConverterBase::convertPath(const std::string& name, const std::string& extension,
                                                bool isFullPath) const {
    if (isEmpty(name)) return "";
    // Beginnings are compared with the file name, not with the folders given: "ui/chr3_1" and
    // ".png" are matched as "chr3_1.png".
    std::string file = std::string(Loader::getFileName(name)) + extension;
    std::string path = pathOf(file, file, false);
    return isFullPath ? onServer(path) : path;
}

std::string AssetPathConverterBase::getAssetBundleName(const std::string& name) const {
    if (isEmpty(name)) return "";
    // Stands if no beginning fits. Otherwise the last fitting entry wins, and its folder becomes
    // the file: "image/chara" under "hd" gives "hd/image/chara.bundle".
    std::string path = DeafultFilePathName() + "globalAssets" + EXTENSION_NAME;
    for (const auto& [beginning, prefix] : PrefixNames())
        if (name.starts_with(beginning))
            path = Loader::combineURL(prefix.qualityFolders[size_t(AssetQualityIndex())],
                                      std::string(prefix.folder) + EXTENSION_NAME);
    return onServer(path);
}

std::string AssetPathConverterBase::convertManifestPath(const std::string& name, int, bool isInternal) const {
    if (isEmpty(name)) return "";
    return Loader::combineURL(Loader::getBaseUrl(name, Configs::LoadTarget::Server, isInternal, false, true), name);
}

std::string AssetPathConverterBase::convertManifestAssetBundlePath(const std::string& name,
                                                                   const AssetBundleManifestAccessor::Param& param,
                                                                   bool isInternal) const {
    if (isEmpty(name)) return "";
    // An embedded bundle is addressed by its plain name. On the server the hash is appended, as in
    // "a.bundle.9f", so another hash means another address.
    if (isInternal && Configs::IsLocalHostDownload())
        return Loader::getBaseUrl(name, Configs::LoadTarget::Embedded, true, false) + name;
    return Loader::getBaseUrl(name, Configs::LoadTarget::Server, isInternal, false) + name + "." + param.HashString;
}

}
