#pragma once
#include "battle/EndBattleData.h"
#include "ui/input/FingerInput.h"
#include "ui/pages/SubPage.h"
#include "ui/windows/SimpleWindowList.h"

namespace Common::AnalyzeButton {
class Handler;
}
namespace UI {
class UIFlipButton;
class UIGraphicPointerInsideChecker;
class UITextEx;
}

namespace Pages::Frame::StageResult::SubPages::Reward {

class ChestCovers;
namespace ChestHolder {
class ScrollHolder;
}
namespace CubeHolder {
class ScrollHolder;
}

// What the battle has brought: missions, treasures and cubes. A tap opens all at once. On the way out the player hears
// what is full now, and can follow who has helped.
class Main : public Common::PageLayout::SubPageBaseT<Main> {
public:
    struct StaticParameters : StaticParametersBase {
        std::string PrefabName() const override { return "StageResultSubPageReward"; }
        std::string Title() const override { return ""; }
    };

    void setup(std::function<void()> action); // which leads out
    void onExit();                            // closes the windows that are open
    void fields(engine::Fields& f) override;

protected:
    bool update(float dt) override;
    bool onTappedBackBtnCore() override { return false; }

private:
    using Drops = std::vector<EndBattleData::Drop>;
    struct Mission {
        engine::Ref<engine::Object> off, on, already; // not yet; in this battle; before it
        engine::Ref<::UI::UITextEx> text;
        void fields(engine::Fields& f);
    };
    // Where a part of the page lies without missions, and with them.
    struct Layer {
        engine::Ref<engine::RectTransform> obj;
        bool row2use = true, row3use = true;
        float row2Pos = 0, row2Height = 0, row3Pos = 0, row3Height = 0;
        void setup(bool raw3);
        void fields(engine::Fields& f);
    };
    void showMissions();
    void showDrops(const Drops& dropList);
    void windowSetup(const std::function<void()>& onFinishCallback);
    void noticeCubes();
    void noticeOverflow();
    void offerToFollow();
    void onClick();
    void forceFinish();
    bool isPresented() const;

    engine::Ref<::UI::UIFlipButton> exitButton_;
    engine::Ref<Common::AnalyzeButton::Handler> analyzeBtn_;
    engine::Ref<CubeHolder::ScrollHolder> cubeHolder_;
    engine::Ref<ChestHolder::ScrollHolder> chestHolder_;
    engine::Ref<ChestCovers> chestCover_;
    engine::Ref<::UI::UITextEx> nothing_;                      // stands there where no treasure does
    engine::Ref<::UI::UIGraphicPointerInsideChecker> rootPIC_; // catches the tap that skips
    std::vector<Mission> missions_;
    std::vector<Layer> layer_;
    InputSystem::FingerInput fInput_{false};
    bool isForceFinish_ = false, isGoFinish_ = false, isFinish_ = false;
    Sub::UI::SimpleWindow::SimpleWindowList windowList_;
};

}
