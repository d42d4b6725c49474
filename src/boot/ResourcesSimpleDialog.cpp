#include "boot/ResourcesSimpleDialog.h"
#include "boot/ResourcesSound.h"
#include "core/Diagnostics.h"
#include "core/RxEx.h"
#include "core/Singleton.h"
#include "tables/PregameMessageTableAccessor.h"
#include "ui/UIButtonEx.h"
#include "ui/UITextEx.h"

namespace Title {

using engine::RectTransform;
using engine::Vector2;
using Dialog = ResourcesSimpleDialog;
using Shape = Dialog::ButtonInfo::ShapeType;

COMPONENT(ResourcesSimpleDialog)

void Dialog::fields(engine::Fields& f) {
    f("title_", title_);
    f("desc_", desc_);
    f("btnBasePositive_", btnBasePositive_);
    f("btnBaseNegative_", btnBaseNegative_);
    f("btnBaseNeutral_", btnBaseNeutral_);
    f("btnBaseCustom_", btnBaseCustom_, 3);
    f("minWindowSize_", minWindowSize_);
    f("bodyPadding_", bodyPadding_);
    f("noTitleWindowTopPadding_", noTitleWindowTopPadding_);
    f("btn2btnMargin_", btn2btnMargin_);
    f("btn2windowEdgeMargin_", btn2windowEdgeMargin_);
    f("withTitleObjList_", withTitleObjList_);
    f("noTitleObjList_", noTitleObjList_);
    f("seNameBtnYes_", seNameBtnYes_);
    f("seNameBtnNo_", seNameBtnNo_);
    f("seNameBtnCancel_", seNameBtnCancel_);
}

std::string Dialog::getMessageStr(const std::string& key) {
    return Singleton<PregameMessageTableAccessor>::Instance()->getMessage(key);
}

// --- opening one

engine::Stream<engine::Unit> Dialog::tell(RectTransform* parent, const Title& title, const std::string& desc,
                                          bool isEnableBack) {
    return RxEx::makeFromCB([=, parent = engine::Ref<RectTransform>(parent)](std::function<void()> closed) {
        auto close = [closed](Dialog*) { return closed(), true; };
        createOk(parent, title, desc, false, close, isEnableBack ? Callback(close) : nullptr);
    });
}

void Dialog::createOk(RectTransform* parent, const Title& title, const std::string& desc, bool showBgCurtain,
                      Callback okBtnCallback, Callback backButtonCallback) {
    auto buttons = [=](Dialog* d) {
        return Buttons{{getMessageStr("PREGAME_DIALOG_OK"), okBtnCallback, Shape::Positive, true, d->seNameBtnYes_}};
    };
    create(parent, title, desc, showBgCurtain, GetButtons(buttons), std::move(backButtonCallback));
}

void Dialog::createOkCancel(RectTransform* parent, const Title& title, const std::string& desc, bool showBgCurtain,
                            Callback okBtnCallback, Callback cancelBtnCallback, Callback backButtonCallback) {
    auto buttons = [=](Dialog* d) {
        return Buttons{
            {getMessageStr("PREGAME_DIALOG_CANCEL"), cancelBtnCallback, Shape::Negative, true, d->seNameBtnNo_},
            {getMessageStr("PREGAME_DIALOG_OK"), okBtnCallback, Shape::Positive, true, d->seNameBtnYes_}};
    };
    create(parent, title, desc, showBgCurtain, GetButtons(buttons), std::move(backButtonCallback));
}

void Dialog::createYesNo(RectTransform* parent, const Title& title, const std::string& desc, bool showBgCurtain,
                         Callback yesBtnCallback, Callback noBtnCallback, Callback backButtonCallback) {
    auto buttons = [=](Dialog* d) {
        return Buttons{{getMessageStr("PREGAME_DIALOG_NO"), noBtnCallback, Shape::Negative, true, d->seNameBtnNo_},
                       {getMessageStr("PREGAME_DIALOG_YES"), yesBtnCallback, Shape::Positive, true, d->seNameBtnYes_}};
    };
    create(parent, title, desc, showBgCurtain, GetButtons(buttons), std::move(backButtonCallback));
}

void Dialog::createYesNoCancel(RectTransform* parent, const Title& title, const std::string& desc, bool showBgCurtain,
                               Callback yesBtnCallback, Callback noBtnCallback, Callback cancelBtnCallback,
                               Callback backButtonCallback) {
    auto buttons = [=](Dialog* d) {
        return Buttons{
            {getMessageStr("PREGAME_DIALOG_CANCEL"), cancelBtnCallback, Shape::Neutral, true, d->seNameBtnCancel_},
            {getMessageStr("PREGAME_DIALOG_NO"), noBtnCallback, Shape::Negative, true, d->seNameBtnNo_},
            {getMessageStr("PREGAME_DIALOG_YES"), yesBtnCallback, Shape::Positive, true, d->seNameBtnYes_}};
    };
    create(parent, title, desc, showBgCurtain, GetButtons(buttons), std::move(backButtonCallback));
}

void Dialog::create(RectTransform* parent, const Title& title, const std::string& desc, bool showBgCurtain,
                    Buttons buttons, Callback backButtonCallback) {
    auto fixed = [buttons = std::move(buttons)](Dialog*) { return buttons; };
    create(parent, title, desc, showBgCurtain, GetButtons(fixed), std::move(backButtonCallback));
}

void Dialog::create(RectTransform* parent, const Title& title, const std::string& desc, bool showBgCurtain,
                    GetButtons getBtns, Callback onBackBtn) {
    ResourcesSimpleWindow::Callback back;
    if (onBackBtn)
        back = [onBackBtn](ResourcesSimpleWindow* window) {
            if (onBackBtn(static_cast<Dialog*>(window->Body()))) window->close(false, nullptr, true);
        };
    ResourcesSimpleWindow::create(parent, "Common/ResourcesSimpleDialog", {100, 100}, back, true, showBgCurtain,
                                  [=](BodyBase* body) { static_cast<Dialog*>(body)->setup(title, desc, getBtns); });
}

// --- filling it

void Dialog::setup(const Title& title, const std::string& desc, const GetButtons& getBtns) {
    const Buttons buttons = getBtns(this);
    const Vector2 size = measure(title, desc);
    setWindowSize({std::max(size.x, makeButtons(buttons)), size.y});
}

Vector2 Dialog::measure(const Title& title, const std::string& desc) {
    Vector2 size = minWindowSize_;
    if (title_) {
        title_->setText(title.value_or(""));
        size.x = std::max(size.x, title_->calcPreferredSize().x + bodyPadding_.x);
    }
    for (auto& decoration : title ? noTitleObjList_ : withTitleObjList_) engine::destroy(decoration);
    if (!desc_) return size;

    desc_->setText(desc);
    const Vector2 wanted = desc_->calcPreferredSize();
    RectTransform& rect = *desc_->rectTransform();
    rect.setSize({wanted.x / rect.localScale().x, wanted.y / rect.localScale().y});
    size = {std::max(size.x, wanted.x + bodyPadding_.x), std::max(size.y, wanted.y + bodyPadding_.y)};
    if (!title) {
        rect.setAnchoredPosition(rect.anchoredPosition() + Vector2(0, noTitleWindowTopPadding_ / 2));
        size.y -= noTitleWindowTopPadding_;
    }
    return size;
}

engine::Ref<UI::UIButtonEx> Dialog::base(Shape shape) const {
    switch (shape) {
    case Shape::Positive: return btnBasePositive_;
    case Shape::Negative: return btnBaseNegative_;
    case Shape::Neutral: return btnBaseNeutral_;
    case Shape::Custom1:
    case Shape::Custom2:
    case Shape::Custom3: return btnBaseCustom_.at(size_t(shape) - size_t(Shape::Custom1));
    }
    throw Diagnostics::SystemError();
}

float Dialog::makeButtons(const Buttons& buttons) {
    const float step = btnBasePositive_->rectTransform()->size().x + btn2btnMargin_;
    float x = -float(buttons.size() - 1) * step / 2;
    for (const ButtonInfo& info : buttons) {
        auto source = base(info.Shape);
        auto* button = engine::instantiate(source, btnBasePositive_->transform()->parent());
        const engine::Vector3 place = source->transform()->localPosition();
        button->transform()->setLocalPosition({x, place.y, place.z});
        button->onClick.add([this, info] {
            if (info.callback(this)) close(nullptr, false);
            ResourcesSound::playSe(info.TappedSEName);
        });
        if (auto* label = button->getInChildren<engine::Text>(true)) label->setText(info.Name);
        x += step;
    }
    for (auto& each : {btnBasePositive_, btnBaseNegative_, btnBaseNeutral_})
        if (each) engine::destroy(each->object());
    for (auto& each : btnBaseCustom_)
        if (each) engine::destroy(each->object());
    return btn2windowEdgeMargin_ + float(buttons.size()) * step;
}

}
