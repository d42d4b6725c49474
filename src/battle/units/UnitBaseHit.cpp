// What happens when something hits a unit.
#include "app/OptionParameters.h"
#include "battle/Battle.h"
#include "battle/BattleDefines.h"
#include "battle/BattleLogManager.h"
#include "battle/BattleScore.h"
#include "battle/SoundGap.h"
#include "battle/areas/AreaManager.h"
#include "battle/areas/BattleScriptActionEventType.h"
#include "battle/areas/WaveManager.h"
#include "battle/bullets/AdditionalInfo.h"
#include "battle/bullets/BulletBase.h"
#include "battle/bullets/BulletParams.h"
#include "battle/bullets/CollidedAngleCheck.h"
#include "battle/bullets/CollisionAttribute.h"
#include "battle/bullets/CollisionManager.h"
#include "battle/bullets/EffectManager.h"
#include "battle/cameras/BattleCameraCtrl.h"
#include "battle/cameras/BattleCameraSwitcher.h"
#include "battle/control/PlayerActionCtrl.h"
#include "battle/control/UnitAvatarCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/control/UnitMoveCtrl.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/hud/party/UIHPBar.h"
#include "battle/hud/targets/UIDamageCtrl.h"
#include "battle/shots/AttackBase.h"
#include "battle/shots/AttackCtrl.h"
#include "battle/shots/FunnelCtrl.h"
#include "battle/skills/SkillBuffParams.h"
#include "battle/skills/UnitBadStatusCtrl.h"
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitBattleParam.h"
#include "battle/units/UnitManager.h"
#include "core/Singleton.h"
#include "core/time/AppTime.h"
#include "engine/Transform.h"
#include "engine/drawing/Camera.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/RigidBody.h"
#include "engine/physics/SphereCollider.h"
#include <cmath>

using BattleUI::BattleUICtrl;
using BattleUI::UIDamageType;
using engine::Quaternion;
using engine::Transform;
using engine::Vector3;

static BattleDefines* defines() { return Battle::Instance() ? Battle::Instance()->Defines() : nullptr; }
static PlayerLog* playerLog() {
    BattleLogManager* logs = Battle::Instance() ? Battle::Instance()->LogMan() : nullptr;
    return logs ? &logs->PlayerLog() : nullptr;
}
static bool isSupporter(const UnitBase& unit) { return unit.MainCtrl() && unit.MainCtrl()->Supporter; }

// --- hit

bool UnitBase::hit(BulletBase* bulletBase, AdditionalInfo& info) {
    const engine::Ref<BulletBase> bullet = bulletBase;
    if (!isAlive || !bullet) return false;
    constexpr int attractingGroup = 3;
    activateSkill();
    bullet->GroupId() == attractingGroup ? execAttraction(bullet, info) : execKnockBack(bullet, info);
    if (UnitBase* owner = bullet->getOwnerUnit()) owner->addAttackHitCount();

    if (bullet->getDamageRatio() > 0) {
        const Availability availability = calcAvailability ? calcAvailability(bullet) : Availability();
        Damage damage;
        damage.bullet = bullet;
        damage.damage = std::ceil(calcDamage ? calcDamage(bullet, info) : 0.f);
        damage.additionalInfo = &info;
        damage.type = availability.type;
        damage.attribute = availability.attribute;
        damage.availability = availability.ratio;
        info.expectedDamageRatio = 0;
        if (EnableBulletDamage()) {
            const float expected = std::ceil(battleParam_->calcExpectedDamage(bullet->getBulletAttackParams(), info));
            if (expected != 0) info.expectedDamageRatio = damage.damage / expected;
        }
        if (linkUnit_) {
            damage.targetNode = transform();
            if (linkUnit_->addLinkDamage(damage) && onDamageCallback)
                onDamageCallback(bullet, &info, info.hitPosition, damage.damage);
        } else {
            addDamage(damage);
        }
    }
    activateSkill();
    return true;
}

