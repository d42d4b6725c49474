/*
 * Declares the bullet that is reused flight after flight. setup() gives it shared, constant
 * parameters, and play() copies what may change into its own fields and counts a new flight.
 * update() then moves it on and notices lifetime, hits and pauses; toFinish() stops it,
 * updateFinish() lets it fade, and destroyIfNeeded() gives it up. Colliders may be its own physics
 * components or borrowed from the BulletManager, and borrowed ones are given back at the end. Hits
 * are logged by target, and the log is emptied between flights.
 */
#pragma once
#include "base/OrderedMap.h"
#include "battle/bullets/BulletParams.h"
#include "battle/bullets/ShotCauseType.h"
#include "battle/units/BulletAttackParams.h"
#include "core/ComponentEx.h"
#include "engine/physics/Contacts.h"
#include <functional>

// Only declared, as the header holds these through pointers and references; sources that use them
// include the full types.
class BulletCollider;
class CollisionAttribute;
class HitResponseObject;
class SetoffCollider;
class ShotCtrl;
class TargetBase;
class UnitBase;
class UnitMoveCtrl;
enum class CollisionAttributeType : int;
namespace Common {
class EffectBody;
}
namespace Core::Mesh {
class PropertyBlockBinder;
}
namespace engine {
class CapsuleCollider;
class ParticleSystem;
class Renderer;
class RibbonTrail;
class RigidBody;
class TrailRenderer;
}
namespace UnitCtrl::Skill {
class SkillBuffParams;
struct SkillBuffBulletParams;
}
struct EnemyAttackParams;
struct UnitAttackParams;
struct WeaponAttackParams;

// One bullet, or one blow of a melee attack. Its object comes out of a pool for each flight. Who fires it calls, in
// this order: play · the owner and what else it comes from · setPosition · setupSkillBuff · setDirection, setTargetBase
// · what its type needs · the attack · setupFinish.
class BulletBase : public ComponentEx, public engine::TouchListener {
public:
    using Type = BulletType;
    using EventType = BulletEventType;
    using KnockBackType = ::KnockBackType;
    using ShotCauseType = ::ShotCauseType;
    using SkillBuffBulletParams = UnitCtrl::Skill::SkillBuffBulletParams;
    using Vector3 = engine::Vector3;
    using Quaternion = engine::Quaternion;
    using Transform = engine::Transform;
    using WreakList = base::OrderedMap<std::string, float>; // of ailments, by status id
    using OnAddDamageCallback = std::function<void(BulletBase*, UnitBase* target, float damage, Vector3 hitPosition)>;

    struct ShakeParams { // of the camera, at a hit
        float time = 0, wait = 0;
        engine::Vector2 vector;
        static ShakeParams setParams(const std::vector<float>& params); // fewer than four: none
    };
    // play() starts a Homing flight at Ready and other moving types at None.
    enum class CorrectState { None, Ready, Active, Finish };

    // --- a flight begins

