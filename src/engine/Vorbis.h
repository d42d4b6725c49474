#pragma once
#include "base/Bytes.h"
#include <memory>

namespace engine {

// Reads Ogg Vorbis from memory, which has to outlive it. A frame is one sample of every channel.
class Vorbis {
public:
    explicit Vorbis(base::ByteView ogg); // throws std::runtime_error for what is none
    Vorbis(Vorbis&&) noexcept;
    ~Vorbis();

    int channels() const { return channels_; }
    int rate() const { return rate_; }
    int64_t length() const { return length_; } // frames
    void seek(int64_t frame);
    size_t read(int16_t* to, size_t frames); // fewer at the end, and where the data is damaged

private:
    struct File;
    std::unique_ptr<File> file_;
    int channels_ = 0, rate_ = 0;
    int64_t length_ = 0;
};

}
