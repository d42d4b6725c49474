#include "assets/Loader.h"
#include "assets/AssetBundleAccessor.h"
#include "assets/AssetCache.h"
#include "assets/AssetDataBase.h"
#include "assets/AssetPathConverterBase.h"
#include "assets/DownLoader.h"
#include "assets/FileDataBase.h"
#include "assets/LoadingCallbackQueue.h"
#include "core/ServiceLocator.h"
#include "core/Singleton.h"
#include "engine/Report.h"
#include "engine/Time.h"
#include "engine/drawing/Texture.h"
#include "engine/files/Bundle.h"
#include "engine/machine/Device.h"

namespace IO {

COMPONENT(Loader)

using engine::CancelFlag;
using engine::nextFrame;
using engine::Routine;

static constexpr int RETRY_COUNT = 5;
static int externalLoadLimit_g = 4, internalLoadLimit_g = 5;
static Loader::LoadingPriorityType loadingPriority_g = Loader::LoadingPriorityType::Midlle;

// --- status

void Loader::DownLoadStatus::update(float progress) {
    progress_ = std::max(progress, 0.f);
    if (auto subject = onUpdate_) subject->next(progress_);
}

void Loader::DownLoadStatus::clear() {
    progress_ = 0;
    url.clear();
    error.clear();
}

void Loader::DownLoadStatus::complete() {
    isFinished_ = true;
    if (auto subject = take()) subject->complete();
}

void Loader::DownLoadStatus::Dispose() {
    isFinished_ = true;
    if (auto subject = take()) subject->dispose();
}

void Loader::DownLoadStatus::onError(std::exception_ptr e) {
    isFinished_ = true;
    if (auto subject = take()) subject->fail(std::move(e));
}

engine::Stream<float> Loader::DownLoadStatus::OnUpdateAsObservable() {
    if (!onUpdate_) onUpdate_.emplace();
    return onUpdate_->stream();
}

std::string Loader::FileDownloadHandler::Name() const { return std::string(getFileName(name_)); }

bool Loader::FileDownloadHandler::start() const {
    if (!www_ || www_->isCancel || cancel_ || (status_ && status_->IsFinished())) return false;
    return www_->IsDownloadStart = true;
}

engine::Stream<float> Loader::FileDownloadHandler::runAsObservable() const {
    engine::Stream<float> progress = status_ ? status_->OnUpdateAsObservable() : engine::Stream<float>::empty();
    return start() ? progress : engine::Stream<float>::value(1);
}

// --- requests

// What equal requests have in common. Their handles hold only its hash.
static std::string keyOf(const std::string& groupName, const std::string& name) {
    return groupName + ":" + std::string(Loader::getFileName(name));
}

struct Loader::LoadQueue {
    struct CallbackData {
        uint32_t id;
        Callback callback;
        StatusPtr status;
    };

    explicit LoadQueue(Source from) : source(std::move(from)) {
        key = keyOf(source.groupName, source.url);
        tableKey = keyOf(source.groupName, source.name);
        hash = base::hashName(key).value;
        if (source.param && (source.isAssetBundle || source.param->CRC != 0)) bundleParam = source.param;
    }

    void eachStatus(const std::function<void(DownLoadStatus&)>& tell) const {
        for (const auto& one : std::vector(callbackList)) tell(*one.status); // who is told may ask for more
    }
    void clear(void (DownLoadStatus::*end)()) {
        www = nullptr;
        for (auto& one : std::exchange(callbackList, {})) ((*one.status).*end)();
    }

