/*
 * Offers bundles, packaged resources and downloaded files as streams. A bundle is looked for among
 * the shared ones, then in AssetCache, and is requested from the Loader only after that; take
 * turns what the Loader delivers into a shared bundle that later callers join. Uses of it are
 * counted, and its release action removes it from the shared ones. Files are installed on the disk
 * first and then read on the pool.
 */
#include "assets/AsyncAssetLoader.h"
#include "app/AppInfo.h"
#include "assets/AssetCache.h"
#include "assets/AssetDataBase.h"
#include "assets/DownLoader.h"
#include "assets/FileDataBase.h"
#include "core/ServiceLocator.h"
#include "core/Singleton.h"
#include "engine/drawing/Texture.h"
#include "engine/files/Files.h"

namespace IO {

using engine::Observer;
using engine::Ref;
using engine::Stream;
using engine::Subscription;
using engine::Target;
using engine::Unit;
using Accessor = std::shared_ptr<AssetBundleAccessor>;

// --- bundles

// By file name: a bundle is the same in every folder. It outlives the program's end, since a bundle that is being set
// up then is held by those who wait for it.
static std::unordered_map<std::string, SharedBundle>& assetBundleCache_g() {
    static auto& cache = *new std::unordered_map<std::string, SharedBundle>;
    return cache;
}

// After a restart an accessor may be left whose bundle was closed.
SharedBundle AsyncAssetLoader::getCache(const std::string& url) {
    auto found = assetBundleCache_g().find(std::string(Loader::getFileName(url)));
    if (found == assetBundleCache_g().end()) return nullptr;
    Accessor accessor = found->second->getDisposableWeakReference();
    // An entry whose bundle is closed stays in the map; take later puts a new one in its place
    // under the same key.
    return accessor && accessor->Operator() && accessor->Operator()->Bundle() ? found->second : nullptr;
}

static SharedBundle share(const Accessor& accessor, const std::string& key) {
    // This hold is paired with the letGo in the release action below.
    accessor->hold();
    return std::make_shared<SharedBundle::element_type>(accessor, [key](const Accessor& released) {
        auto& cache = assetBundleCache_g();
        auto found = cache.find(key);
        SharedBundle entry; // goes after its own action
        // The accessors are compared because the key may belong to a newer bundle by now, which an
        // old one's release mustn't remove.
        if (found != cache.end() && found->second->getDisposableWeakReference() == released) {
            entry = found->second;
            cache.erase(found);
        }
        released->letGo();
    });
}

// A use of a shared bundle, given back once.
static std::shared_ptr<void> use(const SharedBundle& bundle) {
    // The deleter holds the bundle too, so it can't vanish before the use is given back. Copies of
    // the returned pointer share a single use.
    bundle->addRef();
    return {bundle.get(), [bundle](void*) { bundle->Dispose(); }};
}

static void end(const Loader::StatusPtr& status) {
    // For a bundle that was open already: nothing is transferred, so nobody else would bring the
    // status to its end.
    if (!status) return;
    status->update(1);
    status->complete();
}

static void keepInMemory(const std::string& url, const Accessor& accessor) {
    if (auto cache = ServiceLocator<AssetCache>::Instance()) cache->load("", url, accessor);
}

Stream<SharedBundle> AsyncAssetLoader::loadAssetBundleAsync(const std::string& url, StatusPtr status,
                                                            bool isUseMemoryCache) {
    // Deferred, so the caches are looked up at each subscription and not when the stream is made,
    // and on the main thread, since assetBundleCache_g has no lock.
    return Stream<SharedBundle>::defer([=] { return loadAssetBundleAsyncUnsafe(url, status, isUseMemoryCache); })
        .subscribeOnMain()
        .named(url);
}

Stream<SharedBundle> AsyncAssetLoader::loadAssetBundleAsync(const Stream<std::string>& url, StatusPtr status,
                                                            bool isUseMemoryCache) {
    return url.observeOnMain().flatMap(
        [=](const std::string& name) { return loadAssetBundleAsync(name, status, isUseMemoryCache); });
}

// Neither the server nor the client's own files have it. The loader would ask for it again and again, then the player.
static bool isNowhere(const std::string& name) {
    if (name.find(':') != std::string::npos) return false; // an address, which no list has
    const auto lists = Singleton<AssetDataBase>::Instance();
    // While the lists aren't valid nothing can be ruled out, and the loader is asked.
    return lists->IsValid() && !lists->getParam(Loader::getHashFileName(name)) &&
           !Singleton<FileDataBase>::Instance()->isExist(Configs::Language() + "/" + name);
}

Stream<SharedBundle> AsyncAssetLoader::loadAssetBundleAsyncUnsafe(const std::string& url, StatusPtr status,
                                                                  bool isUseMemoryCache) {
    if (url.empty()) return Stream<SharedBundle>::error(std::runtime_error("an asset bundle without a name"));
    SharedBundle bundle = getCache(url);
    if (!bundle) {
        auto cache = ServiceLocator<AssetCache>::Instance();
        // A bundle that AssetCache holds open is wrapped for counting but not entered in
        // assetBundleCache_g.
        if (Accessor open = cache ? cache->getCache("", url) : nullptr) bundle = share(open, "");
    }
    // Comes after both caches, so an open bundle is served even if no list names it.
    if (!bundle && isNowhere(url)) return Stream<SharedBundle>::error(std::runtime_error("there is no bundle " + url));
    if (!bundle) return loadAssetBundleAsyncCore(url, status, isUseMemoryCache);

    // Keeps the bundle in use until setup has ended. The outer pointer lets `finally` give the use
    // back at that moment, though copies of the lambdas may live longer. A subscriber who wants to
    // keep the bundle needs a use of its own by then.
    auto using_ = std::make_shared<std::shared_ptr<void>>(use(bundle));
    Accessor accessor = bundle->getDisposableWeakReference();
    // Even an open bundle arrives a frame later at the earliest, not within the subscription.
    return engine::oneFrame()
        .flatMap([accessor](Unit) { return accessor->setupAsync(); })
        .map([=](Unit) {
            if (isUseMemoryCache) keepInMemory(url, accessor);
            end(status);
            return bundle;
        })
        .finally([using_] { using_->reset(); });
}

// Runs when the loader delivers: an opened bundle, or an accessor that already serves one.
// Anything else, such as a path, ends as an error unless a shared bundle of that name exists.
static void take(const std::string& url, const LoadedValue& value, bool isUseMemoryCache,
                 const Observer<SharedBundle>& observer) {
    auto cache = ServiceLocator<AssetCache>::Instance();
    Accessor cached = cache ? cache->getCache("", url) : nullptr;
    const auto* opened = std::get_if<Ref<engine::Bundle>>(&value);
    const auto* served = std::get_if<Accessor>(&value);
    // True where the value comes from AssetCache: an accessor, or the very bundle that the cached
    // accessor has open. The cache's count is given back below if the caller doesn't want the
    // bundle kept in memory.
    const bool isCounted =
        served || (opened && cached && cached->Operator() && cached->Operator()->Bundle() == *opened);
    if (isCounted && !isUseMemoryCache && cache) cache->unload("", url); // the loader counts everyone whom it serves

    // Looked up again, because another request may have shared the bundle while this one was
    // loading.
    SharedBundle bundle = AsyncAssetLoader::getCache(url);
    // Closed means an opened bundle whose reference is null by now, or an accessor that has lost
    // its Operator.
    const bool isClosed = opened ? !*opened : served && *served && !(*served)->Operator();
    if (!bundle && isClosed) { // by another one who got it in this frame, and has left already
        // The load starts over for the same observer, without the status, which belonged to the
        // first transfer.
        AsyncAssetLoader::loadAssetBundleAsync(url, nullptr, isUseMemoryCache).subscribe(observer);
        return;
    }
    if (!bundle) {
        Accessor accessor = served ? *served : opened ? std::make_shared<AssetBundleAccessor>() : nullptr;
        if (!accessor) return observer.fail(std::runtime_error("no asset bundle: " + url));
        // The cached accessor already has this bundle open, so it is taken instead of giving the
        // bundle a second owner.
        if (opened && cached && cached->Operator() && cached->Operator()->Bundle() == *opened) accessor = cached;
        std::string key(Loader::getFileName(url));
        // Entered before setup begins, so that requests arriving meanwhile join this bundle and
        // don't make another one.
        bundle = assetBundleCache_g()[key] = share(accessor, key);
    }
    Accessor accessor = bundle->getDisposableWeakReference();
    // Without this use the bundle could be released during setup, when another user gives back the
    // last one.
    auto settingUp = std::make_shared<std::shared_ptr<void>>(use(bundle));
    // An accessor with an Operator has its bundle and only has to finish setup; a new one is
    // handed the bundle here.
    Stream<Unit> ready = accessor->Operator()
                             ? accessor->setupAsync()
                             : accessor->setupAsync(opened ? *opened : nullptr, !DownLoader::IsAssetBundleAsyncLoad());
    if (isUseMemoryCache && !cached) keepInMemory(url, accessor); // it joined somebody who doesn't want that
    ready.map([bundle](Unit) { return bundle; }).finally([settingUp] { settingUp->reset(); }).subscribe(observer);
}

Stream<SharedBundle> AsyncAssetLoader::loadAssetBundleAsyncCore(const std::string& url, StatusPtr status,
                                                                bool isUseMemoryCache) {
    // The request is made at subscription. Leaving cancels it by its handle.
    return Stream<SharedBundle>::create([=](Observer<SharedBundle> observer) {
        Ref<Loader> loader = ServiceLocator<Loader>::Instance();
        // It comes after its subscriber has gone, too, if the transfer had begun: then the bundle is let go again.
        auto onLoaded = [=](const std::string&, const LoadedValue& value) {
            take(url, value, isUseMemoryCache, observer);
        };
        uint64_t handle = loader->load("", url, onLoaded, status, isUseMemoryCache);
        return Subscription::onDispose([=] {
            if (loader) loader->cancelRequest(handle);
        });
    });
}

// --- what is packaged

static engine::Routine loadResource(std::string name, const std::type_info* type, Loader::StatusPtr status,
                                    Observer<Ref<Target>> observer, engine::CancelFlag cancel) {
    if (status) status->update(0);
    // Without packaged resources the answer is null, not an error.
    if (!engine::Resources::bundle()) co_return observer.yield(nullptr);
    auto request = engine::Resources::loadAsync(name, *type);
    while (!request->isDone() && !cancel) {
        if (status) status->update(request->progress());
        co_await engine::nextFrame();
    }
    // A cancelled request yields nothing, not even what has been loaded by then.
    if (cancel) co_return;
    if (status) status->update(1);
    observer.yield(request->result());
}

Stream<Ref<Target>> AsyncAssetLoader::loadResourcesAsync(const std::string& name, const std::type_info& type,
                                                         StatusPtr status) {
    // The type may be captured by reference, as type_info objects live until the program ends; the
    // name is copied, since the routine runs on after the call.
    return Stream<Ref<Target>>::fromRoutine([=, &type](Observer<Ref<Target>> observer, engine::CancelFlag cancel) {
        return loadResource(name, &type, status, observer, cancel);
    });
}

// --- files

Stream<std::string> AsyncAssetLoader::installAssetAsync(const std::string& url, StatusPtr status, bool isForce,
                                                        std::optional<Param> manifest) {
    return Stream<std::string>::create([=](Observer<std::string> observer) {
               Ref<Loader> loader = ServiceLocator<Loader>::Instance();
               auto onLoaded = [observer, url](const std::string&, const LoadedValue& value) {
                   // The loader answers with the path of the stored file; any other value means
                   // that there is none.
                   if (const auto* path = std::get_if<std::string>(&value))
                       observer.yield(*path);
                   else
                       observer.fail(std::runtime_error("no file: " + url));
               };
               uint64_t handle = loader->load({.groupName = "AsyncAssetLoader",
                                               .url = url,
                                               .isCacheDownLoad = !isForce,
                                               .param = manifest,
                                               .isMergeQueue = true},
                                              onLoaded, status);
               return Subscription::onDispose([=] {
                   if (loader) loader->cancelRequest(handle);
               });
           })
        .subscribeOnMain()
        .named(url);
}

Stream<double> AsyncAssetLoader::installAssetsAsync(const Files& paramList, bool isUseManifest) {
    // Deferred, so each subscription gets statuses of its own and starts at 0 again.
    return Stream<double>::defer([=] {
        std::vector<StatusPtr> statuses;
        std::vector<Stream<std::string>> installs;
        for (const auto& [url, param] : paramList) {
            statuses.push_back(std::make_shared<Loader::DownLoadStatus>());
            installs.push_back(
                installAssetAsync(url, statuses.back(), false, isUseManifest ? param : std::optional<Param>()));
        }
        auto files =
            engine::whenAll(installs).flatMap([](const std::vector<std::string>&) { return Stream<double>::empty(); });
        // Progress is a sum over the files: with three of them, one finished and two half done, it
        // is 2. The exact count is appended after the last file has arrived, so it marks success;
        // after an error it isn't sent.
        return Loader::getProgress(statuses).merge(files).concat(Stream<double>::value(double(paramList.size())));
    });
}

Stream<AsyncAssetLoader::Files> AsyncAssetLoader::createUncachedList(const Files& list, bool isUpdateOnly,
                                                                     bool isUseManifest) {
    // The check looks at the disk for each file, hence the pool. The lambda holds copies, so the
    // caller's list may go, and the order of the list is kept.
    return Stream<Files>::onPool([=] {
        Files files;
        for (const auto& file : list) {
            // Without a manifest, or for a file that has no entry in it, the check gets an empty
            // Param.
            const Param param = isUseManifest ? file.second.value_or(Param()) : Param();
            std::string path = AppInfo::DiskPath() + "/" + std::string(Loader::getFileName(file.first));
            if (DownLoader::AssetBundleUpdateChecker::isUpdate(path, param.HashString, param.tag(), isUpdateOnly))
                files.push_back(file);
        }
        return files;
    });
}

Stream<base::Bytes> AsyncAssetLoader::loadBinaryFileAsync(const std::string& path) {
    return Stream<base::Bytes>::onPool([path] {
        auto bytes = engine::Files::read(path);
        // Thrown on the pool, this reaches the subscriber as the stream's error.
        if (!bytes) throw engine::Files::Error("no such file: " + path);
        return std::move(*bytes);
    });
}

Stream<Ref<engine::Texture2D>> AsyncAssetLoader::loadPNGFileAsync(const std::string& path) {
    return loadBinaryFileAsync(path).map([](const base::Bytes& file) {
        // A PNG begins with 8 bytes of signature, then the length and type of its first chunk, 4
        // bytes each. Width and height follow at 16 and 20.
        constexpr std::string_view signature = "\x89PNG\r\n\x1a\n";
        auto side = [&file](size_t at) { // big-endian
            // The bytes 0, 0, 2, 0 give 512. The casts come before the shifts because a byte of
            // 128 or more, shifted by 24 as an int, wouldn't fit.
            return uint32_t(file[at]) << 24 | uint32_t(file[at + 1]) << 16 | uint32_t(file[at + 2]) << 8 | file[at + 3];
        };
        auto isSound = [](uint32_t length) { return length > 0 && length <= 8192; };
        Ref<engine::Texture2D> picture;
        // The size is tested first, since reading the height goes up to byte 23. Sides of 0 or
        // above 8192 are refused before the picture is decoded.
        if (file.size() >= 24 && base::textOf(file).starts_with(signature) && isSound(side(16)) && isSound(side(20)))
            picture = engine::Texture2D::read(file);
        if (!picture) throw std::runtime_error("invalid png file");
        return picture;
    });
}

Stream<base::Bytes> AsyncAssetLoader::downloadBinaryAssetAsync(const std::string& url, StatusPtr status, bool isForce) {
    // The file is read from the path that the installation yields, so a failed download never gets
    // to reading.
    return installAssetAsync(url, status, isForce).flatMap(loadBinaryFileAsync);
}

Stream<Ref<engine::Texture2D>> AsyncAssetLoader::downloadPNGAsync(const std::string& url, StatusPtr status,
                                                                  bool isForce) {
    return installAssetAsync(url, status, isForce).flatMap(loadPNGFileAsync);
}

}

// --- extensions

engine::Stream<engine::Ref<engine::Target>>
AsyncAssetLoaderExtension::loadAsync(const Bundles& source, const std::string& name, const std::type_info& type) {
    return use<engine::Ref<engine::Target>>(
        source, [name, &type](const std::shared_ptr<IO::AssetBundleAccessor>& bundle) {
            return bundle->loadAsync(name, type).map([name](const engine::Ref<engine::Target>& asset) {
                // Unlike loadResourcesAsync, which yields null for an asset that isn't there, this
                // turns it into an error.
                if (!asset) throw std::runtime_error("load failed request name : " + name);
                return asset;
            });
        });
}

engine::Stream<IO::AssetList> AsyncAssetLoaderExtension::loadAllAsync(const Bundles& source,
                                                                      const std::type_info& type) {
    // The list is passed on as it comes; here an asset that is missing isn't turned into an error.
    return use<IO::AssetList>(
        source, [&type](const std::shared_ptr<IO::AssetBundleAccessor>& bundle) { return bundle->loadAllAsync(type); });
}
