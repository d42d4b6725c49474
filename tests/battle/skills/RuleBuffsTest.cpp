/*
 * Checks how the rules of a frontier quest reach both sides of a battle. The fixture writes one
 * hex of a map and four buffs into tables, and quest() builds the setting that refers to them.
 * analysisBattleStartSetting() reads that setting first; the level offsets can then be asked for,
 * and the passive skills can be handed to the player and to each enemy.
 */
#include "battle/BattleStartSetting.h"
#include "battle/skills/BattleRuleBuffs.h"
#include "screens/frontier/BuffData.h"
#include "tables/TableContent.h"
#include "tables/TableResources.h"
#include "tables/frontier/Frontier_HexTableAccessor.h"
#include "tests/Errors.h"
#include "tests/battle/skills/SkillField.h"

namespace {

class RuleBuffs : public SkillField {
protected:
    RuleBuffs() {
        TableResources::setTableAssets([this](const std::string& name) {
            // The name is the quest's mapId followed by "_hex"; other tables still come from the
            // fixture.
            if (name != "sands_hex.json") return table(name);
            return std::optional(TableContent::pack(
                "sands_hex", R"({"sands_hex": {"7": {"zakoLevelOffset": -2, "bossLevelOffset": -2, "bossAttr": 5}}})",
                MsgPackTable::Frontier_HexTableAccessorBase()));
        });
        // "other" has a value and a known skill, but a category that must change neither: if it
        // counted, the offsets would be 10 higher.
        setTable("frontier_buff", R"({
            "levels": {"categoryId": "enemy_level_change", "value": 3},
            "ours": {"categoryId": "player_parameter_change", "targetId": "ten"},
            "theirs": {"categoryId": "enemy_parameter_change", "targetId": "twenty"},
            "other": {"categoryId": "reward_change", "value": 9, "targetId": "ten"}})");
        setTable("skillDetail", R"({"ten": {"type": 201, "value": 10.0, "target": [1]},
                                    "twenty": {"type": 201, "value": 20.0, "target": [1]}})");
    }
    BattleStartSetting quest(const char* map) {
        using Pages::Frame::QuestTop::SubPages::FrontierMap::BuffData;
        std::vector<base::Hash> buffs;
        for (const char* id : {"levels", "ours", "theirs", "other"}) buffs.push_back(base::hashName(id));
        BattleStartSetting setting;
        setting.questType = 140;
        // hexIdx 7 picks the row "7" of the hex table.
        setting.questInfo = BattleStartSetting::QuestFroInfo{
            .froId = {}, .mapId = map, .hexIdx = 7, .buff = std::make_shared<BuffData>(buffs)};
        return setting;
    }
    BattleRuleBuffs rules;
};

TEST_F(RuleBuffs, OfAFrontierChangeBothSides) {
    const BattleStartSetting setting = quest("sands");
    rules.analysisBattleStartSetting(&setting);
    // The hex gives -2 and the buff "levels" gives 3, which add up to 1.
    EXPECT_EQ(rules.ZakoLevelOffset(), 1);
    EXPECT_EQ(rules.BossLevelOffset(), 1);
    EXPECT_EQ(units->BossAttributeSetID, base::Hash{5});

    // She wears no passives, so the 0.1 below can only come from "ours", whose skill has the value
    // 10.
    UnitBase *player = addCharacter(0, {}), *enemy = addEnemy();
    rules.setPassiveSkillPlayer(10);
    player->SkillCtrl()->activatePassiveskillOneTimeCheck();
    enemy->SkillCtrl()->setup();
    rules.setPassiveSkiillEnemy(enemy);
    frames(0.1f);
    EXPECT_FLOAT_EQ(buffs(player).longAttackPct, 0.1f);
    EXPECT_FLOAT_EQ(buffs(enemy).longAttackPct, 0.2f);
}

TEST_F(RuleBuffs, GoOnWithoutTheMap) {
    const BattleStartSetting setting = quest("nowhere");
    expectError("nowhere_hex");
    rules.analysisBattleStartSetting(&setting);
    // Without the hex's -2, the 3 of the buff is left.
    EXPECT_EQ(rules.ZakoLevelOffset(), 3);
}

}
