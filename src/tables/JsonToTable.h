#pragma once
#include "base/Value.h"

// Turns a JSON table into the form of a table file: rows and columns under the hashes of their names, beside compressed
// lists of those names. Throws where the JSON has another form, or two names of one map have the same hash.
struct JsonToTable {
    // `top` has the table as its first member. Without `ids` the first row tells the names of the columns, so a table
    // without rows is refused.
    static base::Value convert(const base::Value& top, const std::vector<std::string>* ids = nullptr);
    static base::Value convertParam(const base::Value& row);

    static base::Bytes getKeyList(const base::Value& top);
    static base::Bytes getIdList(const base::Value& top);
    static base::Bytes compress(const std::vector<std::string>& names);
};
