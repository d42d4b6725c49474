#pragma once
#include "engine/Math.h"
#include "engine/Ref.h"
#include <functional>
#include <memory>
#include <string>

class BulletBase;
class ShotCommandReserve;
class ShotCtrl;
class TargetBase;
class UnitBase;
class UnitLockCtrl;
struct FunnelBackupParams;
struct ShotEvent;
struct ShotSpread;
enum class SetoffDeleteType : int;
enum class SetoffType : int;
enum class ShotCauseType : int;
enum class UnitActionLockOnOwnerType : int;
enum class WeaponPart : int;
namespace engine {
class Object;
class Transform;
}

// What a shot is asked for with. Some values have several names: the ranges of extended commands begin with them.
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

enum class ShotCommandCategory : int { Invalid, Shot, Arm, Leg, Sp, ShotEx, ArmEx, LegEx, SpEx };
enum class ShotEventType : int {
    None,
    Effect,
    Bullet,
    Funnel,
    Step,
    Motion,
    KnockBack,
    Constraint,
    LookAt,
    EffectSet, // by the attribute of the shot
    Skill,
    Move,
    Break,
    CmdReserve,
    useStamina,
    BulletEffect, // a bullet that hits nobody
    EffectV2,
    Freeze = 98,
    Command
};
enum class ShotType : int { None, Standard, Gatling, MultiLock, AddBullet, EnemyMulti };
enum class ShotAxisType : int {
    None,
    Forward,
    Up,
    FwFanCenter,
    FwFanRight,
    FwFanLeft,
    FwAround,
    UpAround,
    FwFanCenterReverse,
    UpRight,
    UpLeft,
    RightFanCenter,
    RightFanCenterReverse,
    LeftFanCenter,
    LeftFanCenterReverse,
    UpToDown
};
enum class ShotBulletAngleType : uint8_t { None, Random, Offset };
enum class ExShotPart : int { None, Arm, Leg };

// The words of everything that a unit fires, and how a bullet or a funnel of it is made.
struct ShotDefine {
    using CommandType = ShotCommandType;
    using CommandCategory = ShotCommandCategory;
    using EventType = ShotEventType;
    using AxisType = ShotAxisType;
    using BulletAngleType = ShotBulletAngleType;
    using CommandReserve = ShotCommandReserve;
    using ShotSpread = ::ShotSpread;
    using ShotType = ::ShotType;
    using ExShotPart = ::ExShotPart;
    using SetoffType = ::SetoffType;
    using SetoffDeleteType = ::SetoffDeleteType;

    static constexpr int MaxStandExCount = 8, MaxShotExCount = 16, MaxArmExCount = 16, MaxLegExCount = 16,
                         MaxSpExCount = 16;
    static constexpr int EnemyCommandTypeFindCountMin = 16, EnemyCommandTypeFindCountMax = 256, MaxEventId = 32;

    struct ShotFlag {
        static constexpr uint16_t None = 0, JustShot = 1; // let go just in time
        static constexpr bool check(uint16_t flagBits, uint16_t shotFlag) { return (flagBits & shotFlag) != 0; }
    };

    struct Range { // from `Begin` to just below `End`
        Range() = default;
        explicit Range(const std::vector<float>& values)
            : Begin(values.size() > 0 ? values[0] : 0), End(values.size() > 1 ? values[1] : 0) {}
        bool isInRange(float value) const { return value >= Begin && value < End; }
        bool isValid() const { return Begin != End && End > 0; }
        float Begin = 0, End = 0;
    };

    // What one request says about its shots.
    struct ShotParams {
        static UnitLockCtrl* getLockCtrl(UnitBase* shotOwner, const ShotParams& shotParams); // that finds the target

        engine::Ref<UnitBase> sender;
        UnitActionLockOnOwnerType lockOnOwnerType{1}; // the shooter
        float limitAngle = 15;                        // that the aim may be turned towards the target
        bool deviation = true;                        // aims where the target will be
        engine::Vector3 offsetPosition;
        engine::Quaternion offsetRotation;
        float effectScale = 1;
        bool undeletable = false; // the bullets outlive their owner
    };

    // An event is over: a command waits for all of its own.
    using ShotComplete = std::function<void(UnitBase* parent, const ShotEvent& evt, BulletBase* parentBullet)>;

