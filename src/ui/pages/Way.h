#pragma once
#include <functional>
#include <string>
#include <vector>

namespace Pages {

// Developers' buttons, which open what lies far from home. Each stands in its feature's own .cpp:
//
//     static const Pages::Way story{"Story", [] { … }};
struct Way {
    using All = std::vector<std::pair<std::string, std::function<void()>>>;

    Way(std::string name, std::function<void()> open);
    static All all(); // to all pages, then those that features have told
};

}
