#pragma once
#include "ui/pages/SubPage.h"

namespace engine {
class RectTransform;
}
namespace UI {
class UIButtonEx;
}

namespace Pages::Frame::StageResult::SubPages {

class Player;
class Score;
class UnitPair;

// Actresses' titles that the battle has brought, in a window or in toasts.
void showTitleRewards(TexClusterForImage::ManagerRoot* texManager);

namespace Single {

// What a battle alone was worth: to each character, to the player, in points.
class Main : public Common::PageLayout::SubPageBaseT<Main> {
public:
    struct StaticParameters : StaticParametersBase {
        std::string PrefabName() const override { return "StageResultSubPageSingle"; }
        std::string Title() const override { return nmlTitle("QUE_SRES"); }
    };
    static constexpr double FADEIN_TIME = 1.5;

    void setup(std::function<void()> action); // which leads on
    void fields(engine::Fields& f) override;

protected:
    bool onTappedBackBtnCore() override { return false; }

private:
    void spreadUnits(const std::vector<engine::RectTransform*>& shown);
    void beginUnits(const engine::Stream<engine::Unit>& counting);

    engine::Ref<::UI::UIButtonEx> nextButton_;
    engine::Ref<Player> player_;
    engine::Ref<Score> score_;
    engine::Ref<UnitPair> unitPairTemplate_;
    std::vector<engine::Ref<engine::RectTransform>> unitRoots_;
    std::vector<engine::Ref<UnitPair>> unitPairs_;
};

}

}
