/*
 * Brings a scene to the point where it can be shown, and answers lookups of assets by name. A new
 * scene either finds everything in place or hides its children and goes through login, bundles and
 * tables, each step started by the one before; progress reaching 1 brings the children back. The
 * static lookups go through the singleton cache, first to the scene's bundles and then to the
 * game's. Those by name alone also need assetFileNames_g, which a scene sets once its bundles are
 * there, and they can end at the packaged resources.
 */
#include "assets/SceneResources.h"
#include "app/AppInfo.h"
#include "app/Configs.h"
#include "app/RegularGarbageCollector.h"
#include "assets/AssetPathConverterBase.h"
#include "assets/AsyncAssetLoader.h"
#include "assets/DefaultAssetBundleCache.h"
#include "base/Convert.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "engine/Report.h"
#include "engine/Time.h"
#include "engine/Transform.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Shader.h"
#include "net/webapi/DestinationReceptorBase.h"
#include "net/webapi/SessionKeeperBase.h"
#include "tables/TableResources.h"

COMPONENT(SceneResources)

using Core::DefaultAssetBundleCache;
using BundleCache = Singleton<DefaultAssetBundleCache>;

// Good for one scene: getLocalAssetFileNames takes it out when it calls it.
static std::function<std::vector<std::string>()> getAdditionalLocalAssetFile_g;
static std::optional<std::vector<std::string>> assetFileNames_g; // none: no scene has said which bundles it has

void SceneResources::fields(engine::Fields& f) {
    f("isAutoLogin_", isAutoLogin_);
    f("isSharedAssetLoad_", isSharedAssetLoad_);
    f("isGlobalAssetLoad_", isGlobalAssetLoad_);
    f("isScriptAssetLoad_", isScriptAssetLoad_);
    f("isTableSetup_", isTableSetup_);
    f("isMultiClient_", isMultiClient_);
    f("isWarmupShaders_", isWarmupShaders_);
    f("assetFileName_", assetFileName_);
}

// Made on first use and shared by all scenes, so whoever watches the progress can keep watching
// while scenes change.
engine::Reactive<float>& SceneResources::progressValue_g() {
    static engine::Reactive<float> progress;
    return progress;
}
engine::Reactive<bool>& SceneResources::isRestored_g() {
    static engine::Reactive<bool> isRestored;
    return isRestored;
}

// --- preloader

void SceneResources::created() {
    if (Configs::InternalAssetVersion() == 0) Configs::InternalAssetVersion(23094);
    engine::Time::setTargetFrameRate(base::toNearest<int>(Configs::RawTargetFrameRate()));
    // With everything in place the children are never hidden. The bundle names still have to be
    // set, as lookups by name alone go by them.
    if (isSetup()) {
        assetFileNames_g = getLocalAssetFileNames();
        progressValue_g() = 1;
        isRestored_g() = true;
        return;
    }
    RegularGarbageCollector::setAutoExec(false);
    isRestored_g() = false;
    // Set back before holdContent starts to wait for 1, so that a 1 from an earlier scene is gone
    // by then.
    progressValue_g() = 0;
    holdContent();

    // Warming up shaders is dropped only when neither global nor shared bundles are wanted.
    if (isGlobalAssetLoad_)
        isSharedAssetLoad_ = true;
    else if (!isSharedAssetLoad_)
        isWarmupShaders_ = false;
    // updateNext gets 1 when login is over or not wanted, 1 + p while the bundles are at progress
    // p, and 3 after the tables. Bundles that are half loaded give 1.5.
    progress_ = std::make_shared<Timer::ProgressValue>(3, 1);
    subscriptions_.add(progress_->start().subscribe([](double value) { progressValue_g() = float(value); }));
    if (isAutoLogin_)
        subscriptions_.add(login(false).subscribe([this](bool) { loadAssets(); }));
    else
        loadAssets();
}

