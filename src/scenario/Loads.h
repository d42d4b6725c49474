#pragma once
#include "assets/AssetPathConverterBase.h"
#include "assets/AsyncAssetLoader.h"
#include "assets/SceneResources.h"
#include "core/Diagnostics.h"

// How scenes load what their scripts name.
namespace Scenario {

// Where the asset has a bundle of its own.
std::string bundleOf(const std::string& name);
[[noreturn]] void throwMissing(const std::string& name);
void reportFailure(const char* what, std::exception_ptr error);

template <class T>
engine::Stream<engine::Ref<T>> loadOwnBundle(const std::string& name) {
    const std::string bundle = bundleOf(name);
    if (bundle.empty()) throwMissing(name);
    return IO::AsyncAssetLoader::loadAssetBundleAssetAsync<T>(bundle, name).map([name](const engine::Ref<T>& asset) {
        if (!asset) throwMissing(name);
        return asset;
    });
}

// Out of the bundles that are open, or its own. What nobody has is an error.
template <class T>
engine::Stream<engine::Ref<T>> loadAsset(const std::string& name) {
    using Load = engine::Stream<engine::Ref<T>>;
    const auto own = [name] { return loadOwnBundle<T>(name); };
    std::optional<Load> open;
    if (!name.empty()) open = SceneResources::loadAsync<T>(name);
    if (!open) return Load::defer(own);
    return open->flatMap([own](const engine::Ref<T>& asset) { // they may have something else of that name
        return asset ? Load::value(asset) : own();
    });
}

// Keeps a load in its slot until it is over; a newer one takes its place. One that fails is reported, and is over, too:
// the story goes on.
template <class T>
void keepLoad(engine::Serial& slot, const engine::Stream<T>& load, const char* failure,
              std::function<void(const T&)> arrived = {}, std::function<void()> over = {}) {
    engine::track<T>(
        slot, load, std::move(arrived),
        [failure, over](std::exception_ptr error) {
            reportFailure(failure, error);
            if (over) over();
        },
        over);
}

}
