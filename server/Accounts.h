#pragma once
#include "server/Database.h"
#include <map>
#include <mutex>

namespace server {

struct Account {
    int64_t id = 0;
    std::string token;   // proves the account
    std::string hash;    // enciphers its requests
    std::string session; // ends with the next login
};

// All accounts with what they own. What an account owns is a map of blocks, such as "profile" or "units".
class Accounts {
public:
    explicit Accounts(const std::string& file);

    // One request at a time acts on the accounts, in a transaction of its own.
    std::unique_lock<std::mutex> lock() { return std::unique_lock(mutex_); }
    Database& database() { return database_; }
    int64_t firstDay(); // on which this server began, for all that has a date; its first moment

    // The account that the device already has, as long as that one has never asked for anything, else a new one. It
    // begins with what content/server/newcomer.json says then, and a stranger's with what tutorial.json has in its
    // place.
    void beginWithLessons() { haveLessons_ = true; }
    Account create(const std::string& device);
    std::optional<Account> byToken(const std::string& token);
    std::optional<Account> byId(int64_t id);
    std::optional<Account> byName(const std::string& name); // of its player; the oldest of several
    void newSession(Account& account);
    void newCredentials(Account& account);    // whoever has the old ones is out
    void setUsed(const Account& account);     // now
    int64_t lastUsed(const Account& account); // Unix seconds; up to 1: never since the last login

    base::Value block(const Account& account, const std::string& name); // null when there is none
    void setBlock(const Account& account, const std::string& name, const base::Value& value);

    // Gives a block of the newest account new members, or all of it where it is no map. Before there is any account:
    // what all begin with.
    void own(const std::string& block, const base::Value& members);

    // The answers that were given lately, so that a request which comes again isn't carried out again.
    std::optional<base::Bytes> repeated(const Account& account, int64_t request, const std::string& digest);
    void remember(const Account& account, int64_t request, const std::string& digest, base::ByteView answer);

private:
    std::optional<Account> find(const char* condition, const base::Value& value);

    std::mutex mutex_;
    Database database_;
    struct Read {
        std::string text;
        base::Value value;
    };
    std::map<std::string, Read> read_; // each block as it was read last: a call asks for long ones again and again
    bool haveLessons_ = false;
    base::Value extras_ = base::Value::map(); // what tests give everybody on top
};

// Letters, digits, "." and "_", from the system's source of secrets.
std::string randomText(size_t length);

}
