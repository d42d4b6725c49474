/*
 * Fills named pools from loaded templates and hands their objects out and back. A request passes
 * from createRequest_ to bodyPool_ once its pool is filled, or to missing_ when there is no
 * template. Allocating and freeing go through find(), which reports a collection without owner and
 * gives null for an unknown name. setup() therefore comes before all else, and it empties what an
 * earlier owner left.
 */
#include "battle/bullets/BattleComponentPoolCollection.h"
#include "app/AppInfo.h"
#include "battle/areas/LoadTemplate.h"
#include "core/Diagnostics.h"
#include "engine/Transform.h"

using engine::Transform;

void BattleComponentPoolCollection::setup(engine::Component* owner) {
    clear();
    owner_ = owner;
}

void BattleComponentPoolCollection::clear() {
    bodyPool_.clear();
    createRequest_.clear();
    missing_.clear();
    owner_ = nullptr;
}

BattleComponentPoolCollection::Pool* BattleComponentPoolCollection::find(const std::string& id) const {
    const PoolPtr* pool = isReady() ? bodyPool_.find(id) : nullptr;
    return pool ? pool->get() : nullptr;
}

bool BattleComponentPoolCollection::isReady() const {
    if (!owner_) Diagnostics::Error::stop("pool is null");
    return owner_;
}

int BattleComponentPoolCollection::addCapacityShortfall(const std::string& name, int requestCount) {
    Pool* pool = find(name);
    // With 10 asked for and a capacity of 6, 4 are added and returned. An unknown pool gives 0,
    // like one that is large enough.
    const int missing = pool ? std::max(requestCount - pool->Capacity(), 0) : 0;
    if (missing > 0) pool->addCapacity(missing);
    return missing;
}

engine::Object* BattleComponentPoolCollection::allocSceneObject(const std::string& id) {
    Pool* pool = find(id);
    Transform* body = pool ? pool->alloc(false) : nullptr;
    return body ? body->object() : nullptr;
}

void BattleComponentPoolCollection::freeFirst(const std::string& id, const Object* except) {
    if (Pool* pool = find(id)) pool->freeActiveFirst(except ? except->transform() : nullptr);
}

void BattleComponentPoolCollection::freeSceneObject(const std::string& id, Object* body) {
    if (!body) return Diagnostics::Error::stop("eff body is null");
    if (Pool* pool = find(id)) pool->free(body->transform(), false);
}

void BattleComponentPoolCollection::free(const std::string& id, engine::Component* body) {
    if (!body) return Diagnostics::Error::stop("body is null");
    freeSceneObject(id, body->object());
}

void BattleComponentPoolCollection::freeAll(bool isActivityChange) {
    if (!isReady()) return;
    for (auto& [name, pool] : bodyPool_) pool->freeAll(isActivityChange);
}

void BattleComponentPoolCollection::giveUp(const std::string& name) {
    bodyPool_.erase(name);
    // Remembered as missing, so a later request for this name ends without a pool.
    missing_.insert(name);
}

engine::Stream<BattleComponentPoolCollection::PoolPtr>
BattleComponentPoolCollection::createAndLoadAsObservable(Request request) {
    using Pools = engine::Stream<PoolPtr>;
    // The alias is the key in all three containers, so one template can fill several pools under
    // different aliases.
    if (request.alias.empty()) request.alias = request.id;
    if (!isReady() || request.id.empty() || isExistRequest(request.alias) || missing_.contains(request.alias))
        return Pools::empty();
    if (const PoolPtr* pool = bodyPool_.find(request.alias)) return Pools::value(*pool);
    createRequest_.insert(request.alias);

    const engine::OneShotSubject<PoolPtr> done;
    const auto load = request.isSceneTemplate ? LoadTemplate::fromScene : LoadTemplate::fromOwnBundle;
    load(owner_, request.id, [this, done, request](Object* source) {
        if (source) return fill(request, source, done);
        createRequest_.erase(request.alias);
        missing_.insert(request.alias); // who waits for it goes on, and nobody asks again
        done.complete();
    });
    return done.stream();
}

void BattleComponentPoolCollection::fill(const Request& request, Object* source,
                                         const engine::OneShotSubject<PoolPtr>& done) {
    // Where memory is very low the pool is the substitute kind, unless the request insists on a
    // real one.
    const bool isMemoryShort = AppInfo::SystemMemorySizeType() == AppInfo::MemorySizeType::VeryLow;
    const PoolPtr pool = isMemoryShort && !request.isForceGameObjPool
                             ? std::make_shared<Container::FakeGameObjPool<Transform>>()
                             : std::make_shared<Pool>();
    // The pool keeps this function for objects made later. A strong pointer in it would make the
    // pool hold itself alive.
    const auto initialize = [weak = std::weak_ptr(pool), made = request.initializeInstance](Transform& body) {
        if (const PoolPtr pool = weak.lock(); pool && made) made(pool, *body.object());
    };
    pool->setupAsync(request.cacheSize, source, owner_->transform(), initialize)
        .bindTo(owner_)
        .subscribe([this, pool, done, request](Pool*) {
            // Capturing the pool keeps it alive until it is filled, as nothing else holds it
            // before bodyPool_ does.
            pool->Transform()->object()->setName(request.id + "[Pool]");
            // Stored before the request is erased and before anyone is told. So the name is known
            // throughout, and whoever receives the pool can already allocate from it by name.
            bodyPool_.set(request.alias, pool);
            createRequest_.erase(request.alias);
            done.next(pool);
            done.complete();
        });
}
