// What enemies are made of: parameters, decision logics, actions, models. Each is loaded once a battle, and everything
// an enemy will use is there before she comes.
#include "assets/SceneResources.h"
#include "battle/Battle.h"
#include "battle/TemplatePoolManager.h"
#include "battle/areas/WaveManager.h"
#include "battle/bullets/BulletBase.h"
#include "battle/bullets/BulletManager.h"
#include "battle/bullets/BulletParams.h"
#include "battle/bullets/EffectManager.h"
#include "battle/cameras/FollowupCameraCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/control/UnitSupportCtrl.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/enemies/EnemyParamsExtension.h"
#include "battle/enemies/LogicPerson.h"
#include "battle/enemies/UnitActionData.h"
#include "battle/enemies/UnitActionOrderParamCache.h"
#include "battle/shots/ShotCtrl.h"
#include "battle/shots/ShotDefine.h"
#include "battle/shots/ShotEvent.h"
#include "battle/shots/ShotEventCache.h"
#include "battle/skills/BuffDistributor.h"
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/units/BattleLockonInterestService.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/Diagnostics.h"
#include "core/ServiceLocator.h"
#include "core/Singleton.h"
#include "engine/Random.h"
#include "tables/battle/EnemyparameterTableAccessor.h"

using engine::Routine;

// --- before the first area

engine::Stream<engine::Unit> UnitManager::setup() {
    rand_.Seed(uint32_t(engine::Random::range(INT32_MIN, INT32_MAX)));
    // getEnemyParams applies these sets once, when it first converts an enemy, and keeps the
    // result. So a set has to be in place before the first request for an enemy it should change.
    BossAttributeSetID = EnemyAttributeSetID = {};
    return engine::Stream<engine::Unit>::fromRoutine([this](auto observer, auto) { return setupMain(observer); });
}

// The manager may be gone after a wait, so self is checked again each time before members are
// touched, and the routine then ends without a value. Otherwise the stream gives one value and
// completes.
Routine UnitManager::setupMain(engine::Observer<engine::Unit> observer) {
    const engine::Ref<UnitManager> self(this); // the battle may end meanwhile
    getUnitAction("act_cmn_disappear");
    if (auto loading = SceneResources::loadAsync<engine::Object>("EnemyBase")) {
        auto run = loading->run();
        co_await run;
        if (!self) co_return;
        if (run.result()) enemyBaseTemplate_ = *run.result();
    }
    if (enemyBaseTemplate_)
        enemyBaseTemplate_->setActive(false);
    else
        Diagnostics::Error::stop("there is no EnemyBase");
    co_await engine::nextFrame();
    if (!self) co_return;
    interestService_ = std::make_unique<BattleLockonInterestService>();
    interestService_->loadAll();
    co_await engine::nextFrame();
    if (!self) co_return;
    observer.next({});
    observer.complete();
}

// --- parameters

base::Hash UnitManager::getAttributeSetIdFromEnemyType(const EnemyParams& params) const {
    return params.isBoss() ? BossAttributeSetID : EnemyAttributeSetID;
}

std::shared_ptr<EnemyParams> UnitManager::getEnemyParams(const std::string& enemyId) {
    // This refers to the map's own slot. It is filled after both overrides have gone through, so
    // an exception on the way leaves it null and the next call converts again. Callers share one
    // object per id.
    std::shared_ptr<EnemyParams>& params = enemyParamList_[enemyId];
    if (!params) {
        auto made = EnemyParamsExtension::convert(*Singleton<EnemyparameterTableAccessor>::Instance(), enemyId);
        EnemyParams::overrideAttributeSet(made.get(), getAttributeSetIdFromEnemyType(*made));
        EnemyParams::overrideAppearance(made.get());
        params = std::move(made);
    }
    return params;
}

// --- decision logics and actions

template <class T>
Routine UnitManager::loadAsset(std::string key, std::function<void(T*)> callback) {
    struct Answer { // a retry ends this routine at any time: then the asset is loaded again when it is wanted
        engine::Ref<UnitManager> units;
        // Refers to the routine's own parameter, a copy that outlives this local; that's why
        // loadAsset takes the key by value.
        const std::string& key;
        bool hasCome = false;
        ~Answer() {
            if (!units) return;
            // Runs after the callback, in which a logic asks for its actions and raises the count
            // for those not yet asked for. So the count can't touch zero between a logic and the
            // actions it brings in, and waiting enemies don't start too early.
            --units->loadUnitLogicOrActionCount;
            if (hasCome) return;
            if constexpr (std::is_same_v<T, LogicPerson>)
                units->logicPersonList_.erase(key);
            else
                units->unitActionList_.erase(key);
        }
    } answer{this, key};
    engine::Ref<T> asset;
    try {
        if (auto loading = SceneResources::loadAsync<T>(key)) {
            auto run = loading->run();
            co_await run;
            if (run.result()) asset = *run.result();
        }
    } catch (const std::exception& e) {
        Diagnostics::Error::stop(key + ": " + e.what());
    }
    // Set for a missing or failed asset as well: its null entry then stays in the list, and later
    // calls get null without another load.
    answer.hasCome = true;
    if (asset)
        callback(asset);
    else
        Diagnostics::Error::stop("there is no " + key);
}

