#pragma once

class BattleStartSetting;
class UnitBase;

// What the quest changes in levels, enemies and players.
class BattleRuleBuffs {
public:
    void analysisBattleStartSetting(const BattleStartSetting*) {}
    void setPassiveSkillPlayer(int /*attachPlace*/) {}
    void setPassiveSkiillEnemy(UnitBase*) {}
    int ZakoLevelOffset() const { return 0; }
    int BossLevelOffset() const { return 0; }
    int ZakoRoundOffset() const { return 0; }
    int BossRoundOffset() const { return 0; }
};
