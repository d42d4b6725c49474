/*
 * Holds stage data in a form that outlives the tables it came from. The column class describes a
 * raw row; the accessor copies rows into Line and Area objects and keeps them in a map. Its
 * getters all go through get, then through read for a field or is for a gate, so a missing stage
 * is handled in one place. The small template at the end fixes the table name in the type.
 */
#pragma once
#include "tables/battle/EnemyparameterTableAccessor.h"

namespace MsgPackTable {

// Stages, area by area: element 0 of each array is the first area.
class Stage_Data_TableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    // Becomes Line::version, the number that the gates compare with their bounds.
    Int getClientVersion{this, "clientVersion"};
    Ids getAdditional{this, "additional"};
    Byte getStageType{this, "stageType"};
    SByte getHighDifficulty{this, "highDifficulty"};
    Bool getIsPractice{this, "isPractice"};
    SByte getStageStartDemoNum{this, "stageStartDemoNum"};
    SByte getStageDemoType{this, "stageDemoType"};
    SByte getAreaResultDemoNum{this, "areaResultDemoNum"};
    Text getCtalk_condition{this, "ctalk_condition", Names::Talks};
    Int getStageTimeScore{this, "stageTimeScore"};
    // Number of areas to build; the list columns below should have at least this many elements,
    // apart from bgm.
    Byte getAreaNum{this, "areaNum"};
    Bytes getMode{this, "mode"};
    Texts getScriptFiles{this, "scriptFiles"};
    Floats getConditionArgNum1{this, "conditionArgNum1"};
    Floats getConditionArgNum2{this, "conditionArgNum2"};
    Texts getConditionArgStr1{this, "conditionArgStr1"};
    Bytes getZakoLevel{this, "zakoLevel"};
    Bytes getBossLevel{this, "bossLevel"};
    Bytes getZakoRound{this, "zakoRound"};
    Bytes getBossRound{this, "bossRound"};
    // Given as hashes, unlike the script files and waves, which are text.
    Ids getMap{this, "map"};
    Texts getWave{this, "wave"};
    Bytes getWeakAttr{this, "weakAttr"};
    // May be shorter than areaNum: with 3 areas and 1 entry, areas 1 and 2 get no bgmId.
    Texts getBgm{this, "bgm"};
    Text getResultBgm{this, "resultBgm"};
};

}

// The stages of one file, or of all: a stage that two files hold is the earlier file's. The files are read at once and
// given back.
class Stage_Data_TableAccessor {
public:
    // Built by position in add, so a new or moved field needs the same change there.
    struct Area {
        uint8_t mode;
        std::string scriptFile;
        float conditionArgNum1, conditionArgNum2;
        std::string conditionArgStr1;
        uint8_t zakoLevel, bossLevel, zakoRound, bossRound;
        base::Hash map;
        std::string wave;
        EnemyparameterTableAccessor::WeakAttr weakAttr;
        // No value means that the list had no entry for this area; an entry with empty text still
        // counts as a value.
        std::optional<std::string> bgmId;
    };
    // Also filled by position in add. Wider than the columns in places: bytes from the table are
    // kept as int.
    struct Line {
        int version, stageType, highDifficulty;
        bool isPractice;
        int startDemoNum, stageDemoType, areaResultNum;
        std::string ctalkCondition;
        int stageTimeScore;
        // IsEnableTimeSaving and IsEnableChangeFadeMusic search this list.
        std::vector<base::Hash> addtional; // hashes of words that switch something
        std::vector<Area> areas;
        std::string resultBgm;

        // What this version of the game does with the stage.
        bool IsPlayable() const;
        // This gate and the two after it do not ask whether the stage is playable; check
        // IsPlayable separately.
        bool IsEnableTimeSaving() const;
        bool IsEnableChangeFadeMusic() const;
        bool ISEnableResetBossPosition() const;
    };

