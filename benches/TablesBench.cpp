/*
 * Compares the table accessors with what msgpack-cxx and SQLite need for the same data: single
 * values by key, whole rows, and one value from freshly loaded tables. Each bench writes its rows
 * as JSON and gives them to a TableBundle, whose files then hold the packed bytes that the msgpack
 * side unpacks. In these files keys and column names are 32-bit hashes, so NestedMaps and the
 * lookups by hand work with hashes or translate them back.
 */
#include "benches/Bench.h"
#include "core/StrId.h"
#include "tables/TableContent.h"
#include "tables/battle/BulletparameterTableAccessor.h"
#include "tables/battle/EnemyparameterTableAccessor.h"
#include "tables/items/CatalogTableAccessor.h"
#include "tests/tables/TableBundle.h"
#define MSGPACK_NO_BOOST
#include <msgpack.hpp>
#include <random>
#include <sqlite3.h>

namespace {

using Type = TableColumns::Type;

// A JSON value that fits the column's type. Whatever isn't text, bool or float gets whole numbers.
const char* sampleOf(const TableColumns::Column& column) {
    switch (column.type) {
    case Type::Text: return column.isArray ? R"(["node_a", "node_b"])" : "\"a text of some length\"";
    case Type::Bool: return column.isArray ? "[true, false]" : "true";
    case Type::Float: return column.isArray ? "[0.5, 1.5, 2.5]" : "1.5";
    default: return column.isArray ? "[1, 2, 3]" : "5";
    }
}

// Writes a JSON object with rows prefix0, prefix1 and so on, each with a value for every column
// that the table declares. With the prefix "p_" and a count of 2 it is {"p_0": {...}, "p_1":
// {...}}.
std::string rowsOf(const TableColumns& columns, const std::string& prefix, int count) {
    std::string rows = "{";
    for (int i = 0; i < count; ++i) {
        rows += (i ? ", \"" : "\"") + prefix + std::to_string(i) + "\": {";
        for (auto* column = columns.firstColumn(); column; column = column->next) {
            rows += (column == columns.firstColumn() ? "\"" : ", \"") + std::string(column->name) +
                    "\": " + sampleOf(*column);
        }
        rows += "}";
    }
    return rows + "}";
}

// What people would write: the objects of the file in maps of maps.
template <class Key>
struct NestedMaps {
    // Takes the last entry of the file's outer map as the table. keyOf turns a hash into the key
    // of the maps: back into its name, or into itself.
    NestedMaps(const base::Bytes& file, auto&& keyOf) {
        handle = msgpack::unpack(reinterpret_cast<const char*>(file.data()), file.size());
        const auto& root = handle.get().via.map;
        const auto& table = root.ptr[root.size - 1].val.via.map;
        for (uint32_t i = 0; i < table.size; ++i) {
            auto& row = rows[keyOf(table.ptr[i].key.template as<uint32_t>())];
            for (const auto& cell : table.ptr[i].val.template as<std::map<uint32_t, msgpack::object>>()) {
                row[keyOf(cell.first)] = cell.second;
            }
        }
    }
    // Owns the memory that the texts and arrays in rows point into, so it has to live as long as
    // they do.
    msgpack::object_handle handle;
    std::unordered_map<Key, std::unordered_map<Key, msgpack::object>> rows;
};

// Declares just one of the file's 50 columns, the one that is asked for.
struct Wide : TableColumns {
    using TableColumns::TableColumns;
    Float getValue{this, "column25"};
};

}

