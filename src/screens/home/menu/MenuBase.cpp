#include "screens/home/menu/MenuBase.h"
#include "engine/RectTransform.h"
#include "engine/animation/Animator.h"
#include "engine/widgets/Image.h"
#include "math/Statics.h"
#include "screens/home/menu/Root.h"
#include "ui/UIImageEx.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/marks/EventAnnounce.h"

namespace Pages::Frame::HomeTop::Menu {

COMPONENT(Button)

// --- a button

void Button::fields(engine::Fields& f) {
    f("button_", button_);
    f("icon_", icon_);
    f("title_", title_);
    f("alertMark_", alertMark_);
    f("selAnimRoot_", selAnimRoot_);
    f("selAnimSize_", selAnimSize_);
    f("selAnimHL_", selAnimHL_);
}

void Button::setup(const SetupInfo& info) {
    object()->setName("btn_" + info.name);
    if (icon_) icon_->setMaterial(info.mainMat);
    if (title_) title_->setSprite(info.labelSp);
    onTapped = info.onTapped;
    button_->onClick.add([this] {
        if (onTapped) onTapped();
    });
    if (alertMark_) {
        alertMark_->setup(info.alertMode);
        alertMark_->Body->amount = info.alertNum;
    }
    if (auto* announce = get<Common::EventAnnounce::Root>()) announce->setup(info.eventTargetId);
}

void Button::update(float dt) {
    if (alertMark_) alertMark_->update(dt);
    // One mark at a time: what waits for her comes before what is announced.
    const bool isMarked = AlertMark() && AlertMark()->amount != 0;
    if (auto* announce = get<Common::EventAnnounce::Root>())
        announce->setShown(button_->interactableFlag() && !isMarked);
    if (!selAnimRoot_) return;
    const float target = isSelected ? selAnimSize_ : 0, kept = PMath::Statics::calcRateByHalfLife(selAnimHL_, dt);
    const engine::Vector2 size = selAnimRoot_->sizeDelta();
    selAnimRoot_->setSizeDelta({target + (size.x - target) * kept, target + (size.y - target) * kept});
}

void Button::setIsValid(bool isValid) {
    button_->setInteractable(isValid);
    if (alertMark_) alertMark_->object()->setActive(isValid); // it would ask for a tap
}
Button::Mark* Button::AlertMark() const { return alertMark_ ? alertMark_->Body.get() : nullptr; }

// --- a menu

void MenuBase::fields(engine::Fields& f) { f("mainAnim_", mainAnim_, "Panel; PreWait?:"); }

void MenuBase::setupCore(Root* parent, Button* btnPrefab, bool preWait) {
    parent_ = parent;
    btnPrefab_ = btnPrefab;
    BtnWidth = btnPrefab ? btnPrefab->rectTransform()->sizeDelta().x : 0;
    if (mainAnim_) mainAnim_->setFlag("PreWait", preWait);
}

// Centred, each below the one before it.
void MenuBase::makeLine(engine::RectTransform& trans, const Buttons& infos) {
    const float first = -float(infos.size() - 1) / 2;
    for (size_t i = 0; i < infos.size(); ++i) {
        Button* button = infos[i] ? engine::instantiate(btnPrefab_, &trans) : nullptr;
        mainLine_.push_back(button);
        if (!button) continue;
        button->object()->setActive(true);
        button->rectTransform()->setAnchoredPosition({BtnWidth * (first + float(i)), 0});
        button->transform()->setFirst();
        button->setup(*infos[i]);
    }
}

void MenuBase::update(float dt) {
    for (const auto& button : mainLine_)
        if (button) button->update(dt);
    if (std::exchange(lastVis_, Visible()) != Visible()) onVisChanged();
    if (mainAnim_) mainAnim_->setFlag("Visible", Visible());
}

}
