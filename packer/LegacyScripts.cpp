// Scripts of the first language: their tree and their lines, both enciphered.
#include "base/Json.h"
#include "packer/Assets.h"
#include "scenario/legacy/Interpreter.h"
#include "scenario/legacy/Parser.h"

namespace packer {

namespace fs = std::filesystem;

static std::vector<Asset> makeLegacyScript(const fs::path& file, const fs::path& folder) {
    // Other text files give no assets here, which isn't an error.
    if (file.generic_string().find("/scriptAssets/legacy/") == std::string::npos) return {};
    Script::Parser parser;
    // The added line break ends the last line even where the file doesn't.
    if (!parser.process(file.stem(), textIn(file) + "\n"))
        throw ContentError(file, parser.ErrorMessage(), parser.ErrorLine());
    std::string path = fs::relative(file, folder);
    // Takes off ".txt", the one ending this function is registered for.
    path.resize(path.size() - 4);
    // Tree and lines go through the same packing but become two assets: "x.bytes" for the tree,
    // and "x" with the message suffix before ".bytes" for the lines.
    const std::string tree = Script::Interpreter::packed(base::writeXml(*parser.XmlDoc())),
                      lines = Script::Interpreter::packed(base::writeJson(parser.Message()->serialize()));
    return {{path + ".bytes", "text", {tree.begin(), tree.end()}},
            {path + Script::Interpreter::MESSAGE_FILE_SUFFIX_NAME + ".bytes", "text", {lines.begin(), lines.end()}}};
}

static const FileKind legacyScript(".txt", makeLegacyScript);

}
