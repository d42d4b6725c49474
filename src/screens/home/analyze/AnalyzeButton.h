#pragma once
#include "core/ComponentEx.h"
#include "engine/Curve.h"
#include "engine/Stream.h"

namespace UI {
class UIFlipButton;
class UIImageEx;
}

// Opens the analysis, and has a lamp for each of its slots that is done.
namespace Common::AnalyzeButton {

class Body : public ComponentEx {
public:
    std::function<void()> onWindowOpen, onWindowClose;
    std::function<void()> onStateChng; // once for each lamp from the first changed one on

    bool Interactable() const;
    void setInteractable(bool interactable);
    ::UI::UIFlipButton* Button() const { return btn_; }
    bool isTutorial() const; // it is the first time, and there is a cube to analyse

    void created() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::UIFlipButton> btn_;
    std::vector<engine::Ref<::UI::UIImageEx>> lamp_;
    engine::Curve lgtOnSclCrv_{{{0, 0}, {0.15f, 1.3f}, {0.3f, 1}}}; // of a lamp's size since it came on
    std::vector<float> timeCnt_;
    std::vector<bool> isOpenCache_;
};

class Handler : public ComponentEx {
public:
    bool holdsLesson = false; // as long as the page itself has something to tell
    std::function<void()> OnWindowOpen() const;
    void setOnWindowOpen(std::function<void()> action);
    std::function<void()> OnWindowClose() const;
    void setOnWindowClose(std::function<void()> action);
    bool Interactable() const { return body_ ? body_->Interactable() : interactable_; }
    void setInteractable(bool interactable);

    void started() override;
    void fields(engine::Fields& f) override;

private:
    engine::Stream<engine::Unit> untilItsTurn();
    void welcome();

    engine::Ref<Body> prefab_, body_;
    std::function<void()> onWindowOpen_, onWindowClose_;
    bool interactable_ = true;
};

}
