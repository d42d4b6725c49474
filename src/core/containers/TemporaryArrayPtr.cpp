/*
 * Lends out one static buffer, guarded by a flag alone; it is not wiped, so the last user's bytes
 * are still there.
 */
#include "core/containers/TemporaryArrayPtr.h"
#include "core/Diagnostics.h"

namespace Core::Memory {

void* TemporaryArrayPtr::getPtr(int size) {
    alignas(16) static char data_g[DATA_BYTE_LENGTH];
    if (size > DATA_BYTE_LENGTH || isUsed_g) {
        Diagnostics::Error::stop("");
        return nullptr;
    }
    isUsed_g = true;
    return data_g;
}

void TemporaryArrayPtr::free() {
    if (!isUsed_g) Diagnostics::Error::stop("");
    isUsed_g = false;
}

}
