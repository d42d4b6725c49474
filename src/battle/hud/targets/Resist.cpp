/*
 * Compares a damage ratio with the battle's two icon thresholds; no battle, or a ratio of exactly
 * 0, counts as normal.
 */
#include "battle/hud/targets/Resist.h"
#include "battle/Battle.h"
#include "battle/BattleDefines.h"

namespace BattleUI {

Resist::Type Resist::getType(float ratio) {
    const Battle* battle = Battle::Instance();
    if (!battle || ratio == 0) return Type::Normal;
    if (ratio >= battle->Defines()->DrawResistIconWeak()) return Type::Weakness;
    return ratio <= battle->Defines()->DrawResistIconStrong() ? Type::Tolerance : Type::Normal;
}

}
