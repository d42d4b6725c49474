#pragma once
#include "ui/windows/DialogParts.h"
#include "ui/windows/SimpleWindow.h"

namespace Sub::UI::SimpleWindow {

// The message box of the game: a title, a text and a row of buttons. A callback that answers true closes the dialog.
//
//     if (!co_await SimpleDialog::ask({getMessageStr("SHOP_MSG_BUY")})) co_return;      in a routine
//     SimpleDialog::onYes(*this, {getMessageStr("SHOP_MSG_BUY")}, [this] { buy(); });  everywhere else
class SimpleDialog : public BodyBase {
public:
    using Callback = std::function<bool(SimpleDialog* dialog)>;

    struct ButtonInfo {
        using ShapeType = ::UI::DialogParts::ShapeType;
        std::string Name;
        Callback callback;
        ShapeType Shape = ShapeType::Positive;
        bool ChangeTappedSE = false;
        std::string TappedSEName = {};
    };
    using Buttons = std::vector<ButtonInfo>; // from left to right
    using GetButtons = std::function<Buttons(SimpleDialog* dialog)>;

    struct Question {
        std::string text, title = {};
        engine::RectTransform* parent = nullptr; // without one it opens over the present page
        bool isOkCancel = false;                 // the names of the buttons
        bool isFinal = false;                    // a yes can't be undone: it wants a click, Return doesn't say it
    };
    // Yes or no. It also ends with no when the dialog is left by the back key, or goes with its page.
    static engine::Stream<bool> ask(const Question& question);
    // Goes on after a yes. The question goes with `owner`.
    static void onYes(engine::Component& owner, const Question& question, std::function<void()> then);

    struct Message {
        std::string text, title = {};
        engine::RectTransform* parent = nullptr; // without one it opens over the present page
        bool mayGoBack = true;                   // else the button alone closes it
    };
    // Opens it. `then` runs when the player closes it, and who awaits it goes on.
    static engine::StreamRun<engine::Unit> tell(const Message& message, std::function<void()> then = {});

    // An empty title gives the layout without one. Without a back callback neither the back key nor a tap beside the
    // dialog does anything.
    static SimpleWindow* createOk(engine::RectTransform* parent, const std::string& title, const std::string& desc,
                                  Callback okBtnCallback, Callback backButtonCallback = nullptr, int layerIdx = -1);
    static SimpleWindow* createOkCancel(engine::RectTransform* parent, const std::string& title,
                                        const std::string& desc, Callback okBtnCallback, Callback cancelBtnCallback,
                                        Callback backButtonCallback = nullptr, int layerIdx = -1);
    static SimpleWindow* createYesNo(engine::RectTransform* parent, const std::string& title, const std::string& desc,
                                     Callback yesBtnCallback, Callback noBtnCallback,
                                     Callback backButtonCallback = nullptr, int layerIdx = -1);
    static SimpleWindow* createYesNoCancel(engine::RectTransform* parent, const std::string& title,
                                           const std::string& desc, Callback yesBtnCallback, Callback noBtnCallback,
                                           Callback cancelBtnCallback, Callback backButtonCallback = nullptr,
                                           int layerIdx = -1);
    static SimpleWindow* create(engine::RectTransform* parent, const std::string& title, const std::string& desc,
                                GetButtons getBtns, Callback onBackBtn = nullptr, int layerIdx = -1);
    static SimpleWindow* create(engine::RectTransform* parent, const std::string& title, const std::string& desc,
                                Buttons buttons, Callback backButtonCallback = nullptr, int layerIdx = -1);

    using BodyBase::setup;
    void setup(const std::string& title, const std::string& desc, const GetButtons& getBtns, int layerIdx);

    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::RectTransform> sizeRoot_;
    ::UI::DialogParts parts_;
    std::string seNameBtnYes_ = "system_dialog_push_yes", seNameBtnNo_ = "system_dialog_push_no",
                seNameBtnCancel_ = "system_dialog_push_cancel";
};

}
