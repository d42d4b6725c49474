/*
 * Loads the bundles that stay resident and turns all the stages into one stream of progress.
 * load() first fills the path lists and creates globalAsset_, which the later stages read; then
 * come the manifest lists, the shared bundle with its shaders, and at last the global and local
 * bundles side by side. A stage that fails is reported and ends, so the next one still runs.
 * compleShader() fills loadShaderList_, from which findShader() answers first. IsValid() holds as
 * soon as globalAsset_ exists, so another load() does nothing until clear().
 */
#include "assets/DefaultAssetBundleCache.h"
#include "app/Configs.h"
#include "app/RegularGarbageCollector.h"
#include "assets/AssetDataBaseUpdaterBase.h"
#include "assets/AssetPathConverterBase.h"
#include "assets/FileDataBase.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "engine/Report.h"
#include "engine/drawing/Shader.h"

namespace Core {

using engine::Ref;
using engine::Shader;
using engine::Target;
using Progress = engine::Stream<float>;

DefaultAssetBundleCache::DefaultAssetBundleCache() = default;
DefaultAssetBundleCache::~DefaultAssetBundleCache() = default;

// Without an error: what could be loaded counts, and the game goes on with it.
static Progress reported(const Progress& phase) {
    // The failed phase becomes an empty stream and not an error, so a concat behind it still
    // begins: bundles are tried even when the manifest lists failed.
    return phase.catchError([](std::exception_ptr error) {
        Diagnostics::Error::stop(engine::textOf(error));
        return Progress::empty();
    });
}

Progress DefaultAssetBundleCache::load(bool isSharedAssetLoad, bool isGlobalAssetLoad, bool isScriptAssetLoad,
                                       Names localAssetFileNames, bool isWarmupShaders) {
    bool isAny = isSharedAssetLoad || isGlobalAssetLoad || isScriptAssetLoad || !localAssetFileNames.empty();
    // Looked at when load() is called, whereas the settings below are made only on subscription.
    if (!isAny || IsValid()) return Progress::value(1);
    // lock() gives null where no shared_ptr owns this object; shared_from_this() would throw
    // there.
    return Progress::defer([=, this, self = weak_from_this().lock()] {
        setupAssetLoadSettings(isSharedAssetLoad, isGlobalAssetLoad, isScriptAssetLoad, localAssetFileNames);
        // Counts from 0 to 2, one unit for the lists and one for the bundles: bundles at 0.5 set
        // 1.5.
        auto progress = std::make_shared<Timer::ProgressValue>(2, 1);
        auto lists = reported(loadManifestFiles()).doOnValue([progress](float v) { progress->updateNext(v); });
        auto bundles = Progress::defer([=, this] {
            (void)self; // this object stays until the end
            return reported(loadAssetBundles(isWarmupShaders)).doOnValue([progress](float v) {
                progress->updateNext(1 + v);
            });
        });
        // A phase that failed may have stopped at any value, so the end sets 2 itself. The values
        // of the work are dropped, because the subscriber gets those of the progress object.
        auto work =
            lists.concat(bundles).doOnEnd([progress] { progress->updateNext(2); }).where([](float) { return false; });
        return progress->start().map([](double v) { return float(v); }).merge(work);
    });
}

// Any of the three flags brings in the shared bundle and a new globalAsset_. With local names
// alone globalAsset_ stays null, and the shared and global stages answer 1 at once.
void DefaultAssetBundleCache::setupAssetLoadSettings(bool isSharedAssetLoad, bool isGlobalAssetLoad,
                                                     bool isScriptAssetLoad, Names localAssetFileNames) {
    sharedAssetsPathList_.clear();
    globalAssetsPathList_.clear();
    auto addListed = [this](const char* folder, const char* file) {
        // The file database is asked with the language in front, but the list takes the path
        // without it. A bundle that isn't there is left out and doesn't fail the load.
        if (Singleton<IO::FileDataBase>::Instance()->isExist(Configs::Language() + "/" + folder + file))
            globalAssetsPathList_.push_back(std::string(folder) + file);
    };
    if (isSharedAssetLoad || isGlobalAssetLoad || isScriptAssetLoad) {
        sharedAssetsPathList_.push_back(Configs::AssetPathConverter()->convertAssetBundlePath(SHARED_ASSET_FILE_NAME));
        globalAsset_ = std::make_shared<ResidentAsset>();
    }
    if (isGlobalAssetLoad) {
        addListed(SCENE_FILE_PATH_NAME, GLOBAL_ASSET_FILE_NAME);
        addListed(SCENE_FILE_PATH_NAME, SE_ASSET_FILE_NAME);
    }
    if (isScriptAssetLoad) {
        // Listed without asking the file database; only the Local target leaves it out.
        if (Configs::ScriptLoadTarget() != Configs::LoadTarget::Local)
            globalAssetsPathList_.push_back(std::string(SCRIPT_FILE_PATH_NAME) + SCRIPT_ASSET_FILE_NAME);
        addListed(SCRIPT_FILE_PATH_NAME, SCRIPT_LAYOUTER_ASSET_FILE_NAME);
    }
    assetFileName_ = std::move(localAssetFileNames);
}

Progress DefaultAssetBundleCache::loadManifestFiles() {
    auto dataBase = Singleton<IO::AssetDataBase>::Instance();
    if (dataBase->IsValid()) return Progress::value(1);
    // The 0 gives the subscriber a value before the setup has one of its own.
    return Progress::value(0).concat(dataBase->setupDefaultAsync());
}

Progress DefaultAssetBundleCache::loadAssetBundles(bool isWarmupShaders) {
    // The shared bundle fills the first third, the other two share the rest: global at 0.5 and
    // local at 1 make (0.5 + 1 + 1) / 3, about 0.83.
    Progress shared = loadSharedAssets(isWarmupShaders).map([](float s) { return s / 3; });
    Progress others = Progress::defer([this] {
        return engine::combineLatest(loadGlobalAssets(), loadLocalAssets()).map([](const std::tuple<float, float>& v) {
            return (std::get<0>(v) + std::get<1>(v) + 1) / 3;
        });
    });
    return engine::concat<float>({shared, others, Progress::value(1)});
}

Progress DefaultAssetBundleCache::loadSharedAssets(bool isWarmupShaders) {
    if (sharedAssetsPathList_.empty()) return Progress::value(1);
    // Deferred, because compleShader() asks globalAsset_ for its names at once, and these are
    // known only when the bundle before it has been loaded.
    Progress shaders =
        Progress::defer([=, this] { return compleShader(isWarmupShaders).map([](float c) { return 0.5f + c / 2; }); });
    Progress unloading = RegularGarbageCollector::unloadResources().map([](engine::Unit) { return 1.f; });
    // The bundle is the first half: what is shown never goes back.
    Progress bundle = globalAsset_->load(sharedAssetsPathList_).map([](float p) { return p / 2; });
    return engine::concat<float>({bundle, shaders, unloading});
}

Progress DefaultAssetBundleCache::loadGlobalAssets() {
    // A value and not an empty stream: combineLatest() in loadAssetBundles() gives nothing until
    // both sides have given one.
    if (!globalAsset_ || globalAssetsPathList_.empty()) return Progress::value(1);
    return globalAsset_->load(globalAssetsPathList_);
}

Progress DefaultAssetBundleCache::loadLocalAssets() {
    if (assetFileName_.empty()) return Progress::value(1);
    // Scenes with the same names in the same order get the cached object again, if
    // addLocalAssetCache() has stored one.
    localAsset_ = getLocalAssetCache();
    return localAsset_->load(assetFileName_);
}

// --- shaders

// What the first pictures with the girls are drawn with, before anybody has named it.
static void warmUpFirstOnes() {
    for (const char* name : {"Engine/Texture", "Engine/Texture/See-through", "Hvc/Copy"}) Shader::find(name);
    // The empty ending stands for the shader without a suffix. All names are asked for before
    // warmUpAll(), and the results aren't kept.
    for (const char* ending : {"", "_Face", "_Eyebrows", "_Battle", "_Light_Noize", "_Phantom", "_Face_Phantom",
                               "_Eyebrows_Phantom", "_Shiny_Battle", "_Face_Shiny_Battle"})
        Shader::find(std::string("Mirel/Mirel_Toon_Line_01") + ending);
    Shader::warmUpAll();
}

// A few at a time, so that frames go on.
Progress DefaultAssetBundleCache::compleShader(bool isWarmup) {
    using Shaders = std::vector<Ref<Target>>;
    const Names names = globalAsset_->getNamesOfTypes(typeid(Shader));
    if (names.empty()) return Progress::value(1);
    std::vector<IO::Loader::StatusPtr> statuses;
    // One status for each name from the start, so that the sum below is measured against all
    // shaders and not only those of the chunks begun so far.
    for (size_t i = 0; i < names.size(); i++) statuses.push_back(std::make_shared<IO::Loader::DownLoadStatus>());

    std::vector<engine::Stream<Shaders>> chunks;
    constexpr size_t atOnce = 4;
    // Ten names make chunks that begin at 0, 4 and 8, the last with two. Each is deferred, so
    // concat() starts its loads only when the one before has ended.
    for (size_t first = 0; first < names.size(); first += atOnce)
        chunks.push_back(engine::Stream<Shaders>::defer([=, assets = globalAsset_] {
            std::vector<engine::Stream<Ref<Target>>> loads;
            // A name for which no load comes back is passed over.
            for (size_t i = first; i < std::min(first + atOnce, names.size()); i++)
                if (auto load = assets->loadAsync(names[i], typeid(Shader), statuses[i])) loads.push_back(*load);
            return engine::whenAll(loads).flatMap([isWarmup](const Shaders& shaders) {
                if (isWarmup) Shader::warmUpAll();
                return engine::oneFrame().map([shaders](engine::Unit) { return shaders; });
            });
        }));

    auto all = std::make_shared<Shaders>();
    // Collects the shaders and passes no value on; what the subscriber sees comes from the
    // statuses.
    Progress loading = engine::concat(chunks)
                           .doOnValue([all](const Shaders& some) { all->insert(all->end(), some.begin(), some.end()); })
                           .flatMap([](const Shaders&) { return Progress::empty(); });
    // Deferred, so that it reads the collected shaders after the last chunk and not while they are
    // still empty.
    Progress done = Progress::defer([=, this] {
        // Not earlier: some of these names belong to one shader for all as long as their own hasn't been read.
        if (isWarmup) warmUpFirstOnes();
        loadShaderList_.clear();
        // Null and other types fall out through the cast. Of two shaders with one name the first
        // stays.
        for (const Ref<Target>& asset : *all)
            if (auto* shader = dynamic_cast<Shader*>(asset.get())) loadShaderList_.try_emplace(shader->name(), shader);
        return Progress::value(1);
    });
    // A sum of 5 with ten names gives 0.5. The concat lets the final step begin only when both the
    // statuses and the loading have ended.
    return IO::Loader::getProgress(statuses)
        .map([count = double(names.size())](double sum) { return float(std::min(sum / count, 1.)); })
        .merge(loading)
        .concat(done);
}

Ref<Shader> DefaultAssetBundleCache::findShader(const std::string& name) {
    auto known = loadShaderList_.find(name);
    // An entry with an empty reference counts as unknown and is looked up again.
    if (known != loadShaderList_.end() && known->second) return known->second;
    // Bundles know their assets by file name: "Mirel/Toon" lies in toon.shader.
    Ref<Shader> shader =
        globalAsset_ ? globalAsset_->load<Shader>(std::string(IO::Loader::getFileName(name))) : nullptr;
    // The engine's answer isn't remembered, so a bundle loaded later can still supply this name.
    if (!shader) return Shader::find(name);
    return loadShaderList_[name] = shader;
}

// --- local ones

std::optional<std::string> DefaultAssetBundleCache::getLocalAssetCacheKey() const {
    if (assetFileName_.empty()) return std::nullopt;
    std::string names;
    for (const std::string& name : assetFileName_) names += name;
    char key[16];
    // Eight hex digits at most and the closing zero fit into the buffer.
    snprintf(key, sizeof key, "%x", base::hashName(names).value);
    return key;
}

std::shared_ptr<ResidentAsset> DefaultAssetBundleCache::getLocalAssetCache() const {
    std::optional<std::string> key = getLocalAssetCacheKey();
    const auto* known = key ? localAssetCache_.find(*key) : nullptr;
    // A new object isn't put into the cache here; that is left to addLocalAssetCache().
    return known ? *known : std::make_shared<ResidentAsset>();
}

void DefaultAssetBundleCache::addLocalAssetCache(const std::shared_ptr<ResidentAsset>& cache) {
    // The key comes from the names of the latest load, so call this before another load replaces
    // them. Without names nothing is stored.
    if (std::optional<std::string> key = getLocalAssetCacheKey()) localAssetCache_.add(*key, cache);
}

void DefaultAssetBundleCache::clear() {
    loadShaderList_.clear();
    // The map is emptied before anything is disposed, so code called from Dispose() finds no
    // half-released entries. An object that is cached and also the current localAsset_ gets
    // Dispose() twice.
    for (auto& [key, assets] : std::exchange(localAssetCache_, {})) assets->Dispose();
    for (auto* assets : {&globalAsset_, &localAsset_})
        if (auto released = std::exchange(*assets, nullptr)) released->Dispose();
}

}
