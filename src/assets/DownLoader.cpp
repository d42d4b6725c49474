/*
 * Fetches files and bundles from the web or from local addresses, stores them, and opens stored
 * bundles. download() picks the path, then fetchFile() sends through transfer() and stores on a
 * pool thread; the loadOrDownload functions first test what is already stored. Bundles are opened
 * from their file behind the tag, or fetched into memory by loadAssetBundle() when there is
 * nothing to check them against. Subscribers get the accessor again and again as a sign of
 * progress, so a value doesn't mean that the work is finished. The counter of running work and the
 * switch for asynchronous opening are shared by all calls.
 */
#include "assets/DownLoader.h"
#include "app/AccountHolder.h"
#include "app/Configs.h"
#include "assets/AssetPathConverterBase.h"
#include "assets/Loader.h"
#include "engine/drawing/Texture.h"
#include "engine/files/Files.h"

namespace IO::DownLoader {

using engine::CancelFlag;
using engine::nextFrame;
using engine::Routine;
using Observer = engine::Observer<Accessor>;

// Chooses in openFile() between opening a bundle over several frames and opening it at once.
static bool isAssetBundleAsyncLoad_g = false;
static int asyncProcessCount_g = 0;

bool IsAssetBundleAsyncLoad() { return isAssetBundleAsyncLoad_g; }
void IsAssetBundleAsyncLoad(bool isAsync) { isAssetBundleAsyncLoad_g = isAsync; }
int IsAsyncLoadingCount() { return asyncProcessCount_g; }
void resetAsyncProcessCount() { asyncProcessCount_g = 0; }

namespace {
// Counts as running work for as long as it lives, whichever way the routine is left. A copy would
// be taken off twice but added once, so there are none.
struct AsyncProcess {
    AsyncProcess() { asyncProcessCount_g++; }
    AsyncProcess(const AsyncProcess&) = delete;
    // Stays at 0 when the count was reset in the meantime: two running, a reset, and both endings
    // would otherwise leave -2.
    ~AsyncProcess() { asyncProcessCount_g = std::max(asyncProcessCount_g - 1, 0); }
};

std::runtime_error failed() { return std::runtime_error("download faild"); }
}

// --- accessor

Accessor WWWAccessor::ofFile(std::string path) {
    // Has no address and never sends, so isDone() is true and Progress() is 1 from the start.
    auto www = std::make_shared<WWWAccessor>();
    www->OutPutPath = std::move(path);
    return www;
}

Accessor WWWAccessor::ofBundle(engine::Ref<engine::Bundle> bundle) {
    auto www = std::make_shared<WWWAccessor>();
    www->assetBundle_ = std::move(bundle);
    return www;
}

Accessor WWWAccessor::ofAddress(std::string url, std::string path) {
    auto www = ofFile(std::move(path));
    // Must come before the move below, which takes the text out of url.
    www->isWeb_ = !isLocalFile(url);
    www->url_ = std::move(url);
    www->isUpdate = true;
    return www;
}

Accessor WWWAccessor::cancelled() {
    auto www = std::make_shared<WWWAccessor>();
    www->isCancel = true;
    return www;
}

void WWWAccessor::send(std::shared_ptr<engine::HttpReceiver> receiver) {
    // The receiver goes only with a web request. A local address is read into memory, and its
    // content is then taken from Bytes().
    if (isWeb_)
        webRequest_ = engine::Http::Instance().send({.address = url_, .receiver = std::move(receiver)});
    else
        www_ = std::make_shared<engine::AddressReader>(url_);
}

// True also while nothing has been sent, so waiting for it makes sense only after send().
bool WWWAccessor::isDone() const { return webRequest_ ? webRequest_->isDone() : !www_ || www_->isDone(); }

float WWWAccessor::Progress() const {
    if (isCancel) return 0;
    if (webRequest_) return webRequest_->progress();
    if (www_) return www_->progress();
    // Nothing sent: an accessor without an address has all it needs, one with an address hasn't
    // begun.
    return url_.empty() ? 1 : 0;
}

std::string WWWAccessor::Error() const {
    if (!isDone()) return "";
    if (www_) return www_->error();
    if (!webRequest_) return "";
    // Without any response the status is 0, so the text ends in "responseCode:0". Anything but 200
    // is an error, other 2xx codes too.
    int status = webRequest_->response() ? webRequest_->response()->status : 0;
    if (status != 200) return webRequest_->error() + "responseCode:" + std::to_string(status);
    return webRequest_->state() == engine::HttpTransfer::State::Finished ? "" : failed().what(); // in mid-body
}

const base::Bytes& WWWAccessor::Bytes() const {
    static const base::Bytes none;
    // The reference points into the reader or the response and lasts no longer than they do;
    // Dispose() lets go of both.
    if (www_) return www_->bytes();
    return webRequest_ && webRequest_->response() ? webRequest_->response()->body : none;
}

engine::Ref<engine::Bundle> WWWAccessor::AssetBundle() {
    // Content in memory is opened anew at each call. A bundle that is held is handed over once:
    // the next call gives null, and closing it is then up to the taker.
    if (!assetBundle_ && OutPutPath.empty() && !Bytes().empty()) return engine::Bundle::open(Bytes());
    return std::exchange(assetBundle_, nullptr);
}

std::string WWWAccessor::ContentType() const {
    if (!webRequest_ || !webRequest_->response()) return "";
    const auto* types = webRequest_->response()->headers.find("content-type");
    return types && !types->empty() ? types->front() : "";
}

std::string WWWAccessor::Text() const { return std::string(base::textOf(Bytes())); }
engine::Ref<engine::Texture2D> WWWAccessor::Texture() const { return engine::Texture2D::read(Bytes()); }

void WWWAccessor::Dispose() {
    webRequest_ = nullptr;
    www_ = nullptr;
    // Closes only a bundle that nobody has taken through AssetBundle().
    if (auto bundle = std::exchange(assetBundle_, nullptr)) bundle->close(true);
}

// --- addresses

bool isLocalFile(std::string_view address) { return !address.starts_with("http"); }

std::string getOutputPath(const std::string& src, const std::string& dst) {
    if (!dst.empty()) return dst;
    // The query goes first, since a slash in it, as in "b.png?v=x/y", would be taken for part of
    // the path.
    std::string_view path = std::string_view(src).substr(0, src.find_first_of("?#"));
    return Configs::PersistentDataPath() + "/" + std::string(Loader::getFileName(path));
}

// "1243….bundle.HASH" is stored without the hash.
std::string getOutputAssetBundlePath(const std::string& src, const std::string& dst) {
    std::string path = getOutputPath(src, dst);
    size_t dot = path.rfind('.');
    // The last dot has to be in the file name and the part before it has to end with the bundle
    // extension. "x.bundle" stays as it is, since only "x" stands before its dot, so a stripped
    // path can pass through here again.
    bool isHashed = dot != path.npos && path.find('/', dot) == path.npos &&
                    std::string_view(path).substr(0, dot).ends_with(AssetPathConverterBase::EXTENSION_NAME);
    return isHashed ? path.substr(0, dot) : path;
}

// --- transfers

// Sends the request as soon as it may, and tells of each step. An error leaves through here.
static Routine transfer(Accessor www, std::shared_ptr<engine::HttpReceiver> receiver, Observer observer,
                        CancelFlag cancel) {
    // Hands out the accessor before anything is sent, so that the subscriber can set
    // IsDownloadStart on it. A new file waits below until that happens.
    observer.next(www);
    while (www->IsNewFile() && !www->IsDownloadStart && !cancel) {
        co_await nextFrame();
        observer.next(www); // so that waiting is no silence
    }
    if (cancel) co_return;
    www->send(std::move(receiver));
    float progress = 0;
    while (!www->isDone()) {
        co_await nextFrame();
        // Leaves without an error; the caller sees the same flag and clears up.
        if (cancel) co_return www->Dispose();
        if (std::exchange(progress, www->Progress()) != progress) observer.next(www);
    }
    // Thrown and not passed to the observer, because the caller has to close its handler first.
    if (std::string error = www->Error(); !error.empty()) throw std::runtime_error(error);
    observer.next(www);
}

// Puts the content in its place. Runs on another thread.
static bool store(StoreHandler& handler, const OptionalParam& expected) {
    // A body that isn't whole never reaches complete(), but the handler is closed in both cases.
    bool isStored = handler.isWhole() && handler.complete(expected);
    handler.close();
    return isStored;
}
static bool store(WWWAccessor& www, const std::string& tag, const OptionalParam& expected, const std::string& folder) {
    FileWriter writer;
    writer.open(www.OutPutPath, folder);
    // The tag lies in front of the content, and readers of a bundle skip it by an offset. The
    // first step that fails ends the chain.
    return writer.write(base::bytesOf(tag)) && writer.write(www.Bytes()) && writer.complete(expected, tag.size());
}

static Routine fetchFile(std::string address, std::string path, std::string tag, OptionalParam expected,
                         Observer observer, CancelFlag cancel) {
    // Shared, because the callback of the storing below holds it too: the work counts as running
    // after this routine has returned.
    auto counted = std::make_shared<AsyncProcess>();
    Accessor www = WWWAccessor::ofAddress(address, path);
    std::shared_ptr<StoreHandler> handler;
    std::exception_ptr error;
    try {
        // The account's file lies in the same folder.
        if (Loader::getFileName(path) == Loader::getFileName(Config::AccountHolder::storagePath())) throw failed();
        // For other files the handler stays null, and store() writes from the accessor's bytes
        // after the transfer.
        if (www->IsNewFile())
            handler = std::make_shared<StoreHandler>(path, tag, [observer](std::exception_ptr e) { observer.fail(e); });
        co_await transfer(www, handler, observer, cancel);
    } catch (...) {
        error = std::current_exception();
    }
    // A cancelled transfer tells the observer nothing, but the handler is closed all the same.
    if (error || cancel) {
        if (handler) handler->close();
        if (error) observer.fail(error);
        co_return;
    }
    // Without this routine, which would hear of it a frame later.
    engine::Stream<bool>::onPool([=, folder = Configs::ApplicationTemporaryCachePath()] {
        // The lambda holds the accessor and the handler until storing is over. The temporary
        // folder was read before the job went to the pool.
        return handler ? store(*handler, expected) : store(*www, tag, expected, folder);
    })
        .subscribe(
            [observer, counted](bool isStored) {
                // No further value: the accessor has already come through transfer(). Completion
                // means that the file is in its place, so a concat may open it.
                if (isStored)
                    observer.complete();
                else
                    observer.fail(failed());
            },
            [observer](std::exception_ptr e) { observer.fail(e); });
}

static Results downloadTo(const std::string& src, const std::string& path, const std::string& tag,
                          const OptionalParam& expected) {
    return Results::fromRoutine([=](Observer observer, CancelFlag cancel) {
               return fetchFile(src, path, tag, expected, observer, cancel);
           })
        .timeout(Configs::FileDownloadTimeOut(), engine::Clock::Unscaled);
}

Results download(const std::string& src, const std::string& dst, const OptionalParam& param,
                 const OptionalParam& expected) {
    // Without a param there is no tag and the name is kept whole. With one, the param is also what
    // the content is checked against, and the expected argument isn't used.
    if (!param) return downloadTo(src, getOutputPath(src, dst), "", expected);
    return downloadTo(src, getOutputAssetBundlePath(src, dst), param->tag(), param);
}

// Keeps a stored file unless the test, which reads in it on another thread, says that it has to be fetched.
static Results loadOr(const std::string& path, std::function<bool()> isToFetch, const Results& download) {
    // Deferred, so that the disk is looked at on subscription and not when the stream is built. A
    // missing file is fetched without the test.
    return Results::defer([=] {
        if (!engine::Files::exists(path)) return download;
        return engine::Stream<bool>::onPool(isToFetch).flatMap(
            [=](bool isOld) { return isOld ? download : Results::value(WWWAccessor::ofFile(path)); });
    });
}

Results loadOrDownload(const std::string& src, const std::string& dst, const OptionalParam& expected) {
    std::string path = getOutputPath(src, dst);
    // An HTML page stored in place of the file is fetched again. The path is passed on as the
    // destination, so the test and the download concern the same file.
    return loadOr(path, [path] { return AssetBundleUpdateChecker::isHTML(path); }, download(src, path, {}, expected));
}

Results loadOrDownloadAssetBundle(const std::string& src, const std::string& dst, const OptionalParam& param) {
    // Without a param there is neither hash nor tag to compare, so the bundle is treated like a
    // plain file.
    if (!param) return loadOrDownload(src, dst);
    std::string path = getOutputAssetBundlePath(src, dst);
    auto isToFetch = [=] { return AssetBundleUpdateChecker::isUpdate(path, param->HashString, param->tag(), false); };
    return loadOr(path, isToFetch, download(src, path, param));
}

Results loadOrDownloadBinaryOrAssetBundle(const std::string& src, const std::string& dst, const OptionalParam& param,
                                          const OptionalParam& expected) {
    return param ? loadOrDownloadAssetBundle(src, dst, param) : loadOrDownload(src, dst, expected);
}

Results downloadBinaryOrAssetBundle(const std::string& src, const std::string& dst, const OptionalParam& param,
                                    const OptionalParam& expected) {
    // What is stored isn't looked at, so this fetches in any case.
    return download(src, dst, param, expected).delayFrames(1);
}

// --- bundles

static Routine openFile(std::string path, uint32_t crc, size_t offset, CancelFlag given, Observer observer) {
    // The caller's flag is read only here; once opening has begun it runs to its end. The
    // subscriber gets an accessor marked as cancelled instead of an empty stream.
    if (given) co_return observer.yield(WWWAccessor::cancelled());
    AsyncProcess counted;
    engine::Ref<engine::Bundle> bundle;
    if (isAssetBundleAsyncLoad_g) {
        auto request = engine::Bundle::openAsync(path, crc, offset);
        co_await request;
        bundle = request->result();
    } else {
        bundle = engine::Bundle::open(path, crc, offset);
    }
    if (bundle) co_return observer.yield(WWWAccessor::ofBundle(bundle));
    // With the file gone, the next loadOrDownloadAssetBundle() finds nothing stored and downloads
    // it.
    removeFile(path); // so that it is fetched anew
    observer.fail(std::runtime_error("broken assetbundle:" + path));
}

Results loadAssetBundleFromFile(const std::string& path, uint32_t crc, size_t offset, CancelFlag cancel) {
    return Results::fromRoutine(
        [=](Observer observer, CancelFlag) { return openFile(path, crc, offset, cancel, observer); });
}

static Routine fetchBundle(std::string address, Observer observer, CancelFlag cancel) {
    AsyncProcess counted;
    std::exception_ptr error;
    try {
        // The empty path means that nothing is stored: AssetBundle() opens the bundle from the
        // bytes in memory.
        co_await transfer(WWWAccessor::ofAddress(address, ""), nullptr, observer, cancel);
    } catch (...) {
        error = std::current_exception();
    }
    if (error)
        observer.fail(error);
    else
        observer.complete();
}

Results loadAssetBundle(const std::string& address, CancelFlag cancel) {
    // Two flags take part: transfer() watches the one of the subscription, and takeUntil() ends
    // the stream on the caller's.
    return Results::fromRoutine(
               [=](Observer observer, CancelFlag flag) { return fetchBundle(address, observer, flag); })
        .timeout(Configs::FileDownloadTimeOut(), engine::Clock::Unscaled)
        .takeUntil(cancel);
}

Results downloadAssetBundleFromFile(const std::string& src, const OptionalParam& param, CancelFlag cancel) {
    // Without a valid param the bundle goes through memory and leaves no file.
    if (!param || !param->IsValid) return loadAssetBundle(src, cancel);
    std::string path = getOutputAssetBundlePath(src, "");
    // Opening begins only when the file is stored, and a failed download keeps it from beginning.
    // Accessors from the first part have a path but no bundle, so AssetBundle() gives null on
    // them; the bundle comes with the accessor from openFile(). The offset skips the tag that
    // download() wrote in front.
    return loadOrDownloadAssetBundle(src, path, param)
        .concat(loadAssetBundleFromFile(path, param->CRC, AssetBundleUpdateChecker::TAG_SIZE, cancel));
}

}
