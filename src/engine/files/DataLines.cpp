/*
 * Keeps a table of class names and their reading functions inside a function, so that it exists
 * before the first static DataLines object adds itself.
 */
#include "engine/files/DataLines.h"

namespace engine {

static std::vector<std::pair<std::string_view, DataLines::Read>>& all() {
    static std::vector<std::pair<std::string_view, DataLines::Read>> known;
    return known;
}

DataLines::DataLines(const char* className, Read read) { all().emplace_back(className, read); }

DataLines::Read DataLines::find(std::string_view className) {
    for (const auto& [name, read] : all())
        if (name == className) return read;
    return nullptr;
}

}