void SceneResources::holdContent() {
    for (engine::Transform* child : std::vector(transform()->children())) {
        // Children that are off already are not noted, so restoreContent leaves them off.
        if (!child->object()->isActive()) continue;
        held_.push_back(child->object());
        child->object()->setActive(false);
    }
    // While the children are off, the camera on this object paints the screen black;
    // restoreContent disables it again.
    if (auto* camera = get<engine::Camera>()) {
        camera->setEnabled(true);
        camera->setClearMode(engine::ClearMode::Colour);
        camera->setBackgroundColour({0, 0, 0, 1});
    }
    // Takes only the first value that reaches 1, so the content is restored once. The subscription
    // is kept with the others and ends with the object.
    subscriptions_.add(progressValue_g()
                           .stream()
                           .where([](float progress) { return progress >= 1; })
                           .first()
                           .delay(1)
                           .subscribe([this](float) { restoreContent(); }));
}

void SceneResources::restoreContent() {
    if (auto* camera = get<engine::Camera>()) camera->setEnabled(false);
    // A child may have been destroyed while it was held, hence the check. The exchange leaves
    // held_ empty.
    for (auto& child : std::exchange(held_, {}))
        if (child) child->setActive(true);
    // Comes last, so that those who watch it find the children switched on.
    isRestored_g() = true;
}

void SceneResources::loadAssets() {
    progress_->updateNext(1);
    // Fetched once and kept for the completion below, because the call changes assetFileName_ and
    // uses up the additional names.
    const std::vector<std::string> names = getLocalAssetFileNames();
    subscriptions_.add(BundleCache::Instance()
                           ->load(isSharedAssetLoad_, isGlobalAssetLoad_, isScriptAssetLoad_, names, isWarmupShaders_)
                           .subscribe([this](float progress) { progress_->updateNext(1 + progress); }, {},
                                      [this, names] {
                                          // Set only when the bundles have loaded. Until then
                                          // lookups by name alone go by the names of the scene
                                          // before, or find nothing if there are none.
                                          assetFileNames_g = names;
                                          loadTables();
                                      }));
}

void SceneResources::loadTables() {
    // An empty stream stands for tables that are not wanted here: it ends at once, and the steps
    // chained behind it run just the same.
    auto tables = engine::Stream<float>::empty();
    if (isTableSetup_ &&
        (Configs::TableLoadTarget() != Configs::LoadTarget::Local || Configs::IsAssetBundleTableLoad()))
        tables = TableResources::setupAsync().catchError([](std::exception_ptr error) {
            // The error text is reported and an empty stream takes the place of the failed one, so
            // the failure does not travel on to the subscription below.
            Diagnostics::Error::stop(engine::textOf(error));
            return engine::Stream<float>::empty();
        });
    subscriptions_.add(tables.then([] { return RegularGarbageCollector::unloadResources(); }).subscribe({}, {}, [this] {
        progress_->updateNext(3);
    }));
}

void SceneResources::destroyed() {
    // Goes first: the steps still pending hold this object's address and must not run after it is
    // gone.
    subscriptions_.dispose();
    isRestored_g() = false;
    progressValue_g() = 0;
}

// A scene needs no time where an earlier one has brought everything.
bool SceneResources::isSetup() const {
    // Only looks for the cache and does not create one. A scene that wants no bundles passes
    // without it, just as one without auto login passes without a session.
    const DefaultAssetBundleCache* cache = BundleCache::InstanceOrNull();
    bool isValid = cache && cache->IsValid();
    if ((isSharedAssetLoad_ || isGlobalAssetLoad_ || isScriptAssetLoad_ || !assetFileName_.empty()) && !isValid)
        return false;
    if (isTableSetup_ && !TableResources::IsLoaded()) return false;
    return !isAutoLogin_ || Configs::SessionKeeper()->IsValid();
}

