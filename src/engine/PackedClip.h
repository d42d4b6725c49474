#pragma once
#include "engine/ClipData.h"
#include "engine/Math.h"
#include <memory>

namespace engine {

// The curves of a clip laid out for reading them every frame: all numbers of a value at once, one cubic piece between
// two keys. All who play the clip share it.
class PackedClip {
public:
    static std::shared_ptr<const PackedClip> of(const std::shared_ptr<const ClipData>& clip);
    explicit PackedClip(const ClipData& clip);

    // `piece` is where the track was read last; time mostly goes on from there.
    Vector4 evaluate(int track, float time, int& piece) const;

private:
    struct Piece {
        Vector4 a, b, c, d; // ((a t + b) t + c) t + d, t since the piece's begin
    };
    struct Track {
        int first = 0, count = 0;          // pieces; none: read from the curves
        const ClipTrack* curves = nullptr; // lives as long as the clip
    };
    std::vector<Track> tracks_;
    std::vector<float> begins_; // beside the pieces
    std::vector<Piece> pieces_;
};

}
