/*
 * Holds the state of one participant and the interface through which hits, damage, aiming and
 * controllers reach it. Hit points are read from the root of the linkUnit_ chain, while the
 * setters write the unit's own. The switches for damage and locking are stored apart and combined
 * with enableGame_ when they are read, so the general switch overrides them without changing them.
 * Others can hook into a unit's events through the public std::function members, and eachUpdate()
 * carries it from frame to frame.
 */
#pragma once
#include "battle/bullets/HitResponseObject.h"
#include "engine/physics/Contacts.h"
#include "math/Xorshift.h"
#include "net/realtime/ObjId.h"
#include <functional>
#include <memory>
#include <optional>

// Declared only, since pointers and references are enough here. Code that calls their members has
// to include their headers.
class BattleParamEn;
class CollidedAngleCheckData;
class CollisionAttribute;
class EnemyBase;
class FunnelCtrl;
class MouseCtrl;
class PlayerActionCtrl;
class TargetBase;
class UnitAvatarCtrl;
class UnitBadStatusCtrl;
class UnitBattleParam;
class UnitChargeCtrl;
class UnitLockCtrl;
class UnitLookAtCtrl;
class UnitMainCtrl;
class UnitMoveCtrl;
class UnitSkillCtrl;
class UnitTutorialCtrl;
namespace BattleUI {
// The underlying type is named so that the enums can be held by value without their definition,
// and it has to match that definition.
enum class ResistType : int;
enum class UIDamageType : int;
}
namespace UnitCtrl {
class UnitJudgeWorkCacheData;
}
namespace engine {
class SphereCollider;
}

// Everybody who takes part in a battle: characters, enemies and their parts, gimmicks, funnels. Holds hit points and
// battle parameters, is hit and dies, and drives its controllers, which lie beside it.
class UnitBase : public engine::Component, public HitResponseObject, public engine::TouchListener {
public:
    static constexpr int UpdateOrder = -10; // after the managers of the battle, before its cameras

    // What the unit's owner makes of a hit. The additional information can be null where nothing touched the unit.
    struct Availability {
        BattleUI::ResistType type{};
        uint8_t attribute = 0;
        float ratio = 0;
    };
    using CalcDamage = std::function<float(BulletBase*, const AdditionalInfo&)>;
    using CalcAvailability = std::function<Availability(BulletBase*)>;
    using OnDamageCallback =
        std::function<void(BulletBase*, const AdditionalInfo*, engine::Vector3 hitPosition, float damage)>;
    using OnDeadCallback = std::function<void(BulletBase*, engine::Vector3 hitPosition)>;
    using OnResurrectionCallback = std::function<void()>;
    using OnDestroyCallback = std::function<void()>;

    UnitBase();
    ~UnitBase() override;

    // --- who it is

    bool isPlayerUnit() const { return mainCtrl_; }
    // Asks the same as isPlayerUnit(), namely whether there is a UnitMainCtrl, so an enemy actress
    // is included. The next two tell the sides apart.
    bool isActress() const { return mainCtrl_; }
    bool isPlayerActress() const;
    bool isEnemyActress() const;
    bool isFunnel() const;
    bool isCurrentPlayer() const;
    int getLevel() const { return level_; }
    // Counts for parameters that setBattleParam() makes from a BattleParamEn afterwards; those
    // already there aren't recalculated.
    void setLevel(int level) { level_ = level; }
    int getRound() const { return round_; }
    // Rounds begin at 1, so 0 or a negative number becomes 1.
    void setRound(int round) { round_ = std::max(1, round); }
    void setMass(float mass) { mass_ = mass; }

    // Parts of a larger enemy. The root of the chain has their hit points.
    void setLinkUnit(UnitBase* parent);
    // The next unit up, or null for one that stands alone; getLinkRoot() gives the top.
    UnitBase* getLinkParent() const { return linkUnit_; }
    UnitBase* getLinkRoot();
    // The cast lets the walk be written once. It changes nothing on the way, and the result is
    // const again.
    const UnitBase* getLinkRoot() const { return const_cast<UnitBase*>(this)->getLinkRoot(); }
    UnitBase* getOwnerUnit() override;
    int getHitGroupId() override;
    bool isOwner() override;
    // True for a part that has a parent, so the root of a chain says false.
    bool isLinkUnit() override { return linkUnit_; }

