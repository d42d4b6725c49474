#pragma once
#include "battle/shots/ShotDefine.h"
#include "engine/Routine.h"

// An enemy's shot at all players in turn. The next one begins with another player.
struct ShotEnemyMulti {
    static engine::Routine executeTrigger(ShotDefine::Trigger trigger);
};
