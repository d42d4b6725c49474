#pragma once
#include "core/ComponentEx.h"
#include "core/time/ActionRepeater.h"
#include "ui/covers/FaderBase.h"
#include "ui/input/FingerInput.h"

namespace engine {
class CanvasGroup;
}
namespace InputSystem {
class SystemButtonListener;
}
namespace UI {
class UIFlipButton;
class UIGraphicPointerInsideChecker;
class UITextEx;
}

namespace Title {

// What the player sees of the title: the background, the version, "touch to start", three buttons and their dialogs.
class TitleUI : public ComponentEx {
public:
    using Action = std::function<void()>;

    void setup(Action toNext);
    void start(); // from now on the player can tap
    void end();
    void setBG(engine::Object* backgroundTemplate); // null or no picture: plain grey
    void processTerms(Action agree, Action cancel);
    void askNewAccount(Action begin); // the server doesn't take the one that is stored
    void createNotificationWarning(Action next);
    InputSystem::FingerInput& input() { return input_; }

    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    static constexpr int CYCLE = 100000000; // blinks: for ever
    using Dialog = class ResourcesSimpleDialog;

    void createDummy();
    void dim(); // behind a dialog, where nothing blinks
    void askCacheClear();
    void clearCache();
    void askOptionClear();
    void openAccountMenu();
    void askInquiry();
    void runInquiryMailer() const;

    engine::Ref<engine::RectTransform> bgParent_, dialogRoot_;
    engine::Ref<UI::UITextEx> verLbl_, verShadowLbl_;
    engine::Ref<UI::UIGraphicPointerInsideChecker> nextArea_;
    engine::Ref<engine::CanvasGroup> indicator_, curtain_;
    engine::Ref<engine::Object> indicatorGo_;
    engine::Ref<UI::UIFlipButton> cacheClearBtn_, accountBtn_, inquiryBtn_;
    engine::Ref<InputSystem::SystemButtonListener> sysBtnListener_;

    engine::Ref<engine::RectTransform> bgTrans_;
    Action toNext_;
    InputSystem::FingerInput input_{false};
    std::unique_ptr<Sub::UI::FaderBase> curtainFader_;
    std::unique_ptr<Sub::ActionRepeater> repeater_;
    bool isStart_ = false;
    float deltaTime_ = 0;
    std::function<bool()> closeCache_; // back from a dialog to the title
};

}
