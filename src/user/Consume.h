#pragma once
#include "base/Hash.h"

namespace WebApi::Decoder {
class CommonItemEffectType;
}

namespace UserData {

// An item that was used and still works.
struct Consume {
    enum class Effect {
        EFFECT_TYPE_NONE = 0,
        EFFECT_TYPE_PLAYER_EXP = 1,
        EFFECT_TYPE_UNIT_EXP = 2,
        EFFECT_TYPE_AFFECTION = 10,
        EFFECT_TYPE_ACTORESS = 11,
        EFFECT_TYPE_GOLD = 20,
        EFFECT_TYPE_ENERGY = 21,
        EFFECT_TYPE_CUBE = 22
    };

    explicit Consume(const WebApi::Decoder::CommonItemEffectType& data);
    Consume(base::Hash id, Effect effectType, float effectValue, int64_t endAt)
        : id(id), effectType(effectType), effectValue(effectValue), endAt(endAt) {}

    base::Hash id;
    Effect effectType;
    float effectValue;
    int64_t endAt;
};

}
