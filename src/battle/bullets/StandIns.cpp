// Bodies for what is still to come in this room, so that others can call it.
#include "battle/bullets/BulletBase.h"
#include "battle/bullets/BulletManager.h"
#include "battle/bullets/CollidedAngleCheck.h"
#include "battle/bullets/CollisionAttribute.h"
#include "battle/bullets/CollisionManager.h"
#include "battle/bullets/EffectManager.h"
#include "battle/enemies/EnemyEffect.h"
#include "battle/units/UnitBase.h"
#include "engine/Transform.h"
#include "tables/Enemy_Effect_ParameterTableAccessor.h"

COMPONENT(BulletBase)
COMPONENT(BulletManager)
COMPONENT(CollisionAttribute)
COMPONENT(CollisionManager)
COMPONENT(EffectManager)

void BulletBase::setOwnerUnit(UnitBase* owner) { ownerUnit_ = owner; }
// Read from the transform at each call, so a bullet moved earlier in the same frame already
// answers with its new place.
engine::Vector3 BulletBase::getPosition() const { return transform()->position(); }
// The way the transform faces at the moment of the call; turning the bullet changes the answer at
// once.
engine::Vector3 BulletBase::getDirection() const { return transform()->forward(); }
int CollisionAttribute::convertLayerId(Attribute) { return 0; }
// The answer is false for any angles and any list, an empty one included.
bool CollidedAngleCheck::innerAngles(engine::Quaternion, engine::Vector3, engine::Vector3,
                                     const std::vector<std::shared_ptr<CheckData>>&) {
    return false;
}

// The result is null whatever the name, so a caller has to check it before touching the effect.
Common::EffectBody* EffectManager::create(const std::string&, engine::Transform*, engine::Vector3, engine::Quaternion,
                                          engine::Vector3) {
    return nullptr;
}
engine::Object* EffectManager::playOneShot(const std::string&, engine::Transform*, engine::Vector3, engine::Quaternion,
                                           engine::Vector3) {
    return nullptr;
}
// The pointer comes back empty; test it before reading from it.
std::shared_ptr<EnemyEffect> EffectManager::getEnemyEffect(const std::string&) { return nullptr; }
