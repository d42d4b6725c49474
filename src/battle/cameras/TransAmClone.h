#pragma once
#include "engine/Component.h"

enum class TransAmEffectType : int { Add, Noize, Alpha };

// An after-image of a character.
class TransAmClone : public engine::Component {
public:
    using EffectType = TransAmEffectType;
};
