#pragma once
#include "assets/ResidentAsset.h"
#include "core/ComponentEx.h"
#include "core/time/ProgressValue.h"

namespace engine {
class Shader;
}

// On the root of a scene: holds its content back until the player is logged in and the bundles and tables are there,
// and shows it one second later. For everyone else: gives assets by name, out of the scene's own bundles, the game's,
// or what is packaged with it.
//
//     auto frame = SceneResources::load<engine::Object>("CharaFrame"); // null where nobody has it
class SceneResources : public ComponentEx {
public:
    using AssetType = const std::type_info&;
    using Asset = engine::Ref<engine::Target>;
    using Callback = std::function<void(const Asset&)>;
    using Handle = std::optional<engine::Subscription>; // disposing it cancels the load; none: nobody has the asset
    template <class T>
    using Stream = std::optional<engine::Stream<T>>;

    static const engine::Reactive<float>& ProgressValue() { return progressValue_g(); }
    static const engine::Reactive<bool>& IsRestored() { return isRestored_g(); } // the scene's content is shown
    static bool IsLoading();

    // More bundles for the next scene's own.
    static void setAdditionalLocalAssetFileName(std::function<std::vector<std::string>()> names);
    static void clearResidentAsset();
    static engine::Stream<bool> login(bool isSelectServer);
    static engine::Ref<engine::Shader> findShader(const std::string& name);

    static Asset load(const std::string& bundleName, const std::string& fileName, AssetType type);
    static Asset load(const std::string& fileName, AssetType type);
    static Asset loadGlobal(const std::string& fileName, AssetType type);
    static std::optional<IO::AssetList> loadAll(const std::string& bundleName);
    template <class T>
    static engine::Ref<T> load(const std::string& bundleName, const std::string& fileName) {
        return dynamic_cast<T*>(load(bundleName, fileName, typeid(T)).get());
    }
    template <class T>
    static engine::Ref<T> load(const std::string& fileName) {
        return dynamic_cast<T*>(load(fileName, typeid(T)).get());
    }

    static Handle loadAsync(const std::string& bundleName, const std::string& fileName, AssetType type,
                            Callback callback);
    static Handle loadAsync(const std::string& fileName, AssetType type, Callback callback);
    static engine::Subscription loadGlobalAsync(const std::string& fileName, AssetType type, Callback callback);

    static Stream<Asset> loadAsync(const std::string& bundleName, const std::string& fileName, AssetType type);
    static Stream<Asset> loadAsync(const std::string& fileName, AssetType type);
    static engine::Stream<Asset> loadGlobalAsync(const std::string& fileName, AssetType type);
    static engine::Stream<Asset> loadResoucesAsync(const std::string& path, AssetType type);
    template <class T>
    static Stream<engine::Ref<T>> loadAsync(const std::string& bundleName, const std::string& fileName) {
        return cast<T>(loadAsync(bundleName, fileName, typeid(T)));
    }
    template <class T>
    static Stream<engine::Ref<T>> loadAsync(const std::string& fileName) {
        return cast<T>(loadAsync(fileName, typeid(T)));
    }
    template <class T>
    static engine::Stream<engine::Ref<T>> loadGlobalAsync(const std::string& fileName) {
        return IO::detail::cast<T>(loadGlobalAsync(fileName, typeid(T)));
    }
    template <class T>
    static engine::Stream<engine::Ref<T>> loadResoucesAsync(const std::string& path) {
        return IO::detail::cast<T>(loadResoucesAsync(path, typeid(T)));
    }
    static Stream<IO::AssetList> loadAssetWithSubAssetsAsync(const std::string& bundleName, const std::string& fileName,
                                                             AssetType type);

    void fields(engine::Fields& f) override;
    void created() override;
    void destroyed() override;

private:
    template <class T>
    static Stream<engine::Ref<T>> cast(const Stream<Asset>& assets) {
        return assets ? Stream<engine::Ref<T>>(IO::detail::cast<T>(*assets)) : std::nullopt;
    }
    static engine::Reactive<float>& progressValue_g();
    static engine::Reactive<bool>& isRestored_g();

    static std::string getDebugClientId();
    std::string getDebugLoginId() const;
    bool isSetup() const;
    std::vector<std::string> getLocalAssetFileNames();
    void holdContent();
    void restoreContent();
    void loadAssets();
    void loadTables();

    bool isAutoLogin_ = true;
    bool isSharedAssetLoad_ = true;
    bool isGlobalAssetLoad_ = true; // brings the shared ones, too
    bool isScriptAssetLoad_ = true;
    bool isTableSetup_ = false;
    bool isMultiClient_ = false; // for developers with several clients on one machine
    bool isWarmupShaders_ = true;
    std::vector<std::string> assetFileName_; // the scene's own bundles, by short name

    std::vector<engine::Ref<engine::Object>> held_;
    std::shared_ptr<Timer::ProgressValue> progress_;
    engine::Composite subscriptions_;
};
