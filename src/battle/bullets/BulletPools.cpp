// How many bullets, funnels and effects a battle needs: what all who fire have announced, made into pools.
#include "battle/bullets/BulletBase.h"
#include "battle/bullets/BulletManager.h"
#include "battle/bullets/CollisionAttribute.h"
#include "battle/bullets/EffectManager.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/shots/FunnelCtrl.h"
#include "battle/skills/PassiveSkill.h"
#include "battle/skills/UnitBadStatusCtrl.h"
#include "battle/units/UnitBase.h"
#include "core/Singleton.h"
#include "engine/Transform.h"
#include "gfx/effects/EffectBody.h"
#include "tables/skills/BadstatusTableAccessor.h"
#include "tables/skills/BadstatuswreakTableAccessor.h"

using engine::Object;

// --- announced

void BulletManager::requestCreatePool(UnitBase* owner, const std::string& bulletId, const std::string& commandId,
                                      int count, int attribute) {
    if (!owner) return;
    // Fresh for each call: within one call a bullet is counted once, but a further call for the
    // same bullet adds its count again.
    Seen seen;
    requestBullet(owner, {.objId = owner->objId.Id(), .commandId = commandId, .count = count}, bulletId, attribute,
                  seen);
}

// Event bullets may name each other.
static bool isNew(std::vector<std::string>& seen, const std::string& bulletId) {
    // Asking also registers the id. A chain in which A fires B and B fires A therefore stops when
    // A comes up again.
    if (std::ranges::find(seen, bulletId) != seen.end()) return false;
    seen.push_back(bulletId);
    return true;
}

// For an event that is a shot, the id names the shot's events and not a bullet, so there are no
// params to follow.
static bool hasEventBullet(const BulletParams& params) {
    return !params.eventBulletId.empty() && !BulletBase::isEventShot(params.eventType);
}

void BulletManager::requestBullet(UnitBase* owner, Request request, const std::string& bulletId, int attribute,
                                  Seen& seen) {
    // The check for a repeat comes first and spares the lookup. A repeated id or one without
    // params ends this branch of the chain.
    const BulletParams* params = isNew(seen, bulletId) ? getBulletParams(bulletId, attribute) : nullptr;
    if (!params) return;
    // The request is a copy of the caller's. Its unit, command and count go on to the event
    // bullet, which puts its own effect here.
    request.effectId = params->effectId;
    if (const UnitMainCtrl* main = owner->MainCtrl()) {
        // Supporters and receivers are queued apart, because fixRequestCreatePool adds their needs
        // up, while for the other players it takes the highest.
        const bool isAdded = main->Supporter || main->Receiver;
        this->request(isAdded ? requestQueueAddPlayer_ : requestQueuePlayer_, request);
    } else if (owner->EnemyBase()) {
        // The count of the request is ignored for enemies, whose pools get a fixed size.
        requestCreatePoolEnemy(*params, enemyBulletPoolSize_);
    } else {
        // For an owner of neither kind nothing is requested, neither event bullets nor companion
        // effects.
        return;
    }
    if (hasEventBullet(*params)) {
        Request event = request;
        // Such a bullet flies on and can release another one at each hit. With a count of 3 and 4
        // hits, 12 are requested. A hitCountMax of 0 would wipe out the request, so the factor is
        // at least 1. Further down the chain the factors multiply.
        if (BulletBase::isEventBulletNonDelete(params->eventType)) event.count *= std::max(params->hitCountMax, 1);
        requestBullet(owner, event, params->eventBulletId, attribute, seen);
    }
    for (base::Hash skill : params->skillEventIds) UnitCtrl::Skill::PassiveSkill::loadEffect(skill);
    requestCreateOptionEffect(*params);
}

void BulletManager::requestCreatePoolEnemy(const std::string& bulletId, int attribute) {
    Seen seen;
    requestEnemyBullet(bulletId, attribute, seen);
}

// The same walk along event bullets as requestBullet, for callers that have no owner at hand.
void BulletManager::requestEnemyBullet(const std::string& bulletId, int attribute, Seen& seen) {
    const BulletParams* params = isNew(seen, bulletId) ? getBulletParams(bulletId, attribute) : nullptr;
    if (!params) return;
    requestCreatePoolEnemy(*params, enemyBulletPoolSize_);
    if (hasEventBullet(*params)) requestEnemyBullet(params->eventBulletId, attribute, seen);
    requestCreateOptionEffect(*params);
}

void BulletManager::requestCreatePoolEnemy(const BulletParams& params, int count) {
    // Keeps the highest request instead of a sum: asking twice for 5 leaves 5, however many
    // enemies share the effect.
    int& most = requestQueueEnemy_[params.effectId];
    most = std::max(most, count);
}

void BulletManager::requestCreatePoolFunnel(UnitBase* owner, const std::string& effectId, int /*commandId*/,
                                            int count) {
    // Funnels add up over their requests, unlike enemy bullets, and count only for an owner with a
    // MainCtrl.
    if (owner && owner->MainCtrl()) requestQueueFunnel_[effectId] += count;
}

