/*
 * Turns JSON tables into packed bytes and checks their cells against the column lists of the table
 * classes. packAll finds the files for the entries of allTables(); packParts checks each file
 * alone, merges the rows and packs the result; Packer puts hashes in place of column names. A
 * misfit starts as an Unfit in a cell, gets its column in fit() and its row in fail(), and
 * lineOf() finds the line again from the names quoted in the message. The wording of messages is
 * therefore part of the logic.
 */
#include "tables/TableContent.h"
#include "base/Convert.h"
#include "base/File.h"
#include "base/Folder.h"
#include "base/Json.h"
#include "base/MsgPack.h"
#include "base/Nearest.h"
#include "core/StrId.h"
#include "tables/AllTables.h"
#include "tables/JsonToTable.h"
#include "tables/TableExType.h"
#include <set>

namespace TableContent {

namespace {

using base::Value;
using Type = TableColumns::Type;

// Thrown by the functions that see only a cell. Packer::fit() catches it and adds the column,
// which they don't know.
struct Unfit {
    std::string wanted;
};

// Widened to 64 bits with a sign, so that a hash above 2147483647 doesn't turn negative.
Value idOf(std::string_view name) { return static_cast<int64_t>(StrId::cnv(name).value); }

template <class T>
Value integer(const Value& cell) {
    // The test for an integer comes first, so asInt64 is asked only of whole numbers. For int8_t,
    // 127 fits and 200 is refused with "a whole number from -128 to 127".
    bool fits = cell.isInteger() && cell.asInt64() >= std::numeric_limits<T>::min() &&
                cell.asInt64() <= static_cast<int64_t>(std::numeric_limits<T>::max());
    if (cell.isText()) throw Unfit{"a whole number, without quotes"};
    if (!fits) {
        throw Unfit{"a whole number from " + std::to_string(std::numeric_limits<T>::min()) + " to " +
                    std::to_string(std::numeric_limits<T>::max())};
    }
    return cell;
}

Value scalar(const Value& cell, Type type) {
    auto need = [&](bool fits, const char* wanted) {
        if (!fits) throw Unfit{wanted};
        return cell;
    };
    switch (type) {
    case Type::Text: return need(cell.isText(), "a text");
    case Type::Bool: return need(cell.isBool(), "true or false");
    case Type::SByte: return integer<int8_t>(cell);
    case Type::Byte: return integer<uint8_t>(cell);
    case Type::Short: return integer<int16_t>(cell);
    case Type::UShort: return integer<uint16_t>(cell);
    case Type::Int: return integer<int32_t>(cell);
    case Type::UInt: return integer<uint32_t>(cell);
    case Type::Long: return integer<int64_t>(cell);
    case Type::Float: return need(cell.isNumber(), "a number");
    // The date is only tested here and stays a text; the column parses it when it is read.
    case Type::Date: return need(cell.isText() && TableExType::isParse(cell.asText()), "a date");
    // An id may be a name, which is hashed, or a ready hash from 0 to 4294967295.
    case Type::Id: return cell.isText() ? idOf(cell.asText()) : integer<uint32_t>(cell);
    case Type::Any: return cell;
    }
    return cell;
}

Value stored(const Value& cell, const TableColumns::Column& column) {
    if (!column.isArray) return scalar(cell, column.type);
    if (!cell.isList()) throw Unfit{"a list"};
    std::vector<Value> elements;
    for (const Value& element : cell.asList()) elements.push_back(scalar(element, column.type));
    return elements;
}

// Makes the id of a row that has none from the row's key. The key "12" gives the number 12 in a
// numeric column, while "abc" is refused there.
Value idCell(const std::string& rowKey, Type type) {
    if (type == Type::Text) return rowKey;
    if (type == Type::Id) return idOf(rowKey);
    auto number = base::tryParse<int64_t>(rowKey);
    if (!number) throw Unfit{"a number, or a row whose key is one"};
    return *number;
}

// Checks and converts one table. Messages start with the row in at_, so packRow has to set it
// before anything in the row can fail.
class Packer {
public:
    Packer(std::string file, const TableColumns& columns) : file_(std::move(file)) {
        for (const TableColumns::Column* column = columns.firstColumn(); column; column = column->next) {
            columns_.emplace(column->name, column);
            ids_.push_back(column->name);
        }
    }

