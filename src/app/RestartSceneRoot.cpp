/*
 * Tears the running game down in two halves and then loads the next scene. created() works at
 * once: it drops requests, empties tables and asset data, and resets static state while the
 * services can still be reached. started() launches restart(), which spreads the rest over several
 * frames: waiting for loads, clearing the cache, releasing the services, unloading resources and
 * restoring the screen. Each step relies on what the earlier ones have ended, so the order
 * matters.
 */
#include "app/RestartSceneRoot.h"
#include "app/Configs.h"
#include "app/RegularGarbageCollector.h"
#include "app/ResolutionAdjuster.h"
#include "app/SceneChanger.h"
#include "assets/AssetCache.h"
#include "assets/AssetDataBase.h"
#include "assets/DownLoader.h"
#include "assets/SceneResources.h"
#include "base/Convert.h"
#include "core/CrashlyticsReporter.h"
#include "core/ServiceLocator.h"
#include "core/ServiceLocatorRoot.h"
#include "core/Singleton.h"
#include "core/time/ServerClock.h"
#include "engine/Stream.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "engine/machine/Screen.h"
#include "net/realtime/ZrqWebSocket3.h"
#include "net/webapi/Client.h"
#include "net/webapi/RpcQueue.h"
#include "platform/AppPlugin.h"
#include "sound/Player.h"
#include "tables/TableAccessor.h"
#include "tables/TableResources.h"
#include "ui/covers/Fader.h"

namespace Restart {

COMPONENT(SceneRoot)

static std::vector<std::function<void()>> staticResetProcesses_g;
static int restartCount_g = 0;

static void runResetProcesses() {
    // The list is emptied before the actions run. An action may therefore register another one
    // without disturbing the loop; that one stays for the next run.
    for (auto& action : std::exchange(staticResetProcesses_g, {})) action();
}

void SceneRoot::addStaticResetProcess(std::function<void()> action) {
    staticResetProcesses_g.push_back(std::move(action));
}
int SceneRoot::RestartCount() { return restartCount_g; }

void SceneRoot::created() {
    // Copied and then cleared, so a requested target holds for one restart and the following one
    // goes to "login" again.
    nextSceneName_ = NextSceneName_g.empty() ? "login" : NextSceneName_g;
    NextSceneName_g.clear();
    restartCount_g++;
    CrashlyticsReporter::EnableReport(); // one report for each run of the game
    // Asks for existing instances only, so that a service which was never set up is not needed
    // here.
    if (auto queue = ServiceLocator<RpcQueue>::InstanceOrNull()) queue->dropAllRequests();
    if (auto client = ServiceLocator<WebApi::Client>::InstanceOrNull()) client->clear();
    if (auto loader = ServiceLocator<IO::Loader>::InstanceOrNull()) loader->cancelAllRequest();
    using RoomConnection = Singleton<Trevok::ZrqWebSocket::ZrqWebSocket3>;
    if (RoomConnection::Valid()) RoomConnection::Instance()->Dispose();
    engine::Time::setTimeScale(1);
    SceneResources::clearResidentAsset();
    if (Singleton<TableAccessor>::Valid()) Singleton<TableAccessor>::Instance()->unloadAll();
    // Disposed through the pointer first, because clear() then gives up the singleton.
    if (auto* dataBase = Singleton<IO::AssetDataBase>::InstanceOrNull()) dataBase->Dispose();
    Singleton<IO::AssetDataBase>::clear();
    IO::AssetBundleOperator::TotalAsyncLoadCount(0);
    SceneChanger::reset();
    SingletonClassCollection::release();
    runResetProcesses();
    Timer::ServerClock::reset();
    Hvc::AppPlugin::render(0);
}

void SceneRoot::started() { start(restart()); }

engine::Routine SceneRoot::restart() {
    const double begin = engine::Time::time();
    // Loads in progress get five seconds to finish. After that the restart goes on without them
    // rather than hang.
    co_await engine::until(
        [&] { return IO::DownLoader::IsAsyncLoadingCount() < 1 || engine::Time::time() - begin >= 5; });
    // After a timeout the count may still be above zero, and it must not carry over into the next
    // run.
    IO::DownLoader::resetAsyncProcessCount();
    runResetProcesses(); // those that the first half has brought
    if (::Sound::Player::IsValid()) ::Sound::Player::stopBGM(0);
    co_await engine::endOfFrame();
    co_await engine::endOfFrame();
    // Has to come before the service root is cleared, since the cache is itself found through its
    // locator. The clearing is awaited to its end.
    if (auto cache = ServiceLocator<IO::AssetCache>::InstanceOrNull()) co_await cache->clearAsync();
    TableResources::clear();
    co_await engine::endOfFrame();
    ServiceLocator<ServiceLocatorRoot>::clear(); // and with it every service
    co_await engine::seconds(0.1);
    // The variant without a time limit, so the next scene does not begin while old resources are
    // still being released.
    co_await RegularGarbageCollector::unloadResourcesInfinity();

    engine::Time::setTargetFrameRate(base::toNearest<int>(Configs::RawTargetFrameRate()));
    engine::Screen::setVerticalSync(false);
    engine::Screen::setAntiAliasing(0);
    co_await engine::nextFrame();
    // Covers the picture in no time, before the resolution changes beneath it.
    co_await ServiceLocator<::Fx::Fader>::Instance()->playAsObservable(1, 0, false);
    ResolutionAdjuster::DefaultResolution::Instance().reset();
    co_await engine::seconds(0.25);
    engine::Dispatcher::sweep();
    engine::World::loadScene(nextSceneName_);
}

}
