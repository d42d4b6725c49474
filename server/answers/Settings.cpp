// What a player tells of herself, and what the server keeps of her options.
#include "base/Codec.h"
#include "base/DateTime.h"
#include "base/Format.h"
#include "base/Text.h"
#include "server/Clock.h"
#include "server/Secret.h"
#include "server/Tables.h"
#include "server/rules/AgeLimit.h"
#include "server/rules/ParentalLock.h"
#include <algorithm>

namespace server {

using base::Value;

namespace {

Value status(int64_t value) { return Value::map({{"status", value}}); }

// --- her birthday, once

Value setBirthday(Call& call) {
    enum { Stored = 0, Already = 1, BadFormat = -1 };
    const Value profile = call.block("profile"), *known = profile.find("birthday");
    // An empty text counts as no birthday, so it can still be set.
    if (known && known->isText() && !known->asText().empty()) return status(Already);
    const int64_t year = call.request["year"].asInt64(), month = call.request["month"].asInt64();
    // The month is that of a clock nine hours ahead of UTC: at 15:00 UTC on 31 March it is already
    // April.
    const auto today = base::DateTime::fromUnix(Clock::now()).at(9 * 60);
    // The current month is still accepted; the next one isn't.
    const bool isPast = year < today.year() || (year == today.year() && month <= today.month());
    if (year < 1900 || month < 1 || month > 12 || !isPast) return status(BadFormat);
    // April 1995 becomes "1995-04-01T00:00:00+0000". ageLimitOf() reads year and month by their
    // places in this text, so the form must stay.
    call.setBlock("profile", profile.with("birthday", base::format("{0:D4}-{1:D2}-01T00:00:00+0000", year, month)));
    return status(Stored);
}

// --- the parents' password

std::string passwordOf(const Call& call) {
    const Value* password = call.request.find("password");
    return password && password->isText() ? std::string(password->asText()) : "";
}

// A second one doesn't take the place of the first: whoever wants that has to know the first.
Value setParentalPassword(Call& call) {
    enum { Set = 0, Refused = 1 };
    // The password has to have exactly this length, counted in UTF-16 units, and not at most this
    // one.
    const int64_t length = Tables::constant("familySafetyLockMaxLimit", 4);
    const std::string password = passwordOf(call);
    if (int64_t(base::toUtf16(password).size()) != length || !call.block("parental_password").isNull())
        return status(Refused);
    // A new salt for each password, kept beside the digest because ParentalLock::isOpenedBy()
    // needs it to compare. The password itself isn't stored.
    const base::Bytes salt = Secret::random(16);
    call.setBlock("parental_password", Value::map({{"salt", base::toBase64(salt)},
                                                   {"digest", base::toBase64(Secret::digest(password, salt))}}));
    // Mirrors whether a password is kept. Setting and removing have to write both blocks, or the
    // two would disagree.
    call.setBlock("setting", call.block("setting").with("parental_pass", 1));
    return status(Set);
}

Value resetParentalPassword(Call& call) {
    enum { Removed = 0, Mismatch = 1 };
    const Value password = passwordOf(call);
    // Where no password is kept the lock counts as open, so the answer is Removed then, too.
    if (!ParentalLock::isOpenedBy(call, &password)) return status(Mismatch);
    call.setBlock("parental_password", Value());
    call.setBlock("setting", call.block("setting").with("parental_pass", 0));
    return status(Removed);
}

// --- switches

Value keep(Call& call, const char* name) {
    // Only 1 switches on; any other number is stored and answered as 0.
    const int64_t wanted = call.request["status"].asInt64() == 1;
    call.setBlock("setting", call.block("setting").with(name, wanted));
    return status(wanted);
}
Value setStopper(Call& call) { return keep(call, "stopper"); }
Value setPushNotify(Call& call) { return keep(call, "push_notify"); }

Value setControlType(Call& call) {
    const int64_t wanted = call.request["control_type"].asInt64();
    call.setBlock("control_type", wanted);
    return Value::map({{"control_type", wanted}});
}

Value setPlatformConnectFlag(Call& call) {
    call.setBlock("is_platform_connected", true);
    return Value::map();
}

const Endpoints endpoints{{"api/v2/user/set_birthday", setBirthday},
                          {"api/v2/user/set_parental_password", setParentalPassword},
                          {"api/v2/user/reset_parental_password", resetParentalPassword},
                          {"api/v2/user/set_stopper", setStopper},
                          {"api/v2/user/set_push_notify", setPushNotify},
                          {"api/v2/user/set_control_type", setControlType},
                          {"api/v2/user/set_platform_connect_flag", setPlatformConnectFlag}};

}

// Only the month of her birth is known: she has her birthday on the first day of the next one.
const Value* ageLimitOf(const Call& call) {
    const Value profile = call.block("profile"), *birthday = profile.find("birthday");
    // Seven characters are the least that hold year and month. Callers must expect null, and
    // sendPrivateMessage() takes it as too young.
    if (!birthday || !birthday->isText() || birthday->asText().size() < 7) return nullptr;
    const std::string text(birthday->asText());
    const auto today = base::DateTime::fromUnix(Clock::now()).at(9 * 60);
    // Months are counted from year 0, and the 1 added is for the following month. Born in 1995-04
    // gives 23945; May 2015 is 24185, which makes 240 months, so she turns 20 in that month.
    const int born = std::stoi(text) * 12 + std::stoi(text.substr(5)) + 1;
    // Somebody born this month would come out at -1 without the lower bound.
    const int months = std::max(0, today.year() * 12 + today.month() - born);
    // toAge is included: a row from 13 to 15 holds for 156 up to 191 months.
    for (auto [id, row] : Tables::rows("age_limit").asMap())
        if (months >= Tables::number(row, "fromAge") * 12 && months < (Tables::number(row, "toAge") + 1) * 12)
            return Tables::row("age_limit", id.string());
    return nullptr;
}

// Without a kept password everything opens it, even null. With one, a missing password or one that
// is no text doesn't; otherwise the kept salt and digest decide.
bool ParentalLock::isOpenedBy(const Call& call, const Value* password) {
    const Value kept = call.block("parental_password");
    if (kept.isNull()) return true;
    return password && password->isText() &&
           Secret::isSame(base::fromBase64(kept["digest"].asText()), password->asText(),
                          base::fromBase64(kept["salt"].asText()));
}

}
