/*
 * Lists folders in a repeatable order and leaves out what editors and tools drop there. The
 * listings share the name filter and the sorting; a folder that doesn't exist gives an empty list.
 */
#include "base/Folder.h"
#include <algorithm>
#include <string>

namespace base {

namespace fs = std::filesystem;

static bool isOfEditor(const std::string& name) {
    return name.starts_with('.') || name.ends_with('~') || name.ends_with('#') || name.ends_with(".orig");
}

static std::vector<fs::path> sorted(std::vector<fs::path> paths) {
    // Directory iteration has no fixed order. Whole strings are compared, not path elements, so
    // "a-b/x" comes before "a/x", as '-' is below '/'.
    std::ranges::sort(paths, {}, [](const fs::path& path) -> const std::string& { return path.native(); });
    return paths;
}

// The entries tell of what kind they are, which saves a look at each file.
template <class Test>
static std::vector<fs::path> entriesIn(const fs::path& folder, const Test& isWanted) {
    std::vector<fs::path> paths;
    if (!fs::exists(folder)) return paths;
    for (const fs::directory_entry& entry : fs::directory_iterator(folder))
        if (isWanted(entry) && !isOfEditor(entry.path().filename())) paths.push_back(entry.path());
    return sorted(std::move(paths));
}

std::vector<fs::path> entriesIn(const fs::path& folder) {
    return entriesIn(folder, [](auto&) { return true; });
}

// is_directory follows symbolic links, so a link to a folder counts.
std::vector<fs::path> foldersIn(const fs::path& folder) {
    return entriesIn(folder, [](const fs::directory_entry& entry) { return entry.is_directory(); });
}

std::vector<fs::path> filesBelow(const fs::path& folder) {
    std::vector<fs::path> files;
    if (!fs::exists(folder)) return files;
    constexpr auto all = fs::directory_options::follow_directory_symlink; // a bundle may lie elsewhere
    // A skipped folder must also be kept from being entered, before ++at would descend; otherwise
    // the files below ".git" would be listed.
    for (auto at = fs::recursive_directory_iterator(folder, all); at != fs::recursive_directory_iterator(); ++at)
        if (isOfEditor(at->path().filename()))
            at.disable_recursion_pending();
        else if (at->is_regular_file())
            files.push_back(at->path());
    return sorted(std::move(files));
}

}
