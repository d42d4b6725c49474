/*
 * Moves a formation's root along a spline, or beside a traced object, one step per UpdateFrame.
 * Initialize runs once and remembers the children's places; walk then moves progress_ by speed or
 * by time, and advance handles the path's end and lets members go. With meander_ on, the children
 * are laid along a track of points that the root leaves behind, and followTrack extends that
 * track. Progress runs from 0 to 1 over the path, while positions on the spline are taken as local
 * ones of the root.
 */
#include "battle/areas/SplineWalker.h"
#include "battle/areas/BezierSpline.h"
#include "battle/areas/FormCtrl.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/enemies/UnitActionUtility.h"
#include "battle/units/UnitBase.h"
#include "core/time/AppTime.h"
#include "engine/Transform.h"
#include <cmath>

using Common::AppTime, engine::Quaternion, engine::Vector3;
using Way = SplineWalkerInterpolation;

COMPONENT(SplineWalker)
COMPONENT(SplineWalkerUnit)

void SplineWalker::fields(engine::Fields& f) {
    f("spline_", spline_);
    f("meander_", meander_);
    f("manualRotation_", manualRotation_);
    f("delayPurge_", delayPurge_);
    f("speed_", speed_);
    f("total_", total_);
    f("pointTraceMax_", pointTraceMax_);
    f("pointTraceMinRange_", pointTraceMinRange_);
}

void SplineWalker::Spline(BezierSpline* spline) { spline_ = spline; }

void SplineWalker::SetTraceParent(engine::Object* parent, Vector3 position, Quaternion rotation) {
    // From now on UpdateFrame leaves the spline alone and only copies the parent's place.
    interpolation_ = Way::Trace;
    traceParent_ = parent;
    tracePosition_ = position;
    traceRotation_ = rotation;
}

void SplineWalker::simulate(BezierSpline* bezierSpline) {
    spline_ = bezierSpline;
    // Makes the next UpdateFrame run Initialize again, which puts the walker at the start of the
    // new path.
    initialized_ = false;
    time_ = progress_ = 0;
}

void SplineWalker::destroyed() {
    // The walker owns the spline's whole object, so one spline must not be shared between walkers.
    if (spline_) engine::destroy(spline_->object());
}

void SplineWalker::Initialize() {
    if (initialized_) return;
    // Set even if there is no spline yet. Give the spline before the first frame: one that comes
    // later through Spline isn't used to place the walker on its start.
    initialized_ = true;
    formCtrl_ = get<FormCtrl>();
    unitPositions_.clear();
    unitRotations_.clear();
    for (engine::Transform* child : transform()->children()) {
        // These places are the formation's plan. They are read before anything moves, as
        // layOnTrack overwrites the children's own ones.
        unitPositions_.push_back(child->localPosition());
        unitRotations_.push_back(child->localRotation());
    }
    if (!spline_) return;
    // A length of 0 means it hasn't been measured; walk divides by it to turn units into progress.
    if (spline_->TotalDistance() == 0) spline_->CalcDistance();
    progress_ = 0;
    transform()->setLocalPosition(spline_->GetPoint(0));
    transform()->lookAt(transform()->localPosition() + spline_->GetDirection(0));

    // On a closed path those behind stand on its end from the start.
    if (!meander_ || spline_->Mode() != SplineWalkerMode::Loop || spline_->TotalDistance() == 0) return;
    Vector3 previous = transform()->position();
    float at = 1;
    for (int i = 0; i < pointTraceMax_; i++) {
        // Goes back from the end in shares of the length: on a path of 100 with a range of 2 the
        // points lie at 0.98, 0.96 and so on.
        at -= pointTraceMinRange_ / spline_->TotalDistance();
        const Vector3 point = spline_->GetPoint(at);
        pointTraces_.push_back({distance(previous, point), point, Quaternion::look(spline_->GetVelocity(at))});
        previous = point;
    }
}

