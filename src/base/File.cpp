#include "base/File.h"
#include <fstream>
#include <sstream>

namespace base {

std::optional<std::string> readFile(const std::string& path) {
    std::ifstream in(path, std::ios::binary);
    if (!in) return std::nullopt;
    std::ostringstream out;
    out << in.rdbuf(); // says "fail" of an empty file, "bad" of one that can't be read
    if (out.bad()) return std::nullopt;
    return std::move(out).str();
}

}
