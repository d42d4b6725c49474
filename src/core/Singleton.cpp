#include "core/Singleton.h"
#include "base/NullReference.h"

void detail::throwNullSingleton() { throw base::NullReference("there is no instance"); }

// Nobody has a frame yet, so what is let go of ends with the next one.
void detail::releaseAtEndOfFrame(std::shared_ptr<void> instance) {
    static std::shared_ptr<void> last;
    std::swap(last, instance);
}
