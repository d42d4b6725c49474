/*
 * Typed columns that describe a bullet or melee hit box from its looks to its damage, served by
 * one accessor over `playerBulletParameter` and `enemyBulletParameter`. The groups of columns are
 * read independently, so any rule that links them is up to the caller.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Bullets and the hit boxes of melee attacks: looks, hits, damage and what they spawn.
class BulletparameterTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    SByte getUsage{this, "usage"};
    SByte getGroupId{this, "groupId"};
    SByte getContactAttack{this, "contactAttack"};
    Text getOverrideEffectSet{this, "overrideEffectSet"};
    Text getEffectId{this, "effectId", Names::Bundle};
    Text getMuzzleEffectId{this, "muzzleEffectId", Names::Bundle};
    Text getEndLifeTimeEffectId{this, "endLifeTimeEffectId", Names::Bundle};
    // Each of the effects for flight, muzzle, end of life and hit has a scale list of its own.
    Floats getEffectScale{this, "effectScale"};
    Floats getMuzzleEffectScale{this, "muzzleEffectScale"};
    Floats getEndLifeTimeEffectScale{this, "endLifeTimeEffectScale"};
    Float getCollisionRadius{this, "collisionRadius"};
    // A second radius in a column of its own, not a list with the first.
    Float getCollisionRadius2{this, "collisionRadius2"};
    Float getAngle{this, "angle"};
    Float getDamageRatio{this, "damageRatio"};
    Byte getKnockBackType{this, "knockBackType"};
    Float getKnockBackForce{this, "knockBackForce"};
    Float getBlowOutTime{this, "blowOutTime"};
    Float getBlowOutForce{this, "blowOutForce"};
    SByte getHitDelete{this, "hitDelete"};
    Float getHitDelay{this, "hitDelay"};
    Float getHitCountMax{this, "hitCountMax"};
    Text getHitEffectId{this, "hitEffectId", Names::Bundle};
    Floats getHitEffectScale{this, "hitEffectScale"};
    Ids getHitSeIds{this, "hitSeIds", Names::Sound};
    // A list, unlike the single numbers for knock-back and blow-out above.
    Floats getHitStop{this, "hitStop"};
    Float getSpDampRatio{this, "spDampRatio"};
    Float getSpDampResetTime{this, "spDampResetTime"};
    Int getEventType{this, "eventType"};
    SByte getEventDirType{this, "eventDirType"};
    // Read as text, while the sound beside it is an Id, so the two take different types in the
    // caller.
    Text getEventBulletId{this, "eventBulletId"};
    Id getEventBulletSeId{this, "eventBulletSeId"};
    Float getScaleEaseTime{this, "scaleEaseTime"};
    SByte getSkillEventType{this, "skillEventType"};
    Ids getSkillEventIds{this, "skillEventIds"};
    // The type is one byte, but value, start value and end value are float lists; their lengths
    // are not compared here.
    Byte getScaleEaseType{this, "scaleEaseType"};
    Floats getScaleEaseValue{this, "scaleEaseValue"};
    Floats getScaleEaseStartValue{this, "scaleEaseStartValue"};
    Floats getScaleEaseEndValue{this, "scaleEaseEndValue"};
    Floats getShakeParams{this, "shakeParams"};
    // Two single bytes, not a list, so a caller has to look at both attributes.
    Byte getAttribute1st{this, "attribute1st"};
    Byte getAttribute2nd{this, "attribute2nd"};
    Text getBadStatusWreak{this, "badStatusWreak"};
    SByte getSetoffType{this, "setoffType"};
    // A list next to a single type, as with shellEffectParams below; how many values a type needs
    // is not checked here.
    Floats getSetoffValues{this, "setoffValues"};
    SByte getSetoffDeleteType{this, "setoffDeleteType"};
    SByte getShellEffectType{this, "shellEffectType"};
    Floats getShellEffectParams{this, "shellEffectParams"};
    // The flight itself is not described in this table, only referred to by this id of the kind
    // Names::Flight.
    Id getBallisticsId{this, "ballisticsId", Names::Flight};
};

}

using BulletparameterTableAccessor =
    MergedTable<MsgPackTable::BulletparameterTableAccessorBase, "playerBulletParameter", "enemyBulletParameter">;
