/*
 * Ticks the bullets of a battle and lends out the pooled objects they are made of. Each late
 * update runs the active bullets, sorts those still flying into lists by collision attribute, then
 * lets finished ones go and updates the setoff colliders. A shot takes its parameters from a
 * cache, gets an object from the pool of its effect and is configured anew before it is handed
 * over. The collider pools and the shell body load asynchronously, so they may still be empty or
 * null when asked for. The first manager created serves as the shared instance until it is
 * destroyed.
 */
#include "battle/bullets/BulletManager.h"
#include "assets/SceneResources.h"
#include "battle/Battle.h"
#include "battle/BattleDefines.h"
#include "battle/areas/LoadTemplate.h"
#include "battle/bullets/BulletBase.h"
#include "battle/bullets/BulletCollider.h"
#include "battle/bullets/CollisionAttribute.h"
#include "battle/bullets/SetoffCollider.h"
#include "battle/shots/FunnelCtrl.h"
#include "engine/Report.h"
#include "engine/Transform.h"
#include "gfx/effects/EffectBody.h"
#include "gfx/effects/ShellPtcl.h"

using engine::Object;

COMPONENT(BulletManager)

BulletManager::BulletManager() = default;
BulletManager::~BulletManager() = default;

void BulletManager::fields(engine::Fields& f) {
    f("UseBulletCollider", useBulletCollider_);
    f("UseFasterBullet", useFasterBullet_);
}

void BulletManager::created() {
    // A second manager does not displace the first, and destroyed() clears the instance only if it
    // is its own.
    if (!instance_g) instance_g = this;
    pool_.setup(this);
}

void BulletManager::started() {
    BattleDefines* defines = Battle::Instance() ? Battle::Instance()->Defines() : nullptr;
    // Without a battle or its defines the sizes from the header stay, such as 16 for
    // bulletPoolSizeMax_.
    if (!defines) return;
    const auto read = [&](int& size, const char* key) { size = base::toInteger<int>(defines->getValue(key)); };
    read(bulletPoolSizeMax_, "bulletPoolSizeMax");
    read(enemyBulletPoolSize_, "enemyBulletPoolSize");
    read(muzzleEffectPoolSize_, "muzzleEffectPoolSize");
    read(hitEffectPoolSize_, "hitEffectPoolSize");
    read(endEffectPoolSize_, "endEffectPoolSize");
    read(bulletColliderPoolSizeMax_, "bulletColliderPoolSizeMax");
}

void BulletManager::destroyed() {
    bulletParamsCache_.clear();
    pool_.clear();
    if (instance_g == this) instance_g = nullptr;
    funnelCtrlList_.clear();
    for (Bullets& list : activeBullets_) list.clear();
}

// --- every frame

void BulletManager::eachLateUpdate() {
    fixRequestCreatePoolIfNeeded();
    // The lists are rebuilt in each tick, so a caller should not hold on to one across frames.
    for (Bullets& list : activeBullets_) list.clear();
    // Bullets are fired, recycled and even made meanwhile.
    for (size_t i = 0; i < bullets_.size(); i++) {
        // Updating may append to bullets_ and move its storage. The index and this plain pointer
        // survive that, where an iterator or a reference to the element would not. A bullet
        // appended meanwhile is still reached by this loop.
        BulletBase* bullet = bullets_[i];
        if (!bullet || !bullet->object()->isActive()) continue;
        engine::guarded("bullet", [&] { bullet->update(); }); // all others fly on
        const auto side = bullet->getBulletCollisionAttribute();
        // Sorted after its update, so a bullet that finishes in this tick is no longer listed.
        // Attributes serve as indexes into activeBullets_.
        if (!bullet->isFinish() && side != CollisionAttributeType::None) activeBullets_[size_t(side)].push_back(bullet);
    }
    // A pass of its own, so that no bullet is taken down before all have been updated. Empty
    // entries are erased after both loops, since erasing earlier would shift the indexes.
    for (size_t i = 0; i < bullets_.size(); i++)
        if (BulletBase* bullet = bullets_[i]) bullet->destroyIfNeeded();
    std::erase_if(bullets_, [](const auto& bullet) { return !bullet; }); // where memory is short, they come and go
    // Walks a copy, because an update may take colliders from the pool or return them and so
    // change the pool's own list.
    setoffColliders_.assign(setoffColliderPool_.List().begin(), setoffColliderPool_.List().end());
    for (const auto& collider : setoffColliders_)
        if (collider) static_cast<SetoffCollider*>(collider.get())->update();
}

// --- pools that are always there

template <class T>
static BulletManager::Done fillPool(BulletManager* manager, Container::GameObjPool<T>& pool, const char* name,
                                    int cacheSize) {
    const engine::OneShotSubject<engine::Unit> done;
    // The pool is captured by reference and has to outlive the load; both callers pass a member of
    // the manager.
    LoadTemplate::fromScene(manager, name, [=, &pool](Object* source) {
        // A missing template also completes the stream, so whoever waits for it goes on, though
        // with an empty pool.
        if (!source) return done.next({}), done.complete();
        pool.setupAsync(cacheSize, source, manager->transform()).bindTo(manager).subscribe([done](auto*) {
            done.next({});
            done.complete();
        });
    });
    return done.stream();
}