    // --- its controllers, each of which may be missing

    UnitMainCtrl* MainCtrl() const { return mainCtrl_; }
    // Null until loaded() has run, like the other controllers that it looks up.
    UnitLockCtrl* LockCtrl() const { return lockCtrl_; }
    UnitLookAtCtrl* LookAtCtrl() const { return lockAtCtrl_; }
    PlayerActionCtrl* ActionCtrl() const { return actionCtrl_; }
    UnitChargeCtrl* ChargeCtrl() const { return chargeCtrl_; }
    UnitMoveCtrl* MoveCtrl() const { return moveCtrl_; }
    UnitSkillCtrl* SkillCtrl() const { return skillCtrl_; }
    UnitAvatarCtrl* AvatarCtrl() const { return avatarCtrl_; }
    UnitBadStatusCtrl* BadStatusCtrl() const { return badStatusCtrl_; }
    ::EnemyBase* EnemyBase() const { return enemyBase_; }
    UnitTutorialCtrl* TutorialCtrl() const { return tutorialCtrl_; }
    // Only replaces the reference; an earlier controller isn't destroyed. While one is set,
    // EnableBulletDamage(true) is ignored.
    void TutorialCtrl(UnitTutorialCtrl* ctrl);
    ::FunnelCtrl* FunnelCtrl();
    // Makes the cache on the first call, so there is no null to test for. Don't keep the reference
    // beyond destroyed(), which frees it.
    UnitCtrl::UnitJudgeWorkCacheData& JudgeWorkData();
    MouseCtrl* getMouseCtrl() const { return mouseCtrl_; } // its own, which the auto-pilot works
    void setMouseCtrl(MouseCtrl* ctrl);
    MouseCtrl* getActiveMouseCtrl(); // the one that it obeys now
    void setupTutorialComponent();
    // Removes the controllers for bad status and skills, after which isActionRestrict() returns
    // false and activateSkill() does nothing.
    void destroyUnusedComponentEnemy();
    bool isActionRestrict() const; // by a bad status
    void activateSkill();          // those that wait for a hit
    // Called by eachUpdate() while debugUpdateComponentManual_g is on; calling it besides would
    // update the controllers twice in a frame.
    void updateComponents();

    // --- hit points and battle parameters

    UnitBattleParam* getBattleParam() const { return battleParam_.get(); } // null once it is destroyed
    // Takes a share in the parameters, so several units can use one set. The hit points stay as
    // they were; call resetHitPoint() to fill them to the new maximum.
    void setBattleParam(std::shared_ptr<UnitBattleParam> param);
    void setBattleParam(const BattleParamEn& params); // at its level
    void setBadStatusResist(const std::string& resistId);

    // Writes the unit's own points without checking them against the maximum. For a linked part
    // getHitPoint() still returns those of the root.
    void setHitPoint(float point) { hitPoint_ = point; }
    float getHitPoint() const { return getLinkRoot()->hitPoint_; }
    float getHitPointRatio() const; // 1 where the maximum is 0
    // The unit's own maximum, unlike the ratio above, which takes the root's.
    float getMaxHitPoint() const;
    float getChargeHitPoint() const;
    void recoverHitPoint();
    void recoverHitPoint(int value);
    void recoverHitPoint(float ratio);
    void resetHitPoint();
    void resetHitPoint(float ratio);
    void refreshHitPointBar(); // for the current player, after her hit points have changed
    void debugAutoRecoverIfNeeded();

    // --- switches

