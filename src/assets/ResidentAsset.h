#pragma once
#include "assets/AssetBundleAccessor.h"

// Bundles that stay open until they are given back. Assets are found by bundle and name, or by name alone in the first
// bundle that has one. Null means that these bundles don't have it, and nothing was begun.
class ResidentAsset {
public:
    using Names = std::vector<std::string>;
    using StatusPtr = IO::Loader::StatusPtr;
    using AssetType = const std::type_info&;
    using Asset = engine::Ref<engine::Target>;
    using Callback = std::function<void(const Asset&)>;

    ResidentAsset() = default;
    ResidentAsset(const ResidentAsset&) = delete;
    ~ResidentAsset() { Dispose(); }

    bool IsValid() const { return *isValid_; } // its loads have ended

    // Progress from 0 to 1. The bundles are this set's from the call on.
    engine::Stream<float> load(const Names& names);
    static engine::Stream<float> loadAsync(const Names& names); // without making them its own
    static engine::Stream<float> loadAsync(const std::string& name);
    // In place of those that it has.
    void load(const Names& fileNames, std::function<void()> onComplete);

    void unload(const std::string& fileName);
    void unloadAll();
    void clear();
    void Dispose() { clear(); }

    Asset load(const std::string& bundleName, const std::string& fileName, AssetType type) const;
    Asset load(const std::string& fileName, AssetType type) const;
    template <class T>
    engine::Ref<T> load(const std::string& bundleName, const std::string& fileName) const {
        return dynamic_cast<T*>(load(bundleName, fileName, typeid(T)).get());
    }
    template <class T>
    engine::Ref<T> load(const std::string& fileName) const {
        return dynamic_cast<T*>(load(fileName, typeid(T)).get());
    }
    std::optional<IO::AssetList> loadAll(const std::string& bundleName) const;

    using Handle = std::optional<engine::Subscription>;
    Handle loadAsync(const std::string& bundleName, const std::string& fileName, AssetType type, Callback callback,
                     StatusPtr status = nullptr) const;
    Handle loadAsync(const std::string& fileName, AssetType type, Callback callback, StatusPtr status = nullptr) const;

    using Assets = std::optional<engine::Stream<Asset>>;
    Assets loadAsync(const std::string& bundleName, const std::string& fileName, AssetType type,
                     StatusPtr status = nullptr) const;
    Assets loadAsync(const std::string& fileName, AssetType type, StatusPtr status = nullptr) const;
    std::optional<engine::Stream<IO::AssetList>> loadAllAsync(const std::string& bundleName, AssetType type,
                                                              StatusPtr status = nullptr) const;
    std::optional<engine::Stream<IO::AssetList>> loadAssetWithSubAssetsAsync(const std::string& bundleName,
                                                                             const std::string& fileName,
                                                                             AssetType type,
                                                                             StatusPtr status = nullptr) const;

    Names getNamesOfTypes(AssetType type) const;

private:
    static std::shared_ptr<IO::AssetBundleAccessor> find(const std::string& bundleName);
    static std::shared_ptr<IO::AssetBundleAccessor> find(const std::string& bundleName, const std::string& fileName);

    Names assetFileNames_;
    std::shared_ptr<bool> isValid_ = std::make_shared<bool>(false); // loads may outlive this
};
