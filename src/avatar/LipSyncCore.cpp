/*
 * Turns a block of samples into a mouth opening from 0 to 1. getMouthRate sets the width of a
 * spectrum place, GetVowel picks the vowel by linear prediction on a copy, and GetVolume takes the
 * mean power of the untouched block, so the scaling in prepare doesn't reach the loudness.
 * UpdateMouth joins both.
 */
#include "avatar/LipSyncCore.h"
#include <algorithm>
#include <cmath>
#include <complex>
#include <numbers>

namespace Common::Avatar {

static constexpr int Order = 36; // of the model of the voice
static constexpr float Formants[][2] = {{853, 2183}, {416, 2656}, {423, 2078}, {550, 2053}, {696, 3660}};
static constexpr float Weights[] = {1, 0.5f, 1, 0.5f, 0.7f};
static constexpr float Silence = 0.00001f, Loud = 0.02736409f; // mean powers

static void prepare(std::span<float> x) {
    const int last = int(x.size()) - 1;
    for (int k = 1; k < last; ++k)
        x[size_t(k)] *= 0.54f - 0.46f * std::cos(2 * std::numbers::pi_v<float> * float(k) / float(last));
    x.front() = x.back() = 0;
    const auto [lowest, highest] = std::minmax_element(x.begin(), x.end());
    const float low = std::abs(std::min(*lowest, 0.f)), high = std::abs(std::max(*highest, 0.f));
    // Silence ends here, before a division by 0.
    if (low == high) return;
    for (float& sample : x) sample /= std::max(low, high);
}

std::array<int, 2> LipSyncCore::GetFormantIndices(std::span<float> x) const {
    const int count = int(x.size());
    prepare(x);
    std::array<float, Order + 1> r{}, a{}, e{};
    // The autocorrelation of the windowed block; r[0] is its energy.
    for (int j = 0; j <= Order; ++j)
        for (int k = 0; k + j < count; ++k) r[size_t(j)] += x[size_t(k)] * x[size_t(k + j)];
    a[0] = e[0] = 1;
    a[1] = -r[1] / r[0];
    e[1] = r[0] + r[1] * a[1];
    // Levinson-Durbin recursion: the coefficients of order k + 1 come from those of order k and
    // their mirror image, so `before` has to be a copy. e keeps the prediction error that remains
    // at each order.
    for (size_t k = 1; k < Order; ++k) {
        float lambda = 0;
        for (size_t j = 0; j <= k; ++j) lambda -= a[j] * r[k + 1 - j];
        const float share = lambda / e[k];
        const auto before = a;
        for (size_t m = 0; m <= k + 1; ++m) a[m] = (m <= k ? before[m] : 0) + share * (m ? before[k + 1 - m] : 0);
        e[k + 1] = (1 - share * share) * e[k];
    }
    std::vector<float> spectrum(x.size());
    for (int j = 0; j < count; ++j) {
        std::complex<float> above, below;
        for (int k = 0; k <= Order; ++k) {
            const auto turn = std::polar(1.f, -2 * std::numbers::pi_v<float> * float(j) * float(k) / float(count));
            above += e[size_t(Order - k)] * turn;
            below += a[size_t(Order - k)] * turn;
        }
        spectrum[size_t(j)] = std::abs(above) / std::abs(below);
    }
    std::array<int, 2> peaks{};
    size_t found = 0;
    // Goes upwards, so the lower peak comes first, and a peak that isn't found stays 0. Silence
    // makes r[0] 0 and the spectrum NaN; no comparison holds then, and both stay 0.
    for (size_t j = 1; j + 1 < spectrum.size() && found < 2; ++j)
        if (spectrum[j] > spectrum[j - 1] && spectrum[j] > spectrum[j + 1]) peaks[found++] = int(j);
    return peaks;
}

float LipSyncCore::GetVolume(std::span<const float> input) {
    float sum = 0;
    for (float sample : input) sum += sample * sample;
    return input.empty() ? 0 : sum / float(input.size());
}

int LipSyncCore::GetVowel(std::span<const float> input) const {
    if (input.empty()) return None;
    std::vector<float> copy(input.begin(), input.end());
    const auto peaks = GetFormantIndices(copy);
    int nearest = None;
    float least = std::numeric_limits<float>::max();
    for (int vowel = A; vowel <= O; ++vowel) {
        // Peaks at 18 and 47, with 46 to a place, are 828 and 2162, nearest to A's 853 and 2183.
        const float first = float(peaks[0]) * df_ - Formants[vowel][0],
                    second = float(peaks[1]) * df_ - Formants[vowel][1];
        const float away = first * first + second * second;
        if (away < least) least = away, nearest = vowel;
    }
    return nearest;
}

float LipSyncCore::UpdateMouth(int vowel, float volume) {
    return vowel < 0 || volume <= Silence ? 0 : std::min(volume / Loud, 1.f) * Weights[vowel];
}

float LipSyncCore::getMouthRate(std::span<const float> input) {
    df_ = 46;
    return input.empty() ? 0 : UpdateMouth(GetVowel(input), GetVolume(input));
}

}
