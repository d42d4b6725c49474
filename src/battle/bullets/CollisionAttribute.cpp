/*
 * Decides from fixed rules which kinds of bodies can hit each other, and maps a kind to its
 * physics layer and a shooter to the layers its shots look for. The rules are written from the
 * touched body's view, and a bullet's question is turned round to use them.
 */
#include "battle/bullets/CollisionAttribute.h"
#include "engine/Object.h"
#include <array>

COMPONENT(CollisionAttribute)

using Attribute = CollisionAttributeType;
using engine::Layers;

void CollisionAttribute::fields(engine::Fields& f) {
    f("attribute", attribute);
    f("pushback", pushback);
}

bool CollisionAttribute::isHit(Attribute asks, Attribute other) {
    // Swapping happens once at most, since the other body is no bullet here. Defense answers yes
    // to a bullet, but a bullet that asks about Defense gets no.
    if (isBullet(asks)) return !isBullet(other) && other != Attribute::Defense && isHit(other, asks);
    switch (asks) {
    case Attribute::Player:
    case Attribute::PlayerGimmick: return other == Attribute::CommonBullet || other == Attribute::EnemyBullet;
    case Attribute::Enemy:
    case Attribute::EnemyGimmick: return other == Attribute::CommonBullet || other == Attribute::PlayerBullet;
    case Attribute::CommonGimmick:
    case Attribute::Defense: return isBullet(other);
    default: return false;
    }
}

int CollisionAttribute::convertLayerId(Attribute attribute) {
    // Looked up once, at the first call. The names must stay in the order of the enum's values 0
    // to 8.
    static const std::array layers = [] {
        std::array<int, 9> ids;
        const char* names[] = {"Default",       "CommonBullet", "CommonGimmick", "Player",      "PlayerBullet",
                               "PlayerGimmick", "Enemy",        "EnemyBullet",   "EnemyGimmick"};
        for (size_t i = 0; i < ids.size(); i++) ids[i] = Layers::named(names[i]);
        return ids;
    }();
    // Defense and Stage lie past the list and get the default layer, as does a negative value,
    // which turns huge when unsigned.
    return size_t(attribute) < layers.size() ? layers[size_t(attribute)] : layers[0];
}

engine::LayerMask CollisionAttribute::getLayerMask(Attribute owner) {
    return owner == Attribute::EnemyBullet ? Layers::mask({"Player", "PlayerGimmick", "CommonGimmick"})
                                           : Layers::mask({"Enemy", "EnemyGimmick", "CommonGimmick"});
}
