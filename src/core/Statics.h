#pragma once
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
};

}
