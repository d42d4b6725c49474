/*
 * Stores downloads so that a file appears under its final name only after it has been checked.
 * StoreHandler feeds an HTTP body to a FileWriter, which collects it in a temporary file;
 * complete() closes, compares and moves that file, and Dispose() deletes one that was not moved.
 * The calls go open, write, complete, Dispose. AssetBundleUpdateChecker later reads the first
 * bytes of a stored file to decide whether it has to be fetched again, and may rewrite its tag.
 */
#include "assets/StoredFiles.h"
#include "app/AppInfo.h"
#include "app/Configs.h"
#include "base/Codec.h"
#include "engine/files/BundleFile.h"
#include "engine/files/Files.h"
#include <atomic>
#include <fcntl.h>
#include <filesystem>
#include <sys/mman.h>
#include <unistd.h>

namespace IO::DownLoader {

namespace fs = std::filesystem;

static std::atomic<uint32_t> bufferSize_g = 512 << 10;

uint32_t BufferSize() { return bufferSize_g; }
void BufferSize(uint32_t bytes) { bufferSize_g = bytes; }

void removeFile(const std::string& path) { unlink(path.c_str()); }

// --- writer

static constexpr const char* Prefix = "download-";

void FileWriter::open(const std::string& path, const std::string& temporaryFolder) {
    static std::atomic<unsigned> counter_g = 0;
    // An earlier file is closed and deleted first, since its stream still uses buffer_, which is
    // replaced below.
    Dispose();
    isWriteComplete_.reset();
    realPath_ = path;
    fs::create_directories(temporaryFolder);
    tmpPath_ = temporaryFolder + "/" + Prefix + std::to_string(getpid()) + "-" + std::to_string(counter_g++);
    file_ = std::fopen(tmpPath_.c_str(), "wbe");
    if (!file_) throw engine::Files::Error("can't write " + tmpPath_);
    const size_t size = std::max(BufferSize(), 4096u);
    buffer_ = std::make_unique_for_overwrite<char[]>(size); // small files touch little of it
    std::setvbuf(file_, buffer_.get(), _IOFBF, size);
}

bool FileWriter::write(base::ByteView bytes) {
    return file_ && std::fwrite(bytes.data(), 1, bytes.size(), file_) == bytes.size();
}

// fclose writes out what is still buffered, so a full disk may show only here. The pointer is
// cleared first, and a second call returns false.
bool FileWriter::close() { return file_ && std::fclose(std::exchange(file_, nullptr)) == 0; }

namespace {

// What the file holds behind its tag. Read here rather than while it arrived, since that happens on the main thread.
bool isAsExpected(const std::string& path, const std::optional<Param>& expected, size_t tagSize) {
    if (!expected) return true;
    int number = ::open(path.c_str(), O_RDONLY | O_CLOEXEC);
    size_t size = size_t(fs::file_size(path));
    void* mapped = number < 0 ? MAP_FAILED : mmap(nullptr, size, PROT_READ, MAP_PRIVATE, number, 0);
    if (number >= 0) ::close(number);
    if (mapped == MAP_FAILED) return false;
    base::ByteView body = base::ByteView(static_cast<const uint8_t*>(mapped), size).subspan(tagSize);
    // A size or CRC of 0 isn't compared. With a tag of 32 bytes, a file of 1032 has a body of
    // 1000, and only that is measured and hashed.
    bool isRight = (expected->FileSize == 0 || expected->FileSize == body.size()) &&
                   (expected->CRC == 0 || expected->CRC == base::crc32(body)) &&
                   (!expected->IsValid || base::toHex(base::sha256(body)).starts_with(expected->HashString));
    munmap(mapped, size);
    return isRight;
}

// Bundles are looked through whenever they are opened, other files never again.
void sync(const std::string& path) {
    int number = ::open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (number < 0) return;
    fdatasync(number);
    ::close(number);
}

void move(const std::string& from, const std::string& to) {
    std::error_code error;
    fs::rename(from, to, error);
    if (!error) return;
    if (error != std::errc::cross_device_link) throw fs::filesystem_error("can't move", from, to, error);
    engine::Files::write(to, engine::Files::read(from).value_or(base::Bytes()));
    fs::remove(from);
}

}

bool FileWriter::complete(const std::optional<Param>& expected, size_t tagSize) {
    // The first result is kept, because the file is closed by then and close() would now return
    // false.
    if (isWriteComplete_) return *isWriteComplete_;
    isWriteComplete_ = false;
    try {
        // Closing comes first so that the size on disk is final. With a tag of 32 bytes, a file of
        // 32 has no body and is refused, while one of 33 goes on to the comparison.
        if (!close() || fs::file_size(tmpPath_) <= tagSize || !isAsExpected(tmpPath_, expected, tagSize)) return false;
        if (tagSize == 0) sync(tmpPath_);
        move(tmpPath_, realPath_);
        isWriteComplete_ = true;
    } catch (const std::exception&) {
    }
    return *isWriteComplete_;
}

void FileWriter::Dispose() {
    close();
    // After a successful move nothing stands under this name any more, and the removal has no
    // effect.
    if (!tmpPath_.empty()) std::remove(std::exchange(tmpPath_, "").c_str());
}

// Goes by the prefix alone, whatever the process number, so it has to run before a writer is open
// in this folder.
void FileWriter::removeLeftovers(const std::string& temporaryFolder) {
    for (const auto& entry : engine::Files::list(temporaryFolder))
        if (entry.name.starts_with(Prefix)) engine::Files::remove(temporaryFolder + "/" + entry.name);
}

// --- receiver

StoreHandler::StoreHandler(const std::string& path, const std::string& tag,
                           std::function<void(std::exception_ptr)> onShortage)
    : tagSize_(tag.size()), onShortage_(std::move(onShortage)) {
    if (AppInfo::IsLowCapacitySystemMemory()) BufferSize(256 << 10);
    writer_.open(path, Configs::ApplicationTemporaryCachePath());
    writer_.write(base::bytesOf(tag));
}

void StoreHandler::contentLength(uint64_t length) {
    length_ = int64_t(length);
    // With 30 MiB to come and 35 MiB free, 30 + 10 - 35 leaves 5 MiB missing. A single missing
    // byte is reported as 1.
    int64_t missing = length_ + DISL_SPACE_MARGIN - AppInfo::FreeDiskSpace();
    if (missing <= 0) return;
    const int64_t megabytes = ((missing - 1) >> 20) + 1; // the player is told so many, never 0
    onShortage_(std::make_exception_ptr(std::runtime_error("lackOfDislSpace:" + std::to_string(megabytes))));
}

bool StoreHandler::receive(base::ByteView block) {
    if (length_ < 0) return false; // nobody could say whether it is whole
    // The tag isn't counted, so isWhole() compares the body alone with its announced length.
    offset_ += int64_t(block.size());
    return writer_.write(block);
}

// --- stored files

namespace {

std::string beginning(const std::string& path, size_t size) {
    std::unique_ptr<std::FILE, int (*)(std::FILE*)> file(std::fopen(path.c_str(), "rbe"), std::fclose);
    if (!file) throw engine::Files::Error("can't read " + path);
    std::string text(size, '\0');
    text.resize(std::fread(text.data(), 1, size, file.get()));
    return text;
}

void writeTag(const std::string& path, const std::string& tag) {
    std::unique_ptr<std::FILE, int (*)(std::FILE*)> file(std::fopen(path.c_str(), "r+be"), std::fclose);
    if (!file || std::fwrite(tag.data(), 1, tag.size(), file.get()) != tag.size())
        throw engine::Files::Error("can't write " + path);
}

}

bool AssetBundleUpdateChecker::isUpdate(const std::string& path, const std::string& hash, const std::string& tag,
                                        bool isUpdateOnly) {
    if (path.empty()) return false;
    std::error_code error;
    uintmax_t size = fs::file_size(path, error);
    if (error) return !isUpdateOnly;
    const std::string mark(engine::BundleFile::Mark);
    if (hash.empty()) return isHTMLHeader(path);
    if (size <= TAG_SIZE + mark.size()) return !isUpdateOnly;
    std::string head = beginning(path, TAG_SIZE + mark.size());
    // A tag that begins with CRC32 is compared with the current tag, any other with the hash. The
    // mark behind it has to match as well.
    if (head.starts_with("CRC32")) return head != tag + mark;
    if (head != hash + mark) return true;
    // The content is current under its older tag, so the tag is overwritten in place and nothing
    // is fetched.
    if (tag != hash) writeTag(path, tag);
    return false;
}

bool AssetBundleUpdateChecker::isHTMLHeader(const std::string& path) {
    return !path.empty() && beginning(path, 6) == "<html>";
}

bool AssetBundleUpdateChecker::isHTML(const std::string& path) {
    std::error_code error;
    // On failure file_size returns the largest value, which passes the first test; hence the look
    // at the error.
    return fs::file_size(path, error) >= 7 && !error && isHTMLHeader(path);
}

}
