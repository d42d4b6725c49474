#pragma once
#include <cstdint>

namespace Timer {

// Frames per second, measured over half seconds. `step` may be called more than once a frame.
class FPSCounter {
public:
    FPSCounter();
    void reset();
    void step();
    float Value() const { return fps_; }

private:
    int count_ = 0;
    int64_t lastFrame_ = 0;
    double prevTime_ = 0;
    float fps_ = 0;
};

}
