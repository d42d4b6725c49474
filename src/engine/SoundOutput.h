#pragma once
#include <memory>

namespace engine {

// Plays on the machine's sound device what the mixer mixes, as long as it lives. Without one the mixer goes on
// silently.
class SoundOutput {
public:
    SoundOutput();
    ~SoundOutput();
    bool isOpen() const;

private:
    struct Device;
    std::unique_ptr<Device> device_;
};

}
