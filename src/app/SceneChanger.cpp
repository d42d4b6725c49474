/*
 * Runs a faded scene change as one cancellable routine: cover, load, release unused resources,
 * uncover. process() starts it and keeps it in a single shared Serial, which IsRunning() inspects
 * and reset() disposes.
 */
#include "app/SceneChanger.h"
#include "app/RegularGarbageCollector.h"
#include "core/ServiceLocator.h"
#include "engine/World.h"
#include "ui/covers/Fader.h"

using engine::CancelFlag;
using engine::Observer;
using engine::Routine;
using engine::Unit;

static engine::Serial& running() {
    static engine::Serial change;
    return change;
}

static Routine change(Observer<Unit> observer, CancelFlag cancel, std::string sceneName, float fadeTime) {
    co_await ServiceLocator<Fx::Fader>::Instance()->playAsObservable(1, fadeTime, false);
    // Cancelling is noticed only between waits, hence the test after each one. Without it a
    // cancelled change could still load its scene over the one that replaced it.
    if (cancel) co_return;
    co_await engine::endOfFrame();
    if (cancel) co_return;
    engine::World::loadScene(sceneName);
    co_await engine::endOfFrame();
    if (cancel) co_return;
    // Done while the screen is still covered, so the pause it may cause stays hidden.
    co_await RegularGarbageCollector::unloadResourcesInfinity();
    if (cancel) co_return;
    co_await ServiceLocator<Fx::Fader>::Instance()->playAsObservable(0, fadeTime, false);
    observer.yield({});
}

bool SceneChanger::process(const std::string& sceneName, float fadeTime) {
    if (IsRunning() || sceneName.empty()) return false;
    // The immediate change skips the routine: it neither counts as running nor sets LastSceneName.
    if (fadeTime <= 0) {
        engine::World::loadScene(sceneName);
        return true;
    }
    LastSceneName = engine::World::sceneName();
    engine::track<Unit>(running(), engine::Stream<Unit>::fromRoutine([=](Observer<Unit> observer, CancelFlag cancel) {
                            return change(observer, cancel, sceneName, fadeTime);
                        }));
    return true;
}

bool SceneChanger::IsRunning() { return !running().content().isDisposed(); }

void SceneChanger::reset() { running().dispose(); }
