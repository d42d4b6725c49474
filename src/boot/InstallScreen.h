#pragma once
#include "core/ComponentEx.h"
#include "core/FSMBase.h"

class EffectObject;
class InstallInputModule;
class InstallMessageText;
namespace engine {
class Image;
}
namespace InputSystem {
class SystemButtonListener;
}
namespace UI {
class GaugeBar;
namespace NumericText {
class Root;
}
}

// What the player sees while the game is installed: how far it is, pages that turn by themselves or by a finger, each
// with a line of text, and the dialogs of the installation.
class InstallScreen : public ComponentEx {
public:
    // One page.
    struct InfoUnit {
        engine::Ref<EffectObject> resumeObj; // comes with animation 0 or 2, and goes with 3 or 1
        std::string messageKey;
        std::string comment; // the message itself

        void fields(engine::Fields& f);
    };

    float Percentage() const { return value_; }
    void Percentage(float percentage) { value_ = percentage; }
    float ShowValue() const { return showValue_; } // the percentage on display, which follows
    int FileCount() const { return fileValue_; }
    void FileCount(int count) { fileValue_ = count; }
    void setupFileCounter(int allCount, int startCount); // none at all: no counter

    void forceStart(); // the installation runs: no dialog counts any more, and the pages begin
    engine::Stream<engine::Unit> loadResume();

    // Each opens a dialog when somebody subscribes, and ends with the answer.
    engine::Stream<bool> openDialogAsync() { return openYesNoDialogAsync(""); }
    engine::Stream<bool> openYesNoDialogAsync(const std::string& title);
    engine::Stream<int> openSelectDialogAsync(const std::vector<int64_t>& sizes); // -1: closed without a choice
    engine::Stream<engine::Unit> openWaitTapDialogAsync(const std::string& text); // without a text: it is complete
    void closeDialog();

    void created() override;
    void started() override;
    void eachUpdate() override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    static constexpr float VALUE_HALF_LIFE = 0.05f;
    static constexpr int SIGNAL_NEXT = 20, SIGNAL_PREV = 21;
    using Fsm = StateMachineBase::FSMBase;

    engine::Routine playMusic();
    engine::Subscription closesDialog();
    void dialogFunc(bool isYes);
    void selectDialogFunc(int choice);

    int onStart(int signal);
    int onAnim(int signal);
    int onMessage(int signal);
    void advance();
    void retreat();
    int change(int current, int exitAnimation, int next, int entranceAnimation);
    InfoUnit* page(int index);

    engine::Ref<UI::GaugeBar> bar_;
    engine::Ref<UI::NumericText::Root> perView_, fileView_, fileAllView_;
    engine::Ref<engine::Object> fileViewSlash_;
    engine::Ref<InstallInputModule> input_;
    engine::Ref<InstallMessageText> msgText_;
    std::vector<InfoUnit> infoes_;
    float msgInterval_ = 1, msgShowTime_ = 2; // seconds
    float nextAnimDelay_ = 0.5f, nextAnimMinInterval_ = 0.7f, autoAdvanceTime_ = 15;
    engine::Ref<InputSystem::SystemButtonListener> sysBtnListener_;
    std::vector<engine::Ref<engine::Image>> resumeSprites_;
    engine::Ref<engine::RectTransform> dialogParent_;

    bool isRunning_ = false;
    float value_ = 0, showValue_ = 0;
    int index_ = -1;
    float timeCnt_ = 0, animTimeCnt_ = 0; // in the present state, and since the last turn
    bool msgFlag_ = false;                // the page has come
    int fileValue_ = 0, fileLimit_ = 0;
    std::string backSnackMsg_;
    std::function<void(bool)> dialogCallback_;
    std::function<void(int)> selectDialogCallback_;
    std::function<void()> dialogClose_;
    Fsm state_;
};
