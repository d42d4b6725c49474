#pragma once
#include "assets/AssetPathConverterBase.h"
#include "assets/AsyncAssetLoader.h"
#include "assets/SceneResources.h"
#include "core/Diagnostics.h"

// How scenes load what their scripts name.
namespace Scenario {

// The asset's own bundle; empty where the server has none.
std::string bundleOf(const std::string& name);
[[noreturn]] void throwMissing(const std::string& name);
void reportFailure(const char* what, std::exception_ptr error);

// Out of the bundles that are open, or its own. What nobody has is an error.
template <class T>
engine::Stream<engine::Ref<T>> loadAsset(const std::string& name) {
    std::optional<engine::Stream<engine::Ref<T>>> load;
    if (!name.empty()) load = SceneResources::loadAsync<T>(name);
    if (const std::string bundle = load ? "" : bundleOf(name); !bundle.empty())
        load = IO::AsyncAssetLoader::loadAssetBundleAssetAsync<T>(bundle, name);
    if (!load) return engine::Stream<engine::Ref<T>>::error(std::runtime_error("there is no \"" + name + "\""));
    return load->map([name](const engine::Ref<T>& asset) {
        if (!asset) throwMissing(name);
        return asset;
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
