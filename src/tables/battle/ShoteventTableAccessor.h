/*
 * Lays out shot events and reads them from two tables, playerShotEvent and enemyShotEvent, which
 * MergedTable puts behind one accessor. Callers use the same columns for the shots of players and
 * of enemies. One layout describes both tables, so a changed column name or type here affects
 * both.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// What a weapon fires at which moment of a shot command.
class ShoteventTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Byte getCommandType{this, "commandType"};
    Float getEventTiming{this, "eventTiming"};
    Byte getEventType{this, "eventType"};
    Byte getJustType{this, "justType"};
    Byte getVarId{this, "varId"};
    Text getEffectId{this, "effectId"};
    // Sounds are Ids here but Texts in the enemy effect table, though both use Names::Sound, so
    // code for one column type doesn't simply fit the other.
    Ids getSeIds{this, "seIds", Names::Sound};
    Texts getMotionIds{this, "motionIds"};
    Float getMotionSpeed{this, "motionSpeed"};
    // A column of its own beside the single motionSpeed; reading one doesn't take the other into
    // account.
    Floats getMotionSpeeds{this, "motionSpeeds"};
    Bool getMotionFirst{this, "motionFirst"};
    Float getStamina{this, "stamina"};
    Float getAttach{this, "attach"};
    Texts getNodes{this, "nodes"};
    Float getFreeze{this, "freeze"};
    Bool getForceFreeze{this, "forceFreeze"};
    Float getActionFreeze{this, "actionFreeze"};
    Byte getShotType{this, "shotType"};
    Byte getFixForward{this, "fixForward"};
    Float getInterval{this, "interval"};
    Float getCount{this, "count"};
    Byte getAxisType{this, "axisType"};
    Float getAngle{this, "angle"};
    Float getAngleEnd{this, "angleEnd"};
    // Offsets are lists of numbers and not vectors, so a reader picks out the components by index.
    Floats getBulletOffset{this, "bulletOffset"};
    Floats getNodeOffset{this, "nodeOffset"};
    Float getOwLimitAngle{this, "owLimitAngle"};
    Floats getRandomNodeOffset{this, "randomNodeOffset"};
    Byte getAttachLookTarget{this, "attachLookTarget"};
    Byte getBulletAngleType{this, "bulletAngleType"};
    Floats getBulletAngleParams{this, "bulletAngleParams"};
    Float getSkillPointRatio{this, "skillPointRatio"};
    Float getUseEnergy{this, "useEnergy"};
    Float getChargeTime{this, "chargeTime"};
    Bool getMoveEnd{this, "moveEnd"};
    Float getJustRange{this, "justRange"};
    Float getRecoilType{this, "recoilType"};
    Float getRecoilForce{this, "recoilForce"};
    Float getCancelTime{this, "cancelTime"};
    Float getPoolSize{this, "poolSize"};
    Floats getExtra{this, "extra"};
};

}

using ShoteventTableAccessor =
    MergedTable<MsgPackTable::ShoteventTableAccessorBase, "playerShotEvent", "enemyShotEvent">;