    bool EnableDestroy() const { return enableDestroy_; }
    void EnableDestroy(bool enable) { enableDestroy_ = enable; }
    // Both switches have to be on. Turning the game off and on again therefore brings each of the
    // others back as it was.
    bool EnableDamage() const { return enableDamage_ && enableGame_; }
    void EnableDamage(bool enable) { enableDamage_ = enable; }
    // Stricter than EnableDamage(): with enableBulletDamage_ off this is false, while
    // EnableDamage() can still be true.
    bool EnableBulletDamage() const { return enableDamage_ && enableBulletDamage_ && enableGame_; }
    void EnableBulletDamage(bool enable); // not everybody can get it back
    // The debug flag overrides the switch for units with a UnitMainCtrl but doesn't alter it, so
    // the setting returns when the flag is cleared.
    bool EnableDead() const { return enableDead_ && !(debugPlayerNoDeadEnable_g && isPlayerUnit()); }
    void EnableDead(bool enable) { enableDead_ = enable; }
    // Reads the stored switch alone, without the debug flag that EnableDead() respects.
    bool EnableDeadForDebug() const { return enableDead_; }
    void EnableDeadForDebug(bool enable) { enableDead_ = enable; }
    bool EnableDeadTutorial() const;
    bool EnableLock() const { return enableLock_ && enableGame_; }
    void EnableLock(bool enable) { enableLock_ = enable; }
    bool EnableGame() const { return enableGame_; } // off: neither hit nor aimed at
    void EnableGame(bool enable) { enableGame_ = enable; }
    bool DispDamage() const { return dispDamage_; }
    void DispDamage(bool enable) { dispDamage_ = enable; }

    // --- where it is

    void setCenter(engine::Transform* node);
    void setCenter(const std::string& nodeName); // a missing one changes nothing
    engine::Transform* getCenterTransform() const { return centerNode; }
    engine::Vector3 getCenter() const;
    // Leads from the given position to the centre and isn't normalized, so its length is the
    // distance.
    engine::Vector3 getTargetVector(engine::Vector3 position) const { return getCenter() - position; }
    // With a centerDist_ of 2, a position 10 away gives 8 and one 1.5 away gives -0.5, so callers
    // have to expect negative values.
    float calcDist(engine::Vector3 position) const { return getTargetVector(position).length() - centerDist_; }
    engine::Vector3 getMoveVector() const { return moveVector; } // in a frame, smoothed
    float getMoveScale() const;

    void setBodyCollider(engine::Transform* node, float radius);
    void setEnableBodyCollider(bool enable);
    void setPushCollider(engine::Transform* node, float radius);
    engine::SphereCollider* BodyCollider() const { return bodyCollider_; }
    engine::SphereCollider* PushCollider() const { return pushCollider_; }

    using Targets = std::vector<engine::Ref<TargetBase>>;
    void setTargetBase(const std::vector<std::string>& nodeNames);
    void setTargetBase(const std::vector<std::string>& nodeNames, const std::vector<float>& radii); // of equal length
    void setTargetBase(engine::Transform* node);
    const Targets& getTargetBase() const { return targetList_; }
    // The point that was added first, or null if there are none.
    TargetBase* getTargetBaseFirst() const { return targetList_.empty() ? nullptr : targetList_.front().get(); }
    bool containsTargetBase(const TargetBase* target) const;
    bool HasInnerCameraTarget() const;

    void setupNodeCache();
    void registryNode(const std::string& name);
    void registryNode(const std::vector<std::string>& names);
    engine::Transform* getCacheNode(const std::string& name); // the unit's own where there is none

    // --- hit

    bool hit(BulletBase* bullet, AdditionalInfo& additionalInfo) override;
    // The members have defaults, so a caller names just those that it has.
    struct Damage {
        BulletBase* bullet = nullptr;
        float damage = 0;
        const AdditionalInfo* additionalInfo = nullptr; // never null with a bullet
        bool isShowInfo = true;
        BattleUI::ResistType type{};
        // Empty means that no attribute is given, which is not the same as attribute 0.
        std::optional<uint8_t> attribute;
        float availability = 0;
        engine::Transform* targetNode = nullptr; // where its number stands if the unit can't be seen
    };
    bool addDamage(const Damage& damage); // whether it counted
    bool addLinkDamage(const Damage& damage);
    bool basicAddDamage(float damage); // hit points only
    void onDeadUnit(BulletBase* bullet, engine::Vector3 hitPosition);
    void resurrection();

