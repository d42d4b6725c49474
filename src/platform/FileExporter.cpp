/*
 * Writes an exported file into a named folder below the device's pictures, or below the game's own
 * data where the device names no such place. After a successful export, older files of that folder
 * still lying with the game's data are moved over one by one. A move that fails is logged and
 * leaves the result for onEnd as it was.
 */
#include "platform/FileExporter.h"
#include "core/Diagnostics.h"
#include "engine/files/Files.h"
#include "engine/machine/Device.h"
#include <filesystem>

namespace Files = engine::Files;

static std::string withGameData(const std::string& folderName) {
    return Files::persistentPath() + "/pictures/" + folderName;
}

std::string Common::FileExporter::folderOf(const std::string& folderName) {
    const std::string& pictures = engine::device().pictures;
    return pictures.empty() ? withGameData(folderName) : pictures + "/" + folderName;
}

// Another disk takes no file over, only what stands in it.
static void move(const std::string& from, const std::string& to) {
    // With an error code a failed rename doesn't throw, and the copy below gets its turn.
    std::error_code error;
    std::filesystem::rename(from, to, error);
    if (!error) return;
    // A source that can't be read throws here, before anything is removed.
    Files::write(to, Files::read(from).value());
    // The copy would otherwise carry today's time, and the pictures would lose their order by
    // date.
    std::filesystem::last_write_time(to, std::filesystem::last_write_time(from));
    // Last, so that a failure in any step above leaves the original in place.
    Files::remove(from);
}

// Once all files stayed with the game's data, where nobody looks for them.
static void takeOlderAlong(const std::string& folderName) {
    const std::string before = withGameData(folderName) + "/",
                      folder = Common::FileExporter::folderOf(folderName) + "/";
    // Without a pictures folder both paths are the same and there is nothing to move.
    if (before == folder) return;
    for (const Files::Entry& entry : Files::list(before)) {
        const std::string from = before + entry.name, to = folder + entry.name;
        // A name already taken in the new folder keeps its file there, and the older one stays
        // behind.
        if (entry.isFolder || Files::exists(to)) continue;
        try {
            move(from, to);
        } catch (const std::exception& error) { // it stays where it was
            Diagnostics::Error::warn(error.what());
        }
    }
}

static bool exportFileCore(const std::string& path, base::ByteView bytes) {
    try {
        // Thrown only to reach the handler below, so a taken name and a failed write end in the
        // same warning and the same false.
        if (Files::exists(path)) throw Files::Error("it exists");
        Files::write(path, bytes);
        return true;
    } catch (const std::exception&) {
        Diagnostics::Error::warn("export failer:" + path);
        return false;
    }
}

void Common::FileExporter::export_(const std::string& folderName, const std::string& fileName,
                                   const std::string& extension, base::ByteView bytes,
                                   const std::function<void(bool)>& onEnd) {
    const bool isWritten = exportFileCore(folderOf(folderName) + "/" + fileName + "." + extension, bytes);
    if (isWritten) takeOlderAlong(folderName);
    if (onEnd) onEnd(isWritten);
}
