#pragma once
#include "core/ComponentEx.h"
#include "gfx/textures/MergedTex.h"

namespace engine {
class RawImage;
class Texture;
}

namespace MergedTex {

// Beside a raw image whose picture comes later: hides it until then, and may fade it in.
class MergedImageTexObj : public ComponentEx, public Shown {
public:
    engine::RawImage* RawImage() const;
    bool FixSizeToNativeSize() const { return fixSizeToNativeSize_; }

    void show(engine::Texture* texture); // all of it
    void showPart(const Part& part) override;
    void showNothing() override { __releaseSpriteCore__(); }
    void __releaseSpriteCore__(); // shows nothing
    void beginFadeIn();
    void stopFadeIn(bool visible);
    void setImgAlpha(float a);

    void created() override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    bool fixSizeToNativeSize_ = false, fadeIn_ = false;
    engine::Serial fadeInHandle_;
};

}
