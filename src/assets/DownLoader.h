#pragma once
#include "assets/StoredFiles.h"
#include "engine/Stream.h"
#include "engine/files/Bundle.h"

namespace engine {
class Texture2D;
}

// Gets one file or bundle from an address and keeps it on the device. Each of these streams gives the same accessor
// again and again while it works, and ends with it; an error's text says what the loader makes of it.
namespace IO::DownLoader {

// One transfer and what came of it.
class WWWAccessor {
public:
    WWWAccessor() = default;
    WWWAccessor(const WWWAccessor&) = delete;
    ~WWWAccessor() { Dispose(); }
    static std::shared_ptr<WWWAccessor> ofFile(std::string path); // that is stored already
    static std::shared_ptr<WWWAccessor> ofBundle(engine::Ref<engine::Bundle> bundle);
    static std::shared_ptr<WWWAccessor> ofAddress(std::string url, std::string path);
    static std::shared_ptr<WWWAccessor> cancelled();

    std::string OutPutPath;       // where the content is stored; empty for bundles
    bool isCancel = false;        // before it began
    bool isUpdate = false;        // the content comes from the address
    bool IsDownloadStart = false; // a download waits until somebody sets this

    const std::string& Url() const { return url_; }
    bool IsNewFile() const { return !isCancel && isWeb_; } // comes from the network
    float Progress() const;
    std::string Error() const;                 // of a finished transfer; empty: none
    engine::Ref<engine::Bundle> AssetBundle(); // belongs to the caller from then on
    std::string ContentType() const;           // empty where the answer names none
    std::string Text() const;
    engine::Ref<engine::Texture2D> Texture() const;
    const base::Bytes& Bytes() const;
    void Dispose();

    void send(std::shared_ptr<engine::HttpReceiver> receiver);
    bool isDone() const;

private:
    std::string url_;
    bool isWeb_ = false;
    engine::Ref<engine::Bundle> assetBundle_;
    std::shared_ptr<engine::HttpTransfer> webRequest_;
    std::shared_ptr<engine::AddressReader> www_;
};

using Accessor = std::shared_ptr<WWWAccessor>;
using Results = engine::Stream<Accessor>;
using OptionalParam = std::optional<Param>;

// `param` is what the lists say of a bundle, with which it is tagged; `expected` what they say of a plain file.
Results loadOrDownloadBinaryOrAssetBundle(const std::string& src, const std::string& dst, const OptionalParam& param,
                                          const OptionalParam& expected = {});
Results loadOrDownload(const std::string& src, const std::string& dst, const OptionalParam& expected = {});
Results loadOrDownloadAssetBundle(const std::string& src, const std::string& dst, const OptionalParam& param);
Results downloadBinaryOrAssetBundle(const std::string& src, const std::string& dst, const OptionalParam& param,
                                    const OptionalParam& expected = {});
Results download(const std::string& src, const std::string& dst, const OptionalParam& param,
                 const OptionalParam& expected = {});

// Brings the stored bundle up to date and opens it. One that no list names is opened as it comes, and not stored.
Results downloadAssetBundleFromFile(const std::string& src, const OptionalParam& param, engine::CancelFlag cancel);
Results loadAssetBundleFromFile(const std::string& path, uint32_t crc, size_t offset, engine::CancelFlag cancel);
Results loadAssetBundle(const std::string& address, engine::CancelFlag cancel);

std::string getOutputPath(const std::string& src, const std::string& dst);
std::string getOutputAssetBundlePath(const std::string& src, const std::string& dst);
bool isLocalFile(std::string_view address);

bool IsAssetBundleAsyncLoad(); // bundles are opened on another thread
void IsAssetBundleAsyncLoad(bool isAsync);
int IsAsyncLoadingCount(); // downloads and openings that are under way
void resetAsyncProcessCount();

}
