#pragma once
#include "core/ComponentEx.h"

namespace BattleUI {

// There only for players who want photo mode.
class UISnapModeButton : public ComponentEx {
public:
    void created() override;
};

}
