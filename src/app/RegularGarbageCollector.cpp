/*
 * Unloads assets that are no longer used, on request or from a loop that waits 15 seconds between
 * rounds. Requests share a single refresh: their callbacks gather in one list and are called when
 * it ends. The stream versions wrap that callback form, one of them with a time limit.
 */
#include "app/RegularGarbageCollector.h"
#include "app/AppInfo.h"
#include "assets/AssetCache.h"
#include "core/ServiceLocator.h"
#include "engine/Report.h"
#include "engine/Time.h"
#include "engine/files/Bundle.h"

using engine::CancelFlag;
using engine::Observer;
using engine::Routine;
using engine::Stream;
using engine::Unit;

static bool isAutoExec_g = false;
static engine::Subscription unloadLoop_g;
static std::vector<std::function<void()>> unloadResourcesCB_g;

// Made on first use, so it does not depend on the order in which static objects are built.
static engine::Serial& running() {
    static engine::Serial refresh;
    return refresh;
}

// Closes bundles that nobody uses any more, so that what was loaded from them can go.
static Routine closeBundles() {
    auto cache = ServiceLocator<IO::AssetCache>::InstanceOrNull();
    if (!cache) co_return;
    cache->unloadFlush();
    co_await engine::endOfFrame();
    co_await engine::endOfFrame();
}

static Routine unload() {
    AppInfo::releseURLCache();
    co_await closeBundles();
    if (auto cache = ServiceLocator<IO::AssetCache>::InstanceOrNull()) {
        cache->unloadFlushForce();
        co_await engine::endOfFrame();
    }
    const double begin = engine::Time::unscaledTime();
    auto unloading = engine::Bundle::unloadUnused();
    // Waits 3 seconds at most, in unscaled time so that a slowed or halted game clock does not
    // stretch it. After that the refresh goes on even if unloading has not finished.
    co_await engine::until([&] { return unloading->isDone() || engine::Time::unscaledTime() - begin > 3; });
    co_await engine::endOfFrame();
}

// A refresh that fails ends all the same: others wait for it.
static Routine refresh(Observer<Unit> observer, CancelFlag) {
    try {
        co_await unload();
    } catch (...) {
        engine::reportCurrent("a memory refresh");
    }
    observer.complete();
}

void RegularGarbageCollector::unloadResources(std::function<void()> callback) {
    // Added before the check, so a call during a refresh is answered at the end of the one already
    // running.
    if (callback) unloadResourcesCB_g.push_back(std::move(callback));
    if (IsRunning()) return;
    const bool wasAutoExec = std::exchange(isAutoExec_g, false);
    engine::track<Unit>(running(), Stream<Unit>::fromRoutine(refresh), {}, {}, [wasAutoExec] {
        isAutoExec_g = wasAutoExec;
        // The list is emptied before the calls: a callback that added to the vector being walked
        // would invalidate its iterators.
        for (auto& waiting : std::exchange(unloadResourcesCB_g, {})) // they may ask for the next refresh
            engine::guarded("after a memory refresh", waiting);
    });
}

bool RegularGarbageCollector::IsRunning() { return !running().content().isDisposed(); }

// Answers after about a second at the latest, although a refresh may take longer and carries on
// regardless. An error turns into a plain unit too.
Stream<Unit> RegularGarbageCollector::unloadResources() {
    return unloadResourcesInfinity().timeout(1, engine::Clock::Unscaled).catchError([](std::exception_ptr) {
        return engine::unit();
    });
}

Stream<Unit> RegularGarbageCollector::unloadResourcesInfinity() {
    return Stream<Unit>::create([](Observer<Unit> observer) {
        unloadResources([observer] { observer.yield({}); });
        // The empty subscription means that unsubscribing neither withdraws the callback nor stops
        // the refresh.
        return engine::Subscription();
    });
}

Stream<Unit> RegularGarbageCollector::gcCollectAsync() {
    return Stream<Unit>::onPool([] { return Unit(); });
}

static Routine unloadRegularly(Observer<Unit>, CancelFlag cancel) {
    while (!cancel) {
        if (!isAutoExec_g) co_await engine::nextFrame();
        co_await engine::seconds(15);
        co_await closeBundles();
        auto unloading = engine::Bundle::unloadUnused();
        co_await engine::until([&] { return unloading->isDone(); });
    }
}

bool RegularGarbageCollector::IsAutoExec() { return isAutoExec_g; }

void RegularGarbageCollector::setAutoExec(bool isAutoExec) {
    isAutoExec_g = isAutoExec;
    // Starts a loop only when none is alive, so repeated calls do not stack up several. Switching
    // off changes the flag and keeps the subscription.
    if (isAutoExec && unloadLoop_g.isDisposed()) unloadLoop_g = Stream<Unit>::fromRoutine(unloadRegularly).subscribe();
}
