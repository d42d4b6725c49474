#pragma once
#include "battle/enemies/EnemyBaseTypes.h"
#include "battle/enemies/EnemyDemoType.h"
#include "battle/enemies/EnemyParams.h"
#include "battle/enemies/UnitActionCategory.h"
#include "core/ComponentEx.h"
#include "core/FSMBase.h"
#include "engine/Math.h"
#include <array>
#include <span>

class BulletBase;
class EnemyActionCtrl;
class EnemyAmbientCtrl;
class FormCtrl;
class LogicCtrl;
class LogicPerson;
class ShotCtrl;
class TargetBase;
class UnitActionData;
class UnitBase;
struct AdditionalInfo;
enum class ShotCauseType : int;
enum class UnitActionLockOnOwnerType : int;
namespace Common {
class EnemyBody;
}
namespace Core::Mesh {
class PropertyBlockBinder;
}
namespace engine {
class Animator;
class Collider;
class Material;
class Renderer;
class Shader;
class Texture;
}

// The enemy in a battle unit, beside its UnitBase: it acts by its decision logic and its actions, has parts that are
// enemies of their own and others that ride on it, and dies.
class EnemyBase : public ComponentEx {
public:
    using DestroyMode = EnemyDestroyMode;
    using NodeType = EnemyNodeType;
    using GenerateType = EnemyGenerateType;
    using MotionCategoryType = EnemyMotionCategoryType;
    enum class CommonEffectType : int { Appear, Fatal, Destroy, Escape, Max };
    enum class CommonMotionType : int { None, Wait, Back, Front, Left, Right, Dead, Change };
    struct MotionRequest {
        MotionCategoryType category{};
        int motion = 0; // below 1: back to the motions that follow from how it moves
        float speed = 1;
    };

    EnemyBase();
    ~EnemyBase() override;

    // --- made, and brought into play

    struct SetupInfo {
        engine::Object* model = nullptr; // null: one from the template pool
        std::shared_ptr<EnemyParams> params;
        FormCtrl* formCtrl = nullptr;
        bool onPath = false;
        std::vector<int> actions; // which action of each category's list; too short or -1: none
        int logic = -1;           // which decision logic; -1: none, and the actions follow one another
        std::string group;
        int legion = -1;
        float delay = 0;
    };
    bool Setup(const SetupInfo& info); // false: there is no unit beside it, or no model
    void setupSimulate(float delay);   // only what a preview of a wave needs
    void setLayer(EnemyParams::Category category);
    void setAttribute(EnemyParams::Category category);
    void setShield(::UnitBase* parentUnit, EnemyParams::ShieldType type, float angle);

    void activate(); // on the group's main enemy: it takes its place and shows up
    void Activate(); // on each enemy whose object has been switched on: it can be hit
    struct SpawnInfo {
        float to = 0.5f; // 0: unseen, 0.5: fully there
        float time = 0, delay = 0;
        bool effect = false, recursive = true;
        std::string effectName; // "": the one of its type
    };
    void Spawn(const SpawnInfo& info);
    void setEnableGame(bool enable); // with its parts and crew

    EnemyDemoType demoType = EnemyDemoType::None;
    bool isDemoFinish = false;
    bool isPlaySpawnFade = true;
    float playSpawnFadeSeconds = 2.5f;
    GenerateType generateType = GenerateType::Normal;
    bool isActive = false; // set up
    std::string groupId;
    int legionId = -1, inGroupIndex = -1, spawnedCount = 0;

    // --- who it is

    ::UnitBase* UnitBase() const { return unitBase_; }
    EnemyParams* enemyParams() const { return enemyParams_.get(); } // null before set-up and after the end
    ::FormCtrl* formCtrl() const { return formCtrl_; }
    float Delay() const { return delay_; }
    const std::string& GetEnemyId() const;
    const std::string& GetGroupId() const { return groupId; }
    int GetLegionId() const { return legionId; }
    int Level() const;
    int Round() const;
    int spawnIndex() const { return spawnedCount + inGroupIndex * 1000; } // of the next enemy that it summons
    bool isEnableSpawn() const;
    engine::Vector3 SpawnPosition() const;
    bool isPlayDemoAppear() const { return EnemyDemoTypeHelper::hasAppear(demoType); }
    bool isPlayDemoDefeat() const { return EnemyDemoTypeHelper::hasDefeat(demoType); }
    bool isPlayDemo() const { return EnemyDemoTypeHelper::hasAny(demoType); }
    bool isPlayingDemo() const { return isPlayDemo() && !isDemoFinish; }
    bool IsVisible() const;
    bool IsEnableUnlockEffectLocal() const { return isEnableUnlockEffect_; }
    void IsEnableUnlockEffectLocal(bool value) { isEnableUnlockEffect_ = value; }
    bool IsEnableUnlockEffect() const; // whether the lock cursor tells that it lost this enemy

