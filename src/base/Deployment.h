#pragma once
#include <filesystem>
#include <optional>
#include <stdexcept>
#include <string>
#include <vector>

namespace base {

// Names the file and the entry, never what the entry holds.
struct DeploymentError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// Where this build of the game lives and what it shares with its servers: content/deployment.json. Client, packer and
// local server read the same file, which people write by hand. An entry is described here and read in Deployment.cpp;
// one that is missing or malformed ends the start.
struct Deployment {
    std::string api;     // "api": address of the Web API, without port and closing slash
    std::string assets;  // "assets": address of the asset server
    std::string package; // "package": the app's identifier, a domain read backwards

    std::string preferenceKey; // "preference_key", 32 letters and digits: accounts and other texts in the preferences
    std::string preferenceIv;  // "preference_iv", 16

    std::string manifestKey; // "manifest_key", 32: lists of asset files, as the packer writes them
    std::string manifestIv;  // "manifest_iv", 16

    std::string scriptKey; // "script_key", 32: lines of scripts, as the packer writes them

    std::string networkHash;         // "network_hash", 32: Web API calls before there is an account
    std::string iv128;               // "iv_128", 16: all Web API calls
    std::vector<std::string> pins;   // "pins", 1 to 3: digests, or certificate files in the local server's folder
    std::optional<std::string> root; // "root": a root to trust beside the system's, a file in that same folder

    int32_t deviceFileId = 0;    // "device_file_id": the number from which the key of "cfg.dat" is made
    std::string deviceFileIv;    // "device_file_iv", 16
    std::string uidSecret;       // "uid_secret", 32: what ids of the device are made from
    std::string trackingAppKey;  // "tracking_app_key", 40 hexadecimal digits: the service that measures installations
    std::string trackingAppSalt; // "tracking_app_salt", 40

    std::vector<std::string> hosts() const; // of both addresses

    // The file in use. Found beside or above the program unless `load` was called before.
    static const Deployment& get();
    static void load(const std::filesystem::path& file);
    static Deployment read(const std::filesystem::path& file);
};

}
