/*
 * Loads assets from one open bundle, at once or over frames, and counts the loads that are
 * running. The calls over frames come down to loadList(), which goes by the loading priority: High
 * loads everything in one go a frame later, otherwise a routine asks for all paths together and
 * waits. The count lives in a shared_ptr, so a routine can still lower it when the operator is
 * gone.
 */
#include "assets/AssetBundleOperator.h"
#include "core/Diagnostics.h"
#include "engine/ClassInfo.h"

namespace IO {

using engine::CancelFlag;
using engine::Ref;
using engine::Stream;
using engine::Target;
using StatusPtr = Loader::StatusPtr;

static int totalAsyncLoadCount_g = 0;

int AssetBundleOperator::TotalAsyncLoadCount() { return totalAsyncLoadCount_g; }
void AssetBundleOperator::TotalAsyncLoadCount(int count) { totalAsyncLoadCount_g = count; }

void AssetBundleOperator::Unload(bool unloadAllLoadedObjects) {
    // Taking the bundle out first means that a second call closes nothing.
    if (Ref<engine::Bundle> bundle = std::exchange(bundle_, nullptr)) {
        if (IsLoading()) Diagnostics::Error::stop("It was opened during reading.");
        bundle->close(unloadAllLoadedObjects);
    }
    *asyncLoadCount_ = 0;
}

Ref<Target> AssetBundleOperator::LoadAsset(const std::string& path, AssetType type) const {
    return bundle_ ? bundle_->load(path, type) : nullptr;
}
AssetList AssetBundleOperator::LoadAllAssets(AssetType type) const {
    return bundle_ ? bundle_->loadAll(type) : AssetList();
}

std::vector<std::string> AssetBundleOperator::GetAllAssetNames() const {
    return bundle_ ? bundle_->paths() : std::vector<std::string>();
}
bool AssetBundleOperator::Contains(const std::string& path) const {
    std::vector<std::string> paths = GetAllAssetNames();
    return std::find(paths.begin(), paths.end(), path) != paths.end();
}
std::string AssetBundleOperator::dumpAllAssetNames() const {
    std::string text;
    for (const std::string& path : GetAllAssetNames()) text += path + "\n";
    return text;
}

// --- loads over frames

namespace {

class Counting {
public:
    // Both counts go up here and down in the destructor, which covers every way out of the
    // routine's block.
    explicit Counting(std::shared_ptr<int> count) : count_(std::move(count)) {
        ++*count_;
        ++totalAsyncLoadCount_g;
    }
    Counting(const Counting&) = delete;
    ~Counting() {
        *count_ = std::max(*count_ - 1, 0);
        // The setter can put the total back to 0 while loads run, and their ends must not take it
        // below that.
        totalAsyncLoadCount_g = std::max(totalAsyncLoadCount_g - 1, 0);
    }

private:
    std::shared_ptr<int> count_;
};

// Those that the bundle doesn't have are left out.
engine::Routine loadPaths(Ref<engine::Bundle> bundle, std::vector<std::string> paths, const std::type_info* type,
                          StatusPtr status, std::string name, std::shared_ptr<int> count,
                          engine::Observer<AssetList> observer, CancelFlag cancel) {
    AssetList assets;
    {
        // The block around this ends the count before the observer hears of the result, so a
        // finished load no longer counts as running in its callbacks.
        Counting counting(count);
        if (status) status->update(0);
        std::vector<engine::RequestPtr<Ref<Target>>> requests;
        for (const std::string& path : paths)
            if (bundle) requests.push_back(bundle->loadAsync(path, *type));
        size_t done = 0;
        while (done < requests.size()) {
            // The requests are all started above but awaited in order, which keeps the assets in
            // the order of the paths. One that is already done costs no frame.
            if (requests[done]->isDone()) {
                if (Ref<Target> asset = requests[done]->result()) assets.push_back(asset);
                done++;
                continue;
            }
            // With 4 requests and 1 of them finished this reports 0.25.
            if (status) status->update(float(done) / float(requests.size()));
            co_await engine::nextFrame();
        }
        if (status) status->update(1);
    }
    // Looked at only after all requests are done: a cancelled load counts as running until the
    // bundle has finished reading for it.
    if (cancel) {
        if (status) status->Dispose();
        co_return;
    }
    // Finding nothing is an error, also when there were no paths or no bundle to begin with.
    if (assets.empty()) {
        auto error = std::make_exception_ptr(
            std::runtime_error("リクエスト結果がnull : " + name + " type:" + engine::ClassInfo::nameOf(*type)));
        if (status) status->onError(error);
        co_return observer.fail(error);
    }
    observer.next(assets);
    if (status) status->complete();
    observer.complete();
}

}

Stream<AssetList> AssetBundleOperator::loadList(std::vector<std::string> paths, AssetType type, StatusPtr status,
                                                std::string name) const {
    // The priority is read at the call, not at the subscription. Loads of this branch aren't
    // counted as running, and finding nothing gives an empty list, not an error.
    if (Loader::LoadingPriority() == Loader::LoadingPriorityType::High) {
        auto load = [paths, bundle = bundle_, &type](engine::Unit) {
            AssetList assets;
            for (const std::string& path : paths)
                if (Ref<Target> asset = bundle ? bundle->load(path, type) : nullptr) assets.push_back(asset);
            return assets;
        };
        return engine::oneFrame().map(load).doOnEnd([status] {
            if (!status) return;
            status->update(1);
            status->complete();
        });
    }
    return Stream<AssetList>::fromRoutine(
        [=, bundle = bundle_, count = asyncLoadCount_, &type](engine::Observer<AssetList> observer, CancelFlag cancel) {
            return loadPaths(bundle, paths, &type, status, name, count, observer, cancel);
        });
}

AssetBundleOperator::Assets AssetBundleOperator::loadAsync(const std::string& path, AssetType type,
                                                           StatusPtr status) const {
    return loadList({path}, type, std::move(status), path).map([](const AssetList& assets) {
        // Only the High branch can bring an empty list here; the routine fails before that.
        return assets.empty() ? Ref<Target>() : assets.front();
    });
}

engine::Subscription AssetBundleOperator::loadAsync(const std::string& path, AssetType type, Callback callback,
                                                    StatusPtr status) const {
    if (!callback) callback = [](const Ref<Target>&) {};
    // Errors end here, so a failed routine leaves the callback uncalled, while High priority calls
    // it with null for an asset that isn't found.
    return loadAsync(path, type, std::move(status)).subscribe(callback, [](std::exception_ptr) {});
}

Stream<AssetList> AssetBundleOperator::loadAllAsync(AssetType type, StatusPtr status) const {
    return loadList(GetAllAssetNames(), type, std::move(status));
}

Stream<AssetList> AssetBundleOperator::loadAssetWithSubAssetsAsync(const std::string& path, AssetType type,
                                                                   StatusPtr status) const {
    return loadList({path}, type, std::move(status)); // no kind of asset has others within it
}

}
