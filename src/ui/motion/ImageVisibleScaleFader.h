#pragma once
#include "ui/motion/ImageVisibleFader.h"

namespace Sub::UI {

// Grows while it fades in, and shrinks while it fades out.
class ImageVisibleScaleFader : public ImageVisibleFader {
public:
    float FadeInSrcScale() const { return fadeInSrcScale_; }
    void FadeInSrcScale(float scale) { fadeInSrcScale_ = scale; }
    float FadeOutDstScale() const { return fadeOutDstScale_; }
    void FadeOutDstScale(float scale) { fadeOutDstScale_ = scale; }
    void fields(engine::Fields& f) override;

protected:
    void setAlpha(float rate) override;

private:
    float fadeInSrcScale_ = 0.4f, fadeOutDstScale_ = 0.6f;
};

}
