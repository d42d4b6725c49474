/*
 * Runs the tests and makes logged errors count: a listener collects every line of level Error or
 * above, and at the end of each test Judge compares them with those announced through expectError.
 * An argument narrows the run to matching tests.
 */
#include "base/Crash.h"
#include "base/Log.h"
#include "engine/media/KnownLeaks.h"
#include "tests/Errors.h"
#include <gtest/gtest.h>
#include <mutex>

namespace {

// Guards both lists, which the log listener, expectError and Judge all change.
std::mutex lock;
std::vector<std::string> errors, expected;

class Judge : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override {
        std::lock_guard guard(lock);
        errors.clear();
        expected.clear();
    }
    void OnTestEnd(const testing::TestInfo&) override {
        std::lock_guard guard(lock);
        // Each announcement uses up one error, the first that contains its text. An error that
        // comes twice must be announced twice.
        for (auto& part : expected) {
            auto at =
                std::find_if(errors.begin(), errors.end(), [&](auto& e) { return e.find(part) != std::string::npos; });
            if (at == errors.end())
                ADD_FAILURE() << "This error never came: " << part;
            else
                errors.erase(at);
        }
        for (auto& error : errors) ADD_FAILURE() << "Nobody expected this error: " << error;
    }
};

}

void expectError(const std::string& part) {
    std::lock_guard guard(lock);
    expected.push_back(part);
}

// The tests that have the text in their name or their file's path below tests/, as GoogleTest wants them told.
std::string testsOf(const std::string& part) {
    std::string filter;
    const testing::UnitTest& all = *testing::UnitTest::GetInstance();
    for (int i = 0; i < all.total_test_suite_count(); i++) {
        const testing::TestSuite& suite = *all.GetTestSuite(i);
        for (int j = 0; j < suite.total_test_count(); j++) {
            const testing::TestInfo& test = *suite.GetTestInfo(j);
            const std::string name = std::string(suite.name()) + "." + test.name(), file = test.file();
            // For the file math/HashTest.cpp the text searched is like
            // "math/HashTest.cpp:CRC32.OfTextsAndSpans", so a folder, a file or a test name will
            // do.
            const std::string path = file.substr(file.rfind("tests/") + 6);
            if ((path + ":" + name).find(part) != name.npos) filter += name + ":";
        }
    }
    // "-*" excludes everything, so a PART that matches nothing runs no test instead of all.
    return filter.empty() ? "-*" : filter;
}

// unit [PART]: all tests, or those that PART names.
int main(int argc, char** argv) {
    // Comes first because it takes GoogleTest's own flags out of argv, which leaves PART at
    // argv[1].
    testing::InitGoogleTest(&argc, argv);
    if (argc > 1) testing::GTEST_FLAG(filter) = testsOf(argv[1]);
    base::LogListener listener([](const base::LogLine& line) {
        std::lock_guard guard(lock);
        if (line.type >= base::LogType::Error) errors.push_back(line.text);
    });
    // GoogleTest owns the listener from here on. It passes end events in reverse order, so
    // failures added by Judge come before the printer reports the test's result.
    testing::UnitTest::GetInstance()->listeners().Append(new Judge);
    base::tellCrashes("/dev/null"); // on stderr, also where ./test ends one that hangs
    return RUN_ALL_TESTS();
}
