/*
 * Makes one key of a picture's two names and counts the picture as complete at once. An empty name
 * leaves key and state as they were.
 */
#include "gfx/ImageWithTexCluster.h"
#include "math/CRC32.h"

namespace TexClusterForImage {

COMPONENT(ImageWithTexCluster)

uint64_t ImageWithTexCluster::calcKey(const std::string& texName, const std::string& abName) {
    // The checksum of abName fills the upper 32 bits, that of texName the lower ones.
    return uint64_t(PMath::CRC32::compute(abName).value) << 32 | PMath::CRC32::compute(texName).value;
}

void ImageWithTexCluster::load(const std::string& name, const std::string& abName) {
    if (name.empty()) return;
    texKey_ = calcKey(name, abName);
    state_ = State::Complete;
}

void ImageWithTexCluster::forceRelease() {
    texKey_ = 0;
    state_ = State::NoImage;
}

}
