#include "server/Accounts.h"
#include "base/Json.h"
#include "server/Clock.h"
#include "server/Tables.h"
#include <openssl/rand.h>

namespace server {

using base::Value;

namespace {

constexpr int64_t FirstId = 100'001;
constexpr int AnswersKept = 64;
constexpr int64_t ClockIsRightAfter = 7 * 86400; // a wrong one is noticed by then

}

std::string randomText(size_t length) {
    static constexpr char letters[] = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789._";
    std::string text(length, ' ');
    if (RAND_bytes(reinterpret_cast<unsigned char*>(text.data()), int(length)) != 1)
        throw std::runtime_error("no random numbers");
    for (char& c : text) c = letters[c & 63];
    return text;
}

Accounts::Accounts(const std::string& file) : database_(file) {
    database_.query("CREATE TABLE IF NOT EXISTS account (id INTEGER PRIMARY KEY AUTOINCREMENT, device TEXT, "
                    "token TEXT UNIQUE, hash TEXT, session TEXT, used INTEGER DEFAULT 0)");
    database_.query("CREATE TABLE IF NOT EXISTS block (account INTEGER, name TEXT, value TEXT, "
                    "PRIMARY KEY (account, name)) WITHOUT ROWID");
    database_.query("CREATE TABLE IF NOT EXISTS answer (id INTEGER PRIMARY KEY, account INTEGER, request INTEGER, "
                    "digest TEXT, body BLOB)");
    database_.query("CREATE INDEX IF NOT EXISTS answers ON answer (account, request)");
    database_.query("CREATE TABLE IF NOT EXISTS room_game (id TEXT PRIMARY KEY, at INTEGER, value TEXT)");
    database_.query("CREATE TABLE IF NOT EXISTS first_day (at INTEGER)");
    database_.query("CREATE TABLE IF NOT EXISTS follow (follower INTEGER, target INTEGER, at INTEGER, "
                    "PRIMARY KEY (follower, target)) WITHOUT ROWID");
    database_.query("CREATE TABLE IF NOT EXISTS message (id INTEGER PRIMARY KEY, sender INTEGER, receiver INTEGER, "
                    "text TEXT, at INTEGER, is_read INTEGER DEFAULT 0)");
    database_.query("CREATE INDEX IF NOT EXISTS messages ON message (receiver, sender)");
    database_.query("CREATE TABLE IF NOT EXISTS migration (account INTEGER PRIMARY KEY, "
                    "number INTEGER UNIQUE, salt BLOB, password BLOB, made INTEGER, tries INTEGER, missed INTEGER)");
    if (database_.query("SELECT 1 FROM pragma_table_info('migration') WHERE name = 'missed'").empty())
        database_.query("ALTER TABLE migration ADD COLUMN missed INTEGER"); // folders of older servers
}

// A day that lies ahead was written by a clock that was wrong, or is read by one that is. So it stays until the clock
// has been going on for a while; of the days that have been, the last one counts.
int64_t Accounts::firstDay() {
    const int64_t today = Clock::midnight(Clock::today());
    const Value known = database_.query("SELECT max(at) FROM first_day WHERE at <= ?", {today})[0][0];
    if (known.isNull()) {
        database_.query("INSERT INTO first_day VALUES (?)", {today});
        return today;
    }
    if (today - known.asInt64() >= ClockIsRightAfter) database_.query("DELETE FROM first_day WHERE at > ?", {today});
    return known.asInt64();
}

std::optional<Account> Accounts::find(const char* condition, const Value& value) {
    auto rows = database_.query(
        (std::string("SELECT id, token, hash, session FROM account WHERE ") + condition).c_str(), {value});
    if (rows.empty()) return {};
    const auto& row = rows.front();
    return Account{row[0].asInt64(), std::string(row[1].asText()), std::string(row[2].asText()),
                   std::string(row[3].asText())};
}

std::optional<Account> Accounts::byToken(const std::string& token) { return find("token = ?", token); }
std::optional<Account> Accounts::byId(int64_t id) { return find("id = ?", id); }
std::optional<Account> Accounts::byName(const std::string& name) {
    return find("id = (SELECT min(account) FROM block WHERE name = 'profile' AND json_extract(value, '$.name') = ?)",
                name);
}

// What a newcomer has was given today.
static Value givenNow(const Value& block) {
    if (!block.isList()) return block;
    std::vector<Value> things(block.asList().begin(), block.asList().end());
    for (Value& thing : things)
        if (const Value* at = thing.isMap() ? thing.find("created_at") : nullptr; at && at->asInt64() == 0)
            thing = thing.with("created_at", Clock::now());
    return things;
}

static Value merged(Value value, const Value& members) {
    if (!value.isMap() || !members.isMap()) return members;
    for (auto [key, member] : members.asMap()) value = value.with(key, member);
    return value;
}

static Value withBlocks(Value account, const Value& blocks) {
    for (auto [name, members] : blocks.asMap()) {
        const Value* first = account.find(name);
        account = account.with(name, merged(first ? *first : Value(), members));
    }
    return account;
}

Account Accounts::create(const std::string& device) {
    if (auto account = find("used = 0 AND device = ?", device)) return *account;
    Account account{0, randomText(40), randomText(32), randomText(32)};
    bool first = database_.query("SELECT id FROM account LIMIT 1").empty();
    database_.query("INSERT INTO account (id, device, token, hash, session) VALUES (?, ?, ?, ?, ?)",
                    {first ? Value(FirstId) : Value(), device, account.token, account.hash, account.session});
    account.id = database_.lastId();
    Value blocks = Tables::own("newcomer");
    if (haveLessons_) blocks = withBlocks(blocks, Tables::own("tutorial", {"account"}));
    for (auto [name, value] : withBlocks(blocks, extras_).asMap()) setBlock(account, name.string(), givenNow(value));
    return account;
}

void Accounts::newSession(Account& account) {
    account.session = randomText(32);
    database_.query("UPDATE account SET session = ? WHERE id = ?", {account.session, account.id});
    database_.query("DELETE FROM answer WHERE account = ?", {account.id});
}

void Accounts::newCredentials(Account& account) {
    account.token = randomText(40);
    account.hash = randomText(32);
    database_.query("UPDATE account SET token = ?, hash = ?, used = 1 WHERE id = ?",
                    {account.token, account.hash, account.id});
    newSession(account);
}

void Accounts::setUsed(const Account& account) {
    database_.query("UPDATE account SET used = ? WHERE id = ?", {Clock::now(), account.id});
}

int64_t Accounts::lastUsed(const Account& account) {
    const auto rows = database_.query("SELECT used FROM account WHERE id = ?", {account.id});
    return rows.empty() ? 0 : rows[0][0].asInt64();
}

Value Accounts::block(const Account& account, const std::string& name) {
    const auto rows = database_.query("SELECT value FROM block WHERE account = ? AND name = ?", {account.id, name});
    if (rows.empty()) return {};
    Read& last = read_[name];
    if (const std::string_view text = rows[0][0].asText(); last.text != text)
        last = {std::string(text), base::readJson(std::string(text))};
    return last.value;
}

void Accounts::setBlock(const Account& account, const std::string& name, const Value& value) {
    database_.query("INSERT OR REPLACE INTO block VALUES (?, ?, ?)", {account.id, name, base::writeJson(value)});
}

void Accounts::own(const std::string& block, const Value& members) {
    const Value newest = database_.query("SELECT max(id) FROM account")[0][0];
    if (newest.isNull()) {
        extras_ = withBlocks(extras_, Value::map({{block, members}}));
        return;
    }
    const Account account = *byId(newest.asInt64());
    setBlock(account, block, merged(this->block(account, block), members));
}

std::optional<base::Bytes> Accounts::repeated(const Account& account, int64_t request, const std::string& digest) {
    auto rows = database_.query("SELECT body FROM answer WHERE account = ? AND request = ? AND digest = ?",
                                {account.id, request, digest});
    if (rows.empty()) return {};
    base::ByteView body = rows.front()[0].asBytes();
    return base::Bytes(body.begin(), body.end());
}

void Accounts::remember(const Account& account, int64_t request, const std::string& digest, base::ByteView answer) {
    database_.query("INSERT INTO answer (account, request, digest, body) VALUES (?, ?, ?, ?)",
                    {account.id, request, digest, Value::bytes(answer)});
    database_.query("DELETE FROM answer WHERE account = ? AND id NOT IN "
                    "(SELECT id FROM answer WHERE account = ? ORDER BY id DESC LIMIT ?)",
                    {account.id, account.id, AnswersKept});
}

}
