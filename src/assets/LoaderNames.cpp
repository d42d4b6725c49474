/*
 * Builds the addresses and stored names of assets from strings, the settings in `Configs` and, for
 * debug addresses, the list in `FileDataBase`. To hash a path, the code splits it into folder,
 * name and extension, replaces the name alone by its MD5 and joins the parts again, with a query
 * behind where one is wanted. Remote addresses that are rebuilt pass through `parse`, other paths
 * through `hashedPath`. The one state kept between calls is the counter in `getQuery`.
 */
#include "assets/AssetPathConverterBase.h"
#include "assets/FileDataBase.h"
#include "assets/Loader.h"
#include "core/Singleton.h"
#include "engine/machine/Device.h"

namespace IO {
namespace {

constexpr const char* Separators = "/\\";

std::string_view folderOf(std::string_view path) {
    size_t slash = path.find_last_of(Separators);
    return slash == path.npos ? "" : path.substr(0, slash);
}

// Splits at the last dot: "a/b.tar.gz" gives "b.tar" and ".gz". Without a dot `rfind` gives npos,
// which `min` turns into the length, so the extension is empty.
struct FileName {
    explicit FileName(std::string_view path) {
        std::string_view file = Loader::getFileName(path);
        size_t dot = std::min(file.rfind('.'), file.size());
        name = file.substr(0, dot);
        extension = file.substr(dot);
    }
    std::string hashed() const { return base::md5Name(name).hex() + extension; }

