#pragma once
#include "base/Value.h"
#include <functional>

// Turns a JSON table into the form of a table file: rows and columns under the hashes of their names, beside compressed
// lists of those names. Throws where the JSON has another form, or two names of one map have the same hash.
struct JsonToTable {
    // Refuses numbers such as 1e5, which a table file doesn't tell from whole ones.
    static base::Value read(const std::string& json);

    // `top` has the table as its first member. The first row tells the names of the columns, so there must be one.
    static base::Value convert(const base::Value& top);
    static base::Value convertParam(const base::Value& row);

    // The same where more is known of the columns than the rows tell.
    using ConvertRow = std::function<base::Value(const std::string& key, const base::Value& row)>;
    static base::Value convert(const base::Value& top, const std::vector<std::string>& ids,
                               const ConvertRow& convertRow);

    static base::Value stored(const base::Value& cell); // floats have 32 bits
};
