/*
 * Holds a list of bundles and finds assets in them. The `load` overloads for names fill
 * `assetFileNames_` and have the bundles kept in the memory cache; each entry in the list stands
 * for one use, which `unload` gives back. Searches go through `find` to the shared `AssetCache`,
 * so a bundle not yet there, or no cache at all, gives an empty answer rather than an error.
 * `isValid_` is shared with the callbacks, which can thus finish without touching this object.
 */
#include "assets/ResidentAsset.h"
#include "assets/AssetCache.h"
#include "assets/AsyncAssetLoader.h"
#include "core/ServiceLocator.h"

using engine::Stream;
using Accessor = std::shared_ptr<IO::AssetBundleAccessor>;

static std::string fileName(const std::string& path) { return std::string(IO::Loader::getFileName(path)); }

// --- bundles

Stream<float> ResidentAsset::load(const Names& names) {
    // Recorded at the call, not when somebody subscribes, and added to what is held already. A
    // name given twice is listed twice.
    assetFileNames_.insert(assetFileNames_.end(), names.begin(), names.end());
    *isValid_ = false;
    return Stream<float>::value(0).concat(loadAsync(names)).finally([isValid = isValid_] { *isValid = true; });
}

Stream<float> ResidentAsset::loadAsync(const Names& names) {
    if (names.empty()) return Stream<float>::value(1);
    std::vector<Stream<float>> loads;
    for (const std::string& name : names) loads.push_back(loadAsync(name));
    // The mean of all loads: 1, 0.5 and 0 give 0.5. Each load begins with a value of its own, so
    // the combined progress doesn't wait for the slowest to report.
    auto progress = engine::combineLatest(loads).map([](const std::vector<float>& all) {
        float sum = 0;
        for (float one : all) sum += one;
        return sum / float(all.size());
    });
    return Stream<float>::value(0).concat(progress);
}

Stream<float> ResidentAsset::loadAsync(const std::string& name) {
    if (name.empty()) return Stream<float>::value(1);
    // Each subscription gets its own status and its own load.
    return Stream<float>::defer([name] {
        auto status = std::make_shared<IO::Loader::DownLoadStatus>();
        // The memory cache keeps the bundle, until `unload` gives it back.
        auto bundle =
            IO::AsyncAssetLoader::loadAssetBundleAsync(name, status, true).flatMap([](const IO::SharedBundle&) {
                return Stream<float>::empty();
            });
        // The progress is asked for before the bundle's load is subscribed to, because a status
        // that is finished wouldn't end its stream. The closing 1 comes only after both have
        // ended, and not after an error.
        return Stream<float>::value(0)
            .concat(status->OnUpdateAsObservable().merge(bundle))
            .concat(Stream<float>::value(1));
    });
}

void ResidentAsset::load(const Names& fileNames, std::function<void()> onComplete) {
    if (!onComplete) onComplete = [] {};
    // Returns before `clear`, so an empty list leaves the held bundles alone.
    if (fileNames.empty()) return onComplete();
    // Unlike the overload that returns a stream, this one replaces the held bundles: the old uses
    // are given back first.
    clear();
    assetFileNames_ = fileNames;
    // Set to the full number before the first request, since a load may answer inside the call and
    // must not bring the count to zero early.
    auto missing = std::make_shared<size_t>(fileNames.size());
    auto onLoaded = [missing, isValid = isValid_, onComplete](const std::string&, const IO::LoadedValue&) {
        // For three names the count goes 3, 2, 1 and the third answer completes. The loader
        // doesn't call back for a load that fails for good, and then `onComplete` doesn't come
        // either.
        if (--*missing > 0) return;
        *isValid = true;
        onComplete();
    };
    for (const std::string& name : fileNames)
        ServiceLocator<IO::Loader>::Instance()->load("", name, onLoaded, nullptr, true);
}

void ResidentAsset::unload(const std::string& fileName) {
    // Removes one entry and gives one use back; a name listed twice needs two calls. Names that
    // aren't held are ignored, so no use of somebody else's is given back.
    auto found = std::find(assetFileNames_.begin(), assetFileNames_.end(), fileName);
    auto cache = ServiceLocator<IO::AssetCache>::InstanceOrNull();
    if (found == assetFileNames_.end() || !cache) return;
    cache->unload("", fileName);
    assetFileNames_.erase(found);
}

void ResidentAsset::unloadAll() {
    // Works on a copy, because `unload` erases from the list. The last bundle goes first.
    Names names = assetFileNames_;
    for (auto name = names.rbegin(); name != names.rend(); ++name) unload(*name);
}

void ResidentAsset::clear() {
    unloadAll();
    // Without a cache `unload` leaves the names in place, so they are removed here.
    assetFileNames_.clear();
}

// --- assets