    void setup(std::shared_ptr<const BulletParams> params);
    // Starts a flight with the parameters of the last setup(). An effect-only bullet, with true,
    // gets no hit collider from the manager.
    void play(bool isBulletEffect);
    void setOwnerUnit(UnitBase* owner);
    void setOwnerLevel(const UnitBase* owner);
    void setOwnerLevel(int level) { ownerLevel_ = level; }
    void setUndeletable(bool undeletable) { undeletable_ = undeletable; } // it outlives its owner
    // Kept as a weak pointer: a bullet in flight doesn't keep its shot controller alive.
    void setShotCtrl(const std::shared_ptr<ShotCtrl>& shotCtrl) { shotCtrl_ = shotCtrl; }
    void skillPointRatio(float ratio) { skillPointRatio_ = ratio; }
    void BadstatusWreakListAdd(const WreakList* list); // copied; null: none
    void BadstatusWreakListDamageRatioAdd(const WreakList* list);
    void ShotCause(ShotCauseType cause) { shotCause_ = cause; }
    void ShotCauseAttribute(int attribute) { shotCauseAttribute_ = attribute; }
    void setPosition(Vector3 position);
    // Of the owner's buffs for that command, or, for the child of another bullet, those of its parent.
    void setupSkillBuff(int commandId, bool isChild, const SkillBuffBulletParams* parentBuffs, bool isAltShot);
    void setDirection(Vector3 direction);
    void setTargetBase(TargetBase* target);
    // Offset and rotation are relative to the node and are applied anew each tick. lookTarget
    // replaces the rotation while the target's unit lives.
    struct Attachment { // to a node
        Vector3 offset = {};
        Quaternion rotation = {};
        bool lookTarget = false;
        bool endLifeTimeEffect = false; // that plays on the node too
    };
    // From the next update() the bullet goes where the node goes, for as long as its owner lives.
    void setAttachNode(Transform* node, const Attachment& attachment);
    void setAttachNode(Transform* node, Vector3 offset) { setAttachNode(node, Attachment{.offset = offset}); }
    void setupSatellite();
    void setupGhostTarget(Vector3 position) { ghostTargetPosition_ = position; }
    void setFixedRotation(Quaternion rotation) { fixedRotation_ = rotation; }
    // Holds a reference and bare pointers and owns nothing, so build it for the call and don't
    // keep it.
    struct AttackSource {
        const UnitAttackParams& unit;
        const WeaponAttackParams* weapon = nullptr; // null: the unit's own attack, by that scale
        const UnitCtrl::Skill::SkillBuffParams* buffs = nullptr;
        float scale = 1;
    };
    void setupShotAttackParams(const AttackSource& source) { setupAttackParams(true, source); }
    void setupCombatAttackParams(const AttackSource& source) { setupAttackParams(false, source); }
    void setupEnemyAttackParams(const EnemyAttackParams& enemy, const UnitCtrl::Skill::SkillBuffParams* buffs);
    void setupChildAttackParams(const BulletAttackParams& parent, float parentAttribute2ndAttack);
    void setupFinish();
    // Handles are collected during a flight and emptied when it finishes or the object returns to
    // the pool.
    void AddShootSE(int handle) { shootSEIds_.push_back(handle); } // loops end with the bullet
    // Cleared by play() and when the object is destroyed, so it has to be set anew for each
    // flight, after play().
    OnAddDamageCallback addDamageCallback;

    // Where to fire so that it meets its target, at most `limitAngle` off `forward`.
    struct Aim {
        Vector3 forward, nodePosition;
        TargetBase* target = nullptr;
        // Two directions are at most 180 degrees apart, so the default leaves the aim unlimited.
        float limitAngle = 360;
        bool deviation = false; // where the target will be
    };
    Vector3 CalcDeviationForward(const Aim& aim) const;
    Vector3 CalcDeviationForwardShake(const Aim& aim, Vector3 shakeOffset) const;

    // --- it runs and ends

    void update();          // each frame, by the manager
    // update() merely marks a bullet as over. Giving it up in a call of its own keeps the object
    // usable until its update is through.
    void destroyIfNeeded(); // after that
    // The gentle end: collision stops at once, then the bullet fades before it goes back.
    void requestToFinish() { toFinish(); }
    bool isFinish() const { return isFinish_; }
    // The hard end: update() does nothing more, so the finishing steps and the fade are skipped
    // and the next destroyIfNeeded() takes the bullet, unless its released shot still runs.
    void stop() { isDestroy_ = true; }
    void deleteBullet() { isDestroy_ = true; }
    // The comparison guards against a late notice: a collider of an earlier flight must not make
    // the bullet forget its present one.
    void removeSetoffCollider(const SetoffCollider* collider) {
        if (setoffCollider_.get() == collider) setoffCollider_ = nullptr;
    }
    // The collider is shared with other bullets through the manager, so the bullet must let go of
    // it once it is freed.
    void onFreeCollider() { bulletCollider_ = nullptr; }
    void freePoolCallback();
    // It rises at play() and again in freePoolCallback(). A hit noted at 1 finds 2 after the
    // return and 3 in the next flight, so comparing for equality tells that it is stale.
    uint32_t flights() const { return flights_; } // counts up with each one

    // --- what it is

