/*
 * Builds message boxes from a template that holds a button for each shape. The makers for fixed
 * sets of buttons all end in one create, which opens a window and lets setup fill its body. There
 * the button list is made first, then the texts are measured, then the buttons are placed, and the
 * larger width wins. Button and back callbacks decide by their result whether the dialog closes,
 * and ask turns those answers into a stream.
 */
#include "ui/SimpleDialog.h"
#include "app/Configs.h"
#include "core/Diagnostics.h"
#include "engine/Random.h"
#include "ui/UIButtonEx.h"
#include "ui/UITextEx.h"
#include "ui/pages/FramePageController.h"

namespace Sub::UI::SimpleWindow {

using engine::RectTransform;
using engine::Vector2;
using Shape = SimpleDialog::ButtonInfo::ShapeType;

COMPONENT(SimpleDialog)

void SimpleDialog::fields(engine::Fields& f) {
    f("sizeRoot_", sizeRoot_);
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

// --- opening one

engine::Stream<bool> SimpleDialog::ask(const std::string& text, const std::string& title, RectTransform* parent) {
    // Nothing opens until somebody subscribes. The parent is held as a Ref, because the
    // subscription may come later than this call.
    return engine::Stream<bool>::create([text, title, parent = engine::Ref<RectTransform>(parent)](auto observer) {
        // Makes the callback for one answer. It yields before it returns true, so the answer is
        // out before the dialog begins to close.
        auto answer = [observer](bool isYes) {
            return [observer, isYes](SimpleDialog*) {
                observer.yield(isYes);
                return true;
            };
        };
        const engine::Ref<SimpleWindow> window =
            createYesNo(parent ? parent.get() : Pages::FramePageController::WindowRoot(), title, text, answer(true),
                        answer(false), answer(false));
        // Covers a window that goes away without a press, for instance with its page. After a
        // press this "no" comes behind the real answer.
        auto gone = engine::onDestroyed(*window).subscribe([observer](auto) { observer.yield(false); });
        return engine::Subscription::onDispose([window, gone]() mutable {
            // Stops listening first, or closing the window here would send a "no" to an observer
            // that has left. The window may be gone already, hence the check.
            gone.dispose();
            if (window) window->close(false, nullptr, false);
        });
    });
}

// The label is a message key that is looked up when the buttons are built. The `true` makes the
// button take the given sound instead of its own.
static SimpleDialog::ButtonInfo preset(const char* label, SimpleDialog::Callback callback, Shape shape,
                                       const std::string& sound) {
    return {Configs::getMessageStr(label), std::move(callback), shape, true, sound};
}

SimpleWindow* SimpleDialog::createOk(RectTransform* parent, const std::string& title, const std::string& desc,
                                     Callback okBtnCallback, Callback backButtonCallback, int layerIdx) {
    // A function and not a list, because the sound names are fields of a dialog that does not
    // exist yet. The callbacks are copied into it.
    auto buttons = [=](SimpleDialog* d) {
        return Buttons{preset("SYSTEM_MSG_DIALOG_OK", okBtnCallback, Shape::Positive, d->seNameBtnYes_)};
    };
    return create(parent, title, desc, GetButtons(buttons), std::move(backButtonCallback), layerIdx);
}

SimpleWindow* SimpleDialog::createOkCancel(RectTransform* parent, const std::string& title, const std::string& desc,
                                           Callback okBtnCallback, Callback cancelBtnCallback,
                                           Callback backButtonCallback, int layerIdx) {
    // The order is the order on the screen: cancel stands left, OK right.
    auto buttons = [=](SimpleDialog* d) {
        return Buttons{preset("SYSTEM_MSG_DIALOG_CANCEL", cancelBtnCallback, Shape::Negative, d->seNameBtnNo_),
                       preset("SYSTEM_MSG_DIALOG_OK", okBtnCallback, Shape::Positive, d->seNameBtnYes_)};
    };
    return create(parent, title, desc, GetButtons(buttons), std::move(backButtonCallback), layerIdx);
}

SimpleWindow* SimpleDialog::createYesNo(RectTransform* parent, const std::string& title, const std::string& desc,
                                        Callback yesBtnCallback, Callback noBtnCallback, Callback backButtonCallback,
                                        int layerIdx) {
    auto buttons = [=](SimpleDialog* d) {
        return Buttons{preset("SYSTEM_MSG_DIALOG_NO", noBtnCallback, Shape::Negative, d->seNameBtnNo_),
                       preset("SYSTEM_MSG_DIALOG_YES", yesBtnCallback, Shape::Positive, d->seNameBtnYes_)};
    };
    return create(parent, title, desc, GetButtons(buttons), std::move(backButtonCallback), layerIdx);
}

SimpleWindow* SimpleDialog::createYesNoCancel(RectTransform* parent, const std::string& title, const std::string& desc,
                                              Callback yesBtnCallback, Callback noBtnCallback,
                                              Callback cancelBtnCallback, Callback backButtonCallback, int layerIdx) {
    auto buttons = [=](SimpleDialog* d) {
        return Buttons{preset("SYSTEM_MSG_DIALOG_CANCEL", cancelBtnCallback, Shape::Neutral, d->seNameBtnCancel_),
                       preset("SYSTEM_MSG_DIALOG_NO", noBtnCallback, Shape::Negative, d->seNameBtnNo_),
                       preset("SYSTEM_MSG_DIALOG_YES", yesBtnCallback, Shape::Positive, d->seNameBtnYes_)};
    };
    return create(parent, title, desc, GetButtons(buttons), std::move(backButtonCallback), layerIdx);
}

SimpleWindow* SimpleDialog::create(RectTransform* parent, const std::string& title, const std::string& desc,
                                   Buttons buttons, Callback backButtonCallback, int layerIdx) {
    // Wraps a ready list for the other create. The dialog that is handed in is not needed.
    auto fixed = [buttons = std::move(buttons)](SimpleDialog*) { return buttons; };
    return create(parent, title, desc, GetButtons(fixed), std::move(backButtonCallback), layerIdx);
}

SimpleWindow* SimpleDialog::create(RectTransform* parent, const std::string& title, const std::string& desc,
                                   GetButtons getBtns, Callback onBackBtn, int layerIdx) {
    WindowOptions options{.showBodyFrame = false, .layerIdx = layerIdx};
    // Fading in and fading out are drawn separately, so the two need not match.
    options.fadeInAnim = FadingObject::FadeInAnim(engine::Random::range(0, 4));
    options.fadeOutAnim = FadingObject::FadeOutAnim(engine::Random::range(0, 4));
    // The option is left unset without a callback, so that the window can tell that back is not
    // handled.
    if (onBackBtn)
        options.backButtonCallback = [onBackBtn](SimpleWindow* window) {
            // The window knows only its body, so the dialog is fetched from there. Without a body,
            // or when the callback answers false, the window stays open.
            auto* dialog = static_cast<SimpleDialog*>(window->Body());
            if (dialog && onBackBtn(dialog)) window->close();
        };
    return SimpleWindow::create<SimpleDialog>(parent, "SimpleDialog", std::move(options), [=](SimpleDialog* dialog) {
        dialog->setup(title, desc, getBtns, layerIdx);
    });
}

// --- filling it

void SimpleDialog::setup(const std::string& title, const std::string& desc, const GetButtons& getBtns, int layerIdx) {
    const Buttons buttons = getBtns(this);
    // A negative layer leaves the object on the one it has.
    if (layerIdx >= 0) SimpleWindow::setLayer(object(), layerIdx);
    const Vector2 size = measure(title, desc);
    sizeRoot_->setSize({std::max(size.x, makeButtons(buttons)), size.y});
}

// Sets the texts and gives the size they need, never narrower than the minimum. With the default
// fields, a text of 200 by 50 under a short title needs 366 by 251. Without a title the height
// becomes 206.
Vector2 SimpleDialog::measure(const std::string& title, const std::string& desc) {
    Vector2 size = minWindowSize_;
    if (title_) {
        title_->setText(title);
        size.x = std::max(size.x, title_->calcPreferredSize().x + bodyPadding_.x);
    }
    // The template holds the decorations of both layouts, and those of the unused one go.
    for (auto& decoration : title.empty() ? withTitleObjList_ : noTitleObjList_) engine::destroy(decoration);
    if (!desc_) return size;

    desc_->setText(desc);
    const Vector2 wanted = desc_->calcPreferredSize();
    RectTransform& rect = *desc_->rectTransform();
    // The rectangle is scaled afterwards, so its size is divided first: 200 wanted at a scale of
    // 0.5 takes a width of 400.
    rect.setSize({wanted.x / rect.localScale().x, wanted.y / rect.localScale().y});
    size = {std::max(size.x, wanted.x + bodyPadding_.x), std::max(size.y, wanted.y + bodyPadding_.y)};
    if (title.empty()) {
        // The box loses the title's padding in height, so the text moves by half of it to stay in
        // place within the body.
        rect.setAnchoredPosition(rect.anchoredPosition() + Vector2(0, noTitleWindowTopPadding_ / 2));
        size.y -= noTitleWindowTopPadding_;
    }
    return size;
}

const engine::Ref<::UI::UIButtonEx>& SimpleDialog::base(Shape shape) const {
    switch (shape) {
    case Shape::Positive: return btnBasePositive_;
    case Shape::Negative: return btnBaseNegative_;
    case Shape::Neutral: return btnBaseNeutral_;
    case Shape::Custom1:
    case Shape::Custom2:
    // Custom2 gives index 1. `at` throws when the template has fewer custom buttons than asked
    // for.
    case Shape::Custom3: return btnBaseCustom_.at(size_t(shape) - size_t(Shape::Custom1));
    }
    throw Diagnostics::SystemError();
}

// Places copies of the templates in a row centred on x = 0. With a step of 222, three buttons
// stand at -222, 0 and 222, and the row asks for 756 with the default edge margin of 90.
float SimpleDialog::makeButtons(const Buttons& buttons) {
    // The positive template sets the step and the parent for all shapes, so it must be there even
    // if no button uses it.
    const float step = btnBasePositive_->rectTransform()->size().x + btn2btnMargin_;
    float x = -(float(buttons.size()) - 1) * step / 2;
    for (const ButtonInfo& info : buttons) {
        const auto& source = base(info.Shape);
        auto* button = engine::instantiate(source, btnBasePositive_->transform()->parent());
        // Only x is worked out. Height and depth come from the button's own template.
        const engine::Vector3 place = source->transform()->localPosition();
        button->transform()->setLocalPosition({x, place.y, place.z});
        button->onClick.add([this, callback = info.callback] {
            // The callback may destroy the dialog, so the Ref is asked again before closing.
            const engine::Ref<SimpleDialog> self = this;
            if (callback(this) && self) close(nullptr, false);
        });
        if (auto* label = button->getInChildren<engine::Text>(true)) label->setText(info.Name);
        if (info.ChangeTappedSE) button->setTappedSE(info.TappedSEName);
        x += step;
    }
    // Only now, as several buttons may be copied from one template.
    for (auto& each : {btnBasePositive_, btnBaseNegative_, btnBaseNeutral_})
        if (each) engine::destroy(each->object());
    for (auto& each : btnBaseCustom_)
        if (each) engine::destroy(each->object());
    return btn2windowEdgeMargin_ + float(buttons.size()) * step;
}

}