void BulletManager::request(Queue& queue, const Request& request) {
    const std::string& command = request.commandId;
    // These four are summed without their command and without regard to the queue passed in.
    // fixRequestCreatePool later finds out which queue the unit is in.
    if (command == "9" || command == "10" || command == "11" || command == "12") // of skills
        requestQueuePlayerSkill_[request.objId][request.effectId] += request.count;
    else
        queue[request.objId][request.effectId][command] += request.count;
}

// --- companions

void BulletManager::requestCreateOptionEffect(const BulletParams& params) {
    EffectManager* effects = EffectManager::Instance();
    if (!effects) return;
    effects->requestCreateEffectTemplate(params.muzzleEffectId, muzzleEffectPoolSize_);
    effects->requestCreateEffectTemplate(params.hitEffectId, hitEffectPoolSize_);
    effects->requestCreateEffectTemplate(params.endLifeTimeEffectId, endEffectPoolSize_);
    requestBadStatusEffect(*effects, params.badStatusWreak, 8);
}

// One wreak id can stand for several statuses, and each of them brings an effect of its own.
void BulletManager::requestBadStatusEffect(EffectManager& effects, const std::string& wreakId, int poolSize) {
    if (wreakId.empty()) return;
    for (const std::string& status : Singleton<BadstatuswreakTableAccessor>::Instance()->getStatusIds(wreakId))
        effects.requestCreateEffectTemplate(Singleton<BadstatusTableAccessor>::Instance()->getEffectId(
                                                UnitBadStatusCtrl::convertStatusIDToBadstatusId(status)),
                                            poolSize);
}

// --- counted

static int largest(const base::OrderedMap<std::string, int>& counts) {
    // Treats a unit's commands as alternatives: counts of 3 and 5 need 5, not 8. No commands give
    // 0.
    int most = 0;
    for (const auto& [key, count] : counts) most = std::max(most, count);
    return most;
}

void BulletManager::fixRequestCreatePool() {
    // Works on copies, so the raw requests stay as announced. A second run after further requests
    // then doesn't add the skill counts twice.
    Queue players = requestQueuePlayer_, added = requestQueueAddPlayer_;
    for (const auto& [unit, effects] : requestQueuePlayerSkill_) {
        auto* own = players.find(unit);
        if (!own) own = added.find(unit);
        if (!own) continue;
        for (const auto& [effect, count] : effects) {
            Counts& commands = (*own)[effect];
            // An effect that just skills use has no command to add to, so it gets one that starts
            // at 0.
            if (commands.empty()) commands["skill"] = 0;
            // Skill bullets may be out together with those of whichever command is used. With 2
            // from skills, commands of 3 and 5 become 5 and 7, and the unit needs 7.
            for (auto& [command, most] : commands) most += count;
        }
    }
    // The party takes turns; those who come on top fire at the same time.
    fixedEffectCount_.clear();
    // Two players who need 7 and 4 of an effect lead to 7. An added unit with 3 then raises it to
    // 10.
    for (const auto& [unit, effects] : players)
        for (const auto& [effect, commands] : effects) {
            int& most = fixedEffectCount_[effect];
            most = std::max(most, largest(commands));
        }
    for (const auto& [unit, effects] : added)
        for (const auto& [effect, commands] : effects) fixedEffectCount_[effect] += largest(commands);
    // Funnels and enemies come on top of that, also where they share an effect with the players.
    for (const Counts* counts : {&requestQueueFunnel_, &requestQueueEnemy_})
        for (const auto& [effect, count] : *counts) fixedEffectCount_[effect] += count;
}

void BulletManager::fixRequestCreatePoolIfNeeded() {
    // The flag is cleared before the work, so repeated calls do nothing until something sets it
    // again.
    if (!std::exchange(isNeedFixRequestCreatePool_, false)) return;
    fixRequestCreatePool();
    executeCreatePool();
}

// The pools alone could report that loading has ended while requests still wait to be counted,
// hence the flag as well.
bool BulletManager::isLoadRequestComplete() const { return !isNeedFixRequestCreatePool_ && pool_.IsLoadEnd(); }

// --- made

void BulletManager::executeCreatePool() {
    // Loops over a copy, so that nothing done while pools are made can disturb the iteration.
    for (const auto& [effect, count] : Counts(fixedEffectCount_)) {
        // A pool that is still loading is left alone.
        if (count <= 0 || effect.empty() || pool_.isExistRequest(effect)) continue;
        // Asked before the test for an existing pool, because a funnel consists of two pools that
        // have to grow together. createFunnelPool handles both the new and the existing case.
        if (requestQueueFunnel_.contains(effect))
            createFunnelPool(effect, count);
        else if (pool_.isExist(effect))
            pool_.addCapacityShortfall(effect, count);
        else
            createBulletPool(effect, std::min(count, bulletPoolSizeMax_));
    }
}

