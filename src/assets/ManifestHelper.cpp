/*
 * Turns the bytes of a list into a map in three steps: decipher, unpack, parse. `open` does the
 * first two and throws on failure; the public methods catch that and answer with none, an empty
 * map or an empty text.
 */
#include "assets/ManifestHelper.h"
#include "base/Codec.h"
#include "base/Deployment.h"
#include "base/Json.h"
#include "engine/files/Files.h"

namespace IO {

// 64 MiB, handed to `gunzip` as the limit for what it unpacks.
static constexpr size_t Largest = 64 << 20; // unpacked

static std::string open(const base::Bytes& bytes) { // throws
    const base::Deployment& settings = base::Deployment::get();
    base::Bytes packed =
        base::decryptAes(base::bytesOf(settings.manifestKey), base::bytesOf(settings.manifestIv), bytes);
    return std::string(base::textOf(base::gunzip(packed, Largest)));
}

std::optional<base::Value> ManifestHelper::read(const base::Bytes& bytes) {
    try {
        base::Value root = base::readJson(open(bytes));
        // Valid JSON that isn't a map counts as an empty list, not as a failure.
        return root.isMap() ? root : base::Value::map();
    } catch (const std::exception&) { // whoever asks says what it means
        return std::nullopt;
    }
}

base::Value ManifestHelper::loadFromMemory(const base::Bytes& bytes) {
    return read(bytes).value_or(base::Value::map());
}

base::Value ManifestHelper::loadFromFile(const std::string& path) {
    return loadFromMemory(engine::Files::read(path).value_or(base::Bytes()));
}

// Takes plain JSON text, neither packed nor enciphered. A root that is no map and a parse error
// both end in the empty map below.
base::Value ManifestHelper::loadFromJSON(const std::string& text) {
    try {
        base::Value root = base::readJson(text);
        if (root.isMap()) return root;
    } catch (const std::exception&) {
    }
    return base::Value::map();
}

std::string ManifestHelper::uncompress(const base::Bytes& src) {
    try {
        return open(src);
    } catch (const std::exception&) {
        return "";
    }
}

}
