#pragma once
#include "engine/Math.h"
#include <string>
#include <vector>

class UnitBase;

enum class AttackType : int { Normal, Ex, Sp, SpCombo }; // with her weapon, her arms, and two of her special skills

// What an input means: the place of the command that follows, in a command's list. Just: in time.
enum class AttackInputDir : int {
    None,
    Up,
    Down,
    Left,
    Right,
    Counter,
    Cancel,
    JustNone,
    JustUp,
    JustDown,
    JustLeft,
    JustRight
};
enum class AttackCommandType : int { None, Attack_Start = 1, Attack_End = 5, Step = 10, Guard = 11 };
enum class AttackEventType : int {
    None,
    Effect,
    Bullet,
    MotionSpeed,
    Move,
    Break,
    Effect2,
    Bullet2,
    KnockBack,
    DisableSpComboWeapon,
    BulletShotGun,
    Skill
};

// The words of melee attacks.
struct AttackDefine {
    using AttackType = ::AttackType;
    using InputDir = AttackInputDir;
    using CommandType = AttackCommandType;
    using EventType = AttackEventType;

    static InputDir getInputDir(engine::Vector3 direction); // x to the right, y up
    static InputDir inputDirToJustInputDir(InputDir dir) {  // those that have one
        return dir <= InputDir::Right ? InputDir(int(dir) + int(InputDir::JustNone)) : dir;
    }
    static bool isBullet(EventType type) {
        return type == EventType::Bullet || type == EventType::Bullet2 || type == EventType::BulletShotGun;
    }
    static const std::vector<std::string>& getAttackTypeMotionIdList(AttackType type);
    // First × 1000 + second, as her blows have them.
    static int getShortCommandIdAttribute(UnitBase* unit, AttackType type);
};
