/*
 * Derives four numbers from one SHA-256 digest of the deployment's secret followed by the id in
 * decimal: word 2, for instance, is bytes 8 to 11, highest byte first.
 */
#include "platform/AppPlugin.h"
#include "base/Codec.h"
#include "base/Deployment.h"

namespace Hvc::AppPlugin {

static uint32_t uidCalc(int id, size_t word) {
    auto digest = base::sha256(base::bytesOf(base::Deployment::get().uidSecret + std::to_string(id)));
    const uint8_t* b = &digest[word * 4];
    return uint32_t(b[0]) << 24 | uint32_t(b[1]) << 16 | uint32_t(b[2]) << 8 | b[3];
}

uint32_t uidCalc1(int id) { return uidCalc(id, 0); }
uint32_t uidCalc2(int id) { return uidCalc(id, 1); }
uint32_t uidCalc3(int id) { return uidCalc(id, 2); }
uint32_t uidCalc4(int id) { return uidCalc(id, 3); }

}