    UnitBase* getOwnerUnit() const { return ownerUnit_; } // null once it is gone
    TargetBase* getTargetBase() const { return targetBase_; }
    const BulletParams* getBulletParams() const { return params_.get(); } // null before the first flight
    // Read from the flight's own copy, as are speed and range, while the getters that use params_
    // give the unchanged values.
    Type getTrajectType() const { return flight_.typeId; }
    // Like the other getters on params_, it answers with a neutral value before the first setup().
    int GroupId() const { return params_ ? int(params_->groupId) : 0; }
    bool isContactAttack() const { return params_ && params_->contactAttack; }
    CollisionAttributeType getBulletCollisionAttribute() const;
    Vector3 getPosition() const;
    Vector3 getPrevPosition() const; // from where hits are measured
    Vector3 getHitDirectionBase() const { return hitDirectionBase_; }
    Vector3 getDirection() const { return direction_; }
    float getSpeed() const { return flight_.speed; } // units in a frame
    float getRangeMin() const { return flight_.rangeMin; }
    float getRangeMax() const { return flight_.rangeMax; }
    const std::string& getMuzzleEffectId() const;
    Vector3 getMuzzleEffectScale() const { return muzzleEffectScale_; }
    const std::vector<base::Hash>& getMuzzleSeIds() const;

    // --- what a hit does

    BulletAttackParams bulletAttackParams;
    const BulletAttackParams& getBulletAttackParams() const { return bulletAttackParams; }
    float getDamageRatio() const { return damageRatio_; }
    // Lasts for this flight; the next play() takes the ratio from the parameters again.
    void setDamageRatio(float ratio) { damageRatio_ = ratio; }
    float calcDecayBulletDamageRatio() const; // 1 near the muzzle
    float calcDecayBadstatusRatio() const;
    int Attribute1st() const { return params_ ? params_->attribute1st : 0; }
    int Attribute2nd() const { return params_ ? params_->attribute2nd : 0; }
    float Attribute2ndAttack() const { return attribute2ndAttack_; }
    ShotCauseType ShotCause() const { return shotCause_; }
    int ShotCauseAttribute() const { return shotCauseAttribute_; }
    const std::string& BadStatusWreak() const;
    const WreakList& BadstatusWreakListAdd() const { return badstatusWreakListAdd_; }
    const WreakList& BadstatusWreakListDamageRatioAdd() const { return badstatusWreakListDamageRatioAdd_; }
    const SkillBuffBulletParams* BuffBulletParams() const { return buffBulletParams_.get(); } // null: never had any
    KnockBackType getKnockBackType() const { return params_ ? params_->knockBackType : KnockBackType::None; }
    float getKnockBackForce() const { return params_ ? params_->knockBackForce : 0; }
    float getBlowOutTime() const { return params_ ? params_->blowOutTime : 0; }
    float getBlowOutForce() const { return params_ ? params_->blowOutForce : 0; }
    float getSkillPointRatio(UnitBase* target);   // the first hit of a flight alone brings any
    const std::vector<float>& getHitStop() const; // seconds, and the speed of animations meanwhile
    ShakeParams getShakeParams() const;
    const std::string& getHitEffectId() const;
    Vector3 getHitEffectScale() const;
    const std::vector<base::Hash>& getHitSeIds() const;
    SetoffDeleteType getSetoffDeleteType() const;

    // --- whom it hits

    struct HitLog {
        int count = 0;
        float time = 0; // of the last one
        int ingroupIndex = 0;
        float linkDamageRatio = 1;
    };
    bool isHitDelete() const { return params_ && params_->hitDelete; }
    void onHitCollider(engine::Collider& other, Vector3 hitPosition);
    static Vector3 calcHitPosition(Vector3 own, engine::Collider& other);
    const HitLog* checkHitLog(HitResponseObject& target, float playTime); // null: it may not hit that now
    const HitLog* checkHitLog(int targetKey, float playTime) { return countHit(targetKey, playTime); }
    void hitSetoffCollider(Vector3 hitPosition);
    void onHitCallbackFromCollisionManager();
    static float getLinkDamageRatio(int order);
    static std::vector<float> createLinkDamageList(float ratio1, float ratio2, float ratioMin);