std::vector<std::string> SceneResources::getLocalAssetFileNames() {
    // Converts the scene's names in place, so a second call would convert them again. The
    // additional names are appended afterwards as they come and have to be in their final form.
    for (std::string& name : assetFileName_) name = Configs::AssetPathConverter()->convertUrl(name);
    if (auto more = std::exchange(getAdditionalLocalAssetFile_g, nullptr))
        for (const std::string& name : more()) assetFileName_.push_back(name);
    return assetFileName_;
}

// A second call before the next scene replaces the first, and an empty function withdraws it.
void SceneResources::setAdditionalLocalAssetFileName(std::function<std::vector<std::string>()> names) {
    getAdditionalLocalAssetFile_g = std::move(names);
}

void SceneResources::clearResidentAsset() {
    if (auto* cache = BundleCache::InstanceOrNull()) cache->Dispose();
    BundleCache::clear();
    // From here on lookups by name alone give nothing, not even packaged assets, until a scene
    // sets its names again.
    assetFileNames_g.reset();
}

engine::Stream<bool> SceneResources::login(bool) {
    return engine::Stream<bool>::create([](engine::Observer<bool> observer) {
        // A session that is still valid answers at once. Otherwise the destination server has to
        // be known before the login is sent. The empty subscription has nothing to cancel, so
        // disposing it stops neither request.
        if (Configs::SessionKeeper()->IsValid()) {
            observer.yield(true);
            return engine::Subscription();
        }
        Configs::DestinationReceptor()->getDestinationServer(
            [observer] {
                Configs::SessionKeeper()->login([observer](bool isSucceeded) { observer.yield(isSucceeded); });
            },
            true);
        return engine::Subscription();
    });
}

std::string SceneResources::getDebugClientId() {
    std::string path = Configs::ApplicationDataPath();
    size_t last = path.rfind('/');
    if (last == path.npos) return "";
    path.resize(last);
    // Takes the name of the folder that holds the data folder: "/work/clientB/Assets" gives
    // "_clientB_" and the platform. If no slash is left, rfind gives npos, npos + 1 is 0, and the
    // whole rest is taken.
    return "_" + path.substr(path.rfind('/') + 1) + "_" + Configs::Platform();
}
std::string SceneResources::getDebugLoginId() const {
    return Configs::DebugLoginId() + (isMultiClient_ && !AppInfo::IsRelease() ? getDebugClientId() : "");
}

// --- assets by name

bool SceneResources::IsLoading() { return IO::Loader::IsSomethingLoading(); }

engine::Ref<engine::Shader> SceneResources::findShader(const std::string& name) {
    // Once there is a cache its answer is final, even if it is null.
    if (auto* cache = BundleCache::InstanceOrNull()) return cache->findShader(name);
    return engine::Shader::find(name);
}

namespace {

// Asks the scene's own bundles, then the game's.
template <class F>
auto search(F load) {
    const DefaultAssetBundleCache* cache = BundleCache::InstanceOrNull();
    // decltype does not evaluate its operand, so a null cache does no harm here. The result starts
    // out empty, which is also the answer when there are no bundles to ask.
    decltype(load(*cache->LocalAsset())) result{};
    if (cache && cache->LocalAsset()) result = load(*cache->LocalAsset());
    // Asked only if the first set had nothing, so an asynchronous search starts no more than one
    // load.
    if (cache && cache->GlobalAsset() && !result) result = load(*cache->GlobalAsset());
    return result;
}

// By name alone: in the bundles that the scene has named.
template <class F>
auto searchNamed(F load) {
    decltype(load("")) result{};
    // The order of the names decides: the first bundle with a hit wins. Callers check beforehand
    // that assetFileNames_g has a value.
    for (const std::string& bundle : *assetFileNames_g)
        if ((result = load(std::string(IO::Loader::getFileName(bundle))))) break;
    return result;
}

ResidentAsset* global() {
    const DefaultAssetBundleCache* cache = BundleCache::InstanceOrNull();
    return cache ? cache->GlobalAsset() : nullptr;
}

}

SceneResources::Asset SceneResources::load(const std::string& bundleName, const std::string& fileName, AssetType type) {
    return search([&](const ResidentAsset& assets) { return assets.load(bundleName, fileName, type); });
}

