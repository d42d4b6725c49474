#pragma once
#include "boot/ResourcesSimpleWindow.h"

namespace engine {
class Button;
class Text;
class Toggle;
}

namespace Title {

// Asks the player to agree to the terms of use, before there is an account.
class TermsWindow : public ResourcesSimpleWindow::BodyBase {
public:
    using Callback = std::function<void(bool isAgreed)>;
    static void create(engine::RectTransform* parent, Callback callback);
    using BodyBase::setup;
    void setup(engine::RectTransform* parent, Callback callback);

    void fields(engine::Fields& f) override;

private:
    void openPage(const char* pathKey);
    void agree();

    engine::Ref<engine::Text> termsDate_;
    engine::Ref<engine::Toggle> toggle_, zavToggle_; // the second only where there are terms for linked accounts
    engine::Ref<engine::Button> webViewBtn_, zavWebViewBtn_, agreeBtn_;

    engine::Ref<engine::RectTransform> parent_;
    Callback callback_;
    std::string termsWarning_, termsWarningTitle_;
};

}
