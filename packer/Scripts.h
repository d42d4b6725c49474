#pragma once
#include "base/Xml.h"
#include <filesystem>
#include <map>
#include <vector>

namespace packer {

class KnownRows;

// Finds the commonest slips in a script's text and tells them on the line that they are about, where the compiler would
// notice them further down: an "end" that is missing, a line without words, two functions of one name.
void checkSlips(const std::filesystem::path& file, const std::string& text);

struct ParsedScript {
    std::filesystem::path file;
    const base::XmlNode* top;
    std::vector<std::string> imports;
};

// Whether faces, motions, nodes, templates, pictures and sounds that scripts name are there. A name that is put
// together while the script plays isn't looked at, nor are voices: lines are written before somebody speaks them.
void checkScriptNames(const std::filesystem::path& content, const KnownRows& rows,
                      const std::map<std::string, ParsedScript>& scripts);

}