SceneResources::Asset SceneResources::load(const std::string& fileName, AssetType type) {
    if (!assetFileNames_g) return nullptr;
    // With bundles a and b the order is a in the scene's set, a in the game's, then b in both,
    // then any of the game's bundles, then the packaged resources.
    Asset asset = searchNamed([&](const std::string& bundle) { return load(bundle, fileName, type); });
    return asset ? asset : loadGlobal(fileName, type);
}

SceneResources::Asset SceneResources::loadGlobal(const std::string& fileName, AssetType type) {
    Asset asset = global() ? global()->load(fileName, type) : nullptr;
    return asset ? asset : engine::Resources::load(fileName, type);
}

std::optional<IO::AssetList> SceneResources::loadAll(const std::string& bundleName) {
    // A list without entries still counts as found; only a missing one sends the search on to the
    // game's bundles.
    return search([&](const ResidentAsset& assets) { return assets.loadAll(bundleName); });
}

SceneResources::Handle SceneResources::loadAsync(const std::string& bundleName, const std::string& fileName,
                                                 AssetType type, Callback callback) {
    return search([&](const ResidentAsset& assets) { return assets.loadAsync(bundleName, fileName, type, callback); });
}

SceneResources::Handle SceneResources::loadAsync(const std::string& fileName, AssetType type, Callback callback) {
    if (!assetFileNames_g) return std::nullopt;
    Handle handle = searchNamed([&](const std::string& bundle) { return loadAsync(bundle, fileName, type, callback); });
    // The fallback always gives a subscription, so an empty handle means here that no scene has
    // named its bundles yet.
    return handle ? handle : loadGlobalAsync(fileName, type, callback);
}

engine::Subscription SceneResources::loadGlobalAsync(const std::string& fileName, AssetType type, Callback callback) {
    // Calling an empty std::function throws, so one that does nothing takes its place.
    if (!callback) callback = [](const Asset&) {};
    if (Handle handle = global() ? global()->loadAsync(fileName, type, callback) : std::nullopt) return *handle;
    // If the packaged load fails, the error ends here and the callback is not called.
    return loadResoucesAsync(fileName, type).subscribe(callback, [](std::exception_ptr) {});
}

SceneResources::Stream<SceneResources::Asset> SceneResources::loadAsync(const std::string& bundleName,
                                                                        const std::string& fileName, AssetType type) {
    return search([&](const ResidentAsset& assets) { return assets.loadAsync(bundleName, fileName, type); });
}

SceneResources::Stream<SceneResources::Asset> SceneResources::loadAsync(const std::string& fileName, AssetType type) {
    if (!assetFileNames_g) return std::nullopt;
    auto asset = searchNamed([&](const std::string& bundle) { return loadAsync(bundle, fileName, type); });
    return asset ? asset : loadGlobalAsync(fileName, type);
}

engine::Stream<SceneResources::Asset> SceneResources::loadGlobalAsync(const std::string& fileName, AssetType type) {
    Stream<Asset> asset = global() ? global()->loadAsync(fileName, type) : std::nullopt;
    // Unlike the form with a callback, this one adds no error handler, so a failure is left to the
    // subscriber.
    return asset ? *asset : loadResoucesAsync(fileName, type);
}

engine::Stream<SceneResources::Asset> SceneResources::loadResoucesAsync(const std::string& path, AssetType type) {
    return IO::AsyncAssetLoader::loadResourcesAsync(path, type);
}

SceneResources::Stream<IO::AssetList> SceneResources::loadAssetWithSubAssetsAsync(const std::string& bundleName,
                                                                                  const std::string& fileName,
                                                                                  AssetType type) {
    // Needs the bundle's name and does not fall back to packaged resources.
    return search(
        [&](const ResidentAsset& assets) { return assets.loadAssetWithSubAssetsAsync(bundleName, fileName, type); });
}
