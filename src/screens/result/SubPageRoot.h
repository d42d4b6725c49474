#pragma once
#include "engine/Routine.h"
#include "ui/pages/SubPageRoot.h"

namespace UI::NumericText {
class Root;
}

namespace Pages::Frame::StageResult {

// First what the battle was worth, then what it brought. After that the section's last scene is played, and the player
// is back where she came from.
class SubPageRoot : public Common::PageLayout::SubPageRootBase {
public:
    enum class FirstPageType { SingleResult, MultiResult, RewardResult };

    void setup(PageBase& parentPage, FirstPageType firstSubPageType, TexManager* texManager);
    void showSingle();
    void showMulti();
    void showReward();

    std::function<void()> BackFirstPageProcess() override { return nullptr; }
    BackProcesses BackSubPageProcesses() override;
    void fields(engine::Fields& f) override;

private:
    engine::Routine timeLimit(float sec);
    void leave();
    engine::Routine exit();
    engine::Routine fading();
    void trans();

    engine::Ref<engine::Object> timeLimitBase_; // of those who wait for each other
    engine::Ref<::UI::NumericText::Root> timeLimit_;
    std::function<void()> onExit_; // of the present sub page
    bool isLeaving_ = false;
};

}
