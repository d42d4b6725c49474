#pragma once
#include "ui/pages/SubPage.h"
#include "ui/windows/SimpleWindow.h"

namespace TexClusterForImage {
class ImageWithTexCluster;
}
namespace UI {
class UIButtonEx;
namespace NumericText {
class CountUpFx;
}
}
namespace engine {
class Animator;
}

namespace Pages::Frame::StageResult::SubPages {

class Player;
class UnitPair;

namespace Multi {

namespace PlayerList {
class ScrollHolder;
}

// What a battle with others was worth: to the player's own character, and in points to all.
class Main : public Common::PageLayout::SubPageBaseT<Main> {
public:
    struct StaticParameters : StaticParametersBase {
        std::string PrefabName() const override { return "StageResultSubPageMulti"; }
        std::string Title() const override { return nmlTitle("QUE_URES"); }
    };
    static constexpr float WAIT_SEC = 1, FADE_IN_SEC = 1.5f;

    void setup(std::function<void()> action); // which leads on
    void onExit();                            // closes what is open
    void fields(engine::Fields& f) override;

protected:
    bool onTappedBackBtnCore() override { return false; }

private:
    struct Score {
        engine::Ref<::UI::NumericText::CountUpFx> score;
        engine::Ref<::UI::UIButtonEx> detailButton;
        void fields(engine::Fields& f);
    };
    void showOthers(int own);
    void showOwn(int own);
    engine::Stream<engine::Unit> scoreUp(int64_t score);
    void openDetail();
    void onClose();

    engine::Ref<PlayerList::ScrollHolder> list_;
    Score score_;
    engine::Ref<UnitPair> unitPairTemplate_;
    engine::Ref<engine::RectTransform> unitRoot_;
    engine::Ref<Player> player_;
    engine::Ref<TexClusterForImage::ImageWithTexCluster> title_; // may be missing
    engine::Ref<::UI::UIButtonEx> nextButton_;
    engine::Ref<engine::Animator> ptUpAnim_; // may be missing
    engine::Ref<engine::Object> lost_;       // may be missing
    engine::Ref<engine::RectTransform> windowRoot_;

    engine::Ref<UnitPair> unitPair_;
    std::function<void()> onClickDialog_;
    bool isContribute_ = false, isClickClose_ = false;
    engine::Ref<Sub::UI::SimpleWindow::SimpleWindow> contWin_, scoreWin_;
};

}

}
