/*
 * Keeps a path of cubic curves and answers where a point at ratio t lies, how it moves and which
 * triggers it passes. Curve i runs from anchor i to anchor i + 1, bent by the right handle of the
 * first and the left handle of the second. The ratio is shared out evenly among the curves,
 * whatever their length. Anchors are stored in local space; positions and velocities come out in
 * world space. CalcDistance has to run before RefarenceProgress can turn a distance into a ratio.
 * The editing methods keep handles, loop ends and triggers in step.
 */
#include "battle/areas/BezierSpline.h"
#include "engine/Transform.h"
#include <cmath>

using engine::clamp01, engine::Vector3;

COMPONENT(BezierSpline)

void BezierSpline::fields(engine::Fields& f) {
    f("anchors", anchors);
    f("triggers", triggers);
    f("loop", loop);
    f("mode", mode);
    f("gizmoColor", gizmoColor);
    f("totalDistance_", totalDistance_);
    f("progressDistance_", progressDistance_);
}

// --- one curve

Vector3 Bezier::GetPoint(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, float t) {
    t = clamp01(t);
    const float u = 1 - t;
    return u * u * u * p0 + 3 * u * u * t * p1 + 3 * u * t * t * p2 + t * t * t * p3;
}

Vector3 Bezier::GetFirstDerivative(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, float t) {
    t = clamp01(t);
    const float u = 1 - t;
    return 3 * u * u * (p1 - p0) + 6 * u * t * (p2 - p1) + 3 * t * t * (p3 - p2);
}

// --- anchors

BezierAnchor::BezierAnchor(Vector3 point, Vector3 lhand, Vector3 rhand, BezierControlPointMode mode)
    : point(point), lhand(lhand), rhand(rhand) {
    // Goes through the setter so that a Liner anchor drops the handles it was just given.
    Mode(mode);
}

void BezierAnchor::fields(engine::Fields& f) {
    f("point", point);
    f("lhand", lhand);
    f("rhand", rhand);
    f("speedRatio", speedRatio);
    f("mode", mode);
}

void BezierAnchor::Mode(BezierControlPointMode value) {
    mode = value;
    // With both handles on their anchors, a curve between two such anchors is a straight line.
    if (mode == BezierControlPointMode::Liner) lhand = rhand = point;
}

float BezierAnchor::SpeedRatio() {
    // Written this way round, the test also catches NaN. The repaired value is stored, which is
    // why GetSpeedRatio cannot be const.
    if (!(speedRatio > 0)) speedRatio = 1;
    return speedRatio;
}

// Speed is left out, so the two anchors that meet in a loop can keep different ones.
void BezierAnchor::Copy(const BezierAnchor& src) {
    const float speed = speedRatio;
    *this = BezierAnchor(src.point, src.lhand, src.rhand, src.mode);
    speedRatio = speed;
}

void BezierAnchor::Scale(Vector3 scale) {
    for (Vector3* each : {&point, &lhand, &rhand}) *each = *each * scale;
}

void BezierAnchor::Offset(Vector3 offset) {
    for (Vector3* each : {&point, &lhand, &rhand}) *each += offset;
}

// count names what was moved: 0 the left handle, 1 the point, 2 the right handle. The moved handle
// leads and the other follows; after a move of the point the left one leads.
void BezierAnchor::Enforce(int count) {
    if (count <= 1)
        rhand = Enforce(lhand, rhand);
    else
        lhand = Enforce(rhand, lhand);
}

Vector3 BezierAnchor::Enforce(Vector3 src, Vector3 dst) const {
    switch (mode) {
    // On one axis, with the point at 5 and src at 3, Mirrored gives 7. Aligned keeps dst's own
    // length, so a dst 4 away lands on 9. Free and Liner leave dst alone.
    case BezierControlPointMode::Mirrored: return point + (point - src);
    case BezierControlPointMode::Aligned: return point + (point - src).normalized() * distance(point, dst);
    default: return dst;
    }
}

void SplineTrigger::fields(engine::Fields& f) {
    f("ratio", ratio);
    f("value", value);
    f("tag", tag);
}

// --- the path

float BezierSpline::BezierRatioToIndexRatio(float t) const {
    // With three anchors, so two curves, 0.25 gives 0.5 and anything from 1 up gives 2, the last
    // anchor.
    return t < 1 ? clamp01(t) * static_cast<float>(CurveCount()) : static_cast<float>(AnchorPointCount() - 1);
}

