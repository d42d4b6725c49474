/*
 * Measures how long the asset installer takes to bring in a big set of bundles from a local HTTPS
 * server, and sets a bare libcurl loop over the same files beside it. World builds the files on
 * disk and the list of what is missing. install() gives that list to the installer and runs frames
 * until it ends, while fetch() downloads the list with a few transfers at once. The bench sets up
 * the server, the deployment and the engine first, because both functions rely on them, and then
 * keeps the best of three rounds of each.
 */
#include "app/Configs.h"
#include "app/ConfigsParameters.h"
#include "assets/AssetInstaller.h"
#include "assets/Loader.h"
#include "base/Codec.h"
#include "base/Deployment.h"
#include "benches/Bench.h"
#include "core/Singleton.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "engine/files/Files.h"
#include "launcher/LocalServer.h"
#include "net/webapi/Request.h"
#include <chrono>
#include <curl/curl.h>
#include <stdexcept>

namespace fs = std::filesystem;

namespace {

// Only fetch() reads AtOnce; it has no say in how many downloads the installer runs.
constexpr int Bundles = 500, AtOnce = 4;

// The sample world with many more bundles, which all have the same content.
struct World {
    fs::path folder = LocalServer::world().parent_path() / "bench-install";
    IO::AssetInstaller::Missing missing;

    World() {
        // A run that was broken off leaves its folder behind, and the links made below would fail
        // on names that exist already.
        fs::remove_all(folder);
        // Hard links share their data with the sample world, so no copied file may be written in
        // place.
        fs::copy(LocalServer::world(), folder, fs::copy_options::recursive | fs::copy_options::create_hard_links);
        base::Bytes content(1 << 20);
        // Fixed bytes that look random: byte 1 is 2654435761 >> 13 = 324027, of which the low
        // eight bits are kept, 187.
        for (size_t i = 0; i < content.size(); i++) content[i] = uint8_t(i * 2654435761u >> 13);
        // This string goes into the manifest entry as well as the file names, and the two must
        // agree for a download to find its file.
        const std::string hash = base::toHex(base::sha256(content)).substr(0, 32);
        const IO::AssetBundleManifestAccessor::Param param(1, base::Value::map({{"crc", int64_t(base::crc32(content))},
                                                                                {"size", int64_t(content.size())},
                                                                                {"hash", hash},
                                                                                {"download", int64_t(1)}}));
        const fs::path assets = folder / "assets/common/Android";
        engine::Files::write(assets / "content", content);
        IO::AssetDataBase::Files files;
        for (int i = 0; i < Bundles; i++) {
            files.emplace_back("bench" + std::to_string(i) + ".bundle", param);
            // Each name is a link to the one file, so 500 bundles take 1 MB of disk.
            fs::create_hard_link(assets / "content", assets / (files.back().first + "." + hash));
        }
        missing.set(IO::AssetInstaller::ParameterType::External, files);
    }
    ~World() { fs::remove_all(folder); }
};

// Real, monotonic time, which the engine's virtual time doesn't touch.
double now() { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); }

double install(const World& content) {
    IO::AssetInstaller::uninstall();
    auto installer = Singleton<IO::AssetInstaller>::Instance();
    installer->setUncachedList(content.missing);
    const double begin = now();
    auto run = installer->installAsync().run();
    // The frames have to be run by hand here, one straight after the other.
    while (!run.isDone()) {
        engine::World::Instance().frame();
        if (now() - begin > 120) throw std::runtime_error("the installation doesn't end"); // it never gives up
    }
    // Without this a failed installation would count as a fast one.
    if (run.error()) std::rethrow_exception(run.error());
    return now() - begin;
}

// The same files with nothing but transfers.
double fetch(const World& content, const LocalServer& server) {
    struct Transfer {
        CURL* easy = curl_easy_init();
        std::FILE* file = nullptr;
    };
    const std::string root = server.folder() + "/" + *base::Deployment::get().root;
    // The two empty fields match any host and port. The URL and the certificate check keep the
    // deployment's host name, and only the connection goes to the local server.
    const std::string to = "::127.0.0.1:" + std::to_string(server.port("https"));
    const auto& files = *content.missing.find(IO::AssetInstaller::ParameterType::External);
    const fs::path folder = content.folder / "fetched";
    fs::create_directories(folder);
    curl_slist* connectTo = curl_slist_append(nullptr, to.c_str());
    CURLM* multi = curl_multi_init();
    // This must not grow later, since each easy handle keeps a pointer to its Transfer.
    std::vector<Transfer> transfers(AtOnce);
    size_t next = 0, done = 0;
    auto begin = [&](Transfer& transfer) {
        if (next == files.size()) return;
        const auto& [name, param] = files[next++];
        const std::string url = base::Deployment::get().assets + "/common/Android/" + name + "." + param->HashString;
        transfer.file = std::fopen((folder / name).c_str(), "wb");
        // libcurl copies the strings, but not the connectTo list, which has to live until the
        // transfers are over.
        curl_easy_setopt(transfer.easy, CURLOPT_URL, url.c_str());
        curl_easy_setopt(transfer.easy, CURLOPT_CAINFO, root.c_str());
        curl_easy_setopt(transfer.easy, CURLOPT_CONNECT_TO, connectTo);
        curl_easy_setopt(transfer.easy, CURLOPT_WRITEDATA, transfer.file);
        curl_easy_setopt(transfer.easy, CURLOPT_FAILONERROR, 1L);
        curl_easy_setopt(transfer.easy, CURLOPT_PRIVATE, &transfer);
        curl_multi_add_handle(multi, transfer.easy);
    };

    const double start = now();
    for (Transfer& transfer : transfers) begin(transfer);
    while (done < files.size()) {
        int running, left;
        curl_multi_perform(multi, &running);
        while (CURLMsg* message = curl_multi_info_read(multi, &left)) {
            if (message->data.result != CURLE_OK) throw std::runtime_error(curl_easy_strerror(message->data.result));
            Transfer* transfer;
            curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
            // The message is valid only until its handle is removed, so the result is read before.
            // The handle must be out before begin() can add it again.
            curl_multi_remove_handle(multi, transfer->easy);
            std::fclose(transfer->file);
            done++;
            begin(*transfer);
        }
        curl_multi_poll(multi, nullptr, 0, 100, nullptr);
    }
    const double seconds = now() - start;
    for (Transfer& transfer : transfers) curl_easy_cleanup(transfer.easy);
    curl_multi_cleanup(multi);
    curl_slist_free_all(connectTo);
    fs::remove_all(folder);
    return seconds;
}

}

// 500 bundles of 1 MB, stored, checked and registered, beside transfers that only write them.
BENCH(install) {
    // Declared before the server, so that the folder is deleted after the server is gone.
    World content;
    LocalServer server(LocalServer::world().parent_path() / "bin/server", content.folder, content.folder / "server",
                       false);
    server.up();
    base::Deployment::load(content.folder / "deployment.json");
    engine::Time::setVirtual(true);
    engine::World world;
    Configs::initialize(std::make_unique<Config::ConfigsParameters>());
    Configs::ExternalAssetVersion(1);
    WebApi::Request::setup(server.folder());
    IO::Loader::LoadingPriority(IO::Loader::LoadingPriorityType::High);

    double ours = 1e9, curl = 1e9;
    // The two take turns, so a slow spell of the machine is likely to hit both.
    for (int i = 0; i < 3; i++) {
        ours = std::min(ours, install(content));
        curl = std::min(curl, fetch(content, server));
    }
    IO::AssetInstaller::uninstall();
    bench::print("install-500-bundles", ours, {{"libcurl", curl}});
}
