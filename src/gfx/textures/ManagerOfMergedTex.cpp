/*
 * Places pictures into shared merged textures and loads them one name at a time. An image whose
 * name is already placed is served within add; others are queued by name until update loads the
 * name at the front. When that load ends, finish places the picture for all who wait and then
 * calls them back. The merged manager fetches its source through loadTexture, which hands over the
 * texture that has just arrived.
 */
#include "gfx/textures/ManagerOfMergedTex.h"
#include "assets/SceneResources.h"
#include "core/Diagnostics.h"
#include "engine/Time.h"
#include "gfx/textures/MergedImageTexObj.h"
#include <algorithm>

namespace TexClusterForImage {

using engine::Ref;
using engine::Texture2D;
using MergedTex::MergedImageTexObj;

// The callback holds this object's address, so the object must stay where it is.
ManagerOfMergedTex::ManagerOfMergedTex(int textureWidth, uint8_t minElemHBitIndex, uint8_t maxElemHBitIndex,
                                       int textureNum)
    : mergedTexManager_(textureWidth, minElemHBitIndex, maxElemHBitIndex, textureNum,
                        [this](const std::string& name) { return loadTexture(name); }) {}

Ref<Texture2D> ManagerOfMergedTex::loadTexture(const std::string& name) {
    // Given away once. For another name, or when the asynchronous load brought nothing, the
    // texture is loaded here and now.
    if (name == asyncLoadingTexName_ && asyncLoadingResultTex_) return std::exchange(asyncLoadingResultTex_, nullptr);
    return SceneResources::load<Texture2D>(name);
}

void ManagerOfMergedTex::add(const std::string& name, MergedImageTexObj* image, std::function<void()> complete) {
    const auto waits = [&](const auto& group) {
        return std::ranges::any_of(group.second, [&](const Node& node) { return node.image == image; });
    };
    // An image may wait just once, under whatever name; to ask for another picture it has to be
    // removed first.
    if (std::ranges::any_of(loadingQueue_, waits)) return Diagnostics::Error::stop("二重ロード");
    if (mergedTexManager_.isAlreadyAllocated(base::hashName(name))) {
        mergedTexManager_.allocObj({name, image});
        if (complete) complete();
        return;
    }
    loadingQueue_[name].push_back({image, std::move(complete)});
}

void ManagerOfMergedTex::remove(MergedImageTexObj* image) {
    // An image that is already placed isn't in the queue, so there is nothing more to do.
    if (image->manager == &mergedTexManager_) return mergedTexManager_.deallocObj(image);
    loadingQueue_.eraseIf([&](auto& group) {
        std::erase_if(group.second, [&](const Node& node) { return node.image == image; });
        if (!group.second.empty()) return false;
        // Nobody wants the running load any more: dropping it lets update go on with the next
        // name.
        if (group.first == asyncLoadingTexName_) {
            asyncLoadingTexName_.clear();
            asyncLoadingProcess_ = nullptr;
        }
        return true;
    });
}

void ManagerOfMergedTex::update() {
    // Goes on at most once a frame. In frame 7 the first call finds an older number and stores 7;
    // a second one finds 7 and returns.
    if (loadingQueue_.empty() || std::exchange(lastUpdateFrameCount_, engine::Time::frame()) == engine::Time::frame())
        return;
    if (!asyncLoadingTexName_.empty()) return;
    const std::string name = loadingQueue_.front().first;
    if (mergedTexManager_.isAlreadyAllocated(base::hashName(name))) return finish(name);
    asyncLoadingTexName_ = name;
    const auto arrived = [this, name](const Ref<Texture2D>& texture) {
        if (asyncLoadingTexName_ != name) return;
        // Stored before finish, because placing the picture asks loadTexture for it, which also
        // compares the name; both are therefore cleared afterwards.
        asyncLoadingResultTex_ = texture;
        finish(name);
        asyncLoadingTexName_.clear();
        asyncLoadingResultTex_ = nullptr;
    };
    const auto load = SceneResources::loadAsync<Texture2D>(name);
    // Even without a load the queue moves on: finish runs, and loadTexture tries the direct way.
    if (!load) return arrived(nullptr);
    engine::track<Ref<Texture2D>>(asyncLoadingProcess_, *load, arrived,
                                  [arrived](std::exception_ptr) { arrived(nullptr); });
}

void ManagerOfMergedTex::finish(const std::string& name) {
    std::vector<Node> nodes = std::move(loadingQueue_[name]);
    loadingQueue_.erase(name); // callbacks may ask for more
    std::vector<MergedTex::Manager::AllocationParam> params;
    for (const Node& node : nodes)
        if (node.image) params.push_back({name, node.image});
    // All are placed before the first callback runs. The images are tested again after that, since
    // a callback may destroy another one.
    mergedTexManager_.allocObj(params);
    for (const Node& node : nodes)
        if (node.image && node.complete) node.complete();
}

}
