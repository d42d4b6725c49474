#pragma once
#include "engine/Routine.h"

namespace engine {

// What is there once `test` says so: `co_await when([&] { return !clip->isLoading() || cancel; });`. It costs no frame
// if it is there already, and a routine that is stepped by hand waits for it, too.
inline std::shared_ptr<Waitable> when(std::function<bool()> test) {
    struct Answer final : Waitable {
        explicit Answer(std::function<bool()> given) : test(std::move(given)) {}
        bool isOver() override { return test(); }
        std::function<bool()> test;
    };
    return std::make_shared<Answer>(std::move(test));
}

}
