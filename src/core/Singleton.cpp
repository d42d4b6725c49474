#include "core/Singleton.h"
#include <stdexcept>

void detail::throwNullSingleton() { throw std::runtime_error("there is no instance"); }

// Nobody has a frame yet, so what is let go of ends with the next one.
void detail::releaseAtEndOfFrame(std::shared_ptr<void> instance) {
    static std::shared_ptr<void> last;
    std::swap(last, instance);
}
