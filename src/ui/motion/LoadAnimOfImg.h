#pragma once
#include "core/ComponentEx.h"

namespace engine {
class Animator;
}
namespace TexClusterForImage {
class ImageWithTexCluster;
}

namespace Common::UI {

// Tells an animator whether a picture has come. It counts as loading for a moment at least, so nothing flickers.
class LoadAnimOfImg : public ComponentEx {
public:
    void enabled() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<TexClusterForImage::ImageWithTexCluster> image_;
    engine::Ref<engine::Animator> animator_;
    float loadingMinTime_ = 0.2f;
    float timeCnt_ = 0;
    bool isLoadedLast_ = false;
};

}
