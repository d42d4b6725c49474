#pragma once
#include <string>
#include <vector>

namespace Fennic {

// Converts whole folders of script texts. What it would write has no form yet, so `output` writes nothing.
struct BCScriptIO {
    // All texts in a folder below the current one, with the folder's path in front. No hidden or read-only ones.
    static std::vector<std::string> traverseDir(const std::string& targetPath);
    static bool output(const std::string& inputPath, const std::string& outputPath, std::string& outputFilePath,
                       const std::string& localizeSuffix);
    static std::vector<std::string> generateAll(const std::string& srcPath, const std::string& outputPath,
                                                const std::string& localizeSuffix);
};

}
