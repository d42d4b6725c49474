#pragma once

enum class SupportState : int { Ready, EnterAnimation, Active };

struct SupportInfo {
    SupportState state{};
    int execLimit = 0; // calls left; below 0: no limit
    float activeRatio = 0, coolRatio = 0;
    float activeRestTime = 0;
};
