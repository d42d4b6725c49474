#include "tests/assets/AssetWorld.h"
#include "app/Configs.h"
#include "base/Deployment.h"
#include "base/Json.h"
#include "core/ServiceLocator.h"
#include "core/ServiceLocatorRoot.h"
#include "core/SingletonClassCollection.h"
#include "engine/Report.h"
#include "engine/Time.h"
#include "engine/files/Bundle.h"
#include "engine/files/Files.h"
#include "engine/files/Preferences.h"
#include "net/webapi/Request.h"
#include "tables/TableResources.h"
#include "tests/tools/TestParameters.h"
#include <fcntl.h>
#include <fstream>
#include <sys/file.h>
#include <unistd.h>

namespace fs = std::filesystem;
using engine::Files::persistentPath;

static std::map<std::string, std::string>& brought() {
    static std::map<std::string, std::string> files;
    return files;
}

AssetWorld::Brought::Brought(std::string contentFile, std::string text) {
    brought().emplace(std::move(contentFile), std::move(text));
}

static void writeInto(const fs::path& folder, const std::string& contentFile, const std::string& text) {
    const fs::path file = folder / "content" / contentFile;
    fs::create_directories(file.parent_path());
    std::ofstream(file, std::ios::binary) << text;
}

static void makeContent(const fs::path& folder) {
    fs::copy(LocalServer::world() / "../../../content", folder / "content", fs::copy_options::recursive);
    fs::remove_all(folder / "content/files"); // tests count those that they bring
    fs::remove(folder / "content/bundles/scriptAssets/homemain/homemain_sample.txt"); // shows one of them
    for (const auto& [file, text] : brought()) writeInto(folder, file, text);
    fs::create_directories(folder / "world");
    fs::copy(LocalServer::world() / "cache", folder / "world/cache",
             fs::copy_options::recursive | fs::copy_options::skip_existing);
}

static void packIn(const fs::path& folder) {
    Process packer;
    packer.start({LocalServer::world().parent_path() / "bin/packer", folder / "content", folder / "world"}, "");
    ASSERT_EQ(packer.wait(300), 0); // many of them may run at the same time
}

// The world that tests begin with when they have changed nothing: packed once for all tests of this program, and of
// those that have been given the same folder for it.
static fs::path packedWorld() {
    static struct Packed {
        const char* shared = getenv("CORVANTHE_PACKED");
        fs::path folder;
        Packed() {
            std::string name = fs::temp_directory_path() / "corvanthe-packed-XXXXXX";
            folder = shared ? shared : mkdtemp(name.data());
            fs::create_directories(folder);
            const int lock = open((folder / "lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
            flock(lock, LOCK_EX);                               // the others wait for the first
            if (!fs::exists(folder / "world/revisions.json")) { // what the packer writes last
                fs::remove_all(folder / "content");
                makeContent(folder);
                packIn(folder);
            }
            close(lock);
        }
        ~Packed() {
            if (!shared) fs::remove_all(folder);
        }
    } packed;
    return packed.folder / "world";
}

AssetWorld::AssetWorld() {
    if (const char* shared = getenv("CORVANTHE_ASSET_WORLD")) {
        folder = shared;
        isChild = true;
        engine::Files::setFolders(folder / "data", folder / "world");
        return;
    }
    std::string name = fs::temp_directory_path() / "corvanthe-assets-XXXXXX";
    folder = mkdtemp(name.data());
    engine::Preferences::eraseAll();
    for (const auto& entry : engine::Files::list(persistentPath()))
        engine::Files::remove(persistentPath() + "/" + entry.name);
}

void AssetWorld::startChild(Process& process, const std::string& test) const {
    setenv("CORVANTHE_ASSET_WORLD", folder.c_str(), true);
    unsetenv("GTEST_TOTAL_SHARDS"); // the child has this one test
    unsetenv("GTEST_SHARD_INDEX");
    process.start({fs::canonical("/proc/self/exe"), "--gtest_filter=" + test}, folder / "child");
    unsetenv("CORVANTHE_ASSET_WORLD");
}

AssetWorld::~AssetWorld() {
    if (world_) end();
    Configs::setLoadTargets(Configs::LoadTarget::Local, Configs::LoadTarget::Local, Configs::LoadTarget::Local);
    engine::Time::setVirtual(false);
    server.reset();
    if (!isChild) fs::remove_all(folder);
}

void AssetWorld::write(const std::string& contentFile, const std::string& text) {
    if (std::exchange(isPlain_, false)) makeContent(folder);
    writeInto(folder, contentFile, text);
}

void AssetWorld::pack() {
    if (!isPlain_) return packIn(folder);
    fs::copy(packedWorld(), folder / "world", fs::copy_options::recursive | fs::copy_options::overwrite_existing);
}

void AssetWorld::begin() {
    if (!fs::exists(folder / "world/revisions.json")) pack();
    if (!server && !isChild) {
        server.emplace(LocalServer::world().parent_path() / "bin/server", folder / "world", folder / "server", true);
        server->up();
    }
    engine::Time::setVirtual(true);
    world_.emplace();
    engine::Resources::open(folder / "world/packaged.bundle");
    useTestParameters();
    base::Deployment::load(folder / "world/deployment.json");
    WebApi::Request::setup(folder / "server");
    Configs::setLoadTargets(Configs::LoadTarget::Server, Configs::LoadTarget::Server, Configs::LoadTarget::Server);
    Configs::setup("", base::Deployment::get().assets, "", "", "", std::nullopt);
    base::Value revisions = base::readJson(*engine::Files::readText(folder / "world/revisions.json"));
    Configs::InternalAssetVersion(revisions["ui"].asInt());
    Configs::ExternalAssetVersion(revisions["common"].asInt());
    Configs::TableVersion(revisions["sheet"].asInt());
    Configs::ScriptVersion(revisions["script"].asInt());
    Configs::InGameAssetVersion(revisions["battle"].asInt());
}

void AssetWorld::end() {
    ServiceLocator<ServiceLocatorRoot>::clear();
    TableResources::clear();
    SingletonClassCollection::release();
    world_->frames(2);
    world_.reset();
}

std::vector<std::string> AssetWorld::requests() {
    std::vector<std::string> lines = server->requests(), paths;
    for (size_t i = seen_; i < lines.size(); i++) {
        std::string path = lines[i].substr(lines[i].find('/'));
        paths.push_back(path.substr(0, path.find_first_of("? ")));
    }
    seen_ = lines.size();
    return paths;
}

std::vector<std::string> AssetWorld::stored() {
    std::vector<std::string> names;
    for (const auto& entry : engine::Files::list(persistentPath()))
        if (!entry.isFolder) names.push_back(entry.name); // the device's own store lies in one
    return names;
}

std::string AssetWorld::storedText(const std::string& name) {
    return engine::Files::readText(persistentPath() + "/" + name).value_or("");
}

std::string AssetWorld::served(const std::string& path) const {
    return engine::Files::readText(folder / "world/assets" / path).value_or("");
}

void AssetWorld::fail(std::exception_ptr error) { ADD_FAILURE() << engine::textOf(error); }
