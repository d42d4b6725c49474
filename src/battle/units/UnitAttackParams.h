#pragma once
#include "battle/units/AttributeValues.h"
#include <array>
#include <memory>
#include <optional>
#include <span>

namespace UserData {
class Equip;
class LvData;
class Wep;
}

// Whether an attack counts as melee or ranged. Default: as the shot says.
enum class AttackParamType : int { Default, Short, Long };
enum class WeaponPart : int { Long, Short, Arm, Leg };

// A character's own attack.
struct UnitAttackParams {
    void setup(const UserData::LvData& lvData);

    float longAtk = 0, shortAtk = 0;
    AttackParamType attackParamType = AttackParamType::Default;
    AttributeValues longAttr, shortAttr;
};

struct EnemyAttackParams {
    float atk = 0, attrAtk = 0;
};

// What one of her four pieces adds.
struct WeaponAttackParams {
    void setup(WeaponPart part, const UserData::LvData& lvData);
    static AttackParamType getPartAttackParamType(WeaponPart part);

    WeaponPart place{};
    float longAtk = 0, shortAtk = 0;
    float skillPoint = 0;
    uint8_t weaponType = 0; // 0: none
    AttackParamType attackParamType = AttackParamType::Default;
    AttributeValues longAttr, shortAttr;
};

// Each part keeps what it got first.
struct WeaponAttackParamSet {
    using Part = WeaponPart;

    void setup(Part part, const WeaponAttackParams& params);
    void setup(Part part, const UserData::LvData& lvData);
    void setup(Part part, const UserData::Wep& weapon);
    void setup(Part part, const UserData::Equip& equip);
    const WeaponAttackParams* get(Part part) const {
        const auto& found = paramSet[size_t(part)];
        return found ? &*found : nullptr;
    }

    std::array<std::optional<WeaponAttackParams>, 4> paramSet;
};
