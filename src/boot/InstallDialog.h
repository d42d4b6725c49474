#pragma once
#include "boot/ResourcesSimpleWindow.h"

namespace UI {
class ResourcesUITextAutoMsgLoader;
class UIButtonEx;
class UITextEx;
}

// Asks whether to download.
class InstallDialog : public Title::ResourcesSimpleWindow::BodyBase {
public:
    using Callback = std::function<void(bool isYes)>;

    // Gives what closes it without an answer. Without a title it has its own.
    static std::function<void()> create(engine::RectTransform* parent, Callback callback, const std::string& title);

    using BodyBase::setup;
    void setup(const Callback& callback);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<UI::UIButtonEx> yesBtn_, noBtn_;
    engine::Ref<UI::ResourcesUITextAutoMsgLoader> title_;
    engine::Ref<UI::UITextEx> titleText_;
};
