#include "battle/skills/SkillValueRange.h"
#include "tests/battle/BattleField.h"
#include <gtest/gtest.h>

using Range = UnitCtrl::Skill::SkillValueRange;

// Without its ranges, every buff of a battle would be cut to nothing.
TEST_F(BattleField, ABattleKnowsHowFarBuffsGo) {
    Range::LongAttackPct = Range::MoveSpeedPct = {};
    begin();
    EXPECT_GT(Range::LongAttackPct.clamp(1), 0);
    EXPECT_LT(Range::MoveSpeedPct.clamp(-0.5f), 0);
}
