/*
 * Serves a row of borrowed buffers as one stream, shrinking each view as it is read.
 */
#include "assets/MultiBuffersStream.h"

namespace IO {

void MultiBuffersStream::append(base::ByteView buffer, size_t size) {
    // A size beyond the buffer is cut to its end, so `Length` counts only bytes that exist.
    buffers_.push_back(buffer.first(std::min(size, buffer.size())));
    size_ += buffers_.back().size();
}

void MultiBuffersStream::clear() {
    buffers_.clear();
    size_ = index_ = 0;
}

size_t MultiBuffersStream::Read(std::span<uint8_t> destination, size_t offset, size_t count) {
    size_t total = 0;
    offset = std::min(offset, destination.size());
    while (index_ < buffers_.size() && count > 0) {
        base::ByteView& rest = buffers_[index_];
        // With buffers of 3 and 5 bytes, a read of 4 takes 3 and then 1, and leaves 4 for the next
        // call.
        size_t copied = std::min({rest.size(), count, destination.size() - offset});
        std::copy_n(rest.begin(), copied, destination.begin() + ptrdiff_t(offset));
        rest = rest.subspan(copied);
        if (rest.empty()) index_++;
        // Either the destination is full, which would otherwise loop forever, or the buffer was
        // empty and has just been stepped over.
        if (copied == 0) break;
        total += copied;
        offset += copied;
        count -= copied;
    }
    return total;
}

}
