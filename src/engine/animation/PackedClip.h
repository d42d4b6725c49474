#pragma once
#include "engine/Math.h"
#include "engine/animation/ClipData.h"
#include <memory>

namespace engine {

// The curves of a clip laid out for reading them every frame: all numbers of a value at once, one cubic piece between
// two keys. All who play the clip share it.
class PackedClip {
public:
    static std::shared_ptr<const PackedClip> of(const std::shared_ptr<const ClipData>& clip);
    explicit PackedClip(const ClipData& clip);

    // `piece` is where the track was read last; time mostly goes on from there.
    Vector4 evaluate(int track, float time, int& piece) const {
        const Four value = four(track, time, piece);
        return {value[0], value[1], value[2], value[3]};
    }

    using Four [[gnu::vector_size(16), gnu::aligned(4), gnu::may_alias]] = float;
    Four four(int track, float time, int& piece) const {
        const Track& from = tracks_[track];
        const float* begins = begins_.data() + from.first;
        int at = piece;
        if (time < begins[at] || time >= begins[at + 1]) [[unlikely]] {
            if (from.count == 0) {
                const Vector4 value = fromCurves(from, time);
                return Four{value.x, value.y, value.z, value.w};
            }
            piece = at = find(from, time);
        }
        const float t = time > begins[at] ? time - begins[at] : 0;
        const auto* p = reinterpret_cast<const Four*>(&pieces_[from.first + at]);
        return ((p[0] * t + p[1]) * t + p[2]) * t + p[3];
    }

private:
    struct Piece {
        Vector4 a, b, c, d; // ((a t + b) t + c) t + d, t since the piece's begin
    };
    struct Track {
        int first = 0, count = 0;          // pieces; none: read from the curves
        const ClipTrack* curves = nullptr; // lives as long as the clip
    };
    int find(const Track& track, float time) const;
    static Vector4 fromCurves(const Track& track, float time);

    std::vector<Track> tracks_;
    std::vector<float> begins_; // beside the pieces; behind each track's last one stands the end of time
    std::vector<Piece> pieces_;
};

}
