/*
 * Keeps opened bundles under keys of group and bare file name, and counts their users. A bundle
 * enters through load or loadAsync, which first try addRef, so a known name gets no second entry.
 * unload merely lowers the count; closing is the work of unloadFlushForce, which eachUpdate runs
 * once a flush was asked for. Entries are shared pointers, so one bundle can stand under several
 * groups with one common count.
 */
#include "assets/AssetCache.h"
#include "assets/AssetBundleAccessor.h"

namespace IO {

COMPONENT(AssetCache)

static std::string bareName(const std::string& assetName) {
    // Folders and the last extension go: "jp/scene/a.b.bundle" gives "a.b". Without a dot, rfind
    // gives npos and substr keeps the whole name.
    std::string_view name = Loader::getFileName(assetName);
    return std::string(name.substr(0, name.rfind('.')));
}

// Somebody else may still use the bundle; then he closes it.
void AssetCache::Cache::clear(bool isAll) {
    // Emptied first, so a second call through another group's key finds null and doesn't let go
    // twice.
    Accessor accessor = std::exchange(asset, nullptr);
    if (!accessor) return;
    if (isAll) accessor->Unload(true);
    accessor->letGo();
}

AssetCache::Entry AssetCache::findCache(const std::string& groupName, const std::string& assetName,
                                        bool& isOtherGroup) const {
    const std::string name = bareName(assetName);
    if (const Entry* own = cache_.find(getKeyName(groupName, name))) return *own;
    isOtherGroup = true;
    for (const auto& [key, entry] : cache_) {
        // The part between the first colon and the next is compared: "jp:title" gives "title". A
        // group name with a colon would break this.
        std::string_view rest = std::string_view(key).substr(key.find(':') + 1);
        if (rest.substr(0, rest.find(':')) == name) return entry;
    }
    return nullptr;
}

AssetCache::Accessor AssetCache::getCache(const std::string& groupName, const std::string& assetName) const {
    bool isOtherGroup = false;
    Entry found = findCache(groupName, assetName, isOtherGroup);
    return found ? found->asset : nullptr;
}

int AssetCache::RefCount(const std::string& groupName, const std::string& assetName) const {
    const Entry* found = cache_.find(getKeyName(groupName, bareName(assetName)));
    return found ? (*found)->refCount : 0;
}

bool AssetCache::addRef(const std::string& groupName, const std::string& assetName) {
    bool isOtherGroup = false;
    Entry found = findCache(groupName, assetName, isOtherGroup);
    if (!found) return false;
    if (!isOtherGroup) found->refCount++;
    cache_.set(getKeyName(groupName, assetName), found);
    return true;
}

void AssetCache::load(const std::string& groupName, const std::string& assetName, Accessor accessor) {
    const std::string name = bareName(assetName);
    if (!accessor || addRef(groupName, name)) return;
    // Pairs with letGo in Cache::clear.
    accessor->hold();
    cache_.set(getKeyName(groupName, name), std::make_shared<Cache>(Cache{std::move(accessor)}));
}

engine::Stream<engine::Unit> AssetCache::loadAsync(const std::string& groupName, const std::string& assetName,
                                                   engine::Ref<engine::Bundle> bundle, bool isForceSync) {
    if (!bundle || addRef(groupName, bareName(assetName))) return engine::unit();
    auto accessor = std::make_shared<AssetBundleAccessor>();
    // Filed before the set-up starts, so that IsLoading and later look-ups already see it.
    load(groupName, assetName, accessor);
    return accessor->setupAsync(bundle, isForceSync);
}

void AssetCache::unload(const std::string& groupName, const std::string& assetName) {
    if (assetName.empty()) return;
    if (const Entry* found = cache_.find(getKeyName(groupName, bareName(assetName)))) (*found)->refCount--;
}

void AssetCache::unloadGroup(const std::string& groupName) {
    for (auto& [key, entry] : cache_) {
        // The colon belongs to the prefix, else "jp" would also match the keys of "jp2".
        if (!key.starts_with(groupName + ":")) continue;
        entry->refCount = 0;
        isUnloadFlush_ = true;
    }
}

void AssetCache::unloadAll() {
    for (auto& [key, entry] : cache_) entry->refCount = 0;
    isUnloadFlush_ = true;
}

void AssetCache::unloadFlush() { isUnloadFlush_ = true; }

void AssetCache::unloadFlushForce() {
    isUnloadFlush_ = false;
    // Keys are gathered first, because erasing inside the loop over cache_ would disturb it.
    std::vector<std::string> unused;
    for (const auto& [key, entry] : cache_)
        if (entry->refCount < 1) unused.push_back(key);
    for (const std::string& key : unused) {
        Entry entry = cache_.at(key);
        cache_.erase(key);
        entry->clear(false);
    }
}

void AssetCache::clear() {
    for (auto& [key, entry] : std::exchange(cache_, {})) entry->clear(true);
}

engine::Routine AssetCache::clearAsync() {
    while (!cache_.empty()) {
        Entry entry = cache_.front().second;
        // The key is copied, since erase would otherwise get a reference into the very element it
        // destroys.
        cache_.erase(std::string(cache_.front().first));
        co_await engine::until([&] { return !entry->asset || !entry->asset->IsLoading(); });
        entry->clear(true);
        co_await engine::nextFrame();
    }
}

bool AssetCache::IsLoading() const {
    return std::any_of(cache_.begin(), cache_.end(),
                       [](const auto& one) { return one.second->asset && one.second->asset->IsLoading(); });
}

void AssetCache::eachUpdate() {
    if (isUnloadFlush_) unloadFlushForce();
}

void AssetCache::appQuit() {
    // No further update is awaited here: all counts drop to 0 and the sweep runs at once.
    unloadAll();
    unloadFlushForce();
}

}
