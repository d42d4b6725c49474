#pragma once
#include <memory>

namespace engine {

// Plays on the machine's sound device what the mixer mixes, as long as it lives. Without one the mixer goes on
// silently, and when it has gone, as where the desktop begins its sound server anew, the next one is taken.
class SoundOutput {
public:
    SoundOutput();
    ~SoundOutput();
    bool isOpen() const;
    void update(bool isPaused); // once a frame; what is heard stands still meanwhile

private:
    void open();
    void close();
    struct Device;
    std::unique_ptr<Device> device_;
};

}
