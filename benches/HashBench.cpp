/*
 * Times PMath::CRC32 against zlib's crc32 on the same 1,000 names; each side adds up its results
 * and gives the sum to bench::keep.
 */
#include "benches/Bench.h"
#include "math/CRC32.h"
#include <zlib.h>

BENCH(hash_crc) {
    std::vector<std::string> names; // as tables have them, 12 bytes long
    // The numbers run from 100,000 to 136,963, so they keep six digits after the six letters.
    for (int i = 0; i < 1000; ++i) names.push_back("column" + std::to_string(100'000 + i * 37));
    bench::compare("hash-crc",
                   [&] {
                       uint32_t sum = 0;
                       for (auto& name : names) sum += PMath::CRC32::compute(name).value;
                       bench::keep(sum);
                   },
                   {{"zlib", [&] {
                         uint32_t sum = 0;
                         for (auto& name : names) {
                             sum += static_cast<uint32_t>(
                                 crc32(0, reinterpret_cast<const Bytef*>(name.data()), static_cast<uInt>(name.size())));
                         }
                         bench::keep(sum);
                     }}});
}
