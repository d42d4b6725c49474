#pragma once
#include "battle/enemies/UnitActionTypes.h"
#include "engine/Math.h"

// In which directions an order may move or turn.
struct UnitActionAxisTypeHelper {
    using Type = UnitActionAxisType;
    using Vector3 = engine::Vector3;

    // Orders that say no axes have their own, and some an older flag.
    static constexpr Type convertForTurnTarget(Type type, bool horizontalFlag) {
        return type != Type::Undef ? type : horizontalFlag ? Type::Y : Type::XY;
    }
    static constexpr Type convertForMoveRelative(Type type, bool horizontalFlag) {
        return type != Type::Undef ? type : horizontalFlag ? Type::XYZ : Type::Y;
    }
    static constexpr Type convertForMovePosition(Type type) { return type != Type::Undef ? type : Type::XYZ; }

    static constexpr Vector3 apply(Type type, Vector3 v) {
        switch (type) {
        case Type::XY: return {v.x, v.y, 0};
        case Type::XZ: return {v.x, 0, v.z};
        case Type::X: return {v.x, 0, 0};
        case Type::Y: return {0, v.y, 0};
        case Type::Z: return {0, 0, v.z};
        default: return v;
        }
    }

    // What is left to turn: towards the target on the axes named, elsewhere to the fixed angle of the offset, if any.
    static Vector3 getNextTurnTargetDiffAngles(Type type, Vector3 before, Vector3 offset, Vector3 baseDiff);
};
