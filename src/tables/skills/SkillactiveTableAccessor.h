/*
 * Lays out the columns of "skillActive" and adds a decoded view of one of them. The column getters
 * give the cells of a row by its key; paramDesc is wrapped as well, because its cell names a
 * message and isn't the description itself. Which form a caller gets depends on the type of the
 * key.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Skills that a button starts.
class SkillactiveTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getName{this, "name"};
    Text getDesc{this, "desc"};
    // Holds a message key, which getParamDesc(base::Hash) looks up; an empty one means that there
    // is no description.
    Text getParamDesc{this, "paramDesc"};
    Byte getRare{this, "rare"};
    Text getDetailCategoryName{this, "detailCategoryName"};
    Int getEffectCategory{this, "effectCategory"};
    Text getButtonIcon{this, "buttonIcon", Names::Bundle};
    Text getIcon{this, "icon", Names::Bundle};
    Text getSpLogo{this, "spLogo"};
    SByte getAttackType{this, "attackType"};
    Byte getAttribute1st{this, "attribute1st"};
    Byte getAttribute2nd{this, "attribute2nd"};
    // Shot, attack, combo and shield have a column each, so the layout itself doesn't keep a row
    // from filling more than one.
    Text getShotId{this, "shotId", Names::Shot};
    Text getAttackId{this, "attackId", Names::Blow};
    Text getComboId{this, "comboId", Names::Combo};
    Text getShieldId{this, "shieldId", Names::Shield};
    Float getEffectTime{this, "effectTime"};
    Float getNeedPoint{this, "needPoint"};
    Float getCoolTime{this, "coolTime"};
    // A Float here, while "skillPassive" declares its activateLimit as an Int.
    Float getActivateLimit{this, "activateLimit"};
    Float getFreezeTime{this, "freezeTime"};
    Float getInvincibleTime{this, "invincibleTime"};
    Int getExclusiveInvocation{this, "exclusiveInvocation"};
    // An Int despite its name, so a comparison with a Bool column needs care.
    Int getIsNolockActivate{this, "isNolockActivate"};
    UInt getSettingFlags{this, "settingFlags"};
    Text getEnterMotionId{this, "enterMotionId", Names::Motion};
    Float getLoopTime{this, "loopTime"};
    Text getEffSeId{this, "effSeId", Names::Sound};
    Text getEffTemplate{this, {"effTemplate", 0x1e7b51cf}, Names::Bundle};
    // The node lists from here to nodeEffectOut are separate columns whose lengths aren't compared
    // here; code that walks them with one index has to stop at the shortest.
    Texts getEffNodes{this, "effNodes"};
    Bools getNodeBaseRotations{this, "nodeBaseRotations"};
    Floats getNodeEffectScales{this, "nodeEffectScales"};
    Texts getNodeEffectIn{this, "nodeEffectIn"};
    Texts getNodeEffectLoop{this, "nodeEffectLoop"};
    Texts getNodeEffectOut{this, "nodeEffectOut"};
    // Keys as text, whereas "battle_buff_object" holds its passive skills as Ids.
    Texts getPassiveList{this, "passiveList", Names::PassiveSkill};
    // The camera columns are twenty separate members, not a list. A choice by number at run time
    // therefore needs its own mapping from number to getter.
    Text getLiveCamera1{this, "liveCamera1"};
    Text getLiveCamera2{this, "liveCamera2"};
    Text getLiveCamera3{this, "liveCamera3"};
    Text getLiveCamera4{this, "liveCamera4"};
    Text getLiveCamera5{this, "liveCamera5"};
    Text getLiveCamera6{this, "liveCamera6"};
    Text getLiveCamera7{this, "liveCamera7"};
    Text getLiveCamera8{this, "liveCamera8"};
    Text getLiveCamera9{this, "liveCamera9"};
    Text getLiveCamera10{this, "liveCamera10"};
    Text getLiveCamera11{this, "liveCamera11"};
    Text getLiveCamera12{this, "liveCamera12"};
    Text getLiveCamera13{this, "liveCamera13"};
    Text getLiveCamera14{this, "liveCamera14"};
    Text getLiveCamera15{this, "liveCamera15"};
    Text getLiveCamera16{this, "liveCamera16"};
    Text getLiveCamera17{this, "liveCamera17"};
    Text getLiveCamera18{this, "liveCamera18"};
    Text getLiveCamera19{this, "liveCamera19"};
    Text getLiveCamera20{this, "liveCamera20"};
    Text getNpcAI{this, "npcAI"};
};

}

class SkillactiveTableAccessor : public TableFile<MsgPackTable::SkillactiveTableAccessorBase, "skillActive"> {
public:
    // One point of a description. `name` comes from position 0 of a JSON element and `desc` from
    // position 1, and either is empty where the JSON has null.
    struct ParamDescElem {
        std::optional<std::string> name, desc; // `desc` is a pattern for the number of uses
    };

    // What a skill does, point by point. None where the table names no description; throws where the message that it
    // names is missing or has another form.
    std::optional<std::vector<ParamDescElem>> getParamDesc(base::Hash key) const;
    // Gives the undecoded message key, not the list. Without this overload the column couldn't be
    // read by its plain name, because the method above hides it.
    std::string getParamDesc(std::string_view key) const { return Layout::getParamDesc(key); }
};
