#include "ui/motion/LoadAnimOfImg.h"
#include "core/time/TimerStatics.h"
#include "engine/animation/Animator.h"
#include "gfx/textures/ImageWithTexCluster.h"

namespace Common::UI {

COMPONENT(LoadAnimOfImg)

void LoadAnimOfImg::fields(engine::Fields& f) {
    f("image_", image_);
    f("animator_", animator_, "Loading*; IsLoaded?: Loaded*");
    f("loadingMinTime_", loadingMinTime_);
}

void LoadAnimOfImg::enabled() { timeCnt_ = 0; }

void LoadAnimOfImg::eachUpdate() {
    if (!image_ || !animator_ || !image_->IsInitiaized()) return;
    using State = TexClusterForImage::ImageWithTexCluster::State;
    const State state = image_->CurrentState();
    const bool isLoaded = state == State::Complete;
    timeCnt_ += Timer::Statics::fixedDeltaT(2, false);
    if ((!isLoaded && isLoadedLast_) || state == State::NoImage) timeCnt_ = 0;
    animator_->setFlag("IsLoaded", isLoaded && timeCnt_ > loadingMinTime_);
    isLoadedLast_ = isLoaded;
}

}
