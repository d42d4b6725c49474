#pragma once
#include "app/Configs.h"
#include "assets/AssetBundleManifestAccessor.h"
#include "engine/Component.h"
#include "engine/Stream.h"
#include <deque>
#include <map>
#include <string>
#include <string_view>
#include <variant>

namespace engine {
class Bundle;
class Texture2D;
}

namespace IO {

class AssetBundleAccessor;
class AssetCache;
namespace DownLoader {
class WWWAccessor;
}

// What a load has brought: an open bundle, one that was open already, the path of a stored file or a text, a picture.
using LoadedValue = std::variant<std::monostate, engine::Ref<engine::Bundle>, std::shared_ptr<AssetBundleAccessor>,
                                 std::string, engine::Ref<engine::Texture2D>>;

// Fetches files and asset bundles from the asset server, from what is stored on the device or from what came with the
// game. Requests wait in a queue; those for one bundle are one. A broken transfer is tried again, and after some times
// the player is asked to, but nothing here ever gives up.
class Loader : public engine::Component {
public:
    // How far a load is. The caller makes it and keeps it; whoever wants to hear of the progress asks for the stream
    // before the load begins, since that of a finished one never ends.
    class DownLoadStatus {
    public:
        std::string url;
        std::string error; // of the last transfer; empty: none

        float Progress() const { return progress_; }
        bool IsFinished() const { return isFinished_; }
        void IsFinished(bool finished) { isFinished_ = finished; }

        void update(float progress);
        void clear();
        void complete();
        void Dispose(); // who listens hears nothing more
        void onError(std::exception_ptr error);
        engine::Stream<float> OnUpdateAsObservable();

    private:
        std::optional<engine::Subject<float>> take() { return std::exchange(onUpdate_, std::nullopt); }

        float progress_ = 0;
        bool isFinished_ = false;
        std::optional<engine::Subject<float>> onUpdate_;
    };
    using StatusPtr = std::shared_ptr<DownLoadStatus>;

    // A download that waits for somebody to let it begin.
    struct FileDownloadHandler {
        StatusPtr status_;
        engine::CancelFlag cancel_;
        std::shared_ptr<DownLoader::WWWAccessor> www_;
        std::string name_;
        uint32_t Size = 0; // 0: nobody knows

        std::string Name() const;
        void run() const { start(); }
        engine::Stream<float> runAsObservable() const; // its progress

    private:
        bool start() const;
    };

    // How much of a frame loading may take.
    enum class LoadingPriorityType { Low, Midlle, High };

    // Called once, on the main thread, with the address; never when the load fails for good.
    using Callback = std::function<void(const std::string& url, const LoadedValue& value)>;
    using ErrorNotifer = std::function<void(const std::string& url, const std::string& error, int status)>;
    using ErrorFilter = std::function<bool(const std::string& error)>;
    using DisconnectNotifer = std::function<engine::Routine(bool isDisconnect, std::optional<std::string> msg)>;

    static constexpr const char* OUTDATED_LIST = "outdated list of assets"; // what error handlers are told of it

    // A load by address.
    struct Source {
        std::string groupName;
        std::string name = {};
        std::string url;
        bool isCacheDownLoad = true; // may be a stored file
        bool isUseMemoryCache = false;
        bool isConvertMD5FileName = false;
        bool isAssetBundle = false;
        std::optional<AssetBundleManifestAccessor::Param> param = {};
        bool isMergeQueue = false;
    };

    // Both give a handle for `cancelRequest`, which is 0 where there is nothing to wait for. The status may be null.
    // A file by its short name: "assets/scene/globalAssets.bundle".
    uint64_t load(const std::string& groupName, const std::string& name, Callback callback,
                  StatusPtr outStatus = nullptr, bool isUseMemoryCache = false, bool isLanguage = true);
    uint64_t load(Source source, Callback callback, StatusPtr outStatus = nullptr);
    void cancelRequest(uint64_t handle); // does nothing once the load has begun

    void unload(const std::string& groupName, const std::string& name); // gives one use back
    void unload(const std::string& groupName);                          // and all of a group

