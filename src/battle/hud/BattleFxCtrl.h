#pragma once
#include "battle/hud/BattleFxFader.h"
#include "battle/hud/FxAreaResult.h"
#include "battle/hud/FxParam.h"
#include "engine/Component.h"
#include "engine/Routine.h"
#include <map>

namespace BattleUI::Fx {

enum class FxType : int {
    AreaResult = 0,
    StartOperations1 = 2,
    StartOperations2,
    StartOperations3,
    NextStage,
    EmergencyAlert = 9,
    TargetDestruction,
    Failed,
    Pause,
    ChangePlayer,
    DeadChange,
    AllDead = 16,
    TimeOver,
    GameOver,
};

// The effects that fill the screen. Stand-in: each takes half a second.
class BattleFxCtrl : public engine::Component {
public:
    using FxType = Fx::FxType;
    using Callback = std::function<void()>;

    static BattleFxCtrl* Instance() { return instance_g; } // null outside of battles

    struct Start {
        std::shared_ptr<const FxParam> param = nullptr;
        Callback callback = nullptr; // it has ended
        bool isCallFaderStopOnEnd = true, isAutoHide = true;
    };
    void startFx(FxType type, Start start); // not one that plays already
    void startFx(FxType type) { startFx(type, Start{}); }
    bool isFinishFx() const;
    BattleFxBase* getFxBase(FxType type);
    void InActiveAllFx(); // their callbacks don't come any more
    BattleFxFader* Fader() { return &fader_; }

    void created() override { instance_g = this; }

private:
    engine::Routine run(FxType type, Start start);

    static inline engine::Ref<BattleFxCtrl> instance_g;
    std::map<FxType, std::unique_ptr<BattleFxBase>> effects_;
    BattleFxFader fader_;
};

}
