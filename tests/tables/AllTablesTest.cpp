/*
 * Checks the way from the JSON that people write to the values that table getters return.
 * TableContent::pack turns a sheet into the packed form, a TableBundle serves that under a file
 * name, and reset makes a table's columns read it. The first test does this for the columns of all
 * tables except the constants, with values made up from each column's position. The others check
 * the messages for wrong cells and the packing of a whole folder.
 */
#include "tables/AllTables.h"
#include "core/StrId.h"
#include "tables/TableContent.h"
#include "tests/tables/TableBundle.h"
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>

namespace {

using Type = TableColumns::Type;

// A cell of its own for the n-th column: as people write it, and as the getter gives it.
template <class T>
std::pair<std::string, T> sample(int n) {
    // The number must fit the type: for a date it is the day of April, so from 1 to 30, and for a
    // small integer it must not overflow. The written date names no zone and is expected at 540
    // minutes, which is +09:00.
    if constexpr (std::is_same_v<T, std::string>)
        return {"\"text " + std::to_string(n) + "\"", "text " + std::to_string(n)};
    else if constexpr (std::is_same_v<T, base::Hash>)
        return {"\"id" + std::to_string(n) + "\"", StrId::cnv("id" + std::to_string(n))};
    else if constexpr (std::is_same_v<T, base::DateTime>)
        return {"\"2019/04/" + std::to_string(n) + " 15:00\"", base::DateTime::of(2019, 4, n, 15, 0, 0, 540)};
    else if constexpr (std::is_same_v<T, bool>)
        return {n % 2 ? "true" : "false", n % 2};
    else if constexpr (std::is_same_v<T, float>)
        return {std::to_string(n) + ".5", n + 0.5f};
    else
        return {std::to_string(n), static_cast<T>(n)};
}

// Writes and reads back a cell of type T. Both sides call sample with the same n, so nothing has
// to be remembered between writing and reading.
template <class T>
struct CheckOf {
    static std::string write(const TableColumns::Column& column, int n) {
        // A list gets two values, for n and n + 1, so that a getter which gives one element or the
        // wrong order is noticed.
        return column.isArray ? "[" + sample<T>(n).first + ", " + sample<T>(n + 1).first + "]" : sample<T>(n).first;
    }
    static void read(const TableColumns::Column& column, int n) {
        // Dates are read as single cells. The if constexpr also keeps readCells from being
        // instantiated for them.
        if constexpr (std::is_same_v<T, base::DateTime>)
            readCell(column, n);
        else if (column.isArray)
            readCells(column, n);
        else
            readCell(column, n);
    }
    static void readCells(const TableColumns::Column& column, int n) {
        auto& cells = static_cast<const TableColumns::Cells<T>&>(column);
        std::vector<T> written{sample<T>(n).second, sample<T>(n + 1).second};
        EXPECT_EQ(cells("full").toArray(), written);
        EXPECT_EQ(cells(base::hashName("full")).toArray(), written);
        // A row that exists but lacks the column gives an empty list, whereas a row that doesn't
        // exist gives null. Callers can tell the two apart.
        EXPECT_TRUE(cells("empty") && cells("empty").Count() == 0);
        EXPECT_TRUE(cells("none") == nullptr && cells(base::hashName("none")) == nullptr);
    }
    static void readCell(const TableColumns::Column& column, int n) {
        auto& cell = static_cast<const TableColumns::Cell<T>&>(column);
        EXPECT_EQ(cell("full"), sample<T>(n).second);
        EXPECT_EQ(cell(base::hashName("full")), sample<T>(n).second);
        // The id is left out because it isn't empty in such a row: it comes from the row's name or
        // from the 1 that the test writes.
        if (column.name != std::string_view("id")) EXPECT_EQ(cell("empty"), T());
        EXPECT_EQ(cell("none"), T());
        EXPECT_EQ(cell(base::hashName("none")), T());
    }
};

// Turns the column's type, known at run time, into a template argument by calling with on the
// matching CheckOf. The return type is deduced, so with must return the same type for every case.
// A new column type needs a case here, or the test throws.
auto checked(const TableColumns::Column& column, auto&& with) {
    switch (column.type) {
    case Type::Text: return with(CheckOf<std::string>());
    case Type::Bool: return with(CheckOf<bool>());
    case Type::SByte: return with(CheckOf<int8_t>());
    case Type::Byte: return with(CheckOf<uint8_t>());
    case Type::Short: return with(CheckOf<int16_t>());
    case Type::UShort: return with(CheckOf<uint16_t>());
    case Type::Int: return with(CheckOf<int32_t>());
    case Type::UInt: return with(CheckOf<uint32_t>());
    case Type::Long: return with(CheckOf<int64_t>());
    case Type::Float: return with(CheckOf<float>());
    case Type::Date: return with(CheckOf<base::DateTime>());
    case Type::Id: return with(CheckOf<base::Hash>());
    default: throw std::logic_error("no table has such a column so far");
    }
}

}