    // --- each frame

    void update();
    void eachUpdate() override;
    void started() override;
    void destroyed() override;

    void SetAction(UnitActionData* action);
    struct MainActionInfo {
        bool excludeSame = false; // not if it plays already
        bool force = false;       // also in place of its dying action
        float hitPointMin = 0;    // not with fewer hit points
    };
    void SetMainActionByName(const std::string& actionName, const MainActionInfo& info);
    void SetMainActionByIndex(int actionIndex, const MainActionInfo& info);
    const std::string& getMainActionName(int actionIndex) const; // "": there is none
    EnemyActionCtrl* ActionCtrl() const { return actionCtrl_.get(); }
    ::LogicCtrl* LogicCtrl() const { return logicCtrl_.get(); }
    UnitActionCategory ActionCategory() const { return actionCategory_; }
    void ActionCategory(UnitActionCategory category) { actionCategory_ = category; }
    int deadActionIndex = -1; // of the main actions: played at the last hit point

    // What the host's decision logic chose, for the others.
    int playLogicActionIndex() const { return playlogicActionIndex_; }
    int playLogicIncrement() const { return playLogicIncrement_; }
    bool isChangeLogicAction() { return std::exchange(changeLogicAction_, false); }
    int logicActionsCount() const { return int(logicActions_.size()); }
    void SetLogicActionSync(int actionIndex, int increment);
    void SetLogicAction(int actionIndex);
    void setSynchroTransform(engine::Vector3 offset, engine::Vector3 angles); // to go over within a second

    // --- the node that it keeps to

    void SetReferenceNode(engine::Transform* node, NodeType type, float speed);
    void SetReferenceNode(NodeType type, float interporate); // seconds until it is there
    engine::Transform* ReferenceNode() const { return referenceNode_; }
    NodeType NodeTypeValue() const { return nodeType_; }
    void ReserveParentNode(engine::Transform* node);
    void AttachParentNode();
    void DetachSpline(bool isDead); // its path has ended
    float MoveScale() const { return moveScale_; }
    void MoveScale(float value) { moveScale_ = value; }
    float TurnScale() const { return turnScale_; }
    void TurnScale(float value) { turnScale_ = value; }

    // --- parts and crew

    using Units = std::vector<engine::Ref<::UnitBase>>;
    Units childUnits; // never shorter: who is gone leaves an empty place
    const Units& CrueUnits() const { return crueUnits_; }
    void SetOwnerUnit(::UnitBase* unit);
    ::UnitBase* GetOwnerUnit() const { return ownerUnit_; } // the body that this one was made for
    void SetParentUnit(::UnitBase* unit);
    ::UnitBase* parentUnit() const { return parentUnit_; } // whose part it is
    void SetShipUnit(::UnitBase* unit);
    ::UnitBase* ShipUnit() const { return shipUnit_; } // on whom it rides
    ::UnitBase* getCrue(int index, const std::string& id, bool isLive) const;
    ::UnitBase* getChild(int index, const std::string& id) const;
    ::UnitBase* GetChildUnit(int index) const;
    int CrueCount() const { return int(crueUnits_.size()); }
    int CrueCountLives() const;
    int ChildCount() const { return int(childUnits.size()); }
    int descendantCount() const; // of all parts below it
    void findRelatedEnemies(Units& outList, bool withSelf) const;
    static void findRelatedEnemies(::UnitBase* unit, Units& outList, bool withSelf, int depth = 0);
    engine::Transform* Anchor() const { return anchor_; }        // carries the model
    engine::Transform* getNode(const std::string& nodeId) const; // the enemy itself where it has no such node
    TargetBase* LastTarget() const;
    engine::Vector3 LastTargetPosition() const;

    // All hit points of the tree in one list, for the other players.
    void GetHitPoints(std::vector<float>& result, bool resultAdd) const;
    void GetAccumulatedDamages(std::vector<float>& result, bool resultAdd);
    int SetHitPoints(std::span<const float> hitPoints, int index);
    int AddDamages(std::span<const float> damages, int index);

    // --- hit, and dead

    ::UnitBase* PerpetratorUnit() const { return perpetratorUnit_; } // who hit it last
    void PerpetratorUnit(::UnitBase* unit);
    ::UnitBase* PerpetratorRootUnit() const; // behind a funnel its owner
    ShotCauseType LastHitAttackCause{};
    bool IsLastHitContact = false;

