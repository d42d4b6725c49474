#pragma once
#include "engine/Component.h"

namespace engine {
struct LayerMask;
}

enum class CollisionAttributeType : int {
    None,
    CommonBullet,
    CommonGimmick,
    Player,
    PlayerBullet,
    PlayerGimmick,
    Enemy,
    EnemyBullet,
    EnemyGimmick,
    Defense,
    Stage
};
ENUM_NAMES(CollisionAttributeType, {"None", 0}, {"CommonBullet", 1}, {"CommonGimmick", 2}, {"Player", 3},
           {"PlayerBullet", 4}, {"PlayerGimmick", 5}, {"Enemy", 6}, {"EnemyBullet", 7}, {"EnemyGimmick", 8},
           {"Defense", 9}, {"Stage", 10})

// Whose side a body is on, and whether it is a bullet.
class CollisionAttribute : public engine::Component {
public:
    using Attribute = CollisionAttributeType;

    void SetAttribute(Attribute value) { attribute = value; }
    bool isBullet() const { return isBullet(attribute); }
    bool isHit(const CollisionAttribute& other) const { return isHit(attribute, other.attribute); }
    bool isSameAttribute(const CollisionAttribute& other) const { return attribute == other.attribute; }

    // `asks` is the body that was touched, or the bullet; the other one comes second.
    static bool isHit(Attribute asks, Attribute other);
    static constexpr bool isBullet(Attribute a) {
        return a == Attribute::CommonBullet || a == Attribute::PlayerBullet || a == Attribute::EnemyBullet;
    }
    static int convertLayerId(Attribute attribute);         // the layer of such bodies
    static engine::LayerMask getLayerMask(Attribute owner); // of what its shots can hit

    void fields(engine::Fields& f) override;

    Attribute attribute{};
    bool pushback = false;
};
