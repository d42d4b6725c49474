/*
 * Keeps a two-bit status per group in an array of 32-bit words, and writes and reads these words
 * in the same order.
 */
#include "battle/areas/EnemyGroupFlagStatus.h"
#include "net/realtime/relay/Packer.h"

int EnemyGroupFlagStatus::getStatus(int index) const {
    if (index < 0 || index >= GroupMax) return 0;
    // Group 18 lies in word 1 (18 / 16) at bits 4 and 5 (2 * (18 % 16)).
    return static_cast<uint32_t>(flag_[size_t(index / flagCount)]) >> 2 * (index % flagCount) & 3;
}

void EnemyGroupFlagStatus::setStatus(int index, int status) {
    if (index < 0 || index >= GroupMax) return;
    const int bit = 2 * (index % flagCount);
    int32_t& word = flag_[size_t(index / flagCount)];
    // The old bits are cleared first, or 1 set over 2 would read 3. Of a status only the low two
    // bits count: 5 is stored as 1.
    word = static_cast<int32_t>((static_cast<uint32_t>(word) & ~(3u << bit)) | (static_cast<uint32_t>(status) & 3u)
                                                                                   << bit);
}

void EnemyGroupFlagStatus::pack(RTC::Protocol::Packer& packer) const {
    for (int32_t word : flag_) packer.write(word);
}

void EnemyGroupFlagStatus::unpack(RTC::Protocol::Packer& packer) {
    for (int32_t& word : flag_) packer.read(word);
}
