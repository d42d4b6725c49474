// A flight from its first tick to the pool.
#include "battle/bullets/BulletBase.h"
#include "battle/Battle.h"
#include "battle/BattleDefines.h"
#include "battle/BattleScore.h"
#include "battle/areas/AreaFinishCondition.h"
#include "battle/areas/AreaManager.h"
#include "battle/areas/WaveManager.h"
#include "battle/bullets/BulletCollider.h"
#include "battle/bullets/BulletManager.h"
#include "battle/bullets/CollisionAttribute.h"
#include "battle/bullets/SetoffCollider.h"
#include "battle/shots/ShotCtrl.h"
#include "battle/skills/SkillBuffBulletParams.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/Diagnostics.h"
#include "core/time/AppTime.h"
#include "engine/Transform.h"
#include "engine/drawing/ParticleSystem.h"
#include "engine/drawing/RibbonTrail.h"
#include "engine/drawing/TrailRenderer.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/RigidBody.h"
#include "gfx/PropertyBlockBinder.h"
#include "gfx/effects/EffectBody.h"
#include "sound/Player.h"

using Common::AppTime;
using engine::Quaternion;
using engine::Vector3;

COMPONENT(BulletBase)

BulletBase::BulletBase() = default;
// Defined here because the header only declares PropertyBlockBinder, and destroying the unique_ptr
// to it needs the whole type.
BulletBase::~BulletBase() = default;

void BulletBase::fields(engine::Fields& f) {
    f("fadeInTime_", fadeInTime_);
    f("fadeOutTime_", fadeOutTime_);
    f("setoffUpdatedDelay_", setoffUpdatedDelay_);
}

void BulletBase::created() { collectComponent(); }

void BulletBase::destroyed() {
    if (bulletCollider_) bulletCollider_->free();
    addDamageCallback = nullptr;
}

// --- what its object has

template <class T>
static void take(engine::Ref<T>& into, T* found) {
    // What is already set stays.
    if (!into) into = found;
}

// Runs once for each object, from created() or the first setup(), whichever comes first. A second
// run would add every mesh to meshes_ again, and could read the trail's lifetime while a pause has
// changed it.
void BulletBase::collectComponent() {
    if (std::exchange(isCollected_, true)) return;
    take(collisionAttribute_, get<CollisionAttribute>());
    take(rigidBody_, get<engine::RigidBody>());
    take(capsuleCollider_, get<engine::CapsuleCollider>());
    take(collider_, getInChildren<engine::Collider>(true));
    take(trail_, getInChildren<engine::TrailRenderer>(true));
    take(piTrail_, getInChildren<engine::RibbonTrail>(true));
    take(particle_, getInChildren<engine::ParticleSystem>(true));
    take(effectBody_, getInChildren<Common::EffectBody>(true));
    for (auto* mesh : object()->getAllInChildren<engine::MeshRenderer>(true)) meshes_.push_back(mesh);
    if (trail_) trailFadeTime_ = trail_->lifetime;
    cutOffBlockBinder_ = std::make_unique<Core::Mesh::PropertyBlockBinder>("_Cutoff");
}

// --- a flight begins

void BulletBase::setup(std::shared_ptr<const BulletParams> params) {
    if (!params) Diagnostics::Error::stop("param is null");
    params_ = std::move(params);
    collectComponent();
    shotCause_ = ShotCauseType::None;
    // A trail that destroys itself would take a pooled object with it.
    if (trail_) trail_->autodestruct = false;
    if (effectBody_) effectBody_->stop();
}

void BulletBase::play(bool isBulletEffect) {
    flights_++;
    // Wipes owner, target, shot controller, nodes and callback of the last flight, so they have to
    // be set after play().
    reset();
    isMove_ = flight_.typeId != Type::Custom;
    if (isMove_) correctState_ = flight_.typeId == Type::Homing ? CorrectState::Ready : CorrectState::None;
    object()->setActive(true); // also without a body that does so
    if (effectBody_)
        effectBody_->play();
    else if (particle_)
        particle_->play();
    // Where the effect's animator drives the alpha, the mesh is left to it.
    if (isMove_ && !isEffectAnimFade_) fadeInMesh();
    isBulletEffect_ = isBulletEffect;

    auto* bullets = BulletManager::Instance();
    if (!bullets) return;
    // The manager's colliders replace the physics ones for good: both components are destroyed,
    // and as components are collected only once, later flights find them null as well.
    if (bullets->UseBulletCollider()) {
        engine::destroy(rigidBody_.get());
        engine::destroy(collider_.get());
        rigidBody_ = nullptr;
        collider_ = nullptr;
    }
    const auto side = getBulletCollisionAttribute();
    // Needed as soon as either half of the physics pair is missing. A mere effect gets none, and
    // so has no collider from the manager to hit with.
    if (!isBulletEffect_ && (!rigidBody_ || !collider_) && (bulletCollider_ = bullets->allocCollider())) {
        bulletCollider_->setAttribute(side);
        bulletCollider_->setRadius(colliderRadius2_);
        bulletCollider_->setScale(1);
        bulletCollider_->setEnable(true);
    }
    if (params_->setoffType_ == SetoffType::Fixed && (setoffCollider_ = bullets->allocSetoffCollider())) {
        setoffCollider_->setup(transform(), side, params_->setoffValues_.x, params_->setoffValues_.y, flight_.lifeTime);
        // The link lets the collider be matched to this bullet, which forgets it through
        // removeSetoffCollider().
        setoffCollider_->setLinkBullet(this);
        setoffCollider_->setDeleteType(params_->setoffDeleteType_);
    }
}

