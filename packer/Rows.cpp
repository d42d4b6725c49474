#include "packer/Rows.h"
#include "base/Json.h"
#include "packer/References.h"
#include "tables/MessageTableAccessor.h"
#include "tables/TableContent.h"
#include <regex>

namespace packer {

namespace fs = std::filesystem;
using base::Value;

namespace {

using Names = std::set<std::string, std::less<>>;

// A column whose name ends so, in whichever table, names rows of these tables. "bundles" and "scripts" are files.
struct Rule {
    std::vector<std::string> endings;
    std::vector<std::string> tables;
    bool isBeginning = false; // several rows have the name, each with a number behind it
};
const Rule rules[] = {
    {{"atalogId", "atalogIds", "materialIds", "remodelId"}, {"catalog", "skillPassive", "skillActive"}},
    {{"shotId", "shot"}, {"playerShotEvent", "enemyShotEvent"}, true},
    {{"otionId"}, {"mirel_state_list"}},
    {{"passiveSkills", "activeSkill"}, {"skillPassive", "skillActive"}},
    {{"ffectId"}, {"bundles", "playerBulletParameter", "enemyBulletParameter"}},
    {{"seIds", "SeIds"}, {"sound_effect"}},
    {{"ballisticsId"}, {"playerBallisticsParameter", "enemyBallisticsParameter"}},
    {{"questId"}, {"stages", "scripts"}},
};

// What the server's files name, by the last part of a key.
const std::map<std::string, std::vector<std::string>, std::less<>> serverKeys = {
    {"catalog_id", {"catalog"}},         {"material_id", {"catalog"}},     {"item_id", {"catalog"}},
    {"title_id", {"catalog"}},           {"memoca_id", {"catalog"}},       {"arbeit_project_id", {"catalog"}},
    {"unit_id", {"chara_base"}},         {"weapon_id", {"weapon_base"}},   {"equipment_id", {"equipment_base"}},
    {"costume_id", {"costume_base"}},    {"actress_id", {"actress"}},      {"banner_id", {"banner"}},
    {"gacha_group_id", {"gacha_group"}}, {"gexch_id", {"gacha_exchange"}}, {"event_login_id", {"event_login"}},
    {"count_down_id", {"count_down"}},
};

class Checker {
public:
    Checker(const fs::path& content, const std::set<std::string>& bundles)
        : content_(content), tables_(content / "tables") {
        known_["bundles"].insert(bundles.begin(), bundles.end());
        Names &scripts = known_["scripts"], &stages = known_["stages"];
        if (exists(content / "bundles/scriptAssets"))
            for (const auto& entry : fs::recursive_directory_iterator(content / "bundles/scriptAssets"))
                if (entry.path().extension() == ".txt") scripts.insert(entry.path().stem());
        for (const auto& entry : fs::recursive_directory_iterator(tables_)) {
            const std::string table = entry.path().stem();
            if (entry.path().extension() != ".json") continue;
            Value rows;
            try { // each file is read once: who has many tables packs them often
                const Value all = base::readJson(textIn(entry.path()));
                if (const Value* own = all.find(table); own && own->isMap()) rows = *own;
            } catch (const std::runtime_error&) { // told by who packs it
            }
            if (!rows.isMap()) continue;
            for (auto [id, row] : rows.asMap()) {
                known_[table].insert(id.string());
                if (table.starts_with("stage_data_")) stages.insert(id.string());
                if (const Value* stars = table == "catalog" ? row.find("rare") : nullptr)
                    stars_[id.string()] = stars->asInt64();
            }
            files_.emplace_back(table, std::move(rows));
        }
    }

    void checkTables() {
        for (const auto& [table, rows] : files_)
            for (auto [id, row] : rows.asMap()) {
                if (!row.isMap()) continue;
                for (auto [column, cell] : row.asMap())
                    for (const std::string& name : textsOf(cell)) checkCell(table, id.string(), column.string(), name);
                checkStars(table, id.string(), row);
            }
    }

    void checkServer() {
        if (!exists(content_ / "server")) return;
        for (const auto& entry : fs::directory_iterator(content_ / "server")) {
            file_ = entry.path();
            if (file_.extension() != ".json") continue;
            attempt([&] {
                text_ = textIn(file_);
                Value all;
                try {
                    all = base::readJson(text_);
                } catch (const std::runtime_error& error) {
                    throw ContentError(file_, error.what(), TableContent::lineOf(text_, error.what()));
                }
                if (file_.stem() == "rewards" && all.contains("stages"))
                    for (auto [stage, rewards] : all["stages"].asMap())
                        if (stage.string() != "others" && !known_["stages"].contains(stage.string()))
                            refuse(stage.string(), "no table of stages has \"" + stage.string() + "\"");
                visit(all);
            });
        }
    }

private:
    static std::vector<std::string> textsOf(const Value& cell) {
        std::vector<std::string> texts;
        for (const Value& one :
             cell.isList() ? std::vector(cell.asList().begin(), cell.asList().end()) : std::vector{cell})
            if (one.isText() && !one.asText().empty()) texts.emplace_back(one.asText());
        return texts;
    }

