#pragma once
#include "tables/JsonTableAccessorBase.h"
#include "tables/TableColumns.h"

// Reads constants: a row for each, whose "value" has a type of its own. The key is a text or a hash; a constant that
// the table lacks is 0, false, no text, no array.
template <class Table>
class Defines : public Table {
public:
    using Table::Table;

    double getDouble(const auto& key) const { return this->template getCell<double>(key, "value"); }
    int64_t getLong(const auto& key) const { return this->template getCell<int64_t>(key, "value"); }
    bool getBool(const auto& key) const { return this->template getCell<bool>(key, "value"); }
    std::optional<std::string> getString(const auto& key) const {
        if (!this->get(key)) return std::nullopt;
        return this->template getCell<std::string>(key, "value");
    }
    auto getDoubleArray(const auto& key) const { return this->template getArray<double>(key, "value"); }
    auto getLongArray(const auto& key) const { return this->template getArray<int64_t>(key, "value"); }
    auto getBoolArray(const auto& key) const { return this->template getArray<bool>(key, "value"); }
    auto getStringArray(const auto& key) const { return this->template getArray<std::string>(key, "value"); }
};

namespace MsgPackTable {

class DefinesColumns : public TableColumns {
public:
    using TableColumns::TableColumns;

    Any getValue{this, "value"};
};
using DefinesTableAccessorBase = Defines<DefinesColumns>;

}

namespace JsonTable {
using DefinesTableAccessorBase = Defines<JsonTableAccessorBase>;
}
