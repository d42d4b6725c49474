/*
 * Steps through options in a ring at each click, lighting the lamp of the current one and telling
 * the listener its index. Setting up shows the first choice without telling.
 */
#include "ui/controls/SelectBtnBase.h"
#include "engine/drawing/Texture.h"
#include "ui/UIImageEx.h"
#include "ui/controls/UIButtonEx.h"

namespace Common::UI {

void SelectBtnBase::fields(engine::Fields& f) {
    f("btn_", btn_);
    f("selectLamp_", selectLamp_, 3);
    f("onSp_", onSp_);
    f("offSp_", offSp_);
}

void SelectBtnBase::setupCore(int selIndex, std::function<void(int index)> onChanged) {
    selIndex_ = selIndex;
    onChanged_ = std::move(onChanged);
    btn_->onClick.add([this] { shift(); });
    refreshVis();
}

void SelectBtnBase::shift() {
    if (selectLamp_.empty()) return;
    // With three lamps 2 goes on to 0.
    selIndex_ = (selIndex_ + 1) % int(selectLamp_.size());
    refreshVis();
    // The copy keeps the listener alive during its call, even if it replaces onChanged_.
    if (auto told = onChanged_) told(selIndex_);
}

void SelectBtnBase::refreshVis() {
    for (size_t i = 0; i < selectLamp_.size(); ++i)
        selectLamp_[i]->setSprite(int(i) == selIndex_ ? onSp_.get() : offSp_.get());
}

void SelectBtnBase::setActive(bool b, bool isSetActive) {
    if (isSetActive)
        btn_->object()->setActive(b);
    else
        btn_->setInteractable(b);
}

}
