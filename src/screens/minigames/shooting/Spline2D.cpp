/*
 * Shapes Bezier paths in the plane of the screen and moves formations along them. A spline is a
 * row of anchors with two hands each, and progress from 0 to 1 is shared out evenly among the
 * curves between them, whatever their length. Formation2D turns time or speed into progress and
 * steps towards the point found there. If it meanders, it also lays its children along the trail
 * it has left. UpdateFrame drives all this: it initializes at the first call, then moves, follows
 * the trail and records it, in that order.
 */
#include "screens/minigames/shooting/Spline2D.h"
#include "battle/areas/FormationMember2D.h"
#include "core/time/AppTime.h"
#include "engine/Transform.h"
#include <algorithm>
#include <cmath>
#include <numbers>

DATA_ASSET(Shooting::BezierSpline2D)
COMPONENT(Shooting::Formation2D)

namespace Shooting {

using engine::clamp01, engine::Quaternion, engine::Transform, engine::Vector2, engine::Vector3;

static Vector2 flat(Vector3 v) { return {v.x, v.y}; }
static Vector3 solid(Vector2 v) { return {v.x, v.y, 0}; }

// --- the spline

void BezierAnchor2D::fields(engine::Fields& f) {
    f("point", point);
    f("lhand", lhand);
    f("rhand", rhand);
    f("speedRatio", speedRatio);
    f("mode", mode);
}
void BezierSpline2D::fields(engine::Fields& f) {
    f("anchors", anchors);
    f("loop", loop);
    f("mode", mode);
    f("totalDistance_", totalDistance_);
}

// --- drawing it

using Control = BezierAnchor2D::Control;
using Hands = BezierControlPointMode;

BezierAnchor2D::BezierAnchor2D(Vector2 at, Vector2 left, Vector2 right, Hands mode)
    : point(at), lhand(left), rhand(right) {
    setMode(mode);
}
void BezierAnchor2D::setMode(Hands to) {
    mode = to;
    // With both hands on the point, the curve between two such anchors is a straight line.
    if (mode == Hands::Liner) lhand = rhand = point;
}
void BezierAnchor2D::Copy(const BezierAnchor2D& from) {
    point = from.point, lhand = from.lhand, rhand = from.rhand;
    setMode(from.mode);
}
void BezierAnchor2D::Scale(Vector2 by) {
    for (Vector2* each : {&point, &lhand, &rhand}) *each = {each->x * by.x, each->y * by.y};
}
void BezierAnchor2D::Offset(Vector2 by) {
    // The hands move along with the point, so the shape around the anchor stays as it was.
    for (Vector2* each : {&point, &lhand, &rhand}) *each = *each + by;
}
// The moved hand leads and the other one follows on the far side of the point. With the point at
// (0, 0) and the moved hand at (3, 4), Mirrored puts the other at (-3, -4). Aligned keeps its
// length, so one of length 2 goes to (-1.2, -1.6). For Control::Point the left hand leads.
void BezierAnchor2D::Enforce(Control moved) {
    const bool isRight = moved == Control::RightHand;
    const Vector2 way = point - (isRight ? rhand : lhand);
    Vector2& other = isRight ? lhand : rhand;
    const float length = way.length();
    if (mode == Hands::Mirrored) other = point + way;
    if (mode == Hands::Aligned && length > 0) other = point + way * ((other - point).length() / length);
}

// In a loop the first and the last anchor are one place held twice. Whichever of them was changed
// is copied onto the other.
void BezierSpline2D::join(int moved) {
    if (!loop || anchors.empty()) return;
    if (moved == 0) anchors.back().Copy(anchors.front());
    if (moved == CurveCount()) anchors.front().Copy(anchors.back());
}
void BezierSpline2D::EnforceMode(int index, Control which) {
    // At the ends of an open spline only one hand shapes a curve, so there is nothing to match.
    if (!loop && (index == 0 || index == CurveCount())) return;
    anchors.at(size_t(index)).Enforce(which);
    join(index);
}
void BezierSpline2D::setLoop(bool isLoop) {
    loop = isLoop;
    // Setting the first anchor to where it already is moves nothing, but its join copies it onto
    // the last one and so closes the loop.
    if (isLoop && !anchors.empty()) SetAnchorPoint(0, Control::Point, anchors.front().point);
}
void BezierSpline2D::SetAnchorPoint(int index, Control which, Vector2 to) {
    BezierAnchor2D& anchor = anchors.at(size_t(index));
    if (which == Control::Point) anchor.Offset(to - anchor.point);
    if (which == Control::LeftHand) anchor.lhand = to;
    if (which == Control::RightHand) anchor.rhand = to;
    join(index);
    // Comes after the hand is set, and joins once more, so that the other end of a loop gets the
    // matched hands as well.
    EnforceMode(index, which);
}
void BezierSpline2D::SetControlPointMode(int index, Hands to) {
    anchors.at(size_t(index)).setMode(to);
    EnforceMode(index, Control::Point);
}

static Vector2 unitOf(Vector2 way) {
    const float length = way.length();
    return length > 0 ? way * (1 / length) : Vector2();
}
void BezierSpline2D::AddCurve(int index) {
    constexpr float hand = 5, ahead = 20;
    BezierAnchor2D& before = anchors.at(size_t(index));
    const Hands kind = before.Mode();
    Vector2 at, way;
    if (index < CurveCount()) {
        // Halfway through the curve in question: with four curves and index 1 this is 1.5 / 4 =
        // 0.375.
        const float t = (float(index) + 0.5f) / float(CurveCount());
        at = GetPoint(t);
        way = GetDirection(t);
    } else {
        way = unitOf(before.point - before.lhand);
        if (kind != Hands::Mirrored) before.rhand = before.point + way * hand;
        // Beyond the last anchor the path goes on straight, away from its left hand. With the
        // point at (0, 10) and that hand at (0, 5), the new anchor lands at (0, 30), or at (0, 35)
        // when Mirrored, where the distance counts from the mirrored hand.
        at = (kind == Hands::Mirrored ? before.point * 2 - before.lhand : before.point) + way * ahead;
    }
    // The insert may move all anchors, so `before` mustn't be used from here on; its mode was
    // copied for that reason.
    anchors.insert(anchors.begin() + index + 1, BezierAnchor2D(at, at - way * hand, at + way * hand, kind));
    EnforceMode(index, Control::Point);
    if (loop) {
        anchors.back().Copy(anchors.front());
        EnforceMode(0, Control::Point);
    }
}
void BezierSpline2D::RemoveCurve(int index) {
    // Refuses to remove the last remaining curve, since a path needs two anchors.
    if (CurveCount() >= 2) anchors.erase(anchors.begin() + index);
}
void BezierSpline2D::Reverse() {
    std::ranges::reverse(anchors);
    for (BezierAnchor2D& anchor : anchors) anchor.Reverse();
}
void BezierSpline2D::Scaling(Vector2 by) {
    for (BezierAnchor2D& anchor : anchors) anchor.Scale(by);
}
void BezierSpline2D::Reset() {
    anchors.clear();
    for (const float y : {20.f, 40.f})
        anchors.emplace_back(Vector2(0, y), Vector2(0, y - 5), Vector2(0, y + 5), Hands::Free);
    // Zero stands for not measured, and makes Formation2D::Initialize measure the path.
    totalDistance_ = 0;
}
float BezierSpline2D::RefarenceProgress(float distance) const {
    // Capped at the end: with a length of 40, 30 gives 0.75 and 50 gives 1. An unmeasured path
    // gives 0.
    return totalDistance_ > 0 ? std::min(distance, totalDistance_) / totalDistance_ : 0;
}

// --- reading it

BezierSpline2D::Place BezierSpline2D::placeAt(float t) const {
    // Needs at least one curve, which the callers check. With four curves, t = 0.375 becomes 1.5,
    // the middle of curve 1.
    const float at = clamp01(t) * float(CurveCount());
    // Counting a whole number to the curve before keeps t = 1 in range: with four curves it is the
    // end of curve 3, whose second anchor is the last. The max catches t = 0.
    const size_t curve = size_t(std::max(0.f, std::ceil(at) - 1)); // a whole number is the end of the one before
    return {&anchors[curve], &anchors[curve + 1], at - float(curve)};
}
Vector2 BezierSpline2D::GetPoint(float t) const {
    if (CurveCount() < 1) return anchors.empty() ? Vector2() : anchors.front().point;
    const auto [from, to, u] = placeAt(t);
    const float v = 1 - u;
    // The four weights add up to 1; halfway they are 1/8, 3/8, 3/8 and 1/8.
    return from->point * (v * v * v) + from->rhand * (3 * u * v * v) + to->lhand * (3 * u * u * v) +
           to->point * (u * u * u);
}
// This is the slope within one curve, not over the whole path, so its length shouldn't be taken
// for a speed along t. The callers here use only its direction.
Vector2 BezierSpline2D::GetVelocity(float t) const {
    if (CurveCount() < 1) return {};
    const auto [from, to, u] = placeAt(t);
    const float v = 1 - u;
    return (from->rhand - from->point) * (3 * v * v) + (to->lhand - from->rhand) * (6 * u * v) +
           (to->point - to->lhand) * (3 * u * u);
}
Vector2 BezierSpline2D::GetDirection(float t) const {
    const Vector2 way = GetVelocity(t);
    const float length = way.length();
    return length > 0 ? way * (1 / length) : Vector2();
}
float BezierSpline2D::GetSpeedRatio(float t) const {
    if (CurveCount() < 1) return 1;
    const auto [from, to, u] = placeAt(t);
    return from->SpeedRatio() + (to->SpeedRatio() - from->SpeedRatio()) * u;
}
// Adds up straight pieces between samples 0.01 apart, which cut the bends a little short. The sum
// is kept, and editing the anchors doesn't renew it, so call this again after a change of shape.
float BezierSpline2D::CalcDistance() {
    totalDistance_ = 0;
    for (int i = 1; i < 100; ++i)
        totalDistance_ += (GetPoint(float(i) * 0.01f) - GetPoint(float(i - 1) * 0.01f)).length();
    // The piece that leads from the last sample back to the start.
    if (loop) totalDistance_ += (GetPoint(0.99f) - GetPoint(0)).length();
    return totalDistance_;
}

// --- the formation

void Formation2D::fields(engine::Fields& f) {
    f("spline_", spline_);
    f("meander_", meander_);
    f("speed_", speed_);
    f("total_", total_);
    f("pointTraceMax_", pointTraceMax_);
    f("pointTraceMinRange_", pointTraceMinRange_);
    f("interpolation_", interpolation_);
}

// Only marked children are returned, so an index into this list needn't fit unitPositions_, which
// holds every child.
std::vector<Transform*> Formation2D::members() const {
    std::vector<Transform*> marked;
    for (Transform* child : transform()->children())
        if (child->get<FormationMember2D>()) marked.push_back(child);
    return marked;
}
void Formation2D::SetTraceParent(engine::Object* parent, Vector2 position, Quaternion rotation) {
    // From now on UpdateFrame leaves the spline aside and holds on to the parent.
    interpolation_ = SplineWalkerInterpolation::Trace;
    traceParent_ = parent;
    tracePosition_ = position;
    traceRotation_ = rotation;
}

static Quaternion along(Vector2 way) { // 0 looks down the screen
    // (0, -1) gives 0 and (1, 0) gives 90 degrees; the factor turns radians into degrees.
    return Quaternion::euler(0, 0, std::atan2(way.x, -way.y) * 57.29578f);
}

void Formation2D::Initialize() {
    initialized_ = true;
    time_ = progress_ = 0;
    advanceable_ = true;
    // Offsets are kept by child index and follow reads them the same way, so children mustn't be
    // reordered or taken out afterwards. A second run would append them all again.
    for (Transform* child : transform()->children()) {
        unitPositions_.push_back(flat(child->localPosition()));
        unitRotations_.push_back(child->localRotation());
    }
    if (!spline_) return;
    if (spline_->TotalDistance() == 0) spline_->CalcDistance();
    transform()->setLocalPosition(solid(spline_->GetPoint(0)));
    transform()->setLocalRotation(along(spline_->GetDirection(0)));
    // On a loop there is track behind the start, so the trail can be laid out in advance. On other
    // paths it begins empty and grows as the leader moves.
    if (!meander_ || spline_->Mode() != SplineWalkerMode::Loop || spline_->TotalDistance() <= 0) return;
    Vector2 last = flat(transform()->position());
    for (int k = 1; k <= pointTraceMax_; ++k) {
        // Steps backwards from the end: with a length of 100 and a range of 2, t is 0.98, 0.96 and
        // so on.
        const float t = 1 - float(k) * pointTraceMinRange_ / spline_->TotalDistance();
        const Vector2 at = spline_->GetPoint(t);
        pointTraces_.push_back({(at - last).length(), at, along(spline_->GetVelocity(t))});
        last = at;
    }
}

// By how much of the way, and what comes behind its end.
void Formation2D::advance(float dt, float step) {
    using enum SplineWalkerInterpolation;
    constexpr float pi = std::numbers::pi_v<float>;
    time_ += dt;
    const float u = total_ > 0 ? std::min(1.f, time_ / total_) : 1;
    // The timed modes work out where progress should be by now, and this turns that into the step
    // still to go.
    const auto to = [this](float target) { return target - progress_; };
    float way = 0;
    switch (interpolation_) {
    // A step of 2 on a path of 40 is 0.05 of the way. A path without length is done at once.
    case Speed: way = spline_->TotalDistance() > 0 ? step / spline_->TotalDistance() : 1; break;
    case Liner: way = to(u); break;
    // Starts slowly: at half the time it has covered 0.29 of the way, where Brake has covered
    // 0.71.
    case Accel: way = to(1 - std::sin(u * pi / 2 + pi / 2)); break;
    case Brake: way = to(std::sin(u * pi / 2)); break;
    // Fast at both ends and slow in the middle: 0.35 at a quarter of the time, 0.65 at three
    // quarters.
    case Arch: way = to(u < 0.5f ? std::sin(u * pi) / 2 : (1 - std::sin(u * pi)) / 2 + 0.5f); break;
    case Trace: break;
    }
    progress_ += goingForward_ ? way : -way;
    if (goingForward_ && progress_ >= 1) {
        if (spline_->Mode() == SplineWalkerMode::Once) progress_ = 1;
        // What goes past the end is kept, so the pace doesn't falter: 1.03 becomes 0.03 here and
        // 0.97 with PingPong.
        if (spline_->Mode() == SplineWalkerMode::Loop) progress_ -= 1;
        if (spline_->Mode() == SplineWalkerMode::PingPong) {
            progress_ = 2 - progress_;
            goingForward_ = false;
        }
    } else if (!goingForward_ && progress_ < 0) {
        progress_ = -progress_;
        goingForward_ = true;
    }
}

void Formation2D::walk(float dt) {
    const float step = dt * speed_ * spline_->GetSpeedRatio(progress_), before = progress_;
    float factor = 1;
    Vector2 way;
    // Equal progress isn't equal distance, since curves differ in length. In Speed mode progress
    // therefore advances until its point is at least a step away, and only the fitting part of
    // that way is walked.
    for (int tries = 0; tries < 100; ++tries) { // a way without length would never be long enough
        if (advanceable_) advance(dt, step);
        way = spline_->GetPoint(progress_) - flat(transform()->localPosition());
        if (interpolation_ != SplineWalkerInterpolation::Speed) {
            advanceable_ = true;
            break;
        }
        // Closer than 0.01 counts as arrived, which also keeps a length of zero out of the
        // division below.
        if (way.lengthSquared() <= 0.0001f) {
            factor = 0;
            break;
        }
        factor = step / way.length();
        // If the step covers half of the way or less, the next frame keeps the same target. A step
        // of 2 towards a point 5 away walks 0.4 of it and holds progress; towards one 2.5 away it
        // walks 0.8 and lets progress go on.
        advanceable_ = factor > 0.5f;
        if (factor <= 1 || progress_ == before || (spline_->Mode() == SplineWalkerMode::Once && progress_ >= 1)) break;
    }
    // At the end the whole rest is walked, so the formation lands exactly on the last point.
    if (progress_ < 1) way = way * factor;
    transform()->setLocalPosition(transform()->localPosition() + solid(way));
    transform()->setLocalRotation(along(spline_->GetDirection(progress_)));
}

void Formation2D::UpdateFrame() {
    if (!initialized_) Initialize();
    if (interpolation_ == SplineWalkerInterpolation::Trace) {
        if (traceParent_) {
            transform()->setPosition(traceParent_->transform()->position() + solid(tracePosition_));
            transform()->setRotation(traceParent_->transform()->rotation() * traceRotation_);
        }
    } else {
        // A speed of 0 halts the timed modes too, and the trail with them.
        if (!spline_ || speed_ == 0) return;
        walk(Common::AppTime::DeltaTime());
    }
    if (!meander_) return;
    follow();
    record();
}

// Each child lies so far back on the track as it hangs behind its leader.
void Formation2D::follow() {
    const auto& children = transform()->children();
    Vector2 from = flat(transform()->position());
    Quaternion turn = transform()->rotation();
    float reached = pointTraces_.empty() ? 0 : (pointTraces_.front().position - from).length();
    size_t child = 0;
    for (const auto& [offset, position, rotation] : pointTraces_) {
        for (; child < unitPositions_.size() && child < children.size(); ++child) {
            const Vector2 own = unitPositions_[child];
            // Children ahead of the leader have no track to lie on and keep their place in the
            // formation.
            if (own.y > 0) continue;
            // This child belongs further back, so the next piece of the trail is tried. The index
            // never goes back, so children have to be ordered from front to rear.
            if (-own.y >= reached + offset) break;
            const float share = offset > 0 ? clamp01((-own.y - reached) / offset) : 0;
            const Quaternion rotated = engine::lerp(turn, rotation, share);
            const Vector2 at = from + (position - from) * share;
            children[child]->setRotation(rotated * unitRotations_[child]);
            // The sideways offset turns with the track, so rows stay square to it in a bend.
            children[child]->setPosition(solid(at) + rotated * Vector3(own.x, 0, 0));
        }
        reached += offset;
        from = position;
        turn = rotation;
    }
}

void Formation2D::record() {
    const Vector2 at = flat(transform()->position());
    const float way = pointTraces_.empty() ? 0 : (pointTraces_.front().position - at).length();
    // A point is added only after the leader has gone further than the minimum range, or a slow
    // one would fill the trail with points in one spot.
    if (!pointTraces_.empty() && way <= pointTraceMinRange_) return;
    pointTraces_.insert(pointTraces_.begin(), {way, at, transform()->rotation()});
    // The newest point is in front, so this drops the oldest. 40 points at a range of 0.5 reach
    // back about 20 units or more, which has to cover the rearmost child.
    if (int(pointTraces_.size()) > pointTraceMax_) pointTraces_.resize(size_t(pointTraceMax_));
}

}
