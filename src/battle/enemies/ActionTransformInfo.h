#pragma once
#include "engine/Transform.h"
#include <optional>

// Where orders want a node to go. They all add to it, and it moves once, after them.
class ActionTransformInfo {
public:
    using Vector3 = engine::Vector3;

    ActionTransformInfo(engine::Transform* transform, bool isLocal) : isLocal_(isLocal), transform_(transform) {}

    engine::Transform* Transform() const { return transform_; }
    Vector3 Position() const; // in the world, or below its parent
    Vector3 Angles() const;
    engine::Quaternion Rotation() const;
    void Position(Vector3 position);
    void Angles(Vector3 degrees);
    Vector3 GlobalAngles() const;

    // A way per step that it is eased into within half a second, and out of again when nobody asks any more.
    Vector3 Accel() const { return nextAccelVector_; }
    void Accel(Vector3 way) { nextAccelVector_ = way, lerpMoveCount_ = 0; }
    void addAccel(Vector3 way) { Accel(Accel() + way); }
    // A way and a turn for this step.
    Vector3 Move() const { return nextMoveVector_; }
    void Move(Vector3 way) { nextMoveVector_ = way, isUpdateMove_ = true; }
    void addMove(Vector3 way) { Move(Move() + way); }
    Vector3 Turn() const { return nextTurnAngles_; }
    void Turn(Vector3 degrees) { nextTurnAngles_ = degrees, isUpdateTurn_ = true; }
    void addTurn(Vector3 degrees) { Turn(Turn() + degrees); }

    void update();

    float limitAngle = 0;                                  // above 0: local pitch and yaw stay within it
    std::optional<Vector3> limitAngles, limitOffsetAngles; // by axis, around the parent's direction or another one

    static constexpr float lerpMoveSec_g = 0.5f;
    static Vector3 clampAngle(Vector3 angles, Vector3 centre, Vector3 limit);

private:
    void clampAngle();

    const bool isLocal_;
    bool isUpdateMove_ = false, isUpdateTurn_ = false;
    engine::Ref<engine::Transform> transform_;
    float lerpMoveCount_ = 0;
    Vector3 prevAccelVector_, nextAccelVector_, nextMoveVector_, nextTurnAngles_;
};

// Both records of one node, each made when it is first asked for.
class ActionTransformInfos {
public:
    explicit ActionTransformInfos(engine::Transform* node) : node_(node) {}
    ActionTransformInfos(engine::Transform* node,
                         engine::Transform* anchor); // the world's on one, the local on the other

    ActionTransformInfo& Global() { return global_ ? *global_ : global_.emplace(node_, false); }
    ActionTransformInfo& Local() { return local_ ? *local_ : local_.emplace(node_, true); }
    ActionTransformInfo& get(bool isLocal) { return isLocal ? Local() : Global(); }
    void update();

private:
    engine::Ref<engine::Transform> node_;
    std::optional<ActionTransformInfo> global_, local_;
};