// What people write into a column is what its getter gives, for each column of each table.
TEST(AllTables, GiveWhatIsWritten) {
    TableBundle bundle;
    int columns = 0;
    for (const TableEntry& entry : allTables()) {
        auto table = entry.columns();
        if (table->firstColumn()->type == Type::Any) continue; // constants, which have a test of their own
        std::string row;
        int n = 0;
        bool hasNumberId = false;
        for (auto* column = table->firstColumn(); column; column = column->next) {
            row += (row.empty() ? "\"" : ", \"") + std::string(column->name) + "\": ";
            // n counts the columns from 1. It starts anew before the reading loop, which walks in
            // the same order, so each column meets the number it was written with.
            row += checked(*column, [&](auto check) { return check.write(*column, ++n); });
            hasNumberId |=
                column->name == std::string_view("id") && column->type != Type::Text && column->type != Type::Id;
        }
        // An id that is missing is taken from the row's name, and "empty" is no number. A numeric
        // id must therefore be written out.
        std::string empty = hasNumberId ? "{\"id\": 1}" : "{}";
        std::string json = "{\"file\": {\"full\": {" + row + "}, \"empty\": " + empty + "}}";
        bundle.files["file.json"] = TableContent::pack("file", json, *table);
        table->reset("file.json", "file", false);
        n = 0;
        for (auto* column = table->firstColumn(); column; column = column->next) {
            SCOPED_TRACE(entry.file + " " + column->name);
            checked(*column, [&](auto check) { check.read(*column, ++n); });
        }
        columns += n;
    }
    // Catches the case that allTables or the column lists come out nearly empty, where the loops
    // would succeed without checking much.
    EXPECT_GT(columns, 2000);
}

TEST(TableContent, TellsWhereItIsWrong) {
    struct Columns : TableColumns {
        Text text{this, "text"};
        Bool flag{this, "flag"};
        Byte byte{this, "byte"};
        Int number{this, "int"};
        Texts texts{this, "texts"};
        Date date{this, "date"};
        Float real{this, "float"};
    } columns;
    // Gives the message of the failed packing, or "none" when the rows are accepted.
    auto error = [&](const std::string& rows) {
        try {
            TableContent::pack("things", "{\"things\": " + rows + "}", columns);
            return std::string("none");
        } catch (const std::runtime_error& error) {
            return std::string(error.what());
        }
    };
    auto cell = [&](const std::string& cell) { return error("{\"a\": {" + cell + "}}"); };
    const std::string row = "things: row \"a\", ";
    // 255 is the highest value that a byte takes, an empty list is allowed, and "id" is accepted
    // though Columns doesn't declare it.
    EXPECT_EQ(cell(R"("text": "x", "flag": true, "byte": 255, "int": -5, "texts": [], "float": 1, "id": 3)"), "none");
    EXPECT_EQ(cell(R"("colour": 1)"), row + "column \"colour\" doesn't exist");
    EXPECT_EQ(cell(R"("byet": 1)"), row + "column \"byet\" doesn't exist; did you mean \"byte\"?");
    EXPECT_EQ(cell(R"("int": "5")"), row + "column \"int\" wants a whole number, without quotes");
    EXPECT_EQ(cell(R"("flag": 1)"), row + "column \"flag\" wants true or false");
    EXPECT_EQ(cell(R"("byte": 300)"), row + "column \"byte\" wants a whole number from 0 to 255");
    EXPECT_EQ(cell(R"("int": 2.5)"), row + "column \"int\" wants a whole number from -2147483648 to 2147483647");
    EXPECT_EQ(cell(R"("texts": ["x", 5])"), row + "column \"texts\" wants a text");
    EXPECT_EQ(cell(R"("texts": "x")"), row + "column \"texts\" wants a list");
    EXPECT_EQ(cell(R"("date": "soon")"), row + "column \"date\" wants a date");
    EXPECT_EQ(cell(R"("float": 1e5)"), "things: a number with an exponent needs a point: write 1.0e5");
    // Rows are looked up by the hash of their name, so two names with one hash would hide one
    // another and are refused at packing.
    EXPECT_EQ(error(R"({"あ": {}, "B": {}})"), "things: rows \"あ\" and \"B\" have one hash");
    EXPECT_NE(error(R"({"a\"b": {}})"), "none");
    EXPECT_NE(error("5"), "none");
}

TEST(TableContent, MakesAFileForEveryTable) {
    namespace fs = std::filesystem;
    // The name is fixed, so whatever an interrupted run left there is removed first.
    fs::path folder = fs::temp_directory_path() / "corvanthe-tables-test";
    fs::remove_all(folder);
    fs::create_directories(folder / "Wave_Data");
    auto write = [&](const char* file, const char* text) { std::ofstream(folder / file) << text; };
    write("company.json", R"({"company": {"maker": {"name": "M"}}})");
    write("Wave_Data/wave1.json", R"({"wave1": {"101": {}}})");

    TableBundle bundle;
    bundle.files = TableContent::packAll(folder);
    for (const TableEntry& entry : allTables()) {
        // Opens the packed file of every table, although just two sheets were written: a table
        // without a sheet must still get a file. An entry that ends with a slash stands for a
        // folder and has no single file to open.
        if (!entry.file.ends_with('/')) entry.columns()->reset(entry.file + ".json", entry.file, false);
    }
    auto company = allTables().front().columns();
    company->reset("company.json", "company", false);
    EXPECT_EQ(company->getCell<std::string>("maker", "id"), "maker");
    EXPECT_EQ(company->getCell<std::string>("maker", "name"), "M");
    // The folder is not part of the packed name. Any set of columns can read the file here,
    // because getCell finds a cell by row and column name.
    company->reset("wave1.json", "wave1", false);
    // The row doesn't write an id, so its name "101" is turned into the number.
    EXPECT_EQ(company->getCell<float>("101", "id"), 101);

    // A file that belongs to no table is an error, so a misspelled name can't pass for a missing
    // sheet.
    write("compnay.json", "{}");
    EXPECT_THROW(TableContent::packAll(folder), std::runtime_error);
    fs::remove_all(folder);
}
