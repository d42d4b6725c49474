#pragma once
#include "assets/AssetBundleOperator.h"
#include <map>
#include <unordered_map>

namespace IO {

// An open bundle whose assets are asked for by short name, in any letter case, and by kind: "face" as a texture is
// "chara/face.png". It is shared; the bundle closes when the last holder lets go.
class AssetBundleAccessor : public std::enable_shared_from_this<AssetBundleAccessor> {
public:
    using AssetType = const std::type_info&;

    AssetBundleAccessor() = default;
    AssetBundleAccessor(const AssetBundleAccessor&) = delete;
    ~AssetBundleAccessor() { Dispose(); }

    void setup(engine::Ref<engine::Bundle> bundle);
    // One unit when it is ready. A second call waits for the first. Small bundles, and those that are forced, are ready
    // at once, others a frame later.
    engine::Stream<engine::Unit> setupAsync(engine::Ref<engine::Bundle> bundle, bool isForceSync = false);
    engine::Stream<engine::Unit> setupAsync();
    void Unload(bool unloadAllLoadedObjects);
    void Dispose() { Unload(false); }

    void hold() { holders_++; }
    void letGo();

    AssetBundleOperator* Operator() const { return op_.get(); } // null before it is ready and after it is closed
    bool IsLoading() const { return op_ && op_->IsLoading(); }

    std::string getPathOfType(const std::string& name, AssetType type) const;
    template <class T>
    std::string getPath(const std::string& name) const {
        return getPathOfType(name, typeid(T));
    }
    std::string getPath(const std::string& name) const;
    std::vector<std::string> getNamesOfType(AssetType type) const;
    bool Contains(const std::string& name) const;
    std::string dumpPaths() const;

    engine::Ref<engine::Target> LoadAsset(const std::string& name, AssetType type = typeid(engine::Target)) const {
        return op_ ? op_->LoadAsset(getPathOfType(name, type), type) : nullptr;
    }
    template <class T>
    engine::Ref<T> LoadAsset(const std::string& name) const {
        return dynamic_cast<T*>(LoadAsset(name, typeid(T)).get());
    }
    std::vector<engine::Ref<engine::Target>> LoadAllAssets(AssetType type = typeid(engine::Target)) const {
        return op_ ? op_->LoadAllAssets(type) : std::vector<engine::Ref<engine::Target>>();
    }

    // Disposing what this gives cancels the load. The callback may be null.
    engine::Subscription loadAsync(const std::string& name, AssetType type, AssetBundleOperator::Callback callback,
                                   Loader::StatusPtr status = nullptr) const;
    engine::Stream<engine::Ref<engine::Target>> loadAsync(const std::string& name, AssetType type,
                                                          Loader::StatusPtr status = nullptr) const;
    template <class T>
    engine::Stream<engine::Ref<T>> loadAsync(const std::string& name, Loader::StatusPtr status = nullptr) const {
        return detail::cast<T>(loadAsync(name, typeid(T), std::move(status)));
    }
    engine::Stream<AssetList> loadAllAsync(AssetType type, Loader::StatusPtr status = nullptr) const;
    template <class T>
    engine::Stream<std::vector<engine::Ref<T>>> loadAllAsync(Loader::StatusPtr status = nullptr) const {
        return detail::castAll<T>(loadAllAsync(typeid(T), std::move(status)));
    }
    // The asset of that path with what belongs to it.
    engine::Stream<AssetList> loadAssetWithSubAssetsAsync(const std::string& name, AssetType type,
                                                          Loader::StatusPtr status = nullptr) const;
    template <class T>
    engine::Stream<std::vector<engine::Ref<T>>> loadAssetWithSubAssetsAsync(const std::string& name,
                                                                            Loader::StatusPtr status = nullptr) const {
        return detail::castAll<T>(loadAssetWithSubAssetsAsync(name, typeid(T), std::move(status)));
    }

private:
    struct Place {
        const std::type_info* type;
        std::string path;
    };
    void collectAssetNamesGroup(const std::vector<std::string>& names);
    const std::vector<Place>* find(const std::string& name) const;

    std::optional<engine::OneShotSubject<engine::Unit>> asyncSubject_;
    std::unique_ptr<AssetBundleOperator> op_;
    engine::Subscription setupTask_;
    base::OrderedMap<std::string, std::vector<Place>> pathOfTypes_; // by lower-case name
    int holders_ = 0;
};

}
