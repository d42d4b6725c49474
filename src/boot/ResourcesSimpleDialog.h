#pragma once
#include "boot/ResourcesSimpleWindow.h"
#include "ui/windows/DialogParts.h"

namespace Title {

// The message box of the scenes before the game: a title, a text and a row of buttons. A callback that answers true
// closes the dialog. Return closes a message; what is asked here mostly can't be undone, and wants a click.
class ResourcesSimpleDialog : public ResourcesSimpleWindow::BodyBase {
public:
    using Callback = std::function<bool(ResourcesSimpleDialog* dialog)>;
    using Title = std::optional<std::string>; // none: the layout without one

    struct ButtonInfo {
        using ShapeType = UI::DialogParts::ShapeType;
        std::string Name;
        Callback callback;
        ShapeType Shape = ShapeType::Positive;
        bool ChangeTappedSE = true;
        std::string TappedSEName;
    };
    using Buttons = std::vector<ButtonInfo>; // from left to right
    using GetButtons = std::function<Buttons(ResourcesSimpleDialog* dialog)>;

    // A text with an OK button: a unit once the player has closed it.
    static engine::Stream<engine::Unit> tell(engine::RectTransform* parent, const Title& title, const std::string& desc,
                                             bool isEnableBack);

    // Without a back callback neither the back key nor a tap beside the dialog does anything.
    static void createOk(engine::RectTransform* parent, const Title& title, const std::string& desc, bool showBgCurtain,
                         Callback okBtnCallback, Callback backButtonCallback);
    static void createOkCancel(engine::RectTransform* parent, const Title& title, const std::string& desc,
                               bool showBgCurtain, Callback okBtnCallback, Callback cancelBtnCallback,
                               Callback backButtonCallback);
    static void createYesNo(engine::RectTransform* parent, const Title& title, const std::string& desc,
                            bool showBgCurtain, Callback yesBtnCallback, Callback noBtnCallback,
                            Callback backButtonCallback);
    static void createYesNoCancel(engine::RectTransform* parent, const Title& title, const std::string& desc,
                                  bool showBgCurtain, Callback yesBtnCallback, Callback noBtnCallback,
                                  Callback cancelBtnCallback, Callback backButtonCallback);
    static void create(engine::RectTransform* parent, const Title& title, const std::string& desc, bool showBgCurtain,
                       GetButtons getBtns, Callback onBackBtn);
    static void create(engine::RectTransform* parent, const Title& title, const std::string& desc, bool showBgCurtain,
                       Buttons buttons, Callback backButtonCallback);

    using BodyBase::setup;
    void setup(const Title& title, const std::string& desc, const GetButtons& getBtns);
    static std::string getMessageStr(const std::string& key); // of the packaged messages

    void fields(engine::Fields& f) override;

private:
    UI::DialogParts parts_;
    std::string seNameBtnYes_ = "positive", seNameBtnNo_ = "negative", seNameBtnCancel_ = "cancel";
};

}