    Value pack(const Value& top) {
        // For a table "shield" the only accepted form is {"shield": {...}}, with nothing beside
        // that one key.
        if (!top.isMap() || top.size() != 1 || !top.contains(file_) || !top[file_].isMap()) {
            throw std::runtime_error(file_ + ": the file must be {\"" + file_ + "\": {rows}}");
        }
        checkHashes(top[file_], "row");
        return JsonToTable::convert(top, ids_, [this](auto& key, auto& row) { return packRow(key, row); });
    }

private:
    Value packRow(const std::string& key, const Value& row) {
        at_ = file_ + ": row \"" + key + "\"";
        if (!row.isMap()) fail("isn't a map of columns");
        checkHashes(row, "column");
        std::vector<Value::Entry> cells;
        auto id = columns_.find("id");
        // A table with an id column gets the id stored in each row, even where the JSON leaves it
        // out.
        if (id != columns_.end() && !row.contains("id")) {
            cells.push_back({id->second->hash, fit("id", [&] { return idCell(key, id->second->type); })});
        }
        for (auto [name, cell] : row.asMap()) {
            auto column = columns_.find(name.string());
            if (column != columns_.end()) {
                cells.push_back({column->second->hash, fit(name, [&] { return stored(cell, *column->second); })});
            } else if (name == Value::Key("id") || (file_ == "chara_state_setting" && cell.isList())) {
                // These cells have no declared column, so they are stored unchecked under the hash
                // of their name: an id in a table without an id column, and lists in
                // chara_state_setting.
                cells.push_back({base::hashName(name.text()), cell});
            } else if (name != Value::Key("jp_name")) { // only the model viewer reads that
                fail("column \"" + name.string() + "\" doesn't exist" + base::nearestNames(name.string(), ids_));
            }
        }
        return JsonToTable::stored(Value::map(cells));
    }

    Value fit(std::string_view column, auto&& make) {
        try {
            return make();
        } catch (const Unfit& unfit) {
            fail("column \"" + std::string(column) + "\" wants " + unfit.wanted);
        }
    }

    // Rows and columns are found by hash alone.
    void checkHashes(const Value& map, const char* kind) {
        std::unordered_map<base::Hash, std::string> known;
        for (auto [name, value] : map.asMap()) {
            auto [other, isNew] = known.emplace(base::hashName(name.text()), name.string());
            if (!isNew)
                fail(std::string(kind) + "s \"" + other->second + "\" and \"" + name.string() + "\" have one hash");
        }
    }

    // Before the first row at_ is empty and the message names only the file. Later it reads like:
    // shield: row "a", column "hp" wants a number.
    [[noreturn]] void fail(const std::string& what) {
        throw std::runtime_error((at_.empty() ? file_ + ": " : at_ + ", ") + what);
    }

