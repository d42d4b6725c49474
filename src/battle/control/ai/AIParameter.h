#pragma once
#include "battle/control/ai/MovableMap.h"
#include "math/Xorshift.h"

namespace BattleAI {

// How well the auto-pilot plays, 1 to 5.
struct AILevelParameter {
    static constexpr int levelMin_g = 1, levelMax_g = 5;
    static AILevelParameter create(const UnitBase& unit); // by her own level
    static AILevelParameter create(int level);

    int level = -1;
    bool CanLimitShotCombat = false; // strikes enemies that charge a great attack
    bool CanFrontStep = false;
    float MeleeAvoidProbability = 1, NormalShotAvoidProbability = 1, ChargeShotAvoidProbability = 1;
    float RecessProbability = 0.5f, RecessTime = 1; // pauses
};

// What makes one character's auto-pilot differ from another's.
class AIParameter {
public:
    enum class InterruptType { None, Flick, LimitCharge };

    explicit AIParameter(UnitBase& unit);
    float getAvoidThreat() const { return 0.65f + 0.2f * trendAggress; } // from here on she dodges
    float getSafeThreat() const { return 0.15f + 0.1f * trendAggress; }
    float getShotChargeTime() const;

    UnitBase& Unit; // which this goes with
    BattleAI::MovableMap Map;
    InterruptType Interrupt = InterruptType::None;
    AILevelParameter Level;
    PMath::Xorshift Rand{0};
    // -1 to 1: keeps away, likes shots, attacks.
    float trendDistance = 0, trendStyle = 0, trendAggress = 0;

private:
    float addChargeShotTime_ = 1;
};

}
