/*
 * Keeps a pool of ready copies for each effect template, lends them out and moves them on. A
 * request loads its template in the background, and the pool enters bodyPool_ only when its copies
 * exist; until then, playing that id yields null. A copy that is taken is reset, hung below a
 * parent and placed, and its own callback brings it back to the pool. Shots are collected and
 * played together in eachUpdate, while eachLateUpdate advances all active copies, with no time for
 * those that a pause holds.
 */
#include "battle/bullets/EffectManager.h"
#include "app/AppInfo.h"
#include "battle/areas/LoadTemplate.h"
#include "battle/bullets/BulletManager.h"
#include "battle/enemies/EnemyEffect.h"
#include "core/Diagnostics.h"
#include "core/ServiceLocator.h"
#include "core/Singleton.h"
#include "core/time/AppTime.h"
#include "engine/Transform.h"
#include "engine/drawing/Renderer.h"
#include "gfx/effects/EffectBody.h"
#include "gfx/effects/ShellPtcl.h"
#include "tables/battle/Enemy_Effect_ParameterTableAccessor.h"

using Common::EffectBody;
using engine::Object;

COMPONENT(EffectManager)

EffectManager::EffectManager() = default;
EffectManager::~EffectManager() = default;

EffectManager* EffectManager::Instance() { return ServiceLocator<EffectManager>::InstanceOrNull(); }

void EffectManager::fields(engine::Fields& f) { f("root_", root_); }

void EffectManager::created() {
    ServiceLocator<EffectManager>::set(this);
    // Without a root of its own, the pools and all effects without a parent hang below the manager
    // itself.
    rootTransform_ = root_ ? root_->transform() : transform();
}

void EffectManager::destroyed() {
    // Another manager may have registered since; its entry has to stay.
    if (Instance() == this) ServiceLocator<EffectManager>::clear();
    pushPauseData_ = nullptr;
    bodyPool_.clear();
}

// --- kept ready

void EffectManager::setup() {
    struct Common {
        const char* id;
        int size;
    };
    for (const Common& effect : {Common{"eff1_0146_01", 10}, // a unit comes
                                 Common{"eff1_0199_01", 10}, // the same
                                 Common{"eff1_0147_01", 4},  // the border of the field
                                 Common{"eff1_0037_01", 8},  // a charge, to the end of these three
                                 Common{"eff1_0039_01", 8}, Common{"eff1_0041_01", 8},
                                 Common{"eff1_1022_01", 4},  // a bullet is cancelled, a step is just in time
                                 Common{"eff1_1313_01", 4}}) // a melee command
        requestCreateEffectTemplate(effect.id, effect.size);
}

// A failed template is ignored, a running load is waited for, an existing pool gets only what it
// lacks, and all else starts a load. With a capacity of 4, a request for 10 adds 6 and one for 3
// does nothing.
void EffectManager::requestCreateEffectTemplate(const std::string& id, int cacheSize, Initializer initializeInstance) {
    if (id.empty() || missing_.contains(id)) return;
    if (const auto* end = requestEndStreams_.find(id)) { // one after the other
        // The whole request is made again once that load has ended, since only then is the
        // capacity known. If the load failed, the id is in missing_ by then and the repeat returns
        // at once.
        end->stream().bindTo(this).subscribe(
            [=, this](engine::Unit) { requestCreateEffectTemplate(id, cacheSize, initializeInstance); });
        return;
    }
    if (const auto* pool = bodyPool_.find(id)) {
        const int more = cacheSize - (*pool)->Capacity();
        if (more < 1) return;
        // A flexible pool grows by the number alone; any other needs its template loaded again to
        // copy from.
        if (isFlexible_.contains(id)) return (*pool)->addCapacity(more);
    }
    // Entered before the load begins, so that even an answer that comes at once finds its entry in
    // endRequest.
    requestEndStreams_.set(id, {});
    load(id, cacheSize, initializeInstance);
}

