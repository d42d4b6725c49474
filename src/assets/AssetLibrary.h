#pragma once
#include "base/Text.h"
#include "engine/Ref.h"
#include "engine/Subscription.h"
#include "math/CRC32.h"
#include <string>
#include <unordered_map>

namespace engine {
class Material;
}

namespace Container {

// Finds assets again that somebody else keeps: it keeps none of them itself.
template <class T>
class WeakAssets {
public:
    // What lives under this key. Where nothing does, `asset` is remembered.
    engine::Ref<T> findOrAdd(base::Hash key, T* asset) {
        Entry& entry = entryOf(key);
        if (!entry.asset && asset) entry.remember(asset);
        return entry.asset;
    }
    engine::Ref<T> find(base::Hash key) {
        sweep();
        auto found = entries_.find(key);
        return found == entries_.end() ? nullptr : found->second.asset;
    }
    void clear() {
        counter_ = 0;
        entries_.clear();
    }

private:
    struct Entry final : engine::Owned {
        T* asset = nullptr;
        void remember(T* target) {
            asset = target;
            join(target->anchor());
        }
        void release() override { asset = nullptr; }
    };
    Entry& entryOf(base::Hash key) {
        sweep();
        return entries_[key];
    }
    void sweep() {
        if (++counter_ % gcTiming_ == 0) std::erase_if(entries_, [](auto& entry) { return !entry.second.asset; });
    }

    static constexpr uint32_t gcTiming_ = 1024;
    std::unordered_map<base::Hash, Entry> entries_;
    uint32_t counter_ = 0;
};

// Assets by name, in any letter case.
template <class T>
class AssetLibrary {
public:
    engine::Ref<T> find(const std::string& key) { return library_.find(createKey(key)); }
    // Answers the one that is to be used: an earlier one if it still lives.
    engine::Ref<T> add(const std::string& key, T* asset) { return library_.findOrAdd(createKey(key), asset); }
    void clear() { library_.clear(); }

private:
    static base::Hash createKey(const std::string& key) { return PMath::CRC32::compute(base::toLower(key)); }
    WeakAssets<T> library_;
};

// Lets models share materials of equal name, shader and picture.
class MaterialLibrary {
public:
    engine::Ref<engine::Material> find(engine::Material* mtl);
    void clear() { materials_.clear(); }
    static base::Hash createKey(const engine::Material& mtl);

private:
    WeakAssets<engine::Material> materials_;
};

}
