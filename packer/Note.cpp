/*
 * Keeps in the world's file "packed" a line of size, time and name for what a packing read and
 * wrote, so that an unchanged state is recognised without packing again. The constructor lists the
 * sources and cuts the old list of written files out of that file, where an empty line parts the
 * two. isStillSo and keepBundles work from that old list, while write makes a new one.
 */
#include "packer/Note.h"
#include "base/File.h"
#include "base/Folder.h"
#include "packer/Assets.h"
#include <sstream>

namespace packer {

namespace fs = std::filesystem;

// Its size and time stand before its name.
static std::string lineOf(const fs::path& file, const fs::path& name) {
    // With an error code a missing file doesn't throw: it gets a size and time that differ from
    // those noted while it was there.
    std::error_code missing;
    const auto size = fs::file_size(file, missing);
    const auto time = fs::last_write_time(file, missing).time_since_epoch().count();
    return std::to_string(size) + " " + std::to_string(time) + " " + name.string() + "\n";
}

// What follows the second blank, so a name may hold blanks itself: "12 99 a b" gives "a b".
static fs::path nameIn(const std::string& line) { return line.substr(line.find(' ', line.find(' ') + 1) + 1); }

Note::Note(const fs::path& content, const fs::path& world) : world_(world), file_(world / "packed") {
    const fs::path program = fs::read_symlink("/proc/self/exe"), all = fs::absolute(content).lexically_normal();
    for (const fs::path& file : {program, program.parent_path() / "libgame.so"}) sources_ += lineOf(file, file);
    for (const fs::path& folder : {all, all.parent_path() / "tests/scenes"})
        for (const fs::path& file : base::filesBelow(folder)) sources_ += lineOf(file, file);
    const std::string last = base::readFile(file_).value_or("");
    written_ = last.substr(std::min(last.size(), last.find("\n\n") + 2));
}

bool Note::isStillSo() const {
    // written_ was cut from this same file, so this compares the sources; a leading "warned" makes
    // it fail.
    if (base::readFile(file_) != sources_ + "\n" + written_) return false;
    std::istringstream lines(written_);
    for (std::string line; std::getline(lines, line);)
        if (const fs::path name = nameIn(line); lineOf(world_ / name, name) != line + "\n") return false;
    return true;
}

void Note::keepBundles() const {
    std::istringstream lines(written_);
    for (std::string line; std::getline(lines, line);)
        if (const fs::path name = nameIn(line); name.native().starts_with("assets/")) isKept(world_ / name);
}

void Note::write(bool isWarned) const {
    // sources_ dates from the constructor, so content that changes during the packing looks
    // different to the next one.
    std::string text = (isWarned ? "warned\n" : "") + sources_ + "\n";
    for (const fs::path& file : writtenFiles())
        if (const fs::path name = file.lexically_relative(world_.lexically_normal()); fs::exists(file))
            text += lineOf(file, name);
    packer::write(file_, base::bytesOf(text));
}

}
