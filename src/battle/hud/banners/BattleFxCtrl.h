#pragma once
#include "battle/hud/banners/BattleFxBase.h"
#include "battle/hud/banners/FxParam.h"
#include "battle/hud/banners/FxType.h"
#include "engine/Routine.h"
#include <array>
#include <memory>

namespace BattleUI::Fx {

class BattleFxFader;

// The effects that fill the screen: banners, results, pause, failure.
class BattleFxCtrl : public ComponentEx {
public:
    using FxType = Fx::FxType;
    using Callback = std::function<void()>;

    static BattleFxCtrl* Instance() { return instance_g; } // null outside of battles
    static engine::Routine create();

    struct Start {
        std::shared_ptr<const FxParam> param = nullptr;
        Callback callback = nullptr; // it has ended
        bool isCallFaderStopOnEnd = true, isAutoHide = true;
        Callback finishCallback = nullptr; // the picture is clear, too
    };
    void startFx(FxType type, Start start); // not one that plays already
    void startFx(FxType type) { startFx(type, Start{}); }
    void leaveWith(FxType banner, Callback then); // the battle; the clock runs again after the banner
    bool isFinishFx() const;
    BattleFxBase* getFxBase(FxType type) const; // null: this battle has none
    void InActiveAllFx();
    BattleFxFader* Fader() const;
    engine::Animator* Animator() const { return animator_; }

    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    void setup(const std::vector<engine::Ref<engine::Object>>& templates);

    static inline engine::Ref<BattleFxCtrl> instance_g;
    engine::Ref<engine::Animator> animator_;
    std::array<engine::Ref<BattleFxBase>, size_t(FxType::COUNT)> list_;
};

}
