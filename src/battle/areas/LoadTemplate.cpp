/*
 * Fetches object templates from the scene's resources or from a bundle of the same name, and
 * brings every result to one callback. Both ways lead through take, which turns an empty result
 * and a failed load alike into a report and a null. Once a source is set it replaces both loaders,
 * though fromOwnBundle still waits for the premise first.
 */
#include "battle/areas/LoadTemplate.h"
#include "app/Configs.h"
#include "assets/AssetPathConverterBase.h"
#include "assets/AsyncAssetLoader.h"
#include "assets/PremiseAssetProxy.h"
#include "assets/SceneResources.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"

static void none(const std::string& name, const LoadTemplate::Callback& callback) {
    Diagnostics::Error::stop("there is no template " + name);
    callback(nullptr);
}

static void take(engine::Component* owner, const engine::Stream<engine::Ref<engine::Object>>& load,
                 const std::string& name, const LoadTemplate::Callback& callback) {
    // Bound to the owner, so the callback, which may use it, isn't run after it is gone.
    load.bindTo(owner).subscribe(
        [=](const engine::Ref<engine::Object>& found) { found ? callback(found) : none(name, callback); },
        [=](std::exception_ptr) { none(name, callback); });
}

static LoadTemplate::Source source_g;
void LoadTemplate::setSource(Source source) { source_g = std::move(source); }

static void takeFromSource(engine::Component* owner, const std::string& name, const LoadTemplate::Callback& callback) {
    // The source is asked when the frame has passed, not when the request is made, so one that was
    // set in between is used.
    const auto find = [name](engine::Unit) { return source_g(name); };
    take(owner, engine::oneFrame().map(find), name, callback); // nothing is there at once
}

void LoadTemplate::fromScene(engine::Component* owner, const std::string& name, Callback callback) {
    if (source_g) return takeFromSource(owner, name, callback);
    auto load = SceneResources::loadAsync<engine::Object>(name);
    // If no load can be started, the callback runs with null before fromScene returns; callers
    // must be ready for that.
    load ? take(owner, *load, name, callback) : none(name, callback);
}

static void takeFromOwnBundle(engine::Component* owner, const std::string& name,
                              const LoadTemplate::Callback& callback) {
    if (source_g) return takeFromSource(owner, name, callback);
    const std::string path = Configs::AssetPathConverter()->convertAssetBundlePath(name);
    take(owner, IO::AsyncAssetLoader::loadAssetBundleAssetAsync<engine::Object>(path, name), name, callback);
}

void LoadTemplate::fromOwnBundle(engine::Component* owner, const std::string& name, Callback callback) {
    const auto premise = Singleton<Sub::PremiseAssetProxy>::Instance();
    // Captures by value, as it may run long after this method has returned.
    const auto load = [=] { takeFromOwnBundle(owner, name, callback); };
    if (!premise->needPremiseEffect(name)) return load();
    // The template is loaded when the premise has ended and also when it has failed, so a broken
    // premise doesn't hold it back.
    premise->loadAsyncEffect(name).bindTo(owner).subscribe(
        {}, [load](std::exception_ptr) { load(); }, load); // without it the template says itself what it misses
}
