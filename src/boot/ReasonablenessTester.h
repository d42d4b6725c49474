#pragma once
#include "base/OrderedMap.h"
#include "base/Value.h"
#include "engine/Stream.h"

// Looks whether the device can do what comes next. Each check takes a frame; the results come in the order of the
// cases.
class ReasonablenessTester {
public:
    enum class TestCase {
        LockOfDisk,       // preferences can be written
        LackOfDiskSpace,  // more is free than the given number of bytes, an int64
        NetworkConnection // the network can be reached
    };
    using TestCases = base::OrderedMap<TestCase, base::Value>; // each with its parameter
    using Results = std::vector<std::pair<TestCase, bool>>;    // true: passed
    using TestFuncType = engine::Routine (*)(base::Value param);

    static void test(TestCases testCases, std::function<void(const Results&)> callback);
    static engine::Routine onTest(engine::Observer<Results> observer, TestCases testCases);

    // What to tell a player who hasn't room for so many bytes; "" where there is enough.
    static engine::Stream<std::string> lackOfDiskSpace(int64_t bytes);

    static engine::Routine testLockOfDisk(base::Value param);
    static engine::Routine testLackOfDiskSpace(base::Value param);
    static engine::Routine testNetworkConnection(base::Value param);
};
