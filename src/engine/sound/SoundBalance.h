#pragma once
#include <span>

namespace engine {

// The last step of the mix: whoever speaks is understood, and nothing is cut off however much happens at once.
class SoundBalance {
public:
    static constexpr float Room = 0.6f;   // how loud all else is beside speech, so that a fight has room
    static constexpr float Behind = 0.5f; // as a share of that, while somebody speaks
    static constexpr float Most = 0.97f;

    // Stereo at SoundMixer::Rate; what both are together stands in `others` afterwards.
    void mix(std::span<float> others, std::span<const float> speech);

private:
    float behind_ = 1, limit_ = 1;
};

}
