/*
 * Reads a list of asset files and works out which of them have to be fetched. setup() decodes the
 * bytes once and keeps the tree; later questions build their Params from it, with overrides put
 * first. Differences and the uncached list both rest on getParam(), so an override changes them
 * too. The check against the disk is spread over pool threads, which get their own copies and
 * don't touch this object.
 */
#include "assets/AssetBundleManifestAccessor.h"
#include "app/AppInfo.h"
#include "app/Configs.h"
#include "assets/Loader.h"
#include "assets/ManifestHelper.h"
#include "assets/StoredFiles.h"
#include "engine/Stream.h"
#include "engine/machine/Device.h"
#include "math/NumericalConvert.h"

namespace IO {

using base::Value;
using PMath::NumericalConvert;

AssetBundleManifestAccessor::Param::Param(int revision, const Value& entry) : Revision(revision) {
    // A field that is missing or null counts as 0.
    auto number = [&entry](const char* name, auto convert) {
        const Value* value = entry.find(name);
        return value && !value->isNull() ? convert(*value) : 0;
    };
    const Value* hash = entry.find("hash");
    if (hash && hash->isText()) HashString = hash->asText();
    IsValid = !HashString.empty();
    CRC = number("crc", NumericalConvert::ToUInt32);
    if (CRC != 0) {
        std::string digits = std::to_string(CRC);
        // Zeros fill the number up to 27 digits, so the tag has 32 characters, as many as a hash:
        // a CRC of 1234 gives "CRC32", 23 zeros and "1234". A uint32_t has at most 10 digits, so
        // the number of zeros can't go negative.
        CRCString = "CRC32" + std::string(27 - digits.size(), '0') + digits;
    }
    FileSize = number("size", NumericalConvert::ToUInt32);
    DownloadType = number("download", NumericalConvert::ToInt32);
}

// One entry that can't be read is enough: a list counts as a whole, or it is fetched anew.
static bool isWhole(const Value& manifest) {
    try {
        for (const auto& [name, entry] : manifest.asMap())
            if (!entry.isNull() && !AssetBundleManifestAccessor::Param(0, entry).IsValid) return false;
        return true;
    } catch (const std::exception&) {
        return false;
    }
}

void AssetBundleManifestAccessor::setup(base::Bytes bytes, int revision) {
    overrideAssets_.clear();
    std::optional<Value> manifest = ManifestHelper::read(bytes);
    // A list that decodes but has a bad entry keeps its entries; it is IsReadable() that tells the
    // difference.
    isReadable_ = manifest && isWhole(*manifest);
    manifest_ = manifest.value_or(Value::map());
    bytes_ = std::move(bytes);
    revision_ = revision;
}

std::vector<std::string> AssetBundleManifestAccessor::Names() const {
    std::vector<std::string> names;
    if (!manifest_) return names;
    for (const auto& [name, entry] : manifest_->asMap()) names.emplace_back(name);
    return names;
}

std::optional<AssetBundleManifestAccessor::Param> AssetBundleManifestAccessor::getParam(const std::string& name) const {
    // An override wins even for a name the list lacks, but getParams() goes by the list's names
    // and won't show such a one.
    if (auto found = overrideAssets_.find(name); found != overrideAssets_.end()) return found->second;
    const Value* entry = manifest_ ? manifest_->find(name) : nullptr;
    if (!entry || entry->isNull()) return std::nullopt;
    return Param(revision_, *entry);
}

// A param without a hash is ignored, and an override set earlier stays.
void AssetBundleManifestAccessor::setOverride(const std::string& name, const Param& param) {
    if (param.IsValid) overrideAssets_[name] = param;
}

AssetBundleManifestAccessor::Files AssetBundleManifestAccessor::getParams(int downloadType) const {
    Files files;
    for (const std::string& name : Names()) {
        std::optional<Param> param = getParam(name);
        if (param && param->isDownloadable(downloadType)) files.emplace_back(name, param);
    }
    return files;
}

int64_t AssetBundleManifestAccessor::getTotalSize(int downloadType) const {
    // Sizes add up past 32 bits: two files of 3000000000 bytes make 6000000000.
    int64_t size = 0;
    for (const auto& [name, param] : getParams(downloadType)) size += param->FileSize;
    return size;
}

AssetBundleManifestAccessor::Files
AssetBundleManifestAccessor::diffList(const AssetBundleManifestAccessor& other) const {
    Files files;
    for (const std::string& name : Names()) {
        std::optional<Param> own = getParam(name), before = other.getParam(name);
        // A name that only the other list has isn't reported. Nor is a change of level or revision
        // alone, as Equals() looks at CRC, size and hash.
        if (own && !(before && own->Equals(*before))) files.emplace_back(name, own);
    }
    return files;
}

AssetBundleManifestAccessor::Files AssetBundleManifestAccessor::createUncachedList(const Files& list,
                                                                                   bool isUpdateOnly) {
    Files files;
    for (const auto& file : list) {
        // Stored files lie flat in one folder: the directories of the name are dropped, so its
        // last part has to be unique.
        std::string path = AppInfo::DiskPath() + "/" + std::string(Loader::getFileName(file.first));
        const Param param = file.second.value_or(Param());
        if (DownLoader::AssetBundleUpdateChecker::isUpdate(path, param.HashString, param.tag(), isUpdateOnly))
            files.push_back(file);
    }
    return files;
}

engine::Stream<AssetBundleManifestAccessor::Files>
AssetBundleManifestAccessor::createUncachedListAsync(int downloadType, bool isUpdateOnly) const {
    using List = engine::Stream<Files>;
    // Reading the heads of all files is what takes its time: several threads do it.
    std::vector<Files> groups(size_t(std::max(engine::device().processors, 1)) * 2);
    size_t count = 0;
    // Dealt out in turn: with 4 processors there are 8 groups, and files 0 and 8 share the first.
    // The joined result therefore doesn't keep the order of the list.
    for (auto& file : getParams(downloadType)) groups[count++ % groups.size()].push_back(std::move(file));
    std::vector<List> jobs;
    for (Files& group : groups)
        jobs.push_back(
            List::onPool([group = std::move(group), isUpdateOnly] { return createUncachedList(group, isUpdateOnly); }));
    return engine::whenAll(jobs).map([](const std::vector<Files>& lists) {
        Files all;
        for (const Files& list : lists) all.insert(all.end(), list.begin(), list.end());
        return all;
    });
}

}
