#pragma once
#include "engine/Ref.h"
#include <cstdint>
#include <vector>

namespace engine {
class Fields;
}

namespace Common::UI {

class CountUpButton;

// How many, from 1 up to a maximum: part of a window with two buttons, which count faster the longer they are held.
class StepCount {
public:
    void setup(int64_t most);
    void update(); // each frame
    int value() const { return step_; }
    int most() const { return maxStep_; }
    void fields(engine::Fields& f);

private:
    struct Accel {
        float time = 0; // seconds of holding
        int value = 1;
        void fields(engine::Fields& f);
    };
    engine::Ref<CountUpButton> dBtn_, uBtn_;
    std::vector<Accel> acceleration_;
    int step_ = 1, maxStep_ = 1, accel_ = 1;
    float accelTime_ = 0;
};

}
