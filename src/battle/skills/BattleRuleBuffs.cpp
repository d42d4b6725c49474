/*
 * Reads the rules of a frontier quest into offsets and two lists of skill details, and later hands
 * those lists to the units. analysisBattleStartSetting has to run first, because the two setters
 * return at once while their list is empty. The attribute sets take another way: they are written
 * straight into the UnitManager. Level and round offsets are sums, so a second analysis without
 * clear would count them twice.
 */
#include "battle/skills/BattleRuleBuffs.h"
#include "battle/BattleStartSetting.h"
#include "battle/skills/PassiveSkill.h"
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/Singleton.h"
#include "engine/Report.h"
#include "tables/frontier/Frontier_BuffTableAccessor.h"
#include "tables/frontier/Frontier_HexTableAccessor.h"

using UnitCtrl::Skill::SkillAttachPlace;

void BattleRuleBuffs::analysisBattleStartSetting(const BattleStartSetting* setting) {
    if (!setting) return;
    engine::guarded("the hex of the quest", [&] { analysisFrontierAttributeSet(*setting); });
    if (setting->IsFrontierMode() && setting->buffParams()) analysisFrontierParams(*setting->buffParams());
}

void BattleRuleBuffs::analysisFrontierAttributeSet(const BattleStartSetting& setting) {
    // The quest info is a variant; for another kind of quest this is null and nothing changes.
    const auto* quest = std::get_if<BattleStartSetting::QuestFroInfo>(&setting.questInfo);
    if (!quest || quest->mapId.empty()) return;
    // Each map has its own table: a mapId of "m1" reads "m1_hex", with the hex index as the key in
    // text form.
    const Frontier_HexTableAccessor hexes(quest->mapId + "_hex");
    const std::string hex = std::to_string(quest->hexIdx);
    // Without a UnitManager only the attribute sets are skipped; the offsets below are still
    // taken.
    if (UnitManager* units = UnitManager::Instance()) {
        units->BossAttributeSetID = hexes.getBossAttr(hex);
        units->EnemyAttributeSetID = hexes.getZakoAttr(hex);
    }
    zakoLevelOffset_ += hexes.getZakoLevelOffset(hex);
    bossLevelOffset_ += hexes.getBossLevelOffset(hex);
    zakoRoundOffset_ += hexes.getZakoRoundOffset(hex);
    bossRoundOffset_ += hexes.getBossRoundOffset(hex);
}

void BattleRuleBuffs::analysisFrontierParams(const std::vector<base::Hash>& buffIds) {
    const auto buffs = Singleton<Frontier_BuffTableAccessor>::Instance();
    for (base::Hash id : buffIds) {
        const base::Hash category = buffs->getCategoryId(id), target = buffs->getTargetId(id);
        if (category == base::hashName("enemy_level_change")) {
            // Comes on top of the hex: an offset of 3 there and a value of 2 here make 5. Ordinary
            // enemies and bosses get the same value.
            zakoLevelOffset_ += buffs->getValue(id);
            bossLevelOffset_ += buffs->getValue(id);
        } else if (category == base::hashName("enemy_parameter_change")) {
            enemyUnitsBuff_.push_back(target);
        } else if (category == base::hashName("player_parameter_change") && target != base::Hash()) {
            playerUnitsBuff_.push_back(target);
        }
    }
}

// Reaches the characters in the player list at the time of the call, so they must have been made
// by then.
void BattleRuleBuffs::setPassiveSkillPlayer(int attachPlace) {
    if (playerUnitsBuff_.empty() || !UnitManager::Instance()) return;
    for (UnitBase* unit : UnitManager::Instance()->getPlayerList())
        if (unit && unit->SkillCtrl())
            unit->SkillCtrl()->addBattleRuleSkills(playerUnitsBuff_, SkillAttachPlace(attachPlace));
}

// Called for one enemy at a time. The one-time check has to follow the adding, so that it finds
// the new skills.
void BattleRuleBuffs::setPassiveSkiillEnemy(UnitBase* unit) {
    if (enemyUnitsBuff_.empty() || !unit || !unit->SkillCtrl()) return;
    unit->SkillCtrl()->addBattleRuleSkills(enemyUnitsBuff_, SkillAttachPlace::FrontierBuff);
    unit->SkillCtrl()->activatePassiveskillOneTimeCheck();
}
