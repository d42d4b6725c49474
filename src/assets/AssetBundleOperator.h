#pragma once
#include "assets/Loader.h"
#include "engine/Stream.h"
#include "engine/files/Bundle.h"

namespace IO {

using AssetList = std::vector<engine::Ref<engine::Target>>;

namespace detail {
template <class T>
engine::Stream<engine::Ref<T>> cast(const engine::Stream<engine::Ref<engine::Target>>& assets) {
    return assets.map(
        [](const engine::Ref<engine::Target>& asset) { return engine::Ref<T>(dynamic_cast<T*>(asset.get())); });
}
template <class T>
engine::Stream<std::vector<engine::Ref<T>>> castAll(const engine::Stream<AssetList>& assets) {
    return assets.map([](const AssetList& list) {
        std::vector<engine::Ref<T>> all;
        for (const auto& asset : list) all.push_back(dynamic_cast<T*>(asset.get()));
        return all;
    });
}
}

// Loads assets from one open bundle by their full paths, and counts the loads that are under way.
class AssetBundleOperator {
public:
    using AssetType = const std::type_info&;
    using Callback = std::function<void(const engine::Ref<engine::Target>&)>;
    using Assets = engine::Stream<engine::Ref<engine::Target>>;

    explicit AssetBundleOperator(engine::Ref<engine::Bundle> bundle) : bundle_(std::move(bundle)) {}
    void Unload(bool unloadAllLoadedObjects);

    engine::Ref<engine::Bundle> Bundle() const { return bundle_; }
    bool IsLoading() const { return *asyncLoadCount_ > 0; }
    static int TotalAsyncLoadCount();
    static void TotalAsyncLoadCount(int count);

    engine::Ref<engine::Target> LoadAsset(const std::string& path, AssetType type = typeid(engine::Target)) const;
    AssetList LoadAllAssets(AssetType type = typeid(engine::Target)) const;
    bool Contains(const std::string& path) const;
    std::vector<std::string> GetAllAssetNames() const;
    std::string dumpAllAssetNames() const;

    // What a missing asset does depends on the priority of loading: under `High` it comes as null, else as an error.
    // The form with a callback drops errors, but the status has them.
    engine::Subscription loadAsync(const std::string& path, AssetType type, Callback callback,
                                   Loader::StatusPtr status = nullptr) const;
    Assets loadAsync(const std::string& path, AssetType type, Loader::StatusPtr status = nullptr) const;
    engine::Stream<AssetList> loadAllAsync(AssetType type, Loader::StatusPtr status = nullptr) const;
    engine::Stream<AssetList> loadAssetWithSubAssetsAsync(const std::string& path, AssetType type,
                                                          Loader::StatusPtr status = nullptr) const;

private:
    engine::Stream<AssetList> loadList(std::vector<std::string> paths, AssetType type, Loader::StatusPtr status,
                                       std::string name = "") const;

    engine::Ref<engine::Bundle> bundle_;
    std::shared_ptr<int> asyncLoadCount_ = std::make_shared<int>(0); // loads may outlive this
};

}
