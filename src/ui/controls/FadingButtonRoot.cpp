#include "ui/controls/FadingButtonRoot.h"
#include "ui/controls/UIButtonEx.h"

namespace Common::PageLayout {

COMPONENT(FadingButtonRoot)

void FadingButtonRoot::fields(engine::Fields& f) {
    f("button_", button_);
    f("fadingDir_", fadingDir_);
}

void FadingButtonRoot::created() {
    FadeIORootBase::created();
    if (!button_) return;
    button_->onClick.add([this] {
        if (auto onTapped = onTapped_) onTapped();
    });
}

void FadingButtonRoot::show(std::function<void()> onTapped, bool isImmediate, bool fadeDirection, float chargeRate) {
    reshow(isImmediate, fadeDirection, chargeRate);
    onTapped_ = std::move(onTapped);
}

void FadingButtonRoot::reshow(bool isImmediate, bool fadeDirection, float chargeRate) {
    Visible = true;
    showCore(isImmediate, fadeDirection, chargeRate);
    if (button_) button_->setEnabled(true);
}

void FadingButtonRoot::hide(bool isImmediate, bool fadeDirSign, float chargeRate) {
    Visible = false;
    if (button_) button_->setEnabled(false);
    hideCore(isImmediate, fadeDirSign, chargeRate);
}

}
