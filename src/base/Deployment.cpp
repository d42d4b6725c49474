/*
 * Reads the deployment file into a checked Deployment and keeps one for the whole process. Entries
 * parses the JSON and hands out values by name; its getters throw a DeploymentError at the first
 * one that doesn't fit. Deployment::read fills the struct from it, load puts such a struct in
 * place, and get reads the file that find() locates if there is none yet. The shared pointer is
 * touched only under the mutex.
 */
#include "base/Deployment.h"
#include "base/File.h"
#include "base/Json.h"
#include <mutex>

namespace base {
namespace {

bool isHex(std::string_view text) { return text.find_first_not_of("0123456789abcdefABCDEF") == std::string_view::npos; }

bool isSecret(std::string_view text) {
    // The cast is needed because isalnum is undefined for negative char values.
    return std::all_of(text.begin(), text.end(),
                       [](char c) { return std::isalnum(static_cast<uint8_t>(c)) || c == '.' || c == '_'; });
}

class Entries {
public:
    explicit Entries(const std::filesystem::path& file) : file_(file.string()) {
        std::optional<std::string> text = readFile(file);
        if (!text) throw DeploymentError(file_ + " can't be read");
        // The parser's own message is dropped, and the isMap check below speaks for text that
        // doesn't parse as well.
        try {
            all_ = readJson(*text);
        } catch (const ValueError&) {
        }
        if (!all_.isMap()) throw DeploymentError(file_ + " is no JSON object");
    }

    std::string text(const char* name) const {
        const Value* value = all_.find(name);
        if (!value) refuse(name, "is missing");
        if (!value->isText() || value->empty()) refuse(name, "must be a text");
        return std::string(value->asText());
    }
    std::string secret(const char* name, size_t size) const {
        std::string out = text(name);
        if (out.size() != size || !isSecret(out)) {
            refuse(name, "must have " + std::to_string(size) + " letters, digits, points or underscores");
        }
        return out;
    }
    std::string hex(const char* name, size_t size) const {
        std::string out = text(name);
        if (out.size() != size || !isHex(out))
            refuse(name, "must have " + std::to_string(size) + " hexadecimal digits");
        return out;
    }
    std::string address(const char* name) const {
        std::string out = text(name);
        if (!out.starts_with("https://") || out.ends_with('/'))
            refuse(name, "must be an https address without a closing slash");
        return out;
    }
    // Only a missing entry gives nothing; one that is there but empty or no text is still refused.
    std::optional<std::string> optionalText(const char* name) const {
        return all_.contains(name) ? std::optional(text(name)) : std::nullopt;
    }
    std::vector<std::string> texts(const char* name, size_t least, size_t most) const {
        const Value* value = all_.find(name);
        if (!value) refuse(name, "is missing");
        std::vector<std::string> out;
        if (value->isList()) {
            for (auto& one : value->asList()) {
                if (one.isText() && !one.empty()) out.emplace_back(one.asText());
            }
        }
        // Unfit elements were skipped above, so a differing count means that at least one was bad,
        // and the whole list is refused.
        if (!value->isList() || out.size() != value->size() || out.size() < least || out.size() > most) {
            refuse(name, "must be a list of " + std::to_string(least) + " to " + std::to_string(most) + " texts");
        }
        return out;
    }
    int32_t integer(const char* name) const {
        const Value* value = all_.find(name);
        if (!value) refuse(name, "is missing");
        // 2147483648 turns into -2147483648 in 32 bits, differs from itself and is refused.
        if (!value->isInteger() || value->asInt64() != static_cast<int32_t>(value->asInt64())) {
            refuse(name, "must be a whole number of 32 bits");
        }
        return value->asInt();
    }

private:
    // Being noreturn, it lets the getters use `value` right after their check for null.
    [[noreturn]] void refuse(const char* name, const std::string& why) const {
        throw DeploymentError(file_ + ": \"" + name + "\" " + why);
    }

    std::string file_;
    Value all_;
};

std::filesystem::path find() {
    std::filesystem::path relative = "content/deployment.json";
    std::error_code none;
    // If the link can't be read, the folder is empty, the loop is skipped and the path relative to
    // the working directory remains.
    auto folder = std::filesystem::read_symlink("/proc/self/exe", none).parent_path();
    for (; !folder.empty(); folder = folder.parent_path()) {
        if (std::filesystem::exists(folder / relative, none)) return folder / relative;
        // The root is its own parent, so the loop would never end without this.
        if (folder == folder.root_path()) break;
    }
    return relative;
}

std::mutex lock;
std::unique_ptr<const Deployment> current;

}

// Relies on "://" being in both addresses, which read() ensures. Ends at a port or path; with
// neither, the count is huge and substr stops at the end.
std::vector<std::string> Deployment::hosts() const {
    auto hostOf = [](const std::string& address) {
        size_t from = address.find("://") + 3;
        return address.substr(from, address.find_first_of(":/", from) - from);
    };
    return {hostOf(api), hostOf(assets)};
}

Deployment Deployment::read(const std::filesystem::path& file) {
    Entries in(file);
    Deployment d;
    d.api = in.address("api");
    d.assets = in.address("assets");
    d.package = in.text("package");
    d.preferenceKey = in.secret("preference_key", 32);
    d.preferenceIv = in.secret("preference_iv", 16);
    d.manifestKey = in.secret("manifest_key", 32);
    d.manifestIv = in.secret("manifest_iv", 16);
    d.scriptKey = in.secret("script_key", 32);
    d.networkHash = in.secret("network_hash", 32);
    d.iv128 = in.secret("iv_128", 16);
    d.pins = in.texts("pins", 1, 3);
    d.root = in.optionalText("root");
    d.deviceFileId = in.integer("device_file_id");
    d.deviceFileIv = in.secret("device_file_iv", 16);
    d.uidSecret = in.secret("uid_secret", 32);
    d.trackingAppKey = in.hex("tracking_app_key", 40);
    d.trackingAppSalt = in.hex("tracking_app_salt", 40);
    return d;
}

void Deployment::load(const std::filesystem::path& file) {
    // Reads before it locks and replaces, so a bad file throws and leaves the current one in use.
    auto read = std::make_unique<const Deployment>(Deployment::read(file));
    std::lock_guard guard(lock);
    current = std::move(read);
}

// A later load() destroys what this reference points to, so load() belongs before the first use.
// If reading throws, `current` stays empty and the next call tries again.
const Deployment& Deployment::get() {
    std::lock_guard guard(lock);
    if (!current) current = std::make_unique<const Deployment>(read(find()));
    return *current;
}

}
