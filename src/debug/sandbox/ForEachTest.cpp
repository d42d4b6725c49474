// Work for whoever measures frames: goes through containers of all kinds, by index and in order.
#include "base/OrderedMap.h"
#include "engine/Component.h"
#include <algorithm>

class ForEachTest : public engine::Component {
public:
    void started() override {
        list_.assign(ary_.begin(), ary_.end());
        listStr_.assign(aryStr_.begin(), aryStr_.end());
        for (int number : ary_) dic_.set(number, number);
        for (const std::string& text : aryStr_) dicStr_.set(text, text);
    }
    void eachUpdate() override {
        int sum = 0;
        for (size_t i = 0; i < ary_.size(); ++i) sum += ary_[i];
        for (int number : list_) sum += number;
        for (const auto& [key, number] : dic_) sum += number;
        ptrdiff_t ones = std::ranges::count(aryStr_, "1") + std::ranges::count(listStr_, "1");
        for (const auto& [key, text] : dicStr_) ones += text == "1";
        discarded_ = sum + ones;
    }

private:
    std::array<int, 10> ary_{0, 1, 2, 3, 4, 5, 6, 7, 8, 9};
    std::vector<int> list_;
    base::OrderedMap<int, int> dic_;
    std::array<std::string, 10> aryStr_{"0", "1", "2", "3", "4", "5", "6", "7", "8", "9"};
    std::vector<std::string> listStr_;
    base::OrderedMap<std::string, std::string> dicStr_;
    volatile ptrdiff_t discarded_ = 0; // or the compiler would leave all of it out
};

// What a component costs that does nothing.
class MemoryTest : public engine::Component {
public:
    void started() override {}
    void eachUpdate() override {}
};

COMPONENT(ForEachTest)
COMPONENT(MemoryTest)
