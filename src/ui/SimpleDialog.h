#pragma once
#include "ui/SimpleWindow.h"

namespace UI {
class UITextEx;
}

namespace Sub::UI::SimpleWindow {

// The message box of the game: a title, a text and a row of buttons. A callback that answers true closes the dialog.
//
//     if (!co_await SimpleDialog::ask(Configs::getMessageStr("SHOP_MSG_BUY"))) co_return;
class SimpleDialog : public BodyBase {
public:
    using Callback = std::function<bool(SimpleDialog* dialog)>;

    struct ButtonInfo {
        enum class ShapeType { Positive, Negative, Neutral, Custom1, Custom2, Custom3 };
        std::string Name;
        Callback callback;
        ShapeType Shape = ShapeType::Positive;
        bool ChangeTappedSE = false;
        std::string TappedSEName = {};
    };
    using Buttons = std::vector<ButtonInfo>; // from left to right
    using GetButtons = std::function<Buttons(SimpleDialog* dialog)>;

    // Yes or no. It also ends with no when the dialog is left by the back key, or goes with its page. Without a parent
    // it opens over the present page.
    static engine::Stream<bool> ask(const std::string& text, const std::string& title = "",
                                    engine::RectTransform* parent = nullptr);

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
    engine::Vector2 measure(const std::string& title, const std::string& desc);
    float makeButtons(const Buttons& buttons); // gives the width of the row
    const engine::Ref<::UI::UIButtonEx>& base(ButtonInfo::ShapeType shape) const;

    engine::Ref<engine::RectTransform> sizeRoot_;
    engine::Ref<::UI::UITextEx> title_, desc_;
    engine::Ref<::UI::UIButtonEx> btnBasePositive_, btnBaseNegative_, btnBaseNeutral_;
    std::vector<engine::Ref<::UI::UIButtonEx>> btnBaseCustom_;
    engine::Vector2 minWindowSize_{300, 200}, bodyPadding_{166, 201};
    float noTitleWindowTopPadding_ = 45, btn2btnMargin_ = 22, btn2windowEdgeMargin_ = 90;
    std::vector<engine::Ref<engine::Object>> withTitleObjList_, noTitleObjList_;
    std::string seNameBtnYes_ = "system_dialog_push_yes", seNameBtnNo_ = "system_dialog_push_no",
                seNameBtnCancel_ = "system_dialog_push_cancel";
};

}
