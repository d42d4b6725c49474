#pragma once
#include "ui/windows/SimpleWindow.h"

namespace Common::UI {
class InputBox;
}
namespace UI {
class UITextEx;
}

// Where the player types her name or a comment.
namespace Pages::Frame::HomeTop::CfgMenu::TextEntry {

class Body : public Sub::UI::SimpleWindow::BodyBase {
public:
    enum class Mode { Name, Comment };
    using Submit = std::function<void(const std::string& text)>; // when the window has closed

    static void create(Mode mode, const std::string& text, Submit onSubmit);
    // The first name: she can't leave without one.
    static void createForTutorial(engine::RectTransform* parent, Mode mode, const std::string& text, Submit onSubmit);

    static bool isBlank(const std::string& text); // wide blanks, too

    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    using BodyBase::setup;
    void setup(Mode mode, const std::string& text, const Submit& submitAction, bool useCancel, bool isTutorial);

    engine::Ref<::UI::UITextEx> title_, previewText_, caution_;
    engine::Ref<Common::UI::InputBox> entry_;
    engine::Ref<::UI::UIButtonEx> submitBtn_, cancelBtn_;
    engine::Ref<engine::RectTransform> window_;
    int nameFontSize_ = 36, CommentFontSize_ = 24;
    bool isFocused_ = false;
};

}
