/*
 * Opens a message box as the body of a SimpleWindow and lays out its text and buttons. The
 * functions with fixed button sets pass on a function that makes the buttons, not the buttons
 * themselves, to one create(), which hands it to the window; when the template has come, setup()
 * calls it and connects the clicks. ask() and tell() wrap these in streams, so that an answer or
 * the closing can be awaited.
 */
#include "ui/windows/SimpleDialog.h"
#include "app/Configs.h"
#include "core/RxEx.h"
#include "engine/Random.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/pages/FramePageController.h"

namespace Sub::UI::SimpleWindow {

using engine::RectTransform;
using Shape = SimpleDialog::ButtonInfo::ShapeType;

COMPONENT(SimpleDialog)

void SimpleDialog::fields(engine::Fields& f) {
    f("sizeRoot_", sizeRoot_);
    parts_.fields(f);
    f("seNameBtnYes_", seNameBtnYes_);
    f("seNameBtnNo_", seNameBtnNo_);
    f("seNameBtnCancel_", seNameBtnCancel_);
}

// --- opening one

engine::Stream<bool> SimpleDialog::ask(const Question& question) {
    // The question is copied, as the caller's may be a temporary, and its parent is held as a Ref.
    // If that Ref is empty, the window opens over the present page.
    return engine::Stream<bool>::create(
        [question, parent = engine::Ref<RectTransform>(question.parent)](auto observer) {
            auto answer = [observer](bool isYes) {
                return [observer, isYes](SimpleDialog*) {
                    observer.yield(isYes);
                    // True lets the click handler in setup() close the dialog. If the yield has
                    // already begun that, the second close changes nothing but the closed
                    // callback.
                    return true;
                };
            };
            const auto goBack = [observer](SimpleDialog* dialog) {
                dialog->close(); // with its sound: the end of the stream closes it without one
                observer.yield(false);
                return true;
            };
            // Both functions take the yes callback before the no callback. Called through a
            // pointer they have no default arguments, hence the -1, which leaves the layer as it
            // is.
            const engine::Ref<SimpleWindow> window = (question.isOkCancel ? createOkCancel : createYesNo)(
                parent ? parent.get() : Pages::FramePageController::WindowRoot(), question.title, question.text,
                answer(true), answer(false), goBack, -1);
            if (question.isFinal) window->wantClick();
            auto gone = engine::onDestroyed(*window).subscribe([observer](auto) { observer.yield(false); });
            return engine::Subscription::onDispose([window, gone]() mutable {
                // This goes first, so that closing the window below doesn't yield a no after the
                // answer.
                gone.dispose();
                if (window) window->close(false, nullptr, false);
            });
        });
}

void SimpleDialog::onYes(engine::Component& owner, const Question& question, std::function<void()> then) {
    ask(question).bindTo(owner).subscribe([then = std::move(then)](bool isYes) {
        if (isYes) then();
    });
}

engine::StreamRun<engine::Unit> SimpleDialog::tell(const Message& message, std::function<void()> then) {
    return RxEx::makeFromCB([=](std::function<void()> closed) {
               const auto closes = [=](SimpleDialog*) {
                   if (then) then();
                   closed();
                   return true;
               };
               // Without mayGoBack an empty callback is passed, not one that does nothing:
               // create() then gives the window no back callback, and the button is the player's
               // only way out.
               createOk(message.parent ? message.parent : Pages::FramePageController::WindowRoot(), message.title,
                        message.text, closes, message.mayGoBack ? closes : Callback());
           })
        .run();
}

static SimpleDialog::ButtonInfo preset(const char* label, SimpleDialog::Callback callback, Shape shape,
                                       const std::string& sound) {
    // The true is ChangeTappedSE: the sound replaces the button's own.
    return {Configs::getMessageStr(label), std::move(callback), shape, true, sound};
}

SimpleWindow* SimpleDialog::createOk(RectTransform* parent, const std::string& title, const std::string& desc,
                                     Callback okBtnCallback, Callback backButtonCallback, int layerIdx) {
    // The buttons are made later, since the sound names are fields of the dialog, which exists
    // only after its template has come.
    auto buttons = [=](SimpleDialog* d) {
        return Buttons{preset("SYSTEM_MSG_DIALOG_OK", okBtnCallback, Shape::Positive, d->seNameBtnYes_)};
    };
    return create(parent, title, desc, GetButtons(buttons), std::move(backButtonCallback), layerIdx);
}

SimpleWindow* SimpleDialog::createOkCancel(RectTransform* parent, const std::string& title, const std::string& desc,
                                           Callback okBtnCallback, Callback cancelBtnCallback,
                                           Callback backButtonCallback, int layerIdx) {
    // The row runs against the parameters: Cancel stands on the left, though OK's callback comes
    // first in the call.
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
    // Yes is the only Positive button here, so it is the one that setup() gives to Return.
    auto buttons = [=](SimpleDialog* d) {
        return Buttons{preset("SYSTEM_MSG_DIALOG_CANCEL", cancelBtnCallback, Shape::Neutral, d->seNameBtnCancel_),
                       preset("SYSTEM_MSG_DIALOG_NO", noBtnCallback, Shape::Negative, d->seNameBtnNo_),
                       preset("SYSTEM_MSG_DIALOG_YES", yesBtnCallback, Shape::Positive, d->seNameBtnYes_)};
    };
    return create(parent, title, desc, GetButtons(buttons), std::move(backButtonCallback), layerIdx);
}

SimpleWindow* SimpleDialog::create(RectTransform* parent, const std::string& title, const std::string& desc,
                                   Buttons buttons, Callback backButtonCallback, int layerIdx) {
    auto fixed = [buttons = std::move(buttons)](SimpleDialog*) { return buttons; };
    return create(parent, title, desc, GetButtons(fixed), std::move(backButtonCallback), layerIdx);
}

SimpleWindow* SimpleDialog::create(RectTransform* parent, const std::string& title, const std::string& desc,
                                   GetButtons getBtns, Callback onBackBtn, int layerIdx) {
    // With neither frame nor size the window's body covers the whole parent; the dialog's own
    // measure is that of sizeRoot_, set in setup().
    WindowOptions options{.showBodyFrame = false, .layerIdx = layerIdx};
    options.fadeInAnim = FadingObject::FadeInAnim(engine::Random::range(0, 4));
    options.fadeOutAnim = FadingObject::FadeOutAnim(engine::Random::range(0, 4));
    // Wrapped only if there is one: a wrapper around an empty function would count as a back
    // callback, bring up the close button and throw when called.
    if (onBackBtn)
        options.backButtonCallback = [onBackBtn](SimpleWindow* window) {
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
    // The window got its layer in open(), before this body was there, so the body has to be given
    // it as well.
    if (layerIdx >= 0) SimpleWindow::setLayer(object(), layerIdx);
    const engine::Vector2 size = parts_.measure(title.empty() ? std::nullopt : std::optional(title), desc);
    const float width =
        parts_.makeButtons<ButtonInfo>(buttons, [this](::UI::UIButtonEx& button, const ButtonInfo& info) {
            button.onClick.add([this, callback = info.callback] {
                // The callback may destroy the dialog, and `this` with it. The Ref is tested after
                // the call and is empty in that case.
                const engine::Ref<SimpleDialog> self = this;
                if (callback(this) && self) close(nullptr, false);
            });
            if (info.ChangeTappedSE) button.setTappedSE(info.TappedSEName);
            // With two Positive buttons the last one gets Return.
            if (info.Shape == Shape::Positive) confirmBy(&button);
        });
    // The wider of text and buttons counts: 400 and 520 give 520. The height comes from measure()
    // alone.
    sizeRoot_->setSize({std::max(size.x, width), size.y});
    // The window's body is as large as the parent, so its close button has to move to the panel
    // that the player sees as the dialog.
    Parent()->putCloseButtonOn(*sizeRoot_);
}

}