    Source source;
    std::string key, tableKey; // of its address and of its name
    uint32_t hash;
    std::optional<AssetBundleManifestAccessor::Param> bundleParam; // with which it is stored
    std::vector<CallbackData> callbackList;                        // nobody: the request counts no more
    DownLoader::Accessor www;
    bool isDownloadAllowed = false;
    CancelFlag cancel;
};

void Loader::created() {
    assetCache_ = ServiceLocator<AssetCache>::Instance();
    errorFilter_ = [](const std::string&) { return false; };

    static bool isUnloadAssetBundles_g = false; // a restart leaves bundles open
    if (std::exchange(isUnloadAssetBundles_g, true)) {
        for (auto& bundle : std::vector(engine::Bundle::all()))
            if (bundle && bundle != engine::Resources::bundle()) bundle->close(true);
    } else {
        DownLoader::FileWriter::removeLeftovers(Configs::ApplicationTemporaryCachePath());
    }
}

base::Hash Loader::getLoadingTableKey(const std::string& groupName, const std::string& name) {
    return base::hashName(keyOf(groupName, name));
}

uint64_t Loader::addCallback(const Request& request, Callback callback, StatusPtr status) {
    static uint32_t uniqueId_g = 0;
    uniqueId_g = std::max(uniqueId_g + 1, 1u);
    uint32_t id = uniqueId_g;
    status->update(0);
    status->clear();
    status->url = request->source.url;
    request->callbackList.push_back({id, std::move(callback), std::move(status)});
    return uint64_t(request->hash) << 32 | id;
}

// An open bundle serves at once.
Loader::Found Loader::findEqual(const std::string& groupName, const std::string& name, bool isAssetBundle,
                                const Callback& callback) {
    if (auto accessor = isAssetBundle && assetCache_ ? assetCache_->getCache(groupName, name) : nullptr) {
        assetCache_->load(groupName, name, accessor);
        engine::guarded("a bundle that is open", [&] { callback(name, accessor); });
        return {.isServed = true, .joined = nullptr};
    }
    std::string key = keyOf(groupName, name);
    auto [first, last] = waiting_.equal_range(base::hashName(key).value);
    for (auto at = first; at != last; ++at)
        if (at->second->key == key && !at->second->callbackList.empty()) return {.joined = at->second};
    auto running = loadingTable_.find(key);
    return {.joined = running == loadingTable_.end() ? nullptr : running->second};
}

uint64_t Loader::load(Source source, Callback callback, StatusPtr status) {
    if (!status) status = std::make_shared<DownLoadStatus>();
    if (source.isMergeQueue) {
        status->update(0);
        status->clear();
        Found found = findEqual(source.groupName, source.url, source.isAssetBundle, callback);
        if (found.isServed) return 0;
        if (found.joined) return addCallback(found.joined, std::move(callback), std::move(status));
    }
    auto request = std::make_shared<LoadQueue>(std::move(source));
    queue_.push_back(request);
    waiting_.emplace(request->hash, request);
    return addCallback(request, std::move(callback), std::move(status));
}

uint64_t Loader::load(const std::string& groupName, const std::string& name, Callback callback, StatusPtr status,
                      bool isUseMemoryCache, bool isLanguage) {
    if (!status) status = std::make_shared<DownLoadStatus>();
    status->update(0);
    status->clear();
    bool isAssetBundle = name.ends_with(AssetPathConverterBase::EXTENSION_NAME);
    if (isAssetBundle) {
        Found found = findEqual(groupName, name, true, callback);
        if (found.isServed) return 0;
        if (found.joined) {
            found.joined->source.isUseMemoryCache |= isUseMemoryCache;
            return addCallback(found.joined, std::move(callback), std::move(status));
        }
    }

    std::string listed = isLanguage ? Configs::Language() + "/" + name : name;
    bool isLocal = Singleton<FileDataBase>::Instance()->isExist(listed);
    Source source{.groupName = groupName, .name = isLocal ? listed : name, .url = {}};
    source.url = getBaseUrl(name, Configs::AssetLoadTarget(), isLocal, isLanguage && isLocal) + name;
    constexpr std::string_view known[] = {"http:", "https:", "file:", "jar:file://"};
    if (std::none_of(std::begin(known), std::end(known), [&](auto begin) { return source.url.starts_with(begin); }))
        return 0;
    source.isCacheDownLoad = !(isLocal && Configs::IsLocalHostDownload());
    source.isUseMemoryCache = isUseMemoryCache;
    source.isConvertMD5FileName = true;
    source.isAssetBundle = isAssetBundle;
    source.param = Singleton<AssetDataBase>::Instance()->getParam(getHashFileName(source.name));
    return load(std::move(source), std::move(callback), std::move(status));
}

void Loader::cancelRequest(uint64_t handle) {
    auto [first, last] = waiting_.equal_range(uint32_t(handle >> 32));
    for (auto at = first; at != last; ++at) {
        auto& callbacks = at->second->callbackList;
        auto found = std::find_if(callbacks.begin(), callbacks.end(),
                                  [handle](const auto& one) { return one.id == uint32_t(handle); });
        if (found == callbacks.end()) continue;
        StatusPtr status = found->status;
        callbacks.erase(found);
        return status->complete();
    }
}

void Loader::unload(const std::string& groupName, const std::string& name) {
    if (assetCache_) assetCache_->unload(groupName, name);
}
void Loader::unload(const std::string& groupName) {
    if (assetCache_) assetCache_->unloadGroup(groupName);
}

void Loader::endAll(void (DownLoadStatus::*end)()) {
    std::vector<Request> all(queue_.begin(), queue_.end());
    all.insert(all.end(), running_.begin(), running_.end());
    queue_.clear();
    waiting_.clear();
    loadingTable_.clear();
    running_.clear();
    isDispose_ = true;
    for (const Request& request : all) {
        request->cancel.cancel();
        request->clear(end);
    }
}

void Loader::destroyed() { endAll(&DownLoadStatus::Dispose); }

void Loader::cancelAllRequest() {
    endAll(&DownLoadStatus::complete);
    externalLoadCount_ = 0;
}

Routine Loader::stopAllRequest() {
    endAll(&DownLoadStatus::complete);
    if (externalLoadCount_ > 0) co_await nextFrame();
    isDispose_ = false;
}

float Loader::getProgress() const {
    float sum = 0;
    int count = 0;
    auto add = [&](const Request& request) {
        if (request->callbackList.empty()) return;
        sum += request->callbackList.front().status->Progress();
        count++;
    };
    for (const Request& request : queue_) add(request);
    for (const Request& request : running_) add(request);
    return count ? sum / float(count) : 0;
}

engine::Stream<double> Loader::getProgress(const std::vector<StatusPtr>& loads) {
    struct Sum {
        std::vector<float> latest; // below 0: not begun
        size_t waiting, running;
        double sum = 0;
    };
    return engine::Stream<double>::create([loads](engine::Observer<double> observer) {
        auto all = std::make_shared<Sum>(Sum{std::vector(loads.size(), -1.f), loads.size(), loads.size()});
        auto subscriptions = std::make_shared<engine::Composite>();
        for (size_t i = 0; i < loads.size(); i++)
            subscriptions->add(loads[i]->OnUpdateAsObservable().subscribe(
                [=](float progress) {
                    float before = std::exchange(all->latest[i], progress);
                    if (before < 0) all->waiting--;
                    all->sum += double(progress) - std::max(before, 0.f); // rounded, it could end above the whole
                    if (all->waiting == 0) observer.next(all->sum);
                },
                [=](std::exception_ptr error) { observer.fail(error); },
                [=] {
                    if (--all->running == 0) observer.complete();
                }));
        if (loads.empty()) observer.complete();
        return engine::Subscription::onDispose([subscriptions] { subscriptions->dispose(); });
    });
}

bool Loader::IsSomethingLoading() {
    return ServiceLocator<Loader>::Instance()->IsLoading() || ServiceLocator<AssetCache>::Instance()->IsLoading() ||
           ServiceLocator<LoadingCallbackQueue>::Instance()->Count() > 0;
}

bool Loader::IsDisconnect() {
    return engine::device().reachability() == engine::Device::Reachability::None || Configs::IsForceDisconnectWeb();
}

Loader::LoadingPriorityType Loader::LoadingPriority() { return loadingPriority_g; }

void Loader::LoadingPriority(LoadingPriorityType priority) {
    constexpr struct {
        int external, internal;
    } limits[] = {{2, 3}, {4, 4}, {4, 5}};
    loadingPriority_g = priority;
    externalLoadLimit_g = limits[int(priority)].external;
    internalLoadLimit_g = limits[int(priority)].internal;
    DownLoader::IsAssetBundleAsyncLoad(priority != LoadingPriorityType::High);
}

// --- the way of a request

namespace {

// A place among those that may work at the same time.
class Place {
public:
    explicit Place(int& count) : count_(count) { count_++; }
    Place(const Place&) = delete;
    ~Place() { leave(); }
    void leave() {
        if (!std::exchange(hasLeft_, true)) count_ = std::max(count_ - 1, 0);
    }

private:
    int& count_;
    bool hasLeft_ = false;
};

std::string messageOf(const std::exception_ptr& error) {
    try {
        std::rethrow_exception(error);
    } catch (const std::exception& e) {
        return e.what();
    }
}

bool isOfContent(const std::string& error) {
    return error.starts_with("broken assetbundle") || error.ends_with("responseCode:404");
}

LoadedValue valueOf(DownLoader::WWWAccessor& www) {
    if (auto bundle = www.AssetBundle()) return bundle;
    std::string type = www.ContentType();
    if (!www.OutPutPath.empty() || type.starts_with("application/octet-stream") ||
        type.starts_with("application/x-gzip"))
        return www.OutPutPath;
    if (type.starts_with("text")) return www.Text();
    if (type.starts_with("image")) return www.Texture();
    return {};
}

}

void Loader::eachLateUpdate() {
    if (isDispose_) return;
    for (int room = externalLoadLimit_g - externalLoadCount_; room > 0 && !queue_.empty(); room--) {
        Request request = queue_.front();
        queue_.pop_front();
        auto [first, last] = waiting_.equal_range(request->hash);
        waiting_.erase(std::find_if(first, last, [&](const auto& one) { return one.second == request; }));
        if (!request->callbackList.empty()) start(request);
    }
}

void Loader::start(const Request& request) {
    loadingTable_.try_emplace(request->tableKey, request);
    running_.push_back(request);
    // On the dispatcher: a pause of the services must not hold it up.
    engine::Stream<engine::Unit>::fromRoutine(
        [this, request](engine::Observer<engine::Unit>, CancelFlag cancel) { return run(request, cancel); },
        request->cancel)
        .bindTo(this)
        .subscribe();
}

void Loader::leaveTable(const Request& request) {
    auto found = loadingTable_.find(request->tableKey);
    if (found != loadingTable_.end() && found->second == request) loadingTable_.erase(found);
}

bool Loader::isStopped(const Request& request, const CancelFlag& cancel) const {
    return cancel || isDispose_ || request->callbackList.empty();
}

Routine Loader::run(Request request, CancelFlag cancel) {
    Place external(externalLoadCount_);
    co_await transfer(request, cancel, [&external] { external.leave(); });
    external.leave();
    while (!isStopped(request, cancel) && internalLoadCount_ >= internalLoadLimit_g) co_await nextFrame();
    leaveTable(request);
    if (!isStopped(request, cancel)) {
        Place internal(internalLoadCount_);
        co_await handOver(request, cancel);
    }
    std::erase(running_, request);
    request->clear(isStopped(request, cancel) ? &DownLoadStatus::Dispose : &DownLoadStatus::complete);
}

// Until the content is there. It never gives up: after some failures the player is asked, and all begins anew.
Routine Loader::transfer(Request request, CancelFlag cancel, std::function<void()> leavePlace) {
    struct Attempt {
        std::exception_ptr error;
        bool isOver = false;
    };
    const Source& source = request->source;
    const std::string url =
        convertUrl(source.url, source.isAssetBundle, source.isConvertMD5FileName, request->bundleParam);
    int failures = 0;
    while (!isStopped(request, cancel)) {
        auto results = source.isAssetBundle ? DownLoader::downloadAssetBundleFromFile(url, request->bundleParam, cancel)
                       : source.isCacheDownLoad
                           ? DownLoader::loadOrDownloadBinaryOrAssetBundle(url, "", request->bundleParam, source.param)
                           : DownLoader::downloadBinaryOrAssetBundle(url, "", request->bundleParam, source.param);
        auto attempt = std::make_shared<Attempt>();
        engine::Subscription running = results.subscribe(
            [request, url, announced = onNewFileDownload_](const DownLoader::Accessor& www) {
                request->www = www;
                www->IsDownloadStart |= request->isDownloadAllowed || !announced.hasObservers();
                request->eachStatus([&](DownLoadStatus& status) {
                    status.url = url;
                    status.error = www->Error();
                    status.update(www->Progress());
                });
            },
            [attempt](std::exception_ptr error) { *attempt = {error, true}; }, [attempt] { attempt->isOver = true; });
        while (!attempt->isOver) {
            if (isStopped(request, cancel)) co_return running.dispose();
            if (request->www && request->www->IsNewFile() && !request->www->IsDownloadStart)
                co_await letDownload(request, cancel);
            else
                co_await nextFrame();
        }
        if (!attempt->error) {
            request->eachStatus([](DownLoadStatus& status) { status.update(1); });
            co_return;
        }

        request->www = nullptr;
        const std::string message = messageOf(attempt->error);
        if (errorFilter_(message)) { // the game ends, and with it this request
            for (auto& notify : std::vector(errorNotifer_)) notify(url, message, 0);
            co_await engine::until([&] { return isStopped(request, cancel); });
            co_return;
        }
        if (message.starts_with("lackOfDislSpace")) co_await retryNotification(IsDisconnect(), message);
        if (IsDisconnect())
            co_await retryNotification(true, std::nullopt);
        else
            failures++;
        // Twice there was no such content: maybe the list is wrong, and not the file. Then all begins anew with
        // another.
        if (failures == 2 && request->bundleParam && isOfContent(message)) {
            leavePlace(); // or lists could never come
            auto renewed = Singleton<AssetDataBase>::Instance()->renewAsync().run();
            co_await engine::until([&] { return renewed.isDone() || isStopped(request, cancel); });
            if (renewed.result() && *renewed.result()) {
                for (auto& notify : std::vector(errorNotifer_)) notify(url, OUTDATED_LIST, 0);
                co_await engine::until([&] { return isStopped(request, cancel); });
                co_return;
            }
        }
        const double again = engine::Time::unscaledTime() + 2;
        co_await engine::until([&] { return engine::Time::unscaledTime() >= again || isStopped(request, cancel); });
        if (failures < RETRY_COUNT || isStopped(request, cancel)) continue;
        failures = 0;
        co_await retryNotification(IsDisconnect(), std::nullopt);
    }
}

// Who listens to new downloads says when this one begins.
Routine Loader::letDownload(Request request, CancelFlag cancel) {
    DownLoader::Accessor www = request->www;
    const Source& source = request->source;
    onNewFileDownload_.next({request->callbackList.front().status, cancel, www,
                             source.name.empty() ? source.url : source.name,
                             source.param ? source.param->FileSize : 0});
    while (!www->IsDownloadStart && !isStopped(request, cancel) && onNewFileDownload_.hasObservers())
        co_await nextFrame();
    request->isDownloadAllowed = www->IsDownloadStart = true;
}

Routine Loader::retryNotification(bool isDisconnect, std::optional<std::string> message) {
    if (!retryNotifer_) co_return;
    if (isDuringRetryNotification_) { // one for all who fail meanwhile
        while (isDuringRetryNotification_) co_await nextFrame();
        co_return;
    }
    isDuringRetryNotification_ = true;
    try {
        co_await retryNotifer_(isDisconnect, message);
    } catch (...) {
        engine::reportCurrent("the notice of a failed download");
    }
    isDuringRetryNotification_ = false;
}

Routine Loader::handOver(Request request, CancelFlag cancel) {
    const Source source = request->source;
    const LoadedValue value = valueOf(*request->www);
    if (std::holds_alternative<std::monostate>(value)) co_return;
    if (auto* bundle = std::get_if<engine::Ref<engine::Bundle>>(&value)) {
        (*bundle)->setName(source.name);
        if (source.isUseMemoryCache && assetCache_) {
            std::vector<engine::Stream<engine::Unit>> uses; // one for each caller
            for (size_t i = 0; i < request->callbackList.size(); i++)
                uses.push_back(assetCache_->loadAsync(source.groupName, source.name, *bundle,
                                                      !DownLoader::IsAssetBundleAsyncLoad()));
            co_await engine::whenAll(uses).run();
            if (isStopped(request, cancel)) {
                if (assetCache_) {
                    for (size_t i = 0; i < uses.size(); i++) assetCache_->unload(source.groupName, source.name);
                    assetCache_->unloadFlush();
                }
                co_return;
            }
        }
    }
    for (const auto& one : std::vector(request->callbackList))
        engine::guarded(source.url, [&] { one.callback(source.url, value); });
}

}