    static constexpr bool isEventShot(EventType type) { return BulletEventTypeHelper::isShot(type); }
    static constexpr bool isEventShot(int type) { return isEventShot(EventType(type)); }
    static constexpr bool isEventBulletNonDelete(EventType type) { return type == EventType::HitNonDelete; }
    // Tested by destroyIfNeeded(), which holds the bullet back while this shot is active, and set
    // to 0 when the object is freed.
    int evShotId = 0; // of the shot that it has released; 0: none. Its shot controller gives it

    BulletBase();
    ~BulletBase() override;
    void created() override;
    void destroyed() override;
    void triggerBegins(engine::Collider& other) override;
    void triggerStays(engine::Collider& other) override;
    void contactBegins(const engine::Contact& contact) override;
    // A lasting contact is handled like a new one, so a single touch can report many times.
    void contactStays(const engine::Contact& contact) override { contactBegins(contact); }
    void fields(engine::Fields& f) override;

private:
    using SkillBuffParams = UnitCtrl::Skill::SkillBuffParams;
    // Set at the start of each flight, and again while a finished bullet waits for its trail.
    static constexpr int frozen = 126; // constraints of its body

    void collectComponent();
    void reset();
    void follow();
    void updatePause(bool isPaused);
    void toFinish();
    void updateFinish();
    void stopShootSe();
    void vanishIfNeeded();
    bool isNeedVanishBulletForEnemy() const;
    void setupCollider();

    // BulletMotion.cpp
    void updateMove(float dt, float deltaRatio);
    void updateStraight(float deltaRatio);
    void updateCorrect(float deltaRatio);
    bool checkCorrect() const;
    bool checkCorrectTime() const;
    bool checkCorrectRange() const;
    UnitMoveCtrl* getTargetMoveCtrl() const;
    void updateGhostTarget(float deltaRatio);
    void updateSatellite(float dt);
    void followSatelliteNode();
    void updateOrthogonal(Vector3 position, Quaternion rotation);
    void place(Vector3 position);
    void face();
    static Vector3 aimAt(const Aim& aim, Vector3 point, float speed, bool isLed);

    // BulletHits.cpp
    void onHit();
    bool addHitInfoToCollisionManagerIfNeeded(engine::Collider& other, Vector3 hitPosition);
    HitLog* countHit(int targetKey, float playTime);
    void attachToGroupHit(HitLog& log, int hitGroupId);
    float travelledShare() const;
    void setupAttackParams(bool isShot, const AttackSource& source);

    // BulletLooks.cpp
    void updateScale();
    void setScale(Vector3 scale);
    void updateScaleHitSetoffCollider();
    static void playCancelEffect(Vector3 position);
    void updateMeshFade(float dt);
    void fadeMesh(float ratio);
    void fadeInMesh();
    void fadeOutMesh();
    void applySkillBuff(const SkillBuffBulletParams& buffs);

    // BulletEvents.cpp
    void release();
    bool checkEventBullet() const;
    bool canEventBullet() const;
    void execEventShot();
    void execEventBullet();
    Vector3 getEventDir(const BulletBase& child) const;
    void playEndLifeTimeEffectIfNeeded();