// Gives the asset at once if it is there; otherwise null, and the callback follows when the load
// ends well. A call made during the load also gets null, but its callback isn't kept, so such a
// caller has to watch the load count or ask again.
LogicPerson* UnitManager::getLogicPerson(const std::string& key, LoadCallback<LogicPerson> callback,
                                         std::optional<int> attribute2nd) {
    if (key.empty()) return nullptr;
    // The null entry marks the key as asked for, so a second call doesn't start a second load.
    auto [entry, isNew] = logicPersonList_.try_emplace(key);
    if (!isNew) {
        LogicPerson* asset = entry->second;
        if (asset && callback) callback(asset);
        return asset;
    }
    // Counted before the start, since Answer takes it back even if the routine ends at once.
    ++loadUnitLogicOrActionCount;
    start(loadAsset<LogicPerson>(key, [this, key, callback = std::move(callback), attribute2nd](LogicPerson* asset) {
        logicPersonList_[key] = asset;
        for (const std::string& action : asset->GetAllActions()) getUnitAction(action, {}, attribute2nd);
        if (callback) callback(asset);
    }));
    return nullptr;
}

UnitActionData* UnitManager::getUnitAction(const std::string& key, LoadCallback<UnitActionData> callback,
                                           std::optional<int> attribute2nd) {
    if (key.empty()) return nullptr;
    auto [entry, isNew] = unitActionList_.try_emplace(key);
    if (!isNew) {
        UnitActionData* asset = entry->second;
        if (!asset) return nullptr;
        // A loaded action has its caches, because the callback below stores them before it enters
        // the asset in unitActionList_. They are kept under the asset's name, not under the key it
        // was loaded by.
        loadNecessaryObjectsForAction(*getActionOrderParamCaches(asset->name()));
        if (callback) callback(asset);
        return asset;
    }
    ++loadUnitLogicOrActionCount;
    start(loadAsset<UnitActionData>(
        key, [this, key, callback = std::move(callback), attribute2nd](UnitActionData* asset) {
            const UnitActionOrderParamCache::Info info{attribute2nd.value_or(0)};
            std::vector<UnitActionOrder*> orders;
            asset->getSortedOrders(orders);
            ActionOrders caches;
            for (UnitActionOrder* order : orders)
                caches.push_back(std::make_unique<UnitActionOrderParamCache>(*order, attribute2nd ? &info : nullptr));
            ActionOrders& kept = unitActionCacheList_[asset->name()] = std::move(caches);
            loadNecessaryObjectsForAction(kept);
            unitActionList_[key] = asset;
            if (callback) callback(asset);
        }));
    return nullptr;
}

engine::Stream<engine::Ref<UnitActionData>> UnitManager::getEnemyActionAsObservable(const std::string& key) {
    using Action = engine::Ref<UnitActionData>;
    // defer asks anew at each subscription. The value is null while the action isn't loaded, and
    // the first such request starts the load.
    return engine::Stream<Action>::defer([this, key] { return engine::Stream<Action>::value(getUnitAction(key)); });
}

const UnitManager::ActionOrders* UnitManager::getActionOrderParamCaches(const std::string& actionName) const {
    auto found = unitActionCacheList_.find(actionName);
    return found == unitActionCacheList_.end() ? nullptr : &found->second;
}

void UnitManager::loadNecessaryObjectsForAction(const ActionOrders& orders) {
    auto* waves = WaveManager::Instance();
    if (!waves) return;
    for (const auto& order : orders) {
        // GroupCtrl::createFormation takes its data from WaveManager by id, so the formation a
        // Spawn order names is handed in while the action loads, not when it is carried out.
        if (order->Type() != UnitActionType::Spawn) continue;
        const std::string& form = order->text(UnitActionOrderParamKey::FormName);
        if (!form.empty()) waves->addFormationData(form);
    }
}

void UnitManager::loadEnemyActions(const EnemyParams& params) {
    for (const auto* names : {&params.actionSpawn, &params.actionLeave, &params.actionMain, &params.actionPath})
        for (const std::string& name : *names) getUnitAction(name, {}, params.attribute2nd);
}

// True if no player is in an SpSkill and no supporter, residents aside, is in a state other than
// Ready. Empty slots don't hold it back, nor does an empty list.
bool UnitManager::isCompleteAction() const {
    return std::ranges::none_of(playerList_, [](const auto& entry) {
        const auto& unit = entry.second;
        if (!unit) return false;
        if (unit->SkillCtrl() && unit->SkillCtrl()->IsExecSpSkill()) return true;
        UnitSupportCtrl* support = unit->MainCtrl() ? unit->MainCtrl()->getSupportCtrl() : nullptr;
        return support && !support->isResident() && support->getSupportInfo().state != SupportState::Ready;
    });
}

void UnitManager::debugClearCache() {
    enemyParamList_.clear();
    // Has to go together with unitActionList_: getUnitAction reads the caches of a loaded action
    // without checking for null.
    unitActionCacheList_.clear();
    unitActionList_.clear();
    logicPersonList_.clear();
}

