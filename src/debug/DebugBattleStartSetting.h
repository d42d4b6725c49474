#pragma once
#include "battle/BattleStartSetting.h"

// A battle that developers begin by hand: of a section at its level, or of a quest that is known already. What `from`
// says of levels, party and missions holds, but it is never a preset battle.
class DebugBattleStartSetting : public BattleStartSetting {
public:
    DebugBattleStartSetting(BattleStartSetting from, std::string sectionId, int level)
        : DebugBattleStartSetting(std::move(from), QuestNmlInfo{std::move(sectionId), level}) {}
    DebugBattleStartSetting(BattleStartSetting from, QuestInfo quest) : BattleStartSetting(std::move(from)) {
        questInfo = std::move(quest);
        isPresetBattle = false;
    }
};

// Battles read their tables once.
struct DebugBattleTableReload {
    static inline bool debugEnableTableReload_g = true;
    static void reloadIfNeeded() {}
};
