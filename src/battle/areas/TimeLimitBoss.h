#pragma once

// A boss that escapes when its time is over. Nobody sets a time yet.
class TimeLimitBoss {
public:
    void update(float delta);
    void onTimeUp();

    float LimitMax = 0, nowTime = 0; // seconds; left
    bool isEnable_ = false, isStarted_ = false;
};