void BulletManager::createBulletPool(const std::string& effectId, int count) {
    // Run by the pool for an instance it makes. Components that the template already has are
    // reused, and the bullet is entered in the manager's list.
    const auto initialize = [this](const BattleComponentPoolCollection::PoolPtr& pool, Object& object) {
        auto* bullet = object.getOrAdd<BulletBase>();
        object.getOrAdd<CollisionAttribute>();
        bullets_.push_back(bullet);
        auto* body = object.getInChildren<Common::EffectBody>(true);
        if (!body) return;
        // The pool is held weakly, since it owns the objects that keep this callback, and a shared
        // pointer would close a circle. Either side may be gone by the time the effect ends.
        body->setup([pool = std::weak_ptr(pool), bullet = engine::Ref<BulletBase>(bullet)](Common::EffectBody*) {
            if (!bullet) return;
            // The bullet tidies up first, because after free() the pool may hand it out again.
            bullet->freePoolCallback();
            if (const auto owner = pool.lock()) owner->free(bullet->transform(), false);
        });
    };
    pool_.createAndLoadAsync({.id = effectId, .cacheSize = count, .initializeInstance = initialize});
}

void BulletManager::requestCreateBulletTemplate(const std::string& bulletId, int poolSize) {
    ParamsPtr params;
    // The cache goes by bullet id alone, so params that are already known are taken whatever
    // attribute they were read for.
    if (const ParamsPtr* known = bulletParamsCache_.find(bulletId)) params = *known;
    // The packed form of first attribute 3 with a plain second one, as convAttribute(3, 4) returns
    // it.
    constexpr int plainBeam = 3255;
    if (!params && !(params = BulletParams::getBulletParams(bulletId, plainBeam))) return;
    bulletParamsCache_.set(bulletId, params);
    requestCreateOptionEffect(*params);
    // A pool that is loading or complete is kept at its size, even if poolSize is larger.
    if (!pool_.isExistRequestOrComplete(params->effectId)) createBulletPool(params->effectId, poolSize);
}

// A funnel is a base with a unit, and the look that hangs below it. Without both there is none.
void BulletManager::createFunnelPool(const std::string& effectId, int count) {
    std::string& look = funnelLooks_[effectId];
    if (pool_.isExistRequest(look)) return;
    if (pool_.isExist(effectId)) {
        // New bases need looks, so both pools grow before they are paired. If no base was missing,
        // the looks pool has no unbound children and bindFunnels has nothing to do.
        const int missing = pool_.addCapacityShortfall(effectId, count);
        if (missing > 0) pool_.addCapacityShortfall(look, count);
        return bindFunnels(effectId, look);
    }
    // Both pools need a name. The bases take the effect's, so whoever asks for the effect gets a
    // complete funnel, and the looks get a numbered one such as FunnelBase0.
    if (look.empty()) look = "FunnelBase" + std::to_string(uniqueCount_++);
    const auto bases = pool_.createAndLoadAsObservable({.id = "FunnelBase",
                                                        .alias = effectId,
                                                        .cacheSize = count,
                                                        .isForceGameObjPool = true,
                                                        .isSceneTemplate = true});
    const auto looks = pool_.createAndLoadAsObservable(
        {.id = effectId, .alias = look, .cacheSize = count, .isForceGameObjPool = true});
    // The two loads can end in either order, and pairing needs both. The names are captured as
    // copies because the callback outlives this call.
    engine::whenAll(bases, looks).bindTo(this).subscribe([this, effectId, look](const auto& pools) {
        if (std::get<0>(pools) && std::get<1>(pools)) return bindFunnels(effectId, look);
        // Half a funnel is of no use, so if one pool fails the other is given up too.
        pool_.giveUp(effectId);
        pool_.giveUp(look);
    });
}

void BulletManager::bindFunnels(const std::string& effectId, const std::string& look) {
    const auto& pools = pool_.getBodyPool();
    const BattleComponentPoolCollection::PoolPtr bases = pools.at(effectId);
    // Both lists of children are copied first, since setParent below takes looks out of their pool
    // during the loop.
    const std::vector<engine::Transform*> bodies = bases->Transform()->children();
    const std::vector<engine::Transform*> unbound = pools.at(look)->Transform()->children();
    for (size_t i = 0; i < unbound.size(); i++) { // they belong to the bases that were made last
        // With 5 bases and 2 unbound looks, the looks go to bases 3 and 4. There must be at least
        // as many bases as looks, or the unsigned subtraction wraps around.
        Object* base = bodies[bodies.size() - unbound.size() + i]->object();
        // The base is switched off and the look on, so from now on the base alone decides whether
        // the funnel shows.
        base->setActive(false);
        unbound[i]->object()->setActive(true);
        unbound[i]->setParent(base->transform(), false);
        auto* funnel = base->get<FunnelCtrl>();
        if (!funnel) continue;
        funnel->ready();
        // When the look's effect ends, it is the base that goes back to its pool, and the look
        // goes with it as its child.
        funnel->setup(unbound[i]->get<Common::EffectBody>(),
                      [pool = std::weak_ptr(bases), funnel = engine::Ref<FunnelCtrl>(funnel)](Common::EffectBody*) {
                          if (!funnel) return;
                          funnel->freePoolCallback();
                          if (const auto owner = pool.lock()) owner->free(funnel->transform(), false);
                      });
        funnelCtrlList_.push_back(funnel);
    }
}
