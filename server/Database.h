#pragma once
#include "base/Value.h"

struct sqlite3;

namespace server {

// A SQLite file. Parameters and columns are values: integers, texts, bytes and null.
class Database {
public:
    explicit Database(const std::string& file);
    ~Database();
    Database(const Database&) = delete;

    using Row = std::vector<base::Value>;
    std::vector<Row> query(const char* sql, const Row& parameters = {});
    int64_t lastId() const;

private:
    sqlite3* file_ = nullptr;
};

// All or nothing: what isn't committed is undone.
class Transaction {
public:
    // `isLasting`: what is committed also outlives a power cut.
    explicit Transaction(Database& database, bool isLasting = false) : database_(database) {
        database_.query(isLasting ? "PRAGMA synchronous = FULL" : "PRAGMA synchronous = NORMAL");
        database_.query("BEGIN IMMEDIATE");
    }
    ~Transaction();
    void commit();

private:
    Database& database_;
    bool done_ = false;
};

}