bool UnitBase::addLinkDamage(const Damage& damage) {
    if (!linkUnit_) return addDamage(damage);
    const engine::Ref<BulletBase> bullet = damage.bullet;
    if (!linkUnit_->addLinkDamage(damage)) return false;
    if (onDamageCallback)
        onDamageCallback(bullet, damage.additionalInfo,
                         damage.additionalInfo ? damage.additionalInfo->hitPosition : getCenter(), damage.damage);
    return true;
}

// --- damaged

bool UnitBase::addDamage(const Damage& hit) {
    if (debugDamageDisable_g) return false;
    const engine::Ref<BulletBase> bullet = hit.bullet; // what follows may free it
    const Vector3 hitPosition = hit.additionalInfo ? hit.additionalInfo->hitPosition : getCenter();
    if (hit.isShowInfo && EnableBulletDamage()) showDamage(hit.damage, bullet, hit.type, hit.attribute, hit.targetNode);
    if (bullet) playHit(*bullet, *hit.additionalInfo);

    const float before = getHitPoint();
    bool isTaken = false;
    if (hit.damage > 0) {
        engine::Ref<UnitBase> attacker = bullet ? bullet->getOwnerUnit() : nullptr;
        if (attacker && attacker->FunnelCtrl()) attacker = attacker->FunnelCtrl()->OwnerUnit();
        // Other players' devices see to the hits of their own characters.
        const bool isOthers = isSynchronize && attacker && !attacker->isCurrentPlayer();
        if (EnableBulletDamage() && !isOthers) isTaken = basicAddDamage(hit.damage);
        if (bullet) {
            const float damageRatio = bullet->getDamageRatio();
            if (bullet->addDamageCallback) bullet->addDamageCallback(bullet, this, hit.damage, hitPosition);
            if (attacker) {
                attacker->addWreakDamage(hit.damage);
                if (auto* score = BattleScore::Instance())
                    score->onHit({attacker, this, damageRatio, hit.availability, hit.damage, before});
            }
        }
    }
    if (hitPoint_ <= 0) {
        onDeadUnit(bullet, hitPosition);
        return isTaken;
    }
    if (hit.damage > 0 && avatarCtrl_) avatarCtrl_->activeShake();
    if (isHitBulletLog(hit.damage, bullet)) {
        if (PlayerLog* log = playerLog()) log->addHitBullet(objId.PlayerSlot(), isSupporter(*this));
        if (isCurrentPlayer()) {
            if (AreaManager* area = Battle::Instance()->AreaMan())
                area->pushActionEvent(this, BattleScriptActionEventType::BulletHit);
            BattleUI::UIHPBar::isPerfect_g = false;
        }
    }
    if (onDamageCallback) onDamageCallback(bullet, hit.additionalInfo, hitPosition, hit.damage);
    return isTaken;
}

bool UnitBase::basicAddDamage(float damage) {
    if (!EnableDamage()) return false;
    const bool isHost = !Battle::Instance() || Battle::Instance()->IsHost();
    if (!isSynchronize || isHost) {
        hitPoint_ = std::max(0.f, hitPoint_ - damage);
        totalDamage_ += damage;
        PlayerLog* log = mainCtrl_ ? playerLog() : nullptr;
        if (log) log->addDamage(objId.PlayerSlot(), isSupporter(*this), int(damage));
    } else {
        accumulatedDamage_ += damage;
    }
    if (hitPoint_ <= 0 && (!EnableDead() || !EnableDeadTutorial() || checkEndureDeathSkill())) {
        hitPoint_ = 1;
        endEndureDeathSkill();
    }
    refreshHitPointBar();
    return true;
}

bool UnitBase::checkEndureDeathSkill() const {
    return isPlayerActress() && battleParam_ && battleParam_->buffParams->endureDeath.IsEnableInvoke();
}

void UnitBase::endEndureDeathSkill() {
    if (!isPlayerActress() || !battleParam_) return;
    auto& endureDeath = battleParam_->buffParams->endureDeath;
    endureDeath.invoke();
    mainCtrl_->setDisableBodyCollider(endureDeath.invincibleTime);
    if (badStatusCtrl_) badStatusCtrl_->reset();
}

