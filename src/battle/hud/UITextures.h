#pragma once
#include "engine/Stream.h"

namespace BattleUI {

// The pictures of the party.
class UITextures {
public:
    enum class LoadType : int { BattleInit, Bustshot };
    engine::Stream<engine::Unit> loadAllUnitIcons(LoadType, bool) { return engine::unit(); }
    void onRemove(LoadType) {}
};

}