    std::string file_, at_;
    std::unordered_map<std::string, const TableColumns::Column*> columns_;
    std::vector<std::string> ids_;
};

}

static Value read(const std::string& file, const std::string& json) {
    try {
        // The parser's own text is kept behind the file name, since lineOf() looks for "At byte "
        // in it.
        return JsonToTable::read(json);
    } catch (const std::exception& error) {
        throw std::runtime_error(file + ": " + error.what());
    }
}

base::Bytes pack(const std::string& file, const std::string& json, const TableColumns& columns) {
    return MsgPack::JsonTablePacker::Pack(Packer(file, columns).pack(read(file, json)));
}

// Where the value ends that begins behind the colon at `at`.
static size_t endOf(const std::string& json, size_t at) {
    // In `: [1, 2], "b"` the bracket raises the depth to 1, so the comma inside is passed over,
    // and the closing bracket brings it back to 0 and ends the value. A plain value ends at a
    // comma or at the closing brace of the map around it.
    int depth = 0;
    bool isText = false;
    for (++at; at < json.size(); ++at) {
        const char c = json[at];
        if (isText) {
            // Skips the escaped character, so that \" doesn't end the text.
            if (c == '\\') ++at;
            if (c == '"') isText = false;
        } else if (c == '"') {
            isText = true;
        } else if (c == '{' || c == '[') {
            ++depth;
        } else if ((c == '}' || c == ']') && --depth <= 0) {
            return at;
        } else if (c == ',' && depth == 0) {
            return at;
        }
    }
    return json.size();
}

// Finds the line a message speaks of. A parser error gives a byte; otherwise the quoted names are
// followed from the outside in, each one searched for only inside the value of the one found
// before.
int lineOf(const std::string& json, const std::string& message) {
    size_t place = 0, end = json.size(); // a column that a row doesn't have isn't looked for in the next one
    if (size_t byte = message.find("At byte "); byte != message.npos) {
        place = std::strtoull(message.c_str() + byte + 8, nullptr, 10);
    } else {
        for (size_t from = message.find('"'); from != message.npos; from = message.find('"', from)) {
            size_t to = message.find('"', from + 1);
            if (to == message.npos) break;
            // The quotes stay part of the key, so that "hp" isn't found within "maxhp".
            const std::string key = message.substr(from, to + 1 - from);
            from = to + 1;
            for (size_t at = json.find(key, place); at < end; at = json.find(key, at + 1)) {
                size_t behind = json.find_first_not_of(" \t\r\n", at + key.size());
                if (behind == json.npos || json[behind] != ':') continue; // a cell, not a key
                // For row "a" and column "hp", the search first stops at "a": and then looks for
                // "hp": up to the end of that row. If the row has no "hp", the place stays at the
                // row.
                place = at;
                end = endOf(json, behind);
                break;
            }
        }
    }
    return 1 + int(std::count(json.begin(), json.begin() + ptrdiff_t(std::min(place, json.size())), '\n'));
}

namespace fs = std::filesystem;

// The common folder, and behind it those of features.
static std::vector<fs::path> rootsIn(const fs::path& folder) {
    // A folder counts as a feature unless a table entry claims it: an entry "growth/" takes the
    // folder growth off the list. The set keeps the features sorted, so the order of the files
    // doesn't depend on the file system.
    std::set<fs::path> features;
    for (const fs::path& entry : base::foldersIn(folder)) features.insert(entry);
    for (const TableEntry& table : allTables())
        if (table.file.ends_with('/')) features.erase(folder / table.file.substr(0, table.file.size() - 1));
    std::vector<fs::path> roots{folder};
    roots.insert(roots.end(), features.begin(), features.end());
    return roots;
}

std::vector<fs::path> filesOf(const fs::path& folder, const std::string& table) {
    std::vector<fs::path> files;
    auto look = [&](const fs::path& root) {
        if (fs::path file = root / (table + ".json"); exists(file)) files.push_back(file);
    };
    // For the table "shield" this looks for shield.json in the common folder, in each feature's
    // folder and one level below that.
    for (const fs::path& root : rootsIn(folder)) {
        look(root);
        if (root == folder) continue;                                    // its folders are roots themselves
        for (const fs::path& entry : base::foldersIn(root)) look(entry); // of tables that share their columns
    }
    return files;
}

static std::string textIn(const fs::path& file) {
    std::optional<std::string> text = base::readFile(file);
    if (!text) throw std::runtime_error(file.string() + ": can't be read");
    return *std::move(text);
}

// Gives the rows as they are written, without checks or hashing; only the packing functions do
// those.
Value rowsOf(const fs::path& folder, const std::string& table) {
    Value::Map rows;
    for (const fs::path& file : filesOf(folder, table))
        for (auto [key, row] : base::readJson(textIn(file))[table].asMap()) rows.set(key.string(), row);
    return rows;
}

// Sounds are found by their keys, but their rows have to be numbers without a gap.
static Value numbered(const Value& sounds) {
    // Sounds "jump" and "hit", in this order, become the rows "0" and "1" with "jump" and "hit" in
    // the column key. A row that already has a key keeps it.
    std::vector<std::pair<std::string, Value>> rows;
    for (auto [name, row] : sounds.asMap())
        rows.emplace_back(std::to_string(rows.size()), row.contains("key") ? row : row.with("key", name.string()));
    Value::Map all;
    for (auto& [key, row] : rows) all.set(key, row);
    return all;
}

// Under their names, so that a mistake can be found.
static Value withIds(const Value& sounds) {
    // With an id in place, idCell isn't asked, which couldn't make a number of a name like "jump".
    // The 0 serves only the check, whose bytes are dropped.
    Value::Map all;
    for (auto [name, row] : sounds.asMap()) all.set(name.string(), row.with("id", 0));
    return all;
}

namespace {

// All that is wrong is told at once.
class Mistakes {
public:
    void add(const std::string& what) { all_ += (all_.empty() ? "" : "\n") + what; }
    void end() const {
        if (!all_.empty()) throw std::runtime_error(all_);
    }

private:
    std::string all_;
};

}

// Packs one table from all its files in two passes. Each file is first packed alone, just to find
// mistakes while its text and line numbers are at hand; then the merged rows are packed, which
// also shows hashes that clash between files.
static base::Bytes packParts(const std::string& name, const std::vector<fs::path>& files, const TableColumns& columns) {
    const bool areSounds = name == "sound_effect";
    Value::Map rows;
    Mistakes mistakes;
    for (const fs::path& file : files) {
        const std::string json = textIn(file);
        // The first mistake ends the work on this file, but the remaining files are still checked.
        try {
            const Value part = read(name, json);
            // So that a mistake is told where it stands.
            Packer(name, columns).pack(areSounds ? Value::map({{name, withIds(part[name])}}) : part);
            for (auto [key, row] : part[name].asMap())
                if (!rows.add(key.string(), row))
                    throw std::runtime_error(name + ": row \"" + key.string() + "\" is told twice");
        } catch (const std::runtime_error& error) {
            mistakes.add(file.string() + ":" + std::to_string(lineOf(json, error.what())) + ": " + error.what());
        }
    }
    // Has to come before the merge is packed, since rows of a file with a mistake may be missing
    // from it.
    mistakes.end();
    // Numbering waits until the rows are merged, so that the numbers run on from one file to the
    // next.
    const Value all = areSounds ? numbered(rows) : Value(rows);
    return MsgPack::JsonTablePacker::Pack(Packer(name, columns).pack(Value::map({{name, all}})));
}

// Packs the whole folder, or throws a single error that lists the mistakes found in it. A result
// is returned only when there are none.
std::map<std::string, base::Bytes> packAll(const fs::path& folder) {
    std::map<std::string, base::Bytes> packed;
    std::set<fs::path> known;
    Mistakes mistakes;
    auto add = [&](const std::string& name, const std::vector<fs::path>& files, const TableColumns& columns) {
        // Noted before packing, so that a file with a mistake isn't also reported as one without a
        // table.
        known.insert(files.begin(), files.end());
        try {
            if (!packed.emplace(name + ".json", packParts(name, files, columns)).second)
                mistakes.add(name + ": there are two tables of this name");
        } catch (const std::runtime_error& error) {
            mistakes.add(error.what());
        }
    };
    const std::vector<fs::path> roots = rootsIn(folder);
    for (const TableEntry& table : allTables()) {
        std::unique_ptr<TableColumns> columns = table.columns();
        // A name that ends with a slash stands for a folder of tables with the same columns. In
        // "growth/", a.json and b.json become two tables named "a" and "b".
        if (!table.file.ends_with('/')) {
            add(table.file, filesOf(folder, table.file), *columns);
            continue;
        }
        for (const fs::path& root : roots)
            for (const fs::path& file : base::entriesIn(root / table.file)) add(file.stem(), {file}, *columns);
    }
    // Catches a misspelt file name, which would otherwise just leave its rows out.
    for (const fs::path& file : base::filesBelow(folder))
        if (!known.contains(file)) mistakes.add(file.string() + ": no table of the game has this name");
    mistakes.end();
    return packed;
}

}
