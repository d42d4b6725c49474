#pragma once
#include "base/OrderedMap.h"
#include "core/containers/RefCountDisposable.h"
#include "engine/Object.h"
#include "engine/Stream.h"
#include "engine/animation/AnimationClip.h"

namespace engine {
class AnimatorController;
class Texture2D;
}

namespace Common::Avatar {

class AttachmentParts;
class BlendingParts;

// Keeps what figures are made of, so that several of one character share it. Each asset goes when nobody counts on it
// any more; the last ones that were loaded are kept a while longer. Used through `Singleton<AvatarAssetsCache>`.
class AvatarAssetsCache : public std::enable_shared_from_this<AvatarAssetsCache> {
public:
    class DisposableAssetBase {
    public:
        explicit DisposableAssetBase(std::string id) : Id(std::move(id)), UniqueId(std::max(uniqueIdCounter_g++, 1u)) {}
        virtual ~DisposableAssetBase() = default;
        virtual void Dispose() {}

        const std::string Id;
        const uint32_t UniqueId;

    private:
        static inline uint32_t uniqueIdCounter_g = 1;
    };
    template <class T>
    class DisposableAsset : public DisposableAssetBase {
    public:
        DisposableAsset(std::string id, T* asset) : DisposableAssetBase(std::move(id)), asset_(asset) {}
        T* Asset() const { return asset_; }
        void Dispose() override { // an object template stays its bundle's
            if constexpr (std::is_base_of_v<engine::Asset, T>)
                if (asset_) engine::destroy(asset_);
            asset_ = nullptr;
        }

    private:
        engine::Ref<T> asset_;
    };
    enum class SecondCacheType { Parts, Clip, Controller, CubeMap, Shadow };
    using Entry = Container::RefCountDisposable<std::shared_ptr<DisposableAssetBase>>;
    using Names = std::vector<std::string>;
    template <class T>
    using Ptrs = std::vector<std::shared_ptr<T>>;
    using Clip = DisposableAsset<engine::AnimationClip>;
    using Clips = base::OrderedMap<std::string, engine::Ref<engine::AnimationClip>>; // by the controller's clips
    using ClipNames = base::OrderedMap<std::string, std::string>;

    AvatarAssetsCache();
    virtual ~AvatarAssetsCache() { releaseAll(); }
    AvatarAssetsCache(const AvatarAssetsCache&) = delete;

    // --- counting

    static int nameHash(std::string_view name); // names of one hash are one asset
    // The asset of that name: the new one, unless there is one already. The caller owes a `release`.
    template <class T>
    std::shared_ptr<T> regist(const std::string& name, const std::shared_ptr<T>& asset, SecondCacheType type) {
        Entry& entry = registImpl(name, asset);
        std::shared_ptr<T> taken = cast<T>(entry.getDisposable());
        regist2ndCache(entry, type);
        return taken;
    }
    template <class T>
    Ptrs<T> regist(const Names& names, const Ptrs<T>& assets, SecondCacheType type) {
        Ptrs<T> all; // taken before the cache may let anything go
        for (size_t i = 0; i < names.size(); ++i)
            all.push_back(cast<T>(registImpl(names[i], assets[i]).getDisposable()));
        for (const std::string& name : names)
            if (Entry* entry = find(nameHash(name))) regist2ndCache(*entry, type);
        return all;
    }
    template <class T>
    std::shared_ptr<T> getCache(const std::string& name) const {
        Entry* entry = find(nameHash(name));
        return entry ? cast<T>(entry->getDisposable()) : nullptr;
    }
    template <class T>
    std::shared_ptr<T> getCacheWeakReference(const std::string& name) const { // without counting
        Entry* entry = find(nameHash(name));
        return entry ? cast<T>(entry->getDisposableWeakReference()) : nullptr;
    }
    void regist2ndCache(Entry& entry, SecondCacheType type);
    void release(const std::string& name) { release(nameHash(name)); }
    void release(int hash);
    void release(int hash, uint32_t uniqueId); // only if it is still the same one
    void release2ndCache();
    void releaseAll();
    void Dispose() { releaseAll(); }
    std::string dump() const;

    // --- bundles

    static const std::string& AllStatesAnimationControllerPath(); // of the controller that all bodies share
    static std::string getAssetBundleName(const std::string& shortName);
    static std::string _getPartsAssetBundleName(const std::string& model);
    static std::string getSpSkillAssetBundleName(const std::string& model);
    static std::string getPartsAssetBundleName(const std::string& model);
    static std::string getClipAssetBundleName(const std::string& clip,
                                              const std::function<bool(const std::string& state)>& contains,
                                              const std::function<std::string(const std::string& state)>& getCategory);
    static std::string _getAnimClipAssetBundleName(const std::string& clip);
    static std::string createUniqueAttachPartsName(const std::string& id, const std::string& model) {
        return id + "/" + model;
    }
    virtual Names createAttachPartsName(const Names& attachments) const;

    // --- loading. Lists count for the caller; what they need meanwhile goes with the subscription.

    template <class T>
    using Load = engine::Stream<engine::Ref<T>>;
    virtual Load<engine::AnimatorController> loadAnimatorController();
    Load<engine::AnimatorController> loadAnimatorController(const std::string& name);
    Load<engine::Object> loadHumanoidAvatarTemplate();
    Load<engine::Object> loadShadow();
    Load<engine::Texture2D> loadCubeMap(const std::string& name = "cubemap_chr");
    engine::Stream<std::shared_ptr<Clip>> loadAnimationClip(const std::string& name);
    virtual engine::Stream<Ptrs<Clip>> loadAnimationClips(const Names& names);
    virtual engine::Stream<Clips> loadAnimations(const ClipNames& clips);
    engine::Stream<Clips> loadAnimationsAll(const ClipNames& clips);
    virtual engine::Stream<std::shared_ptr<BlendingParts>> loadParts(const std::string& id);
    engine::Stream<Ptrs<BlendingParts>> loadAllParts(const Names& ids);
    virtual engine::Stream<std::shared_ptr<AttachmentParts>> loadAttachmentParts(const std::string& keyName);
    engine::Stream<Ptrs<AttachmentParts>> loadAllAttachmentPartsFromPartsIdList(const Names& keyNames);
    engine::Stream<Ptrs<AttachmentParts>> loadAllAttachmentParts(const Names& ids) {
        return loadAllAttachmentPartsFromPartsIdList(createAttachPartsName(ids));
    }

private:
    // The last ones that were counted on, each a while longer.
    struct DequeCache {
        std::vector<std::pair<int, uint32_t>> array_; // names and assets; 0: free
        uint32_t count_ = 0;
    };

    template <class T>
    static std::shared_ptr<T> cast(const std::shared_ptr<DisposableAssetBase>& asset) {
        auto found = std::dynamic_pointer_cast<T>(asset);
        if (asset && !found) throw std::bad_cast();
        return found;
    }
    Entry& registImpl(const std::string& name, std::shared_ptr<DisposableAssetBase> asset);
    Entry* find(int hash) const;
    auto alive() { return weak_from_this().lock(); } // for what still loads when a restart lets go of this
    void giveBack(int hash, Entry& entry);
    template <class T>
    Load<T> loadShared(const std::string& name, const std::string& bundle, SecondCacheType type);
    template <class T>
    engine::Stream<Ptrs<T>> loadList(const Names& names,
                                     std::function<engine::Stream<std::shared_ptr<T>>(const std::string&)> load,
                                     SecondCacheType type);

    base::OrderedMap<int, std::shared_ptr<Entry>> assetCache_;
    std::vector<DequeCache> asset2ndCacheList_;
};

}
