#pragma once
#include "assets/SceneResources.h"
#include "core/Diagnostics.h"
#include "core/containers/GameObjPool.h"
#include "engine/Report.h"
#include "engine/Transform.h"

// What wind trails and after-images share: eight copies of a template, each of which is out as long as its stream runs.
// Without the template the pool stays empty, and nothing is shown.
template <class T>
engine::Stream<engine::Unit> loadEffectPool(const std::string& name, engine::Transform* root,
                                            std::function<void(T&)> prepare,
                                            const std::shared_ptr<Container::GameObjPool<T>>& pool) {
    using Done = engine::Stream<engine::Unit>;
    constexpr int CACHE_SIZE = 8;
    pool->clear();
    auto source = SceneResources::loadAsync<engine::Object>(name);
    const auto lack = [name](const std::string& why) {
        Diagnostics::Error::warn(name + ": " + why);
        return Done::value({});
    };
    if (!source) return lack("there is none");
    return source
        ->flatMap([=, parent = engine::Ref<engine::Transform>(root)](const engine::Ref<engine::Object>& found) {
            if (!found || !parent) return lack("there is none");
            pool->setup(CACHE_SIZE, found, parent, prepare);
            return Done::value({});
        })
        .catchError([lack](std::exception_ptr error) { return lack(engine::textOf(error)); });
}

// It may be out for somebody else by then.
template <class T>
engine::Stream<engine::Unit> giveBack(const std::shared_ptr<Container::GameObjPool<T>>& pool, T* effect,
                                      const engine::Stream<engine::Unit>& play) {
    return play.finally([pool, effect = engine::Ref<T>(effect), turn = effect->Turn()] {
        if (!effect || effect->Turn() != turn) return;
        effect->stop();
        pool->free(effect);
    });
}

template <class T>
void stopEffects(const std::shared_ptr<Container::GameObjPool<T>>& pool) {
    for (const auto& effect : pool->Array())
        if (effect) effect->stop();
    pool->freeAll();
}