    void showDamage(float damage, BulletBase* bullet, BattleUI::ResistType type, std::optional<uint8_t> attribute,
                    engine::Transform* targetNode);
    struct DamageValue {
        float damage = 0;
        UnitBase* triggerUnit = nullptr;
        BattleUI::UIDamageType kind{};
        BattleUI::ResistType type{};
        std::optional<uint8_t> attribute;
        engine::Transform* targetNode = nullptr;
    };
    void emitDamageValue(const DamageValue& value);
    bool isShowDamage(const UnitBase* triggerUnit) const;
    void showRecoveryValue(float value, UnitBase* triggerUnit);
    void playDamageGlitchFxByDamage(float damage);
    void playHitEffect(const std::string& effectId, engine::Vector3 position, engine::Vector3 offset,
                       engine::Quaternion rotation, engine::Vector3 scale);
    engine::Vector3 calcWorldPosFromCameraPosOffsetVector(engine::Vector3 position, float length) const;
    bool isHitBulletLog(float damage, BulletBase* bullet) const; // whether it spoils a perfect result
    bool checkEndureDeathSkill() const;
    void endEndureDeathSkill();

    void execKnockBack(BulletBase* bullet, const AdditionalInfo& additionalInfo);
    void execAttraction(BulletBase* bullet, const AdditionalInfo& additionalInfo);
    void setKnockBackParams(float force, engine::Vector3 vector, bool checkSuperArmor);
    void resetKnockBackParams();
    void setAttractionParams(float power, float distance, engine::Vector3 direction);
    engine::Vector3 getKnockBackVector() const { return knockBackVector_; }
    float getKnockBackForce() const { return knockBackForce_; }

    // The start of a contact and its duration go the same way, so onHit() is called again while
    // the contact lasts and has to cope with repeats.
    void contactBegins(const engine::Contact& contact) override { onHit(contact); }
    void contactStays(const engine::Contact& contact) override { onHit(contact); }
    static engine::Vector3 horizontalizeIfNeeded(engine::Vector3 vector, float angleThreshold);

    // Directions from which nothing can hit it. Who adds one keeps it, and switches it.
    using AngleChecks = std::vector<std::shared_ptr<CollidedAngleCheckData>>;
    // Ignores null and what is already listed. The shared pointer keeps the data alive until it is
    // removed or the unit is destroyed.
    void addCollidedAngleCheckTarget(std::shared_ptr<CollidedAngleCheckData> target);
    void removeCollidedAngleCheckTarget(const std::shared_ptr<CollidedAngleCheckData>& target);
    const AngleChecks& CollidedCheckTargets() const { return collidedCheckTargets_; }
    bool checkCollidedAngle(engine::Vector3 targetPosition) const;

    using Bullets = std::vector<engine::Ref<BulletBase>>;
    // A bullet is listed once, however often it is added.
    void addAimBullet(BulletBase* bullet);
    void addHitBullet(BulletBase* bullet);
    void resetAimBullets() { aimBullets_.clear(); }
    void resetHitBullets() { hitBullets_.clear(); }
    const Bullets& AimBullets() const { return aimBullets_; }
    const Bullets& HitBullets() const { return hitBullets_; }

    // Attributes of its weapons, first × 1000 + second.
    void setShortWepAttribute(int first, int second);
    void setLongWepAttribute(int first, int second);
    void setWepAttribute(bool isShort, int first, int second);
    int ShortWepAttribute() const { return shortWepAttribute_; }
    int LongWepAttribute() const { return longWepAttribute_; }

    // Starts again from the full time even if a warning is still running. eachUpdate() counts it
    // down while the unit is alive.
    void setShotWarning() { warningTime_ = WarningTimeMax; }
    // Falls evenly with the time that is left: 0.25 of 0.5 gives 0.5, and 0 means that there is no
    // warning.
    float getShotWarning() const { return warningTime_ / WarningTimeMax; } // 1 as it begins

    // --- counted for the result

