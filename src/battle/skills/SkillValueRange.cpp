/*
 * Fills the static ranges that bound sums of buffs from the battle defines table. One list pairs
 * each range with the number that ends its two table keys, and one loop reads the minimum and the
 * maximum for it. The ranges are shared by the whole program and stay at 0 to 0 until this has
 * run, so a clamp before that gives 0.
 */
#include "battle/skills/SkillValueRange.h"
#include "battle/skills/SkillDetail.h"
#include "core/Singleton.h"
#include "tables/battle/BattledefinesTableAccessor.h"

namespace UnitCtrl::Skill {

void SkillValueRange::setupSheetData() {
    struct Line {
        // A reference, so that the assignment at the end of the loop reaches the static range
        // itself, although the loop's bindings are const.
        ValueRange& range;
        const char* number;
        bool isPercent = false;
    };
    const auto defines = Singleton<BattledefinesTableAccessor>::Instance();
    for (const auto& [range, number, isPercent] : std::initializer_list<Line>{
             {LongAttackPct, "0201", true},
             {LongAttackAdd, "0202"},
             {ShortAttackPct, "0301", true},
             {ShortAttackAdd, "0302"},
             {DefencePct, "0401", true},
             {DefenceAdd, "0402"},
             {MoveSpeedPct, "0801", true},
             {MoveSpeedAdd, "0802"},
             {FinallyGivenDamagePct, "0901", true},
             {FinallyGivenDamageAdd, "0902"},
             {FinallyAttributeGivenDamagePct, "0911", true},
             {FinallyReceiveDamagePct, "1001", true},
             {FinallyReceiveDamageAdd, "1002"},
             {FinallyAttributeReceiveDamagePct, "1011", true},
             {AttackAttributeAggressivityPct, "1301", true},
             {AttackAttributeAggressivityAdd, "1302"},
             {MaxHitPointPct, "1401", true},
             {MaxHitPointAdd, "1402"},
             {DetailCategoryActiveSkillEffectTimePct, "1502", true},
             {DetailCategoryActiveSkillEffectTimeAdd, "1503"},
             {DetailCategoryActiveSkillCoolTimePct, "1504", true},
             {DetailCategoryActiveSkillCoolTimeAdd, "1505"},
         }) {
        // LongAttackPct, for example, comes from skillValueRangeMin_0201 and
        // skillValueRangeMax_0201, each passed through percentRatio; LongAttackAdd keeps the
        // table's numbers as they are.
        auto read = [&](const std::string& key) {
            const float value = defines->getValue(key + number);
            return isPercent ? SkillDetail::percentRatio(value) : value;
        };
        range = {read("skillValueRangeMin_"), read("skillValueRangeMax_")};
    }
}

}
