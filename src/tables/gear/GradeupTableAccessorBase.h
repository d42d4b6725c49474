#pragma once
#include "tables/TableColumns.h"
#include <map>

namespace MsgPackTable {

// What a grade-up of a character, a weapon or a piece of equipment gives, in percent for each.
class GradeupColumns : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    UInt getTargetGradeupType{this, "targetGradeupType"};
    Byte getTargetRarity{this, "targetRarity"};
    Byte getGradeupHp{this, "gradeupHp"};
    Byte getGradeupAtk{this, "gradeupAtk"};
    Byte getGradeupDef{this, "gradeupDef"};
    Byte getGradeupSpd{this, "gradeupSpd"};
    Int getGradeupLongAtk{this, "gradeupLongAtk"};
    Ints getGradeupLongAttr{this, "gradeupLongAttr"};
    Int getGradeupShortAtk{this, "gradeupShortAtk"};
    Ints getGradeupShortAttr{this, "gradeupShortAttr"};
};

}

// The lines of such a table by rarity and grade-up type. They are read once, and the table file is given back.
class GradeupTableAccessorBase {
public:
    struct Line {
        uint32_t upgType;
        int rarity;
        int hp, latk;
        std::vector<int> lattr; // by attribute
        int satk;
        std::vector<int> sattr;
        int def, spd;
    };

    explicit GradeupTableAccessorBase(const std::string& tableName);
    const Line* get(uint32_t type, int rarity) const; // null, and reported, where there is none
    const std::string& TableName() const { return tableName_; }

private:
    std::string tableName_;
    std::vector<std::map<uint32_t, Line>> lines_; // from rarity 1 on
};

template <TableName name>
class GradeupTable : public GradeupTableAccessorBase {
public:
    GradeupTable() : GradeupTableAccessorBase(name.text) {}
};
