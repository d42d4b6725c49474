#include "server/Tables.h"
#include "base/File.h"
#include "base/Json.h"
#include "server/Clock.h"
#include <filesystem>

namespace server::Tables {

namespace fs = std::filesystem;
using base::Value;

namespace {

std::string world;

struct File {
    fs::file_time_type written;
    Value content;
};

const Value& read(const std::string& name) {
    static std::map<std::string, File> all;
    static const Value nothing = Value::map();
    const std::string path = world + "/" + name + ".json";
    std::error_code error;
    const fs::file_time_type written = fs::last_write_time(path, error);
    if (error) return nothing;
    File& file = all[name];
    if (file.content.isNull() || file.written != written)
        file = {written, base::readJson(base::readFile(path).value())};
    return file.content;
}

Value inTime(const Value& value) {
    if (value.isText()) {
        auto span = Clock::span(value.asText());
        return span ? Value(Clock::now() + *span) : value;
    }
    if (value.isList()) {
        std::vector<Value> list;
        for (const Value& one : value.asList()) list.push_back(inTime(one));
        return list;
    }
    if (!value.isMap()) return value;
    Value::Map map;
    for (auto [key, one] : value.asMap()) map.set(key.string(), inTime(one));
    return map;
}

}

void open(const std::string& folder) { world = folder; }

const Value& rows(const std::string& table) { return read("tables/" + table); }
const Value* row(const std::string& table, std::string_view id) { return rows(table).find(id); }

int64_t number(const Value& row, const char* column, int64_t otherwise) {
    const Value* cell = row.find(column);
    return cell && cell->isNumber() ? int64_t(cell->asDouble()) : otherwise;
}

std::string text(const Value& row, const char* column) {
    const Value* cell = row.find(column);
    return cell && cell->isText() ? std::string(cell->asText()) : "";
}

Value own(const std::string& name) { return inTime(read(name)); }

}
