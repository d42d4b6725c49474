#include "packer/ServerFiles.h"
#include "base/Nearest.h"
#include "packer/Assets.h"
#include "packer/Check.h"
#include "packer/Proof.h"
#include <algorithm>
#include <cstring>
#include <regex>

namespace packer {

namespace fs = std::filesystem;
using base::Value;

namespace {

// The keys of each file, "!" behind those that must be there. "{" begins what stands in a map, "[" what stands in each
// entry of a list. Behind ":" stand the tables that have the names it holds; "*" is any key, or one of the tables
// behind it. What begins with a capital letter stands below.
const std::map<std::string, const char*> files = {
    {"arbeit",
     "projects!{*catalog{tasks![id:arbeit_task! minutes!] interim![Good] complete![Good]}} rewards!{*[Good]}"},
    {"bingo", "card:bingo_card! start_at end_at! every deeds!{*}"},
    {"exchange", "groups![group_id:item_exchange_group! start_at expire_at! every items![exchange_id! Good "
                 "material_id! cost_amount! remain_count daily is_unlock limit_type lock_message expire_at! "
                 "sort_priority]]"},
    {"festas", "*festa{start_at! distribution_end_at! end_at! every points:catalog! street chapters!{*chapters} "
               "sections{*sections{*catalog}} "
               "episodes!{*festa_scenario} gachas:gacha_group[] rewards[point! goods:catalog![]]}"},
    {"frontiers", "hours!{*frontier_map{*}} perfect!{count! gacha_point!} "
                  "events!{*frontier{part_id! start_at end_at! every banner_label}}"},
    {"gacha", "ranks![] headers![gacha_group_id! gacha_machine_id type! rank status! start_at end_at! every "
              "is_display_end_at message! possible_count! sort_priority news[] have_everything_for_prize "
              "bulk_guarantee_rarity is_for_festa discount{Lot} single{Lot} bulk{Lot}] "
              "exchange_headers![gexch_id! end_at! every sort_priority possible_count]"},
    {"home", "banners![banner_id! start_at end_at until every] news_updated_at radio[] "
             "announcements![id! target_id! message_id!]"},
    {"inbox", "presents![Good category! reason! message! expire_at open_at failed_reason]"},
    {"login", "events![event_login_id! event_id! start_at! end_at! every days![rewards![Good] feature_type]] "
              "count_down!{count_down_id! start_at count_end_at! every message to_inbox![Good]}"},
    {"quests", "begun!{*sections{*}} free:chapters![] talked_of:sections![] chapters{*chapters{Times}} "
               "sections{*sections{Times}} presets!{*sections[unit_id! level! costume_id]} "
               "supporters![is_npc profile! unit! weapons! equipments! support_reward!{Good}]"},
    {"residents", "residents![name! comment! level! multi_level! title_id! unit_id! unit_level minutes_ago lines![]]"},
    {"rewards", "level_up!{gold energy cube} stages!{others!{Stage} *stages{Stage}}"},
    {"service", "status{*} login{*} home{*}"},
    {"tutorial", "account!{*} gifts!{*tutorial_progress[catalog_id! amount]}"},
    {"unlocks", "*tutorial_progress:tutorial_flag[]"},
    {"words", "words![]"},
};
const std::map<std::string, const char*, std::less<>> parts = {
    {"Good", "catalog_id! amount!"},
    {"Lot", "lot_count! cost!{gem{Good} ticket{Good}}"},
    {"Times", "start_at expire_at every banner_label"},
    {"Stage", "basic_rewards{user_exp user_multi_exp unit_exp gold energy actress_point} "
              "treasures[Good treasure_type! area wave_id target] "
              "stage_missions[index! nobody_falls seconds fallen hits special_finish rewards![Good]]"},
};

// Names by the last part of their key, wherever it stands.
const std::map<std::string, KnownRows::Tables, std::less<>> named = {
    {"catalog_id", {"catalog"}},         {"material_id", {"catalog"}},     {"item_id", {"catalog"}},
    {"title_id", {"catalog"}},           {"memoca_id", {"catalog"}},       {"arbeit_project_id", {"catalog"}},
    {"unit_id", {"chara_base"}},         {"weapon_id", {"weapon_base"}},   {"equipment_id", {"equipment_base"}},
    {"costume_id", {"costume_base"}},    {"actress_id", {"actress"}},      {"banner_id", {"banner"}},
    {"gacha_group_id", {"gacha_group"}}, {"gexch_id", {"gacha_exchange"}}, {"event_login_id", {"event_login"}},
    {"count_down_id", {"count_down"}},
};

// All other numbers count something, and the server would fail over one below 0.
constexpr const char* belowZero[] = {"remain_count", "user_id"};

struct Shape {
    struct Key {
        std::string name;                // empty: any
        KnownRows::Tables names, values; // where the key itself, and what it holds, is a row
        bool isNeeded = false;
        std::optional<bool> isList; // none: either, or neither
        std::vector<Shape> inner;   // one at most, and none where a list holds no maps
    };
    std::vector<Key> keys;

    explicit Shape(std::string_view text) { read(text); }

