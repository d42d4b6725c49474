#pragma once
#include "engine/Random.h"
#include <utility>
#include <vector>

namespace Container {

class Statics {
public:
    // The one empty list of its type, for answers that are "nothing".
    template <class T>
    static const std::vector<T>& empAry() {
        static const std::vector<T> empty;
        return empty;
    }

    // Each step draws from the whole list, so not every order is equally likely.
    template <class T>
    static void shuffle(std::vector<T>& list) {
        for (T& element : list) std::swap(element, list[size_t(engine::Random::range(0, int(list.size())))]);
    }
};

}
