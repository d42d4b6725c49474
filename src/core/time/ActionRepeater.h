#pragma once
#include <functional>
#include <vector>

namespace Sub {

// Runs through timed steps again and again, and tells each step's action how far it is, from 0 to 1.
class ActionRepeater {
public:
    struct Param {
        Param(float time, std::function<void(float rate)> action)
            : time(time < 0 ? 0 : time), action(std::move(action)) {}
        float time; // seconds
        std::function<void(float rate)> action;
    };

    ActionRepeater(int initCycle, std::vector<Param> actionParams)
        : isRunning_(initCycle > 0), cycleCnt_(initCycle), actionParams_(std::move(actionParams)) {}

    void update(float deltaT);
    void reset() { timeCnt_ = 0; }
    void addCycle(int addVal); // down to 0: the present cycle is still run to its end
    bool IsRunning() const { return isRunning_; }
    int RemainCycle() const { return cycleCnt_; }

private:
    bool isRunning_;
    float timeCnt_ = 0; // in this cycle
    int cycleCnt_;      // with this one
    std::vector<Param> actionParams_;
    size_t step_ = 0;
    float stepStart_ = 0;
};

}
