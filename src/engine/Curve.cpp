/*
 * Builds, edits, evaluates and stores keyed curves. setKeys() and add() keep the times strictly
 * rising and free of NaN, and evaluate() relies on this for its binary search and for pieces
 * longer than zero. A time outside the keys is first brought into their range by the wrap mode of
 * that side. Curves read from text pass through setKeys() as well.
 */
#include "engine/Curve.h"
#include "engine/NumberList.h"
#include <cmath>

namespace engine {

// With both tangents equal to the slope the cubic becomes a straight line: from (0, 0) to (2, 10)
// the slope is 5, and time 1 gives 5. Equal times would divide by zero, hence the single key.
Curve Curve::linear(float fromTime, float from, float toTime, float to) {
    if (fromTime == toTime) return Curve({{fromTime, from}});
    const float slope = (to - from) / (toTime - fromTime);
    return Curve({{fromTime, from, slope, slope}, {toTime, to, slope, slope}});
}

// The tangents stay 0, so the curve leaves and arrives flat.
Curve Curve::easeInOut(float fromTime, float from, float toTime, float to) {
    return Curve({{fromTime, from}, {toTime, to}});
}

Curve Curve::constant(float value) { return Curve({{0, value}}); }

void Curve::setKeys(std::vector<Key> keys) {
    // NaN must go before the sort: it compares false with everything, which breaks the order
    // std::stable_sort requires.
    std::erase_if(keys, [](const Key& key) { return std::isnan(key.time); });
    std::stable_sort(keys.begin(), keys.end(), [](const Key& a, const Key& b) { return a.time < b.time; });
    keys.erase(std::unique(keys.begin(), keys.end(), [](const Key& a, const Key& b) { return a.time == b.time; }),
               keys.end());
    keys_ = std::move(keys);
}

int Curve::add(const Key& key) {
    if (std::isnan(key.time)) return -1;
    const auto at =
        std::lower_bound(keys_.begin(), keys_.end(), key, [](const Key& a, const Key& b) { return a.time < b.time; });
    if (at != keys_.end() && at->time == key.time) return -1;
    return int(keys_.insert(at, key) - keys_.begin());
}

int Curve::move(int index, const Key& key) {
    // at() throws for a bad index before anything has changed.
    const Key old = keys_.at(index);
    keys_.erase(keys_.begin() + index);
    if (const int moved = add(key); moved >= 0) return moved;
    // The new time is taken or NaN. The erase above has freed the old time, so this add finds
    // room.
    return add({old.time, key.value, key.inTangent, key.outTangent});
}

namespace {

float wrapped(float time, float first, float last, Curve::Wrap wrap) {
    const float length = last - first;
    if (length <= 0 || !std::isfinite(time)) return time < first ? first : last;
    // In double: at time 99999 a float remainder is off by more than a frame.
    const double passed = double(time) - first;
    if (wrap == Curve::Wrap::Loop) {
        // fmod keeps the sign of the dividend, hence the correction: with keys from 1 to 4, time 0
        // has passed -1, which becomes 2 and gives time 3.
        const double rest = std::fmod(passed, double(length));
        return float(first + (rest < 0 ? rest + length : rest));
    }
    if (wrap == Curve::Wrap::PingPong) {
        // One period runs there and back: with keys from 0 to 2, time 3 leaves a rest of 3, which
        // is mirrored to 1.
        double rest = std::fmod(passed, 2.0 * length);
        if (rest < 0) rest += 2.0 * length;
        return float(first + (rest > length ? 2.0 * length - rest : rest));
    }
    return time < first ? first : last;
}

}

float Curve::evaluate(float time) const {
    if (keys_.empty()) return 0;
    const Key &first = keys_.front(), &last = keys_.back();
    if (std::isnan(time)) return first.value;
    if (time < first.time) time = wrapped(time, first.time, last.time, preWrap);
    if (time > last.time) time = wrapped(time, first.time, last.time, postWrap);
    if (time <= first.time) return first.value;
    if (time >= last.time) return last.value;
    // The time now lies strictly between the first and last key, so `next` is neither the
    // beginning nor the end and next[-1] exists.
    const auto next =
        std::upper_bound(keys_.begin(), keys_.end(), time, [](float t, const Key& key) { return t < key.time; });
    const Key &a = next[-1], &b = *next;
    // A step; the formula below would turn an infinite tangent into infinity or NaN.
    if (std::isinf(a.outTangent) || std::isinf(b.inTangent)) return a.value;
    const float length = b.time - a.time, u = (time - a.time) / length;
    const float u2 = u * u, u3 = u2 * u;
    // Tangents are slopes per unit of time while u runs from 0 to 1, so each is scaled by the
    // length of the piece.
    return a.value + (b.value - a.value) * (3 * u2 - 2 * u3) + length * a.outTangent * (u3 - 2 * u2 + u) +
           length * b.inTangent * (u3 - u2);
}

std::optional<Curve> Curve::fromText(std::string_view text) {
    NumberList in(text);
    Curve curve;
    curve.preWrap = Wrap(in.integer());
    curve.postWrap = Wrap(in.integer());
    const int count = in.integer();
    // Checked before the vector is sized, so a count without the numbers to back it allocates
    // nothing.
    if (in.missing() || count < 0 || in.left() < size_t(count) * 4) return {};
    std::vector<Key> keys(count);
    for (Key& key : keys) {
        key.time = in.number();
        key.value = in.number();
        key.inTangent = in.number();
        key.outTangent = in.number();
    }
    curve.setKeys(std::move(keys));
    return curve;
}

std::string Curve::toText() const {
    std::string text =
        std::to_string(int(preWrap)) + "," + std::to_string(int(postWrap)) + "," + std::to_string(count());
    for (const Key& key : keys_)
        for (const float value : {key.time, key.value, key.inTangent, key.outTangent}) text += "," + generalText(value);
    return text;
}

}
