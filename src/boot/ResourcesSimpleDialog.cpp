/*
 * Builds message boxes from a title, a text and either ready-made buttons or the caller's own
 * list. The ways to open one meet in the create() that takes GetButtons, which opens a
 * ResourcesSimpleWindow. Once the body has loaded, setup() asks for the buttons, lays out text and
 * buttons and fits the window to them. The callback of a button or of the back key decides by its
 * answer whether the dialog closes.
 */
#include "boot/ResourcesSimpleDialog.h"
#include "boot/ResourcesSound.h"
#include "core/RxEx.h"
#include "core/Singleton.h"
#include "tables/PregameMessageTableAccessor.h"
#include "ui/controls/UIButtonEx.h"

namespace Title {

using engine::RectTransform;
using Dialog = ResourcesSimpleDialog;
using Shape = Dialog::ButtonInfo::ShapeType;

COMPONENT(ResourcesSimpleDialog)

void Dialog::fields(engine::Fields& f) {
    parts_.fields(f);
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
    // Holds the parent by reference instead of the bare pointer, as the dialog is made only when
    // the stream calls this.
    return RxEx::makeFromCB([=, parent = engine::Ref<RectTransform>(parent)](std::function<void()> closed) {
        // Serves both the button and back: it reports and answers true, so the dialog goes. It
        // runs at the tap, before the fade out is over.
        auto close = [closed](Dialog*) { return closed(), true; };
        createOk(parent, title, desc, false, close, isEnableBack ? Callback(close) : nullptr);
    });
}

void Dialog::createOk(RectTransform* parent, const Title& title, const std::string& desc, bool showBgCurtain,
                      Callback okBtnCallback, Callback backButtonCallback) {
    // The list is made from the loaded dialog, because the sound names are fields of it and aren't
    // there before.
    auto buttons = [=](Dialog* d) {
        return Buttons{{getMessageStr("PREGAME_DIALOG_OK"), okBtnCallback, Shape::Positive, true, d->seNameBtnYes_}};
    };
    create(parent, title, desc, showBgCurtain, GetButtons(buttons), std::move(backButtonCallback));
}

void Dialog::createOkCancel(RectTransform* parent, const Title& title, const std::string& desc, bool showBgCurtain,
                            Callback okBtnCallback, Callback cancelBtnCallback, Callback backButtonCallback) {
    // Cancel takes the negative shape and sound here. In createYesNoCancel() No has those, and
    // Cancel is neutral with a sound of its own.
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
    // Gives the same list whatever the dialog, so that both overloads share one path.
    auto fixed = [buttons = std::move(buttons)](Dialog*) { return buttons; };
    create(parent, title, desc, showBgCurtain, GetButtons(fixed), std::move(backButtonCallback));
}

void Dialog::create(RectTransform* parent, const Title& title, const std::string& desc, bool showBgCurtain,
                    GetButtons getBtns, Callback onBackBtn) {
    // Stays empty without onBackBtn, and the window then ignores back.
    ResourcesSimpleWindow::Callback back;
    if (onBackBtn)
        back = [onBackBtn](ResourcesSimpleWindow* window) {
            // An answer of false keeps the dialog open.
            if (onBackBtn(static_cast<Dialog*>(window->Body()))) window->close(false, nullptr, true);
        };
    // The size of 100 by 100 holds only until setup() has measured the content.
    ResourcesSimpleWindow::create(parent, "Common/ResourcesSimpleDialog", {100, 100}, back, true, showBgCurtain,
                                  [=](BodyBase* body) { static_cast<Dialog*>(body)->setup(title, desc, getBtns); });
}

// --- filling it

void Dialog::setup(const Title& title, const std::string& desc, const GetButtons& getBtns) {
    // Asked for first, as the number of buttons decides whether the confirm key gets one.
    const Buttons buttons = getBtns(this);
    const engine::Vector2 size = parts_.measure(title, desc);
    const auto made = [this, isMessage = buttons.size() == 1](UI::UIButtonEx& button, const ButtonInfo& info) {
        // The info is copied into the handler, because the list ends with setup(). Its callback is
        // called untested, so each button needs one.
        button.onClick.add([this, info] {
            // The window's closing sound is off, as the button plays its own next.
            if (info.callback(this)) close(nullptr, false);
            ResourcesSound::playSe(info.TappedSEName);
        });
        if (isMessage) confirmBy(&button);
    };
    const float width = parts_.makeButtons<ButtonInfo>(buttons, made);
    // The wider of text and button row wins: a text 400 wide over buttons 520 wide gives 520. The
    // height is the one measured for the text.
    setWindowSize({std::max(size.x, width), size.y});
}

}
