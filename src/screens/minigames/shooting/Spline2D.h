#pragma once
#include "battle/areas/SplineModes.h"
#include "core/ComponentEx.h"
#include "engine/Math.h"
#include "engine/files/DataAsset.h"

// The ways of formations, and who flies along them.
namespace Shooting {

class BezierAnchor2D {
public:
    enum class Control { LeftHand, Point, RightHand };

    engine::Vector2 point, lhand, rhand; // the hands lead the curves before and behind it

    BezierAnchor2D() = default;
    BezierAnchor2D(engine::Vector2 at, engine::Vector2 left, engine::Vector2 right, BezierControlPointMode mode);
    float SpeedRatio() const { return speedRatio > 0 ? speedRatio : 1; }
    BezierControlPointMode Mode() const { return mode; }
    void setMode(BezierControlPointMode to);
    void Copy(const BezierAnchor2D& from); // all but its speed
    void Scale(engine::Vector2 by);
    void Offset(engine::Vector2 by);
    void Reverse() { std::swap(lhand, rhand); }
    void Enforce(Control moved); // the other hand follows, as its mode wants it
    void fields(engine::Fields& f);

private:
    float speedRatio = 1;
    BezierControlPointMode mode = BezierControlPointMode::Free;
};

// All of its curves together run from 0 to 1, each with an equal share.
class BezierSpline2D : public engine::DataAsset {
public:
    engine::Vector2 GetPoint(float t) const;
    engine::Vector2 GetVelocity(float t) const;
    engine::Vector2 GetDirection(float t) const;
    float GetSpeedRatio(float t) const;
    float CalcDistance(); // measures and keeps it
    float TotalDistance() const { return totalDistance_; }
    SplineWalkerMode Mode() const { return mode; }
    int CurveCount() const { return int(anchors.size()) - 1; }
    float RefarenceProgress(float distance) const; // how much of the way that is

    // For who draws it. The ends of an open one are free; those of a closed one are the same anchor.
    using Control = BezierAnchor2D::Control;
    const std::vector<BezierAnchor2D>& Anchors() const { return anchors; }
    bool Loop() const { return loop; }
    void setLoop(bool isLoop);
    void SetAnchorPoint(int index, Control which, engine::Vector2 to);
    void SetControlPointMode(int index, BezierControlPointMode to);
    void AddCurve(int index); // behind that anchor
    void RemoveCurve(int index);
    void SwapCurve(int a, int b) { std::swap(anchors.at(size_t(a)), anchors.at(size_t(b))); }
    void Reverse();
    void Scaling(engine::Vector2 by);
    void Reset(); // to a line upwards
    void fields(engine::Fields& f) override;

private:
    void EnforceMode(int index, Control which);
    void join(int moved); // both ends of a closed one

    struct Place {
        const BezierAnchor2D *from, *to;
        float t;
    };
    Place placeAt(float t) const;

    std::vector<BezierAnchor2D> anchors;
    bool loop = false; // its last anchor is the first one again
    SplineWalkerMode mode = SplineWalkerMode::Loop;
    float totalDistance_ = 0;
};

// Moves its object along a spline; its children can follow in its track, as a snake's body does.
class Formation2D : public engine::Component {
public:
    void setSpline(BezierSpline2D* spline) { spline_ = spline; }
    void setSpeed(float speed) { speed_ = total_ = speed; }
    void setInterpolation(SplineWalkerInterpolation interpolation) { interpolation_ = interpolation; }
    void SetTraceParent(engine::Object* parent, engine::Vector2 position, engine::Quaternion rotation);
    bool isActive() const { return progress_ < 1; }
    std::vector<engine::Transform*> members() const; // those of its children that are marked
    void UpdateFrame();

    void eachUpdate() override { UpdateFrame(); }
    void fields(engine::Fields& f) override;

private:
    struct PointPositionAngles {
        float offset = 0; // to the one beside it
        engine::Vector2 position;
        engine::Quaternion rotation;
    };
    void Initialize();
    void advance(float dt, float step);
    void walk(float dt);
    void follow();
    void record();

    engine::Ref<BezierSpline2D> spline_;
    bool meander_ = false;
    float speed_ = 60, total_ = 15; // units a second, or seconds for the whole way
    int pointTraceMax_ = 64;
    float pointTraceMinRange_ = 2;
    float time_ = 0, progress_ = 0;
    bool goingForward_ = true, initialized_ = false, advanceable_ = true;
    SplineWalkerInterpolation interpolation_ = SplineWalkerInterpolation::Speed;
    engine::Ref<engine::Object> traceParent_;
    engine::Vector2 tracePosition_;
    engine::Quaternion traceRotation_;
    std::vector<engine::Vector2> unitPositions_;
    std::vector<engine::Quaternion> unitRotations_;
    std::vector<PointPositionAngles> pointTraces_; // the newest first
};

}
