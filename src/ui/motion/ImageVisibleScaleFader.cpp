#include "ui/motion/ImageVisibleScaleFader.h"
#include "math/NTweener.h"

namespace Sub::UI {

COMPONENT(ImageVisibleScaleFader)

using PMath::NTweener;

void ImageVisibleScaleFader::fields(engine::Fields& f) {
    ImageVisibleFader::fields(f);
    f("fadeInSrcScale_", fadeInSrcScale_);
    f("fadeOutDstScale_", fadeOutDstScale_);
}

void ImageVisibleScaleFader::setAlpha(float rate) {
    ImageVisibleFader::setAlpha(rate);
    const float scale = state() == State::FadeIn ? NTweener::easeOutQuart(fadeInSrcScale_, 1, rate)
                                                 : NTweener::easeInQuart(1, fadeOutDstScale_, 1 - rate);
    transform()->setLocalScale({scale, scale, scale});
}

}