void EffectManager::load(const std::string& id, int cacheSize, const Initializer& initializeInstance) {
    LoadTemplate::fromOwnBundle(this, id, [=, this](Object* source) {
        if (!source) { // who waits goes on without, and nobody asks again
            missing_.insert(id);
            return endRequest(id);
        }
        const auto* known = bodyPool_.find(id);
        const std::shared_ptr<Pool> pool = known ? *known : createPool(id, *source);
        // The callback holds the pool weakly, so bodies can't keep it alive, and one that ends
        // after its pool is gone does nothing here. It is set before the request's own initializer
        // runs.
        const auto initialize = [weak = std::weak_ptr(pool), initializeInstance](EffectBody& body) {
            body.setup([weak](EffectBody* done) {
                if (const auto owner = weak.lock()) owner->free(done, false);
            });
            if (initializeInstance) initializeInstance(body);
        };
        if (known) {
            pool->addCapacity(cacheSize - pool->Capacity(), source, initialize);
            return endRequest(id);
        }
        // The pool is stored only when its setup is done, so nobody can take from a half-filled
        // one; until then the captured pointer keeps it alive. It has to be stored before
        // endRequest, as the requests repeated there look for it.
        pool->setupAsync(cacheSize, source, rootTransform_, initialize).bindTo(this).subscribe([=, this](Pool*) {
            pool->Transform()->object()->setName(id + "[Pool]");
            bodyPool_.set(id, pool);
            endRequest(id);
        });
    });
}

// The flexible kind is chosen only where memory is very low and the template has a particle
// system. isFlexible_ has to match the kind that is made here, since later requests go by it.
std::shared_ptr<EffectManager::Pool> EffectManager::createPool(const std::string& id, const Object& source) {
    const EffectBody* body = source.get<EffectBody>();
    const bool isMemoryShort = AppInfo::SystemMemorySizeType() == AppInfo::MemorySizeType::VeryLow;
    if (!isMemoryShort || !body || !body->HasParticleSystem()) return std::make_shared<Pool>();
    isFlexible_.insert(id);
    return std::make_shared<Container::FakeGameObjPool<EffectBody>>();
}

void EffectManager::endRequest(const std::string& id) {
    const auto* running = requestEndStreams_.find(id);
    if (!running) return Diagnostics::Error::warn("指定要素が requestEndStreams に入ってない. id:" + id);
    // A copy, because erasing the entry destroys the original. The entry has to go before the
    // signal: waiting requests start over inside next() and would otherwise wait for a load that
    // is done. If two of them need more copies, the first enters a new load and the second then
    // waits for that one.
    const engine::Subject<engine::Unit> end = *running;
    requestEndStreams_.erase(id);
    end.next({});
    end.complete();
}

// --- played

struct EffectManager::Place {
    // Null stands for the common root.
    Transform* parent;
    Vector3 position;
    Quaternion rotation;
    Vector3 scale;
};

EffectBody* EffectManager::alloc(const std::string& id, bool isForceRecovery) {
    const auto* pool = bodyPool_.find(id);
    if (!pool) return nullptr;
    EffectBody* body = (*pool)->alloc(false);
    // Without force, active copies are left alone and the caller gets null. With it, the first
    // active one is freed for a second try, which can still fail if the pool holds nothing at all.
    if (body || !isForceRecovery) return body;
    (*pool)->freeActiveFirst();
    return (*pool)->alloc(false);
}

EffectBody* EffectManager::take(const std::string& id, const Place& place, bool isForceRecovery) {
    EffectBody* body = alloc(id, isForceRecovery);
    if (!body) return nullptr;
    // Reset first, to clear what the last use left behind. The parent comes before the local
    // values, as these are relative to it.
    body->reset();
    body->Parent(place.parent ? place.parent : rootTransform_.get());
    // The template's own place is kept and the wanted one put on top: (0, 1, 0) and (2, 0, 0) give
    // (2, 1, 0), while scales of 2 and 0.5 multiply to 1. The order of the two rotations matters.
    body->LocalPosition(body->InitLocalPosition() + place.position);
    body->LocalRotation(body->InitLocalRotation() * place.rotation);
    body->LocalScale(body->InitLocalScale() * place.scale);
    return body;
}

EffectBody* EffectManager::create(const std::string& id, Transform* parent, Vector3 position, Quaternion rotation,
                                  Vector3 scale) {
    return take(id, {parent, position, rotation, scale}, false);
}

Object* EffectManager::playOneShot(const std::string& id, Transform* parent, Vector3 position, Quaternion rotation,
                                   Vector3 scale) {
    // An empty id and "none" both mean no effect and take nothing.
    EffectBody* body = id.empty() || id == "none" ? nullptr : take(id, {parent, position, rotation, scale}, true);
    if (!body) return nullptr;
    body->playOneShot(0);
    return body->object();
}

// The id alone picks the pool, so it must be the one that the body was taken with. An unknown id
// is passed over, a null body is an error.
void EffectManager::free(const std::string& id, EffectBody* body) {
    if (!body) return Diagnostics::Error::stop("eff body is null");
    if (const auto* pool = bodyPool_.find(id)) (*pool)->free(body);
}

