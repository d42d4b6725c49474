#pragma once
#include "battle/hud/BattleFxBase.h"
#include "engine/Stream.h"

namespace BattleUI::Fx::AreaResult {

// What an area has brought, shown while the next one loads.
class FxAreaResult : public BattleFxBase {
public:
    engine::Stream<engine::Unit> OnCutDemoStartAsObservable() const { return onCutDemoStart; }
    void setAreaInfo(int, int, int, float) {}
    void endAreaResult(std::function<void()> callback);
    void remove() {}

    engine::Subject<engine::Unit> onCutDemoStart;
};

}
