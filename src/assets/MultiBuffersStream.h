#pragma once
#include "base/Bytes.h"
#include <span>
#include <vector>

namespace IO {

// Reads buffers one after the other without copying them together. They must stay as they are meanwhile.
class MultiBuffersStream {
public:
    void append(base::ByteView buffer, size_t size);
    void clear();
    size_t Length() const { return size_; }

    // How many bytes were read; 0 is the end. An empty buffer ends a read, but not the next one.
    size_t Read(std::span<uint8_t> destination, size_t offset, size_t count);

private:
    std::vector<base::ByteView> buffers_; // what is left of each
    size_t size_ = 0, index_ = 0;
};

}
