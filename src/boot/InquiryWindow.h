#pragma once
#include "boot/ResourcesSimpleWindow.h"

namespace Common::UI {
class InputBox;
}
namespace engine {
class Button;
}
namespace UI {
class UITextEx;
}

namespace Title {

// Asks for a few facts, and writes them into a mail to the support.
class InquiryWindow : public ResourcesSimpleWindow::BodyBase {
public:
    static void create(engine::RectTransform* parent, std::function<void()> closeCallback);
    using BodyBase::setup;
    void setup(engine::RectTransform* parent, std::function<void()> closeCallback);
    bool isCorrectInput() const;
    std::string getErrorMessage() const; // of the first fact that is missing
    void activateMailer() const;

    void fields(engine::Fields& f) override;

private:
    void decide();

    engine::Ref<Common::UI::InputBox> name_, lv_, year_, month_, gameStart_, login_, useMobile_;
    engine::Ref<engine::Button> decideBtn_, closeBtn_;
    engine::Ref<engine::RectTransform> parent_;
    std::function<void()> closeCallback_;
    std::string errorTitle_;
};

// The same for an account that was lost. No screen leads here.
class InquiryRestoreWindow : public ResourcesSimpleWindow::BodyBase {
public:
    static void create(engine::RectTransform* parent, std::function<void()> closeCallback);
    using BodyBase::setup;
    void setup(engine::RectTransform* parent, std::function<void()> closeCallback);
    void activateMailer() const;

    void fields(engine::Fields& f) override;

private:
    void fitFreeInput(const std::string& text);

    engine::Ref<Common::UI::InputBox> lastLogin_, name_, progress_, free_;
    engine::Ref<engine::Button> decideBtn_, closeBtn_;
    engine::Ref<UI::UITextEx> freeInputText_;
    engine::Ref<engine::RectTransform> freeInputBtn_;
    engine::Ref<engine::RectTransform> parent_;
    std::function<void()> closeCallback_;
    engine::Vector2 defFreeSize_;
};

}