// An anchor is the end of the curve before it, not the start of the next one.
static std::pair<int, float> curveAt(float indexRatio) {
    const float curve = std::floor(indexRatio);
    // 2.0 becomes curve 1 at 1, and 1.25 becomes curve 1 at 0.25. Without this step t = 1 would
    // ask for an anchor after the last. 0 stays at the start of curve 0.
    if (indexRatio > 0 && curve == indexRatio) return {static_cast<int>(curve) - 1, 1.f};
    return {static_cast<int>(curve), indexRatio - curve};
}

BezierSpline::Place BezierSpline::placeOf(float t) const {
    if (CurveCount() < 1) throw std::logic_error("a path needs two anchors");
    auto [curve, at] = curveAt(BezierRatioToIndexRatio(t));
    return {static_cast<size_t>(curve), at};
}

Vector3 BezierSpline::GetPoint(float t) const {
    const auto [i, at] = placeOf(t);
    const BezierAnchor &from = anchors[i], &to = anchors[i + 1];
    return transform()->pointToWorld(Bezier::GetPoint(from.point, from.rhand, to.lhand, to.point, at));
}

// The derivative is taken over the curve's own 0 to 1, not over t of the whole path.
Vector3 BezierSpline::GetVelocity(float t) const {
    const auto [i, at] = placeOf(t);
    const BezierAnchor &from = anchors[i], &to = anchors[i + 1];
    return transform()->vectorToWorld(Bezier::GetFirstDerivative(from.point, from.rhand, to.lhand, to.point, at));
}

float BezierSpline::GetSpeedRatio(float t) {
    const auto [i, at] = placeOf(t);
    return engine::lerp(anchors[i].SpeedRatio(), anchors[i + 1].SpeedRatio(), at);
}

float BezierSpline::CalcDistance() {
    constexpr int chords = 99;
    totalDistance_ = 0;
    const Vector3 start = GetPoint(0);
    Vector3 previous = start;
    for (int k = 1; k <= chords; k++) {
        const Vector3 point = GetPoint(static_cast<float>(k) / 100);
        totalDistance_ += distance(previous, point);
        previous = point;
    }
    // The mean length of a step; a loop has one chord more, the one back to the start.
    progressDistance_ = totalDistance_ / chords;
    if (loop) {
        totalDistance_ += distance(previous, start);
        progressDistance_ = totalDistance_ / (chords + 1);
    }
    return totalDistance_;
}

float BezierSpline::RefarenceProgress(float distance) const {
    // With a total of 20, a distance of 5 gives 0.25 and one of 30 gives 1. Before the length is
    // known the result is 0, not a division by zero.
    return totalDistance_ == 0 ? 0 : std::min(distance, totalDistance_) / totalDistance_;
}

// prev is excluded and next included, so steps that follow on from each other report a trigger
// once: one at 0.5 is passed from 0.4 to 0.5, not from 0.5 to 0.6. One at 0 needs a prev below 0.
std::vector<SplineTrigger> BezierSpline::GetPassedTriggers(float prev, float next) const {
    std::vector<SplineTrigger> passed;
    for (const SplineTrigger& trigger : triggers)
        if (prev < trigger.ratio && trigger.ratio <= next) passed.push_back(trigger);
    return passed;
}

// --- for editors

void BezierSpline::SetAnchorPoint(int index, int count, Vector3 point) {
    BezierAnchor& anchor = GetAnchorPoint(index);
    if (count == 2) anchor.rhand = point;
    // Moves the handles along, so the shape around the anchor stays.
    if (count == 1) anchor.Offset(point - anchor.point);
    if (count == 0) anchor.lhand = point;
    // In a loop the first and last anchor are the same place, so a change to one is copied to the
    // other.
    if (loop && index == 0) anchors.back().Copy(anchor);
    if (loop && index == AnchorPointCount() - 1) anchors.front().Copy(anchor);
    EnforceMode(index, count);
}

void BezierSpline::SetControlPointMode(int index, BezierControlPointMode mode) {
    GetAnchorPoint(index).Mode(mode);
    EnforceMode(index, 1);
}

void BezierSpline::EnforceMode(int index, int count) {
    BezierAnchor& anchor = GetAnchorPoint(index);
    if (anchor.mode == BezierControlPointMode::Free) return;
    const bool isFirst = index == 0, isLast = index == AnchorPointCount() - 1;
    if (!loop && (isFirst || isLast)) return; // one of its handles bends nothing
    anchor.Enforce(count);
    if (isFirst)
        anchors.back().Copy(anchor);
    else if (isLast)
        anchors.front().Copy(anchor);
}

void BezierSpline::Loop(bool value) {
    loop = value;
    // Sets the first anchor to where it already is, just for the copying this brings: the last
    // anchor jumps onto the first. There must be at least one anchor.
    if (loop) SetAnchorPoint(0, 1, anchors.front().point);
}

