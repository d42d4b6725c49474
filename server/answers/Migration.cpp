/*
 * Hands out a number that, with a password, lets another device take over an account. createNumber
 * checks the password and the waiting time, draws a free number and has store write it to the
 * migration table, where getNumber and migrate find it. The time it was made decides when the next
 * one may be asked for and how long this one works, while a count of wrong passwords shuts it for
 * a while. The offer command writes such an entry directly.
 */
#include "base/Codec.h"
#include "net/webapi/wire/Param.h"
#include "server/Clock.h"
#include "server/Command.h"
#include "server/GameApi.h"
#include "server/Secret.h"
#include <sstream>

// An account goes to another device with a number and a password.
namespace server {

using base::Value;
namespace Asked = WebApi::Param::Api::Account;

namespace {

// Success has to stay 0: createNumber takes any other value from judge as a refusal.
enum Status {
    Success = 0,
    InvalidText = -1,
    PasswordsDiffer = -2,
    PasswordTooShort = -3,
    PasswordTooLong = -4,
    PasswordTooEasy = -5,
    TooSoon = -10,
    Unknown = -100,
};

constexpr int64_t Valid = 30 * 86400; // seconds, or until she makes another one
constexpr int64_t NextNumber = 86400; // seconds until she can
constexpr int Tries = 10;             // wrong passwords for one number, then she waits
constexpr int64_t Pause = 3600;       // seconds, and has as many again
constexpr size_t Shortest = 8, Longest = 32;

// Without a time of making, both times are 0. A number made at 1000000 can be followed by another
// at 1086400 and ends at 3592000.
Value numberAnswer(int status, int64_t number = 0, int64_t made = 0) {
    return Value::map({{"available_at", made ? made + NextNumber : 0},
                       {"expire_at", made ? made + Valid : 0},
                       {"migration_number", number},
                       {"status", status}});
}

// Keeps a digest of the password with a fresh salt, not the password. The count of misses begins
// at 0.
void store(Database& database, int64_t account, int64_t number, std::string_view password, int64_t now) {
    const base::Bytes salt = Secret::random(16);
    database.query("INSERT OR REPLACE INTO migration VALUES (?, ?, ?, ?, ?, 0, 0)",
                   {account, number, Value::bytes(salt), Value::bytes(Secret::digest(password, salt)), now});
}

// The device shows either a number or the form for another one, which she needs if she has forgotten the password.
Value getNumber(Call& call) {
    // Looks back one day, not thirty: an older number is no longer shown here, though migrate
    // still takes it.
    auto rows = call.accounts.database().query("SELECT number, made FROM migration WHERE account = ? AND made > ?",
                                               {call.account->id, Clock::now() - NextNumber});
    return rows.empty() ? numberAnswer(Unknown) : numberAnswer(Success, rows[0][0].asInt64(), rows[0][1].asInt64());
}

Status judge(std::string_view password, std::string_view again) {
    // Refuses spaces, control characters and all beyond ASCII, so that the lengths below count
    // whole characters.
    if (std::any_of(password.begin(), password.end(), [](char c) { return c < '!' || c > '~'; })) return InvalidText;
    if (password != again) return PasswordsDiffer;
    if (password.size() < Shortest) return PasswordTooShort;
    if (password.size() > Longest) return PasswordTooLong;
    std::string letters(password);
    std::sort(letters.begin(), letters.end());
    // unique drops only neighbours that are alike, hence the sorting. "aabbccaa" has three
    // different characters and is too easy, "aabbccdd" passes.
    return std::unique(letters.begin(), letters.end()) - letters.begin() < 4 ? PasswordTooEasy : Success;
}

Value createNumber(Call& call) {
    Asked::CreateMigrationNumber asked(call.request);
    std::string password = asked.Password().value_or("");
    if (Status status = judge(password, asked.ConfirmPassword().value_or(""))) return numberAnswer(status);
    int64_t now = Clock::now();
    auto& database = call.accounts.database();
    if (!database.query("SELECT 1 FROM migration WHERE account = ? AND made > ?", {call.account->id, now - NextNumber})
             .empty())
        return numberAnswer(TooSoon);

    int64_t number;
    // Drawn again while any entry has it, even an expired one, since migrate finds the account by
    // the number alone.
    do {
        number = 0;
        for (uint8_t byte : Secret::random(7)) number = number << 8 | byte;
        // Seven bytes are 56 bits, so the number can't turn negative. The remainder brings it to
        // ten digits: 9000000005 leaves 5 and becomes 1000000005.
        number = 1'000'000'000 + number % 9'000'000'000;
    } while (!database.query("SELECT 1 FROM migration WHERE number = ?", {number}).empty());
    store(database, call.account->id, number, password, now);
    return numberAnswer(Success, number, now);
}

// The account's old device loses it. The number stays valid, so that a device which missed the answer can ask again.
Value migrate(Call& call) {
    auto& database = call.accounts.database();
    Asked::Migrate asked(call.request);
    int64_t number = asked.MigrationNumber();
    auto refuse = [] {
        return Value::map({{"login_id", 0}, {"status", int(Unknown)}, {"token", ""}, {"uh", ""}, {"user_id", 0}});
    };
    const int64_t now = Clock::now();
    // Has to run before the query below, which passes over a number with ten misses. After a tenth
    // miss at 12:00 even the right password is refused until 13:00; tries in between return early
    // and don't prolong the wait.
    database.query("UPDATE migration SET tries = 0 WHERE number = ? AND tries >= ? AND coalesce(missed, 0) <= ?",
                   {number, Tries, now - Pause});
    auto rows =
        database.query("SELECT account, salt, password FROM migration WHERE number = ? AND made > ? AND tries < ?",
                       {number, now - Valid, Tries});
    if (rows.empty()) return refuse();
    const bool isRight = Secret::isSame(rows[0][2].asBytes(), asked.Password().value_or(""), rows[0][1].asBytes());
    // A miss also notes its time, from which the pause is counted.
    database.query(isRight ? "UPDATE migration SET tries = 0 WHERE number = ?"
                           : "UPDATE migration SET tries = tries + 1, missed = ? WHERE number = ?",
                   isRight ? Database::Row{number} : Database::Row{now, number});
    if (!isRight) return refuse();
    Account account = call.accounts.byId(rows[0][0].asInt64()).value();
    call.accounts.newCredentials(account);
    return Value::map({{"login_id", account.id},
                       {"status", int(Success)},
                       {"token", account.token},
                       {"uh", account.hash},
                       {"user_id", account.id}});
}

// offer 1234567890 PASSWORD: the newest account can be taken over with these, as if its player had asked for a number.
const Command offer{"offer", [](Accounts& accounts, const std::string& rest) {
                        std::istringstream words(rest);
                        int64_t number;
                        std::string password;
                        if (!(words >> number >> password)) throw std::runtime_error("a number and a password, please");
                        auto newest = accounts.database().query("SELECT max(id) FROM account");
                        store(accounts.database(), newest[0][0].asInt64(), number, password, Clock::now());
                    }};

const Endpoints endpoints{{"api/v2/account/get_migration_number", getNumber},
                          {"api/v2/account/create_migration_number", createNumber},
                          {"api/v2/account/migrate", migrate}};

}
}
