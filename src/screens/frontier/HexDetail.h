#pragma once
#include "core/ComponentEx.h"
#include "screens/frontier/HexData.h"

namespace Common::AnalyzeButton {
class Handler;
}
namespace TexClusterForImage {
class ManagerRoot;
}
namespace UI {
class UIButtonEx;
class UITextEx;
}
namespace engine {
class Animator;
class RectTransform;
}
namespace Pages::Frame::QuestTop::SubPages::StoryBriefing::AreaHolder {
class OneIcon;
}

namespace Pages::Frame::QuestTop::SubPages::FrontierMap {

class BuffSection;
class KeyCount;
class ResourceLine;
class RewardIcon;

// All about the chosen hex, and what can be done with it. It is as high as what there is to tell.
class HexDetail : public ComponentEx {
public:
    struct Ways {
        std::function<void()> go, skip, close;
    };
    void setup(TexClusterForImage::ManagerRoot* texManager, Ways ways);
    void show(const HexPtr& hex, const MapData& map);
    void hide();
    const HexPtr& hex() const { return hex_; } // null: it is hidden
    void fields(engine::Fields& f) override;

private:
    void showKeys(const MapData& map);
    void showRewards();
    bool showAreas(const MapData& map); // false: nobody fights there
    void showResources();

    engine::Ref<engine::Animator> anim_;
    engine::Ref<::UI::UITextEx> name_, desc_, level_, goLabel_;
    // Sections, which stand below each other.
    engine::Ref<engine::RectTransform> areaRoot_, keyRoot_, rewardRoot_, storyRoot_;
    engine::Ref<BuffSection> clearBuffs_, buffsHere_;
    float headHeight_ = 138, footHeight_ = 152; // above and below them
    std::vector<engine::Ref<RewardIcon>> rewards_;
    std::vector<engine::Ref<KeyCount>> keys_;
    engine::Ref<StoryBriefing::AreaHolder::OneIcon> areaIcon_;           // a template
    engine::Ref<engine::RectTransform> areaContent_;                     // scrolls
    std::vector<engine::Ref<StoryBriefing::AreaHolder::OneIcon>> areas_; // and the bosses there; as many as ever
    engine::Ref<ResourceLine> tickets_, gold_;
    engine::Ref<Common::AnalyzeButton::Handler> analyzeBtn_; // beside the panel: it may bring gold
    engine::Ref<::UI::UIButtonEx> goButton_, skipButton_, closeButton_, dropsButton_;
    TexClusterForImage::ManagerRoot* texManager_ = nullptr;
    HexPtr hex_;
    std::string mapId_, whyNot_; // whyNot: the main button can't be pressed
};

}
