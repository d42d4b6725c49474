#pragma once

class UnitBase;

namespace BattleUI {

// The bar of a boss.
class BossStatus {
public:
    void set(UnitBase*) {}
    void off() {}
};

}
