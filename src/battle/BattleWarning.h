#pragma once

// The sound while little time or few hit points are left.
class BattleWarning {
public:
    static inline bool debugHpWarningMuteEnable_g = false;

    void setup(float timeLimit, float timeLimitWarning, float hpRatio);
    bool update(float currentTime); // true: the time is over
    void reset();
    bool IsWarning() const { return isTimeWarning_ && seHandle_ != 0; } // because of the time

private:
    void volumeUpdate();

    float timeLimit_ = 36000, timeLimitWarning_ = 30, hpRatio_ = 0.25f;
    int seHandle_ = 0;
    bool isTimeWarning_ = false;
    float volumeCount_ = 0;
};