void SplineWalker::UpdateFrame() {
    Initialize();
    if (interpolation_ != Way::Trace) {
        // Returns before the track is handled too, so the members stay where they are.
        if (!spline_ || speed_ == 0) return;
        walk();
    } else if (traceParent_) {
        const engine::Transform* parent = traceParent_->transform();
        // The offset is added in world axes and doesn't turn with the parent; only the rotation is
        // combined with its own.
        transform()->setPlace(parent->position() + tracePosition_, parent->rotation() * traceRotation_);
    } else {
        // The traced object is gone, so there is nothing left to keep to and all members are let
        // go.
        DetachSpline(-1);
    }
    if (!meander_) return;
    // On an open path the track is still empty in the first frame, so the children keep their
    // formation until followTrack has put down a point.
    layOnTrack();
    followTrack();
}

float SplineWalker::nextProgress() const {
    constexpr float pi = 3.1415927f, halfPi = 1.5707964f;
    // Held at 1, so that a long last frame doesn't run past the end of the curve.
    const float p = std::min(1.f, time_ / total_);
    switch (interpolation_) {
    case Way::Liner: return p;
    case Way::Accel: return 1 - std::sin(p * halfPi + halfPi);
    case Way::Brake: return std::sin(p * halfPi);
    // Two halves that meet at 0.5: p 0.25 gives 0.35, p 0.75 gives 0.65, so most of the way is
    // covered near the two ends.
    case Way::Arch: return p < 0.5f ? std::sin(p * pi) * 0.5f : (1 - std::sin(p * pi)) * 0.5f + 0.5f;
    default: return progress_;
    }
}

void SplineWalker::advance(float delta) {
    const SplineWalkerMode mode = spline_->Mode();
    if (!goingForward_) {
        progress_ -= delta;
        if (progress_ >= 0) return;
        // What went below 0 is walked forward again: -0.1 becomes 0.1.
        progress_ = -progress_;
        goingForward_ = true;
        return;
    }
    progress_ += delta;
    // Gives DetachSpline the seconds that are left, so members can go before the end. By speed, a
    // path of 100 at progress 0.9 and speed 5 has 100 * 0.1 / 5 = 2 seconds. Only Once has an end
    // to leave at.
    if (delayPurge_ && mode == SplineWalkerMode::Once)
        DetachSpline(interpolation_ == Way::Speed ? spline_->TotalDistance() * (1 - progress_) / speed_
                                                  : total_ - time_);
    if (progress_ < 1) return;
    switch (mode) {
    case SplineWalkerMode::Once:
        progress_ = 1;
        DetachSpline(-1);
        break;
    case SplineWalkerMode::Loop: progress_ -= 1; break;
    case SplineWalkerMode::PingPong:
        // Reflected at the end, so no way is lost: 1.1 becomes 0.9.
        progress_ = 2 - progress_;
        goingForward_ = false;
        break;
    }
}

// With a speed, a point runs ahead on the path and the walker goes towards it, one step long. It waits for him when he
// falls behind, and gets on within the same frame while he would reach it.
void SplineWalker::walk() {
    const float dt = AppTime::DeltaTime();
    const float step = dt * spline_->GetSpeedRatio(progress_) * speed_;
    const float start = progress_, length = spline_->TotalDistance();
    Vector3 way;
    float share = 0, ahead = 0;
    for (;;) {
        // Holds over from the frame before: while the walker is too far behind, the point stands
        // still.
        if (advanceable_) {
            time_ += dt;
            // The timed curves give an absolute progress, so the difference makes the step. A path
            // without length is finished at once.
            const float delta = interpolation_ != Way::Speed ? nextProgress() - progress_
                                : length > 0                 ? step / length
                                                             : 1;
            ahead += delta;
            advance(delta);
        }
        way = spline_->GetPoint(progress_) - transform()->localPosition();
        // The timed kinds have no point to chase: the walker is put right on the path.
        if (interpolation_ != Way::Speed) {
            advanceable_ = true;
            share = 1;
            break;
        }
        share = 0;
        // Ends before the division by the way's length. The share of 0 leaves the walker where he
        // is, unless the path is at its end.
        if (!UnitActionUtility::isEnable(way)) break;
        // With a step of 1, a way of 4 gives 0.25: the walker does a quarter and the point waits.
        // A way of 1.6 gives 0.625, so the point may go on in the next frame. A way of 0.5 gives
        // 2, so the point moves again now.
        share = step / way.length();
        advanceable_ = share > 0.5f;
        if (share <= 1 || progress_ == start || (spline_->Mode() == SplineWalkerMode::Once && progress_ >= 1)) break;
        // Without this a closed path shorter than a step would never end the loop, since the point
        // can't get far enough away.
        if (ahead >= 1) { // the whole path lies within one step
            share = 1;
            break;
        }
    }
    // At the end the whole way is taken, so the walker stands exactly on the last point.
    if (progress_ < 1) way *= share;
    transform()->setLocalPosition(transform()->localPosition() + way);
    transform()->lookAt(transform()->localPosition() + spline_->GetDirection(progress_) * 10);
}

