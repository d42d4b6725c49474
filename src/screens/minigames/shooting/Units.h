/*
 * Splits a ship of the shooting game in two: the ModelInfo classes hold what is read in through
 * fields, and an ElemNode holds what changes while the ship lives, such as its hp and its
 * controller. Manager makes the nodes, and its spawn gives a controller back. Each tick runs from
 * ElemNode::update into that controller, whose false ends the unit. A controller learns its node
 * in setup, so setup comes before update and Target. Enemies shoot through WeaponCtrl objects,
 * which refer back to the enemy and to a weapon of the model data.
 */
#pragma once
#include "core/FSMBase.h"
#include "engine/Curve.h"
#include "screens/minigames/shooting/Pools.h"
#include <map>

// The player's ship, and who comes down on it.
namespace Shooting::Unit {

class ModelInfoBase : public ParticleBase::ModelInfo {
public:
    float hpMax = 1;
    Effect::ModelInfo* DeathFx() const { return deathFx_; }
    void fields(engine::Fields& f) override;

private:
    engine::Ref<Effect::ModelInfo> deathFx_;
};

class ModelInfoEnemy : public ModelInfoBase {
public:
    struct ShotInfo {
        engine::Ref<Bullet::ModelInfo> bullet_;
        float dirDeg_ = 180; // from where the weapon points, clockwise
        void fields(engine::Fields& f);
    };
    struct ShotEvent {
        float t_ = 1; // seconds after the weapon was fired
        std::vector<ShotInfo> shotInfos_;
        std::string seName_;
        void fields(engine::Fields& f);
    };
    struct Weapon {
        std::string name_;
        std::vector<ShotEvent> shotEvents_;
        void fields(engine::Fields& f);
    };

    uint32_t score = 100;
    std::string logicName;
    engine::Curve posXAnim, posYAnim; // its path from where it came
    float animTLen = 5, animScale = 1;
    bool invertXAnim = false, invertYAnim = false;
    const ParticleBase::SpriteData& sprite() const { return data_; }
    float AtkPower() const { return atkPower_; } // a second, by touch
    const Item::DropInfo& ItemDropInfo() const { return itemDropInfo_; }
    const std::vector<Weapon>& Weapons() const { return weapons_; }
    void fields(engine::Fields& f) override;

private:
    void prepare() override { data_ = dataOf(sprite_); }
    engine::Ref<engine::Sprite> sprite_;
    ParticleBase::SpriteData data_;
    float atkPower_ = 100;
    Item::DropInfo itemDropInfo_;
    std::vector<Weapon> weapons_;
};

class ModelInfoPlayer : public ModelInfoBase {
public:
    struct PowerParamOne {
        // Turns the other way from the enemies' angles, which are clockwise degrees, so a value
        // cannot be carried from one to the other unchanged.
        float rad = 0; // from straight up to the left
        bool invert = false;
        void fields(engine::Fields& f);
    };
    struct PowerLevelData {
        std::vector<PowerParamOne> powerParam; // a shot for each
        void fields(engine::Fields& f);
    };

    float speed = 10, moveSnapDistance = 0.05f;
    float invincibleTime = 2;
    float shotDelay = 0.5f;
    engine::Ref<Bullet::ModelInfo> bulletInfo;
    std::string shotSEName, soriteSEName;
    std::vector<PowerLevelData> powerLevel_;
    float rollSpeed = 3, antiRollWidth = 0.5f, animFrameTime = 0.05f, posClampRadius = 0.5f;
    engine::Curve posYAnim; // of the sortie
    float animTLen = 1;
    std::vector<ParticleBase::Frames> spritesRoll; // from the left to the right
    void fields(engine::Fields& f) override;

private:
    void prepare() override;
    std::vector<engine::Ref<engine::Sprite>> sprIdle_, sprLeft_, sprRight_, sprLeftHalf_, sprRightHalf_;
};

class ElemNode;

class ControllerBase {
public:
    virtual ~ControllerBase() = default;
    ElemNode& Target() const { return *target_; }
    // Keeps a bare pointer, so the node must outlive the controller's work. An override has to
    // pass the node on to here, or Target dereferences null.
    virtual void setup(ElemNode& target) { target_ = &target; }
    virtual bool update(float dt) = 0; // false: the unit goes

protected:
    ElemNode* target_ = nullptr;
};

class ElemNode : public ParticleBase::ElemNode {
public:
    using ParticleBase::ElemNode::ElemNode;
    enum class DeadReason { KilledByPlayer, Other };
    using Dead = std::function<void(DeadReason)>;

    ModelInfoBase* info = nullptr;
    // Owned by the node. It has to be set before the first update, which calls it without a check.
    std::unique_ptr<ControllerBase> controller;
    float hp = 0;
    // Nodes are used again, so a kept pointer alone does not say which unit it means. Keep this
    // number beside it: if the two differ later, the node has become another unit.
    uint32_t life = 0; // a number for each time that it is used