// A hit of nothing while she guards doesn't count.
bool UnitBase::isHitBulletLog(float damage, BulletBase* bullet) const {
    if (bullet && bullet->getBulletParams() && bullet->getBulletParams()->hitCountExclusion) return false;
    if (!isPlayerActress() || !Battle::Instance() || !Battle::Instance()->IsInAction()) return false;
    if (!skillCtrl_ || skillCtrl_->IsExecSpSkillFast() || battleParam_->buffParams->isExcludePerfectCheck) return false;
    AttackCtrl* attack = actionCtrl_ ? actionCtrl_->getAttackCtrl() : nullptr;
    AttackBase* current = attack ? attack->getCurrentAttackBase() : nullptr;
    const auto* pattern = current ? current->getCurrentComboPattern() : nullptr;
    return !pattern || damage != 0 || pattern->commandType != AttackCommandType::Guard;
}

// --- dead, and back

void UnitBase::onDeadUnit(BulletBase* bullet, Vector3 hitPosition) {
    if (onDeadCallback) {
        onDeadCallback(bullet, hitPosition);
        if (auto* waves = WaveManager::Instance()) waves->onDestroyCallback(objId);
        if (auto* units = UnitManager::Instance()) units->addDeadunitLog(objId.Id());
    } else if (enableDestroy_ && UnitManager::Instance()) {
        UnitManager::Instance()->removeUnit(this);
    }
    isAlive = false;
}

void UnitBase::resurrection() {
    isAlive = true;
    hitPoint_ = getMaxHitPoint();
    if (onResurrectionCallback) onResurrectionCallback();
}

// --- seen and heard

void UnitBase::playHit(BulletBase& bullet, const AdditionalInfo& info) {
    BattleDefines* constants = defines();
    const UnitBase* owner = bullet.getOwnerUnit();
    const auto sound = [&](base::Hash id) {
        if (SoundGap::passes(id, isCurrentPlayer() || (owner && owner->isCurrentPlayer()))) playSE(id);
    };
    if (constants && info.expectedDamageRatio <= constants->getValue("reduceDamageSeRatio")) {
        sound(base::hashName(
            constants->getString(bullet.isContactAttack() ? "reduceDamageSeIdShort" : "reduceDamageSeIdLong")));
        return;
    }
    if (!bullet.getHitEffectId().empty()) {
        const bool isOwnBlow = enemyBase_ && bullet.isContactAttack() && owner && owner->isCurrentPlayer();
        const Vector3 offset =
            isOwnBlow && constants
                ? calcWorldPosFromCameraPosOffsetVector(info.hitPosition, constants->ShortAttackHitEffectCameraOffset())
                : Vector3();
        playHitEffect(bullet.getHitEffectId(), info.hitPosition, offset,
                      Quaternion::look(info.hitPosition - getCenter()), bullet.getHitEffectScale());
    }
    for (const base::Hash id : bullet.getHitSeIds()) sound(id);
}

void UnitBase::playHitEffect(const std::string& effectId, Vector3 position, Vector3 offset, Quaternion rotation,
                             Vector3 scale) {
    float depth = 1;
    if (auto* camera = BattleCameraCtrl::Instance())
        depth = std::clamp(camera->transform()->pointToLocal(position).z / HIT_EFFECT_SCALE_RANGE_MIN,
                           HIT_EFFECT_VIEW_SCALE_MIN, 1.f);
    const float x = xorshift_.range(-0.25f, 0.25f);
    const float y = xorshift_.range(-1.f, 1.f);
    if (auto* effects = EffectManager::Instance())
        effects->playOneShot(effectId, nullptr, position + offset + rotation * (Vector3(x, y) * depth), rotation,
                             scale);
}

Vector3 UnitBase::calcWorldPosFromCameraPosOffsetVector(Vector3 position, float length) const {
    engine::Camera* camera = nullptr;
    if (auto* cameras = BattleCameraSwitcher::Instance()) camera = cameras->CurrentCamera();
    if (!camera && BattleCameraCtrl::Instance()) camera = BattleCameraCtrl::Instance()->getCameraComponent();
    return camera ? (camera->transform()->position() - position).normalized() * length : Vector3();
}

