#pragma once
#include "engine/Math.h"
#include "engine/Ref.h"

class UnitBase;
enum class UnitActionLockOnOwnerType : int;

// Some values have several names: the ranges of extended commands begin with them.
enum class ShotCommandType : int {
    None,
    Stand1,
    Stand2,
    Stand3,
    Left,
    Right,
    Forward,
    Backward,
    Charge,
    Max,
    Skill1 = Max,
    Skill2,
    Special,
    Special2,
    ExtendCommand = 64,
    StandEx = 64,
    Stand4 = 64,
    Stand5,
    StandExMax,
    ShotEx = 128,
    ArmEx = 160,
    LegEx = 192,
    SpEx = 224
};

enum class ShotCommandCategory : int { None, Shot, Arm, Leg, Special };
enum class ExShotPart : int { None, Arm, Leg };
struct FunnelBackupParams;

struct ShotDefine {
    static constexpr int JustShot = 1; // a flag: the charge was let go just in time
    static ShotCommandType intToCommandType(int command) { return ShotCommandType(command); }
    static bool isShotCategoryCommandId(int command) {
        return (command >= 0 && command <= 8) || command == 64 || command == 65 || (command >= 128 && command < 160);
    }
    static ShotCommandCategory commandTypeToCategory(ShotCommandType command) {
        return isShotCategoryCommandId(int(command)) ? ShotCommandCategory::Shot : ShotCommandCategory::Special;
    }
    static void reactivateFunnel(const FunnelBackupParams&) {}

    using CommandType = ShotCommandType;
    static constexpr int EnemyCommandTypeFindCountMin = 16, EnemyCommandTypeFindCountMax = 256, MaxEventId = 32;

    // What one request says about its shots.
    struct ShotParams {
        engine::Ref<UnitBase> sender;
        UnitActionLockOnOwnerType lockOnOwnerType{1}; // the shooter
        float limitAngle = 15;                        // that the aim may be turned towards the target
        bool deviation = true;                        // aims where the target will be
        engine::Vector3 offsetPosition;
        engine::Quaternion offsetRotation;
        float effectScale = 1;
        bool undeletable = false; // the bullets outlive their owner
    };
};
