#pragma once
#include "battle/skills/SkillDetail.h"

// What the types of skill details do. Those here act on the unit itself; those that only add to her buffs stand in
// SkillDetailEvent.cpp, with the table of all.
namespace UnitCtrl::Skill::SkillDetailEvent {

using Effect = SkillDetail::ParamEffect;
using Handler = bool(PassiveSkill* selfPsv, UnitBase* selfUnit, SkillBuffParams& buff, Effect& effect);

Handler effectRecoveryMaxHPPct, effectRecoveryCurrentHPPct, effectRecoveryHPAdd;
Handler effectRecoveryMaxSkillPointPct, effectRecoveryCurrentSkillPointPct, effectRecoverySkillPointAdd;
Handler effectRecoveryTimeInterval; // each second what the same type does at once
Handler effectRecoveryStaminaPct;
Handler effectAbsorbGivenDamagePct;
Handler effectRecoveryActiveSkillCount;
Handler effectHomingLimitationSetGrater;
Handler effectChangeShotCommandVariation;
Handler effectSetFreezeTime;
Handler effectChangeVisualOptionParts, effectChangeOptionPartsBodyAnimation;
Handler effectResetBadStatusValue, effectDeleteBadStatus, effectDeleteSelectedBadStatus;

bool checkSameDetailCategory(const std::string& skillCategory, const std::string& category);

}
