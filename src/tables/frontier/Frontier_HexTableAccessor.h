/*
 * Describes the hexes of one map and gives two of its integer columns enum types. The base class
 * holds the raw columns. The derived class takes the file name at construction, since maps do not
 * share a file, and puts functions in front of the two columns that read the raw number and cast
 * it. Code holding the derived class therefore gets enums, while the base still yields integers.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// The hexes of a map. Every map has its own file.
class Frontier_HexTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Int getX{this, "x"};
    Int getY{this, "y"};
    // Holds the numbers of HexType below, so a cell of 40 comes out of the derived class as
    // Scenario.
    Int getHexType{this, "hexType"};
    Int getTerminationHex{this, "terminationHex"};
    // A list, so a hex can name several others or none.
    Ids getPremiseHex{this, "premiseHex"};
    Bytes getRequireMapItems{this, "requireMapItems"};
    Bool getCanGiveUp{this, "canGiveUp"};
    Int getGiveUpCost{this, "giveUpCost"};
    // This list and unlockBuffs carry no name kind, whereas clearBuffs is marked as
    // Names::FrontierBuff.
    Ids getLockBuffs{this, "lockBuffs"};
    Ids getUnlockBuffs{this, "unlockBuffs"};
    Ids getClearBuffs{this, "clearBuffs", Names::FrontierBuff};
    Text getQuestId{this, "questId"};
    UShort getRecomLv{this, "recomLv"};
    // The four level and round offsets are signed, so a row can lower a value as well as raise it.
    Short getZakoLevelOffset{this, "zakoLevelOffset"};
    Short getBossLevelOffset{this, "bossLevelOffset"};
    Short getZakoRoundOffset{this, "zakoRoundOffset"};
    Short getBossRoundOffset{this, "bossRoundOffset"};
    Id getZakoAttr{this, "zakoAttr", Names::EnemyAttributes};
    Id getBossAttr{this, "bossAttr", Names::EnemyAttributes};
    UShort getSupportType{this, "supportType"};
    Text getBeforeScriptId{this, "beforeScriptId", Names::Script};
    Text getAfterScriptId{this, "afterScriptId", Names::Script};
    Text getScenario{this, "scenario", Names::Script};
    Id getHitokoeId{this, "hitokoeId", Names::Hitokoe};
    Bool getShowHitokoeAgain{this, "showHitokoeAgain"};
    Text getName{this, "name"};
    Text getDesc{this, "desc"};
    Id getMapId{this, "mapId"};
    Id getTips{this, "tips", Names::Tips};
    Float getSortPriority{this, "sortPriority"};
    Byte getTitleIndex{this, "titleIndex"};
    // The matching numbers stand in firstRewardCounts, and reading both by one index needs lists
    // of equal length.
    Ids getFirstRewardCatalogIds{this, "firstRewardCatalogIds", Names::Good};
    UInts getFirstRewardCounts{this, "firstRewardCounts"};
    Bytes getItemHintIndexes{this, "itemHintIndexes"};
    Int getOpenPlayerLv{this, "openPlayerLv"};
    Int getOpenPlayerMultiLv{this, "openPlayerMultiLv"};
    Id getPartId{this, "partId"};
    Id getChapterId{this, "chapterId"};
    Ids getBuff{this, "buff"};
};

}

class Frontier_HexTableAccessor : public MsgPackTable::Frontier_HexTableAccessorBase {
public:
    // These numbers are the ones stored in the table, so changing one breaks the match with
    // existing rows. The cast checks nothing: a number outside the list, such as 0, passes through
    // and equals no enumerator.
    enum class HexType : int32_t {
        Normal = 5,
        Enemy = 10,
        Boss = 20,
        Rare = 30,
        Scenario = 40,
        Bonus = 50,
        PowUpEne = 60,
        PowUpAct = 61,
        PowUpRwd = 62,
        PowDwnEne = 70,
        PowDwnAct = 71,
        PowDwnRwd = 72,
        Endless = 90
    };
    // None is 110 and not 0, so a test against zero does not detect it.
    enum class TermType : int32_t { None = 110, Start = 120, End = 130 };

    explicit Frontier_HexTableAccessor(const std::string& fileName) : Frontier_HexTableAccessorBase(fileName, false) {}

    // A hex without a row is of type 0.
    HexType getHexType(std::string_view key) const {
        // The base class must be named here, because the plain name would find this function again
        // and recurse without end.
        return static_cast<HexType>(Frontier_HexTableAccessorBase::getHexType(key));
    }
    HexType getHexType(base::Hash id) const {
        return static_cast<HexType>(Frontier_HexTableAccessorBase::getHexType(id));
    }
    // Declaring this name hides the base column, which is why both the text and the hash form are
    // written out.
    TermType getTerminationHex(std::string_view key) const {
        return static_cast<TermType>(Frontier_HexTableAccessorBase::getTerminationHex(key));
    }
    TermType getTerminationHex(base::Hash id) const {
        return static_cast<TermType>(Frontier_HexTableAccessorBase::getTerminationHex(id));
    }
};
