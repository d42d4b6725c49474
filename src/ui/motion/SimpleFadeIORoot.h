#pragma once
#include "ui/motion/FadeIORootBase.h"

namespace Common::PageLayout {

// A block whose template says how it fades.
class SimpleFadeIORoot : public FadeIORootBase {
public:
    bool Visible = false;
    void show(bool isImmediate, bool fadeDirection);
    void hide(bool isImmediate, bool fadeDirSign);

    void fields(engine::Fields& f) override;

protected:
    float FadeInSrcScale() const override { return fInSrcScl_; }
    float FadeOutDstScale() const override { return fOutDstScl_; }
    engine::RectTransform* AnimRoot() const override { return animRoot_ ? animRoot_.get() : rectTransform(); }
    float FadeInLength() const override { return fInLen_; }
    float FadeOutLength() const override { return fOutLen_; }
    float FadeInTimeLength() const override { return fInTLen_; }
    float FadeOutTimeLength() const override { return fOutTLen_; }
    engine::Vector2 FadeDirection() const override { return fadeDir_; }
    bool UseMask() const override { return useMask_; }
    bool DestroyWhenHidden() const override { return false; }

private:
    float fInLen_ = 210, fOutLen_ = 210, fInTLen_ = 0.31f, fOutTLen_ = 0.39f;
    float fInChg_ = 1, fOutChg_ = 1; // shares of the time in which it gathers speed
    engine::Vector2 fadeDir_{1, 0};
    float fInSrcScl_ = 1, fOutDstScl_ = 1;
    bool useMask_ = false;
    engine::Ref<engine::RectTransform> animRoot_;
};

}
