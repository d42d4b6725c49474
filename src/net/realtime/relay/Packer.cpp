#include "net/realtime/relay/Packer.h"
#include "base/NullReference.h"
#include "base/Text.h"
#include <algorithm>
#include <stdexcept>

namespace RTC::Protocol {

void Packer::resize(int size) {
    offset_ = 0;
    if (!buffer_ || buffer_->size() != static_cast<size_t>(size)) Buffer(std::make_shared<base::Bytes>(size));
}

const std::string& Packer::present(const std::optional<std::string>& text) {
    if (!text) throw base::NullReference("a text to be packed is missing");
    return *text;
}

void Packer::outOfRange() { throw std::out_of_range("a packer has come to the end of its bytes"); }

uint8_t* Packer::noRoom(size_t width) {
    if (!buffer_) throw base::NullReference("a packer has no bytes");
    if (offset_ < 0) outOfRange();
    static uint8_t nothing;
    return width == 0 && offset_ <= end_ ? &nothing : nullptr; // an empty array has no place to point at
}

void Packer::putStart(base::ByteView bytes) {
    if (Left() > 0) std::copy_n(bytes.data(), Left(), data_ + offset_);
    offset_ = std::max(offset_, end_);
    outOfRange();
}

void Packer::mend(std::string& value, std::string_view text) { value = base::toUtf8(base::toUtf16(text)); }

}
