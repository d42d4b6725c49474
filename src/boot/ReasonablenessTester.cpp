/*
 * Runs the device checks a caller asks for and tells which have passed. test() and
 * lackOfDiskSpace() both wrap onTest() in a stream; onTest() steps the routine of each check and
 * takes the last bool it yields as the verdict. The results are delivered together, after the last
 * check.
 */
#include "boot/ReasonablenessTester.h"
#include "app/AppInfo.h"
#include "base/Format.h"
#include "core/Singleton.h"
#include "engine/machine/Device.h"
#include "math/CRC32.h"
#include "tables/ErrorMessageTableAccessor.h"
#include <cmath>

using engine::Routine;

static engine::Stream<ReasonablenessTester::Results> results(ReasonablenessTester::TestCases testCases) {
    using Results = ReasonablenessTester::Results;
    return engine::Stream<Results>::fromRoutine([testCases](engine::Observer<Results> observer, engine::CancelFlag) {
        return ReasonablenessTester::onTest(observer, testCases);
    });
}

void ReasonablenessTester::test(TestCases testCases, std::function<void(const Results&)> callback) {
    results(std::move(testCases)).subscribe(std::move(callback));
}

engine::Stream<std::string> ReasonablenessTester::lackOfDiskSpace(int64_t bytes) {
    return results({{TestCase::LackOfDiskSpace, bytes}}).map([bytes](const Results& all) {
        // Only one case went in, so the front is its result.
        if (all.front().second) return std::string();
        // Rounded up to whole megabytes and at least 1: 1572864 bytes are 1.5 and shown as 2.
        const double megabytes = std::max(std::ceil(double(bytes) / (1 << 20)), 1.);
        return base::format(Singleton<ErrorMessageTableAccessor>::Instance()->getMessage("ERROR_MSG_LACK_OF_DISKSPACE"),
                            megabytes);
    });
}

Routine ReasonablenessTester::onTest(engine::Observer<Results> observer, TestCases testCases) {
    // Indexed by the enum's number, so the order must be that of TestCase.
    constexpr TestFuncType tests[] = {testLockOfDisk, testLackOfDiskSpace, testNetworkConnection};
    Results results;
    // This list sets the order of the results, whatever the order of the map. A case the caller
    // left out gives no result.
    for (TestCase testCase : {TestCase::LockOfDisk, TestCase::LackOfDiskSpace, TestCase::NetworkConnection}) {
        const base::Value* param = testCases.find(testCase);
        if (!param) continue;
        Routine check = tests[int(testCase)](*param);
        // A check that yields no bool counts as failed.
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
    // The value follows the clock, so it normally differs from the one stored before.
    co_yield AppInfo::saveInteger("test", int(PMath::CRC32::compute(now).value));
}

Routine ReasonablenessTester::testLackOfDiskSpace(base::Value param) {
    // A parameter that isn't an int64 fails, and so does free space that is exactly the number
    // asked for.
    co_yield param.is<int64_t>() && param.asInt64() < AppInfo::FreeDiskSpace();
}

Routine ReasonablenessTester::testNetworkConnection(base::Value) {
    co_yield engine::device().reachability() != engine::Device::Reachability::None;
}
