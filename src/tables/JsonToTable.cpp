#include "tables/JsonToTable.h"
#include "base/Codec.h"

namespace {

std::vector<std::string> namesIn(const base::Value& map) {
    std::vector<std::string> names;
    for (auto [name, value] : map.asMap()) names.push_back(name.string());
    return names;
}

// Table files have floats of 32 bits only.
base::Value stored(const base::Value& cell) {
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

}

base::Value JsonToTable::convert(const base::Value& top, const std::vector<std::string>* ids) {
    base::Bytes keyList = getKeyList(top);
    base::Bytes idList = ids ? compress(*ids) : getIdList(top);
    auto [name, table] = *top.asMap().begin();

    std::vector<base::Value::Entry> rows;
    rows.reserve(table.size());
    for (auto [key, row] : table.asMap()) rows.push_back({base::hashName(key.text()), convertParam(row)});
    return base::Value::map({
        {base::hashName("keys"), keyList},
        {base::hashName("keysBufferSize"), static_cast<int64_t>(keyList.size())},
        {base::hashName("ids"), idList},
        {base::hashName("idsBufferSize"), static_cast<int64_t>(idList.size())},
        {base::hashName(name.text()), base::Value::map(rows)},
    });
}

base::Value JsonToTable::convertParam(const base::Value& row) {
    std::vector<base::Value::Entry> cells;
    cells.reserve(row.size());
    for (auto [name, cell] : row.asMap()) cells.push_back({base::hashName(name.text()), stored(cell)});
    return base::Value::map(cells);
}

base::Bytes JsonToTable::getKeyList(const base::Value& top) {
    std::vector<std::string> keys;
    for (auto [name, table] : top.asMap()) {
        for (auto [key, row] : table.asMap()) keys.push_back(key.string());
    }
    return compress(keys);
}

base::Bytes JsonToTable::getIdList(const base::Value& top) {
    const base::Value* row = nullptr;
    for (auto [name, table] : top.asMap()) {
        if (!table.empty()) row = &(*table.asMap().begin()).value;
    }
    if (!row) throw base::ValueError("a table without rows has no columns");
    return compress(namesIn(*row));
}

base::Bytes JsonToTable::compress(const std::vector<std::string>& names) {
    std::string list = "[";
    for (const std::string& name : names) {
        if (list.size() > 1) list += ',';
        list += '"' + name + '"';
    }
    list += ']';
    list += '\0';
    return base::zlib(base::bytesOf(list));
}
