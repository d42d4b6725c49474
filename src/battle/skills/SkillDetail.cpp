/*
 * Makes one effect of a passive skill from its table row and carries it out on a unit. `create`
 * reads the row and hands it to `setup`, which looks up the function for the type and parses the
 * text once, so that `apply` only has to check and call. `apply` passes that function the buff
 * sums of the unit and then marks the detail as executed; a one-time detail refuses from then on
 * until `resetExecuteParam`. The icon in the HUD depends on the same check.
 */
#include "battle/skills/SkillDetail.h"
#include "base/Convert.h"
#include "battle/skills/PassiveSkill.h"
#include "battle/skills/SkillDetailType.h"
#include "battle/skills/SkillRegularIntervalExecutor.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitBattleParam.h"
#include "core/Singleton.h"
#include "tables/skills/SkilldetailTableAccessor.h"
#include <algorithm>
#include <cmath>

namespace UnitCtrl::Skill {

static SkilldetailTableAccessor& rows() { return *Singleton<SkilldetailTableAccessor>::Instance(); }

// --- made from its row

std::unique_ptr<SkillDetail> SkillDetail::create(PassiveSkill* ownerPsv, base::Hash id, uint8_t effectTarget,
                                                 bool isTrgSync) {
    auto detail = std::make_unique<SkillDetail>();
    // Only details made here get a sheet id. One that is set up directly, as for recovery over
    // time, keeps it empty and so never gets an icon.
    detail->sheetId_ = rows().getKeyFromHash(id).value_or("");
    detail->setup(ownerPsv, {.type = SkillDetailType(rows().getType(id)),
                             .value = rows().getValue(id),
                             .valueStr = rows().getValueStr(id),
                             .tag = {rows().getTag(id), rows().getTagPriority(id)},
                             .allowTargetFlags = convToRangeTargetValue(rows().getTarget(id)),
                             .effectTarget = effectTarget,
                             .isTrgSync = isTrgSync});
    return detail;
}

void SkillDetail::setup(PassiveSkill* ownerPsv, const Setting& setting) {
    ownerPsv_ = ownerPsv;
    effect_.setup(setting.type, setting.value, setting.valueStr);
    IsOneTimeExecute = ParamEffect::isOneTimeExecuteType(setting.type);
    tag_ = setting.tag;
    target_ = setting.allowTargetFlags;
    effectTarget_ = setting.effectTarget;
    IsTriggerSync = setting.isTrgSync;
}

void SkillDetail::ParamEffect::setup(Type newType, float newValue, const std::string& text) {
    type = newType;
    value = newValue;
    valueStr = text;
    applyFunc = getEffectFunc(type);
    cacheValue = parseValueStr(type, text);
}

std::optional<SkillDetail::EffectCacheValue> SkillDetail::ParamEffect::parseValueStr(Type type,
                                                                                     const std::string& text) {
    if (text.empty()) return {};
    switch (type) {
    case Type::RecoveryActiveSkillCountPct:
    case Type::RecoveryActiveSkillCountAdd: { // "button,mode,category"
        const size_t first = text.find(','), second = first == text.npos ? first : text.find(',', first + 1);
        // Exactly two commas are needed: "1,0" and "1,0,a,b" both give nothing.
        if (second == text.npos || text.find(',', second + 1) != text.npos) return {};
        const auto button = base::tryParse<int>(text.substr(0, first));
        if (!button) return {};
        // "2,1,abc" has its commas at 1 and 3 and gives 2, 1 and "abc". A mode that can't be read
        // becomes 0, while an unreadable button voids the whole text.
        return EffectCacheValue{*button, base::tryParse<int>(text.substr(first + 1, second - first - 1)).value_or(0),
                                text.substr(second + 1)};
    }
    case Type::ChangeShotCommandVariation:
    case Type::SetFreezeTime:
    case Type::ChangeVisualOptionParts:
    case Type::ChangeOptionPartsBodyAnimation: break;
    default:
        // This goes by the order of the enum: a type for single shots has to stand between these
        // two, or its command number is never parsed and its function refuses.
        if (type < Type::CustomShotSpeedPct || type > Type::CustomShotRecoilForcePct) return {};
    }
    const auto number = base::tryParse<int>(text);
    if (!number) return {};
    return EffectCacheValue{*number, 0, ""};
}

// A rebuild that applies its details again passes over the types listed here. A recovery missing
// from the list would heal with each rebuild, and a plain sum on it would be gone after the next
// one.
bool SkillDetail::ParamEffect::isOneTimeExecuteType(Type type) {
    switch (type) {
    case Type::WrapAddingMaxHPPct:
    case Type::WrapAddingCurrentHPPct:
    case Type::WrapAddingHPAdd:
    case Type::RecoveryTimeIntervalMaxHPPct:
    case Type::RecoveryTimeIntervalCurrentHPPct:
    case Type::RecoveryTimeIntervalHPAdd:
    case Type::RecoveryMaxHPPct:
    case Type::RecoveryCurrentHPPct:
    case Type::RecoveryHPAdd:
    case Type::RecoveryMaxSkillPointPct:
    case Type::RecoveryCurrentSkillPointPct:
    case Type::RecoverySkillPointAdd:
    case Type::RecoveryTimeIntervalMaxSkillPointPct:
    case Type::RecoveryTimeIntervalCurrentSkillPointPct:
    case Type::RecoveryTimeIntervalSkillPointAdd:
    case Type::RecoveryStaminaPct:
    case Type::DetailCategoryActiveSkillCountAdd:
    case Type::DetailCategoryActiveSkillCountPct:
    case Type::RecoveryActiveSkillCountPct:
    case Type::RecoveryActiveSkillCountAdd:
    case Type::SetFreezeTime:
    case Type::ChangeVisualOptionParts:
    case Type::ChangeOptionPartsBodyAnimation:
    case Type::ResetBadStatusValue:
    case Type::DeleteBadStatus:
    case Type::DeleteSelectedBadStatus: return true;
    default: return false;
    }
}

// --- applied

bool SkillDetail::isApplicable() const { return !(IsOneTimeExecute && isExecuted_) && (target_ & effectTarget_); }

void SkillDetail::apply(UnitBase* unit) {
    if (!isApplicable()) return;
    // A type without a function changes nothing, but still counts as executed.
    if (effect_.applyFunc) effect_.applyFunc(ownerPsv_, unit, *unit->getBattleParam()->buffParams, effect_);
    isExecuted_ = true; // also where it refused
}

void SkillDetail::onRemovePriority() {
    // There is an executor only for recovery over time, and only once that was applied.
    if (effect_.intervalExecutor) effect_.intervalExecutor->setEnableApply(false);
}

float SkillDetail::float5DigitsCeil(float value) {
    // 0.123451 becomes 12345.1, then 12346, then 0.12346, and its negative becomes -0.12346.
    // Rounding by sign keeps a bonus and a malus of the same size equal.
    const float scaled = value * 100000.f;
    return (value > 0 ? std::ceil(scaled) : std::floor(scaled)) / 100000.f;
}

// --- its icon

void SkillDetail::setHudIcon(BattleUI::UIStatusIconCtrl* iconCtrl, bool isVisible) {
    if (sheetId_.empty() || !isApplicable() || !iconCtrl) return;
    // The old icon goes before a new one comes, so repeated calls leave a detail with one icon at
    // most.
    if (iconHandle_) iconHandle_->stop();
    iconHandle_ = nullptr;
    if (!isVisible) return;
    if (const std::string icon = rows().getHudIconId(sheetId_); !icon.empty()) iconHandle_ = iconCtrl->add(icon);
}

void SkillDetail::setParentPassiveIconFlag() {
    if (ownerPsv_) ownerPsv_->IsIconVisible(true);
}

}
