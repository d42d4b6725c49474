#pragma once
#include "base/EnumNames.h"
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

ENUM_NAMES(GearType, {"WS_RIF", 1001}, {"WS_BAZ", 1002}, {"WS_TWN", 1003}, {"WS_SNP", 1004}, {"WC_SWR", 2001},
           {"WC_HMR", 2002}, {"WC_SPR", 2003}, {"WC_DGR", 2004}, {"WC_CQC", 2005}, {"EA_ARM1", 3001}, {"EA_ARM2", 3002},
           {"EA_ARM3", 3003}, {"EL_LEG1", 4001}, {"EL_LEG2", 4002}, {"EL_LEG3", 4003})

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
