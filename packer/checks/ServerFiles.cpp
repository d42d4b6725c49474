/*
 * Holds the JSON files of content/server against a short description of the keys that each can
 * have. Shape turns a description into a tree of keys, Lines walks the same text once more to
 * learn on which line each value stands, and Checker goes down value, shape and lines side by
 * side. Names are looked up in the known rows, and times are compared within their own map.
 * Refusals go through attempt, so that the check continues behind a mistake and one run can tell
 * several.
 */
#include "packer/checks/ServerFiles.h"
#include "base/Folder.h"
#include "base/Json.h"
#include "base/Nearest.h"
#include "base/Span.h"
#include "packer/Assets.h"
#include "packer/Proof.h"
#include "packer/checks/Cells.h"
#include "packer/checks/Check.h"
#include <algorithm>
#include <cstring>
#include <regex>

namespace packer {

namespace fs = std::filesystem;
using base::Value;

namespace {

// The keys of each file, "!" behind those that must be there. "{" begins what stands in a map, "[" what stands in each
// entry of a list. Behind ":" stand the tables that have the names it holds; "*" is any key, or one of the tables
// behind it. What begins with a capital letter stands below. Each key holds a text unless a mark of `kinds` says
// otherwise, or its name that it is a time.
const std::map<std::string, const char*> files = {
    {"arbeit",
     "projects!{*catalog{tasks![id:arbeit_task! minutes!#] interim![Good] complete![Good]}} rewards!{*[Good]}"},
    {"bingo", "card:bingo_card! start_at end_at! every deeds!{*#}"},
    {"exchange",
     "groups![group_id:item_exchange_group! start_at expire_at! every items![exchange_id! catalog_id! amount!+ "
     "material_id! cost_amount!# remain_count# daily= is_unlock? lock_message expire_at! "
     "sort_priority#]]"},
    {"festas", "*festa{start_at! distribution_end_at! end_at! every points:catalog! street= chapters!{*chapters#} "
               "sections{*sections{*catalog#}} "
               "episodes!{*festa_scenario#} gachas:gacha_group[] rewards[point!# goods:catalog!&[]]}"},
    {"frontiers", "hours!{*frontier_map{*@}} perfect!{count!# gacha_point!#} "
                  "events!{*frontier{part_id:update_quest_part! start_at end_at! every banner_label}}"},
    {"gacha", "ranks!#[] headers![gacha_group_id! gacha_machine_id type! rank# status!# start_at end_at! every "
              "is_display_end_at? message! possible_count!# sort_priority. news[] have_everything_for_prize? "
              "bulk_guarantee_rarity# is_for_festa? discount{Lot} single{Lot} bulk{Lot}] "
              "exchange_headers![gexch_id! end_at! every sort_priority. possible_count#]"},
    {"home", "banners![banner_id! start_at end_at until every] news_updated_at~[] radio[] "
             "announcements![id!# target_id!# message_id!# start_at end_at every]"},
    {"inbox", "presents![Good category! reason! message! expire_at open_at failed_reason]"},
    {"login", "events![event_login_id! event_id!# start_at! end_at! every days![rewards![Good] feature_type#]] "
              "count_down{count_down_id! start_at count_end_at! every message to_inbox![Good]}"},
    {"quests", "begun!{*sections{normal{Done} hard{Done} scenario{Done}}} free:chapters![] talked_of:sections![] "
               "chapters{*chapters{Times}} sections{*sections{Times}} "
               "presets!{*sections[unit_id! level!# costume_id]} "
               "supporters![is_npc!? profile!{user_id!# name! comment! title_id! level!# multi_level!# "
               "follow_status!# is_online!? last_access_at! last_login_at!} unit!{unit_id! costume_id! Grown "
               "created_at! accessory0_id! accessory1_id! accessory_ids[] combat_weapon_number!# "
               "shooting_weapon_number!# arm_number!# leg_number!#} weapons![weapon_id! weapon_number!# Piece] "
               "equipments![equipment_id! equipment_number!# Piece] support_reward!{Good}]"},
    {"residents",
     "residents![number!# name! comment! level!# multi_level!# title_id! unit_id! unit_level# minutes_ago# lines![]]"},
    {"rewards", "level_up!{gold# energy# cube#} stages!{others!{Stage} *stages{Stage}}"},
    {"service", "status{statuses[target!# start_at! end_plan_at! message!] versionup_status# limit_count# *} "
                "login{information{message! message_type!#} *} home{additional_news[url!] *}"},
    {"tutorial", "account!{quests{*sections{normal{Done} hard{Done} scenario{Done}}} *} "
                 "gifts!{*tutorial_progress[catalog_id! amount#]}"},
    {"unlocks", "*tutorial_progress:tutorial_flag[]"},
    {"words", "words!$[]"},
};
// Where a description has one of these words, Shape puts the keys of the part in its place. A part
// can use another, as Piece does with Grown, but no part may lead back to itself: reading it would
// never end.
const std::map<std::string, const char*, std::less<>> parts = {
    {"Good", "catalog_id! amount!#"},
    {"Lot", "lot_count!+ cost!{gem{Good} ticket{Good}}"},
    {"Done", "status!# high_score#"},
    {"Times", "start_at expire_at every banner_label"},
    {"Stage", "basic_rewards{user_exp# user_multi_exp# unit_exp# gold# energy# actress_point#} "
              "treasures[Good treasure_type!# area# wave_id# target#] "
              "stage_missions[index!# nobody_falls= seconds# fallen# hits# special_finish= rewards![Good]]"},
    {"Grown", "level!# exp!# gradeup_count!# passive_skills![]"},
    {"Piece", "Grown quality!# is_favorite!? equipped_unit_id! memoca_slots![]"},
};
constexpr const char* mayBeEmpty[] = {"bingo", "festas", "service", "unlocks"}; // then there is none of it

// What a value has to be. The server asks for it at each player's next visit, and would fail each time.
struct Kind {
    char mark;
    // Follows the key in quotes, so it has to read on from there: "amount" needs a whole number,
    // without quotes.
    const char* isWrong;
    bool (*fits)(const Value&);
};
// Text, Time and Period stand in no description: Shape gives them to keys by default or by their
// name. Anything has no entry in kinds, and so checkOne() lets each value pass.
constexpr char Text = '"', Time = '^', Period = '%', Anything = 0;
const Kind kinds[] = {
    {Text, "needs a text, in quotes", [](const Value& value) { return value.isText(); }},
    {'$', "needs a text that isn't empty",
     [](const Value& value) { return value.isText() && !value.asText().empty(); }},
    {'#', "needs a whole number, without quotes", [](const Value& value) { return value.isInteger(); }},
    {'+', "needs a whole number from 1 on",
     [](const Value& value) { return value.isInteger() && value.asInt64() > 0; }},
    {'.', "needs a number, without quotes", [](const Value& value) { return value.isNumber(); }},
    {'?', "needs true or false, without quotes", [](const Value& value) { return value.isBool(); }},
    {'=', "can only be true: leave it out otherwise",
     [](const Value& value) { return value.isBool() && value.asBool(); }},
    {'@', "needs an hour such as \"20:00\"",
     [](const Value& value) {
         // Takes "7:30" and "23:59", but not "24:00". It is static, so the pattern is built once
         // and not for each value.
         static const std::regex hour("([01]?[0-9]|2[0-3]):[0-5][0-9]");
         return value.isText() && std::regex_match(std::string(value.asText()), hour);
     }},
    {'&', "needs pairs such as [\"gold\", 100]",
     [](const Value& value) {
         // The size comes before the entries, so that neither is asked of a shorter list.
         return value.isList() && value.size() == 2 && value[0].isText() && value[1].isInteger();
     }},
    {Time, "is no time, such as \"+7d\"",
     [](const Value& value) {
         // A text has to be a span that spanOf can read. A number is 0 or seconds since 1970, so a
         // time in milliseconds, such as 1'700'000'000'000, lies behind the end and is refused.
         constexpr int64_t begin = 978'307'200, end = 4'133'980'800; // of this century
         if (value.isText()) return base::spanOf(value.asText()).has_value();
         return value.isInteger() && (value.asInt64() == 0 || (value.asInt64() >= begin && value.asInt64() < end));
     }},
    {Period, "is no time, such as \"+28d\"",
     [](const Value& value) { return value.isText() && base::spanOf(value.asText()).value_or(0) > 0; }},
};
// Gives the kind that the name alone tells: "every" is a Period, "until" and "start_at" are a
// Time. Anything means that the name tells nothing, and being 0 it also reads as false in
// Shape::read().
char timeIn(std::string_view key) {
    return key == "every" ? Period : key == "until" || key.ends_with("_at") ? Time : Anything;
}

// Names by the last part of their key, wherever it stands.
const std::map<std::string, KnownRows::Tables, std::less<>> named = {
    {"catalog_id", {"catalog"}},         {"material_id", {"catalog"}},     {"item_id", {"catalog"}},
    {"title_id", {"catalog"}},           {"memoca_id", {"catalog"}},       {"arbeit_project_id", {"catalog"}},
    {"unit_id", {"chara_base"}},         {"weapon_id", {"weapon_base"}},   {"equipment_id", {"equipment_base"}},
    {"costume_id", {"costume_base"}},    {"actress_id", {"actress"}},      {"banner_id", {"banner"}},
    {"gacha_group_id", {"gacha_group"}}, {"gexch_id", {"gacha_exchange"}}, {"event_login_id", {"event_login"}},
    {"count_down_id", {"count_down"}},
};

// By these an entry is known. Each is there once in its list, that of an offer once in all shelves.
constexpr const char* ownNames[] = {"exchange_id", "event_id", "weapon_number", "equipment_number"};

constexpr std::string_view withoutPromise[] = {"retry", "tutorial", "box"}; // types of gachas

// All other numbers count something, and the server would fail over one below 0.
constexpr const char* belowZero[] = {"remain_count", "user_id"};

struct Shape {
    struct Key {
        std::string name;                // empty: any
        KnownRows::Tables names, values; // where the key itself, and what it holds, is a row
        bool isNeeded = false;
        char kind = Text;           // of what it holds, or of each entry of its list
        std::optional<bool> isList; // none: one value
        bool isLoose = false;       // a list of one can be written without its brackets
        // A vector, since a Shape can't hold another Shape as a plain member.
        std::vector<Shape> inner;   // one at most, and none where a list holds no maps
    };
    std::vector<Key> keys;