    void addDefeatCount() { ++totalDefeat_; }
    int TotalDefeatCount() const { return totalDefeat_; }
    void resetDefeatCount() { totalDefeat_ = 0; }
    void addWreakDamage(float damage) { totalWreakDamage_ += damage; }
    float TotalWeakDamage() const { return totalWreakDamage_; }
    void resetWreakDamage() { totalWreakDamage_ = 0; }
    // Takes the larger amount and not the sum: 300 counted and 450 accumulated give 450.
    float TotalDamage() const { return std::max(totalDamage_, accumulatedDamage_); }
    void addAttackHitCount() { ++totalAttackHitCount_; }
    int TotalAttackHitCount() const { return totalAttackHitCount_; }
    // The conditional yields the counter itself, so ++ changes the chosen one: short for an attack
    // by contact, long for any other.
    void addAttackCount(bool isContact) { ++(isContact ? totalShortAttackCount_ : totalLongAttackCount_); }
    int TotalLongAttackCount() const { return totalLongAttackCount_; }
    int TotalShortAttackCount() const { return totalShortAttackCount_; }
    int TotalAttackCount() const { return totalLongAttackCount_ + totalShortAttackCount_; }
    // Clears the counters of defeats, hits, attacks and damage; accumulatedDamage_ and aliveTime_
    // aren't among them.
    void resetBattleCount();
    float AccumulatedDamage() const { return accumulatedDamage_; } // waits for the host
    void AccumulatedDamage(float damage) { accumulatedDamage_ = damage; }
    // Counts from started() on and stands still while the unit is dead.
    float AliveTime() const { return aliveTime_; }

    // --- sounds

    int playSE(const std::string& seId, bool checkCurrent = false); // a handle
    int playSE(base::Hash seId, bool checkCurrent = false);
    // Takes the handle by reference and sets it to -1, so the caller's variable no longer names
    // the stopped sound.
    void stopSE(int& handle);

    void loaded() override;
    // Allows the search for a funnel controller again, as one may have been added since the last
    // search failed.
    void enabled() override { hasFunnelCtrl_ = true; }
    void started() override;
    void eachUpdate() override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

    // This function and those below it may be empty, and calling an empty std::function throws, so
    // test each before use. destroyed() clears them.
    CalcDamage calcDamage;
    CalcAvailability calcAvailability;
    OnDamageCallback onDamageCallback;
    OnDeadCallback onDeadCallback; // without one a dead unit is removed
    OnResurrectionCallback onResurrectionCallback;
    OnDestroyCallback onDestroyCallback;

    bool isPrimary = true; // whether searches for main targets find it
    engine::Ref<engine::Transform> centerNode;
    // Starts at -1, which is no valid index, so check it before using it as one.
    int ListIndex = -1; // of an enemy in the registry's list, of a player in her party
    // Copied into the ids of the points when they are set, so assign it before setTargetBase(); a
    // later change doesn't reach them.
    ObjId objId;
    int childCount = 0;
    bool isVanishBullet = false;      // its bullets vanish as if it were dead
    bool isForceVanishBullet = false; // at once, and release nothing
    // While this is false, eachUpdate() stops the clocks and the measuring of movement but goes on
    // updating the controllers.
    bool isAlive = true;
    // Overwritten from AppTime in each update, so a value set from outside lasts until the next
    // one.
    bool Pause = false;
    engine::Vector3 moveVector;
    // Length of the last step before smoothing, so it reacts at once where moveVector lags behind.
    float moveScale = 0;
    base::Hash charaBaseId;
    int exclusions = 0; // not 0: nobody waits for its end
    int legionId = 0;
    bool isSynchronize = false; // its hit points belong to the host
    // eachUpdate() looks at this while the unit is dead and clears it as it does so.
    bool resurrection_ = false; // comes back with its next update
    // Subtracted in calcDist(), so 0 measures to the centre itself.
    float centerDist_ = 0;

