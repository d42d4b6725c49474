#pragma once
#include <cstdint>

// How a skill came to a unit. The flags travel with it.
struct SkillInfoTypes {
    enum : uint8_t {
        None = 0,
        Begin = 1,
        End = 2,
        WithActiveSkill = 4,
        SetTarget = 8, // the command names units
        IsActiveSkill = 16,
        IsStageBuff = 32
    };
};