Accessor ResidentAsset::find(const std::string& bundleName) {
    auto cache = ServiceLocator<IO::AssetCache>::InstanceOrNull();
    return cache ? cache->getCache("", bundleName) : nullptr;
}

Accessor ResidentAsset::find(const std::string& bundleName, const std::string& fileName) {
    Accessor bundle = find(bundleName);
    // Null both for a bundle that isn't there and for one without the file, which lets the callers
    // test once.
    return bundle && bundle->Contains(fileName) ? bundle : nullptr;
}

// The first answer that is one.
template <class F>
static auto firstOf(const ResidentAsset::Names& names, F load) {
    // Starts as an empty answer, which is what an empty list returns; `decltype` doesn't evaluate
    // `front`.
    decltype(load(names.front())) result{};
    // The order of the list decides: if two bundles hold the file, the one listed first wins and
    // the others aren't asked. Bundles are looked up by the last part of their path.
    for (const std::string& name : names)
        if ((result = load(fileName(name)))) break;
    return result;
}

ResidentAsset::Asset ResidentAsset::load(const std::string& bundleName, const std::string& fileName,
                                         AssetType type) const {
    Accessor bundle = find(bundleName, fileName);
    return bundle ? bundle->LoadAsset(fileName, type) : nullptr;
}
ResidentAsset::Asset ResidentAsset::load(const std::string& fileName, AssetType type) const {
    return firstOf(assetFileNames_, [&](const std::string& bundle) { return load(bundle, fileName, type); });
}

std::optional<IO::AssetList> ResidentAsset::loadAll(const std::string& bundleName) const {
    Accessor bundle = find(bundleName);
    // None means that the bundle isn't there; an empty list would mean that it holds nothing.
    return bundle ? std::optional(bundle->LoadAllAssets()) : std::nullopt;
}

ResidentAsset::Handle ResidentAsset::loadAsync(const std::string& bundleName, const std::string& fileName,
                                               AssetType type, Callback callback, StatusPtr status) const {
    Accessor bundle = find(bundleName, fileName);
    // Without a bundle no load begins, and the callback is dropped uncalled.
    return bundle ? Handle(bundle->loadAsync(fileName, type, std::move(callback), std::move(status))) : std::nullopt;
}
ResidentAsset::Handle ResidentAsset::loadAsync(const std::string& fileName, AssetType type, Callback callback,
                                               StatusPtr status) const {
    // Callback and status are copied for each try, since an earlier bundle may turn out not to
    // have the file.
    return firstOf(assetFileNames_,
                   [&](const std::string& bundle) { return loadAsync(bundle, fileName, type, callback, status); });
}

ResidentAsset::Assets ResidentAsset::loadAsync(const std::string& bundleName, const std::string& fileName,
                                               AssetType type, StatusPtr status) const {
    // The bundle is looked up at the call, not at the subscription: one that arrives later isn't
    // found by a stream asked for now.
    Accessor bundle = find(bundleName, fileName);
    return bundle ? Assets(bundle->loadAsync(fileName, type, std::move(status))) : std::nullopt;
}
ResidentAsset::Assets ResidentAsset::loadAsync(const std::string& fileName, AssetType type, StatusPtr status) const {
    return firstOf(assetFileNames_,
                   [&](const std::string& bundle) { return loadAsync(bundle, fileName, type, status); });
}

std::optional<Stream<IO::AssetList>> ResidentAsset::loadAllAsync(const std::string& bundleName, AssetType type,
                                                                 StatusPtr status) const {
    Accessor bundle = find(bundleName);
    // No file is named, so the presence of the bundle is the only condition.
    return bundle ? std::optional(bundle->loadAllAsync(type, std::move(status))) : std::nullopt;
}

std::optional<Stream<IO::AssetList>> ResidentAsset::loadAssetWithSubAssetsAsync(const std::string& bundleName,
                                                                                const std::string& fileName,
                                                                                AssetType type,
                                                                                StatusPtr status) const {
    // Here the main file has to be in the bundle, otherwise the answer is none.
    Accessor bundle = find(bundleName, fileName);
    return bundle ? std::optional(bundle->loadAssetWithSubAssetsAsync(fileName, type, std::move(status)))
                  : std::nullopt;
}

ResidentAsset::Names ResidentAsset::getNamesOfTypes(AssetType type) const {
    Names all;
    for (const std::string& file : assetFileNames_) {
        Accessor bundle = find(fileName(file));
        if (!bundle) continue;
        // Names found in several bundles are listed once, at their first place: "x", "y" and then
        // "y", "z" give "x", "y", "z".
        for (std::string& name : bundle->getNamesOfType(type))
            if (std::find(all.begin(), all.end(), name) == all.end()) all.push_back(std::move(name));
    }
    return all;
}
