#pragma once
#include "base/Hash.h"
#include "battle/enemies/EnemyLinkType.h"
#include <memory>
#include <optional>
#include <string>
#include <vector>

class BattleParamEn;

// All that makes up one kind of enemy. Every enemy of that kind in a battle reads the same record.
class EnemyParams {
public:
    enum class Category : int { Enemy, CommonGimmick, PlayerGimmick, EnemyGimmick };
    enum class Type : int {
        SZako = 0,
        LZako = 1,
        SZakoMulti = 5,
        Humanoid = 10,
        MBossBody = 20,
        MBossPart = 21,
        MBossBroken = 22,
        LBossBody = 30,
        LBossPart = 31,
        LBossBroken = 32,
        LBossTransform = 40,
        BonusContainer = 50,
        BonusItem = 51,
    };
    enum class ShieldType : int { None, Forward, Backward, Upward, Downward, Leftward, Rightward };
    // What an attribute set leaves alone. The resistance to attribute k is 4 << k.
    enum class OverrideAttributeMask : uint32_t {
        Attr1st = 1,
        Attr2nd = 2,
        RegistAttr_Impact = 4,
        RegistAttr_Slash = 8,
        RegistAttr_Physical = 16,
        RegistAttr_Energy = 32,
        RegistAttr_Norm = 64,
        RegistAttr_Volt = 128,
        RegistAttr_Gravity = 256,
        RegistAttr_Fire = 512,
        RegistAttr_Ice = 1024,
        RegistAttr_Light = 2048,
        RegistAttr_Collapse = 4096,
        RegistAttr_Theory = 8192,
        WeakAttr = 16384,
        RegistIcon = 32768,
        RegistWepLongType = 65536,
        RegistWepLong = 131072,
        RegistWepShortType = 262144,
        RegistWepShort = 524288,
        Badstatus = 1048576,
    };
    static constexpr int INVALID_OVERRIDE_RESIST_VALUE = -999; // in an attribute set: keep what there is

    EnemyParams();

    std::string enemyId;
    std::string icon, udIcon; // the second is shown as long as the enemy is unknown
    bool hasUdIcon = false;   // else it is a copy of the first
    std::string model;        // an object template
    Category category{};
    Type type{};
    int attribute1st = 0, attribute2nd = 0, weakAttr = 0;
    float mass = 0;
    float skillPointRatio = 0; // of the points that a hit on this enemy brings
    std::shared_ptr<BattleParamEn> param;
    float correct = 0;
    std::vector<std::string> shotList;
    std::vector<std::string> actionSpawn, actionLeave, actionMain, actionPath; // actions to choose from, by category
    std::vector<std::string> logicIds;
    std::vector<std::string> targetNodes; // nodes that can be aimed at; the first is the enemy's centre
    std::vector<float> targetRadius;
    std::vector<std::string> childIds, childNodes; // parts, and the nodes that they hang on
    EnemyLinkType link{};
    int childChain = 0; // so many of the first parts form a chain
    int spawnLimit = 0; // most enemies that it summons; 0: no limit
    std::vector<std::string> fadeEffect, breakEffect;
    std::string dispName;
    std::optional<std::string> limitBreakName; // of its great attack
    std::string effectNode;                    // where it appears; "": at the enemy itself
    ShieldType shieldType{};
    float shieldAngle = 0;
    std::vector<std::string> registIcons;
    base::Hash overrideMaskId, bonusBuffId;
    float cameraDist = 0, cameraStart = 0, cameraFix = 0;
    std::vector<std::string> demoCameras;
    std::string badStatusResist;

    static bool isGimmick(Category category);
    static bool isBossType(Type type); // a body or a part
    static bool isBossBodyType(Type type);
    static bool isBossBodyTypeNotHumanoid(Type type);
    static bool isBossPartsType(Type type);
    bool isGimmick() const { return isGimmick(category); }
    bool isBoss() const { return isBossType(type); }
    bool isZako() const { return type == Type::SZako || type == Type::LZako || type == Type::SZakoMulti; }
    bool isSynchroBoss() const { return isBossBodyType(type) || type == Type::Humanoid; }
    bool isSynchroZako() const { return type == Type::SZakoMulti; }
    bool isAutoMotion() const;
    bool isEnableTransform() const { return type == Type::LBossTransform; }
    bool isEnableStagger() const;
    bool isEnableBlow() const { return type == Type::SZako || type == Type::Humanoid; }
    bool isExemptionShotRestriction() const { return type == Type::MBossBody || type == Type::LBossBody; }
    bool isEnableAppearEffect() const { return category == Category::Enemy; }
    bool isEnableUnlockEffect() const;
    bool isEnableDamageShake() const;

    // What a stage changes in the row's values, in this order: its attribute set, by the id of its row (0: none), then
    // the looks and icons that follow from the attributes.
    static void overrideAttributeSet(EnemyParams* targetParam, base::Hash attributeSetId);
    static void overrideAppearance(EnemyParams* targetParams);
    static void overrideResistIcons(EnemyParams* targetParams);
};