    void RequestDestroy(DestroyMode mode, bool callParent, BulletBase* bullet);
    DestroyMode DestroyStateMode() const { return onDestroyState_.mode; }
    void SetAutoDestroy(bool enable) { autoDestroy_ = enable; } // it leaves behind the player
    void removeSelfForce();                                     // without a word to anybody

    // --- shots

    struct ShotEventParams {
        bool isShot = true; // false: an attack, which brings a place and a scale of its own
        engine::Ref<::UnitBase> sender;
        UnitActionLockOnOwnerType lockOnOwnerType{};
        int shotIdx = 0, commandIdx = 0; // shotIdx: -1 is the default one
        float limitAngle = 0;
        bool deviation = false, undeletable = false;
        engine::Vector3 offsetPosition;
        engine::Quaternion offsetRotation;
        float effectScale = 0;
    };
    void RegisterShotEvent(const ShotEventParams& params); // fired at the end of its next update
    void stopShot(bool all);
    const std::vector<std::shared_ptr<ShotCtrl>>& shotCtrls() const { return shotCtrls_; }
    int defaultShotIndex = 0;
    bool isEnableShotIndexFallback = false;               // the nearest lower one that has the command
    bool IsStopedLimit() const { return isStopedLimit_; } // its great attack was broken off
    void IsStopedLimit(bool value);                       // with all that it is a part of
    bool IsLimitCharging() const { return isLimitCharging_; }
    void IsLimitCharging(bool value);

    // --- looks

    static std::vector<std::string> getCommonEffects(const EnemyParams& params);
    std::string getCommonEffect(CommonEffectType type) const;
    void SetActiveDissolve(float duration, engine::Vector3 scale);
    void SetInvincible(float duration, float value); // a rim of light, 0 to 1
    void Brakedown(float rate, float time);          // below 1: broken
    engine::Object* PlayEffect(const std::string& effectId, engine::Transform* node);
    engine::Object* PlayEffect(const std::string& effectId, engine::Vector3 offset, engine::Transform* node);

    void RequestMotion(MotionCategoryType category, int motion, float speed);
    void ForceRequestMotion(MotionCategoryType category, int motion, float speed);
    void RequestCommonMotion();
    engine::Animator* myAnimator() const { return animator_; }

    static inline bool debugActionDisable_g = false;
    // Hears what enemies do: "action", "order", "shot", "summon", "defeat" with a name.
    static inline std::function<void(const EnemyBase&, const char* event, const std::string& what)> debugEvent_g;

private:
    // Why and how it ends. The first state lets small enemies tumble, the second takes them away.
    struct OnDestroyState : StateMachineBase::FSMBase {
        DestroyMode mode = DestroyMode::Normal;
        float time = 0;
        engine::Ref<BulletBase> bullet;
        engine::Vector3 vec, acl, rot;
        bool callParent = false;
    };
    // What a model was like when it came, for the next enemy that gets it.
    struct ModelState;
    enum class AlphaSetting : int { None, Disable, Enable };
    using Renderers = std::vector<engine::Ref<engine::Renderer>>;
    using Binder = std::unique_ptr<Core::Mesh::PropertyBlockBinder>;

    // --- set-up
    LogicPerson* setupActions(const SetupInfo& info);
    bool setupModel(engine::Object* model);
    void setupShots();
    void setupLooks();
    void destroyUnusedComponent();

    // --- each frame
    void updateAction();
    bool playDeadAction() const;
    void startDeadAction();
    void nextCategory();
    void setCategoryAction(UnitActionCategory category);
    void UpdateTrans();
    void updateShake();
    void updateSynchro();
    void updateCrue();

    // --- parts and crew
    int treeSize() const; // itself and all parts below it
    template <class F>
    void eachTreeEntry(F&& entry) const; // entry(unit), null for who is gone: the same on all devices

    // --- hit, and dead
    void bindHits(); // to the unit
    void OnDamage(BulletBase* bullet, const AdditionalInfo* additionalInfo, float damage);
    void OnDead(BulletBase* bullet);
    void setLastHit(BulletBase* bullet);
    void CheckAutoDestroy();
    void takeOnBattleLogOnDead(DestroyMode mode) const;
    int onDestroyFirst(int signal);
    int onDestroySecond(int signal);
    void beginTumble();
    void leaveBattle();
    bool hasChildLeft() const;
    void removeSelfWithNotify();

    // --- shots
    int ConvertShotIndex(int baseShotIdx, int commandIdx) const;
    void applyShotEventParams();

