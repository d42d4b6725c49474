#include "assets/FileDataBase.h"
#include "assets/Loader.h"

namespace IO {

FileDataBase::FileDataBase() {
    reset(TABLE_FILENAME, ROOT_KEY_NAME, true);
    for (const auto& [key, row] : Table().asMap()) hashedNames_.set(Loader::getHashFileName(key), std::string(key));
}

const base::Value* FileDataBase::get(std::string_view key) const {
    if (const base::Value* row = JsonTableAccessorCore::get(key)) return row;
    const std::string* plain = hashedNames_.find(std::string(key));
    return plain ? JsonTableAccessorCore::get(*plain) : nullptr;
}

static std::string textIn(const base::Value* row, const char* column) {
    const base::Value* text = row && row->isMap() ? row->find(column) : nullptr;
    return text && text->isText() ? std::string(text->asText()) : "";
}

std::string FileDataBase::getName(std::string_view key) const { return textIn(get(key), "name"); }
std::string FileDataBase::getPath(std::string_view key) const { return textIn(get(key), "path"); }

std::vector<std::string> FileDataBase::getNames() const {
    std::vector<std::string> names;
    for (const auto& [key, row] : Table().asMap()) names.emplace_back(key);
    for (const auto& [hashed, key] : hashedNames_) names.push_back(hashed);
    return names;
}

}