    explicit Shape(std::string_view text) { read(text); }

    // A key of its own name goes before the one for any name: in the stages of "rewards" the key
    // "others" finds its own entry and is not taken for a row of the table stages. The result
    // points into keys and lives no longer than they do; null means that the key is unknown.
    const Key* find(std::string_view name) const {
        const auto is = [&](std::string_view wanted) { return [=](const Key& key) { return key.name == wanted; }; };
        auto found = std::ranges::find_if(keys, is(name));
        if (found == keys.end()) found = std::ranges::find_if(keys, is(""));
        return found == keys.end() ? nullptr : &*found;
    }

private:
    static std::string word(std::string_view& text) {
        // The word can be empty, as behind the "*" of "*@". The cast is needed because isalnum is
        // undefined for a negative char.
        size_t end = 0;
        while (end < text.size() && (std::isalnum(uint8_t(text[end])) || text[end] == '_')) ++end;
        const std::string found(text.substr(0, end));
        text.remove_prefix(end);
        return found;
    }
    static bool take(std::string_view& text, char mark) {
        const bool isThere = text.starts_with(mark);
        if (isThere) text.remove_prefix(1);
        return isThere;
    }
    void read(std::string_view& text) { // up to the end, or behind "}" or "]"
        // Marks are taken in one fixed order: "*", name, ":" with its table, "!", kind, "~",
        // bracket. A description has to keep to it, as each turn must use up at least one sign for
        // the loop to end. The closing bracket is taken by the condition itself, so whoever called
        // goes on right behind it.
        while (!text.empty() && !take(text, '}') && !take(text, ']')) {
            if (take(text, ' ')) continue;
            Key key;
            const bool isAny = take(text, '*');
            key.name = word(text);
            // Asked before any mark is read: the word of a part stands alone, and its keys join
            // those of this map.
            if (const auto part = parts.find(key.name); part != parts.end()) {
                const Shape known(part->second);
                keys.insert(keys.end(), known.keys.begin(), known.keys.end());
                continue;
            }
            // The word behind "*" names a table and not a key: "*catalog" becomes a key without a
            // name whose names are rows of catalog. The name is emptied because find() knows such
            // a key by that.
            if (isAny) {
                if (!key.name.empty()) key.names = {key.name};
                key.name.clear();
            }
            if (take(text, ':')) key.values = {word(text)};
            key.isNeeded = take(text, '!');
            // The later of these steps wins. "*" starts with Anything instead of Text, a name such
            // as "end_at" makes it a Time, and a written mark goes before both: "*chapters#" ends
            // as a whole number.
            if (isAny && key.values.empty()) key.kind = Anything;
            if (const char time = timeIn(key.name)) key.kind = time;
            for (const Kind& kind : kinds)
                if (take(text, kind.mark)) key.kind = kind.mark;
            key.isLoose = take(text, '~');
            const bool isList = take(text, '[');
            if (isList || take(text, '{')) {
                key.isList = isList;
                // The inner shape starts empty and then reads from the same view, not from a copy,
                // so that this loop goes on behind the inner bracket.
                key.inner.emplace_back("");
                key.inner.front().read(text);
                // "[]" leaves no keys. Without an inner shape checkKind() judges each entry by the
                // kind, so "ranks!#[]" is a list of whole numbers and not one of maps.
                if (key.inner.front().keys.empty()) key.inner.clear();
            }
            keys.push_back(std::move(key));
        }
    }
};

// In which line each value of a JSON text stands, in the order of its members.
struct Lines {
    int line;
    std::vector<Lines> inner;

