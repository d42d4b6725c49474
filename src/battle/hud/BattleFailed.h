#pragma once
#include "battle/hud/FxParam.h"
#include <functional>

namespace BattleUI::Fx {

enum class FxType : int;

// The screen after a lost battle: continue, begin anew or leave. Stand-in: leave.
struct BattleFailed {
    struct Param : FxParam {
        FxType type{};
        bool isEnableContinue = true;
        std::function<void(bool isContinue)> onContinueWindowClose;
    };
};

}
