#pragma once
#include "base/OrderedMap.h"
#include "battle/bullets/BattleComponentPoolCollection.h"
#include "battle/bullets/BulletTypes.h"
#include "engine/Component.h"
#include "engine/Stream.h"
#include <array>
#include <memory>
#include <string>

class BulletBase;
class BulletCollider;
class BulletParams;
class EffectManager;
class FunnelCtrl;
class SetoffCollider;
class UnitBase;
enum class CollisionAttributeType : int;
namespace Common::Fx::ShellPtcl {
class Root;
}

// The bullets of a battle, with their colliders, and the funnels. Whoever fires announces it while the battle or a wave
// loads; then the pools are filled. Nothing is made when a shot falls.
class BulletManager : public engine::Component {
public:
    static constexpr int UpdateOrder = 5; // after all units, before the effects
    using Object = engine::Object;
    using ParamsPtr = std::shared_ptr<const BulletParams>;

    static BulletManager* Instance() { return instance_g; } // null outside of battles

    // --- announced: `count` at once, of a unit's command

    void requestCreatePool(UnitBase* owner, const std::string& bulletId, const std::string& commandId, int count,
                           int attribute);
    void requestCreatePool(UnitBase* owner, const std::string& bulletId, int commandId, int count, int attribute) {
        requestCreatePool(owner, bulletId, std::to_string(commandId), count, attribute);
    }
    void requestCreatePoolEnemy(const std::string& bulletId, int attribute);
    void requestCreatePoolEnemy(const BulletParams& params, int count);
    void requestCreatePoolFunnel(UnitBase* owner, const std::string& effectId, int commandId, int count);
    void requestCreateOptionEffect(const BulletParams& params);
    void requestBadStatusEffect(EffectManager& effects, const std::string& wreakId, int poolSize);
    void requestCreateBulletTemplate(const std::string& bulletId, int poolSize); // at once, beside all others
    void setNeedFixRequestCreatePool() { isNeedFixRequestCreatePool_ = true; }   // with the next tick
    void fixRequestCreatePool();                                                 // how many of each are needed
    void executeCreatePool();
    void fixRequestCreatePoolIfNeeded();
    bool isLoadRequestComplete() const;
    const base::OrderedMap<std::string, int>& FixedEffectCount() const { return fixedEffectCount_; }

    using Done = engine::Stream<engine::Unit>;
    Done setupColliderPool(int cacheSize);
    Done setupSetoffColliderPool(int cacheSize);
    void setupShellPtcl();
    void tryCreateShellPtcl();
    void removeShellPtcl();
    Common::Fx::ShellPtcl::Root* ShellPtcl() const { return shellPtcl_; } // null: none yet

    // --- taken

    const BulletParams* getBulletParams(const std::string& bulletId, int attribute); // null: there is no such bullet
    bool isExistBulletTemplate(const std::string& bulletId, int attribute);
    bool isExistTemplate(const std::string& id) const { return pool_.isExist(id); }
    // Set up, but not playing. With none free the oldest one comes back for it, but never `except`. Null: no pool.
    Object* allocBullet(const std::string& bulletId, int attribute, const BulletBase* except = nullptr);
    Object* allocSceneObject(const std::string& bulletId, int attribute) { return allocBullet(bulletId, attribute); }
    Object* allocFunnel(const std::string& id) { return pool_.allocSceneObject(id); }
    void freeSceneObject(const std::string& id, Object* body) { pool_.freeSceneObject(id, body); }
    BulletCollider* allocCollider(); // null: none is free
    void freeCollider(BulletCollider* collider);
    SetoffCollider* allocSetoffCollider();
    void freeSetoffCollider(SetoffCollider* collider);
    void freeAll(bool isActivityChange = true);

    using Bullets = std::vector<engine::Ref<BulletBase>>;
    const Bullets& getActiveBulletList(CollisionAttributeType side) const { return activeBullets_[size_t(side)]; }
    static CollisionAttributeType usageToBulletAttribute(int usage);
    static const char* usageToBulletAttributeString(int usage); // the layer

    int BulletPoolSizeMax() const { return bulletPoolSizeMax_; }
    int BulletColliderPoolSizeMax() const { return bulletColliderPoolSizeMax_; }
    bool UseBulletCollider() const { return useBulletCollider_; } // in place of a bullet's own body
    bool UseFasterBullet() const { return useFasterBullet_; }
    bool BackupFunnel() const { return backupFunnel_; }

    BulletManager();
    ~BulletManager() override;
    void created() override;
    void started() override;
    void eachLateUpdate() override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    using Counts = base::OrderedMap<std::string, int>;        // by effect
    using UnitCounts = base::OrderedMap<std::string, Counts>; // by unit
    using Queue = base::OrderedMap<std::string, UnitCounts>;  // by unit and effect, then command
    struct Request {
        std::string effectId = {}, objId = {}, commandId = {};
        int count = 0;
    };
    using Seen = std::vector<std::string>;
    void requestBullet(UnitBase* owner, Request request, const std::string& bulletId, int attribute, Seen& seen);
    void requestEnemyBullet(const std::string& bulletId, int attribute, Seen& seen);
    void request(Queue& queue, const Request& request);
    ParamsPtr paramsOf(const std::string& bulletId, int attribute);
    void createBulletPool(const std::string& effectId, int count);
    void createFunnelPool(const std::string& effectId, int count);
    void bindFunnels(const std::string& effectId, const std::string& look);

    static inline engine::Ref<BulletManager> instance_g;
    int bulletPoolSizeMax_ = 16, enemyBulletPoolSize_ = 8;
    int muzzleEffectPoolSize_ = 4, hitEffectPoolSize_ = 4, endEffectPoolSize_ = 4;
    int bulletColliderPoolSizeMax_ = 32;
    bool bulletRecovery_ = true, useBulletCollider_ = false, useFasterBullet_ = false, backupFunnel_ = false;

    BattleComponentPoolCollection pool_;
    std::vector<engine::Ref<BulletBase>> bullets_; // all of them, in the order in which they were made
    std::array<Bullets, 11> activeBullets_;        // by attribute
    base::OrderedMap<std::string, ParamsPtr> bulletParamsCache_;
    Container::GameObjPool<BulletCollider> colliderPool_;
    Container::GameObjPool<SetoffCollider> setoffColliderPool_;
    std::vector<engine::Ref<engine::Component>> setoffColliders_; // those of this frame
    std::vector<engine::Ref<FunnelCtrl>> funnelCtrlList_;
    engine::Ref<Common::Fx::ShellPtcl::Root> shellPtcl_;
    engine::Serial shellDisp_;
    bool isShellLoading_ = false;

    Queue requestQueuePlayer_, requestQueueAddPlayer_;
    UnitCounts requestQueuePlayerSkill_;
    Counts requestQueueEnemy_, requestQueueFunnel_;
    Counts fixedEffectCount_;
    bool isNeedFixRequestCreatePool_ = false;
    int uniqueCount_ = 0;
    base::OrderedMap<std::string, std::string> funnelLooks_; // the pool of a funnel's look
};
