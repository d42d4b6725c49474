/*
 * Checks which files of a published list are outdated or absent, and downloads such files in
 * batches. Both jobs are coroutines behind one static subscription, so starting either disposes of
 * the other, and one that sees its cancel flag ends without its callback. What a check hands over
 * can be passed to install as it is. Either start sets the shared progress back to 0; only an
 * installation moves it on.
 */
#include "assets/AssetInstaller2.h"
#include "app/AppInfo.h"
#include "app/RegularGarbageCollector.h"
#include "assets/AssetInstaller.h"
#include "assets/AsyncAssetLoader.h"
#include "assets/FileDataBase.h"
#include "assets/StoredFiles.h"
#include "base/Codec.h"
#include "base/Json.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include <filesystem>

namespace IO {

using engine::CancelFlag;
using engine::Routine;
using engine::Stream;
using engine::Unit;

static engine::Subscription downloadSubject_g; // what runs

engine::Reactive<float>& AssetInstaller2::ProgressValue() {
    static engine::Reactive<float> progress;
    return progress;
}

void AssetInstaller2::stop() {
    std::exchange(downloadSubject_g, {}).dispose();
    ProgressValue().set(0);
}

static Routine telling(std::function<Routine(CancelFlag)> routine, AssetInstaller2::OnError onError,
                       CancelFlag cancel) {
    // Errors end here: they go to onError, or nowhere if there is none. Those that turn up after
    // cancelling are dropped, so a replaced job stays silent.
    try {
        co_await routine(cancel);
    } catch (...) {
        if (onError && !cancel) onError(std::current_exception());
    }
}

void AssetInstaller2::start(std::function<Routine(CancelFlag)> routine, OnError onError) {
    downloadSubject_g = Stream<Unit>::fromRoutine([=](engine::Observer<Unit>, CancelFlag cancel) {
                            return telling(routine, onError, cancel);
                        }).subscribe();
}

void AssetInstaller2::uninstall() { AssetInstaller::uninstall(); }

// Waits for a stream, and ends it when nobody wants it any more. Its error leaves through here.
template <class T>
static Routine wait(engine::StreamRun<T> run, CancelFlag cancel) {
    // Being cancelled isn't an error: this then returns normally, with the run unfinished. Callers
    // therefore have to test the flag before they use a result.
    co_await engine::until([&] { return run.isDone() || cancel; });
    run.cancel();
    if (run.error()) std::rethrow_exception(run.error());
}

// --- the lists

// Anything but a whole number counts as 0.
static int64_t numberIn(const base::Value& entry, const char* member) {
    const base::Value* value = entry.find(member);
    return value && value->is<int64_t>() ? value->asInt64() : 0;
}

std::string AssetInstaller2::getRealURL(const std::string& path) {
    const bool isLocal = Singleton<FileDataBase>::Instance()->isExist(path);
    return Loader::getBaseUrl(path, Configs::LoadTarget::Server, isLocal, false) + path;
}

int64_t AssetInstaller2::getInstallFileSizes(const Files& list) {
    int64_t bytes = 0;
    try {
        for (auto [path, entry] : list.asMap()) bytes += numberIn(entry, "size");
    } catch (const base::ValueError&) {
        return 0;
    }
    return bytes;
}

// One that was cut off is removed.
static bool isStored(const std::string& path) {
    std::string file = AppInfo::DiskPath() + "/" + std::string(Loader::getFileName(path));
    std::error_code error;
    const uintmax_t size = std::filesystem::file_size(file, error);
    if (error) return false;
    // A file of 0 or 1 byte counts as cut off. Asking thus changes the disk: the remnant is
    // deleted and reported as missing.
    if (size < 2) DownLoader::removeFile(file);
    return size >= 2;
}

AssetInstaller2::Files AssetInstaller2::getNotInstalledFiles(const Files& previous, const Files& list) {
    if (previous.isNull()) return list;
    std::vector<base::Value::Entry> missing;
    for (auto [path, entry] : list.asMap()) {
        const base::Value* before = previous.find(path);
        // Where the previous list lacks the path, this is false and the && below keeps `before`
        // from being dereferenced. Members missing on both sides are 0 and match; a "ver" of 2
        // against 1 is enough to fetch the file again.
        bool isSame = before;
        for (const char* member : {"hash", "size", "ver"})
            isSame = isSame && numberIn(entry, member) == numberIn(*before, member);
        if (!isSame || !isStored(getRealURL(path.string()))) missing.push_back({path, entry});
    }
    return base::Value::map(missing);
}

void AssetInstaller2::getNotInstalledFiles(const std::string& url, const std::string& installedText,
                                           Loader::StatusPtr status, OnChecked callback, OnError onError) {
    // The running job ends even if the url turns out to be empty; then no new one starts and
    // neither callback is called.
    stop();
    if (url.empty()) return Diagnostics::Error::stop("url is empty");
    start([=](CancelFlag cancel) { return downloadList(cancel, url, installedText, status, callback); }, onError);
}

Routine AssetInstaller2::downloadList(CancelFlag cancel, std::string url, std::string installedText,
                                      Loader::StatusPtr status, OnChecked callback) {
    struct Lists {
        std::string text;
        Files previous, list;
    };
    auto read = [installedText](const base::Bytes& bytes) {
        return Stream<Lists>::onPool([bytes, installedText] {
            auto mapIn = [](const std::string& text) {
                // An empty text or a document that isn't a map becomes null, which
                // getNotInstalledFiles takes for "no previous list": everything is missing then,
                // without a look at the disk.
                Files list = text.empty() ? Files() : base::readJson(text);
                return list.isMap() ? list : Files();
            };
            // The published list is gzipped, the installed text isn't. The callback gets the
            // unpacked text, which can serve as installedText next time.
            std::string text(base::textOf(base::gunzip(bytes)));
            return Lists{text, mapIn(installedText), mapIn(text)};
        });
    };
    auto lists = AsyncAssetLoader::downloadBinaryAssetAsync(url, status, true).flatMap(read).run();
    co_await wait(lists, cancel);
    if (cancel) co_return;
    const auto& [text, previous, list] = *lists.result();
    callback(getNotInstalledFiles(previous, list), text);
}

// --- installation

void AssetInstaller2::install(const Files& list, std::function<void()> callback, OnError onError) {
    stop();
    // With nothing to fetch the callback runs within this call, so what it throws reaches the
    // caller and not onError.
    if (list.empty()) {
        callback();
        ProgressValue().set(1);
        return;
    }
    start([=](CancelFlag cancel) { return downloadFiles2(cancel, list, callback); }, onError);
}

namespace {

// Files are stored, through a large buffer, as long as this lives.
class InstallSettings {
public:
    // The members below are initialised before this body runs, so they hold the settings from
    // before the change.
    InstallSettings() {
        Configs::IsCacheDownLoad(true);
        DownLoader::BufferSize(1 << 20);
    }
    InstallSettings(const InstallSettings&) = delete;
    ~InstallSettings() {
        Configs::IsCacheDownLoad(isCacheDownLoad_);
        DownLoader::BufferSize(bufferSize_);
    }

private:
    bool isCacheDownLoad_ = Configs::IsCacheDownLoad();
    uint32_t bufferSize_ = DownLoader::BufferSize();
};

}

Routine AssetInstaller2::downloadFiles2(CancelFlag cancel, Files list, std::function<void()> callback) {
    // Lives in the coroutine's frame, so the old settings return after success, an error or
    // cancelling alike.
    InstallSettings settings;
    std::vector<std::string> urls;
    for (auto [path, entry] : list.asMap()) urls.push_back(getRealURL(path.string()));

    // 250 files make batches of 100, 100 and 50. Half way through the second one progress is (100
    // + 0.5 * 100) / 250 = 0.6.
    for (size_t done = 0; done < urls.size(); done += BATCH_SIZE) {
        std::vector<std::string> batch(urls.begin() + ptrdiff_t(done),
                                       urls.begin() + ptrdiff_t(std::min(done + BATCH_SIZE, urls.size())));
        auto show = [=, all = double(urls.size()), size = double(batch.size())](double progress) {
            ProgressValue().set(float((double(done) + progress * size) / all));
        };
        co_await wait(downloadFileAsObservable(batch).doOnValue(show).run(), cancel);
        co_await wait(RegularGarbageCollector::unloadResources().run(), cancel);
        if (cancel) co_return;
    }
    ProgressValue().set(1);
    callback();
}

// Also what is stored: the list says that it is an old one.
Stream<double> AssetInstaller2::downloadFileAsObservable(const std::vector<std::string>& urls) {
    std::vector<Loader::StatusPtr> statuses;
    std::vector<Stream<std::string>> installs;
    for (const std::string& url : urls) {
        statuses.push_back(std::make_shared<Loader::DownLoadStatus>());
        installs.push_back(AsyncAssetLoader::installAssetAsync(url, statuses.back(), true));
    }
    // The paths aren't needed, but the stream is: merged below, it keeps the progress from
    // completing before the files are there, and passes on their errors.
    auto files =
        engine::whenAll(installs).flatMap([](const std::vector<std::string>&) { return Stream<double>::empty(); });
    // Each file adds up to 1 to the sum: with 100 files a sum of 25 becomes 0.25.
    return Loader::getProgress(statuses)
        .map([count = double(urls.size())](double sum) { return sum / count; })
        .merge(files);
}

}
