/*
 * Moves numbers and texts in and out of a shared byte array of fixed size. Writes go through put
 * and reads through take, and both claim their bytes from room, which checks the bounds and moves
 * the position.
 */
#include "net/realtime/Packer.h"
#include "base/NullReference.h"
#include "base/Text.h"
#include <algorithm>
#include <bit>
#include <stdexcept>

namespace RTC::Protocol {

void Packer::resize(int size) {
    offset_ = 0;
    // A new array is made instead of resizing the old one, so copies that share it keep theirs.
    if (!buffer_ || buffer_->size() != static_cast<size_t>(size)) buffer_ = std::make_shared<base::Bytes>(size);
}

const std::string& Packer::present(const std::optional<std::string>& text) {
    if (!text) throw base::NullReference("a text to be packed is missing");
    return *text;
}

void Packer::outOfRange() { throw std::out_of_range("a packer has come to the end of its bytes"); }

uint8_t* Packer::room(int width) {
    if (!buffer_) throw base::NullReference("a packer has no bytes");
    if (offset_ < 0) outOfRange();
    // The position stays put here, so the caller can still use what is left.
    if (Left() < width) return nullptr;
    uint8_t* at = buffer_->data() + offset_;
    offset_ += width;
    return at;
}

void Packer::put(uint64_t value, int width) {
    if (uint8_t* at = room(width)) {
        // Fills from the last byte: 0x0102 puts 02 at index 1, then 01 at index 0.
        for (int i = width; i-- > 0; value >>= 8) at[i] = static_cast<uint8_t>(value);
        return;
    }
    // With 2 bytes left for a 4-byte value, its two highest bytes are written before the
    // exception.
    for (; Left() > 0; --width) *room(1) = static_cast<uint8_t>(value >> 8 * (width - 1)); // what fits is written
    outOfRange();
}

uint64_t Packer::take(int width) {
    const uint8_t* at = room(width);
    if (!at) outOfRange();
    uint64_t value = 0;
    for (int i = 0; i < width; ++i) value = value << 8 | at[i];
    return value;
}

void Packer::write(float value) { write(std::bit_cast<uint32_t>(value)); }
void Packer::write(double value) { write(std::bit_cast<uint64_t>(value)); }
float Packer::read_float() { return std::bit_cast<float>(read_uint()); }
double Packer::read_double() { return std::bit_cast<double>(read_ulong()); }

void Packer::write(std::string_view value) {
    if (value.size() > 0xFFFF) return;
    write(static_cast<uint16_t>(value.size()));
    // The length is already written when the text turns out not to fit.
    if (uint8_t* at = room(static_cast<int>(value.size())))
        std::ranges::copy(value, at);
    else
        for (char c : value) put(static_cast<uint8_t>(c), 1); // until the end is reached
}

std::string Packer::read_string() {
    int size = read_ushort();
    const uint8_t* at = room(size);
    if (!at) outOfRange();
    return base::toUtf8(base::toUtf16({reinterpret_cast<const char*>(at), static_cast<size_t>(size)}));
}

}
