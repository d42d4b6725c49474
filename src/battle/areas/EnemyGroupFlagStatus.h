#pragma once
#include <array>
#include <cstdint>

namespace RTC::Protocol {
class Packer;
}

// How far each enemy group of the area is: two bits for each, as the host sends them.
class EnemyGroupFlagStatus {
public:
    static constexpr int GroupMax = 256, WorkCount = 16, flagCount = 16; // groups, words, groups in a word
    using Words = std::array<int32_t, WorkCount>;

    // A group outside of 0 to 255 reads 0 and can't be set.
    int getStatus(int index) const;
    void setStatus(int index, int status);
    const Words& Flags() const { return flag_; }
    void clear() { flag_ = {}; }

    static int PackSize() { return WorkCount * 4; }
    void pack(RTC::Protocol::Packer& packer) const;
    void unpack(RTC::Protocol::Packer& packer);

private:
    Words flag_{};
};
