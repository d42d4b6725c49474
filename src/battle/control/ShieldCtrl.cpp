#include "battle/control/ShieldCtrl.h"
#include "battle/Battle.h"
#include "battle/BattleDefines.h"
#include "battle/bullets/AdditionalInfo.h"
#include "battle/bullets/BulletBase.h"
#include "battle/bullets/CollidedAngleCheckData.h"
#include "battle/bullets/CollisionAttribute.h"
#include "battle/bullets/CollisionManager.h"
#include "battle/bullets/EffectManager.h"
#include "battle/control/UnitAvatarCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/hud/targets/UIDamageCtrl.h"
#include "battle/shots/FunnelCtrl.h"
#include "battle/skills/SkillBuffParams.h"
#include "battle/units/UnitBattleParam.h"
#include "core/Singleton.h"
#include "engine/Random.h"
#include "engine/Transform.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "gfx/effects/EffectBody.h"
#include "tables/battle/ShieldparameterTableAccessor.h"
#include <cmath>

COMPONENT(UnitCtrl::ShieldCtrl)

namespace UnitCtrl {

using BattleUI::UIDamageType;
using engine::Vector3;
using StateMachineBase::FSMBase;
using Call = ShieldCtrl::ShieldCtrlSignal;
using Signal = FSMBase::Signal;

static ShieldparameterTableAccessor& shields() { return *Singleton<ShieldparameterTableAccessor>::Instance(); }

ShieldCtrl::ShieldCtrl() = default;
ShieldCtrl::~ShieldCtrl() = default;

void ShieldCtrl::setup(UnitBase* owner, const std::string& shieldId) {
    owner_ = owner;
    shieldId_ = shieldId;
    damageShowSeed_ = uint32_t(engine::Random::range(0, 65535));
    if (owner) transform()->setParent(owner->transform(), false);
    if (auto* effects = EffectManager::Instance(); effects && !shieldId.empty())
        for (const std::string& effect : {shields().getTemplateName(shieldId), shields().getEnterEffName(shieldId),
                                          shields().getExitEffName(shieldId)})
            effects->requestCreateEffectTemplate(effect, 4);
    isOwnerUnitReceiver_ = owner && owner->MainCtrl() && owner->MainCtrl()->Receiver;
    battleParam_ = std::make_shared<UnitBattleParam>();
    state_.transition(FSMBase::state<&ShieldCtrl::initState>(this));
}

void ShieldCtrl::setupParam() {
    invincibleAngle_ = shields().getInvincible(shieldId_);
    maxHitPoint_ = hitPoint_ = shields().getHp(shieldId_);
    damageCutRatio_ = shields().getDamageCutRatio(shieldId_);
    absorbRatio_ = shields().getDamageAbsorbRatio(shieldId_);
    collidedAngleData_ =
        std::make_shared<CollidedAngleCheckData>(invincibleAngle_, CollidedCheckOriginType::Sheld, Vector3::forward());
    battleParam_->baseDefence = shields().getDefence(shieldId_);
    const auto resists = shields().getRegistAry(shieldId_);
    for (int k = 0; k < std::min(resists.Count(), UnitBattleParam::getAttackAttributeNum()); k++)
        battleParam_->attrResistList[uint8_t(k)] = resists[k];
    battleParam_->buffParams->finallyReceiveDamagePct = -damageCutRatio_;
    battleParam_->dirty = true;
    battleParam_->calcFixedParams();
}

void ShieldCtrl::release() {
    owner_ = nullptr;
    mainEffParent_ = nullptr;
    mainEffBody_ = nullptr;
    battleParam_ = nullptr;
    collidedAngleData_ = nullptr;
}

void ShieldCtrl::destroyed() {
    if (mainEffBody_ && mainEffParent_) { // back to its pool
        mainEffBody_->stop();
        mainEffBody_->transform()->setParent(mainEffParent_, false);
    }
    if (owner_ && collidedAngleData_) owner_->removeCollidedAngleCheckTarget(collidedAngleData_);
}

// --- up, and broken

void ShieldCtrl::eachUpdate() {
    if (battleParam_) state_.update();
}
bool ShieldCtrl::IsBroken() { return state_.equals(FSMBase::state<&ShieldCtrl::brokenState>(this)); }

int ShieldCtrl::initState(int signal) {
    if (signal == Signal::ENTER) setupParam();
    if (signal == Signal::EXECUTE) state_.transition(FSMBase::state<&ShieldCtrl::waitState>(this));
    return 0;
}

int ShieldCtrl::waitState(int signal) {
    if (signal == Call::PROTECT) state_.transition(FSMBase::state<&ShieldCtrl::protectState>(this));
    return 0;
}

int ShieldCtrl::protectState(int signal) {
    auto playOnce = [&](const std::string& id) {
        if (auto* effects = EffectManager::Instance()) effects->playOneShot(id, transform(), {}, {}, Vector3::one());
    };
    if (signal == Signal::ENTER) {
        if (!mainEffBody_ && !shieldId_.empty()) createShield();
        setVisible(true);
        playOnce(enterEffId_);
        if (owner_) owner_->addCollidedAngleCheckTarget(collidedAngleData_);
    } else if (signal == Signal::EXECUTE) {
        if (hitPoint_ <= 0) {
            breakShield();
            return 0;
        }
        const UnitAvatarCtrl* avatar = owner_ ? owner_->AvatarCtrl() : nullptr;
        const engine::Object* figure = avatar ? avatar->getAvatarObj() : nullptr;
        if (figure && figure->isActive() != isMainEffVisible_) setVisible(figure->isActive());
    } else if (signal == Signal::EXIT) {
        setVisible(false);
        playOnce(exitEffId_);
        if (owner_) owner_->removeCollidedAngleCheckTarget(collidedAngleData_);
    } else if (signal == Call::BROKEN) {
        state_.transition(FSMBase::state<&ShieldCtrl::brokenState>(this));
    } else if (signal == Call::RESET) {
        resetParam();
        state_.transition(FSMBase::state<&ShieldCtrl::waitState>(this));
    }
    return 0;
}

int ShieldCtrl::brokenState(int signal) {
    if (signal == Call::REPAIR || signal == Call::RESET) {
        resetParam();
        state_.transition(FSMBase::state<&ShieldCtrl::waitState>(this));
    }
    return 0;
}

void ShieldCtrl::setVisible(bool visible) {
    if (!mainEffBody_) return;
    isMainEffVisible_ = visible;
    visible ? mainEffBody_->play() : mainEffBody_->stop();
}

void ShieldCtrl::createShield() {
    enterEffId_ = shields().getEnterEffName(shieldId_);
    exitEffId_ = shields().getExitEffName(shieldId_);
    auto* effects = EffectManager::Instance();
    mainEffBody_ =
        effects ? effects->create(shields().getTemplateName(shieldId_), transform(), {}, {}, Vector3::one()) : nullptr;
    auto* body = object()->getOrAdd<engine::RigidBody>();
    body->useGravity = false;
    body->constraints = 126 /* nothing moves it */;
    object()->getOrAdd<CollisionAttribute>()->SetAttribute(CollisionAttributeType::PlayerGimmick);
    if (mainEffBody_) {
        mainEffParent_ = mainEffBody_->transform()->parent();
        mainEffBody_->transform()->setParent(transform());
        if (auto* own = mainEffBody_->get<engine::RigidBody>()) engine::destroyNow(own); // the shield is one body
    }
    object()->setLayerOfBranch(engine::Layers::named("PlayerGimmick"));
}

// --- hit

void ShieldCtrl::onHit(const engine::Contact& contact) {
    if (!contact.other) return;
    engine::RigidBody* body = contact.other->attachedBody();
    engine::Object* other = body ? body->object() : contact.other->object();
    auto *attribute = other->get<CollisionAttribute>(), *own = get<CollisionAttribute>();
    auto* bullet = other->get<BulletBase>();
    if (attribute && attribute->isBullet() && own && own->isHit(*attribute) && bullet && CollisionManager::Instance())
        CollisionManager::Instance()->addHitCheckTargetIfNeeded(bullet, this, AdditionalInfo(this, contact.position));
}

bool ShieldCtrl::hit(BulletBase* bullet, AdditionalInfo& info) {
    if (hitPoint_ <= 0 && !IsBroken()) breakShield();
    if (hitPoint_ <= 0 || !bullet || !battleParam_) return false;
    const float damage = std::ceil(
        battleParam_->calcDamage(bullet->getBulletAttackParams(), bullet->calcDecayBulletDamageRatio(), info));
    if (owner_ && owner_->EnableBulletDamage())
        showDamage(damage, FunnelCtrl::getFunnelOwner(bullet, bullet->getOwnerUnit()), UIDamageType::Normal);
    playBulletEffect(bullet, info);
    if (isOwnerUnitReceiver_) return true; // her own device counts
    hitPoint_ = std::max(0.f, hitPoint_ - damage);
    if (hitPoint_ == 0) breakShield();
    const float healed = std::ceil(damage * absorbRatio_);
    if (owner_ && healed > 0) {
        showDamage(healed, owner_, UIDamageType::Recover);
        owner_->recoverHitPoint(int(healed));
        owner_->refreshHitPointBar();
    }
    return true;
}

void ShieldCtrl::showDamage(float damage, UnitBase* triggerUnit, UIDamageType kind) {
    auto* ui = BattleUI::BattleUICtrl::Instance();
    if (!ui || damage < 0 || !owner_ || !owner_->isShowDamage(triggerUnit)) return;
    const engine::Component* at = kind == UIDamageType::Normal && mainEffBody_
                                      ? static_cast<engine::Component*>(mainEffBody_.get())
                                      : owner_.get();
    ui->emitDamageValue({at->transform(), damage, kind, {}, ++damageShowSeed_, {}});
}

void ShieldCtrl::playBulletEffect(BulletBase* bullet, const AdditionalInfo& info) {
    if (!owner_) return;
    const Vector3 centre = (mainEffBody_ ? mainEffBody_->transform() : transform())->position();
    if (!bullet->getHitEffectId().empty())
        owner_->playHitEffect(bullet->getHitEffectId(), info.hitPosition, {},
                              engine::Quaternion::look(info.hitPosition - centre), bullet->getHitEffectScale());
    if (BattleDefines* defines = Battle::Instance() ? Battle::Instance()->Defines() : nullptr)
        owner_->playSE(
            defines->getString(bullet->isContactAttack() ? "reduceDamageSeIdShort" : "reduceDamageSeIdLong"));
}

}
