/*
 * Hands out handlers through which widgets claim pictures, and owns the manager of direct textures
 * and the one of the atlas. A handler shares its Claim with the direct manager, and Claim::show
 * puts the texture on the image, sets the state and tells the caller. Handlers hold that manager
 * weakly: once it is gone, load reports an error, while forceRelease still clears the image.
 */
#include "core/Diagnostics.h"
#include "gfx/textures/ManagerOfDirect.h"
#include "gfx/textures/ManagerOfMergedTex.h"
#include "gfx/textures/MergedImageTexObj.h"

namespace TexClusterForImage {

// --- a widget's claim

Handler::Handler(std::weak_ptr<ManagerOfDirect> manager, MergedTex::MergedImageTexObj* image)
    : manager_(std::move(manager)), claim_(std::make_shared<Claim>(Claim{.image = image})) {}

Handler::~Handler() { forceRelease(); }

HandlerState Handler::CurrentState() const { return claim_->state; }

void Handler::load(const std::string& name, const std::string& abName, uint64_t key,
                   std::function<void()> completeCallback) {
    forceRelease();
    const auto manager = manager_.lock();
    if (!manager) return Diagnostics::Error::stop("");
    claim_->complete = std::move(completeCallback);
    // Set before add, which may show the picture within the call. Set afterwards, it would
    // overwrite Complete.
    claim_->state = HandlerState::Loading;
    manager->add(name, abName, key, claim_);
}

void Handler::forceRelease() {
    if (const auto manager = manager_.lock())
        manager->remove(*claim_);
    else if (std::exchange(claim_->data, nullptr) && claim_->image)
        claim_->image->__releaseSpriteCore__();
    // The image may hold a part of the atlas as well, which goes back to its own manager.
    if (claim_->image && claim_->image->manager) claim_->image->manager->deallocObj(claim_->image);
    claim_->complete = nullptr;
    claim_->state = HandlerState::NoImage;
}

void Handler::Claim::show() {
    if (image) image->show(data->tex);
    state = HandlerState::Complete;
    // Taken out before it runs, because the callback may load or release through the same handler
    // and so replace complete.
    if (const auto told = std::exchange(complete, nullptr)) told();
}

// --- the manager

ManagerRoot::ManagerRoot(int64_t maxTextureCacheSize)
    : ManagerRoot(std::make_unique<ManagerOfMergedTex>(256, 1, 2, 1), maxTextureCacheSize) {}
ManagerRoot::ManagerRoot(std::unique_ptr<ManagerOfMergedTex> merged, int64_t maxTextureCacheSize)
    : managerOfDirect_(std::make_shared<ManagerOfDirect>(maxTextureCacheSize)),
      managerOfMergedTex_(std::move(merged)) {}
ManagerRoot::~ManagerRoot() { Dispose(); }

std::unique_ptr<Handler> ManagerRoot::createHandler(MergedTex::MergedImageTexObj* image) {
    if (!managerOfDirect_) Diagnostics::Error::stop("");
    return std::make_unique<Handler>(managerOfDirect_, image);
}

void ManagerRoot::update() {
    if (managerOfMergedTex_) managerOfMergedTex_->update();
}

void ManagerRoot::unloadUnused() {
    if (managerOfDirect_) managerOfDirect_->unloadUnused();
}

void ManagerRoot::Dispose() {
    managerOfMergedTex_ = nullptr;
    if (managerOfDirect_) managerOfDirect_->Dispose();
    // Null makes a second Dispose, such as the one from the destructor, do nothing.
    managerOfDirect_ = nullptr;
}

}
