#pragma once
#include <cstddef>
#include <cstdint>

namespace engine {

// A sound as it is read, from its begin to its end. A frame is one sample of every channel.
class SoundStream {
public:
    virtual ~SoundStream() = default;
    virtual void seek(int64_t frame) = 0;
    virtual size_t read(int16_t* to, size_t frames) = 0; // fewer at the end, and where the data is damaged

    int channels() const { return channels_; } // one or two
    int rate() const { return rate_; }
    int64_t length() const { return length_; } // frames

protected:
    int channels_ = 0, rate_ = 0;
    int64_t length_ = 0;
};

}
