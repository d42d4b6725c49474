#pragma once
#include "base/OrderedMap.h"
#include "engine/Component.h"
#include "engine/Stream.h"

namespace engine {
class Bundle;
}

namespace IO {

class AssetBundleAccessor;

// Bundles that stay open, by the group that has loaded them, with the number of their users. What nobody uses any more
// closes at the next sweep.
class AssetCache : public engine::Component {
public:
    using Accessor = std::shared_ptr<AssetBundleAccessor>;

    static std::string getKeyName(const std::string& groupName, const std::string& assetName) {
        return groupName + ":" + assetName;
    }

    // Names may have folders and an extension. A bundle is found in any group, if not in this one.
    Accessor getCache(const std::string& groupName, const std::string& assetName) const;
    int RefCount(const std::string& groupName, const std::string& assetName) const; // 0: not there

    bool addRef(const std::string& groupName, const std::string& assetName);
    void load(const std::string& groupName, const std::string& assetName, Accessor accessor);
    // Files a bundle that was just opened; one unit when it is ready.
    engine::Stream<engine::Unit> loadAsync(const std::string& groupName, const std::string& assetName,
                                           engine::Ref<engine::Bundle> bundle, bool isForceSync);

    void unload(const std::string& groupName, const std::string& assetName); // one use
    void unloadGroup(const std::string& groupName);
    void unloadAll();
    void unloadFlush(); // at the next update
    void unloadFlushForce();

    // With all that was loaded from them.
    void clear();
    engine::Routine clearAsync(); // one in each frame

    bool IsLoading() const;

    void eachUpdate() override;
    void appQuit() override;
    void destroyed() override { clear(); }

private:
    struct Cache {
        Accessor asset; // null: closed
        int refCount = 1;
        void clear(bool isAll);
    };
    using Entry = std::shared_ptr<Cache>; // may stand under several groups
    Entry findCache(const std::string& groupName, const std::string& assetName, bool& isOtherGroup) const;

    base::OrderedMap<std::string, Entry> cache_;
    bool isUnloadFlush_ = false;
};

}