    // What a routine that fires works with.
    struct Trigger {
        engine::Ref<UnitBase> parent;
        std::shared_ptr<ShotCtrl> shotCtrl;
        std::shared_ptr<const ShotEvent> evt;
        ShotParams shotParams;
        engine::Ref<BulletBase> bullet; // that releases the shot; null: the unit does
        ShotComplete callback;
        int attribute = 0; // of all its bullets, whatever her skills do meanwhile
    };

    // --- command ids

    static ShotCommandType intToCommandType(int command) { return ShotCommandType(command); }
    static ShotCommandCategory commandIdToCategory(int command);
    static ShotCommandCategory commandTypeToCategory(ShotCommandType command) {
        return commandIdToCategory(int(command));
    }
    static bool isShotCategory(ShotCommandCategory category) {
        return category == ShotCommandCategory::Shot || category == ShotCommandCategory::ShotEx;
    }
    static bool isShotCategoryCommandId(int command) { return isShotCategory(commandIdToCategory(command)); }
    static bool isSkillCommandId(int command); // also extended ones
    static bool isSkillCommand(int command) { return command >= 9 && command <= 12; }
    static bool isSkillCommand(const std::string& command);
    static bool isSpCommand(int command) { return command == 11 || command == 12; }
    static bool isChargeCommand(int command) { return command == int(ShotCommandType::Charge); }
    static bool isExtendCommandCategory(ShotCommandCategory category) { return category >= CommandCategory::ShotEx; }
    static bool isExtendCommandCategory(int command) { return isExtendCommandCategory(commandIdToCategory(command)); }
    static ShotCommandCategory extendCommandToStandardCommand(ShotCommandCategory category);
    static bool isInvalidExtendCategory(int prevCommand, int nextCommand); // true: one may follow the other
    static WeaponPart commandIdToWeaponPart(int command);
    static ShotCauseType getShotCause(int command, bool isExShot, bool isAltShot);
    static std::string shotNodeToCartridgeNode(const std::string& shotNode); // "": it ejects no cases
    // First × 1000 + second, as bullets of that command have them.
    static int getLongCommandIdAttribute(UnitBase* unit, int command, ExShotPart part, bool isAltShotSetup);

    // --- bullets

    struct BulletOrder {
        UnitBase* parent = nullptr;
        ShotCtrl* shotCtrl = nullptr;
        const ShotEvent* evt = nullptr;
        TargetBase* targetBase = nullptr; // null: none
        engine::Transform* node = nullptr;
        engine::Vector3 forward;
        const ShotParams* shotParams = nullptr;
        const ::ShotSpread* shotSpread = nullptr;
        int attribute = 0;
        BulletBase* parentBullet = nullptr; // null: the unit fires it
        int index = 0;                      // within its event
    };
    static engine::Object* createBullet(const BulletOrder& order); // null: there is none of that kind
    static void setBulletAttackParams(BulletBase* bullet, UnitBase* parent, const ShotEvent& evt);
    static engine::Vector3 getForward(UnitBase* parent, engine::Transform* node);
    static void activateSkill(UnitBase* parent); // those that wait for an attack
    static void shotRecoil(UnitBase* parent, const ShotEvent& evt, int count, bool force);

    // --- directions

    static engine::Vector3 calcDirection(engine::Vector3 forward, const ::ShotSpread& spread);
    static engine::Quaternion calcBulletAngleQuat(ShotCtrl& shotCtrl, const ShotEvent& evt,
                                                  const engine::Transform* node);
    struct GhostRange {
        float min = 0, max = 0;
    };
    static engine::Vector3 calcGhostTarget(engine::Vector3 position, const TargetBase* targetBase,
                                           engine::Vector3 bulletDir, const ::ShotSpread& spread, GhostRange range);

    // --- funnels

    struct FunnelOrder {
        UnitBase* parent = nullptr;
        const ShotEvent* evt = nullptr;
        engine::Transform* node = nullptr;
        engine::Vector3 forward;
        const ::ShotSpread* shotSpread = nullptr;
        int index = 0;
        uint32_t seed = 0;
    };
    static engine::Object* createFunnel(const FunnelOrder& order); // null: there is none left
    static void reactivateFunnel(const FunnelBackupParams& backupParams);
};
