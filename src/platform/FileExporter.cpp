#include "platform/FileExporter.h"
#include "core/Diagnostics.h"
#include "engine/Device.h"
#include "engine/Files.h"

std::string Common::FileExporter::folderOf(const std::string& folderName) {
    const std::string& pictures = engine::device().pictures;
    return (pictures.empty() ? engine::Files::persistentPath() + "/pictures" : pictures) + "/" + folderName;
}

static bool exportFileCore(const std::string& path, base::ByteView bytes) {
    try {
        if (engine::Files::exists(path)) throw engine::Files::Error("it exists");
        engine::Files::write(path, bytes);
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
    if (onEnd) onEnd(isWritten);
}
