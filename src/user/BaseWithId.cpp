/*
 * Packs the id as four bytes ahead of anything that derived classes add.
 */
#include "user/BaseWithId.h"

namespace UserData {

RTC::Protocol::ByteArray BaseWithId::pack(RTC::Protocol::Packer& packer) {
    checkInit();
    packer.write(id_.value);
    return packer.Buffer();
}

void BaseWithId::unpack(RTC::Protocol::Packer& packer) {
    isInitialized_ = true;
    id_.value = packer.read_uint();
}

}
