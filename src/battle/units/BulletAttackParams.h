#pragma once
#include "battle/units/AttributeValues.h"
#include <vector>

struct EnemyAttackParams;
struct UnitAttackParams;
struct WeaponAttackParams;
enum class AttackParamType : int;
enum class WeaponPart : int;
namespace UnitCtrl::Skill {
class SkillBuffParams;
}

// The attack of the moment in which a bullet was fired.
struct BulletAttackParams {
    using SkillBuffParams = UnitCtrl::Skill::SkillBuffParams;

    // What the shot says itself.
    struct Shot {
        bool isShot = true; // false: a melee attack
        uint8_t attr1st = 0;
        float damageRatio = 1;
    };
    void copyParam(const BulletAttackParams* other);
    void setupBulletAttackParams(const Shot& shot, const UnitAttackParams& unit, const SkillBuffParams* buffs,
                                 float scale);
    void setupBulletAttackParams(const Shot& shot, const UnitAttackParams& unit, const WeaponAttackParams& weapon,
                                 const SkillBuffParams* buffs);
    void setupBulletAttackParams(const Shot& shot, const EnemyAttackParams& enemy, uint8_t attr2nd,
                                 const SkillBuffParams* buffs);
    void addingBuffParam(const SkillBuffParams* buffs, bool isShot);
    static float getBaseSPpoint(WeaponPart part, const SkillBuffParams* buffs, float defaultPoint);
    static bool attackParamSwitch(AttackParamType type, bool defaultFlag); // true: ranged

    float atk = 0;
    uint8_t attr1st = 0;
    AttributeValues attr2nd;
    float ratio = 1; // the shot's own factor
    uint8_t weaponType = 0;
    float skillPoint = 0; // that a hit brings
    float finallyDamagePct = 0;
    std::vector<float> finallyAttributeDamagePct; // by attribute
    float finallyDamageAdd = 0;
};
