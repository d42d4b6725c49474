#include "server/Database.h"
#include <filesystem>
#include <fstream>
#include <sqlite3.h>

namespace server {

using base::Value;

Database::Database(const std::string& file) {
    // What proves an account stands in there. SQLite's other files get the rights of this one.
    std::ofstream(file, std::ios::app).close();
    std::filesystem::permissions(file, std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);
    if (sqlite3_open(file.c_str(), &file_) != SQLITE_OK) throw std::runtime_error("can't open " + file);
    sqlite3_busy_timeout(file_, 10'000);
    query("PRAGMA journal_mode = WAL");
    query(
        "PRAGMA synchronous = NORMAL"); // what is committed outlives the killed process, and more where one asks for it
}

Database::~Database() { sqlite3_close(file_); }

int64_t Database::lastId() const { return sqlite3_last_insert_rowid(file_); }

std::vector<Database::Row> Database::query(const char* sql, const Row& parameters) {
    sqlite3_stmt* statement = nullptr;
    auto check = [&](int result) {
        if (result != SQLITE_OK && result != SQLITE_ROW && result != SQLITE_DONE)
            throw std::runtime_error(std::string(sqlite3_errmsg(file_)) + " in " + sql);
        return result;
    };
    check(sqlite3_prepare_v2(file_, sql, -1, &statement, nullptr));
    std::unique_ptr<sqlite3_stmt, decltype(&sqlite3_finalize)> owner(statement, sqlite3_finalize);

    int at = 0;
    for (const Value& value : parameters) {
        at++;
        if (value.isText())
            check(sqlite3_bind_text(statement, at, value.asText().data(), int(value.size()), SQLITE_STATIC));
        else if (value.isBytes())
            check(sqlite3_bind_blob(statement, at, value.asBytes().data(), int(value.size()), SQLITE_STATIC));
        else if (!value.isNull())
            check(sqlite3_bind_int64(statement, at, value.asInt64()));
    }

    std::vector<Row> rows;
    while (check(sqlite3_step(statement)) == SQLITE_ROW) {
        Row& row = rows.emplace_back();
        for (int i = 0; i < sqlite3_column_count(statement); i++) {
            auto size = [&] { return size_t(sqlite3_column_bytes(statement, i)); };
            switch (sqlite3_column_type(statement, i)) {
            case SQLITE_INTEGER: row.emplace_back(int64_t(sqlite3_column_int64(statement, i))); break;
            case SQLITE_TEXT: {
                auto text = reinterpret_cast<const char*>(sqlite3_column_text(statement, i));
                row.emplace_back(std::string_view(text, size()));
                break;
            }
            case SQLITE_BLOB: {
                auto bytes = static_cast<const uint8_t*>(sqlite3_column_blob(statement, i));
                row.push_back(Value::bytes({bytes, size()}));
                break;
            }
            default: row.emplace_back(); break;
            }
        }
    }
    return rows;
}

Transaction::~Transaction() {
    if (!done_) try {
            database_.query("ROLLBACK");
        } catch (const std::exception&) { // it has ended by itself
        }
}

void Transaction::commit() {
    database_.query("COMMIT");
    done_ = true;
}

}
