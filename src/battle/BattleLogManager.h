#pragma once
#include "battle/DefeatLog.h"
#include "battle/PlayerLog.h"

// What the server is told of a battle.
class BattleLogManager {
public:
    ::DefeatLog& DefeatLog() { return defeatLog_; }
    ::PlayerLog& PlayerLog() { return playerLog_; }
    void reset() { *this = {}; }
    void syncSelfUnitBattleLog(); // tells the other players

private:
    ::DefeatLog defeatLog_;
    ::PlayerLog playerLog_;
};
