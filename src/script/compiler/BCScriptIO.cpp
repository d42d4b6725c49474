/*
 * Lists the script texts below the working directory and hands them one by one to the conversion
 * step. Listed paths begin with the folder as the caller wrote it, so they stay relative to the
 * working directory instead of naming an absolute place.
 */
#include "script/compiler/BCScriptIO.h"
#include <filesystem>

namespace Fennic {

namespace fs = std::filesystem;

static bool isReadOnly(const fs::directory_entry& file) {
    return (file.status().permissions() & fs::perms::owner_write) == fs::perms::none;
}

std::vector<std::string> BCScriptIO::traverseDir(const std::string& targetPath) {
    std::vector<std::string> files;
    // relative_path drops a leading root, so "/scripts" is looked up below the current directory.
    // Joined with its root, it would replace that directory altogether.
    const fs::path folder = fs::current_path() / fs::path(targetPath).relative_path();
    if (!fs::is_directory(folder) || folder.filename().string().starts_with('.')) return files;
    for (const fs::directory_entry& file : fs::recursive_directory_iterator(folder)) {
        if (file.is_directory() || file.path().extension() != ".txt" || isReadOnly(file)) continue;
        if (file.path().filename().string().starts_with('.')) continue;
        files.push_back(targetPath + "/" + file.path().lexically_relative(folder).string());
    }
    return files;
}

bool BCScriptIO::output(const std::string&, const std::string&, std::string& outputFilePath, const std::string&) {
    outputFilePath.clear();
    return false;
}

std::vector<std::string> BCScriptIO::generateAll(const std::string& srcPath, const std::string& outputPath,
                                                 const std::string& localizeSuffix) {
    for (const std::string& file : traverseDir(srcPath)) {
        std::string written;
        output(file, outputPath, written, localizeSuffix);
    }
    return {};
}

}
