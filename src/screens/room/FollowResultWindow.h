/*
 * Declares the body of the window that confirms a new follow; create() builds the window and
 * passes the name and closing action on to setup().
 */
#pragma once
#include "ui/windows/SimpleWindow.h"

namespace UI {
class UITextEx;
}

namespace Common::FollowWin {

// Tells whom the player follows now.
class FollowResultWindow : public Sub::UI::SimpleWindow::BodyBase {
public:
    using Action = std::function<void()>; // as it closes
    // An empty closeAction is allowed; the window then just closes.
    static Sub::UI::SimpleWindow::SimpleWindow* create(engine::RectTransform* parent, const std::string& name,
                                                       Action closeAction);
    using BodyBase::setup;
    void setup(const std::string& name, const Action& closeAction);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::UITextEx> name_;
    engine::Ref<::UI::UIButtonEx> okButton_;
};

}
