/*
 * Decides where the player's data lies, and reads, replaces, lists and removes files there. The
 * paths come from one shared Folders, set by `setFolders` or, failing that, made as a temporary
 * folder when a path is first asked for. `readAll` serves both kinds of reading. `write` fills a
 * ".part" file beside the target and renames it, and `removeLeftovers` clears those that an
 * interrupted write left. Failures to read or write throw Error, while the listing and removing
 * functions swallow theirs.
 */
#include "engine/files/Files.h"
#include <atomic>
#include <cerrno>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <mutex>
#include <sys/stat.h>
#include <unistd.h>

namespace fs = std::filesystem;

namespace engine::Files {
namespace {

struct Folders {
    std::string persistent, temporary, settings, packaged;
    std::string ownFolder; // goes with the process

    void set(const std::string& data, const std::string& packagedFolder) {
        persistent = data + "/persistent";
        temporary = data + "/temporary";
        settings = data + "/settings";
        packaged = packagedFolder;
        // `packaged` isn't made here, since it is only read from.
        for (const std::string* folder : {&persistent, &temporary, &settings}) fs::create_directories(*folder);
    }
    void makeOwn() {
        std::error_code missing;
        fs::path temporary = fs::temp_directory_path(missing);
        if (missing) temporary = "/tmp";
        std::string name = (temporary / "corvanthe-XXXXXX").string();
        // mkdtemp writes the letters it has chosen over the six X in `name` itself.
        if (!mkdtemp(name.data())) throw Error("can't make a folder in " + temporary.string());
        // Noted before `set`, which can throw, so that `drop` still knows what to remove.
        ownFolder = name;
        set(name, name + "/packaged");
    }
    ~Folders() { drop(); }
    void drop() {
        std::error_code ignored;
        if (!ownFolder.empty()) fs::remove_all(ownFolder, ignored);
        ownFolder.clear();
    }
};

Folders& chosen() {
    static Folders folders;
    return folders;
}

// `setFolders` goes to `chosen()` directly. Through this function it would first make a temporary
// folder, only to drop it.
Folders& folders() { // in tests nobody has chosen any
    static std::once_flag once;
    std::call_once(once, [] {
        if (chosen().persistent.empty()) chosen().makeOwn();
    });
    return chosen();
}

// Has to be reached with errno as the failed call left it.
[[noreturn]] void fail(const char* what, const std::string& path) {
    throw Error(std::string(what) + " " + path + ": " + std::strerror(errno));
}

// Closes the file however the function is left.
struct File {
    int number;
    ~File() {
        if (number >= 0) close(number);
    }
};

template <class Content>
std::optional<Content> readAll(const std::string& path) {
    File file{open(path.c_str(), O_RDONLY | O_CLOEXEC)};
    if (file.number < 0) {
        // ENOTDIR means that a part of the path is a file, so nothing can lie below it: absent,
        // not broken.
        if (errno == ENOENT || errno == ENOTDIR) return std::nullopt;
        fail("can't open", path);
    }
    struct stat about{};
    if (fstat(file.number, &about) != 0) fail("can't read", path);
    // A file of 100 bytes gets room for 101. The first read usually brings 100, and the next has
    // room for one more and returns 0, which is the end.
    Content content(static_cast<size_t>(about.st_size) + 1, {}); // one more: its end is found without growing
    size_t have = 0;
    while (true) {
        // A read into no room would return 0 and look like the end of the file.
        if (have == content.size()) content.resize(have + 4096); // it may have grown, and some files have no size
        ssize_t more = ::read(file.number, content.data() + have, content.size() - have);
        if (more < 0 && errno == EINTR) continue;
        if (more < 0) fail("can't read", path);
        if (more == 0) break;
        have += static_cast<size_t>(more);
    }
    content.resize(have);
    return content;
}

}

void setFolders(const std::string& data, const std::string& packaged) {
    std::string absolute = fs::absolute(data).string();
    // Removes the temporary folder, if one was made before this call.
    chosen().drop();
    chosen().set(absolute, fs::absolute(packaged).string());
}

const std::string& persistentPath() { return folders().persistent; }
const std::string& temporaryPath() { return folders().temporary; }
const std::string& settingsPath() { return folders().settings; }
const std::string& packagedPath() { return folders().packaged; }

std::optional<base::Bytes> read(const std::string& path) { return readAll<base::Bytes>(path); }
std::optional<std::string> readText(const std::string& path) { return readAll<std::string>(path); }

void write(const std::string& path, base::ByteView bytes) {
    static std::atomic<unsigned> counter = 0;
    fs::path parent = fs::path(path).parent_path();
    std::error_code ignored;
    if (!parent.empty()) fs::create_directories(parent, ignored);

    // The process id and the counter keep two writers of one path, in threads or processes, from
    // sharing a part file. It lies beside the target because rename can't cross file systems.
    std::string part = path + "." + std::to_string(getpid()) + "-" + std::to_string(counter++) + ".part";
    auto giveUp = [&](const char* what) {
        // unlink may change errno, which `fail` still has to report.
        int why = errno;
        unlink(part.c_str());
        errno = why;
        fail(what, path);
    };
    {
        File file{open(part.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0644)};
        if (file.number < 0) fail("can't write", path);
        // One call may take fewer bytes than it was given, so the rest is offered again.
        while (!bytes.empty()) {
            ssize_t some = ::write(file.number, bytes.data(), bytes.size());
            if (some < 0 && errno == EINTR) continue;
            if (some < 0) giveUp("can't write");
            bytes = bytes.subspan(static_cast<size_t>(some));
        }
        // The content has to be on the disk before the rename, or a crash could leave the new name
        // on incomplete data.
        if (fdatasync(file.number) != 0) giveUp("can't write");
    }
    if (rename(part.c_str(), path.c_str()) != 0) giveUp("can't replace");
}

void write(const std::string& path, std::string_view text) { write(path, base::bytesOf(text)); }

void removeLeftovers(const std::string& folder) {
    for (const Entry& entry : list(folder))
        if (entry.name.ends_with(".part")) remove(folder + "/" + entry.name);
}

std::vector<Entry> list(const std::string& folder) {
    std::vector<Entry> entries;
    std::error_code error;
    // A missing folder sets `error` at once and the list stays empty; an error on the way ends it
    // with what was found so far.
    for (fs::directory_iterator at(folder, error), end; !error && at != end; at.increment(error)) {
        std::error_code gone; // between the listing and the look at it
        bool isFolder = at->is_directory(gone);
        uint64_t size = isFolder ? 0 : at->file_size(gone);
        entries.push_back({at->path().filename().string(), isFolder, gone ? 0 : size});
    }
    std::sort(entries.begin(), entries.end(), [](const Entry& a, const Entry& b) { return a.name < b.name; });
    return entries;
}

bool exists(const std::string& path) {
    std::error_code ignored;
    return fs::exists(path, ignored);
}

bool remove(const std::string& path) {
    std::error_code ignored;
    uintmax_t gone = fs::remove_all(path, ignored);
    // `remove_all` returns 0 where nothing was there and -1, as an unsigned number, where it
    // failed.
    return gone != 0 && gone != static_cast<uintmax_t>(-1);
}

std::optional<uint64_t> freeBytes(const std::string& folder) {
    std::error_code error;
    fs::space_info space = fs::space(folder, error);
    if (error || space.available == static_cast<uintmax_t>(-1)) return std::nullopt;
    return space.available;
}

}
