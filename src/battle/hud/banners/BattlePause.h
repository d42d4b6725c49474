#pragma once
#include "battle/hud/banners/BattleFxWindowBase.h"
#include "battle/hud/banners/FxParam.h"
#include "ui/pages/WindowAvoider.h"

namespace BattleUI::Fx::Pause {

// The pause: the game stands, and shows what has to be done and what was won so far.
class BattlePause : public BattleFxWindowBase {
public:
    struct FxParam : Fx::FxParam {
        explicit FxParam(bool directSnapMode) : DirectSnapMode(directSnapMode) {}
        bool DirectSnapMode = false; // photo mode at once
    };

    void setup(BattleFxCtrl* ctrl) override;
    bool play(const Fx::FxParam* param) override;
    void toGame();

    static void pauseBGM() { pauseBGM(true); }
    static void resumeBGM() { pauseBGM(false); }
    static void pauseBGM(bool status); // some music plays on

    void enabled() override;
    void disabled() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    struct TogglePair {
        void setActive(bool isOn) const;
        void fields(engine::Fields& f);
        engine::Ref<engine::Object> root_, active_, inactive_;
    };
    void setupMissions();
    void setAreaNo(int area);
    void setConditions();
    static void setInputActive(bool isActive);
    void innerRetire() override;
    void innerRetry() override;

    engine::Ref<UI::UITextEx> areaNo_;
    std::vector<TogglePair> areaToggles_;
    std::vector<engine::Ref<UI::UITextEx>> conditions_, missions_;
    engine::Ref<engine::Object> missionRoot_, noMissRoot_;
    engine::Ref<engine::RectTransform> dropsRoot_;
    engine::Ref<UI::UIButtonEx> closeBtn_, optionBtn_, viewModeBtn_;
    std::unique_ptr<Common::UI::WindowAvoider::CWHandle> winAvdrHdl_; // it counts as a window
    bool isPauseEnd_ = false;
};

}
