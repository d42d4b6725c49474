/*
 * Puts a real battle on the plain field and feeds it with stage and wave tables written on the
 * spot. The constructor swaps in its own table lookup and takes the managers out of the battle
 * template. A test then calls begin(), which packs the tables and sets the battle up, and after it
 * beginArea(), which loads one area and starts its waves. With addTo() and remove() it fills and
 * empties the groups by hand.
 */
#include "tests/battle/BattleField.h"
#include "app/Configs.h"
#include "battle/BattleResult.h"
#include "battle/BattleScore.h"
#include "battle/ProgressManager.h"
#include "battle/areas/AreaFinishCondition.h"
#include "battle/areas/AreaManager.h"
#include "battle/areas/WaveManager.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/sync/Synchronizer2.h"
#include "tables/TableContent.h"
#include "tables/TableResources.h"
#include "tables/battle/EnemyparameterTableAccessor.h"
#include "tables/battle/Wave_DataTableAccessor.h"
#include "tables/quest/Stage_Data_TableAccessor.h"

BattleField::BattleField() {
    // Takes the place of the lookup that Field has just set. `tables` is searched anew at each
    // call, so what begin() adds later is found, and Field::table() still answers for the rest.
    TableResources::setTableAssets([this](const std::string& name) {
        const auto own = tables.find(name);
        if (own != tables.end()) return std::optional(own->second);
        return table(name);
    });
    // An enemy that nothing has to be loaded for.
    tables["enemyParameter.json"] =
        TableContent::pack("enemyParameter", R"({"enemyParameter": {"enemy_001": {"smashScore": 100, "hp": 260.0}}})",
                           EnemyparameterTableAccessor());
    Configs::setUserId(7, true);
    engine::Object::create("Room")->add<Synchronizer2>();
    // The battle template brings its own unit manager. The one Field made goes first, and `units`
    // then points to the new one, which Field's destructor destroys in its turn.
    engine::destroyNow(units->object());
    battle = instantiate("battle")->get<Battle>();
    units = battle->UnitMan();
    area = battle->AreaMan();
    waves = battle->WaveMan();
    rules = &area->FinishCondition();
    setting = std::make_shared<BattleStartSetting>();
    result = std::make_shared<BattleResult>();
}

void BattleField::begin(std::vector<std::string> areas) {
    const size_t count = areas.size();
    // Repeats a value once for each area as a JSON array: "0" becomes [0, 0] for two areas.
    const auto each = [count](const std::string& value) {
        std::string list;
        for (size_t i = 0; i < count; i++) list += (i ? ", " : "") + value;
        return "[" + list + "]";
    };
    std::string names;
    for (size_t i = 0; i < count; i++) {
        // Areas count from one, so areas[0] is packed as wave_test_1.json.
        const std::string name = "wave_test_" + std::to_string(i + 1);
        names += (i ? ", \"" : "\"") + name + "\"";
        tables[name + ".json"] =
            TableContent::pack(name, "{\"" + name + "\": " + areas[i] + "}", Wave_DataTableAccessor());
    }
    const std::string stage = R"({"stage_data_test": {"stage_test": {"areaNum": )" + std::to_string(count) +
                              ", \"mode\": " + each("0") + ", \"scriptFiles\": " + each("\"\"") +
                              ", \"conditionArgNum1\": " + each("0.0") + ", \"conditionArgNum2\": " + each("0.0") +
                              ", \"conditionArgStr1\": " + each("\"\"") + ", \"zakoLevel\": " + each("3") +
                              ", \"bossLevel\": " + each("7") + ", \"zakoRound\": " + each("0") +
                              ", \"bossRound\": " + each("0") + ", \"map\": " + each("\"map_001\"") + ", \"wave\": [" +
                              names + "], \"weakAttr\": " + each("5") + "}}}";
    // In place before the accessor is made and the battle set up, so whichever of them reads it
    // first finds it.
    tables["stage_data_test.json"] =
        TableContent::pack("stage_data_test", stage, MsgPackTable::Stage_Data_TableAccessorBase());
    setting->stageCode = "stage_test";
    setting->stageTable = std::make_shared<Stage_Data_TableAccessor>("stage_data_test");
    setting->questInfo = BattleStartSetting::QuestNmlInfo{"section_001", 1};
    battle->setup(setting, result);
    BattleScore::initialize(int(count), 1, 1000);
}

void BattleField::beginArea(int number) {
    // A member and not a local, since `waves` is handed its address and may read it after this
    // method has returned.
    areaInfo = {};
    areaInfo.areaNum = number;
    areaInfo.zakoLevel = 3;
    areaInfo.bossLevel = 7;
    waves->clear();
    waves->setup(&areaInfo);
    waves->AreaRandom(areaRandom);
    // Loading goes on from frame to frame; 600 of them are ten seconds. If that isn't enough, the
    // assertion leaves this method only, and the calling test goes on with an area that hasn't
    // started.
    for (int i = 0; i < 600 && !waves->IsReady(); i++) world.frame();
    ASSERT_TRUE(waves->IsReady());
    area->IsInAction(true);
    rules->areaStart();
    waves->startWaveBattle();
    frames(0.1f);
}

UnitBase* BattleField::addTo(const std::string& group, int member) {
    UnitBase* unit = addEnemy({0, 0, 10});
    // Replaces the id from addEnemy(): member 2 of group "1" becomes "g_1_2".
    unit->objId = ObjId("g_" + group + "_" + std::to_string(member));
    unit->EnemyBase()->groupId = group;
    return unit;
}

void BattleField::remove(UnitBase* unit) {
    units->removeUnit(unit);
    engine::destroy(unit->object());
    frames(0.1f);
}
