/*
 * Sorts enemies by category and type: the gimmick categories are compared here, while the
 * questions about types go to EnemyTypeHelper, the static ones with the type they are given and
 * the const ones with the record's own.
 */
#include "battle/enemies/EnemyParams.h"
#include "battle/enemies/EnemyTypeHelper.h"

EnemyParams::EnemyParams() = default;

// Everything but Enemy counts. A category added to the enumeration is no gimmick until it is named
// here.
bool EnemyParams::isGimmick(Category category) {
    return category == Category::CommonGimmick || category == Category::PlayerGimmick ||
           category == Category::EnemyGimmick;
}
bool EnemyParams::isBossType(Type type) { return EnemyTypeHelper::isBossType(type); }
bool EnemyParams::isBossBodyType(Type type) { return EnemyTypeHelper::isBossBodyType(type); }
bool EnemyParams::isBossBodyTypeNotHumanoid(Type type) { return EnemyTypeHelper::isBossBodyTypeWithoutHumanoid(type); }
bool EnemyParams::isBossPartsType(Type type) { return EnemyTypeHelper::isBossPartsType(type); }
bool EnemyParams::isAutoMotion() const { return EnemyTypeHelper::isEnableAutoMotion(type); }
bool EnemyParams::isEnableStagger() const { return EnemyTypeHelper::isEnableStagger(type); }
bool EnemyParams::isEnableUnlockEffect() const { return EnemyTypeHelper::isEnableUnlockEffect(type); }
bool EnemyParams::isEnableDamageShake() const { return EnemyTypeHelper::isEnableDamageShake(type); }
