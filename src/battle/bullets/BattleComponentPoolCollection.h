#pragma once
#include "base/OrderedMap.h"
#include "core/containers/GameObjPool.h"
#include "engine/Stream.h"
#include <set>

// Pools of scene objects by name, each filled from a template as soon as that is loaded.
class BattleComponentPoolCollection {
public:
    using Pool = Container::GameObjPool<engine::Transform>;
    using PoolPtr = std::shared_ptr<Pool>;
    using Object = engine::Object;
    using Initializer = std::function<void(const PoolPtr&, Object&)>; // for every object that is made, now or later

    void setup(engine::Component* owner); // pools lie below it, and loads end with it
    void clear();

    bool IsLoadEnd() const { return createRequest_.empty(); }
    bool isExistRequestOrComplete(const std::string& name) const { return isExistRequest(name) || isExist(name); }
    bool isExistRequest(const std::string& name) const { return createRequest_.contains(name); }
    bool isExist(const std::string& name) const { return bodyPool_.contains(name); }

    int addCapacityShortfall(const std::string& name, int requestCount); // how many were missing
    Object* allocSceneObject(const std::string& id);                     // null: none is free
    template <class T>
    T* alloc(const std::string& id) {
        Object* object = allocSceneObject(id);
        return object ? object->get<T>() : nullptr;
    }
    void freeFirst(const std::string& id, const Object* except = nullptr); // the one that is out longest
    void freeSceneObject(const std::string& id, Object* body);
    void free(const std::string& id, engine::Component* body);
    void freeAll(bool isActivityChange);
    void giveUp(const std::string& name); // takes the pool away, and makes none again
    const base::OrderedMap<std::string, PoolPtr>& getBodyPool() const { return bodyPool_; }

    struct Request {
        std::string id;         // the template's
        std::string alias = {}; // the pool's; empty: the same
        int cacheSize = 0;
        bool isForceGameObjPool = false; // full from the start, also where memory is short
        bool isSceneTemplate = false;    // in the scene's bundles, not in one of its own
        Initializer initializeInstance = nullptr;
    };
    // Gives the pool, at once where it exists. Nothing comes where the template is missing, which is reported, or while
    // another request for it runs.
    engine::Stream<PoolPtr> createAndLoadAsObservable(Request request);
    void createAndLoadAsync(Request request) { createAndLoadAsObservable(std::move(request)).subscribe(); }

private:
    Pool* find(const std::string& id) const;
    bool isReady() const; // else that is reported
    void fill(const Request& request, Object* source, const engine::OneShotSubject<PoolPtr>& done);

    engine::Ref<engine::Component> owner_;
    base::OrderedMap<std::string, PoolPtr> bodyPool_;
    std::set<std::string> createRequest_, missing_;
};