// Fills the three stores with the same 20,000 rows of 50 numbers, then reads column25 100,000
// times from each: first for random keys, then for one key over and over.
BENCH(tables) {
    constexpr int rows = 20000, columns = 50;
    std::string json = "{";
    std::unordered_map<uint32_t, std::string> names;
    std::vector<std::string> keys;
    for (int i = 0; i < rows; ++i) {
        keys.push_back("weapon_" + std::to_string(100000 + i));
        // The way back from hash to name, for rows and columns alike. NestedMaps needs it to have
        // texts as keys.
        names[base::hashName(keys.back()).value] = keys.back();
        json += (i ? ", \"" : "\"") + keys.back() + "\": {";
        for (int c = 0; c < columns; ++c) {
            std::string name = "column" + std::to_string(c);
            names[base::hashName(name).value] = name;
            // A cell holds row + column + 0.5, so column25 of row 777 is 802.5. The SQLite table
            // below gets the same values.
            json += (c ? ", \"" : "\"") + name + "\": " + std::to_string(i + c) + ".5";
        }
        json += "}";
    }
    TableBundle bundle;
    bundle.add("wide", json + "}");
    Wide table("wide", false);
    NestedMaps<std::string> maps(bundle.files["wide.json"], [&](uint32_t hash) { return names[hash]; });

    sqlite3* db;
    sqlite3_open(":memory:", &db);
    std::string create = "create table wide (id text primary key", insert = "insert into wide values (?";
    for (int c = 0; c < columns; ++c) {
        create += ", column" + std::to_string(c) + " real";
        insert += ", ?";
    }
    // Without a rowid the rows lie in the tree of the primary key itself, so one search finds a
    // row. The transaction spares a commit for each insert.
    sqlite3_exec(db, (create + ") without rowid; begin").c_str(), nullptr, nullptr, nullptr);
    sqlite3_stmt* statement;
    sqlite3_prepare_v2(db, (insert + ")").c_str(), -1, &statement, nullptr);
    for (int i = 0; i < rows; ++i) {
        // SQLITE_STATIC means that SQLite doesn't copy the text, so the key has to stay unchanged
        // while it is bound.
        sqlite3_bind_text(statement, 1, keys[i].c_str(), -1, SQLITE_STATIC);
        // Parameters count from 1, and the first is the id, so column 0 is parameter 2.
        for (int c = 0; c < columns; ++c) sqlite3_bind_double(statement, c + 2, i + c + 0.5);
        sqlite3_step(statement);
        // A statement that has run takes new values only after a reset.
        sqlite3_reset(statement);
    }
    sqlite3_finalize(statement);
    sqlite3_exec(db, "commit", nullptr, nullptr, nullptr);
    // Prepared once for all reads, so that parsing the SQL isn't measured.
    sqlite3_prepare_v2(db, "select column25 from wide where id = ?", -1, &statement, nullptr);
    auto select = [&](const std::string& key) {
        sqlite3_bind_text(statement, 1, key.c_str(), static_cast<int>(key.size()), SQLITE_STATIC);
        sqlite3_step(statement);
        // Columns count from 0, unlike parameters. The value has to be read before the reset,
        // which ends the row.
        double value = sqlite3_column_double(statement, 0);
        sqlite3_reset(statement);
        return static_cast<float>(value);
    };

    std::vector<std::string> asked;
    // A fixed seed, so that each run asks for the same keys in the same order.
    std::mt19937 random(1);
    for (int i = 0; i < 100000; ++i) asked.push_back(keys[random() % rows]);
    // Makes a pass over all asked keys out of a function that reads one. The sum is kept so that
    // the reads can't be optimized away. The list is captured by reference, so a pass follows
    // later changes to it.
    auto all = [&](auto&& read) {
        return [&asked, read] {
            float sum = 0;
            for (const std::string& key : asked) sum += read(key);
            bench::keep(sum);
        };
    };
    auto ours = [&](const std::string& key) { return table.getValue(key); };
    auto nested = [&](const std::string& key) {
        // Nothing checks for a missing key: those asked for all come from the list that filled the
        // maps.
        return maps.rows.find(key)->second.find("column25")->second.as<float>();
    };
    bench::compare("random", all(ours), {{"msgpack-cxx", all(nested)}, {"sqlite", all(select)}});
    // The same number of reads, now all for weapon_100777.
    asked.assign(asked.size(), keys[777]);
    bench::compare("same-row", all(ours), {{"msgpack-cxx", all(nested)}, {"sqlite", all(select)}});
    // SQLite refuses to close a database that still has open statements.
    sqlite3_finalize(statement);
    sqlite3_close(db);
}

namespace {

// A table's columns of one type.
template <class T>
struct ColumnsOf {
    explicit ColumnsOf(const TableColumns& table) {
        for (auto* column = table.firstColumn(); column; column = column->next) {
            // The type has to be checked before the casts below, which trust it and isArray
            // without a check of their own.
            if (column->type != TableColumns::typeOf<T>()) continue;
            if (column->isArray)
                arrays.push_back(static_cast<const TableColumns::Cells<T>*>(column));
            else
                cells.push_back(static_cast<const TableColumns::Cell<T>*>(column));
        }
    }
    std::vector<const TableColumns::Cell<T>*> cells;
    std::vector<const TableColumns::Cells<T>*> arrays;
};

// Every column of every row, one row after the other, as a battle reads them when it is set up: with nothing between
// the getters. So the columns are sorted by type, and their values aren't added up.
template <class Table>
void compareRows(const char* name, const Table& table, const base::Bytes& file) {
    NestedMaps<uint32_t> maps(file, [](uint32_t hash) { return hash; });
    const std::tuple<ColumnsOf<std::string>, ColumnsOf<bool>, ColumnsOf<int8_t>, ColumnsOf<uint8_t>, ColumnsOf<int32_t>,
                     ColumnsOf<uint32_t>, ColumnsOf<float>, ColumnsOf<base::Hash>>
        all{table, table, table, table, table, table, table, table};
    // A column of a type that isn't among the eight lists would drop out silently and make the
    // comparison unfair. So the columns in the lists have to be as many as the table has.
    size_t count = 0, known = 0;
    for (auto* column = table.firstColumn(); column; column = column->next) ++count;
    std::apply([&](auto&... lists) { ((known += lists.cells.size() + lists.arrays.size()), ...); }, all);
    if (known != count) throw std::logic_error("a column has another type");

    auto ours = [&] {
        for (base::Hash key : table.HashKeys()) {
            auto read = [&](auto& columns) {
                for (auto* column : columns.cells) bench::keep((*column)(key));
                for (auto* column : columns.arrays) bench::keep((*column)(key));
            };
            std::apply([&](auto&... lists) { (read(lists), ...); }, all);
        }
    };
    auto nested = [&] {
        for (base::Hash key : table.HashKeys()) {
            // Looks the row up anew for each cell, as the getters get the key anew each time.
            auto cell = [&](const TableColumns::Column* column) -> const msgpack::object& {
                return maps.rows.find(key.value)->second.find(column->hash.value)->second;
            };
            auto read = [&]<class T>(const ColumnsOf<T>& columns) {
                using Stored = std::conditional_t<std::is_same_v<T, base::Hash>, uint32_t, T>;
                for (auto* column : columns.cells) bench::keep(cell(column).template as<Stored>());
                // Arrays are handed over as they lie in the file, without converting their
                // elements.
                for (auto* column : columns.arrays) bench::keep(cell(column).via.array);
            };
            std::apply([&](auto&... lists) { (read(lists), ...); }, all);
        }
    };
    bench::compare(name, ours, {{"msgpack-cxx", nested}});
}

}

