#pragma once

// How a bullet flies. Tables know all but the last.
enum class BulletType : int { Simple, Homing, Fixed, Satellite, GhostTarget, Orthogonal, Custom };

struct BulletTypeHelper {
    static constexpr BulletType parseTypeId(int id) { return id >= 1 && id <= 5 ? BulletType(id) : BulletType::Simple; }
    static constexpr bool isEnableAdjustForwardToTarget(BulletType type) {
        return type == BulletType::Simple || type == BulletType::Homing || type == BulletType::Orthogonal;
    }
};

// When a bullet releases another one, or a whole shot.
enum class BulletEventType : int {
    Finish,
    Hit,
    NoHitFinish,
    FinishShot = 10,
    HitShot,
    NoHitFinishShot,
    HitNonDelete = 20 // at each hit, and it flies on
};

struct BulletEventTypeHelper {
    static constexpr bool isShot(BulletEventType type) { return int(type) >= 10 && int(type) <= 12; }
};

// Where that one flies: towards the target, straight on, or sideways to the target's side.
enum class BulletEventDirType : int { Auto, Extend, Target90 };

enum class BulletGroupType : int { None, Bomb, BusterLaser, Attraction, BusterConverge };
enum class BulletCartridgeType : int { None, Normal };

// A collider that cancels the other side's bullets: on the bullet itself, or on the way that it sweeps.
enum class SetoffType : int { None, Fixed, Bullet };
enum class SetoffDeleteType : int { None, Self, Bullet }; // what goes when it has cancelled one
