#include "base/Log.h"
#include "tests/Errors.h"
#include <gtest/gtest.h>
#include <mutex>

namespace {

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

int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    base::LogListener listener([](const base::LogLine& line) {
        std::lock_guard guard(lock);
        if (line.type >= base::LogType::Error) errors.push_back(line.text);
    });
    testing::UnitTest::GetInstance()->listeners().Append(new Judge);
    return RUN_ALL_TESTS();
}
