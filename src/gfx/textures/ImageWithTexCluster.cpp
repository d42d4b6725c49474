/*
 * Lets a widget ask a texture manager for its picture by name, and shows a loading sign until the
 * handler reports that it is done. The handler comes from setup and goes when the widget is
 * destroyed; the key tells which picture was asked for last.
 */
#include "gfx/textures/ImageWithTexCluster.h"
#include "core/Diagnostics.h"
#include "gfx/textures/MergedImageTexObj.h"
#include "math/CRC32.h"

namespace TexClusterForImage {

COMPONENT(ImageWithTexCluster)

void ImageWithTexCluster::fields(engine::Fields& f) {
    f("image_", image_);
    f("loadingObj_", loadingObj_);
}

// The bundle's checksum fills the upper 32 bits and the name's the lower, so checksums 1 and 2
// give 0x0000000100000002.
uint64_t ImageWithTexCluster::calcKey(const std::string& texName, const std::string& abName) {
    return uint64_t(PMath::CRC32::compute(abName).value) << 32 | PMath::CRC32::compute(texName).value;
}

engine::RawImage* ImageWithTexCluster::RawImage() const { return image_ ? image_->RawImage() : nullptr; }

HandlerState ImageWithTexCluster::CurrentState() const {
    return texClusterHandler_ ? texClusterHandler_->CurrentState() : State::NoImage;
}

void ImageWithTexCluster::setup(ManagerRoot* texClusterManager) {
    if (IsInitiaized()) Diagnostics::Error::stop("");
    if (texClusterManager) texClusterHandler_ = texClusterManager->createHandler(image_);
}

void ImageWithTexCluster::showLoading(bool isLoading) {
    if (loadingObj_) loadingObj_->setActive(isLoading);
}

void ImageWithTexCluster::load(const std::string& name, const std::string& abName) {
    if (name.empty() || !texClusterHandler_) return;
    // Comes before the request, because the callback may run within it and would then be undone by
    // a sign switched on later.
    showLoading(true);
    texKey_ = calcKey(name, abName);
    texClusterHandler_->load(name, abName, texKey_, [this] { showLoading(false); });
}

void ImageWithTexCluster::forceRelease() {
    texKey_ = 0;
    if (texClusterHandler_) texClusterHandler_->forceRelease();
    showLoading(true);
}

void ImageWithTexCluster::destroyed() {
    texKey_ = 0;
    texClusterHandler_ = nullptr;
}

}
