/*
 * Turns JSON text into the value that a table file stores. Reading first scans the raw text for
 * number forms and then parses it; converting replaces the names of the table, its rows and its
 * columns by hashes. The names themselves stay only in two compressed lists, one of row keys and
 * one of columns. Both forms of convert end in the one that takes a column list and a row
 * converter; the short form supplies convertParam for the latter.
 */
#include "tables/JsonToTable.h"
#include "base/Codec.h"
#include "base/Json.h"

namespace {

// Walks the text once, skipping strings, and remembers whether the number at hand has had a point.
// In 1.0e5 the point is seen before the e, so it passes; in 1e5 it isn't, so it throws. The e of
// true follows a letter, not a digit, and is no exponent.
void checkNumbers(const std::string& json) {
    bool isText = false, hasPoint = false;
    for (size_t i = 0; i < json.size(); ++i) {
        char c = json[i];
        if (isText) {
            // The character after a backslash is skipped, so that an escaped quote doesn't end the
            // string.
            if (c == '\\')
                ++i;
            else if (c == '"')
                isText = false;
            continue;
        }
        if (c == '"')
            isText = true;
        else if (c == '.')
            hasPoint = true;
        else if ((c == 'e' || c == 'E') && i > 0 && json[i - 1] >= '0' && json[i - 1] <= '9') {
            if (!hasPoint) throw base::FormatError("a number with an exponent needs a point: write 1.0e5");
        } else if (!(c >= '0' && c <= '9'))
            hasPoint = false;
    }
}

std::vector<std::string> namesIn(const base::Value& map) {
    std::vector<std::string> names;
    for (auto [name, value] : map.asMap()) names.push_back(name.string());
    return names;
}

base::Bytes compress(const std::vector<std::string>& names) {
    std::string list = "[";
    for (const std::string& name : names) {
        // Names are written without escapes, and the reader splits the list at its quotes, so such
        // a name would break it.
        if (name.find_first_of("\"\\") != std::string::npos)
            throw base::FormatError("a quote or backslash in a name: " + name);
        if (list.size() > 1) list += ',';
        list += '"' + name + '"';
    }
    list += ']';
    // The quick path of Decompresser::getKeys expects this zero byte after the bracket; without it
    // that path is never taken.
    list += '\0';
    return base::zlib(base::bytesOf(list));
}

}

base::Value JsonToTable::read(const std::string& json) {
    checkNumbers(json);
    return base::readJson(json);
}

base::Value JsonToTable::convert(const base::Value& top) {
    const base::Value* row = nullptr;
    for (auto [name, table] : top.asMap()) {
        if (!table.asMap().empty()) row = &(*table.asMap().begin()).value;
    }
    if (!row) throw base::ValueError("a table without rows has no columns");
    return convert(top, namesIn(*row), [](auto&, const base::Value& row) { return convertParam(row); });
}

base::Value JsonToTable::convert(const base::Value& top, const std::vector<std::string>& ids,
                                 const ConvertRow& convertRow) {
    std::vector<std::string> keys;
    for (auto [name, table] : top.asMap()) {
        for (const std::string& key : namesIn(table)) keys.push_back(key);
    }
    // Done before any row is converted, so a name that can't be listed stops the work before
    // convertRow runs.
    base::Bytes keyList = compress(keys), idList = compress(ids);

    auto [tableName, table] = *top.asMap().begin();
    std::vector<base::Value::Entry> rows;
    rows.reserve(table.size());
    // The converter gets the key as text, since its hash can't be turned back into a name.
    for (auto [key, row] : table.asMap()) rows.push_back({base::hashName(key.text()), convertRow(key.string(), row)});
    // Both sizes count the compressed bytes, not the list before compression.
    return base::Value::map({
        {base::hashName("keys"), keyList},
        {base::hashName("keysBufferSize"), static_cast<int64_t>(keyList.size())},
        {base::hashName("ids"), idList},
        {base::hashName("idsBufferSize"), static_cast<int64_t>(idList.size())},
        {base::hashName(tableName.text()), base::Value::map(rows)},
    });
}

base::Value JsonToTable::convertParam(const base::Value& row) {
    std::vector<base::Value::Entry> cells;
    cells.reserve(row.size());
    for (auto [name, cell] : row.asMap()) cells.push_back({base::hashName(name.text()), stored(cell)});
    return base::Value::map(cells);
}

// Goes down through lists and maps, so that floats at any depth are narrowed. Names inside a
// nested map stay as they are; only the columns of a row are hashed, by convertParam.
base::Value JsonToTable::stored(const base::Value& cell) {
    if (cell.is<double>()) return cell.asFloat();
    if (cell.isList()) {
        std::vector<base::Value> elements;
        for (const base::Value& element : cell.asList()) elements.push_back(stored(element));
        return elements;
    }
    if (cell.isMap()) {
        std::vector<base::Value::Entry> members;
        for (auto [name, member] : cell.asMap()) members.push_back({name, stored(member)});
        return base::Value::map(members);
    }
    return cell;
}
