/*
 * Declares the banner for a stage without a hit, along with the choice of its message, which needs
 * no banner and can be asked for alone.
 */
#pragma once
#include "battle/BattleStartSetting.h"
#include "battle/hud/banners/UICutInCtrl.h"

namespace UI {
class UITextEx;
}

namespace BattleUI::CutIn {

// A stage without a hit.
class UIPerfect : public UICutInBase {
public:
    using PerfectInfo = BattleStartSetting::PerfectInfo;
    static void play(const PerfectInfo& perfect);
    // Passes by the queue and shows beside a banner that is already running.
    static void forcePlay(const PerfectInfo& perfect);
    static std::string getPerfectMessageID(const PerfectInfo& perfect);

    bool play(const InfoBase& info) override;
    void fields(engine::Fields& f) override;

private:
    struct Info : InfoBase {
        explicit Info(const PerfectInfo& perfect) : perfect(perfect) {}
        // A copy, so the counts stay as they were when the request was made.
        PerfectInfo perfect;
    };
    engine::Ref<UI::UITextEx> text_;
};

}