void EffectManager::freeAll(bool isActivityChange) {
    for (auto& [id, pool] : bodyPool_) pool->freeAll(isActivityChange);
}

// What they do may play, end and even destroy others.
template <class F>
void EffectManager::eachActive(F&& act) {
    // Walks a snapshot, since the pools' lists may change under the calls. The scratch list is
    // taken out of the member, so that a nested call begins with an empty one of its own and can't
    // clear this one.
    auto active = std::exchange(active_, {});
    for (auto& [id, pool] : bodyPool_) active.insert(active.end(), pool->List().begin(), pool->List().end());
    // A reference turns null if an earlier call destroyed its body. What starts during the walk
    // isn't visited.
    for (const auto& body : active)
        if (body) act(*static_cast<EffectBody*>(body.get()));
    active.clear();
    active_ = std::move(active); // for its memory
}

void EffectManager::stopAll() {
    eachActive([](EffectBody& body) { body.stop(); });
}

std::shared_ptr<EnemyEffect> EffectManager::getEnemyEffect(const std::string& effectId) {
    if (effectId.empty()) return nullptr;
    if (const auto* known = enemyEffectCache_.find(effectId)) return *known;
    auto effect = EnemyEffectExtension::convert(*Singleton<Enemy_Effect_ParameterTableAccessor>::Instance(), effectId);
    // Only effects that were found are remembered, so an id without a row is looked up again with
    // each call. The models are requested just once, on the first success.
    if (!effect) return nullptr;
    enemyEffectCache_.set(effectId, effect);
    for (const std::string& model : effect->modelIds) requestCreateEffectTemplate(model, effect->cache);
    return effect;
}

// --- of shots

void EffectManager::requestMuzzleFlashEffect(const Transform* node, const MuzzleFlashInfo& info) {
    muzzleFlashList_.add(node->instanceId(), info);
}
void EffectManager::requestCartridgeEffect(const Transform* node, const CartridgeInfo& info) {
    cartridgeInfoList_.add(node->instanceId(), info);
}

// Both lists are emptied in any case: cartridges that find no particles to shoot are dropped, not
// kept for the next frame.
void EffectManager::eachUpdate() {
    for (const auto& [node, flash] : muzzleFlashList_)
        playOneShot(flash.id, nullptr, flash.position, Quaternion::look(flash.lookAt), flash.scale);
    muzzleFlashList_.clear();
    auto* cartridges = BulletManager::Instance() ? BulletManager::Instance()->ShellPtcl() : nullptr;
    if (cartridges)
        for (const auto& [node, info] : cartridgeInfoList_)
            cartridges->shot(info.kind, info.position, info.direction, info.force);
    cartridgeInfoList_.clear();
}

// --- every frame

static bool contains(const std::vector<engine::Ref<EffectBody>>& bodies, const EffectBody& body) {
    return std::ranges::find(bodies, &body, [](const auto& one) { return one.get(); }) != bodies.end();
}

void EffectManager::eachLateUpdate() {
    const float dt = Common::AppTime::DeltaTime();
    eachActive([&](EffectBody& body) {
        // Held bodies are still updated, but with no time passing. An effect that starts after the
        // push isn't in the list and runs on.
        const bool isHeld = pushPauseData_ && contains(pushPauseData_->pushedPauseBodies, body);
        body.update(isHeld ? 0 : dt);
    });
}

// The address of `data` is kept and read in every late update, so it must outlive the pause until
// popPauseEffect. An earlier push with the same data is undone first, or its bodies would be
// listed twice.
void EffectManager::pushPauseEffect(PauseData& data) {
    popPauseEffect(data);
    pushPauseData_ = &data;
    eachActive([&](EffectBody& body) {
        if (contains(data.excludePauseBodies, body)) return;
        data.pushedPauseBodies.push_back(&body);
        for (auto* renderer : body.object()->getAllInChildren<engine::Renderer>(true)) {
            // Only renderers that are on now are noted, so that the pop doesn't show any that were
            // hidden before.
            if (!renderer->isEnabled()) continue;
            renderer->setEnabled(false);
            data.pushedPauseRenderers.push_back(renderer);
        }
    });
}

void EffectManager::popPauseEffect(PauseData& data) {
    pushPauseData_ = nullptr;
    // The list is emptied as it is taken, so a second pop changes nothing more. Renderers may have
    // been destroyed in the meantime.
    for (const auto& renderer : std::exchange(data.pushedPauseRenderers, {}))
        if (renderer) renderer->setEnabled(true);
    data.pushedPauseBodies.clear();
}
