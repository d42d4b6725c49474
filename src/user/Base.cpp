/*
 * Wraps the packer versions of pack and unpack for callers with plain bytes; Size sets the
 * packer's size, so each override has to match what its pack writes.
 */
#include "user/Base.h"
#include "core/Diagnostics.h"

namespace UserData {

void Base::warnNotInitialized() { Diagnostics::Error::warn("non initialized data is accessed"); }

RTC::Protocol::ByteArray Base::pack() {
    RTC::Protocol::Packer packer(Size());
    return pack(packer);
}

void Base::unpack(const RTC::Protocol::ByteArray& buffer, int startOffset) {
    RTC::Protocol::Packer packer(buffer, startOffset);
    unpack(packer);
}

RTC::Protocol::ByteArray Base::pack(RTC::Protocol::Packer& packer) {
    checkInit();
    return packer.Buffer();
}

// Reads nothing and only marks the record as filled.
void Base::unpack(RTC::Protocol::Packer&) { isInitialized_ = true; }

}
