#pragma once
#include "tables/TableColumns.h"

namespace engine {
class CancelFlag;
template <class T>
class Stream;
}

namespace MsgPackTable {

// Texts of the game: a row for each message key, a column for each language.
class System_MessageTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getJp{this, "jp"};
};

}

// Every text that a player reads. The beginning of its key says in which table it stands; a table is opened with its
// first text.
class MessageTableAccessor : public std::enable_shared_from_this<MessageTableAccessor> {
public:
    // One such table. Its columns are the languages, so a new language needs no code.
    class MessageTable : public MsgPackTable::System_MessageTableAccessorBase {
    public:
        explicit MessageTable(const std::string& tableName) : System_MessageTableAccessorBase(tableName, false) {}
        std::string getMessage(std::string_view key) const; // in the current language; "" where there is none
    };
    struct Route {
        const char* prefix;
        const char* tableName;
    };
    static const std::vector<Route>& tableFileNames();

    std::string getMessage(std::string_view key); // "", with a warning, for a key of no table
    static std::string getMessageOr(std::string_view key, std::string_view own); // own: where no table has another
    MessageTable* getTable(std::string_view key);                                // null for such a key

    void setup(); // opens all of them anew
    // The same, one in each frame. Gives progress; ask the singleton for it. The flag ends it, too.
    engine::Stream<float> setupAsync(const engine::CancelFlag* flag = nullptr);

private:
    struct Setup;
    void open(const Route& route);

    std::unordered_map<std::string, std::unique_ptr<MessageTable>> tableCollection_; // by prefix
};
