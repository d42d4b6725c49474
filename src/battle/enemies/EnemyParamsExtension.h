#pragma once
#include "base/Hash.h"
#include <memory>
#include <string>

class BattleParamEn;
class EnemyParams;
class EnemyparameterTableAccessor;

// Makes enemies of their rows. A row with a `baseId` begins as that enemy and changes what it sets itself.
struct EnemyParamsExtension {
    // Throws for an id without a row.
    static std::shared_ptr<EnemyParams> convert(const EnemyparameterTableAccessor& table, const std::string& id);
    static std::shared_ptr<BattleParamEn> getBattleParam(const EnemyparameterTableAccessor& table, base::Hash row);
    static void getMaxHPAndRisingHPRecursion(const EnemyparameterTableAccessor& table, base::Hash row, float& maxHp,
                                             float& risHp);
};