    void cancelAllRequest(); // for good: a restart makes a new loader
    engine::Routine stopAllRequest();

    bool IsLoading() const { return externalLoadCount_ > 0 || !queue_.empty(); }
    static bool IsSomethingLoading();
    float getProgress() const;
    // The sum over several loads, once each has begun. It ends with them.
    static engine::Stream<double> getProgress(const std::vector<StatusPtr>& loads);

    static LoadingPriorityType LoadingPriority();
    static void LoadingPriority(LoadingPriorityType priority);

    void addErrorNotifer(ErrorNotifer notifer) { errorNotifer_.push_back(std::move(notifer)); }
    void setErrorFillter(ErrorFilter filter) { errorFilter_ = std::move(filter); } // errors that no retry can mend
    void setDisconnectNotifer(DisconnectNotifer notifer) { retryNotifer_ = std::move(notifer); }
    // Who listens decides when a download begins. While nobody does, each begins by itself.
    engine::Stream<FileDownloadHandler> OnNewFileDownloadAsObservable() { return onNewFileDownload_.stream(); }

    static bool IsDisconnect();
    static base::Hash getLoadingTableKey(const std::string& groupName, const std::string& name);

    void created() override;
    void eachLateUpdate() override;
    void destroyed() override;

    // Addresses and names. All of this works without a loader.

    // Under which name a file is stored: the MD5 of its own name, the same in every folder, with its extension kept.
    static std::string getHashFileName(std::string_view name);
    // The two with exactly one "/" between them; one alone where the other is empty.
    static std::string combineURL(std::string_view url1, std::string_view url2);
    // The last part of a path.
    static std::string_view getFileName(std::string_view path);

    // What stands before a name in its address. `isLocalAsset`: one that is listed as packaged with the game.
    static std::string getBaseUrl(const std::string& name, Configs::LoadTarget target, bool isLocalAsset,
                                  bool isLanguage, bool isForceInternet = false);
    static std::string getDebugBaseUrl(const std::string& name, bool isLocalAsset, bool isLanguage);
    static std::string getHashFilePath(const std::string& path, bool useQuery);
    static std::string getQuery(); // a new one each time, so that no cache on the way answers
    static std::string getQuery(std::string_view text);
    // The address that is asked for in the end. Empty for one that is none.
    static std::string convertUrl(const std::string& url, bool isAssetBundle, bool isConvertMD5FileName,
                                  const std::optional<AssetBundleManifestAccessor::Param>& param);

private:
    struct LoadQueue;
    using Request = std::shared_ptr<LoadQueue>;
    struct Found {
        bool isServed = false;
        Request joined;
    };

    Found findEqual(const std::string& groupName, const std::string& name, bool isAssetBundle,
                    const Callback& callback);
    static uint64_t addCallback(const Request& request, Callback callback, StatusPtr status);
    void endAll(void (DownLoadStatus::*end)());
    void start(const Request& request);
    void leaveTable(const Request& request);

    engine::Routine run(Request request, engine::CancelFlag cancel);
    engine::Routine transfer(Request request, engine::CancelFlag cancel, std::function<void()> leavePlace);
    engine::Routine letDownload(Request request, engine::CancelFlag cancel);
    engine::Routine handOver(Request request, engine::CancelFlag cancel);
    engine::Routine retryNotification(bool isDisconnect, std::optional<std::string> message);
    bool isStopped(const Request& request, const engine::CancelFlag& cancel) const;

    int externalLoadCount_ = 0; // requests in their transfer
    int internalLoadCount_ = 0; // requests that are being handed over
    std::deque<Request> queue_;
    std::unordered_multimap<uint32_t, Request> waiting_;    // the queue by key
    std::unordered_map<std::string, Request> loadingTable_; // what has begun, by group and name
    std::vector<Request> running_;                          // all that has begun
    engine::Ref<AssetCache> assetCache_;
    bool isDispose_ = false;
    DisconnectNotifer retryNotifer_;
    bool isDuringRetryNotification_ = false;
    std::vector<ErrorNotifer> errorNotifer_;
    ErrorFilter errorFilter_;
    engine::Subject<FileDownloadHandler> onNewFileDownload_;
};

}
