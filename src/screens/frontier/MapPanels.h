#pragma once
#include "core/ComponentEx.h"
#include "screens/frontier/HexData.h"

namespace Common::CatalogIcon {
class AutoHandler;
}
namespace TexClusterForImage {
class ManagerRoot;
}
namespace UI {
class GaugeBar;
class UIButtonEx;
class UIFlipButton;
class UITextEx;
}
namespace engine {
class Animator;
class Image;
}

namespace Pages::Frame::QuestTop::SubPages::StoryBriefing::AreaHolder {
class OneIcon;
}

namespace Pages::Frame::QuestTop::SubPages::FrontierMap {

// Something that clearing brings. A tap tells more of it.
class RewardIcon : public ComponentEx {
public:
    void show(TexClusterForImage::ManagerRoot* texManager, base::Hash id, int64_t count, bool isGot); // id 0: nothing
    void fields(engine::Fields& f) override;

private:
    engine::Ref<Common::CatalogIcon::AutoHandler> icon_;
    engine::Ref<engine::Object> got_;
    engine::Ref<::UI::UIButtonEx> button_;
    base::Hash id_;
};

// A key of one colour, with a number.
class KeyCount : public ComponentEx {
public:
    void show(size_t key, const std::string& text);
    void rise(int64_t by); // new ones have come
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Image> gem_;
    engine::Ref<::UI::UITextEx> count_, more_;
    engine::Ref<engine::Animator> anim_;
};

// All about the chosen hex, and what can be done with it.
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
    void showAreas(const MapData& map);

    engine::Ref<engine::Animator> anim_;
    engine::Ref<::UI::UITextEx> name_, desc_, level_, buffs_, goLabel_;
    std::vector<engine::Ref<RewardIcon>> rewards_;
    std::vector<engine::Ref<KeyCount>> keys_;
    std::vector<engine::Ref<StoryBriefing::AreaHolder::OneIcon>> areas_; // and the bosses there
    engine::Ref<::UI::UIButtonEx> goButton_, skipButton_, closeButton_, dropsButton_;
    TexClusterForImage::ManagerRoot* texManager_ = nullptr;
    HexPtr hex_;
    std::string mapId_, whyNot_; // whyNot: the main button can't be pressed
};

// What stands above the map: its name, how far the player is, her keys and the way to the next one.
class MapHead : public ComponentEx {
public:
    void setup(std::function<void()> onNext, std::function<void()> onInfo);
    void reset(const MapData& map);
    void showProgress(const MapData& map); // of the hexes, as they are shown now
    void showKeys(const MapData& map);     // those that are more than before rise
    void showBonus(const MapData& map);
    void fillBonus(const MapData& map, engine::Vector2 from); // by sparks that fly there from a place of the screen
    void enableNext(bool on);
    void hideHint(bool hidden);
    void makeRoom(bool isNeeded);               // for all about a hex: the hint goes meanwhile
    engine::Routine announce(std::string text); // over the whole map

    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Routine fly(engine::Vector2 from, float filled);

    engine::Ref<::UI::UITextEx> name_, progress_, hint_, percent_, news_;
    engine::Ref<engine::Object> hintRoot_, bonusRoot_, spark_;
    engine::Ref<engine::Animator> newsAnim_;
    std::vector<engine::Ref<KeyCount>> keys_;
    engine::Ref<::UI::UIFlipButton> nextButton_;
    engine::Ref<::UI::UIButtonEx> infoButton_, bonusButton_; // the latter tells what the gauge is
    engine::Ref<::UI::GaugeBar> gauge_;
    std::vector<int64_t> shownKeys_;
    float filled_ = 0, shownFill_ = 0;
    bool hidesHint_ = false, makesRoom_ = false;
};

}
