#include "battle/shots/ShotDefine.h"

// Bodies for what waits for the bullets.
engine::Object* ShotDefine::createBullet(const BulletOrder&) { return nullptr; }
void ShotDefine::setBulletAttackParams(BulletBase*, UnitBase*, const ShotEvent&) {}
engine::Vector3 ShotDefine::getForward(UnitBase*, engine::Transform*) { return engine::Vector3::forward(); }
void ShotDefine::activateSkill(UnitBase*) {}
void ShotDefine::shotRecoil(UnitBase*, const ShotEvent&, int, bool) {}
engine::Object* ShotDefine::createFunnel(const FunnelOrder&) { return nullptr; }
void ShotDefine::reactivateFunnel(const FunnelBackupParams&) {}
