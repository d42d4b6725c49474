/*
 * Declares the window for a lost battle, which adds a way to go on and a time limit to the retire
 * and retry buttons of BattleFxWindowBase.
 */
#pragma once
#include "battle/hud/banners/BattleFxWindowBase.h"
#include "battle/hud/banners/FxParam.h"
#include "battle/hud/banners/FxType.h"

namespace UI::NumericText {
class Root;
}

namespace BattleUI::Fx {

// After a lost battle: go on, begin anew or leave. With others, until one comes back.
class BattleFailed : public BattleFxWindowBase {
public:
    // play takes a plain FxParam pointer, so these fields can be reached only after a cast.
    struct Param : FxParam {
        FxType type = FxType::AllDead;
        bool isEnableContinue = true;
        std::function<void(bool isContinue)> onContinueWindowClose;
    };

    void setup(BattleFxCtrl* ctrl) override;
    bool play(const FxParam* param) override;

    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Routine waitForWarning();
    void open();
    void toContinue();
    void goOn();
    bool updateTimeText();
    // The base window's dialogs call both of these through a pointer to the base method, which
    // still reaches the overrides.
    void innerRetire() override;
    void innerRetry() override;
    static bool IsEnableEasyMode();

    engine::Ref<UI::UIButtonEx> continueButton_;
    engine::Ref<UI::NumericText::Root> limitTimeText_;
    engine::Ref<engine::Object> retryPop_; // the next try is easier
    std::vector<engine::Ref<engine::Object>> onlySingleModeRoot_, onlyMultiModeRoot_;
    float limitTime_ = 10, elapsedTime_ = 0;
    std::function<void(bool)> onContinueEnd_;
};

}