    const Key* find(std::string_view name) const {
        const auto is = [&](std::string_view wanted) { return [=](const Key& key) { return key.name == wanted; }; };
        auto found = std::ranges::find_if(keys, is(name));
        if (found == keys.end()) found = std::ranges::find_if(keys, is(""));
        return found == keys.end() ? nullptr : &*found;
    }

private:
    static std::string word(std::string_view& text) {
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
        while (!text.empty() && !take(text, '}') && !take(text, ']')) {
            if (take(text, ' ')) continue;
            Key key;
            const bool isAny = take(text, '*');
            key.name = word(text);
            if (const auto part = parts.find(key.name); part != parts.end()) {
                const Shape known(part->second);
                keys.insert(keys.end(), known.keys.begin(), known.keys.end());
                continue;
            }
            if (isAny) {
                if (!key.name.empty()) key.names = {key.name};
                key.name.clear();
            }
            if (take(text, ':')) key.values = {word(text)};
            key.isNeeded = take(text, '!');
            const bool isList = take(text, '[');
            if (isList || take(text, '{')) {
                key.isList = isList;
                key.inner.emplace_back("");
                key.inner.front().read(text);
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
        for (; *at && strchr(" \t\r\n", *at); ++at) now += *at == '\n';
    }
    static void skipText(const char*& at) {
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
        const Value all = jsonIn(file_);
        const char* at = text.c_str();
        int line = 1;
        const Lines lines(at, line);
        const auto shape = files.find(file_.stem());
        std::optional<Shape> known;
        if (shape != files.end()) known.emplace(shape->second);
        visit(all, lines, known && all.isMap() && !all.empty() ? &*known : nullptr, file_.stem());
    }

private:
    void refuse(int line, const std::string& what) const {
        attempt([&] { throw ContentError(file_, what, line); });
    }

    void visit(const Value& value, const Lines& lines, const Shape* shape, const std::string& of) const {
        if (value.isList())
            for (size_t i = 0; i < value.size(); ++i) visit(value[i], lines.inner.at(i), shape, of);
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
            const Lines& own = lines.inner.at(i++);
            const std::string name = id.string();
            if (!std::ranges::count(belowZero, name)) checkAmounts(own, name, inner);
            const Shape::Key* key = shape ? shape->find(name) : nullptr;
            if (shape && !key) {
                std::vector<std::string_view> known;
                for (const Shape::Key& each : shape->keys) known.emplace_back(each.name);
                refuse(own.line, "nobody reads \"" + name + "\" of \"" + of + "\"" + base::nearestNames(name, known));
            }
            if (key && key->name.empty()) checkName(own.line, of, name, key->names);
            if (key && key->isList && !(*key->isList ? inner.isList() : inner.isMap())) {
                refuse(own.line, "\"" + name + "\" needs a " + (*key->isList ? "list, [ ]" : "map, { }"));
                continue;
            }
            checkTexts(own.line, name, inner, key ? key->values : KnownRows::Tables());
            visit(inner, own, key && !key->inner.empty() ? &key->inner.front() : nullptr, name);
        }
    }

    // Also the pairs of a festa's goods.
    void checkAmounts(const Lines& lines, const std::string& key, const Value& value) const {
        if (value.isNumber() && value.asDouble() < 0) refuse(lines.line, "\"" + key + "\" is below 0");
        if (value.isList())
            for (size_t i = 0; i < value.size(); ++i) checkAmounts(lines.inner.at(i), key, value[i]);
    }

    // What ends must have begun, and what comes back must have been away.
    void checkTimes(const Value& record, const Lines& lines) const {
        const auto timeOf = [&](std::string_view key) {
            const Value* time = record.find(key);
            return time && time->isText() ? spanOf(time->asText()) : std::nullopt;
        };
        const int64_t start = timeOf("start_at").value_or(0);
        const auto every = timeOf("every");
        size_t i = 0;
        for (auto [id, value] : record.asMap()) {
            const int line = lines.inner.at(i++).line;
            const std::string key = id.string();
            const auto end = key.ends_with("end_at") || key == "expire_at" ? timeOf(key) : std::nullopt;
            if (!end) continue;
            if (*end <= std::max<int64_t>(start, 0))
                refuse(line, "\"" + key + "\" is no later than its start: it is never there");
            else if (every && *every < *end - start)
                refuse(line, "\"" + key + "\" is later than it comes back by \"every\": it is never over");
        }
    }

    void checkName(int line, const std::string& key, const std::string& name, const KnownRows::Tables& tables) const {
        if (name != "none" && rows_.hasAny(tables) && !rows_.has(tables, name))
            refuse(line, "\"" + key + "\": " + rows_.missing(tables, name));
    }

    void checkTexts(int line, const std::string& key, const Value& value, KnownRows::Tables tables) const {
        if (value.isList())
            for (const Value& one : value.asList()) checkTexts(line, key, one, tables);
        if (!value.isText() || value.asText().empty()) return;
        const std::string text(value.asText());
        if ((key == "every" || key.ends_with("_at")) && !spanOf(text))
            refuse(line, "\"" + key + "\" is no time, such as \"+7d\"");
        if (const auto known = named.find(key); tables.empty() && known != named.end()) tables = known->second;
        if (!tables.empty()) checkName(line, key, text, tables);
    }

    const fs::path file_;
    const KnownRows& rows_;
};

}

std::optional<int64_t> spanOf(std::string_view time) {
    static const std::regex span(R"(([+-]\d+)([smhd]))");
    std::smatch found;
    const std::string text(time);
    if (!std::regex_match(text, found, span)) return {};
    const std::string unit = found[2];
    return std::stoll(found[1]) * (unit == "s" ? 1 : unit == "m" ? 60 : unit == "h" ? 3600 : 86400);
}

void checkServerFiles(const fs::path& content, const KnownRows& rows) {
    if (!exists(content / "server")) return;
    for (const auto& entry : fs::directory_iterator(content / "server"))
        if (entry.path().extension() == ".json") attempt([&] { Checker(entry.path(), rows).check(); });
}

}