BulletManager::Done BulletManager::setupColliderPool(int cacheSize) {
    return fillPool(this, colliderPool_, "BulletCollider", cacheSize);
}
BulletManager::Done BulletManager::setupSetoffColliderPool(int cacheSize) {
    return fillPool(this, setoffColliderPool_, "SetoffCollider", cacheSize);
}

void BulletManager::setupShellPtcl() {
    // One shell body at most: nothing starts while one exists or is still loading.
    if (shellPtcl_ || isShellLoading_ || !Battle::Instance()) return;
    auto load = SceneResources::loadAsync<Object>("shellPtclBody");
    if (!load) return; // a battle without cartridges
    // Set before subscribing, so that a callback which runs at once can still clear it.
    isShellLoading_ = true;
    shellDisp_ = load->bindTo(this).subscribe([this](const engine::Ref<Object>& source) {
        isShellLoading_ = false;
        // The battle may have ended while the body was loading.
        if (!source || !Battle::Instance()) return;
        Object* body = engine::instantiate(source.get(), Battle::Instance()->transform());
        shellPtcl_ = body->get<Common::Fx::ShellPtcl::Root>();
    });
}

void BulletManager::tryCreateShellPtcl() {
    // Needed first, as setupShellPtcl does nothing while a body or a load is present.
    removeShellPtcl();
    setupShellPtcl();
}

void BulletManager::removeShellPtcl() {
    // Lets go of a pending load before anything else, so it cannot bring a body back after the
    // removal. The flag must fall with it, or the next setup would be refused.
    shellDisp_ = nullptr;
    isShellLoading_ = false;
    if (shellPtcl_) engine::destroy(shellPtcl_->object());
    shellPtcl_ = nullptr;
}

BulletCollider* BulletManager::allocCollider() { return colliderPool_.alloc(); }
void BulletManager::freeCollider(BulletCollider* collider) { colliderPool_.free(collider); }
SetoffCollider* BulletManager::allocSetoffCollider() { return setoffColliderPool_.alloc(); }
void BulletManager::freeSetoffCollider(SetoffCollider* collider) { setoffColliderPool_.free(collider); }

// --- bullets

static constexpr std::array bulletAttributes_g = {"PlayerBullet", "EnemyBullet", "CommonBullet"};

// Any usage other than 1 or 2 counts as the player's.
CollisionAttributeType BulletManager::usageToBulletAttribute(int usage) {
    return usage == 2   ? CollisionAttributeType::CommonBullet
           : usage == 1 ? CollisionAttributeType::EnemyBullet
                        : CollisionAttributeType::PlayerBullet;
}
const char* BulletManager::usageToBulletAttributeString(int usage) {
    // The names stand in the order of usage 0, 1, 2. The cast turns a negative number into a huge
    // one, so -1 fails the same test as 3.
    return size_t(usage) < bulletAttributes_g.size() ? bulletAttributes_g[size_t(usage)] : "";
}

BulletManager::ParamsPtr BulletManager::paramsOf(const std::string& bulletId, int attribute) {
    const std::string key = bulletId + std::to_string(attribute);
    if (const ParamsPtr* known = bulletParamsCache_.find(key)) return *known;
    ParamsPtr params = BulletParams::getBulletParams(bulletId, attribute);
    // Only finds are cached; a bullet without parameters is looked up again with each request.
    if (params) bulletParamsCache_.set(key, params);
    return params;
}

// The cache keeps the parameters alive behind this plain pointer. It must not be used after
// destroyed() has emptied the cache.
const BulletParams* BulletManager::getBulletParams(const std::string& bulletId, int attribute) {
    return paramsOf(bulletId, attribute).get();
}

bool BulletManager::isExistBulletTemplate(const std::string& bulletId, int attribute) {
    const BulletParams* params = getBulletParams(bulletId, attribute);
    return params && isExistTemplate(params->effectId);
}

Object* BulletManager::allocBullet(const std::string& bulletId, int attribute, const BulletBase* except) {
    const ParamsPtr params = paramsOf(bulletId, attribute);
    if (!params) return nullptr;
    Object* object = pool_.allocSceneObject(params->effectId);
    if (!object && bulletRecovery_) {
        pool_.freeFirst(params->effectId, except ? except->object() : nullptr);
        // The second try can fail as well, for instance when `except` was the only bullet in use.
        object = pool_.allocSceneObject(params->effectId);
    }
    if (!object) return nullptr;
    // Pools go by effect and not by bullet, so the object may last have served a bullet of another
    // side. Layer and attribute are therefore set with each use.
    object->setLayerOfBranch(engine::Layers::named(usageToBulletAttributeString(params->usage)));
    object->get<CollisionAttribute>()->SetAttribute(usageToBulletAttribute(params->usage));
    object->get<BulletBase>()->setup(params);
    if (auto* body = object->getInChildren<Common::EffectBody>(true)) body->LocalScale(params->effectScale);
    return object;
}

void BulletManager::freeAll(bool isActivityChange) {
    pool_.freeAll(isActivityChange);
    for (const auto& collider : colliderPool_.Array()) collider->free(); // those of bullets that stay switched on
    setoffColliderPool_.freeAll(isActivityChange);
}
