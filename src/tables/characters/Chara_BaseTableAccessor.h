/*
 * Lays out the chara_base table, the row of fixed data behind each playable character. It covers
 * looks, skills, the limits of the stats, levels, grade-ups and default equipment. Columns that
 * refer to other data are mostly Id or Ids, whose values serve as hashes, while Text columns give
 * the string itself.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// The playable characters.
class Chara_BaseTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getName{this, "name"};
    Text getRoma{this, "roma"};
    Text getDesc{this, "desc"};
    Id getAnotherId{this, "anotherId"};
    Text getImage{this, "image", Names::Bundle};
    Text getIcon2{this, "icon2", Names::Bundle};
    Text getBattleIcon{this, "battleIcon", Names::Bundle};
    Text getMiniIcon{this, "miniIcon", Names::Bundle};
    Text getNamePlate{this, "namePlate", Names::Bundle};
    Text getSpLogo{this, "spLogo"};
    Id getActressId{this, "actressId", Names::Actress};
    Id getExActressId{this, "exActressId", Names::ExActress};
    Id getDefaultCostume{this, "defaultCostume"};
    // Three columns deal with special skills, each of another type: a Text, an Id and a list of
    // Ids.
    Text getSpSkillId{this, "spSkillId"};
    Id getDefaultSpSkillId{this, "defaultSpSkillId"};
    Ids getSpSkillIds{this, "spSkillIds", Names::Good};
    Text getAiType{this, "aiType"};
    Float getAiTime{this, "aiTime"};
    Floats getAiPos{this, "aiPos"};
    // The skills and their opening levels are two lists, linked by position alone.
    Texts getPassiveSkills{this, "passiveSkills"};
    UShorts getPassiveSkillsOpenLevel{this, "passiveSkillsOpenLevel"};
    // Most stats have a Min and a Max column; spDamageRatio is a single value without such a pair.
    Int getHpMin{this, "hpMin"};
    Int getHpMax{this, "hpMax"};
    Int getAtkMin{this, "atkMin"};
    Int getAtkMax{this, "atkMax"};
    Int getDefMin{this, "defMin"};
    Int getDefMax{this, "defMax"};
    Int getSpdMin{this, "spdMin"};
    Int getSpdMax{this, "spdMax"};
    Int getLongAtkMin{this, "longAtkMin"};
    Int getLongAtkMax{this, "longAtkMax"};
    Float getSpDamageRatio{this, "spDamageRatio"};
    // Attribute values are lists, in contrast to the single longAtkMin, and the short weapon
    // columns follow the same pattern.
    Ints getLongAttrMin{this, "longAttrMin"};
    Ints getLongAttrMax{this, "longAttrMax"};
    Int getShortAtkMin{this, "shortAtkMin"};
    Int getShortAtkMax{this, "shortAtkMax"};
    Ints getShortAttrMin{this, "shortAttrMin"};
    Ints getShortAttrMax{this, "shortAttrMax"};
    UShort getInitLv{this, "initLv"};
    UShort getMaxLv{this, "maxLv"};
    UInt getGradeupItem{this, "gradeupItem"};
    UShort getGradeupLimit{this, "gradeupLimit"};
    // Signed, while the limit before it is unsigned.
    Short getGradeupPowUpRate{this, "gradeupPowUpRate"};
    UShort getCostLimit{this, "costLimit"};
    Id getArmaSeriesId{this, "armaSeriesId", Names::ArmamentSeries};
    Id getArmaDefaultId{this, "armaDefaultId", Names::ArmamentDefault};
    Id getDefaultCombat{this, "defaultCombat"};
    Id getDefaultShooting{this, "defaultShooting"};
    Id getDefaultArm{this, "defaultArm"};
    Id getDefaultLeg{this, "defaultLeg"};
    Text getPreferenceId{this, "preferenceId"};
    Byte getGoodLWeapon{this, "goodLWeapon"};
    Byte getGoodSWeapon{this, "goodSWeapon"};
    Byte getGoodAttr{this, "goodAttr"};
    // Text, as Chara_Gradeup_BonusTableAccessor::get expects for its pattern name; an empty one
    // leads to the empty bonus there.
    Text getGradeupBonusPatternType{this, "gradeupBonusPatternType"};
};

}

using Chara_BaseTableAccessor = TableFile<MsgPackTable::Chara_BaseTableAccessorBase, "chara_base">;
