#pragma once
#include <string>

enum class ShotEventType : int { None, Effect = 1, Bullet = 2, EffectSet = 9, BulletEffect = 15, EffectV2 = 16 };

// What happens at one moment of a shot.
struct ShotEvent {
    ShotEventType eventType{};
    std::string effectId;
};