    // Moves both references along, so that each inner value begins where the one before it ended.
    // It checks nothing itself and counts on a text that is valid JSON.
    Lines(const char*& at, int& now) {
        skip(at, now);
        line = now;
        if (*at == '"') {
            skipText(at);
            return;
        }
        if (*at != '{' && *at != '[') {
            while (*at && !strchr(",]} \t\r\n", *at)) ++at;
            return;
        }
        const bool isMap = *at++ == '{';
        // The skip in the head and in the step leaves at on a sign that isn't blank, which the
        // tests of the loop need.
        for (skip(at, now); *at && *at != '}' && *at != ']'; skip(at, now)) {
            if (*at == ',') {
                ++at;
                continue;
            }
            const int begin = now;
            if (isMap) {
                skipText(at);
                skip(at, now);
                ++at; // ":"
            }
            inner.emplace_back(at, now);
            if (isMap) inner.back().line = begin;
        }
        if (*at) ++at;
    }

private:
    static void skip(const char*& at, int& now) {
        // The test for the end has to come first: strchr also finds the closing null, and the loop
        // would run out of the text.
        for (; *at && strchr(" \t\r\n", *at); ++at) now += *at == '\n';
    }
    static void skipText(const char*& at) {
        // A backslash takes the next sign along, so \" doesn't end the text. The look at at[1]
        // keeps a backslash at the very end from stepping over the closing null.
        for (++at; *at && *at != '"'; ++at)
            if (*at == '\\' && at[1]) ++at;
        if (*at) ++at;
    }
};

class Checker {
public:
    Checker(fs::path file, const KnownRows& rows) : file_(std::move(file)), rows_(rows) {}