void BulletBase::reset() {
    const BulletParams& params = *params_;
    // A copy, so that changes to speed or range stay with this flight and don't reach other
    // bullets with the same parameters.
    flight_ = params;
    damageRatio_ = params.damageRatio;
    colliderRadius2_ = params.collisionRadius2;
    effectScale_ = lastEffectScale_ = params.effectScale;
    muzzleEffectScale_ = params.muzzleEffectScale;
    // The origin is only a stopgap until setPosition().
    transform()->setLocal({}, {}, effectScale_);

    isFinish_ = finishTrigger_ = isDestroy_ = isPaused_ = false;
    isRangeOver_ = isHit_ = onHitTrigger_ = undeletable_ = satelliteFirst_ = false;
    isFirstUpdate_ = isFirstDamage_ = fadeIn_ = isTurned_ = true;
    processTime_ = moveDistance_ = roll_ = 0;
    direction_ = Vector3::forward();
    hitPosition_ = ghostTargetPosition_ = {};
    ownerUnit_ = nullptr;
    targetBase_ = nullptr;
    shotCtrl_.reset();
    attachNode_ = satelliteNode_ = nullptr;
    attachment_ = {};
    evShotId = 0;
    ownerLevel_ = 1;
    attribute2ndAttack_ = 0;
    addDamageCallback = nullptr;
    if (buffBulletParams_) buffBulletParams_->reset();
    hitLog_.clear();
    groupHitLog_.clear();

    fadeScale_ = 0;
    fadeTime_ = fadeInTime_;
    isEffectAnimFade_ = effectBody_ && effectBody_->IsAnimatorUseAlpha();
    // The longest of the three decides, so nothing is cut off: with a mesh fade of 0.16, a trail
    // of 0.5 and no ribbon, the bullet lingers 0.5 seconds.
    curFadeOutTime_ = std::max({fadeOutTime_, trail_ ? trailFadeTime_ : 0, piTrail_ ? piTrail_->fadeTime() : 0});
    if (trail_) trail_->lifetime = trailFadeTime_; // it may have gone back in a pause
    if (piTrail_) piTrail_->restart();
    // toFinish() switched it off at the end of the last flight.
    if (collider_) collider_->setEnabled(true);
    if (rigidBody_) {
        // The physics body keeps its motion while pooled; without this the next flight would start
        // with the old speed and spin.
        rigidBody_->velocity = rigidBody_->angularVelocity = {};
        rigidBody_->constraints = frozen;
    }
}

void BulletBase::setOwnerUnit(UnitBase* owner) { ownerUnit_ = owner; }
void BulletBase::setTargetBase(TargetBase* target) { targetBase_ = target; }
void BulletBase::setOwnerLevel(const UnitBase* owner) {
    // Without an owner the level stays as it was, which is 1 after reset().
    if (owner) ownerLevel_ = owner->getLevel();
}

static void copy(BulletBase::WreakList& into, const BulletBase::WreakList* list) {
    // Cleared first, so null leaves an empty list and not that of the last flight.
    into.clear();
    if (list)
        for (const auto& [status, value] : *list) into.add(status, value);
}
void BulletBase::BadstatusWreakListAdd(const WreakList* list) { copy(badstatusWreakListAdd_, list); }
void BulletBase::BadstatusWreakListDamageRatioAdd(const WreakList* list) {
    copy(badstatusWreakListDamageRatioAdd_, list);
}

void BulletBase::setPosition(Vector3 position) {
    place(position);
    // Both places are equal at the start, so the first step is measured from the muzzle and not
    // from where the object last lay.
    prevPosition_ = position;
    // Hits are directed from the owner where there is one, so setOwnerUnit() must come before
    // this.
    hitDirectionBase_ = ownerUnit_ ? ownerUnit_->transform()->position() : position;
    setupCollider();
    // Only after the move, or the trail would draw a streak from the old place to the new.
    if (trail_) trail_->clear();
}

