#pragma once
#include "battle/areas/SplineModes.h"
#include "core/ComponentEx.h"
#include "engine/Math.h"

struct Bezier {
    static engine::Vector3 GetPoint(engine::Vector3 p0, engine::Vector3 p1, engine::Vector3 p2, engine::Vector3 p3,
                                    float t);
    static engine::Vector3 GetFirstDerivative(engine::Vector3 p0, engine::Vector3 p1, engine::Vector3 p2,
                                              engine::Vector3 p3, float t);
};

// A point that the path goes through, with the two handles that bend it.
struct BezierAnchor {
    engine::Vector3 point, lhand, rhand;
    float speedRatio = 1;
    BezierControlPointMode mode = BezierControlPointMode::Free;

    BezierAnchor() = default;
    BezierAnchor(engine::Vector3 point, engine::Vector3 lhand, engine::Vector3 rhand, BezierControlPointMode mode);

    // Which of its three points: 0 the left handle, 1 the point itself, else the right handle.
    engine::Vector3 GetPoint(int count) const { return count == 0 ? lhand : count == 1 ? point : rhand; }
    void Mode(BezierControlPointMode value);
    float SpeedRatio();                 // one that makes no sense becomes 1
    void Copy(const BezierAnchor& src); // all but the speed
    void Scale(engine::Vector3 scale);
    void Offset(engine::Vector3 offset);
    void Reverse() { std::swap(lhand, rhand); }
    void Enforce(int count); // after that point was moved
    engine::Vector3 Enforce(engine::Vector3 src, engine::Vector3 dst) const;
    void fields(engine::Fields& f);
};

// A mark on the path.
struct SplineTrigger {
    float ratio = 0, value = 0;
    std::string tag = "trigger";
    void fields(engine::Fields& f);
};

// A path that enemies come along: curve after curve, from anchor to anchor. `t` runs from 0 to 1 over the whole path,
// and what is asked for comes in world space.
class BezierSpline : public ComponentEx {
public:
    static constexpr float createAnchorOffset = 5, createPointOffset = 20;

    int AnchorPointCount() const { return static_cast<int>(anchors.size()); }
    int CurveCount() const { return AnchorPointCount() - 1; }
    bool IsMinCurveCount() const { return CurveCount() < 2; }
    BezierAnchor& GetAnchorPoint(int index) { return anchors.at(static_cast<size_t>(index)); }
    void SetAnchorPoint(int index, int count, engine::Vector3 point);
    BezierControlPointMode GetControlPointMode(int index) { return GetAnchorPoint(index).mode; }
    void SetControlPointMode(int index, BezierControlPointMode mode);
    void EnforceMode(int index, int count);
    static int GetControlPointCurveIndex(int index) { return (index + 1) / 3; }
    bool Loop() const { return loop; }
    void Loop(bool value);
    SplineWalkerMode Mode() const { return mode; }
    void Mode(SplineWalkerMode value) { mode = value; }

    float BezierRatioToIndexRatio(float t) const;
    engine::Vector3 GetPoint(float t) const;
    engine::Vector3 GetVelocity(float t) const;
    engine::Vector3 GetDirection(float t) const { return GetVelocity(t).normalized(); }
    float GetSpeedRatio(float t);

    float CalcDistance();                                  // measures the path
    float TotalDistance() const { return totalDistance_; } // 0 until it is measured
    float ProgressDistance() const { return progressDistance_; }
    float RefarenceProgress(float distance) const;

    // For editors. Marks stay where they are on the path.
    void AddCurve(int index);
    void RemoveCurve(int index);
    void SwapCurve(int src, int dst);
    void Reverse();
    void Scaling(engine::Vector3 scale);
    static engine::Vector3 Division(engine::Vector3 vec, engine::Vector3 scl);

    std::vector<SplineTrigger> GetPassedTriggers(float prev, float next) const;
    int TriggerCount() const { return static_cast<int>(triggers.size()); }
    SplineTrigger& GetSplineTrigger(int index) { return triggers.at(static_cast<size_t>(index)); }
    void AddTrigger(int index);
    void SwapTrigger(int src, int dst);
    void RemoveTrigger(int index);

    void fields(engine::Fields& f) override;

    std::vector<BezierAnchor> anchors{
        {{0, 0, 20}, {0, 0, 15}, {0, 0, 25}, BezierControlPointMode::Free},
        {{0, 0, 40}, {0, 0, 35}, {0, 0, 45}, BezierControlPointMode::Free},
    };
    std::vector<SplineTrigger> triggers;
    bool loop = false; // its ends are one
    SplineWalkerMode mode = SplineWalkerMode::Loop;
    engine::Colour gizmoColor{1, 1, 1, 0.5f};

private:
    struct Place {
        size_t curve;
        float at;
    };
    Place placeOf(float t) const;

    float totalDistance_ = 0, progressDistance_ = 0;
};
