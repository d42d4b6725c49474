#include "engine/animation/PackedClip.h"
#include <algorithm>
#include <cmath>
#include <unordered_map>

namespace engine {

std::shared_ptr<const PackedClip> PackedClip::of(const std::shared_ptr<const ClipData>& clip) {
    struct Known {
        std::weak_ptr<const ClipData> clip;
        std::weak_ptr<const PackedClip> packed;
    };
    static std::unordered_map<const ClipData*, Known> known;
    static size_t enough = 64;
    Known& entry = known[clip.get()];
    if (entry.clip.lock() == clip)
        if (auto packed = entry.packed.lock()) return packed;
    auto packed = std::make_shared<const PackedClip>(*clip);
    entry = {clip, packed};
    if (known.size() > enough) {
        std::erase_if(known, [](const auto& each) { return each.second.packed.expired(); });
        enough = std::max<size_t>(64, known.size() * 2);
    }
    return packed;
}

PackedClip::PackedClip(const ClipData& clip) {
    for (const ClipTrack& from : clip.tracks) {
        Track& track = tracks_.emplace_back();
        track.curves = &from;
        // Pieces need the same key times in all curves; one that holds a value fits to all.
        const Curve* longest = &from.parts[0];
        for (const Curve& part : from.parts)
            if (part.count() > longest->count()) longest = &part;
        const auto fits = [&](const Curve& part) {
            if (part.preWrap == Curve::Wrap::Loop || part.preWrap == Curve::Wrap::PingPong) return false;
            if (part.postWrap == Curve::Wrap::Loop || part.postWrap == Curve::Wrap::PingPong) return false;
            return part.count() == 1 ||
                   std::equal(part.keys().begin(), part.keys().end(), longest->keys().begin(), longest->keys().end(),
                              [](const auto& a, const auto& b) { return a.time == b.time; });
        };
        track.first = int(pieces_.size());
        if (longest->count() == 0 || !std::all_of(from.parts.begin(), from.parts.end(), fits)) {
            begins_.insert(begins_.end(), 2, INFINITY); // never the time for a piece
            pieces_.resize(begins_.size());
            continue;
        }
        track.count = longest->count();
        for (int i = 0; i < track.count; ++i) {
            begins_.push_back((*longest)[i].time);
            Piece& piece = pieces_.emplace_back();
            const bool last = i + 1 == track.count;
            const float length = last ? 1 : (*longest)[i + 1].time - (*longest)[i].time;
            for (size_t p = 0; p < from.parts.size(); ++p) {
                const Curve& part = from.parts[p];
                const Curve::Key& key = part[part.count() == 1 ? 0 : i];
                piece.d[int(p)] = key.value;
                if (last || part.count() == 1) continue;
                const Curve::Key& next = part[i + 1];
                if (std::isinf(key.outTangent) || std::isinf(next.inTangent)) continue;
                const float rise = (next.value - key.value) / length, in = next.inTangent, out = key.outTangent;
                piece.a[int(p)] = (in + out - 2 * rise) / (length * length);
                piece.b[int(p)] = (3 * rise - 2 * out - in) / length;
                piece.c[int(p)] = out;
            }
        }
        begins_.push_back(INFINITY);
        pieces_.emplace_back();
    }
}

int PackedClip::find(const Track& track, float time) const {
    const float* begins = &begins_[track.first];
    return std::max(0, int(std::upper_bound(begins, begins + track.count, time) - begins) - 1);
}

Vector4 PackedClip::fromCurves(const Track& track, float time) {
    Vector4 value;
    for (size_t i = 0; i < track.curves->parts.size(); ++i) value[int(i)] = track.curves->parts[i].evaluate(time);
    return value;
}

}
