#pragma once
#include "engine/Stream.h"
#include "engine/World.h"
#include <gtest/gtest.h>

// What the engine has called, in its order: tests write it down here and compare it as one text.
inline std::vector<std::string> calls;
inline std::string taken() {
    std::string all;
    for (auto& c : std::exchange(calls, {})) all += (all.empty() ? "" : " ") + c;
    return all;
}

template <class T>
engine::Subscription tell(const engine::Stream<T>& s) {
    return s.subscribe([](const T& v) { calls.push_back(std::to_string(v)); },
                       [](std::exception_ptr) { calls.push_back("error"); }, [] { calls.push_back("end"); });
}

class CallsTest : public testing::Test {
protected:
    CallsTest() { calls.clear(); }
    engine::World world;
};
