#pragma once

namespace BattleUI::Fx {

// One full-screen effect.
class BattleFxBase {
public:
    virtual ~BattleFxBase() = default;
    bool IsActive() const { return isActive; }
    void forceEnd() { isActive = false; }

    bool isActive = false;
};

}
