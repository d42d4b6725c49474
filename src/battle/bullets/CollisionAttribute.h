#pragma once
#include "engine/Component.h"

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

// Whose side a body is on, and whether it is a bullet.
class CollisionAttribute : public engine::Component {
public:
    using Attribute = CollisionAttributeType;

    void SetAttribute(Attribute value) { attribute = value; }
    bool isBullet() const {
        return attribute == Attribute::CommonBullet || attribute == Attribute::PlayerBullet ||
               attribute == Attribute::EnemyBullet;
    }
    bool isHit(const CollisionAttribute&) const { return true; }
    static int convertLayerId(Attribute attribute); // the layer of such bodies

    Attribute attribute{};
    bool pushback = false;
};