    // The debug switches are static, so changing one affects all units at once.
    static inline bool debugDamageDisable_g = false;
    static inline bool debugPlayerNoDeadEnable_g = false;
    static inline bool debugHitPushVectorOnlyXZ_g = true;
    static inline bool debugUpdateComponentManual_g = true; // off: each controller updates itself
    static inline bool debugResetKnockBackFromAction_g = false;
    static inline float damageGlitchPowMax_g = 0.2f;
    static inline float damageGlitchHpRatio_g = 0.5f;
    // Also the divisor in getShotWarning(), so it must not be 0.
    static constexpr float WarningTimeMax = 0.5f;
    static constexpr float HIT_EFFECT_SCALE_RANGE_MIN = 20, HIT_EFFECT_VIEW_SCALE_MIN = 0.5f;

private:
    void onHit(const engine::Contact& contact);
    void onHitBullet(const engine::Contact& contact, const CollisionAttribute& attribute);
    void onHitPushBack(const engine::Contact& contact);
    void playHit(BulletBase& bullet, const AdditionalInfo& additionalInfo);
    engine::Transform* getAnchorForCheckCollidedAngle() const;
    void updateKnockBack();
    TargetBase* addTarget(engine::Transform* node);

    bool enableDestroy_ = true, enableDamage_ = true, enableBulletDamage_ = true, enableDead_ = true;
    bool enableLock_ = true, enableGame_ = true, dispDamage_ = true;
    int level_ = 1, round_ = 1;
    // Starts at 1 whatever the maximum is, so it has to be filled once the parameters are set.
    float hitPoint_ = 1;
    int totalDefeat_ = 0;
    float totalDamage_ = 0, totalWreakDamage_ = 0;
    int totalAttackHitCount_ = 0, totalLongAttackCount_ = 0, totalShortAttackCount_ = 0;
    engine::Ref<UnitBase> linkUnit_;
    AngleChecks collidedCheckTargets_;
    int shortWepAttribute_ = 0, longWepAttribute_ = 0;
    // Null until the setters above have made them, and until then setEnableBodyCollider() does
    // nothing.
    engine::Ref<engine::SphereCollider> bodyCollider_, pushCollider_;
    Targets targetList_;
    Bullets aimBullets_, hitBullets_;
    // Defined in the source file, which spares this header the include of the cache that it
    // derives from.
    struct NodeCache;
    std::unique_ptr<NodeCache> nodeCache_;
    std::shared_ptr<UnitBattleParam> battleParam_;
    engine::Vector3 knockBackVector_;
    float knockBackForce_ = 0, mass_ = 0.125f, knockBackLimit_ = 10000;
    // The centre at the last update in which the unit was alive; the way from there gives
    // moveVector and moveScale.
    engine::Vector3 prevCenter_;
    float aliveTime_ = 0, accumulatedDamage_ = 0, warningTime_ = 0;
    PMath::Xorshift xorshift_;
    uint32_t damageShowSeed_ = 0;

    engine::Ref<UnitMainCtrl> mainCtrl_;
    engine::Ref<UnitLockCtrl> lockCtrl_;
    engine::Ref<UnitLookAtCtrl> lockAtCtrl_;
    engine::Ref<PlayerActionCtrl> actionCtrl_;
    engine::Ref<UnitChargeCtrl> chargeCtrl_;
    engine::Ref<UnitMoveCtrl> moveCtrl_;
    engine::Ref<UnitSkillCtrl> skillCtrl_;
    engine::Ref<UnitAvatarCtrl> avatarCtrl_;
    engine::Ref<UnitBadStatusCtrl> badStatusCtrl_;
    // The :: is needed because the member function EnemyBase() hides the class name in here;
    // FunnelCtrl below is the same case.
    engine::Ref<::EnemyBase> enemyBase_;
    engine::Ref<UnitTutorialCtrl> tutorialCtrl_;
    engine::Ref<::FunnelCtrl> funnelCtrl_;
    // Says that a search is still worth trying, not that a controller exists: true at first, false
    // once a search has found nothing.
    bool hasFunnelCtrl_ = true;
    std::unique_ptr<UnitCtrl::UnitJudgeWorkCacheData> judgeWorkCacheData_;
    // Comes from outside through setMouseCtrl(), as loaded() doesn't look for it, and may stay
    // null.
    engine::Ref<MouseCtrl> mouseCtrl_;
};