    void check() {
        const std::string text = textIn(file_);
        // Parsed before Lines goes over the text, since Lines relies on its being JSON.
        const Value all = jsonIn(file_);
        const char* at = text.c_str();
        int line = 1;
        const Lines lines(at, line);
        const std::string name = file_.stem();
        const auto shape = files.find(name);
        std::optional<Shape> known;
        // Stays without a shape if the file has no description, or if it is empty and may be.
        // visit() then asks for no keys, but still checks times, amounts, copies and the names
        // that a key tells by itself.
        if (shape != files.end() && !(all.empty() && std::ranges::count(mayBeEmpty, name)))
            known.emplace(shape->second);
        if (!all.isMap()) refuse(lines.line, "\"" + name + "\" needs a map, { }");
        visit(all, lines, known ? &*known : nullptr, name);
    }

private:
    void refuse(int line, const std::string& what) const {
        // The throw ends within attempt, so refuse() returns and its callers go on. Whoever must
        // not go on has to return by itself.
        attempt([&] { throw ContentError(file_, what, line); });
    }

    // Value and lines have to be of the same text, as the inner lines are found by position. A
    // list hands its own shape on to each entry, so a shape always describes a map; all other
    // values end here.
    void visit(const Value& value, const Lines& lines, const Shape* shape, const std::string& of) const {
        if (value.isList()) {
            for (const char* key : ownNames) checkCopies(value, lines, key);
            for (size_t i = 0; i < value.size(); ++i) visit(value[i], lines.inner.at(i), shape, of);
        }
        if (!value.isMap()) return;
        if (shape)
            for (const Shape::Key& key : shape->keys)
                if (key.isNeeded && !value.contains(key.name))
                    refuse(lines.line, "\"" + of + "\" needs \"" + key.name + "\"");
        if (shape && value.contains("area") && !value.contains("wave_id")) // who has a treasure
            refuse(lines.line, "\"" + of + "\" needs \"wave_id\" beside \"area\"");
        checkTimes(value, lines);
        size_t i = 0;
        for (auto [id, inner] : value.asMap()) {
            // Counted on first of all, before a continue below can skip it: otherwise each later
            // member would get the line of another.
            const Lines& own = lines.inner.at(i++);
            const std::string name = id.string();
            if (!std::ranges::count(belowZero, name)) checkAmounts(own, name, inner);
            if (const Value* type = value.find("type"); name == "bulk_guarantee_rarity" && type && type->isText() &&
                                                        std::ranges::count(withoutPromise, type->asText()))
                refuse(own.line, "\"" + name + "\": gachas of the type \"" + std::string(type->asText()) +
                                     "\" promise it and don't keep it: leave it out");
            const Shape::Key* key = shape ? shape->find(name) : nullptr;
            if (shape && !key) {
                std::vector<std::string_view> known;
                for (const Shape::Key& each : shape->keys) known.emplace_back(each.name);
                refuse(own.line, "nobody reads \"" + name + "\" of \"" + of + "\"" + base::nearestNames(name, known));
            }
            if (key && key->name.empty()) checkName(own.line, of, name, key->names);
            // A value of the wrong kind is left at that: neither its names nor what lies in it is
            // looked at, so one mistake isn't told again further down. Without a key from the
            // shape, only the name can tell the kind.
            if (key ? checkKind(own, name, inner, *key) : checkOne(own.line, name, inner, timeIn(name)))
                checkNames(own.line, name, inner, key ? key->values : KnownRows::Tables());
            else
                continue;
            visit(inner, own, key && !key->inner.empty() ? &key->inner.front() : nullptr, name);
        }
    }