BENCH(rows) {
    TableBundle bundle;
    bundle.add("enemyParameter", rowsOf(MsgPackTable::EnemyparameterTableAccessorBase(), "enemy_", 2000));
    bundle.add("playerBulletParameter", rowsOf(MsgPackTable::BulletparameterTableAccessorBase(), "p_", 2000));
    // A table without rows. compareRows looks up each key of the accessor in the players' file
    // alone, so no row may come from elsewhere.
    bundle.files["enemyBulletParameter.json"] = TableContent::pack(
        "enemyBulletParameter", R"({"enemyBulletParameter": {}})", MsgPackTable::BulletparameterTableAccessorBase());
    compareRows("rows", EnemyparameterTableAccessor(), bundle.files["enemyParameter.json"]);
    BulletparameterTableAccessor bullets;
    base::Bytes file = bundle.files["playerBulletParameter.json"];
    compareRows("rows-merged", bullets, file);
}

// The cost of the first value after a load: each run starts from the packed file and ends with the
// sortPriority of the last item, which is 19999.5.
BENCH(catalog) {
    std::string json = "{";
    for (int i = 0; i < 20000; ++i) {
        std::string key = "item_" + std::to_string(i);
        json += (i ? ", \"" : "\"") + key + "\": {\"id\": \"" + key +
                "\", \"type\": 190, \"rare\": 3, \"icon\": \"icon_" + key +
                "\", \"sortPriority\": " + std::to_string(i) + ".5, \"sellPriceIds\": [" +
                std::to_string(StrId::cnv("gold").value) + "], \"sellPriceAmounts\": [100]}";
    }
    TableBundle bundle;
    bundle.add("catalog", json + "}");
    base::Hash last = base::hashName("item_19999");

    auto ours = [&] {
        // Without this only the first run would have to begin from nothing.
        Singleton<TableAccessor>::Instance()->clear();
        bench::keep(CatalogTableAccessor().get(last)->sortPriority);
    };
    // Gold starts at 0, since it is set only when the prices name it. The other members are set
    // for each row.
    struct Line {
        int type, rare, gold = 0;
        std::string icon;
        float sortPriority;
    };
    auto nested = [&] {
        const base::Bytes file = bundle.files["catalog.json"];
        auto handle = msgpack::unpack(reinterpret_cast<const char*>(file.data()), file.size());
        const auto& root = handle.get().via.map;
        const auto& table = root.ptr[root.size - 1].val.via.map;
        std::unordered_map<uint32_t, Line> lines;
        lines.reserve(table.size);
        for (uint32_t i = 0; i < table.size; ++i) {
            const auto& row = table.ptr[i].val.via.map;
            // Walks through the row's cells until the hash of the name fits. There is no check for
            // the end, so the row has to have the column.
            auto cell = [&](base::LiteralHash name) -> const msgpack::object& {
                uint32_t c = 0;
                while (row.ptr[c].key.via.u64 != name.value) ++c;
                return row.ptr[c].val;
            };
            Line& line = lines[table.ptr[i].key.as<uint32_t>()];
            line.type = cell("type").as<int>();
            line.rare = cell("rare").as<int>();
            line.icon = cell("icon").as<std::string>();
            line.sortPriority = cell("sortPriority").as<float>();
            const auto& ids = cell("sellPriceIds").via.array;
            for (uint32_t p = 0; p < ids.size; ++p) {
                // Ids and amounts belong together by position: here gold stands first among the
                // ids, so its amount is the first one, 100.
                if (ids.ptr[p].via.u64 == StrId::cnv("gold").value)
                    line.gold = cell("sellPriceAmounts").via.array.ptr[p].as<int>();
            }
        }
        bench::keep(lines.find(last.value)->second.sortPriority);
    };
    bench::compare("catalog", ours, {{"msgpack-cxx", nested}});
}
