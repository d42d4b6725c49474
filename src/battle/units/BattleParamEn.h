/*
 * Holds an enemy's basic values, with a resistance entry for each attribute from the start.
 */
#pragma once
#include "battle/units/AttributeValues.h"

// An enemy's parameters at level 1, and what each further level adds.
class BattleParamEn {
public:
    BattleParamEn() {
        // Enters 0 to 11 in rising order, which fixes the order of later sums, and takes 12 of the
        // 16 places.
        for (uint8_t attribute = 0; attribute < 12; attribute++) attrResistList[attribute] = 0;
    }

    float maxHitPoint = 100, maxChargeHitPoint = 100;
    float baseAttack = 0, attrAttack = 0, baseDefence = 0;
    uint8_t shortWepResistType = 0, longWepResistType = 0;
    float shortWepResist = 0, longWepResist = 0;
    AttributeValues attrResistList;
    float risingHitPoint = 0, risingChargeHitPoint = 0, risingAttack = 0, risingAttrAttack = 0, risingDefence = 0;
};
