/*
 * Copies stage tables into one map of lines keyed by hash, then answers which features a stage may
 * use. The constructor calls add for each table in turn; add turns the parallel list columns of a
 * row into a vector of areas. The gates at the end compare a line's version with fixed bounds and,
 * in two cases, look for a word in its list of additions.
 */
#include "tables/quest/Stage_Data_TableAccessor.h"
#include "app/Suppression.h"
#include "core/Diagnostics.h"

namespace {

// All four gates below test this bound, so a stage of version 22 is not playable and also loses
// time saving, music fading and the boss reset. Raise it together with the code that plays the
// newer stages.
constexpr int versionMax = 21; // of the stages that this game can play

// Compares hashes one by one; the lists hold no text to search.
bool has(const std::vector<base::Hash>& words, base::LiteralHash word) {
    return std::find(words.begin(), words.end(), word) != words.end();
}

}

Stage_Data_TableAccessor::Stage_Data_TableAccessor(const std::string& tableName) {
    // The order decides which table wins, since add keeps the first line stored under a key.
    std::vector<std::string> all{"stage_data_story", "stage_data_update", "stage_data_update_ev_sgl",
                                 "stage_data_update_ev_mlt", "stage_data_frontier"};
    for (const std::string& name : tableName.empty() ? all : std::vector{tableName}) add(name);
}

void Stage_Data_TableAccessor::add(const std::string& tableName) {
    // Local to this call: what is needed later has to be copied into datas_ before the table goes
    // away.
    MsgPackTable::Stage_Data_TableAccessorBase table(tableName, false);
    for (base::Hash key : table.HashKeys()) {
        auto mode = table.getMode(key), zakoLevel = table.getZakoLevel(key), bossLevel = table.getBossLevel(key),
             zakoRound = table.getZakoRound(key), bossRound = table.getBossRound(key),
             weakAttr = table.getWeakAttr(key);
        auto scriptFiles = table.getScriptFiles(key), conditionArgStr1 = table.getConditionArgStr1(key),
             wave = table.getWave(key), bgm = table.getBgm(key);
        auto conditionArgNum1 = table.getConditionArgNum1(key), conditionArgNum2 = table.getConditionArgNum2(key);
        auto map = table.getMap(key);

        std::vector<Area> areas;
        // areaNum sets how many areas are built, not the length of any list.
        for (int i = 0; i < table.getAreaNum(key); ++i) {
            // Filled by position, so this order must follow the fields of Area. Swapping two
            // neighbours of the same type, such as zakoLevel and bossLevel, would still compile.
            areas.push_back({mode[i],
                             scriptFiles[i],
                             conditionArgNum1[i],
                             conditionArgNum2[i],
                             conditionArgStr1[i],
                             zakoLevel[i],
                             bossLevel[i],
                             zakoRound[i],
                             bossRound[i],
                             map[i],
                             wave[i],
                             {weakAttr[i]},
                             i < bgm.Count() ? std::optional(bgm[i]) : std::nullopt});
        }
        // The shortest of the twelve lists that need an element for each area. bgm is left out
        // because it may be shorter; its missing areas get no value.
        int least = std::min({mode.Count(), scriptFiles.Count(), conditionArgNum1.Count(), conditionArgNum2.Count(),
                              conditionArgStr1.Count(), zakoLevel.Count(), bossLevel.Count(), zakoRound.Count(),
                              bossRound.Count(), map.Count(), wave.Count(), weakAttr.Count()});
        // With areaNum 3 and only 2 waves, least is 2 and a warning names the row. The line is
        // stored all the same.
        if (least < static_cast<int>(areas.size())) {
            Diagnostics::Error::warn(tableName + ": a column has too few areas: " + *table.getKeyFromHash(key));
        }
        // emplace does nothing when the key exists, so a stage in both the story and the update
        // table keeps its story line. The values follow the field order of Line, and areas is
        // moved last, after its size was used above.
        datas_.emplace(key, Line{table.getClientVersion(key), table.getStageType(key), table.getHighDifficulty(key),
                                 table.getIsPractice(key), table.getStageStartDemoNum(key), table.getStageDemoType(key),
                                 table.getAreaResultDemoNum(key), table.getCtalk_condition(key),
                                 table.getStageTimeScore(key), table.getAdditional(key).toArray(), std::move(areas),
                                 table.getResultBgm(key)});
    }
}

const Stage_Data_TableAccessor::Line* Stage_Data_TableAccessor::get(base::Hash hash) const {
    // Hash 0 stands for no stage, so it is not worth a warning.
    if (!hash.value) return nullptr;
    auto line = datas_.find(hash);
    // The map is filled only during construction, so the pointer stays good as long as the
    // accessor lives.
    if (line != datas_.end()) return &line->second;
    Diagnostics::Error::warn("invalid stage data hash: '" + std::to_string(hash.value) + "'");
    return nullptr;
}

bool Stage_Data_TableAccessor::Line::IsPlayable() const {
    // There is no lower bound, and the global switch can turn off play for every stage at once.
    return version <= versionMax && Common::Suppression::isEnablePlayStage_g;
}

bool Stage_Data_TableAccessor::Line::IsEnableTimeSaving() const {
    // On by default from version 3; the word in the stage's additions turns it off. The global
    // play switch is not consulted here.
    return version >= 3 && version <= versionMax && !has(addtional, "disableTimeSaving");
}

bool Stage_Data_TableAccessor::Line::IsEnableChangeFadeMusic() const {
    // Off by default: the stage needs both version 17 or later and the word. At version 16 the
    // word has no effect.
    return version >= 17 && version <= versionMax && has(addtional, "enableChangeFadeMusic");
}

bool Stage_Data_TableAccessor::Line::ISEnableResetBossPosition() const {
    // Depends on the version alone, so a stage of versions 15 to 21 cannot opt out by a word.
    return version >= 15 && version <= versionMax;
}
