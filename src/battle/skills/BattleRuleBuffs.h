#pragma once
#include "base/Hash.h"
#include <vector>

class BattleStartSetting;
class UnitBase;

// What a frontier quest changes: the hex gives its enemies' attributes and levels, and the buffs that the player brings
// along change enemies and his own characters.
class BattleRuleBuffs {
public:
    void clear() { *this = {}; }
    void analysisBattleStartSetting(const BattleStartSetting* setting); // before the characters are made
    void setPassiveSkillPlayer(int attachPlace);
    void setPassiveSkiillEnemy(UnitBase* unit);

    int ZakoLevelOffset() const { return zakoLevelOffset_; }
    int BossLevelOffset() const { return bossLevelOffset_; }
    int ZakoRoundOffset() const { return zakoRoundOffset_; }
    int BossRoundOffset() const { return bossRoundOffset_; }

private:
    void analysisFrontierAttributeSet(const BattleStartSetting& setting);
    void analysisFrontierParams(const std::vector<base::Hash>& buffIds);

    int zakoLevelOffset_ = 0, bossLevelOffset_ = 0, zakoRoundOffset_ = 0, bossRoundOffset_ = 0;
    std::vector<base::Hash> playerUnitsBuff_, enemyUnitsBuff_; // details of skills, for each unit
};
