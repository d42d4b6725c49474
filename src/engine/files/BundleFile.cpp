/*
 * Packs assets into one block of bytes and opens such blocks again, from memory or from a mapped
 * file. `write` stores no offsets: the assets follow the list in its order, and `read` finds each
 * by adding up the stored lengths. The entries that `read` makes are views into `owned_`,
 * `mapped_` or `unpacked_`, so they are valid only while the BundleFile lives. Both `open`
 * functions fill the storage first and then call `read`. Lookup is a binary search, so the order
 * by lower-case path is part of the format.
 */
#include "engine/files/BundleFile.h"
#include "base/Codec.h"
#include "base/MsgPack.h"
#include "base/Text.h"
#include <cstring>
#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

namespace engine {

using base::ByteView;
using base::Value;

namespace {

// The mark, the list's size as four bytes with the lowest first, the list, then the assets. Those that shrink are
// packed, and have both sizes in the list.
constexpr size_t Head = BundleFile::Mark.size() + 4;

// `write` sorts, `read` checks and `find` searches with this one order; a change to it makes
// existing files unreadable.
bool before(const BundleFile::Entry& a, const BundleFile::Entry& b) { return a.path < b.path; }

}

base::Bytes BundleFile::write(const std::string& name, std::vector<Entry> entries) {
    // Before the sort, so that "A/x" and "a/x" become neighbours and count as one path.
    for (Entry& entry : entries) entry.path = base::toLower(entry.path);
    std::sort(entries.begin(), entries.end(), before);
    std::vector<Value> list;
    std::vector<base::Bytes> stored(entries.size()); // empty: as they are
    for (size_t i = 0; i < entries.size(); i++) {
        if (i && entries[i - 1].path == entries[i].path)
            throw std::runtime_error("two assets of " + name + " are called " + entries[i].path);
        const auto size = int64_t(entries[i].bytes.size());
        // Packing has to save more than a tenth: 1000 bytes are stored packed at 899, but plain at
        // 900. An empty asset stays plain, as nothing is less than 0.
        if (entries[i].kind != "texture") // they are packed by themselves
            if (base::Bytes packed = base::gzip(entries[i].bytes); int64_t(packed.size()) < size * 9 / 10)
                stored[i] = std::move(packed);
        std::vector<Value> asset{entries[i].path, entries[i].kind,
                                 stored[i].empty() ? Value(size) : Value::list({int64_t(stored[i].size()), size})};
        if (!entries[i].settings.isNull()) asset.push_back(entries[i].settings);
        list.emplace_back(std::move(asset));
    }
    base::Bytes index = MsgPack::JsonTablePacker::Pack(Value::map({{"name", name}, {"assets", list}}));

    base::Bytes file(Mark.begin(), Mark.end());
    // A list of 300 bytes gives 44, 1, 0, 0.
    for (int shift = 0; shift < 32; shift += 8) file.push_back(uint8_t(index.size() >> shift));
    file.insert(file.end(), index.begin(), index.end());
    for (size_t i = 0; i < entries.size(); i++) {
        const base::ByteView bytes = stored[i].empty() ? entries[i].bytes : base::ByteView(stored[i]);
        file.insert(file.end(), bytes.begin(), bytes.end());
    }
    return file;
}

bool BundleFile::read(ByteView all) {
    if (all.size() < Head || base::textOf(all.first(Mark.size())) != Mark) return false;
    size_t size = 0;
    for (size_t i = 0; i < 4; i++) size |= size_t(all[Mark.size() + i]) << (8 * i);
    // The test above keeps this subtraction from wrapping below zero.
    if (size > all.size() - Head) return false;
    try {
        ByteView index = all.subspan(Head, size);
        ByteView rest = all.subspan(Head + size);
        Value list = MsgPack::JsonTablePacker::UnpackHashtable({index.begin(), index.end()});
        name_ = list["name"].asText();
        for (const Value& asset : list["assets"].asList()) {
            const bool isPacked = asset[2].isList();
            const size_t length = (isPacked ? asset[2][0] : asset[2]).asUInt64();
            if (length > rest.size()) return false;
            ByteView bytes = rest.first(length);
            // The list's unpacked size is capped by the general limit before it reaches `gunzip`.
            // A deque leaves its elements in place as it grows, so the views of earlier entries
            // stay valid.
            if (isPacked)
                bytes =
                    unpacked_.emplace_back(base::gunzip(bytes, std::min(asset[2][1].asUInt64(), base::unpackLimit)));
            entries_.push_back({std::string(asset[0].asText()), std::string(asset[1].asText()), bytes,
                                asset.size() > 3 ? asset[3] : Value()});
            rest = rest.subspan(length);
        }
    } catch (const std::exception&) {
        return false;
    }
    // `find` would miss entries in an unsorted list, so such a file is refused.
    return std::is_sorted(entries_.begin(), entries_.end(), before);
}

std::shared_ptr<const BundleFile> BundleFile::open(base::Bytes bytes) {
    std::shared_ptr<BundleFile> bundle(new BundleFile);
    bundle->owned_ = std::move(bytes);
    return bundle->read(bundle->owned_) ? bundle : nullptr;
}

std::shared_ptr<const BundleFile> BundleFile::open(const std::string& file, uint32_t crc, size_t offset) {
    int number = ::open(file.c_str(), O_RDONLY | O_CLOEXEC);
    if (number < 0) return nullptr;
    struct stat status;
    // Strictly larger than `offset`: something is left to read, and the subtraction below can't
    // wrap.
    bool isFile = fstat(number, &status) == 0 && S_ISREG(status.st_mode) && size_t(status.st_size) > offset;
    void* mapped = isFile ? mmap(nullptr, size_t(status.st_size), PROT_READ, MAP_PRIVATE, number, 0) : MAP_FAILED;
    // The mapping outlives the descriptor.
    close(number);
    if (mapped == MAP_FAILED) return nullptr;

    std::shared_ptr<BundleFile> bundle(new BundleFile);
    bundle->mapped_ = mapped;
    bundle->mappedSize_ = size_t(status.st_size);
    // The file is mapped from its start, because mmap takes only page-aligned offsets; `offset` is
    // applied to the pointer instead.
    ByteView all(static_cast<const uint8_t*>(mapped) + offset, bundle->mappedSize_ - offset);
    if (crc && base::crc32(all) != crc) return nullptr;
    return bundle->read(all) ? bundle : nullptr;
}

BundleFile::~BundleFile() {
    if (mapped_) munmap(mapped_, mappedSize_);
}

const BundleFile::Entry* BundleFile::find(std::string_view path) const {
    Entry wanted{base::toLower(path), {}, {}, {}};
    // This is the first entry not before the wanted path, which may be a different one or the end.
    auto at = std::lower_bound(entries_.begin(), entries_.end(), wanted, before);
    return at != entries_.end() && at->path == wanted.path ? &*at : nullptr;
}

}