    // Whether it is what its key needs.
    bool checkKind(const Lines& lines, const std::string& name, const Value& value, const Shape::Key& key) const {
        const auto refused = [&](const std::string& what) {
            refuse(lines.line, "\"" + name + "\" " + what);
            return false;
        };
        // A loose key such as "news_updated_at" can hold "+1d" as well as ["+1d"]; without
        // brackets it is judged as one entry would be.
        if (!key.isList || (key.isLoose && !value.isList())) return checkOne(lines.line, name, value, key.kind);
        if (!*key.isList) return value.isMap() || refused("needs a map, { }");
        if (!value.isList()) return refused("needs a list, [ ]");
        bool isRight = true;
        // Goes on behind a wrong entry, so that each is refused. &= always calls checkOne(), where
        // && would stop calling it after the first failure.
        for (size_t i = 0; i < value.size(); ++i)
            if (key.inner.empty())
                isRight &= checkOne(lines.inner.at(i).line, name, value[i], key.kind);
            else if (!value[i].isMap())
                isRight = refused("needs a list of maps, [{ }]");
        return isRight;
    }
    bool checkOne(int line, const std::string& name, const Value& value, char mark) const {
        const auto kind = std::ranges::find(kinds, mark, &Kind::mark);
        if (kind == std::end(kinds) || kind->fits(value)) return true;
        refuse(line, "\"" + name + "\" " + kind->isWrong);
        return false;
    }

    // Also the pairs of a festa's goods.
    void checkAmounts(const Lines& lines, const std::string& key, const Value& value) const {
        // The kind "#" only asks for a whole number, so -5 gets as far as this. Lists are followed
        // down to pairs such as ["gold", -5]; maps are left to visit(), which calls this for their
        // members.
        if (value.isNumber() && value.asDouble() < 0) refuse(lines.line, "\"" + key + "\" is below 0");
        if (value.isList())
            for (size_t i = 0; i < value.size(); ++i) checkAmounts(lines.inner.at(i), key, value[i]);
    }

