#include "platform/AppPlugin.h"
#include "base/Codec.h"
#include "base/Deployment.h"

uint32_t Hvc::AppPlugin::uidCalc(int id, int word) {
    auto digest = base::sha256(base::bytesOf(base::Deployment::get().uidSecret + std::to_string(id)));
    const uint8_t* b = &digest[size_t(word) * 4];
    return uint32_t(b[0]) << 24 | uint32_t(b[1]) << 16 | uint32_t(b[2]) << 8 | b[3];
}
