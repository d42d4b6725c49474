#pragma once

namespace UnitCtrl::Skill {

struct ValueRange {
    float Min = 0, Max = 0;
    float clamp(float value) const { return value < Min ? Min : value > Max ? Max : value; }
};

// How far sums of buffs can go, as the battle's constants say. Without them nothing can be buffed.
struct SkillValueRange {
    static void setupSheetData(); // at the start of each battle

    static inline ValueRange LongAttackPct, LongAttackAdd, ShortAttackPct, ShortAttackAdd;
    static inline ValueRange DefencePct, DefenceAdd, MoveSpeedPct, MoveSpeedAdd;
    static inline ValueRange FinallyGivenDamagePct, FinallyGivenDamageAdd, FinallyAttributeGivenDamagePct;
    static inline ValueRange FinallyReceiveDamagePct, FinallyReceiveDamageAdd, FinallyAttributeReceiveDamagePct;
    static inline ValueRange AttackAttributeAggressivityPct, AttackAttributeAggressivityAdd;
    static inline ValueRange MaxHitPointPct, MaxHitPointAdd;
    static inline ValueRange DetailCategoryActiveSkillEffectTimePct, DetailCategoryActiveSkillEffectTimeAdd;
    static inline ValueRange DetailCategoryActiveSkillCoolTimePct, DetailCategoryActiveSkillCoolTimeAdd;
};

}
