/*
 * Lays speech over all other sound, block by block. Two factors outlast the call, how far the rest
 * steps back and how far the whole is turned down; each block glides from their old values to the
 * new, so that blocks join without a step.
 */
#include "engine/sound/SoundBalance.h"
#include "engine/sound/SoundMixer.h"
#include <algorithm>
#include <cmath>

namespace engine {

static float loudest(std::span<const float> samples) {
    float most = 0;
    for (const float sample : samples) most = std::max(most, std::abs(sample));
    return most;
}

void SoundBalance::mix(std::span<float> others, std::span<const float> speech) {
    constexpr float Silence = 0.01f, StepsBack = 0.03f, Returns = 0.5f, Recovers = 1; // seconds
    const float seconds = float(others.size() / 2) / float(SoundMixer::Rate), count = float(others.size());

    const bool isSpoken = loudest(speech) > Silence;
    const float before = behind_, wanted = isSpoken ? Behind : 1;
    // By time constants, so the block's length hardly matters: 0.03 seconds of speech take it from
    // 1 to about 0.68.
    behind_ += (wanted - behind_) * (1 - std::exp(-seconds / (isSpoken ? StepsBack : Returns)));
    for (size_t i = 0; i < others.size(); ++i)
        others[i] = others[i] * Room * std::lerp(before, behind_, float(i) / count) + speech[i];

    // Turned down within a millisecond, and up again slowly: all of it keeps its shape.
    const float last = limit_, peak = loudest(others);
    // A peak of 1.94 gives 0.5 at once; without further peaks the way back to 1 takes half a
    // second.
    limit_ = std::min(std::min(1.f, last + seconds / Recovers), peak > Most ? Most / peak : 1);
    const float millisecond = float(SoundMixer::Rate) * 2 / 1000;
    for (size_t i = 0; i < others.size(); ++i)
        others[i] = std::clamp(others[i] * std::lerp(last, limit_, std::min(1.f, float(i) / millisecond)), -1.f, 1.f);
}

}