void SplineWalker::layOnTrack() {
    if (pointTraces_.empty() || unitPositions_.empty()) return;
    const auto& children = transform()->children();
    // Members may have left since Initialize, so the smaller count keeps both lists within bounds.
    const size_t count = std::min(unitPositions_.size(), children.size());
    Vector3 position = transform()->position();
    Quaternion rotation = transform()->rotation();
    float way = distance(position, pointTraces_.front().position);
    size_t child = 0;
    for (const PointPositionAngles& point : pointTraces_) {
        for (; child < count; child++) {
            // The place in the formation is read as a distance back along the track for -z, while
            // x and y stay an offset that turns with it. Members in front of the root, with z
            // above 0, aren't touched.
            const Vector3 place = unitPositions_[child];
            if (place.z > 0) continue;
            // This member lies further back, so the next point is tried with the same child. The
            // index never goes back, so children must be ordered from front to back; those beyond
            // the last point aren't moved.
            if (-place.z >= way + point.offset) break;
            const float t = engine::clamp01((-place.z - way) / point.offset);
            const Quaternion turn = engine::lerp(rotation, point.rotation, t);
            children[child]->setPlace(lerp(position, point.position, t) + turn * Vector3(place.x, place.y),
                                      turn * unitRotations_[child]);
        }
        way += point.offset;
        position = point.position;
        rotation = point.rotation;
    }
}

void SplineWalker::followTrack() {
    const Vector3 position = transform()->position();
    const float way = pointTraces_.empty() ? 0 : distance(pointTraces_.front().position, position);
    // A new point is set only when the root is further than the range from the newest, so the
    // track doesn't grow while it stands still.
    if (!pointTraces_.empty() && way <= pointTraceMinRange_) return;
    pointTraces_.insert(pointTraces_.begin(), {way, position, transform()->rotation()});
    // The oldest points drop off at the back. A negative maximum counts as 0, as the cast would
    // turn it into a huge size.
    if (pointTraces_.size() > static_cast<size_t>(std::max(0, pointTraceMax_)))
        pointTraces_.resize(static_cast<size_t>(std::max(0, pointTraceMax_)));
}

void SplineWalker::DetachSpline(float remain) {
    for (size_t i = 0; formCtrl_ && i < formCtrl_->childUnits().size(); i++) { // who is let go may leave it
        const engine::Ref<UnitBase>& member = formCtrl_->childUnits()[i];
        EnemyBase* enemy = member ? member->EnemyBase() : nullptr;
        // Skips empty places and enemies without a reference node.
        if (!enemy || !enemy->ReferenceNode()) continue;
        // With delayMax_ 3 and 1.5 seconds left, a member with delay 1 goes (1.5 < 2), while one
        // with delay 2 stays until less than 1 second is left.
        if (remain < 0 || remain < delayMax_ - enemy->Delay()) enemy->DetachSpline(false);
    }
}