// --- what its shots need

struct UnitManager::ShotPreload {
    int attribute;
    std::set<std::pair<std::string, int>> seen; // event shots may name each other
};

void UnitManager::preloadShotEvents(const std::string& shotId, int command, ShotPreload& preload) {
    // This ends loops: if the bullet of shot A leads to B and that of B back to A, the third call
    // finds A's pair in seen and returns.
    if (!preload.seen.emplace(shotId, command).second) return;
    constexpr int cacheSize = 8;
    auto* bullets = BulletManager::Instance();
    auto* effects = EffectManager::Instance();
    for (const auto& event : shotEventCache_->getShotEventList(shotId, command)) {
        switch (event->eventType) {
        case ShotEventType::Effect:
        case ShotEventType::EffectV2: effects->requestCreateEffectTemplate(event->effectId, cacheSize); break;
        case ShotEventType::EffectSet:
            // The enemy's attribute decides which effect is meant here; the cases above use the id
            // as it stands.
            effects->requestCreateEffectTemplate(ShotCtrl::getAttributeEffectId(event->effectId, preload.attribute),
                                                 cacheSize);
            break;
        case ShotEventType::Bullet:
        case ShotEventType::BulletEffect: {
            bullets->requestCreatePoolEnemy(event->effectId, preload.attribute);
            const BulletParams* params = bullets->getBulletParams(event->effectId, preload.attribute);
            // The chain goes on just for a bullet whose event fires a further shot. That shot's
            // events are preloaded in the same way, with the same attribute and the same seen set.
            if (!params || params->eventBulletId.empty() || !BulletBase::isEventShot(params->eventType)) break;
            if (const auto next = ShotCtrl::convertEventBulletToShotCommand(params->eventBulletId))
                preloadShotEvents(next->shotId, next->commandId, preload);
            break;
        }
        default: break;
        }
    }
}

void UnitManager::loadEnemyInfos(const std::string& enemyId) {
    auto* effects = EffectManager::Instance();
    // Checked here because preloadShotEvents uses both managers without a check of its own.
    if (!effects || !BulletManager::Instance()) return;
    const std::shared_ptr<EnemyParams> params = getEnemyParams(enemyId);
    ShotPreload preload{BulletParams::convAttribute(params->attribute1st, params->attribute2nd), {}};
    for (const std::string& shotId : params->shotList) {
        if (shotId.empty()) continue;
        // The last index is included: if it is 2, commands 0, 1 and 2 are looked through.
        const int last = shotEventCache_->findMaxCommandIndex(shotId);
        for (int command = 0; command <= last; command++) preloadShotEvents(shotId, command, preload);
    }
    for (const auto* ids : {&params->fadeEffect, &params->breakEffect})
        for (const std::string& id : *ids) effects->requestCreateEffectTemplate(id, 8);
    if (auto* waves = WaveManager::Instance(); waves && waves->BuffDistributor())
        waves->BuffDistributor()->loadBuffEffect(params->bonusBuffId);
}

// --- models

static Common::TemplatePoolManager* templates() { return ServiceLocator<Common::TemplatePoolManager>::Instance(); }

// Gives a copy from the pool, or null if the model isn't loaded; it doesn't start a load. A caller
// that can't use the copy hands it back with releaseTemplate.
engine::Object* UnitManager::getEnemyTemplate(const std::string& enemyId) {
    const std::string& model = Instance()->getEnemyParams(enemyId)->model;
    return templates()->isLoadedTemplate(model) ? templates()->staticInstantiate(model) : nullptr;
}

Routine UnitManager::loadAsyncEnemyTemplate(std::string modelId, int count, LoadEnemyCallback callback) {
    if (!templates()->isLoadedTemplate(modelId)) {
        templates()->requestPreloadTemplate(modelId, count);
        // Waits for the whole pool, not for this model alone. Whether the model has come isn't
        // checked before the callback.
        co_await engine::until([] { return templates()->IsReady(); });
    }
    if (callback) callback(modelId);
}

// Starts the loads and returns without waiting for them; GenerateEnemyCtrl::waitForLoads finds out
// when they are done. With the template, the callback comes once the model is loaded or the pool
// is ready, and gets the model's id; without it, it comes at once and gets the enemy's id.
void UnitManager::readyEnemyBase(const std::string& enemyId, LoadEnemyCallback callback, bool withTemplate) {
    const std::shared_ptr<EnemyParams> params = getEnemyParams(enemyId);
    loadEnemyInfos(enemyId);
    if (auto* effects = EffectManager::Instance())
        for (const std::string& effect : EnemyBase::getCommonEffects(*params)) effects->getEnemyEffect(effect);
    for (const std::string& logic : params->logicIds) getLogicPerson(logic, {}, params->attribute2nd);
    loadEnemyActions(*params);
    if (withTemplate)
        start(loadAsyncEnemyTemplate(params->model, 10, std::move(callback)));
    else if (callback)
        callback(enemyId);
    if (Battle::Instance() && Battle::Instance()->FollowupCam())
        start(Battle::Instance()->FollowupCam()->addAsyncFollowupCameras(params->demoCameras));
}
