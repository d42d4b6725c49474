#pragma once
#include "battle/enemies/EnemyParams.h"
#include <array>

// What an enemy can do by its type alone.
struct EnemyTypeHelper {
    using Type = EnemyParams::Type;

    static bool isEnableAutoMotion(Type type);
    static bool isEnableStagger(Type type);
    static bool isEnableUnlockEffect(Type type);
    static bool isEnableDamageShake(Type type);
    static bool isBossBodyType(Type type);
    static bool isBossPartsType(Type type);
    static bool isBossType(Type type) { return isBossBodyType(type) || isBossPartsType(type); }
    static bool isBossBodyTypeWithoutHumanoid(Type type) { return isBossBodyType(type) && type != Type::Humanoid; }

    // Effects for appearing (its attribute's ending follows), a fatal hit, destruction and leaving. "": none.
    static const std::array<const char*, 4>& getCmnEffects(Type type); // throws for a number that is no type
};