void BulletBase::setupCollider() {
    if (bulletCollider_)
        bulletCollider_->setup(this, getPosition(), colliderRadius2_, params_->setoffType_ == SetoffType::Bullet);
}

void BulletBase::setDirection(Vector3 direction) {
    direction_ = direction.normalized();
    transform()->setLocalRotation(Quaternion::look(direction_));
    isTurned_ = true;
}

void BulletBase::setAttachNode(Transform* node, const Attachment& attachment) {
    attachNode_ = node;
    attachment_ = attachment;
}

// --- each frame

void BulletBase::update() {
    // Already over; it just waits for destroyIfNeeded().
    if (isDestroy_) return;
    const float dt = AppTime::DeltaTime();
    processTime_ += dt;
    if (attachNode_) follow();
    // Checked before the hit below, so a hit noted earlier is still dealt with in the very tick in
    // which the lifetime runs out.
    if (!isFinish_ && processTime_ > flight_.lifeTime) toFinish();
    // The collision side only sets a flag and a place. Taking the flag here handles it once,
    // within the bullet's own tick.
    if (std::exchange(onHitTrigger_, false)) {
        hitPosition_ = onHitTriggerPos_;
        onHit();
    }
    // No time passing counts as a pause. Only a change is passed on, not each paused frame.
    if (const bool isPaused = dt <= 0; isPaused != isPaused_) updatePause(isPaused);
    updateMove(dt, AppTime::DeltaRatio());
    isFinish_ ? updateFinish() : updateScale();
    updateMeshFade(dt);
    isFirstUpdate_ = false;
}

// With its node, as long as its owner lives.
void BulletBase::follow() {
    // Once the owner is dead or gone the bullet stays where the node last put it.
    if (!ownerUnit_ || !ownerUnit_->isAlive) return;
    const Vector3 node = attachNode_->position();
    const Quaternion rotation = attachNode_->rotation();
    const UnitBase* target = attachment_.lookTarget && targetBase_ ? targetBase_->getUnitBase() : nullptr;
    // The offset is turned with the node. The look direction is measured from the node, not from
    // the offset place, and falls back to the node's rotation when the target is no longer alive.
    transform()->setLocal(node + rotation * attachment_.offset,
                          target && target->isAlive ? Quaternion::look(targetBase_->transform()->position() - node)
                                                    : rotation * attachment_.rotation,
                          transform()->localScale());
}

// A paused trail keeps its length.
void BulletBase::updatePause(bool isPaused) {
    isPaused_ = isPaused;
    if (effectBody_) effectBody_->setPause(isPaused);
    if (trail_) trail_->lifetime = isPaused ? std::numeric_limits<float>::max() : trailFadeTime_;
}

// --- it ends

void BulletBase::toFinish() {
    // Lifetime, requests and vanishing can all lead here, even in one tick; only the first does
    // anything. It stops movement and collision at once and leaves the rest to updateFinish().
    if (isFinish_) return;
    isFinish_ = finishTrigger_ = true;
    isMove_ = false;
    flight_.speed = 0;
    if (collider_) collider_->setEnabled(false);
    if (bulletCollider_) bulletCollider_->setEnable(false);
    if (setoffCollider_) setoffCollider_->freeRequest();
    setoffCollider_ = nullptr;
}

void BulletBase::updateFinish() {
    // The part that happens once, in the first update after toFinish().
    if (std::exchange(finishTrigger_, false)) {
        if (bulletCollider_) bulletCollider_->free();
        release();
        stopShootSe();
        if (particle_) particle_->stop();
        if (piTrail_) piTrail_->fade();
        if (!isEffectAnimFade_) fadeOutMesh();
        // An effect that fades by its animator gets 0 and is done in this same tick, as 0 >= 0
        // below. Otherwise the bullet lingers for the fade time.
        destroySec_ = isEffectAnimFade_ ? 0 : curFadeOutTime_;
        // From here the time counts from the end of the flight, as destroySec_ does.
        processTime_ = 0;
    }
    if (trail_ && trail_->isEnabled()) {
        trail_->autodestruct = false;
        if (rigidBody_) rigidBody_->constraints = frozen;
    } else if (particle_ && (!piTrail_ || !piTrail_->isEnabled())) {
        particle_->stop(); // the end of a pause starts it anew
    }
    if (processTime_ >= destroySec_) isDestroy_ = true;
}