    // Without a name it reads all five stage tables, so prefer a named one when the source is
    // known. The work is done here, not at the first lookup.
    explicit Stage_Data_TableAccessor(const std::string& tableName = "");

    const Line* get(base::Hash hash) const; // null, with a warning, where there is none; in silence for 0
    // Ends in the hash lookup, so an unknown key is reported by its hash and not by its text.
    const Line* get(std::string_view key) const { return get(base::hashName(key)); }

    // Fields of the line, by key or hash; 0, false and "" for a stage that no file holds.
    int getVersion(const auto& id) const { return read(get(id), &Line::version); }
    // The argument's type picks the get overload, text or hash. A result of 0 can also be a stored
    // 0; call get and test for null to tell the two apart.
    int getStageType(const auto& id) const { return read(get(id), &Line::stageType); }
    int getHighDifficulty(const auto& id) const { return read(get(id), &Line::highDifficulty); }
    bool isPractice(const auto& id) const { return read(get(id), &Line::isPractice); }
    int getStageStartDemoNum(const auto& id) const { return read(get(id), &Line::startDemoNum); }
    int getStageDemoType(const auto& id) const { return read(get(id), &Line::stageDemoType); }
    int getAreaResultDemoNum(const auto& id) const { return read(get(id), &Line::areaResultNum); }
    int getStageTimeScore(const auto& id) const { return read(get(id), &Line::stageTimeScore); }
    std::string getResultBgm(const auto& id) const { return read(get(id), &Line::resultBgm); }
    // By key, a missing stage gives empty text, whereas the hash overload below gives no value, so
    // the two are not interchangeable.
    std::string getCtalk_condition(std::string_view key) const { return read(get(key), &Line::ctalkCondition); }
    std::optional<std::string> getCtalk_condition(base::Hash hash) const {
        const Line* line = get(hash);
        return line ? std::optional(line->ctalkCondition) : std::nullopt;
    }
    // Counts the areas built in add, which equals the areaNum column; an unknown stage gives 0.
    int getAreaNum(const auto& id) const { return static_cast<int>(read(get(id), &Line::areas).size()); }
    bool isPlayable(const auto& id) const { return is(get(id), &Line::IsPlayable); }
    bool isEnableTimeSaving(const auto& id) const { return is(get(id), &Line::IsEnableTimeSaving); }
    // Takes a hash only. The boss reset has no such shortcut and is asked through the Line from
    // get.
    bool isEnableChangeFadeMusic(base::Hash hash) const { return is(get(hash), &Line::IsEnableChangeFadeMusic); }

private:
    // Takes a pointer to the field, so one function serves every type. T() supplies the value for
    // a null line, and the result is a copy that does not depend on the map.
    template <class T>
    static T read(const Line* line, T Line::* field) {
        return line ? line->*field : T();
    }
    // A missing stage fails every gate, because the null test comes before the call.
    static bool is(const Line* line, bool (Line::*gate)() const) { return line && (line->*gate)(); }
    void add(const std::string& tableName);

    // Keyed by the hash of the stage id, one line for each, whichever table it came from.
    std::unordered_map<base::Hash, Line> datas_;
};

// Gives each table a type of its own that needs no constructor arguments; it adds no data or
// behaviour.
template <TableName name>
class Stage_Data_File : public Stage_Data_TableAccessor {
public:
    Stage_Data_File() : Stage_Data_TableAccessor(name.text) {}
};
using Stage_Data_StoryTableAccessor = Stage_Data_File<"stage_data_story">;
using Stage_Data_UpdateTableAccessor = Stage_Data_File<"stage_data_update">;
using Stage_Data_Update_Ev_SglTableAccessor = Stage_Data_File<"stage_data_update_ev_sgl">;
using Stage_Data_Update_Ev_MltTableAccessor = Stage_Data_File<"stage_data_update_ev_mlt">;
using Stage_Data_FrontierTableAccessor = Stage_Data_File<"stage_data_frontier">;
