#pragma once
#include "base/Bytes.h"
#include <optional>
#include <stdexcept>
#include <string>
#include <vector>

// Where the player's data lies, and whole files at once. Any thread may read and write files; the folders are set once,
// before the first frame.
namespace engine::Files {

struct Error : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// `data` holds all that one player has on this machine, `packaged` what came with the program. Without this call
// everything lies in a folder that goes with the process, which is what tests want.
void setFolders(const std::string& data, const std::string& packaged);

const std::string& persistentPath(); // what the game stores; an uninstallation empties it
const std::string& temporaryPath();  // may be emptied between two starts
const std::string& settingsPath();   // preferences and the device's id, which outlive an uninstallation
const std::string& packagedPath();   // only to be read

// Nothing where there is no such file; Error where it is there and can't be read.
std::optional<base::Bytes> read(const std::string& path);
std::optional<std::string> readText(const std::string& path);

// Whoever reads the file, also after the program was killed in here, finds the old content or the new one, whole.
// Missing folders are made.
void write(const std::string& path, base::ByteView bytes);
void write(const std::string& path, std::string_view text);
// Removes what `write` left there when the program was killed in it. Only for a folder into which nobody else writes.
void removeLeftovers(const std::string& folder);

struct Entry {
    std::string name;
    bool isFolder = false;
    uint64_t size = 0;
};
std::vector<Entry> list(const std::string& folder); // by name, in byte order; empty where there is no such folder
bool exists(const std::string& path);
bool remove(const std::string& path); // a file, or a folder with all that is in it

// Nothing where the system can't tell, which is not the same as a full disk.
std::optional<uint64_t> freeBytes(const std::string& folder);

}