    const Names& rowsOf(const std::string& table) { return known_[table]; }
    bool isKnown(const std::vector<std::string>& tables, const std::string& name, bool isBeginning) {
        return std::ranges::any_of(tables, [&](const std::string& table) {
            const Names& rows = rowsOf(table);
            if (!isBeginning) return rows.contains(name);
            const auto next = rows.lower_bound(name + "_");
            return next != rows.end() && next->starts_with(name + "_");
        });
    }
    // A world for tests has some tables only.
    bool hasAny(const std::vector<std::string>& tables) {
        return std::ranges::any_of(tables, [&](const std::string& table) { return !rowsOf(table).empty(); });
    }

    static std::string joined(const std::vector<std::string>& tables) {
        std::string text;
        for (const std::string& table : tables) text += (text.empty() ? "" : " or ") + table;
        return text;
    }

    void checkCell(const std::string& table, const std::string& row, const std::string& column,
                   const std::string& name) {
        for (const Rule& rule : rules) {
            if (std::ranges::none_of(rule.endings, [&](const std::string& end) { return column.ends_with(end); }) ||
                !hasAny(rule.tables) || isKnown(rule.tables, name, rule.isBeginning))
                continue;
            attempt([&] {
                throw cellError(tables_, table, row, column,
                                "there is no \"" + name + (rule.isBeginning ? "_…" : "") + "\" in " +
                                    joined(rule.tables));
            });
        }
        for (const auto& route : MessageTableAccessor::tableFileNames())
            if (name.starts_with(route.prefix) && name.find(' ') == name.npos && !rowsOf(route.tableName).empty() &&
                !isKnown({route.tableName}, name, false))
                attempt([&] {
                    throw cellError(tables_, table, row, column,
                                    std::string(route.tableName) + " has no text \"" + name + "\"");
                });
    }

    // A prize is as rare as the page of odds says, and everywhere else.
    void checkStars(const std::string& table, const std::string& id, const Value& row) {
        constexpr int64_t byPickup = 10; // drawn by a weight of its own
        const Value *good = row.find("catalogId"), *rarity = row.find("rarity");
        const auto stars = good && rarity ? stars_.find(good->asText()) : stars_.end();
        if (stars == stars_.end() || rarity->asInt64() == byPickup || rarity->asInt64() == stars->second) return;
        attempt([&] {
            throw cellError(tables_, table, id, "rarity",
                            "\"" + stars->first + "\" has " + std::to_string(stars->second) + " stars in the catalog");
        });
    }

    void visit(const Value& value) {
        if (value.isList())
            for (const Value& one : value.asList()) visit(one);
        if (!value.isMap()) return;
        for (auto [key, inner] : value.asMap()) {
            visit(inner);
            for (const std::string& name : textsOf(inner)) checkServer(key.string(), name);
        }
    }
    void checkServer(const std::string& key, const std::string& name) {
        static const std::regex time(R"([+-]?\d+[smhd]|\d{4}-\d\d-\d\d.*)");
        if ((key == "every" || key.ends_with("_at")) && !std::regex_match(name, time))
            refuse(name, "\"" + key + "\" is no time, such as \"+7d\"");
        const auto tables = serverKeys.find(key);
        if (tables != serverKeys.end() && name != "none" && hasAny(tables->second) &&
            !isKnown(tables->second, name, false))
            refuse(name, "\"" + key + "\": there is no \"" + name + "\" in " + joined(tables->second));
    }
    void refuse(const std::string& name, const std::string& what) {
        const size_t place = std::min(text_.find("\"" + name + "\""), text_.size());
        attempt([&] {
            throw ContentError(file_, what, 1 + int(std::count(text_.begin(), text_.begin() + ptrdiff_t(place), '\n')));
        });
    }

    fs::path content_, tables_, file_;
    std::string text_;
    std::vector<std::pair<std::string, Value>> files_;
    std::map<std::string, Names, std::less<>> known_;
    std::map<std::string, int64_t, std::less<>> stars_; // of what the catalog has
};

}

void checkRows(const fs::path& content, const std::set<std::string>& bundles) {
    Checker checker(content, bundles);
    checker.checkTables();
    checker.checkServer();
}

}
