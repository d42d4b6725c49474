#pragma once
#include "core/ComponentEx.h"
#include "ui/input/FingerInput.h"
#include <deque>

namespace engine {
class Animator;
class TextAnimator;
}
namespace Scenario {
class ScenarioPlayerTutorial;
}
namespace TexClusterForImage {
class ImageWithTexCluster;
class ManagerRoot;
}
namespace UI {
class UIGraphicPointerInsideChecker;
class UITextEx;
}

namespace Common::TutorialMask {

// A character says something. Each tap shows her next sentence, the last one ends it; Return and Space do the same.
class Hitokoe : public ComponentEx {
public:
    void setup(TexClusterForImage::ManagerRoot* texMngr, const std::string& iconName,
               const std::vector<std::string>& msgLst, std::function<void()> onClosed);
    void hide();

    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    void showNext();

    engine::Ref<::UI::UITextEx> msgLbl_;
    engine::Ref<TexClusterForImage::ImageWithTexCluster> icon_;
    engine::Ref<engine::Animator> mainAnim_;
    engine::Ref<::UI::UIGraphicPointerInsideChecker> mainPIC_;
    std::deque<std::string> msgLst_; // keys of what comes next
    InputSystem::FingerInput fInput_{false};
    std::function<void()> onClosed_;
    engine::Ref<engine::TextAnimator> msgAnim_;
};

// A hint that is a short story.
class ScHitokoe : public ComponentEx {
public:
    void setup(TexClusterForImage::ManagerRoot* texMngr, const std::string& scriptName, const std::string& scriptLabel,
               std::function<void()> onClosed);
    void hide(); // at once; then nobody is called

    void fields(engine::Fields& f) override;

private:
    engine::Ref<Scenario::ScenarioPlayerTutorial> scenarioPlayer_;
    bool isHidden_ = false;
};

}
