#pragma once
#include <utility>

namespace Restart {

// While one is open, a page is being set up: a failed Web API call still answers it, with nothing, so that it comes to
// its end, and the restart dialog waits.
//
//     auto section = Restart::CriticalSection::enter();
class CriticalSection {
public:
    class Section {
    public:
        Section(Section&& other) noexcept : isDisposed_(std::exchange(other.isDisposed_, true)) {}
        Section& operator=(Section&& other) noexcept {
            std::swap(isDisposed_, other.isDisposed_);
            return *this;
        }
        ~Section() { dispose(); }
        void dispose() {
            if (!std::exchange(isDisposed_, true)) --refCount_g;
        }

    private:
        friend class CriticalSection;
        Section() { ++refCount_g; }
        bool isDisposed_ = false;
    };

    static Section enter() { return {}; }
    static bool IsInside() { return refCount_g != 0; }

private:
    static inline int refCount_g = 0;
};

}
