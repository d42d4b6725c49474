/*
 * Lays out the enemyParameter table and adds a small type for an enemy's weak attribute. The base
 * class holds the columns, and the accessor derived from TableFile puts two functions in front of
 * the getWeakAttr column. A lookup by hash gives a WeakAttr that compares with attributes of both
 * families, while a lookup by text key gives the raw byte. Both read the same column.
 */
#pragma once
#include "core/Attribute.h"
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Enemies: strength by level, resistances, looks and scores.
class EnemyparameterTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getBaseId{this, "baseId"};
    Text getModel{this, "model", Names::Bundle};
    Text getIcon{this, "icon"};
    Text getUdIcon{this, "udIcon"};
    Text getName{this, "name"};
    Text getDesc{this, "desc"};
    Text getLimitAttackName{this, "limitAttackName"};
    Float getCategory{this, "category"};
    Float getType{this, "type"};
    Byte getInvolveAttribute{this, "involveAttribute"};
    Float getMass{this, "mass"};
    Int getSmashScore{this, "smashScore"};
    Float getScoreTime{this, "scoreTime"};
    // Strength comes in pairs: hp, chargeHp, attack, attrAttack and defence each have a second
    // column with the prefix "rising".
    Float getHp{this, "hp"};
    Float getRisingHp{this, "risingHp"};
    Float getChargeHp{this, "chargeHp"};
    Float getRisingChargeHp{this, "risingChargeHp"};
    Float getSkillPointRatio{this, "skillPointRatio"};
    Float getAttack{this, "attack"};
    Float getRisingAttack{this, "risingAttack"};
    Byte getAttribute1st{this, "attribute1st"};
    Byte getAttribute2nd{this, "attribute2nd"};
    Float getAttrAttack{this, "attrAttack"};
    Float getRisingAttrAttack{this, "risingAttrAttack"};
    Float getCorrect{this, "correct"};
    Texts getShot{this, "shot", Names::Shot};
    Float getDefence{this, "defence"};
    Float getRisingDefence{this, "risingDefence"};
    Id getOverrideMaskId{this, "overrideMaskId"};
    Floats getRegistAry{this, "registAry"};
    Byte getWeakAttr{this, "weakAttr"};
    Texts getRegistIcons{this, "registIcons", Names::StatusIcon};
    Byte getLongWepResistType{this, "longWepResistType"};
    Float getLongWepResist{this, "longWepResist"};
    Byte getShortWepResistType{this, "shortWepResistType"};
    Float getShortWepResist{this, "shortWepResist"};
    Text getBadStatusResist{this, "badStatusResist", Names::StatusResist};
    Texts getActionSpawn{this, "actionSpawn"};
    Texts getActionLeave{this, "actionLeave"};
    Texts getActionMain{this, "actionMain"};
    Texts getActionPath{this, "actionPath"};
    Texts getLogic{this, "logic"};
    Texts getTargetNode{this, "targetNode"};
    Floats getTargetRadius{this, "targetRadius"};
    Texts getChildIds{this, "childIds"};
    Texts getChildNodes{this, "childNodes"};
    Float getLink{this, "link"};
    Float getChildChain{this, "childChain"};
    Float getSpawnLimit{this, "spawnLimit"};
    Text getEffectNode{this, "effectNode"};
    Float getShieldType{this, "shieldType"};
    Float getShieldAngle{this, "shieldAngle"};
    Float getCameraDist{this, "cameraDist"};
    Float getCameraStart{this, "cameraStart"};
    Float getCameraFix{this, "cameraFix"};
    Texts getDemoCameras{this, "demoCameras"};
    Id getBonusBuffId{this, "bonusBuffId", Names::BuffObject};
};

}

class EnemyparameterTableAccessor : public TableFile<MsgPackTable::EnemyparameterTableAccessorBase, "enemyParameter"> {
public:
    // The attribute that an enemy is weak to, as a byte: screens compare it with attributes of both families.
    struct WeakAttr {
        // One byte serves both attribute families, so the value alone doesn't tell which family it
        // came from; the overload of equal that is called decides how it is read.
        uint8_t rawData;

        // Nothing has to be a constant that fits into a byte, or the braces would reject it as a
        // narrowing conversion.
        static constexpr WeakAttr createAsEmpty() { return {Common::Attribute::Nothing}; }
        constexpr bool Empty() const { return rawData == Common::Attribute::Nothing; }
        // Compares the plain values, so an empty weakness equals a target whose value is that of
        // Nothing.
        constexpr bool equal(Common::Attribute::First tgt) const { return rawData == tgt; }
        constexpr bool equal(Common::Attribute::Second tgt) const {
            // A target of Nothing is ruled out first. Without this test an enemy with no weakness
            // would count as weak to an attack with no second attribute, since both sides would
            // hold Nothing.
            return tgt != Common::Attribute::Nothing && rawData == tgt;
        }
    };

    // Declaring a function of this name hides the column object of the base class, so both
    // overloads must reach it through Layout.
    WeakAttr getWeakAttr(base::Hash id) const { return {Layout::getWeakAttr(id)}; }
    uint8_t getWeakAttr(std::string_view key) const { return Layout::getWeakAttr(key); }
};