    // --- looks
    void setMaterialsShader(engine::Shader* shader, engine::Texture* texture = nullptr, const char* texName = nullptr);
    void setAlphaBlend(bool flag);
    void setActivateRenderer(bool active);
    void setCutoff(float value);
    void UpdateCutoff();
    void UpdateDissolve();
    void UpdateInvinsible();
    bool isCutoffExecute() const { return cutoffDelay_ > 0 || cutoffTime_ < cutoffMax_; }
    bool canActivateInvincibleShader() const;
    float invincibleStrength() const;
    void setInvincibleColor(float strength);
    engine::Object* BreakEffect();

    // --- motions
    void UpdateMotion(engine::Vector3 prevPos, engine::Vector3 prevVec);
    void beginMotion(const MotionRequest& request);
    void PlayMotion(const MotionRequest& request);
    bool isPlayingMotion() const;
    void setMotionSpeed(float speed);
    void removeCommonMotion();

    engine::Ref<::UnitBase> unitBase_, ownerUnit_, parentUnit_, shipUnit_, perpetratorUnit_;
    Units crueUnits_;
    std::vector<bool> crueHasParent_;   // who is also a part stands among the parts
    std::vector<int> descendantCounts_; // how many entries of the tree each part stands for
    std::shared_ptr<EnemyParams> enemyParams_;
    engine::Ref<::FormCtrl> formCtrl_;
    float delay_ = 0;
    engine::Vector3 spawnPosition_;
    engine::Ref<engine::Transform> parentNode_, referenceNode_, anchor_, shaker_;
    NodeType nodeType_ = NodeType::None;
    float traceSpeed_ = 0, moveScale_ = 0.2f, turnScale_ = 0.2f; // of the way in a sixtieth of a second
    float nodeInterporate_ = 0, nodeInterporateSec_ = 0;
    engine::Vector3 moveVec_; // in the last frame

    std::shared_ptr<EnemyActionCtrl> actionCtrl_;
    std::shared_ptr<::LogicCtrl> logicCtrl_;
    std::array<engine::Ref<UnitActionData>, 4> categoryActions_;
    UnitActionCategory actionCategory_ = UnitActionCategory::Max;
    std::vector<std::string> logicActions_; // all that its logic knows; the others are told the place in here
    int playLogicIncrement_ = 0, playlogicActionIndex_ = 0;
    bool changeLogicAction_ = false;

    static constexpr float DamageShakeSeconds = 0.5f;
    float damageShakeCount_ = 0;
    engine::Vector3 synchroOffset_, synchroAngles_;
    float synchroCount_ = 0;

    OnDestroyState onDestroyState_;
    bool autoDestroy_ = false, isBrokenOnce_ = false, isBroken_ = false;

    std::vector<std::shared_ptr<ShotCtrl>> shotCtrls_;
    std::vector<ShotEventParams> shotEventParams_; // since the last update
    bool isStopedLimit_ = false, isLimitCharging_ = false, isEnableUnlockEffect_ = true;

    engine::Ref<engine::Object> model_;
    engine::Ref<engine::Collider> collider_;
    engine::Ref<Common::EnemyBody> enemyBody_;
    engine::Ref<engine::Animator> animator_;
    std::unique_ptr<ModelState> modelState_;
    std::unique_ptr<EnemyAmbientCtrl> ambientCtrl_;
    Renderers renderers_;
    Binder cutOffBlockBinder_, dissolveBlockBinder_, invincibleBlockBinder_;
    engine::Ref<engine::Shader> currentShader_, defaultShader_, alphaShader_, dissolveShader_, invincibleShader_;
    engine::Ref<engine::Texture> dissolveTexture_;
    AlphaSetting alphaSetting_ = AlphaSetting::None;
    float cutoffMax_ = 0, cutoffTime_ = 0, cutoffDelay_ = 0, cutoffFrom_ = 0, cutoffTo_ = 0;
    bool dissolveActive_ = false, invincibleActive_ = false;
    float dissolveProgress_ = 0, dissolveTime_ = 0, dissolveDuration_ = 0;
    engine::Vector3 dissolveScale_{1, 1, 1};
    float invincibleTime_ = 0, invincibleDuration_ = 0, invincibleFrom_ = 0, invincibleTo_ = 0;

    std::vector<MotionRequest> requestStates_;
    MotionCategoryType playCategory_ = MotionCategoryType::NormalCommon, commonCategory_ = playCategory_;
    int playMotion_ = 0;
    bool isPlayingRequest_ = false, isPlayingOutMotion_ = false;
    float motionSpeedScale_ = 1, preTimeScale_ = 1;
};
