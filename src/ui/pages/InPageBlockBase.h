#pragma once
#include "ui/motion/FadeIORootBase.h"

namespace Common::PageLayout {

// A block of a page that comes and goes while the page stays. It shows itself with `showCore`.
class InPageBlockBase : public FadeIORootBase {
public:
    virtual void hide(bool isImmediate, bool fadeDirSign) { hideCore(isImmediate, fadeDirSign, 0); }

protected:
    float FadeInLength() const override { return 400; }
    float FadeOutLength() const override { return 400; }
    float FadeInTimeLength() const override { return 0.5f; }
    float FadeOutTimeLength() const override { return 0.5f; }
    engine::Vector2 FadeDirection() const override { return {1, 0}; }
    bool UseMask() const override { return true; }
    bool DestroyWhenHidden() const override { return false; }
};

}