    // Shared with whoever else uses the same parameters, hence constant.
    std::shared_ptr<const BulletParams> params_;
    BulletBallistics flight_; // as skills have changed it
    // The stages of the end, in order: isFinish_ stops the flight, finishTrigger_ asks for the
    // one-time steps in the next updateFinish(), and isDestroy_ says that the object can go back.
    bool isFinish_ = false, finishTrigger_ = false, isDestroy_ = false;
    bool isMove_ = false, isFirstUpdate_ = true, isRangeOver_ = false;
    // onHitTrigger_ belongs with onHitTriggerPos_: both wait for the next update(), which takes
    // the flag and copies the place to hitPosition_.
    bool isHit_ = false, isFirstDamage_ = true, onHitTrigger_ = false;
    bool isBulletEffect_ = false, undeletable_ = false, isPaused_ = false;
    // isCollected_ is the one flag here that belongs to the object and not to the flight; reset()
    // must leave it alone.
    bool isCollected_ = false, satelliteFirst_ = false, isTurned_ = true;
    bool fadeIn_ = true, isEffectAnimFade_ = false;
    CorrectState correctState_{};
    // Unsigned, so running over is harmless; compare it for equality and not for order.
    uint32_t flights_ = 0;
    float processTime_ = 0; // since it began, then since it finished
    float moveDistance_ = 0;
    // hitDirectionBase_ is fixed in setPosition() and doesn't follow the owner afterwards.
    Vector3 direction_ = Vector3::forward(), prevPosition_, hitDirectionBase_;
    Quaternion fixedRotation_;
    float roll_ = 0;
    // Borrowed from the BulletManager for a flight; null where the physics components do the work.
    engine::Ref<BulletCollider> bulletCollider_;
    engine::Ref<TargetBase> targetBase_;
    engine::Ref<UnitBase> ownerUnit_;
    std::weak_ptr<ShotCtrl> shotCtrl_;
    Vector3 ghostTargetPosition_;

    engine::Ref<Transform> attachNode_;
    Attachment attachment_;
    engine::Ref<Transform> satelliteNode_;
    Vector3 satelliteCenter_;
    Quaternion satelliteRotate_;
    float satelliteAngle_ = 0;

    Vector3 effectScale_, lastEffectScale_, muzzleEffectScale_;
    float colliderRadius2_ = 0;
    // fadeInTime_ and fadeOutTime_ are settings read through fields(). fadeTime_ and
    // curFadeOutTime_ are worked out from them for each flight.
    float fadeScale_ = 0, fadeTime_ = 0, fadeInTime_ = 0.025f, fadeOutTime_ = 0.16f, curFadeOutTime_ = 0;
    float setoffUpdatedDelay_ = 0.2f, setoffUpdatedTime_ = 0.2f;
    // The 2 holds only until the first flight finishes; from then on updateFinish() sets it.
    float destroySec_ = 2; // it lingers

    float damageRatio_ = 0, attribute2ndAttack_ = 0, skillPointRatio_ = 0;
    // The level is copied, so the vanish check still works when the owner is gone.
    int ownerLevel_ = 1, shotCauseAttribute_ = 0;
    ShotCauseType shotCause_{};
    WreakList badstatusWreakListAdd_, badstatusWreakListDamageRatioAdd_;
    std::shared_ptr<SkillBuffBulletParams> buffBulletParams_;
    Vector3 hitPosition_, onHitTriggerPos_;
    // Keyed by target. Emptied both when the bullet is given up and when it starts again, so no
    // target is taken for one already hit in an earlier flight.
    base::OrderedMap<int, HitLog> hitLog_;
    base::OrderedMap<int, int> groupHitLog_; // how many parts of each group it has hit
    // May hold sounds that have already ended; only those that loop are stopped.
    std::vector<int> shootSEIds_;

    engine::Ref<CollisionAttribute> collisionAttribute_;
    engine::Ref<SetoffCollider> setoffCollider_;
    // This and rigidBody_ become null for good once the manager's colliders are in use.
    engine::Ref<engine::Collider> collider_;
    engine::Ref<engine::CapsuleCollider> capsuleCollider_;
    engine::Ref<engine::RigidBody> rigidBody_;
    // Filled once for the object, with inactive children included.
    std::vector<engine::Ref<engine::Renderer>> meshes_;
    engine::Ref<engine::TrailRenderer> trail_;
    engine::Ref<engine::RibbonTrail> piTrail_;
    // Played only where there is no effectBody_, which otherwise starts the effect.
    engine::Ref<engine::ParticleSystem> particle_;
    engine::Ref<Common::EffectBody> effectBody_;
    std::unique_ptr<Core::Mesh::PropertyBlockBinder> cutOffBlockBinder_;
    // The trail's own lifetime, read once when the components are collected. A pause overwrites
    // the one on the trail, and this value brings it back.
    float trailFadeTime_ = 0;
};