// Component by component; no part of scl may be 0.
Vector3 BezierSpline::Division(Vector3 vec, Vector3 scl) { return {vec.x / scl.x, vec.y / scl.y, vec.z / scl.z}; }

void BezierSpline::AddCurve(int index) {
    // Noted as curve and position before the insertion, since the number of curves changes what a
    // ratio means.
    std::vector<float> marks;
    for (const SplineTrigger& trigger : triggers) marks.push_back(BezierRatioToIndexRatio(trigger.ratio));

    BezierAnchor& before = GetAnchorPoint(index);
    const Vector3 scale = transform()->localScale();
    Vector3 point, way;
    if (index + 1 < AnchorPointCount()) {
        const float middle = (static_cast<float>(index) + 0.5f) / static_cast<float>(CurveCount());
        point = GetPoint(middle) - transform()->position();
        way = Division(Division(GetVelocity(middle).normalized(), scale).normalized(), scale);
    } else {
        const Vector3 handle = Division(before.point - before.lhand, scale);
        way = Division(handle.normalized(), scale);
        Vector3 base = before.point;
        if (before.mode == BezierControlPointMode::Mirrored)
            base += handle;
        else
            before.rhand = before.point + way * createAnchorOffset;
        point = base + way * createPointOffset;
    }
    // Copied out because the insertion may move the anchors in memory, after which before must not
    // be used.
    const BezierControlPointMode mode = before.mode;
    anchors.insert(anchors.begin() + index + 1,
                   BezierAnchor(point, point - way * createAnchorOffset, point + way * createAnchorOffset, mode));
    EnforceMode(index, 1);
    if (loop) {
        anchors.back().Copy(anchors.front());
        EnforceMode(0, 1);
    }

    // Each trigger keeps its place on the path. If curve 0 of two is cut, a trigger at 0.75 on it
    // moves to 0.5 on curve 1, place 1.5, which is ratio 0.5 of three curves.
    for (size_t i = 0; i < triggers.size(); i++) {
        auto [curve, at] = curveAt(marks[i]);
        float place = static_cast<float>(curve) + at;
        if (curve == index) // it lies on the curve that was cut in two
            place = at > 0.5f ? static_cast<float>(index + 1) + (at - 0.5f) * 2 : static_cast<float>(index) + at * 2;
        else if (curve > index)
            place += 1;
        triggers[i].ratio = clamp01(place / static_cast<float>(CurveCount()));
    }
}

void BezierSpline::RemoveCurve(int index) {
    if (IsMinCurveCount()) return;
    std::vector<float> marks;
    for (const SplineTrigger& trigger : triggers) marks.push_back(BezierRatioToIndexRatio(trigger.ratio));
    GetAnchorPoint(index); // reports one that there isn't
    anchors.erase(anchors.begin() + index);
    // With anchor 1 of four removed, a trigger at 1.4 falls back to place 1, ratio 0.5 of the two
    // curves left, and one at 2.5 moves to 1.5, ratio 0.75. The clamp catches those beyond the new
    // end when the last anchor goes.
    for (size_t i = 0; i < triggers.size(); i++) {
        auto [curve, at] = curveAt(marks[i]);
        float place = static_cast<float>(curve) + at;
        if (curve == index)
            place = static_cast<float>(index);
        else if (curve > index)
            place -= 1;
        triggers[i].ratio = clamp01(place / static_cast<float>(CurveCount()));
    }
}

void BezierSpline::SwapCurve(int src, int dst) { std::swap(GetAnchorPoint(src), GetAnchorPoint(dst)); }

void BezierSpline::Reverse() {
    std::reverse(anchors.begin(), anchors.end());
    // The path is now run the other way, so the handles of each anchor have to change sides too.
    for (BezierAnchor& anchor : anchors) anchor.Reverse();
}

void BezierSpline::Scaling(Vector3 scale) {
    for (BezierAnchor& anchor : anchors) anchor.Scale(scale);
}

void BezierSpline::AddTrigger(int index) {
    // A new trigger starts as a copy of the one before it, or with defaults at the front. index
    // may run from 0 to the number of triggers.
    triggers.insert(triggers.begin() + index, index < 1 ? SplineTrigger() : GetSplineTrigger(index - 1));
}

void BezierSpline::SwapTrigger(int src, int dst) { std::swap(GetSplineTrigger(src), GetSplineTrigger(dst)); }

void BezierSpline::RemoveTrigger(int index) {
    GetSplineTrigger(index);
    triggers.erase(triggers.begin() + index);
}
