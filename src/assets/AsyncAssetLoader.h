#pragma once
#include "assets/AssetBundleAccessor.h"
#include "core/containers/RefCountDisposable.h"

namespace engine {
class Texture2D;
}

namespace IO {

// An open bundle that several share. It closes when the last one has given it back.
using SharedBundle = std::shared_ptr<Container::RefCountDisposable<std::shared_ptr<AssetBundleAccessor>>>;

// Loads bundles, single assets and files as streams. Nothing begins before somebody subscribes, and disposing the
// subscription stops it.
//
//     AsyncAssetLoader::loadAssetBundleAssetAsync<Texture2D>(path, "chr3_1001").bindTo(*this).subscribe(show);
class AsyncAssetLoader {
public:
    using StatusPtr = Loader::StatusPtr;
    using Files = AssetBundleManifestAccessor::Files;
    using Param = AssetBundleManifestAccessor::Param;

    // The bundle is the subscriber's while the stream runs. Who keeps it longer takes a reference.
    static engine::Stream<SharedBundle> loadAssetBundleAsync(const std::string& url, StatusPtr status = nullptr,
                                                             bool isUseMemoryCache = false);
    static engine::Stream<SharedBundle> loadAssetBundleAsync(const engine::Stream<std::string>& url,
                                                             StatusPtr status = nullptr, bool isUseMemoryCache = false);
    // Looks at once whether it is open already; main thread only.
    static engine::Stream<SharedBundle> loadAssetBundleAsyncUnsafe(const std::string& url, StatusPtr status = nullptr,
                                                                   bool isUseMemoryCache = false);
    static SharedBundle getCache(const std::string& url);

    // `Url` is a text or a stream of one.
    template <class T, class Url>
    static engine::Stream<engine::Ref<T>> loadAssetBundleAssetAsync(const Url& url, const std::string& assetName);
    template <class T, class Url>
    static engine::Stream<std::vector<engine::Ref<T>>>
    loadAssetBundleAssetsAsync(const Url& url, const std::vector<std::string>& assetNames);
    template <class T, class Url>
    static engine::Stream<std::vector<engine::Ref<T>>> loadAssetBundleAllAssetAsync(const Url& url);

    // From what is packaged with the game. Null where there is no such asset.
    template <class T>
    static engine::Stream<engine::Ref<T>> loadResourcesAsync(const std::string& name, StatusPtr status = nullptr) {
        return detail::cast<T>(loadResourcesAsync(name, typeid(T), std::move(status)));
    }
    static engine::Stream<engine::Ref<engine::Target>>
    loadResourcesAsync(const std::string& name, const std::type_info& type, StatusPtr status = nullptr);

    // Files on the device. `isForce` fetches them although they are stored.
    static engine::Stream<std::string> installAssetAsync(const std::string& url, StatusPtr status = nullptr,
                                                         bool isForce = false, std::optional<Param> manifest = {});
    static engine::Stream<double> installAssetsAsync(const Files& paramList, bool isUseManifest); // 0 to their number
    static engine::Stream<Files> createUncachedList(const Files& list, bool isUpdateOnly, bool isUseManifest);
    static engine::Stream<base::Bytes> downloadBinaryAssetAsync(const std::string& url, StatusPtr status = nullptr,
                                                                bool isForce = false);
    static engine::Stream<engine::Ref<engine::Texture2D>>
    downloadPNGAsync(const std::string& url, StatusPtr status = nullptr, bool isForce = false);
    static engine::Stream<base::Bytes> loadBinaryFileAsync(const std::string& path);
    static engine::Stream<engine::Ref<engine::Texture2D>> loadPNGFileAsync(const std::string& path);

private:
    static engine::Stream<SharedBundle> loadAssetBundleAsyncCore(const std::string& url, StatusPtr status,
                                                                 bool isUseMemoryCache);
};

}

// Loads from a bundle that comes as a stream. The bundle stays open until the asset is there.
struct AsyncAssetLoaderExtension {
    using Bundles = engine::Stream<IO::SharedBundle>;

    template <class T>
    static engine::Stream<engine::Ref<T>> loadAsync(const Bundles& source, const std::string& name) {
        return IO::detail::cast<T>(loadAsync(source, name, typeid(T)));
    }
    template <class T>
    static engine::Stream<std::vector<engine::Ref<T>>> loadAllAsync(const Bundles& source) {
        return IO::detail::castAll<T>(loadAllAsync(source, typeid(T)));
    }
    // One load after the other from the same bundle.
    template <class T>
    static engine::Stream<T>
    loadSequential(const Bundles& source,
                   const std::vector<std::function<engine::Stream<T>(IO::AssetBundleAccessor&)>>& functions) {
        if (functions.empty()) return engine::Stream<T>::value({});
        return use<T>(source, [functions](const std::shared_ptr<IO::AssetBundleAccessor>& bundle) {
            std::vector<engine::Stream<T>> all;
            for (auto& function : functions)
                all.push_back(engine::Stream<T>::defer([function, bundle] { return function(*bundle); }));
            return engine::concat(all);
        });
    }

    static engine::Stream<engine::Ref<engine::Target>> loadAsync(const Bundles& source, const std::string& name,
                                                                 const std::type_info& type);
    static engine::Stream<IO::AssetList> loadAllAsync(const Bundles& source, const std::type_info& type);

private:
    template <class T>
    static engine::Stream<T>
    use(const Bundles& source,
        std::function<engine::Stream<T>(const std::shared_ptr<IO::AssetBundleAccessor>& bundle)> load) {
        return source.flatMap([load](const IO::SharedBundle& bundle) {
            return engine::Stream<T>::defer([load, bundle] {
                auto accessor = bundle->getDisposable();
                return load(accessor).finally([bundle] { bundle->Dispose(); });
            });
        });
    }
};

namespace IO {

template <class T, class Url>
engine::Stream<engine::Ref<T>> AsyncAssetLoader::loadAssetBundleAssetAsync(const Url& url,
                                                                           const std::string& assetName) {
    return AsyncAssetLoaderExtension::loadAsync<T>(loadAssetBundleAsync(url), assetName);
}

template <class T, class Url>
engine::Stream<std::vector<engine::Ref<T>>> AsyncAssetLoader::loadAssetBundleAllAssetAsync(const Url& url) {
    return AsyncAssetLoaderExtension::loadAllAsync<T>(loadAssetBundleAsync(url));
}

template <class T, class Url>
engine::Stream<std::vector<engine::Ref<T>>>
AsyncAssetLoader::loadAssetBundleAssetsAsync(const Url& url, const std::vector<std::string>& assetNames) {
    using List = std::vector<engine::Ref<T>>;
    if (assetNames.empty()) return engine::Stream<List>::value({});
    return engine::Stream<List>::defer([url, assetNames] {
        auto bundle = loadAssetBundleAsync(url).share();
        std::vector<engine::Stream<engine::Ref<T>>> loads;
        for (const std::string& name : assetNames)
            if (!name.empty()) loads.push_back(AsyncAssetLoaderExtension::loadAsync<T>(bundle, name));
        return engine::whenAll(loads);
    });
}

}