void UnitBase::showDamage(float damage, BulletBase* bullet, BattleUI::ResistType type, std::optional<uint8_t> attribute,
                          Transform* targetNode) {
    if (damage < 0 || !dispDamage_) return;
    const bool isCurrent = isCurrentPlayer();
    UnitBase* owner = bullet ? bullet->getOwnerUnit() : nullptr;
    emitDamageValue({damage, FunnelCtrl::getFunnelOwner(bullet, owner),
                     isCurrent ? UIDamageType::Player : UIDamageType::Normal, type, attribute, targetNode});
    if (isCurrent) return playDamageGlitchFxByDamage(damage);
    if (!owner || !owner->isCurrentPlayer()) return;
    const auto& shake = bullet->getShakeParams();
    auto* cameras = BattleCameraSwitcher::Instance();
    if (cameras && shake.time > 0) cameras->addShakeForce(shake.vector, shake.wait, shake.time);
}

void UnitBase::emitDamageValue(const DamageValue& value) {
    auto* ui = BattleUICtrl::Instance();
    if (!ui || !isShowDamage(value.triggerUnit)) return;
    const bool isUnseen = enemyBase_ && !enemyBase_->IsVisible();
    ui->emitDamageValue({isUnseen && value.targetNode ? value.targetNode : transform(), value.damage, value.kind,
                         value.type, ++damageShowSeed_, value.attribute});
}

bool UnitBase::isShowDamage(const UnitBase* triggerUnit) const {
    switch (Singleton<Config::OptionParameters>::Instance()->BattleDamageShowMode) {
    case 1: return isCurrentPlayer() || (triggerUnit && triggerUnit->isCurrentPlayer());
    case 2: return false;
    default: return true;
    }
}

void UnitBase::showRecoveryValue(float value, UnitBase* triggerUnit) {
    if (isCurrentPlayer() && EnableBulletDamage())
        emitDamageValue({value, triggerUnit, UIDamageType::Recover, {}, {}, nullptr});
}

void UnitBase::playDamageGlitchFxByDamage(float damage) {
    if (auto* ui = BattleUICtrl::Instance())
        ui->playDamageGlitchFx(damageGlitchPowMax_g *
                               engine::clamp01(damage / (getMaxHitPoint() * damageGlitchHpRatio_g)));
}

// --- pushed and pulled

void UnitBase::execKnockBack(BulletBase* bullet, const AdditionalInfo&) {
    const float force = bullet->getKnockBackForce();
    if (!(force > 0)) return;
    UnitBase* owner = bullet->getOwnerUnit();
    const bool isLight = mass_ < knockBackLimit_;
    switch (bullet->getKnockBackType()) {
    case KnockBackType::Direction:
        if (isLight) setKnockBackParams(force, bullet->getDirection(), true);
        break;
    case KnockBackType::Center:
        if (isLight) setKnockBackParams(force, getCenter() - bullet->getPosition(), true);
        break;
    case KnockBackType::Position: { // both, by their mass
        if (!owner) break;
        const bool isOwnerLight = owner->mass_ < knockBackLimit_;
        const float all = isLight && isOwnerLight ? owner->mass_ + mass_ : 0;
        const Vector3 way = getCenter() - owner->getCenter();
        if (isLight) setKnockBackParams(all > 0 ? force * owner->mass_ / all : force, way, true);
        if (isOwnerLight) owner->setKnockBackParams(all > 0 ? force * mass_ / all : force, -way, true);
        break;
    }
    case KnockBackType::Self:
        if (owner) owner->setKnockBackParams(force, -owner->transform()->forward(), false);
        break;
    default: break;
    }
}