    // The cast holds because Manager::newElemNode puts nothing but this type into the pool.
    ElemNode* next() const { return static_cast<ElemNode*>(ParticleBase::ElemNode::next()); }
    // Takes hp below zero without a stop and ends nothing by itself: 30 less 100 leaves -70.
    // Whoever looks for a dead unit must test for <= 0, not for 0.
    void damage(float val) { hp -= val; }
    void setDeadCallback(Dead callback) { onDead_ = std::move(callback); } // told once
    void notifyKilledByPlayer() { tell(DeadReason::KilledByPlayer); }
    bool update(float dt) override { return controller->update(dt); }
    void attachMeFree() override;

private:
    // The callback is taken out before it is called. If it leads back here, for instance by
    // freeing the node, it finds nothing and is not told twice, and a new one that it sets is not
    // wiped. The first reason wins: after KilledByPlayer, a later Other goes unheard.
    void tell(DeadReason reason) {
        if (const Dead callback = std::exchange(onDead_, nullptr)) callback(reason);
    }
    Dead onDead_;
};

class Manager : public ParticleBase::Manager {
public:
    // Null: there is no room for it.
    ControllerBase* spawn(ModelInfoBase& model, engine::Vector2 pos, float delaySec = 0);
    ElemNode* ActiveNodes() const { return ParticleBase::Manager::ActiveNodes<ElemNode>(); }

private:
    std::unique_ptr<ParticleBase::ElemNode> newElemNode() override { return std::make_unique<ElemNode>(*this); }
};

class ControllerPlayer : public ControllerBase {
public:
    bool isNoHit = true;
    float delaySec = 0; // unseen, before its sortie; 0 from then on
    bool IsWaiting() const { return delaySec > 0; }

    void setup(ElemNode& target) override;
    bool update(float dt) override;
    engine::Vector2 Pos() const;
    int PowerUpNum() const { return int(info_->powerLevel_.size()); }
    const ModelInfoPlayer& Info() const { return *info_; }

    static float calcNextRoll(float roll, float dt, float rollSpeed, engine::Vector2 v);
    static float clampRoll(float roll, engine::Vector2 pos, engine::Vector2 centre, float width);
    static const ParticleBase::Frames& getSpritesByRoll(const std::vector<ParticleBase::Frames>& rows, float roll);
    static const ParticleBase::SpriteData* getSprite(const ParticleBase::Frames& frames, float frameTime,
                                                     float elapsed);

private:
    int stateWait(int signal);
    int stateSortieCtrl(int signal);
    int stateMoveCtrl(int signal);
    void moveCtrl();
    engine::Vector2 steer(); // gives where it wants to be
    void fire();

    // Null until setup. PowerUpNum and Info read through it unchecked, so neither may be called
    // earlier.
    ModelInfoPlayer* info_ = nullptr;
    engine::Vector2 beginPos_;
    float t_ = 0, dt_ = 0, invincibleTime_ = 0, roll_ = 0, chargeT_ = 0;
    StateMachineBase::FSMBase state_;
    bool isDragging_ = false;
    engine::Vector2 dragStartOwnPos_, dragStartTouchPos_;
};

class ControllerEnemy;
class EnemyLogicBase;

// Holds references, so it can be neither reassigned nor kept longer than its owner and its weapon.
// If the weapon lies in a model's list, that list must not grow or shrink meanwhile.
class WeaponCtrl {
public:
    WeaponCtrl(ControllerEnemy& owner, const ModelInfoEnemy::Weapon& weapon) : owner_(owner), weapon_(weapon) {}
    void fire(float angle = -180); // degrees from straight up, clockwise; begins anew
    void update(float dt);

private:
    ControllerEnemy& owner_;
    const ModelInfoEnemy::Weapon& weapon_;
    float angle_ = 0, t_ = 0;
    bool isBegan_ = false;
    size_t evIdx_ = 0;
};

class ControllerEnemy : public ControllerBase {
public:
    bool xinvert = false, yinvert = false;

    // Both are defined elsewhere, since EnemyLogicBase is only declared here and the unique_ptr
    // needs the whole type to delete it.
    ControllerEnemy();
    ~ControllerEnemy() override;
    void setup(ElemNode& target) override;
    bool update(float dt) override;
    void setPosition(engine::Vector2 pos); // from now on somebody else moves it
    engine::Vector2 BeginPos() const { return beginPos_; }
    bool RemoteMove() const { return remoteMove_; }
    const ModelInfoEnemy& Info() const;
    std::map<std::string, WeaponCtrl>& Weapons() { return weapons_; }
    WeaponCtrl* findWeapon(const std::string& name); // null: it has none of that name

private:
    std::unique_ptr<EnemyLogicBase> logic_;
    engine::Vector2 beginPos_;
    bool remoteMove_ = false;
    // A name stands for one weapon. Map entries stay in place when others are added, so a pointer
    // to one stays good until it is erased. WeaponCtrl has no default constructor, so look up with
    // find, not with [].
    std::map<std::string, WeaponCtrl> weapons_;
};

}
