#pragma once
#include <functional>

namespace Defense {

// Nobody has built this mini game yet: it ends as soon as it begins.
struct Defense {
    static void create(std::function<void()> onFinish, std::function<void()>) { onFinish(); }
};

}
