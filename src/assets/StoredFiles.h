#pragma once
#include "assets/AssetBundleManifestAccessor.h"
#include "engine/machine/Http.h"
#include <cstdio>
#include <memory>

// Files that were downloaded. A bundle lies behind a tag of 32 bytes, which says what the list of its time said of it;
// all others are stored as they came. Nothing stands under its name before it is whole.
namespace IO::DownLoader {

using Param = AssetBundleManifestAccessor::Param;

// How much is collected before it goes to the disk. Less on a device with little memory.
uint32_t BufferSize();
void BufferSize(uint32_t bytes);

void removeFile(const std::string& path); // and never a folder, whatever a list of files names

// Writes to a temporary file, which goes with the writer.
class FileWriter {
public:
    ~FileWriter() { Dispose(); }

    void open(const std::string& path, const std::string& temporaryFolder); // throws
    bool write(base::ByteView bytes);
    // Puts the file in its place. False, and the old one stays, where it is empty, where it can't be moved, or where
    // what stands behind its first `tagSize` bytes isn't what `expected` says. Any thread may do it.
    bool complete(const std::optional<Param>& expected = {}, size_t tagSize = 0);
    void Dispose();

    static void removeLeftovers(const std::string& temporaryFolder); // of a process that was killed

private:
    bool close();

    std::FILE* file_ = nullptr;
    std::unique_ptr<char[]> buffer_;
    std::string tmpPath_, realPath_;
    std::optional<bool> isWriteComplete_;
};

// Takes the body of an answer to a file.
class StoreHandler : public engine::HttpReceiver {
public:
    static constexpr int64_t DISL_SPACE_MARGIN = 10 << 20; // stays free beyond the body

    // `onShortage` is told where the disk has too little room for it.
    StoreHandler(const std::string& path, const std::string& tag, std::function<void(std::exception_ptr)> onShortage);

    void contentLength(uint64_t length) override;
    bool receive(base::ByteView block) override;

    bool isWhole() const { return length_ > 0 && offset_ == length_; } // never without a length
    bool complete(const std::optional<Param>& expected) { return writer_.complete(expected, tagSize_); }
    void close() { writer_.Dispose(); }

private:
    FileWriter writer_;
    size_t tagSize_;
    int64_t offset_ = 0, length_ = -1;
    std::function<void(std::exception_ptr)> onShortage_;
};

// Whether stored files can be used. Any thread may ask.
struct AssetBundleUpdateChecker {
    static constexpr size_t TAG_SIZE = 32;

    // Has a bundle to be fetched? With `isUpdateOnly`, only one that is stored. Without a hash, one that holds a page
    // of HTML, which a server may send in place of an error.
    static bool isUpdate(const std::string& path, const std::string& hash, const std::string& tag, bool isUpdateOnly);
    static bool isHTMLHeader(const std::string& path); // throws where it can't be read
    static bool isHTML(const std::string& path);       // false for a file that is missing or too short
};

}
