#pragma once
#include "battle/areas/SplineModes.h"
#include "core/ComponentEx.h"
#include "engine/Math.h"

class BezierSpline;
class FormCtrl;

// Moves a formation along a path, or keeps it beside another object. Shortly before a path's end its members are let
// go one after another, the first in front.
class SplineWalker : public ComponentEx {
public:
    void Spline(BezierSpline* spline);                   // it goes with the walker
    void Speed(float speed) { speed_ = total_ = speed; } // units a second, or the seconds of the whole way
    void DelayMax(float seconds) { delayMax_ = seconds; }
    void Interpolation(SplineWalkerInterpolation interpolation) { interpolation_ = interpolation; }
    bool ManualRotation() const { return manualRotation_; }
    float Time() const { return time_; }
    float Progress() const { return progress_; }
    void SetTraceParent(engine::Object* parent, engine::Vector3 position, engine::Quaternion rotation);

    void Initialize();
    void UpdateFrame();              // one step; each frame has one
    void DetachSpline(float remain); // lets go who has more of the way behind him than that; below 0 all
    void simulate(BezierSpline* bezierSpline);

    void eachUpdate() override { UpdateFrame(); }
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    struct PointPositionAngles {
        float offset = 0; // to the point before it
        engine::Vector3 position;
        engine::Quaternion rotation;
    };

    void walk();
    void advance(float delta);
    float nextProgress() const;
    void followTrack();
    void layOnTrack();

    engine::Ref<BezierSpline> spline_;
    bool meander_ = false;        // who is behind follows the track, like a chain
    bool manualRotation_ = false; // the members don't turn by themselves
    bool delayPurge_ = true;
    float speed_ = 15, total_ = 15;
    int pointTraceMax_ = 64;
    float pointTraceMinRange_ = 2;
    float time_ = 0, progress_ = 0, delayMax_ = 0;
    bool goingForward_ = true, initialized_ = false, advanceable_ = true;
    engine::Ref<FormCtrl> formCtrl_;
    SplineWalkerInterpolation interpolation_ = SplineWalkerInterpolation::Speed;
    engine::Ref<engine::Object> traceParent_;
    engine::Vector3 tracePosition_;
    engine::Quaternion traceRotation_;
    std::vector<engine::Vector3> unitPositions_;
    std::vector<engine::Quaternion> unitRotations_;
    std::vector<PointPositionAngles> pointTraces_; // newest first
};

// Marks a unit that a track moves.
class SplineWalkerUnit : public engine::Component {};
