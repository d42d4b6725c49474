/*
 * Holds what a unit brings to a fight: hit points, attack, defence, resistances and speed. It also
 * declares the arithmetic that turns an attack into damage. setup() comes first, and
 * calcFixedParams() then derives the fixed values, so these are out of date once a base value or a
 * buff changes until it runs again. An attack is weighed on the attacker's object with the
 * target's resistances passed in, while damage is worked out on the object of the unit that is
 * hit. The static methods take all they need as arguments.
 */
#pragma once
#include "battle/units/UnitAttackParams.h"
#include <unordered_map>
#include <utility>
#include <vector>

// Declarations are enough for these types, since they appear here only behind references, pointers
// and aliases. A member held by value would need the full header.
class BattleParamEn;
class UnitBase;
struct AdditionalInfo;
struct BulletAttackParams;
namespace UnitCtrl::Skill {
class SkillBuffParams;
}

// A unit's attack and defence, and what a hit does to it.
class UnitBattleParam : public std::enable_shared_from_this<UnitBattleParam> {
public:
    using AttackParamType = ::AttackParamType;
    using UnitAttackParams = ::UnitAttackParams;
    using EnemyAttackParams = ::EnemyAttackParams;
    using WeaponAttackParams = ::WeaponAttackParams;
    using WeaponAttackParamSet = ::WeaponAttackParamSet;
    using BattleParamEn = ::BattleParamEn;
    using BulletAttackParams = ::BulletAttackParams;

    // Takes a share of the damage of one type of weapon.
    struct WeaponTypeResist {
        enum class Category : uint8_t { Short, Long };
        // The result is optional, so callers have to handle the case in which no resistance comes
        // out of the three values.
        static std::optional<WeaponTypeResist> createWeaponTypeResist(bool isShort, uint8_t wepType, float resist);

        // Value-initialised to zero, which is Short. A default-made object is thus a resistance of
        // strength 0 to short weapon type 0, while an empty Resist is what stands for none.
        Category WepCategory{};
        uint8_t WepType = 0;
        float Resist = 0;
    };
    using Resist = std::optional<WeaponTypeResist>;

    // What a damage is made of: by attribute, by weapon type, 9999 for what comes last.
    struct DamageDetail {
        void Add(int key, float value);
        float Damage() const;
        const std::vector<std::pair<int, float>>& Detail() const { return details; }

        // A vector of pairs keeps the order of its entries and can hold a key twice, unlike a map.
        std::vector<std::pair<int, float>> details;
    };

    // buffParams has no initialiser below and yet must not be null, so the constructor has to fill
    // it, at a place where SkillBuffParams is fully defined.
    UnitBattleParam();
    ~UnitBattleParam();
    void setup(const ::BattleParamEn& params, int level);
    void calcFixedParams(); // what follows from base values and buffs, after these have changed

    // --- on the unit that is hit

    float calcDamage(const ::BulletAttackParams& attack, float bulletRatio, const AdditionalInfo& info) const;
    float calcExpectedDamage(const ::BulletAttackParams& attack,
                             const AdditionalInfo& info) const; // by chance, without resistances
    DamageDetail calcDamageDetail(const ::BulletAttackParams& attack) const;
    float getRegistTotalValue(const ::BulletAttackParams& attack) const;
    float getResistValue(uint8_t attribute) const { return attrResistList.get(attribute); }
    float calcWeaponTypeResistDamage(float baseDamage, uint8_t weaponType, const Resist& resist) const;

    // --- on the unit that attacks

    struct Availability {
        float ratio = 0; // below 0: the target resists; above: it is weak
        float baseDamage = 0, resistedDamage = 0;
    };
    Availability calcAttackAvailability(const UnitBase* unit, WeaponPart part, bool isSpecial,
                                        const AttributeValues& resistList, const Resist& wepResist) const;
    // attr1st comes back through the reference and getSecondAttackValue() takes it as input, so
    // ask for the first value before the second.
    float getFirstAttackValue(const UnitBase& unit, WeaponPart part, bool isSpecial, uint8_t& attr1st) const;
    float getSecondAttackValue(const UnitBase& unit, WeaponPart part, bool isSpecial, uint8_t attr1st,
                               const AttributeValues* resistList) const;

    // --- without a unit

    static float calcAttackAvailability(const ::BulletAttackParams* attack, const AttributeValues* resistList,
                                        const Resist& shortResist, const Resist& longResist);
    static float getSecondAttackValue(const ::BulletAttackParams& attack, const AttributeValues* resistList);
    static float calcSkillFinallyAttributeDamage(float baseDamage, uint8_t attribute, std::span<const float> given,
                                                 std::span<const float> received);
    static float getRandomRatio();
    static float calcDamage(float preDamage, float resistRatio, float randomRatio, float damageRatio);
    // Grows in a straight line: 1000 with a rising of 50 and 4 levels gives 1200. With 0 levels
    // hitPoint comes back unchanged, so levels counts steps above the base value.
    static float calcEnemyHitPoint(float hitPoint, float rising, int levels) {
        return hitPoint + rising * float(levels);
    }
    static float getWeaponTypeResistValue(float attack, uint8_t weaponType, const Resist& resist);
    // Nothing is clamped: 200 with a resist of 0.25 gives 150, 1 gives 0, above 1 the result turns
    // negative, and a resist of -0.5 raises it to 300.
    static float calcAvailabilityResistAttack(float base, float resist) { return base - base * resist; }
    static AttributeValues convertAttributeList(std::span<const int16_t> values);
    static std::vector<float> createAttackAttributeResistList(); // a 0 for each attribute
    static int getAttackAttributeNum();

    const ::UnitAttackParams& getAttackParams() const { return attackParams; }
    const ::EnemyAttackParams& getAttackParamsEn() const { return attackParamsEn; }
    const ::WeaponAttackParams* getWeaponParams(WeaponPart part) const { return weaponParams.get(part); } // null: none
    const std::unordered_map<int, float>& getBadStatusResistList() const { return badStatusResistList; }

    float maxHitPoint = 100, maxChargeHitPoint = 100;
    ::UnitAttackParams attackParams;
    ::EnemyAttackParams attackParamsEn;
    ::WeaponAttackParamSet weaponParams;
    float baseDefence = 0, fixedDefence = 0;
    // One optional per range, so a unit resists at most one short and one long weapon type at a
    // time.
    Resist ShortWepResist, LongWepResist;
    AttributeValues attrResistList; // 0.3 takes 30 % off
    float spDamageRatio = 1;        // of special attacks
    std::unordered_map<int, float> badStatusResistList;
    float baseMoveSpeed = 0, fixedMoveSpeed = 0;
    std::shared_ptr<UnitCtrl::Skill::SkillBuffParams> buffParams; // never null
    // Starts true, so a fresh object already counts as changed before any buff arrives.
    bool dirty = true;                                            // the buffs have changed
};
