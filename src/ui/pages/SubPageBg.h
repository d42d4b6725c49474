#pragma once
#include "ui/motion/FadeIORootBase.h"

namespace Common::PageLayout {

class SubPageBase;

// A picture behind sub pages, which stays while they have the same one.
class SubPageBg : public FadeIORootBase {
public:
    virtual void show(bool isImmediate) { showCore(isImmediate, true, 0); }
    virtual void hide(bool isImmediate) { hideCore(isImmediate, true, 0); }

protected:
    float FadeInLength() const override { return 0; }
    float FadeOutLength() const override { return 0; }
    float FadeInTimeLength() const override { return 0.5f; }
    float FadeOutTimeLength() const override { return 0.5f; }
    engine::Vector2 FadeDirection() const override { return {1, 0}; }
    bool UseMask() const override { return false; }
    bool DestroyWhenHidden() const override { return true; }
};

// Changes it: the old one fades out, then the new one comes. The page's root calls `update` in each frame.
class SubPageBgManager : public ComponentEx {
public:
    void update(SubPageBase* currentPage);
    void resetBgName(const std::string& name);
    void beginLoadBg();

private:
    engine::Ref<SubPageBg> bg_;
    std::string bgName_;
    engine::Serial bgLoadingHandle_;
    bool isFadingOut_ = false; // the next one waits until it is gone
};

}
