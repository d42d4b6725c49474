#pragma once
#include <array>
#include <span>
#include <vector>

namespace Common::Avatar {

// Estimates from a block of samples which vowel is spoken, and how far the mouth opens for it: the two lowest peaks of
// the voice's spectrum tell vowels apart.
class LipSyncCore {
public:
    enum Vowel { None = -1, A, I, U, E, O };

    std::array<int, 2>
    GetFormantIndices(std::span<float> input) const; // places in the spectrum, 0: none; changes the block
    static float GetVolume(std::span<const float> input);
    int GetVowel(std::span<const float> input) const;
    static float UpdateMouth(int vowel, float volume); // 0 to 1
    float getMouthRate(std::span<const float> input);

private:
    float df_ = 1; // between two places in the spectrum
};

}
