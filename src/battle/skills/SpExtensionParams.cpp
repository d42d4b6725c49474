/*
 * Builds parameter structs for special attacks out of table rows. One loader copies a skill's row
 * of the extension table and fills gaps in its short number lists with defaults; the other reads
 * the trigger ids of one trigger set from a second table. Neither keeps any state here.
 */
#include "battle/skills/SpExtensionParams.h"
#include "core/Singleton.h"
#include "tables/skills/SkillspderivetriggerTableAccessor.h"
#include "tables/skills/SkillspextensionTableAccessor.h"

// Lists in the table may be shorter than the code asks for: with two numbers, index 2 gives the
// missing value instead of reading past the end. Only the upper end is checked, so the index must
// not be negative.
static float at(const ParameterTable::IArray<float>& numbers, int i, float missing) {
    return i < numbers.Count() ? numbers[i] : missing;
}

std::optional<SpExtensionParams> SpExtensionParams::loadExtenstionParams(const std::string& skillId) {
    const auto rows = Singleton<SkillspextensionTableAccessor>::Instance();
    // A skill without a row yields an empty optional, not a struct full of defaults, so callers
    // can tell the two apart.
    if (!rows->containsKey(skillId)) return {};
    const auto colour = rows->getShineColor(skillId), finish = rows->getFinishSpTiming(skillId);
    const auto release = rows->getReleaseSpModeWait(skillId), transAm = rows->getTransAmParam(skillId);
    // A colour list of 1 and 0.5 becomes 1, 0.5, 0 with a fixed 1 at the end. An empty release
    // list gives 1 for both values, an empty TransAm list 0.3 and 0.25. Designated initializers
    // have to keep the order in which the struct declares its fields.
    return SpExtensionParams{.ShineColor = {at(colour, 0, 0), at(colour, 1, 0), at(colour, 2, 0), 1},
                             .ExtraSpIds = rows->getExtraSpIds(skillId).toArray(),
                             .DeriveType = rows->getDeriveType(skillId),
                             .DeriveTimeOut = rows->getDeriveTimeOut(skillId),
                             .DefaultDeriveId = rows->getDefaultDeriveId(skillId),
                             .TriggerSetIds = rows->getActivateTriggerIds(skillId).toArray(),
                             .DeriveIdx = rows->getDeriveIdx(skillId).toArray(),
                             .UseHitCheck = rows->getUseHitCheck(skillId),
                             .HitCheckNodeName = rows->getHitCheckNode(skillId),
                             .HitCheckRadius = rows->getHitCheckRadius(skillId),
                             .EnableFinishSpTiming = at(finish, 0, 0),
                             .DisableFinishSpTiming = at(finish, 1, 0),
                             .ReleaseSpModeFreeze = at(release, 0, 1),
                             .ReleaseSpModeInvincible = at(release, 1, 1),
                             .TransAmInterval = at(transAm, 0, 0.3f),
                             .TransAmKeep = at(transAm, 1, 0.25f),
                             .EffectIds = rows->getEffectIds(skillId).toArray(),
                             .EffectNodes = rows->getEffectNodes(skillId).toArray()};
}

SpDeriveTriggerParams SpDeriveTriggerParams::loadDeriveTriggerParams(const std::string& triggerSetId) {
    return {Singleton<SkillspderivetriggerTableAccessor>::Instance()->getSkillTriggerIds(triggerSetId).toArray()};
}