void UnitBase::execAttraction(BulletBase* bullet, const AdditionalInfo&) {
    const float force = bullet->getKnockBackForce();
    if (!(force > 0) || bullet->getKnockBackType() != KnockBackType::Center) return;
    const Vector3 way = bullet->getPosition() - getCenter();
    setAttractionParams(force, way.length(), way.normalized());
}

void UnitBase::setAttractionParams(float power, float distance, Vector3 direction) {
    if (moveCtrl_) moveCtrl_->setAttractionParams(power, distance, direction);
}

// Only characters can be pushed.
void UnitBase::setKnockBackParams(float force, Vector3 vector, bool checkSuperArmor) {
    if (!mainCtrl_ || (checkSuperArmor && mainCtrl_->isSuperArmor())) return;
    knockBackForce_ = force;
    knockBackVector_ = vector.normalized();
}

void UnitBase::resetKnockBackParams() {
    knockBackForce_ = 0;
    knockBackVector_ = {};
}

void UnitBase::updateKnockBack() {
    const float ratio = Common::AppTime::TimeScale() * Common::AppTime::DeltaRatio();
    if (Common::AppTime::TimeScale() == 0 || !(knockBackForce_ > 0)) return;
    transform()->setPosition(transform()->position() + knockBackVector_ * (knockBackForce_ * ratio));
    knockBackForce_ -= knockBackForce_ * 0.25f * ratio;
    if (knockBackForce_ < 0.01f) resetKnockBackParams();
}

// --- touched

// The other one is whoever has the collider's body.
static engine::Object* bodyOf(engine::Collider& collider) {
    engine::RigidBody* body = collider.attachedBody();
    return body ? body->object() : collider.object();
}

void UnitBase::onHit(const engine::Contact& contact) {
    if (!contact.other) return;
    auto* attribute = bodyOf(*contact.other)->get<CollisionAttribute>();
    if (!attribute) return;
    if (attribute->isBullet())
        onHitBullet(contact, *attribute);
    else if (contact.other->object()->layer() == engine::Layers::named("PushBack"))
        onHitPushBack(contact);
}

void UnitBase::onHitBullet(const engine::Contact& contact, const CollisionAttribute& attribute) {
    auto* own = get<CollisionAttribute>();
    auto* bullet = bodyOf(*contact.other)->get<BulletBase>();
    if (!own || !own->isHit(attribute) || !bullet || !checkCollidedAngle(bullet->getHitDirectionBase())) return;
    if (auto* collisions = CollisionManager::Instance())
        collisions->addHitCheckTargetIfNeeded(bullet, this, AdditionalInfo(this, contact.position));
}

void UnitBase::onHitPushBack(const engine::Contact& contact) {
    if (!moveCtrl_) return;
    moveCtrl_->hitPushBack = true;
    moveCtrl_->hitPosition = contact.position;
    moveCtrl_->hitPushVector = contact.normal;
    const bool isRound =
        dynamic_cast<engine::SphereCollider*>(contact.other) || dynamic_cast<engine::CapsuleCollider*>(contact.other);
    if (debugHitPushVectorOnlyXZ_g && isRound && defines())
        moveCtrl_->hitPushVector = horizontalizeIfNeeded(contact.normal, defines()->hitPushVectorAdjustAngleThreshold);
}

Vector3 UnitBase::horizontalizeIfNeeded(Vector3 vector, float angleThreshold) {
    const Vector3 flat = Vector3(vector.x, 0, vector.z).normalized();
    return engine::angle(vector.normalized(), flat) <= angleThreshold ? flat * vector.length() : vector;
}

Transform* UnitBase::getAnchorForCheckCollidedAngle() const {
    Transform* anchor = enemyBase_ ? enemyBase_->Anchor() : nullptr;
    return anchor ? anchor : transform();
}

bool UnitBase::checkCollidedAngle(Vector3 targetPosition) const {
    if (collidedCheckTargets_.empty()) return true;
    const Transform* anchor = getAnchorForCheckCollidedAngle();
    return !CollidedAngleCheck::innerAngles(anchor->rotation(), anchor->up(), targetPosition - anchor->position(),
                                            collidedCheckTargets_);
}
