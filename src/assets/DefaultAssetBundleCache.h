#pragma once
#include "assets/ResidentAsset.h"
#include "core/time/ProgressValue.h"

namespace engine {
class Shader;
}

namespace Core {

// The bundles that the whole game keeps: what all screens share, sounds and scripts, and those that the running scene
// has named. Reached as a Singleton. Once loaded they stay until they are cleared.
class DefaultAssetBundleCache : public std::enable_shared_from_this<DefaultAssetBundleCache> {
public:
    using Names = std::vector<std::string>;
    static constexpr const char* SHARED_ASSET_FILE_NAME = "sharedAssets";
    static constexpr const char* GLOBAL_ASSET_FILE_NAME = "globalAssets.bundle";
    static constexpr const char* SE_ASSET_FILE_NAME = "sound0001.bundle";
    static constexpr const char* SCRIPT_ASSET_FILE_NAME = "scriptAssets.bundle";
    static constexpr const char* SCRIPT_LAYOUTER_ASSET_FILE_NAME = "layouterAssets.bundle";
    static constexpr const char* SCENE_FILE_PATH_NAME = "assets/scene/";
    static constexpr const char* SCRIPT_FILE_PATH_NAME = "assets/scene/";

    DefaultAssetBundleCache();
    ~DefaultAssetBundleCache();

    ResidentAsset* GlobalAsset() const { return globalAsset_.get(); } // null: not loaded
    ResidentAsset* LocalAsset() const { return localAsset_.get(); }
    bool IsValid() const { return globalAsset_ || localAsset_; }

    // Progress from 0 to 1, one value in each frame. It ends with 1 whatever went wrong, which is reported.
    engine::Stream<float> load(bool isSharedAssetLoad, bool isGlobalAssetLoad, bool isScriptAssetLoad,
                               Names localAssetFileNames, bool isWarmupShaders);

    engine::Ref<engine::Shader> findShader(const std::string& name); // also of the engine's own

    void clear();
    void Dispose() { clear(); }

    std::optional<std::string> getLocalAssetCacheKey() const;
    void addLocalAssetCache(const std::shared_ptr<ResidentAsset>& cache);

private:
    using Progress = engine::Stream<float>;

    void setupAssetLoadSettings(bool isSharedAssetLoad, bool isGlobalAssetLoad, bool isScriptAssetLoad,
                                Names localAssetFileNames);
    static Progress loadManifestFiles();
    Progress loadAssetBundles(bool isWarmupShaders);
    Progress loadSharedAssets(bool isWarmupShaders);
    Progress loadGlobalAssets();
    Progress loadLocalAssets();
    Progress compleShader(bool isWarmup);
    std::shared_ptr<ResidentAsset> getLocalAssetCache() const;

    Names sharedAssetsPathList_, globalAssetsPathList_;
    std::unordered_map<std::string, engine::Ref<engine::Shader>> loadShaderList_;
    Names assetFileName_;
    std::shared_ptr<ResidentAsset> globalAsset_, localAsset_;
    base::OrderedMap<std::string, std::shared_ptr<ResidentAsset>> localAssetCache_;
};

}
