/*
 * Compares a PackedClip with the curves it was made from, part by part, at times before, on,
 * between and after their keys. Asking twice for the same shared clip has to give the same packed
 * one.
 */
#include "engine/animation/PackedClip.h"
#include <cmath>
#include <gtest/gtest.h>

using namespace engine;

TEST(PackedClip, readsWhatItsCurvesSay) {
    ClipData clip;
    clip.length = 3;
    const Curve wave({{0, 1, 0, 2}, {1, 3, -1, 4}, {2.5f, -2, 0.5f, 0}}),
        other({{0, 5}, {1, 4, 0, INFINITY}, {2.5f, 0}});
    clip.tracks = {{.field = "a", .parts = {wave, Curve::constant(7), other, wave}},
                   {.field = "b", .parts = {wave, Curve::linear(0, 0, 3, 3)}}, // other key times
                   {.field = "c", .parts = {Curve()}}};
    const auto shared = std::make_shared<const ClipData>(clip);
    const auto packed = PackedClip::of(shared);
    EXPECT_EQ(PackedClip::of(shared), packed);
    // Each track has its own int, handed to evaluate() again for the next time. The times rise to
    // 9 and then fall back to 0.1, so what an earlier call found mustn't spoil a later one.
    int piece[3] = {};
    for (const float time : {-1.f, 0.f, 0.3f, 0.99f, 1.f, 2.4f, 2.5f, 9.f, 0.1f, 1.2f, 0.5f})
        for (int track = 0; track < 3; ++track) {
            const Vector4 value = packed->evaluate(track, time, piece[track]);
            for (size_t part = 0; part < clip.tracks[track].parts.size(); ++part)
                EXPECT_NEAR(value[int(part)], clip.tracks[track].parts[part].evaluate(time), 1e-5)
                    << "track " << track << ", part " << part << " at " << time;
        }
}
