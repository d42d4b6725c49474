#include "packer/Server.h"
#include "app/AssetPathConverter.h"
#include "assets/Loader.h"
#include "base/Codec.h"
#include "base/Deployment.h"
#include "base/File.h"
#include "base/Json.h"

namespace packer {

using base::Value;
using IO::Loader;

namespace {

const Config::AssetPathConverter converter;
constexpr const char *Internal = "rev/Android/", *External = "common/Android/", *Language = "jp/";

// The levels of an installation. All others than the first can come later, when somebody needs them.
enum Installed { Least = 1, Standard, All };

// What only "all" brings are rooms that nobody enters on the first evening, and places that phones never show.
Installed levelOf(const std::string& name) {
    for (const char* later : {"sgm_", "fesbd_", "frobg_", "bgm11", "bgm_arcade", "mov_", "bg1_wide_"})
        if (name.starts_with(later)) return All;
    return Standard;
}

std::string contentHash(base::ByteView bytes) { return base::toHex(base::sha256(bytes)).substr(0, 32); }

}

void Server::add(Value::Map& list, const std::string& area, const std::string& path, base::ByteView bytes,
                 Value::Map entry) {
    std::string stored = Loader::getHashFileName(path);
    std::string name = stored.substr(stored.rfind('/') + 1);
    auto [known, isNew] = names_.try_emplace(name, path);
    if (!isNew) throw std::runtime_error(path + " and " + known->second + " would be stored as one file");

    std::string hash = contentHash(bytes);
    entry.set("size", int64_t(bytes.size()));
    entry.set("hash", hash);
    std::filesystem::path file = world_ / "assets" / (area + stored);
    write(file, bytes);                       // for those who ask without knowing the content
    write(file.string() + "." + hash, bytes); // older ones stay for clients that still run
    list.set(stored, entry);
}

void Server::addBundle(const std::string& name, const std::vector<Asset>& assets) {
    base::Bytes bytes = bundleOf(name, assets);
    bundleNames_.insert(name);

    std::string path = converter.convertAssetBundlePath(name);
    bool isInternal = path.starts_with(converter.DeafultFilePathName());
    const std::string area = isInternal ? Internal + std::string(Language) : External;
    bundles_.emplace_back(name, world_ / "assets" / (area + Loader::getHashFileName(path)));
    Value::Map entry{{"crc", int64_t(base::crc32(bytes))}, {"download", int(isInternal ? Least : levelOf(name))}};
    if (!isInternal) return add(external_, External, path, bytes, entry);
    add(internal_, Internal, Language + path, bytes, entry);
    internalNames_.set(Language + path, Value::map({{"name", path.substr(path.rfind('/') + 1)}, {"path", path}}));
}

void Server::addFile(const std::string& name, base::ByteView bytes) {
    std::string path = converter.convertUrl(name);
    // Without "crc": with one the client would put a tag before the content.
    files_.set(
        path,
        Value::map({{"size", int64_t(bytes.size())}, {"hash", contentHash(bytes)}, {"download", int(levelOf(name))}}));
    write(world_ / "assets" / (External + path), bytes);
    write(world_ / "assets" / (External + Loader::getHashFileName(path)), bytes); // when it is loaded by name
}

Asset Server::internalBundles() const {
    std::string json = base::writeJson(Value::map({{"assetbundle", internalNames_}}));
    return {"tables/assetbundle.json.bytes", "text", {json.begin(), json.end()}};
}

void Server::writeLists() {
    // From the content, since a counter could begin anew and name a list that a device still has. Never 0.
    auto revision = [](const std::string& text) {
        return std::max<int64_t>(base::crc32(base::bytesOf(text)) & 0x7FFFFFFF, 1);
    };
    std::string internal = base::writeJson(internal_), external = base::writeJson(external_),
                files = base::writeJson(files_);
    // Whoever looks at old prices has to begin anew, too.
    std::string prices;
    for (const char* name : {"exchange.json", "gacha.json"}) prices += base::readFile(world_ / name).value_or("");
    int64_t rev = revision(internal + prices), common = revision(external + files);
    writeList("rev/Android/rev", rev, internal);
    writeList("common/Android/common", common, external);
    writeList("common/Android/common-ext", common, files);
    std::string revisions = base::writeJson(
        Value::map({{"sheet", rev}, {"script", rev}, {"ui", rev}, {"common", common}, {"battle", rev}}));
    write(world_ / "revisions.json", base::bytesOf(revisions));
}

void Server::writeList(const std::string& name, int64_t revision, const std::string& json) const {
    const base::Deployment& settings = base::Deployment::get();
    base::Bytes bytes = base::encryptAes(base::bytesOf(settings.manifestKey), base::bytesOf(settings.manifestIv),
                                         base::gzip(base::bytesOf(json)));
    write(world_ / "assets" / (name + "." + std::to_string(revision)), bytes);
}

}
