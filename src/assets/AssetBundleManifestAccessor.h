#pragma once
#include "base/Bytes.h"
#include "base/Value.h"
#include <memory>
#include <optional>
#include <unordered_map>

namespace engine {
template <class T>
class Stream;
}

namespace IO {

// One list of the files on the asset server: what each should hold, and from which level on it is installed.
class AssetBundleManifestAccessor {
public:
    // What a list says of one file.
    struct Param {
        Param() = default;
        Param(int revision, const base::Value& entry);

        bool IsValid = false;   // it has a hash
        std::string HashString; // 32 hexadecimal digits
        uint32_t CRC = 0;       // 0: none
        std::string CRCString;  // "CRC32" and 27 digits, how stored bundles begin; empty without a CRC
        uint32_t FileSize = 0;
        int Revision = 0;     // of the list
        int DownloadType = 0; // 0: of no level

        bool isDownloadable(int type) const { return DownloadType > 0 && DownloadType <= type; }
        bool Equals(const Param& p) const { // in what the file holds
            return CRC == p.CRC && FileSize == p.FileSize && HashString == p.HashString;
        }
        bool operator==(const Param&) const = default;
        // What a stored bundle begins with.
        const std::string& tag() const { return CRCString.empty() ? HashString : CRCString; }
    };
    // Files by name, or by address, with what a list says of them.
    using Files = std::vector<std::pair<std::string, std::optional<Param>>>;

    AssetBundleManifestAccessor() = default;
    AssetBundleManifestAccessor(base::Bytes bytes, int revision) { setup(std::move(bytes), revision); }

    void setup(base::Bytes bytes, int revision); // an unreadable list reads as an empty one
    bool IsReadable() const { return isReadable_; }
    bool IsValid() const { return manifest_.has_value(); }
    int Revision() const { return revision_; }
    const base::Bytes& Bytes() const { return bytes_; } // as it came, enciphered
    std::vector<std::string> Names() const;             // in the order of the file

    std::optional<Param> getParam(const std::string& name) const;
    void setOverride(const std::string& name, const Param& param); // counts in place of the list's own entry
    void resetOverride(const std::string& name) { overrideAssets_.erase(name); }

    Files getParams(int downloadType) const; // of this level and the ones below
    int64_t getTotalSize(int downloadType) const;
    Files diffList(const AssetBundleManifestAccessor& other) const; // what is new here or says something else

    // Those that have to be fetched; with `isUpdateOnly` only those that are stored, and old.
    static Files createUncachedList(const Files& list, bool isUpdateOnly);
    engine::Stream<Files> createUncachedListAsync(int downloadType, bool isUpdateOnly) const;

    void Dispose() { manifest_.reset(); }

private:
    std::unordered_map<std::string, Param> overrideAssets_;
    std::optional<base::Value> manifest_;
    int revision_ = 0;
    base::Bytes bytes_;
    bool isReadable_ = false;
};

}
