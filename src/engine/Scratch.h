#pragma once
#include <deque>
#include <vector>

namespace engine {

// A list for the length of a call, with memory that stays. Calls within that call have others. Main thread only.
template <class T>
class Scratch {
public:
    Scratch() {
        if (lists_g.size() == depth_g) lists_g.emplace_back();
        list_ = &lists_g[depth_g++];
    }
    ~Scratch() {
        list_->clear();
        --depth_g;
    }
    Scratch(const Scratch&) = delete;
    Scratch& operator=(const Scratch&) = delete;
    std::vector<T>& operator*() const { return *list_; }

private:
    static inline std::deque<std::vector<T>> lists_g;
    static inline size_t depth_g = 0;
    std::vector<T>* list_;
};

}
