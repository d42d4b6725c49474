#pragma once
#include <cstdint>

namespace Common {

// A weapon slot and a weapon type in one code: (part + PART_OFFSET) * PART_BASE + weapon type.
enum class GearType : int32_t {
    WS_RIF = 1001,
    WS_BAZ,
    WS_TWN,
    WS_SNP,
    WC_SWR = 2001,
    WC_HMR,
    WC_SPR,
    WC_DGR,
    WC_CQC,
    EA_ARM1 = 3001,
    EA_ARM2,
    EA_ARM3,
    EL_LEG1 = 4001,
    EL_LEG2,
    EL_LEG3,
};

// Parts are those of UnitBattleParam::WeaponAttackParamSet: long, short, arm, leg.
class GearTypeHelper {
public:
    static constexpr int PART_BASE = 1000;
    static constexpr int PART_OFFSET = 1;

    static constexpr GearType fromWeaponType(int part, int weaponType) {
        return GearType((part + PART_OFFSET) * PART_BASE + weaponType);
    }
    static constexpr int getPart(GearType type) { return int(type) / PART_BASE - PART_OFFSET; }
};

}
