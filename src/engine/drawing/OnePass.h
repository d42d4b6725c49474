#pragma once
#include <utility>

namespace engine {

// While one lives, materials draw only that pass of their shaders; -1 is all of them.
class OnePass {
public:
    explicit OnePass(int pass) : before_(std::exchange(now_, pass)) {}
    ~OnePass() { now_ = before_; }
    OnePass(const OnePass&) = delete;
    static bool leavesOut(int pass) { return now_ >= 0 && pass != now_; }

private:
    static inline int now_ = -1;
    int before_;
};

}
