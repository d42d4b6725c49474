// Whether stages name what is there. A battle would begin all the same, and stand still or never end.
#include "base/Json.h"
#include "base/Nearest.h"
#include "packer/Assets.h"
#include "packer/Check.h"
#include "packer/References.h"
#include "tables/TableContent.h"
#include <algorithm>
#include <set>

namespace packer {

namespace fs = std::filesystem;
using base::Value;

namespace {

using Names = std::set<std::string, std::less<>>;

const Names conditions{"waitStartSignal",  "waitScriptSignal",        "destroyAll",  "destroyGroup",  "destroyLegion",
                       "destrotLegionFix", "destroyLegionRandomBoss", "startCreate", "setRandomBoss", "setStartParam",
                       "setStartMapFx"};
const Names decisions{"randomBoss", "enableAuraSky", "defeatAddRateBoss", "manualVcolony", "autoVColony"};
const Names waitForGroups{"waitStartSignal", "destroyAll", "destroyGroup", "startCreate"}; // in their "triggerGroup"
const Names ends{"setVColonyRate", "addVColonyRate", "disableAuraSky"};

constexpr const char* stageTables[] = {"stage_data_story", "stage_data_update", "stage_data_update_ev_sgl",
                                       "stage_data_update_ev_mlt", "stage_data_frontier"};

class Stages {
public:
    explicit Stages(const fs::path& content) : tables_(content / "tables"), rewards_(content / "server/rewards.json") {
        for (const auto& entry : fs::recursive_directory_iterator(content / "bundles/scriptAssets"))
            if (entry.path().extension() == ".txt") scripts_.insert(entry.path().stem());
        for (const auto& entry : fs::recursive_directory_iterator(content / "bundles/battleAssets"))
            if (entry.path().extension() == ".template") templates_.insert(entry.path().stem());
        for (const auto& entry : fs::directory_iterator(tables_ / "Wave_Data")) waves_.insert(entry.path().stem());
        for (auto [list, table] :
             {std::pair{&maps_, "map"}, std::pair{&music_, "music"}, std::pair{&enemies_, "enemyParameter"}})
            for (auto [id, row] : TableContent::rowsOf(tables_, table).asMap()) list->insert(id.string());
    }

    void check() const {
        for (const char* table : stageTables)
            for (auto [id, row] : TableContent::rowsOf(tables_, table).asMap()) checkStage(table, id.string(), row);
        for (const std::string& wave : waves_) checkWave(wave);
        checkTreasures();
    }

private:
    void checkStage(const std::string& table, const std::string& id, const Value& row) const {
        const Value* areas = row.find("areaNum");
        const size_t count = areas ? size_t(std::max<int64_t>(areas->asInt64(), 0)) : 0;
        for (auto [name, cell] : row.asMap())
            if (cell.isList() && name.string() != "additional" && cell.asList().size() < count)
                attempt([&] {
                    throw cellError(tables_, table, id, name.string(),
                                    "has " + std::to_string(cell.asList().size()) + " entries for " +
                                        std::to_string(count) + " areas");
                });
        for (const char* column : {"map", "wave", "scriptFiles", "stageTimeScore"})
            if (!row.find(column) && count > 0)
                tell(table, id, "areaNum", std::string("there is no \"") + column + "\"");
        need(table, id, row, "map", maps_, "map");
        need(table, id, row, "wave", waves_, "wave");
        need(table, id, row, "scriptFiles", scripts_, "script");
        need(table, id, row, "bgm", music_, "music");
        need(table, id, row, "resultBgm", music_, "music");
    }

    void checkWave(const std::string& wave) const {
        const Value rows = TableContent::rowsOf(tables_ / "Wave_Data", wave);
        for (auto [id, row] : rows.asMap()) {
            const std::string key = id.string();
            need(wave, key, row, "condition", conditions, "condition");
            need(wave, key, row, "decideFunc", decisions, "function");
            need(wave, key, row, "defeatFunc", ends, "function");
            need(wave, key, row, "enemy", enemies_, "enemy");
            need(wave, key, row, "bgmName", music_, "music");
            need(wave, key, row, "formation", templates_, "formation");
            need(wave, key, row, "spline", templates_, "path");
            const Value *cell = row.find("condition"), *triggers = row.find("triggerGroup");
            const std::string condition(cell ? cell->asText() : "");
            if (condition.empty()) tell(wave, key, "condition", "without a condition it never comes");
            bool hasZero = false;
            for (const Value& trigger : triggers ? triggers->asList() : std::span<const Value>()) {
                const auto group = int64_t(trigger.asDouble());
                hasZero |= group == 0;
                if (group > 0 && waitForGroups.contains(condition) && !rows.contains(std::to_string(group)))
                    tell(wave, key, "triggerGroup", "there is no group " + std::to_string(group));
            }
            if (condition == "setStartParam" && !hasZero) tell(wave, key, "condition", "a start needs the trigger 0");
        }
    }

    // Who has a treasure must come, or nobody sees it fall.
    void checkTreasures() const {
        if (!exists(rewards_)) return;
        const std::string text = textIn(rewards_);
        for (auto [id, stage] : base::readJson(text)["stages"].asMap())
            for (const Value& treasure : stage["treasures"].asList()) {
                const Value *area = treasure.find("area"), *wave = treasure.find("wave_id");
                if (!area && !wave) continue;
                const std::string group = wave ? std::to_string(wave->asInt64()) : "";
                if (area && wave && hasGroup(id.string(), area->asInt64(), group)) continue;
                attempt([&] {
                    throw ContentError(rewards_, "a treasure of \"" + id.string() + "\": there is no such group",
                                       TableContent::lineOf(text, "\"" + id.string() + "\""));
                });
            }
    }
    bool hasGroup(const std::string& stage, int64_t area, const std::string& group) const {
        return std::ranges::any_of(stageTables, [&](const char* table) {
            const Value rows = TableContent::rowsOf(tables_, table);
            const Value *row = rows.find(stage), *waves = row ? row->find("wave") : nullptr;
            return waves && area > 0 && area <= int64_t(waves->size()) &&
                   TableContent::rowsOf(tables_ / "Wave_Data", std::string((*waves)[size_t(area - 1)].asText()))
                       .contains(group);
        });
    }

    void need(const std::string& table, const std::string& id, const Value& row, const char* column, const Names& known,
              const char* kind) const {
        const Value* cell = row.find(column);
        if (!cell) return;
        for (const Value& each :
             cell->isList() ? std::vector(cell->asList().begin(), cell->asList().end()) : std::vector{*cell}) {
            const std::string name(each.asText());
            if (!name.empty() && name != "none" && !known.contains(name))
                tell(table, id, column,
                     std::string("there is no ") + kind + " \"" + name + "\"" + base::nearestNames(name, known));
        }
    }

    void tell(const std::string& table, const std::string& id, const char* column, const std::string& what) const {
        attempt([&] {
            throw cellError(waves_.contains(table) ? tables_ / "Wave_Data" : tables_, table, id, column, what);
        });
    }

    fs::path tables_, rewards_;
    Names scripts_, templates_, waves_, maps_, music_, enemies_;
};

}

void checkStages(const fs::path& content) { Stages(content).check(); }

}