    std::string name, extension; // the dot belongs to the extension
};

// Of "https://host/a/b.bundle?t=1": "https://host/a/" and "b.bundle".
std::optional<std::pair<std::string, FileName>> parse(std::string_view address) {
    size_t scheme = address.find("://");
    if (scheme == address.npos) return std::nullopt;
    // The query goes first, so that a slash or dot inside it isn't taken for part of the path.
    address = address.substr(0, address.find_first_of("?#"));
    size_t host = scheme + 3, path = std::min(address.find('/', host), address.size());
    if (path == host) return std::nullopt;
    if (path == address.size()) return std::pair(std::string(address) + "/", FileName(""));
    return std::pair(std::string(address.substr(0, address.rfind('/') + 1)), FileName(address));
}

// Covers https too. A name that merely begins with "http" also counts, and as `parse` finds no
// "://" in it, the converting methods return an empty string.
bool isRemote(std::string_view address) { return address.starts_with("http"); }

std::string hashedPath(const std::string& path) {
    // Without a slash `rfind` gives npos, and npos + 1 is 0: the folder is empty and the whole
    // path is the file.
    return path.substr(0, path.rfind('/') + 1) + FileName(path.substr(path.rfind('/') + 1)).hashed();
}

}

std::string_view Loader::getFileName(std::string_view path) {
    return path.substr(path.find_last_of(Separators) + 1); // npos + 1 is the beginning
}

std::string Loader::combineURL(std::string_view url1, std::string_view url2) {
    if (url1.empty() || url2.empty()) return std::string(url1.empty() ? url2 : url1);
    // Strips every separator at the joint, so "a//" and "/b" give "a/b". Where one side is nothing
    // but separators, only the single new slash is left of it.
    size_t end = url1.find_last_not_of(Separators), begin = url2.find_first_not_of(Separators);
    std::string joined(url1.substr(0, end == url1.npos ? 0 : end + 1));
    joined += '/';
    if (begin != url2.npos) joined += url2.substr(begin);
    return joined;
}

std::string Loader::getHashFileName(std::string_view name) {
    return combineURL(folderOf(name), FileName(name).hashed());
}

std::string Loader::getBaseUrl(const std::string& name, Configs::LoadTarget target, bool isLocalAsset, bool isLanguage,
                               bool isForceInternet) {
    // Already a full address, so nothing may stand before it.
    if (isRemote(name) || name.starts_with("file")) return "";
    // Decided before `isForceInternet` is looked at, which therefore has no effect on a local
    // target.
    if (target == Configs::LoadTarget::Local) return getDebugBaseUrl(name, isLocalAsset, isLanguage);
    std::string folder = Configs::Platform() + "/" + (isLanguage ? Configs::Language() + "/" : "");
    if (isLocalAsset && Configs::IsLocalHostDownload() && !isForceInternet)
        return Configs::LocalHostDownloadBase() + "/" + folder;
    // No slash is added between the asset path and the folder: the configured path has to end with
    // its own.
    return Configs::AssetHostName() + "/" +
           (isLocalAsset ? Configs::InternalAssetPath() : Configs::ExternalAssetPath()) + folder;
}

std::string Loader::getDebugBaseUrl(const std::string& name, bool isLocalAsset, bool isLanguage) {
    std::string language = Configs::Language() + "/", folder = Configs::Platform() + "/";
    // The list is asked for the name with its language folder in front, and not at all when no
    // language is wanted.
    bool isListed = isLanguage && Singleton<FileDataBase>::Instance()->isExist(language + name);
    std::string url;
    if (isListed && Configs::IsLocalHostDownload())
        url = Configs::LocalHostDownloadBase() + "/" + folder;
    else if (isListed || isLocalAsset)
        url = "file://" + Configs::ApplicationDataPath() + "/../../../tmp/" + (isListed ? "rev/" : "common/") + folder +
              language;
    else
        url = Configs::AssetHostName() + "/" + Configs::ExternalAssetPath() + folder;
    return isLanguage ? url + language : url;
}

std::string Loader::getQuery() {
    // Seeded from the clock on the first call and then counted up, so two calls in the same
    // instant still differ. The mask keeps 24 bits, at most six hex digits, which fits the buffer;
    // the values repeat after 16,777,216 calls.
    static int64_t queryRandomCounter_g = engine::device().now().clock / 10000;
    char digits[16];
    snprintf(digits, sizeof digits, "?t=%x", unsigned(++queryRandomCounter_g & 0xFFFFFF));
    return digits;
}

// The same text gives the same address, so a cache may answer until the hash changes.
std::string Loader::getQuery(std::string_view text) { return "?h=" + std::string(text); }

std::string Loader::getHashFilePath(const std::string& path, bool useQuery) {
    std::string url, name;
    if (isRemote(path)) {
        auto parts = parse(path);
        if (!parts) return "";
        const FileName& file = parts->second;
        name = file.name;
        bool isBundle = file.extension == AssetPathConverterBase::EXTENSION_NAME;
        // On the server only bundles carry hashed names here; other remote files keep theirs,
        // while every path that isn't remote is hashed below.
        url = parts->first + (isBundle ? file.hashed() : file.name + file.extension);
    } else {
        name = FileName(path).name;
        url = hashedPath(path);
    }
    if (!useQuery) return url;
    // In debug mode the readable name follows as a further query part, since the hash hides it.
    return url + getQuery() + (Configs::IsDebugMode() ? "&" + name : "");
}

std::string Loader::convertUrl(const std::string& url, bool isAssetBundle, bool isConvertMD5FileName,
                               const std::optional<AssetBundleManifestAccessor::Param>& param) {
    // The name stays as it is. A hash in `param` is added to remote addresses only, without asking
    // `IsValid`.
    if (!isConvertMD5FileName) return param && isRemote(url) ? url + getQuery(param->HashString) : url;
    if (!isRemote(url)) return hashedPath(url);
    auto parts = parse(url);
    if (!parts) return "";
    std::string converted = parts->first + parts->second.hashed();
    if (isAssetBundle && param && param->IsValid)
        converted += "." + param->HashString + getQuery(param->HashString);
    else if (isAssetBundle)
        converted += getQuery();
    return Configs::IsDebugMode() ? converted + "&" + parts->second.name : converted;
}

}
