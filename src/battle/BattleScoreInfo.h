#pragma once
#include "base/OrderedMap.h"

// What a battle's points consist of.
class BattleScoreInfo {
public:
    float BattleTime = 0, AdditionalTime = 0; // seconds
    int MaxPoint = 0;
    int Point = 0; // the sum
    int DefeatPoint = 0, SupportPoint = 0;
    int MaxCombo = 0;
    int TimeBonusPoint = 0;
    int MaxHPBonusPoint = 0, HPBonusPoint = 0;
    base::OrderedMap<int, int> UnitsPoint; // by player slot, from 0; of an online battle once all have told theirs

    void clear() { *this = {}; }
};
