#pragma once
#include "base/Value.h"
#include <deque>
#include <memory>

namespace engine {

// A file that holds assets: a mark, a list of what lies in it, then the bytes of each. It is mapped into memory, so
// that opening one costs little for what nobody reads, and the same file can be open twice.
class BundleFile {
public:
    static constexpr std::string_view Mark = "CVTHE"; // what such a file begins with

    struct Entry {
        std::string path; // lower case, unique
        std::string kind; // "texture", "template", "text", …: who can read the bytes
        base::ByteView bytes;
        base::Value settings = {}; // of its kind, as people wrote them beside the file; null: none
    };

    // Null where there is no file, where it is no bundle, or where its bytes from `offset` on have another CRC-32.
    // A `crc` of 0 isn't tested.
    static std::shared_ptr<const BundleFile> open(const std::string& file, uint32_t crc = 0, size_t offset = 0);
    static std::shared_ptr<const BundleFile> open(base::Bytes bytes);
    ~BundleFile();

    const std::string& name() const { return name_; }
    const std::vector<Entry>& entries() const { return entries_; } // sorted by path
    const Entry* find(std::string_view path) const;                // in any letter case; null where there is none

    // The same content always gives the same bytes. Throws where two entries have one path.
    static base::Bytes write(const std::string& name, std::vector<Entry> entries);

private:
    BundleFile() = default;
    bool read(base::ByteView all);

    std::string name_;
    std::vector<Entry> entries_;
    base::Bytes owned_;
    std::deque<base::Bytes> unpacked_;
    void* mapped_ = nullptr;
    size_t mappedSize_ = 0;
};

}
