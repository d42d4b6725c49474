/*
 * Keeps who follows whom and what they write to each other, and shows other people to the player.
 * A person is an account, a resident from the server's own table or an extra made up from one; the
 * range of her id tells which. personOf() gives them all the same form, and seenBy() turns that
 * into what the device gets. Follows and messages are database rows in which residents stand under
 * their ids just as accounts do. The functions of Social further down give other rules forbidden
 * words, helpers, support gold and counts of what is new.
 */
#include "server/rules/Social.h"
#include "base/Text.h"
#include "server/Clock.h"
#include "server/Command.h"
#include "server/Tables.h"
#include "server/rules/AgeLimit.h"
#include "server/rules/Fighters.h"
#include "server/rules/Goods.h"
#include "server/rules/Upkeep.h"

namespace server {

using base::Value;

namespace {

// Ids below the first bound belong to accounts, and the code tells the kinds apart by comparing
// with these two alone. A resident's number may therefore go up to 10,000,000; a higher one would
// be taken for an extra.
constexpr int64_t FirstResident = 900'000'001, FirstExtra = 910'000'001; // extras: those of the command "players"
constexpr int64_t OnlineFor = 5 * 60;                                    // seconds since she has asked for anything

// One form for accounts, residents and extras. The lists start out empty instead of null, so
// whoever fills in only a part still gives the device lists.
struct Person {
    int64_t id = 0;
    int64_t lastAccess = 0;
    Value profile, unit, weapons = Value::list({}), equipments = Value::list({});
    // Empty for accounts and extras, and follow() uses that to see who follows back.
    Value lines = Value::list({}); // what a resident answers
};

// --- who there is

int64_t idOf(const Value& resident) { return FirstResident - 1 + Tables::number(resident, "number"); }

// Lists those in the table only. Extras exist merely as ids in follows, so neither recommendations
// nor the search come upon them.
std::vector<int64_t> allResidents() {
    std::vector<int64_t> ids;
    const Value own = Tables::own("residents");
    for (const Value& resident : own["residents"].asList()) ids.push_back(idOf(resident));
    return ids;
}

std::optional<Person> residentOf(int64_t id) {
    // The second name is a reference into the first, so `own` has to stay alive as long as it is
    // used.
    const Value own = Tables::own("residents"), &residents = own["residents"];
    if (residents.empty()) return {};
    if (id >= FirstExtra) {
        const int64_t number = id - FirstExtra + 1;
        // Extras borrow looks from the residents in turn: id 910,000,003 is number 3, and with two
        // residents it takes the one at index 1. The remainder keeps the index in range, but only
        // because an empty table has been turned away above.
        const Value& like = residents[size_t(number) % residents.size()];
        // Each was here 50 minutes before the one ahead of her, the first 50 minutes ago, so none
        // shows as online. Levels run from 1 to 40 and start over: number 39 has 40, number 40 has
        // 1.
        return Person{.id = id,
                      .lastAccess = Clock::now() - number * 3000,
                      .profile = like.with("name", "Player " + std::to_string(number)).with("level", 1 + number % 40),
                      .unit = Goods::newUnit(Tables::text(like, "unit_id"), 1 + number % 40, 0)};
    }
    const auto all = residents.asList();
    const auto found = std::ranges::find(all, id, idOf);
    if (found == all.end()) return {};
    const Value& resident = *found;
    // The time moves along with the clock: a resident with 2 minutes is always seen 120 seconds
    // ago and so online, one with 5 or more isn't.
    return Person{.id = id,
                  .lastAccess = Clock::now() - Tables::number(resident, "minutes_ago") * 60,
                  .profile = resident,
                  .unit =
                      Goods::newUnit(Tables::text(resident, "unit_id"), Tables::number(resident, "unit_level", 1), 0),
                  .lines = resident["lines"]};
}

// She lends the character whom she has chosen for that, else her first one.
std::optional<Person> playerOf(Accounts& accounts, int64_t id) {
    const std::optional<Account> account = accounts.byId(id);
    if (!account) return {};
    const Value profile = accounts.block(*account, "profile"), units = accounts.block(*account, "units");
    auto lent = partyOf(accounts, *account, "rental", 0);
    // Runs only while nobody is lent, so it stops at the first unit that fits. Units whose
    // character isn't in the table are passed over.
    for (size_t i = 0; lent.empty() && units.isList() && i < units.size(); ++i)
        if (Tables::thing("chara_base", units[i]["unit_id"].asText()))
            lent.push_back(fighter(accounts, *account, units[i]));
    // An account with no unit to lend yields nobody, and the lists leave it out.
    if (lent.empty()) return {};
    const Value who(lent.front());
    // The later of the two times counts as her last access.
    return Person{id,
                  std::max(accounts.lastUsed(*account), profile["last_login_at"].asInt64()),
                  profile,
                  who["unit"],
                  who["weapons"],
                  who["equipments"]};
}

// Accounts cost several reads of their blocks, residents none. Where only existence matters,
// isThere() does without building a person.
std::optional<Person> personOf(Accounts& accounts, int64_t id) {
    return id >= FirstResident ? residentOf(id) : playerOf(accounts, id);
}

// Residents can be gone, and no list has those.
bool isThere(Accounts& accounts, int64_t id) {
    if (id < FirstResident) return accounts.byId(id).has_value();
    const std::vector<int64_t> residents = allResidents();
    // An extra is there as long as there is a resident to take her looks from, the same condition
    // as in residentOf().
    return id >= FirstExtra ? !residents.empty() : std::ranges::count(residents, id) > 0;
}

// --- who follows whom

bool follows(Database& database, int64_t follower, int64_t target) {
    return !database.query("SELECT 1 FROM follow WHERE follower = ? AND target = ?", {follower, target}).empty();
}

void follow(Database& database, int64_t follower, int64_t target) {
    // A pair that the table already holds keeps its first time, which the sorting by date and
    // newFollowers() look at.
    database.query("INSERT OR IGNORE INTO follow VALUES (?, ?, ?)", {follower, target, Clock::now()});
}

// How many stand on the other side.
int64_t count(Accounts& accounts, const char* side, const char* other, int64_t id) {
    // Column names can't be bound as parameters, so they are joined into the text. Both must be
    // fixed names in the code, as they are at each call, and not come from a request.
    const auto rows = accounts.database().query(
        (std::string("SELECT ") + other + " FROM follow WHERE " + side + " = ?").c_str(), {id});
    // Rows of residents who have left the table remain in the database and are left out here, so
    // the number fits the lists.
    return std::ranges::count_if(rows, [&](const auto& row) { return isThere(accounts, row[0].asInt64()); });
}

// The limit grows with the level. A level without a row gives 0, and a list with the limit 0
// counts as full from the start.
int64_t limit(const Person& person, const char* column) {
    const Value* row = Tables::row("user_level", std::to_string(Tables::number(person.profile, "level", 1)));
    return row ? Tables::number(*row, column) : 0;
}

Value seenBy(const Call& call, const Person& person) {
    Database& database = call.accounts.database();
    const int64_t own = call.account->id;
    // Two bits: 1 if the player follows her, 2 if she follows the player, so 3 means both.
    const int status = int(follows(database, own, person.id)) | int(follows(database, person.id, own)) << 1;
    // Asks for messages from her to the player; those the other way don't matter.
    const bool hasUnread =
        !database.query("SELECT 1 FROM message WHERE receiver = ? AND sender = ? AND is_read = 0", {own, person.id})
             .empty();
    const Value profile = Value::map({{"comment", Tables::text(person.profile, "comment")},
                                      {"follow_status", status},
                                      {"is_online", Clock::now() - person.lastAccess < OnlineFor},
                                      {"last_access_at", person.lastAccess},
                                      {"last_login_at", person.lastAccess},
                                      {"level", Tables::number(person.profile, "level", 1)},
                                      {"multi_level", Tables::number(person.profile, "multi_level", 1)},
                                      {"name", Tables::text(person.profile, "name")},
                                      {"title_id", titleIn(person.profile)},
                                      {"user_id", person.id}});
    return Value::map({{"equipments", person.equipments},
                       {"has_unread", hasUnread},
                       {"profile", profile},
                       {"unit", person.unit},
                       {"weapons", person.weapons}});
}

// --- lists

// One page of those on the other side of `side`, sorted as the request asks.
std::vector<Value> page(Call& call, const char* side, const char* other) {
    enum { Newer = 0, Access = 1, Level = 2, Descending = 1 };
    // Sorting by id first gives people with equal keys a fixed order, which the stable sort below
    // keeps.
    const auto rows = call.accounts.database().query(
        (std::string("SELECT ") + other + ", at FROM follow WHERE " + side + " = ? ORDER BY " + other).c_str(),
        {call.account->id});
    const int64_t type = call.request["sort_type"].asInt64();
    std::vector<std::pair<int64_t, Person>> people;
    for (const auto& row : rows)
        if (auto person = personOf(call.accounts, row[0].asInt64())) {
            // Any other sort_type than Access and Level sorts by the time when the follow began.
            const int64_t key = type == Access  ? person->lastAccess
                                : type == Level ? Tables::number(person->profile, "level")
                                                : row[1].asInt64();
            people.emplace_back(key, std::move(*person));
        }
    const bool isDescending = call.request["sort_order"].asInt64() == Descending;
    // Ties stay in the order of ids in both directions. Without that, the same person could turn
    // up on two pages.
    std::ranges::stable_sort(
        people, [&](const auto& a, const auto& b) { return isDescending ? a.first > b.first : a.first < b.first; });
    // A missing or senseless size becomes 1, and 100 is the most for one page.
    const int64_t perPage = std::clamp<int64_t>(call.request["per_page"].asInt64(), 1, 100);
    // Pages count from 0: page 2 of 45 people at 20 each starts at 40 and holds five. The page is
    // limited before it is multiplied, so a huge one can't overflow; it just starts past the end
    // and comes out empty.
    const int64_t first = std::clamp<int64_t>(call.request["page"].asInt64(), 0, int64_t(people.size())) * perPage;
    std::vector<Value> page;
    for (int64_t i = first; i < std::min(first + perPage, int64_t(people.size())); i++)
        page.push_back(seenBy(call, people[size_t(i)].second));
    return page;
}

Value getFollow(Call& call) {
    // The count is that of the whole list, whichever page is asked for.
    return Value::map({{"following", page(call, "follower", "target")},
                       {"following_count", count(call.accounts, "follower", "target", call.account->id)}});
}

Value getFollower(Call& call) {
    // Opening the list marks all followers up to now as seen, and newFollowers() starts counting
    // after this time.
    call.setBlock("followers_seen", Clock::now());
    return Value::map({{"followers", page(call, "target", "follower")},
                       {"follower_count", count(call.accounts, "target", "follower", call.account->id)}});
}

Value getOtherUser(Call& call) {
    // The value is null if nobody has that id.
    return Value::map({{"other_user", Social::otherUser(call, call.request["target_user_id"].asInt64())}});
}

// Those whom the player doesn't follow yet, by what each of them is.
Value strangers(Call& call, size_t most, const std::function<bool(const Person&)>& fits) {
    std::vector<int64_t> ids;
    // Goes through the 1000 accounts used last and puts the residents behind them, so real players
    // fill the places first.
    for (const auto& row : call.accounts.database().query("SELECT id FROM account ORDER BY used DESC LIMIT 1000"))
        ids.push_back(row[0].asInt64());
    for (const int64_t id : allResidents()) ids.push_back(id);
    std::vector<Value> found;
    for (int64_t id : ids) {
        // Once enough are found the remaining ids are merely run through, without building
        // anybody.
        if (id == call.account->id || found.size() == most) continue;
        const auto person = personOf(call.accounts, id);
        // Accounts that have no name yet aren't shown.
        if (person && !Tables::text(person->profile, "name").empty() && fits(*person))
            found.push_back(seenBy(call, *person));
    }
    return Value::map({{"other_users", found}});
}

Value getRecommendUsers(Call& call) {
    // This is where those already followed are left out; strangers() itself doesn't do it.
    return strangers(call, 10, [&](const Person& person) {
        return !follows(call.accounts.database(), call.account->id, person.id);
    });
}

// An ID can be typed as "１２３".
std::string withPlainDigits(std::string_view text) {
    // In UTF-16 each wide digit is a single unit, so it can be replaced in place.
    std::u16string plain = base::toUtf16(text);
    for (char16_t& c : plain)
        if (c >= u'０' && c <= u'９') c = char16_t(c - u'０' + u'0');
    return base::toUtf8(plain);
}

Value findByName(Call& call) {
    const std::string name(call.request["name"].asText()), id = withPlainDigits(name);
    // Finds people whom the player follows already, too. The name may match in part, the code only
    // as a whole.
    return strangers(call, 30, [&](const Person& person) {
        const int64_t code = Tables::number(person.profile, "user_code"); // residents have none
        // An empty name has to be caught, since it is found in every text and would match
        // everybody. A code of 0 means that there is none, so typing 0 finds no resident by it.
        return !name.empty() && (Tables::text(person.profile, "name").find(name) != std::string::npos ||
                                 (code && id == std::to_string(code)));
    });
}

// --- following

Value status(int64_t value) { return Value::map({{"status", value}}); }

Value follow(Call& call) {
    enum { Nobody = 0, Done = 1, OwnListFull = 2, HerListFull = 3 };
    Database& database = call.accounts.database();
    const int64_t own = call.account->id, target = call.request["target_user_id"].asInt64();
    // The player herself is treated as nobody, so she can't follow herself.
    const auto person = target == own ? std::nullopt : personOf(call.accounts, target);
    if (!person) return status(Nobody);
    // Asked before the limits, so that repeating a follow succeeds even when a list is full.
    if (follows(database, own, target)) return status(Done);
    // Only the level matters to limit(), so a person with nothing but the profile is enough here.
    if (count(call.accounts, "follower", "target", own) >= limit(Person{.profile = call.block("profile")}, "follow"))
        return status(OwnListFull);
    // Residents and extras can be followed by any number; the limit is for accounts.
    if (target < FirstResident && count(call.accounts, "target", "follower", target) >= limit(*person, "follower"))
        return status(HerListFull);
    follow(database, own, target);
    // Having lines is the sign of a resident. Extras have none, so they don't follow back here.
    if (!person->lines.asList().empty()) follow(database, target, own); // residents are glad of it
    return status(Done);
}

Value part(Call& call, int64_t follower, int64_t target) {
    Database& database = call.accounts.database();
    // Has to be asked before the row is deleted: the answer is 1 if there was something to end,
    // else 0.
    const bool did = follows(database, follower, target);
    database.query("DELETE FROM follow WHERE follower = ? AND target = ?", {follower, target});
    return status(did);
}
Value unfollow(Call& call) { return part(call, call.account->id, call.request["target_user_id"].asInt64()); }
// Deletes the same kind of row as unfollow() with the sides exchanged: here the other one is the
// follower.
Value removeFollower(Call& call) { return part(call, call.request["target_user_id"].asInt64(), call.account->id); }

// --- messages

// Both sides, from that second on.
Value messages(const Call& call, int64_t other) {
    // Messages of the very second in after_at are told again. Leaving them out would lose one that
    // was written later in that second.
    const int64_t own = call.account->id, after = Tables::number(call.request, "after_at");
    std::vector<Value> all;
    for (const auto& row : call.accounts.database().query("SELECT text, at, sender FROM message WHERE ((sender = ? AND "
                                                          "receiver = ?) OR (sender = ? AND receiver = ?)) "
                                                          "AND at >= ? ORDER BY id",
                                                          {own, other, other, own, after}))
        all.push_back(Value::map({{"message", row[0]}, {"send_at", row[1]}, {"sender_user_id", row[2]}}));
    return all;
}

void send(Database& database, int64_t sender, int64_t receiver, const std::string& text) {
    database.query("INSERT INTO message (sender, receiver, text, at) VALUES (?, ?, ?, ?)",
                   {sender, receiver, text, Clock::now()});
}

// A resident answers what is two seconds old.
void answer(const Call& call, const Person& resident) {
    Database& database = call.accounts.database();
    const int64_t own = call.account->id;
    // The pair is needed in both directions, so the parameters are numbered and used twice. The
    // highest id is the latest message, even among several of one second.
    const auto last = database.query(
        "SELECT sender, at FROM message WHERE (sender = ?1 AND receiver = ?2) OR (sender = ?2 AND receiver = ?1) "
        "ORDER BY id DESC LIMIT 1",
        {own, resident.id});
    const auto& lines = resident.lines.asList();
    // She answers only if the last word is the player's, so she doesn't write twice in a row. A
    // message sent at 100 can be answered from 102 on.
    if (last.empty() || last[0][0].asInt64() != own || last[0][1].asInt64() + 2 > Clock::now() || lines.empty()) return;
    // The number of her earlier messages picks the next line, in turn: with three lines and four
    // messages said, the one at index 1 follows.
    const int64_t said =
        database.query("SELECT count(*) FROM message WHERE sender = ? AND receiver = ?", {resident.id, own})[0][0]
            .asInt64();
    send(database, resident.id, own, std::string(lines[size_t(said) % lines.size()].asText()));
}

Value getPrivateMessage(Call& call) {
    Database& database = call.accounts.database();
    const int64_t other = call.request["target_user_id"].asInt64();
    // Residents write when the player fetches, not by themselves. This comes before the update and
    // the reading below, so a new answer is marked as read and told in the same reply.
    if (const auto resident = other >= FirstResident ? residentOf(other) : std::nullopt) answer(call, *resident);
    database.query("UPDATE message SET is_read = 1 WHERE receiver = ? AND sender = ? AND is_read = 0",
                   {call.account->id, other});
    return Value::map({{"messages", messages(call, other)}});
}

Value sendPrivateMessage(Call& call) {
    enum { Sent = 0, Forbidden = 1, NotFollowing = 2, TooYoung = 3 };
    Database& database = call.accounts.database();
    const int64_t own = call.account->id, other = call.request["target_user_id"].asInt64();
    const std::string text(call.request["message"].asText());
    // A refusal carries an empty list, so the answer has the same keys as a successful one.
    const auto refuse = [](int64_t why) { return status(why).with("messages", Value::list({})); };
    const Value* limit = ageLimitOf(call);
    // Without a known birthday there is no limit to look up, and that counts as too young.
    if (!limit || !(*limit)["community"].asBool()) return refuse(TooYoung);
    // Both must follow each other; one direction isn't enough.
    if (!follows(database, own, other) || !follows(database, other, own)) return refuse(NotFollowing);
    const auto most = size_t(Tables::constant("privateMessageMaxLength", 100));
    // The size is in bytes and the bound leaves sixteen for each allowed character: 1600 where the
    // limit is 100.
    if (text.empty() || text.size() > most * 16 || Social::isForbidden(text)) return refuse(Forbidden);
    send(database, own, other, text);
    return status(Sent).with("messages", messages(call, other));
}

// players 65: so many more, who follow the newest account and are followed by it.
const Command players{"players", [](Accounts& accounts, const std::string& rest) {
                          // The highest id is the newest account. On an empty table max() still
                          // returns one row, with null in it, hence the check below.
                          const Value newest = accounts.database().query("SELECT max(id) FROM account")[0][0];
                          if (newest.isNull()) throw std::runtime_error("there is no account yet");
                          // Counts from the first extra each time, so for the same account 65
                          // after 40 adds only the 25 that are lacking.
                          for (int64_t i = 0; i < std::stoi(rest); i++) {
                              follow(accounts.database(), newest.asInt64(), FirstExtra + i);
                              follow(accounts.database(), FirstExtra + i, newest.asInt64());
                          }
                      }};

const Endpoints endpoints{{"api/v2/user/get_follow", getFollow},
                          {"api/v2/user/get_follower", getFollower},
                          {"api/v2/user/get_other_user", getOtherUser},
                          {"api/v2/user/get_recommend_users", getRecommendUsers},
                          {"api/v2/user/find_by_name", findByName},
                          {"api/v2/user/follow", follow},
                          {"api/v2/user/unfollow", unfollow},
                          {"api/v2/user/remove_follower", removeFollower},
                          {"api/v2/user/get_private_message", getPrivateMessage},
                          {"api/v2/user/send_private_message", sendPrivateMessage}};

}

// A word is found anywhere in the text, inside longer words as well, and only in the exact
// spelling, since bytes are compared. Names, comments and messages all pass through here.
bool Social::isForbidden(const std::string& text) {
    for (const Value& word : Tables::own("words")["words"].asList())
        if (text.find(word.asText()) != std::string::npos) return true;
    return false;
}

Value Social::otherUser(const Call& call, int64_t userId) {
    const auto person = personOf(call.accounts, userId);
    return person ? seenBy(call, *person) : Value();
}

std::vector<int64_t> Social::related(const Call& call) {
    std::vector<int64_t> ids;
    // Joins both directions, those she follows and those who follow her. Somebody in both comes
    // once, placed by the earlier of the two times.
    for (const auto& row : call.accounts.database().query(
             "SELECT id FROM (SELECT target AS id, at FROM follow WHERE follower = ?1 "
             "UNION ALL SELECT follower, at FROM follow WHERE target = ?1) GROUP BY id ORDER BY MIN(at), id",
             {call.account->id}))
        if (row[0].asInt64() < FirstResident) ids.push_back(row[0].asInt64()); // residents play no battles
    return ids;
}

// As CommonSupporterTypes: whom the player follows, then some whom she doesn't know.
std::vector<Value> Social::helpers(const Call& call) {
    constexpr size_t Most = 6;
    Database& database = call.accounts.database();
    std::vector<int64_t> ids;
    // Six are enough to fill the list, the latest followed first.
    for (const auto& row :
         database.query("SELECT target FROM follow WHERE follower = ? ORDER BY at DESC LIMIT 6", {call.account->id}))
        ids.push_back(row[0].asInt64());
    // Residents whom she follows are in the list already and mustn't come twice.
    for (const int64_t id : allResidents())
        if (!std::ranges::count(ids, id)) ids.push_back(id);
    std::vector<Value> helpers;
    for (int64_t id : ids) {
        if (helpers.size() == Most) break;
        const Value user = otherUser(call, id);
        // Somebody who can't be shown takes no place, and the next one moves up.
        if (user.isNull()) continue;
        // A helper whom the player follows brings 150 gold, any other 80.
        const int64_t gold = isFollowing(call, id) ? 150 : 80;
        helpers.push_back(Value::map({{"is_npc", false},
                                      {"profile", user["profile"]},
                                      {"unit", user["unit"]},
                                      {"weapons", user["weapons"]},
                                      {"equipments", user["equipments"]},
                                      {"support_reward", Value::map({{"catalog_id", "gold"}, {"amount", gold}})}}));
    }
    return helpers;
}

void Social::thank(const Call& call, int64_t userId, int64_t gold) {
    // Residents and extras have no account, so the lookup finds none for them. Helping oneself
    // brings nothing either.
    const auto owner = userId == call.account->id ? std::nullopt : call.accounts.byId(userId);
    if (!owner) return; // nobody plays her
    const Value known = call.accounts.block(*owner, "support_reward");
    // The first thanks starts from zero. A helper lent once for 150 and once for 80 has a
    // headcount of 2 and an amount of 230.
    const Value sum = known.isMap() ? known : Value::map({{"headcount", 0}, {"amount", 0}});
    call.accounts.setBlock(
        *owner, "support_reward",
        Value::map({{"headcount", sum["headcount"].asInt64() + 1}, {"amount", sum["amount"].asInt64() + gold}}));
}

// Pays out what thank() has gathered from other players' battles and returns the sum to be shown,
// or null if there was none.
Value Social::thanks(const Call& call) {
    const Value sum = call.block("support_reward");
    if (!sum.isMap()) return {};
    Goods(call).give({"gold", sum["amount"].asInt64()});
    // Emptied after paying, so the same gold isn't given at the next call.
    call.setBlock("support_reward", Value());
    return sum;
}

bool Social::isFollowing(const Call& call, int64_t userId) {
    return follows(call.accounts.database(), call.account->id, userId);
}

bool Social::areFriends(const Call& call, int64_t userId) {
    return follows(call.accounts.database(), call.account->id, userId) &&
           follows(call.accounts.database(), userId, call.account->id);
}

int64_t Social::newFollowers(const Call& call) {
    const Value seen = call.block("followers_seen");
    // A player who has never opened the list has no time stored, and all her followers count as
    // new.
    const auto followers = call.accounts.database().query("SELECT follower FROM follow WHERE target = ? AND at > ?",
                                                          {call.account->id, seen.isNull() ? 0 : seen.asInt64()});
    return std::ranges::count_if(followers, [&](const auto& row) { return isThere(call.accounts, row[0].asInt64()); });
}

int64_t Social::unread(const Call& call) {
    const auto senders = call.accounts.database().query(
        "SELECT DISTINCT sender FROM message WHERE receiver = ? AND is_read = 0", {call.account->id});
    // Counts people, not messages. Those who are no longer friends or no longer there are left
    // out, although their unread messages remain stored.
    return std::ranges::count_if(senders, [&](const auto& row) {
        const int64_t sender = row[0].asInt64();
        return areFriends(call, sender) && isThere(call.accounts, sender);
    });
}

}
