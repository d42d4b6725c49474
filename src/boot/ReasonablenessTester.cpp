#include "boot/ReasonablenessTester.h"
#include "app/AppInfo.h"
#include "engine/Device.h"
#include "math/CRC32.h"

using engine::Routine;

void ReasonablenessTester::test(TestCases testCases, std::function<void(const Results&)> callback) {
    engine::Stream<Results>::fromRoutine([testCases](engine::Observer<Results> observer, engine::CancelFlag) {
        return onTest(observer, testCases);
    }).subscribe(std::move(callback));
}

Routine ReasonablenessTester::onTest(engine::Observer<Results> observer, TestCases testCases) {
    constexpr TestFuncType tests[] = {testLockOfDisk, testLackOfDiskSpace, testNetworkConnection};
    Results results;
    for (TestCase testCase : {TestCase::LockOfDisk, TestCase::LackOfDiskSpace, TestCase::NetworkConnection}) {
        const base::Value* param = testCases.find(testCase);
        if (!param) continue;
        Routine check = tests[int(testCase)](*param);
        bool isPassed = false;
        while (check.step()) {
            if (const bool* said = check.value<bool>()) isPassed = *said;
            co_await engine::nextFrame();
        }
        results.emplace_back(testCase, isPassed);
    }
    observer.yield(results);
}

Routine ReasonablenessTester::testLockOfDisk(base::Value) {
    const std::string now = std::to_string(engine::device().now().clock);
    co_yield AppInfo::saveInteger("test", int(PMath::CRC32::compute(now).value));
}

Routine ReasonablenessTester::testLackOfDiskSpace(base::Value param) {
    co_yield param.is<int64_t>() && param.asInt64() < AppInfo::FreeDiskSpace();
}

Routine ReasonablenessTester::testNetworkConnection(base::Value) {
    co_yield engine::device().reachability() != engine::Device::Reachability::None;
}
