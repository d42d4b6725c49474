#pragma once
#include <filesystem>
#include <string>

namespace packer {

// What a good packing leaves in the world: of what it was made, and what was written there. While all of that is still
// so, the next packing would only make the same once more.
class Note {
public:
    Note(const std::filesystem::path& content, const std::filesystem::path& world); // looks at the content as it is now

    bool isStillSo() const; // as the last good packing has left it
    // At the end of this one. Where it has warned, the next one packs again, and says so once more.
    void write(bool isWarned) const;

    // Before anything is written: from now on the bundles of the last packing are as old as their successors, since
    // games still run with them.
    void keepBundles() const;

private:
    const std::filesystem::path world_, file_;
    std::string sources_, written_; // a line for each file; written by the last packing
};

}