// Back to the pool, once the shot that it has released is over.
void BulletBase::destroyIfNeeded() {
    if (!isDestroy_) return;
    // The shot's id belongs to its controller, so a controller that is gone counts as a shot that
    // is over.
    const auto shots = evShotId ? shotCtrl_.lock() : nullptr;
    if (shots && shots->isActiveEvShot(evShotId)) return;
    // Taken back before the object is handed on, so the next call doesn't do it twice.
    isDestroy_ = false;
    hitLog_.clear();
    groupHitLog_.clear();
    // With an effect body, stopping it is all that is done here. Without one the two lines below
    // clean up and hide the object.
    if (effectBody_) return effectBody_->stop();
    freePoolCallback(); // without a body, the pool takes it back when it needs one
    object()->setActive(false);
}

void BulletBase::freePoolCallback() {
    flights_++; // hits that are still to come are none of the next flight
    stopShootSe();
    // The object may be taken back while its shot still runs, so that shot is aborted before the
    // id is lost. This needs both the controller and the owner.
    const auto shots = evShotId > 0 ? shotCtrl_.lock() : nullptr;
    if (shots && ownerUnit_) shots->abortEvShotRoutine(evShotId);
    evShotId = 0;
    if (bulletCollider_) bulletCollider_->free();
    if (setoffCollider_) setoffCollider_->freeRequest();
    setoffCollider_ = nullptr;
}

void BulletBase::stopShootSe() {
    // Loops would sound on forever; sounds that end by themselves are left to ring out. The
    // handles are then forgotten, so the next flight doesn't stop sounds that aren't its own.
    for (int handle : shootSEIds_)
        if (Sound::Player::IsLoopSE(handle)) Sound::Player::stopSE(handle);
    shootSEIds_.clear();
}

// --- it vanishes

void BulletBase::vanishIfNeeded() {
    if (isNeedVanishBulletForEnemy()) {
        toFinish();
        BattleScore* score = BattleScore::Instance();
        BattleDefines* defines = Battle::Instance() ? Battle::Instance()->Defines() : nullptr;
        // The points drop only where the score accepts this owner, and at the last place of the
        // bullet.
        if (score && defines && WaveManager::Instance() && score->addBulletDestroyPoint(ownerUnit_))
            WaveManager::Instance()->createSpPoint(prevPosition_, defines->VanishBulletSPCount(),
                                                   defines->VanishBulletSPUp());
    }
    // From here on only bullets of the player's units: they end with their owner or when the game
    // is over.
    if (!ownerUnit_ || !ownerUnit_->isPlayerUnit()) return;
    AreaManager* area = Battle::Instance() ? Battle::Instance()->AreaMan() : nullptr;
    if (!ownerUnit_->isAlive || (area && area->FinishCondition().IsGameOver())) toFinish();
}

bool BulletBase::isNeedVanishBulletForEnemy() const {
    // The order of the checks is the rule: undeletable beats everything, then the owner's force
    // flag, then a living owner without the vanish flag keeps its bullets. Bullets of a dead,
    // missing or flagged owner go on to the level check.
    if (undeletable_) return false;
    if (const UnitBase* owner = ownerUnit_) {
        if (owner->isForceVanishBullet) return true;
        if (owner->isAlive && !owner->isVanishBullet) return false;
    }
    const UnitBase* player = UnitManager::Instance() ? UnitManager::Instance()->getCurrentPlayer() : nullptr;
    // A player of level 5 clears bullets of owners up to level 5, while those of level 6 stay.
    // Without a player only a level of 0 or less vanishes, so the default of 1 stays.
    return player ? player->getLevel() >= ownerLevel_ : ownerLevel_ <= 0;
}

// --- plain answers

// Of a bullet that has never flown: what any plain one has.
static const BulletParams& of(const std::shared_ptr<const BulletParams>& params) {
    // Static, because the getters below return references into it that must outlive the call.
    static const BulletParams none;
    return params ? *params : none;
}

CollisionAttributeType BulletBase::getBulletCollisionAttribute() const {
    return collisionAttribute_ ? collisionAttribute_->attribute : CollisionAttributeType::None;
}
const std::string& BulletBase::getMuzzleEffectId() const { return of(params_).muzzleEffectId; }
const std::vector<base::Hash>& BulletBase::getMuzzleSeIds() const { return of(params_).muzzleSeIds; }
const std::string& BulletBase::BadStatusWreak() const { return of(params_).badStatusWreak; }
const std::vector<float>& BulletBase::getHitStop() const { return of(params_).hitStop; }
BulletBase::ShakeParams BulletBase::getShakeParams() const { return ShakeParams::setParams(of(params_).shakeParams); }
const std::string& BulletBase::getHitEffectId() const { return of(params_).hitEffectId; }
Vector3 BulletBase::getHitEffectScale() const { return of(params_).hitEffectScale; }
const std::vector<base::Hash>& BulletBase::getHitSeIds() const { return of(params_).hitSeIds; }
SetoffDeleteType BulletBase::getSetoffDeleteType() const { return of(params_).setoffDeleteType_; }