    void checkCopies(const Value& list, const Lines& lines, std::string_view key) const {
        std::set<std::string> known;
        // Offers are gathered over all lists of the file, the other keys anew for each list. What
        // is compared is the JSON of the value, so 1 and "1" are two different names.
        auto& all = key == "exchange_id" ? offers_ : known;
        for (size_t i = 0; i < list.size(); ++i)
            if (const Value* name = list[i].isMap() ? list[i].find(key) : nullptr)
                if (const std::string text = base::writeJson(*name); !all.insert(text).second)
                    refuse(lines.inner.at(i).line,
                           "\"" + std::string(key) + "\": an entry above has " + text + ", too: write one of its own");
    }

    // What ends must have begun, and what comes back must have been away.
    void checkTimes(const Value& record, const Lines& lines) const {
        // Gives only spans written as a text. Times written as numbers stay out of the comparison,
        // as they don't count from the same moment.
        const auto timeOf = [&](std::string_view key) {
            const Value* time = record.find(key);
            return time && time->isText() ? base::spanOf(time->asText()) : std::nullopt;
        };
        const int64_t start = timeOf("start_at").value_or(0);
        const auto every = timeOf("every");
        size_t i = 0;
        for (auto [id, value] : record.asMap()) {
            const int line = lines.inner.at(i++).line;
            const std::string key = id.string();
            const auto end = key.ends_with("end_at") || key == "expire_at" ? timeOf(key) : std::nullopt;
            if (!end) continue;
            // The end has to lie behind the start and also behind 0: from "-3d" to "-1d" is in
            // order, but over already, since the later of -3 days and 0 is 0.
            if (*end <= std::max<int64_t>(start, 0))
                refuse(line, "\"" + key + "\" is no later than its start: it is never there");
            else if (every && *every < *end - start)
                refuse(line, "\"" + key + "\" is later than it comes back by \"every\": it is never over");
        }
    }

    void checkName(int line, const std::string& key, const std::string& name, const KnownRows::Tables& tables) const {
        // "none" passes whatever the table, and so does a name if hasAny() says no for its tables.
        if (name.empty())
            refuse(line, "\"" + key + "\" is empty");
        else if (name != "none" && rows_.hasAny(tables) && !rows_.has(tables, name))
            refuse(line, "\"" + key + "\": " + rows_.missing(tables, name));
    }

    void checkNames(int line, const std::string& key, const Value& value, KnownRows::Tables tables) const {
        if (value.isList())
            for (const Value& one : value.asList()) checkNames(line, key, one, tables);
        if (!value.isText()) return;
        // The tables that the shape gives go before those that the key's own name tells. They come
        // as a copy, since they are replaced here.
        if (const auto known = named.find(key); tables.empty() && known != named.end()) tables = known->second;
        if (!tables.empty()) checkName(line, key, std::string(value.asText()), tables);
    }

    const fs::path file_;
    const KnownRows& rows_;
    mutable std::set<std::string> offers_;
};

}

// Friends know her by it.
static void checkNumbers(const fs::path& file) {
    // emplace leaves the first resident of a number in place, so other->second is the name of
    // whoever had it before.
    std::map<int64_t, std::string> known;
    const Value all = jsonIn(file);
    for (const Value& resident : listOf(all, "residents"))
        if (const auto [other, isNew] = known.emplace(wholeOf(resident, "number"), textOf(resident, "name")); !isNew)
            refuseAt(file, "\"residents\"",
                     "\"" + textOf(resident, "name") + "\" has the number of \"" + other->second + "\"");
}

bool isServerFile(const std::string& name) { return files.contains(name); }

void checkServerFiles(const fs::path& content, const KnownRows& rows) {
    // Without this folder nothing is checked, and no file counts as missing either.
    if (!exists(content / "server")) return;
    // Each file has an attempt of its own, so one that can't be read doesn't keep the others from
    // being checked.
    for (const fs::path& file : base::entriesIn(content / "server"))
        if (file.extension() == ".json") attempt([&] { Checker(file, rows).check(); });
    if (const fs::path file = content / "server/residents.json"; exists(file)) attempt([&] { checkNumbers(file); });
    for (const auto& [name, shape] : files)
        if (const fs::path file = content / "server" / (name + ".json");
            !exists(file) && !std::ranges::count(mayBeEmpty, name))
            attempt([&] { throw ContentError(file, "is missing: the server asks it at each visit"); });
}

}
