#pragma once
#include "screens/frontier/AccumReachedWin.h"
#include "screens/frontier/HexDetail.h"

namespace UI {
class UIFlipButton;
}

namespace Pages::Frame::QuestTop::SubPages::FrontierMap {

class AccumGauge;
class KeyRing;
class TakenKeys;

// A line that says what to do next. Another one comes only when the last has gone.
class HintBar : public ComponentEx {
public:
    void show(const std::string& text) { wanted_ = text; }
    bool visible = true;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Animator> anim_;
    engine::Ref<::UI::UITextEx> desc_;
    std::string wanted_, shown_;
};

// What stands above the map: its name, how far the player is, her keys and the way to the next one.
class MapHead : public ComponentEx {
public:
    // It isn't seen for as long as this lives.
    class Away {
    public:
        explicit Away(MapHead& head) : head_(&head) { head.appear(false); }
        Away(const Away&) = delete;
        ~Away() { end(); }
        void end() {
            if (const auto head = std::exchange(head_, nullptr)) head->appear(true);
        }

    private:
        engine::Ref<MapHead> head_;
    };

    void setup(std::function<void()> onNext, std::function<void()> onInfo);
    void reset(const MapData& map);
    void appear(bool visible);
    void flash();                          // over the whole screen, for what happens on the map
    void showProgress(const MapData& map); // of the hexes, as they are shown now
    void showKeys(const MapData& map);
    // With a line for each colour of which there are more than before.
    engine::Routine tellKeys(base::Hash map, std::vector<int64_t> owned);
    void showBonus(const MapData& map);
    void fillBonus(const MapData& map, const engine::Camera& eye,
                   engine::Vector3 from); // by what flies there from a hex
    void enableNext(bool on);
    void hideHint(bool hidden);
    void makeRoom(bool isNeeded); // for all about a hex: the hint goes meanwhile
    const engine::Ref<AccumReachedWin>& reachedWin() const { return reachedWin_; } // a template

    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::UITextEx> name_, progress_;
    engine::Ref<engine::Object> bonusRoot_;
    engine::Ref<engine::Animator> anim_, fxFadeIn_, flashAnim_, nextAnim_;
    engine::Ref<HintBar> hint_;
    engine::Ref<KeyRing> keys_;
    engine::Ref<TakenKeys> takenKeys_;
    engine::Ref<::UI::UIFlipButton> nextButton_;
    engine::Ref<::UI::UIButtonEx> infoButton_;
    engine::Ref<AccumGauge> gauge_;
    engine::Ref<AccumReachedWin> reachedWin_;
    float nextMapBtnOfs_ = -84; // where the gauge is, below the button
    bool hidesHint_ = false, makesRoom_ = false;
};

}
