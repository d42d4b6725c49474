/*
 * Gives the packer content with known mistakes and checks what it tells, then checks what a good
 * packing writes, replaces and leaves alone. Many tests gather rows of file, text, place and
 * expected words and hand them to expectTold(). The others write below folder / "content"
 * themselves, call pack() and search its answer, which is empty when nothing is wrong. revisions()
 * and the files below folder / "world" show what a packing has changed. In tests that pack several
 * times each step builds on the files and revisions that the one before has left, so their order
 * matters.
 */
#include "base/Folder.h"
#include "base/MsgPack.h"
#include "base/Value.h"
#include "engine/files/BundleFile.h"
#include "tests/packer/ContentPacker.h"

namespace fs = std::filesystem;

namespace {

// The texts have line breaks so that the mistake stands on a known line: the size without its
// comma is on the second line of its template, hence x~.template:2. A place may be just the end of
// a path, as sound.json:2 is for pregame_sound.json, and one without a number asks only for the
// file. Empty expected words are content with any message there.
TEST_F(ContentPacker, TellsFileAndPlaceOfAMistake) {
    // Several rows write the same path with different texts, such as tables/x~/actress.json, so
    // they can't all lie in the content at the same time. A message may tell a name that was put
    // together from the cell: type 9 on the third line of weapon_base.json is told as a missing
    // "step_09_01".
    expectTold({
        {"packaged/jp/title/x~.template", "Window\n    size = (1 2)\n", "x~.template:2", "\",\""},
        {"packaged/jp/title/x~.template", "Window\n    color = $nothing\n", "x~.template:2", "theme"},
        {"packaged/jp/title/x~.template", "Window\n    A\n    B\n        @Nobody\n", "x~.template:4", "component"},
        {"packaged/jp/title/x~.template", "X  made=Nobody\n", "x~.template:1", "no component \"Nobody\""},
        {"packaged/jp/title/x~.template", "X  made=Title.TermsWindow\n    A\n", "x~.template:1", "nothing else"},
        {"packaged/scenes/x~.scene", "Scene\n    A\n        colour = 1\n", "x~.scene:3", "field"},
        {"packaged/scenes/x~.scene",
         "Scene\n    Page\n        @Common.VexilHeader.BatteryView  chargingMark_=B\n        A\n            B\n        "
         "C\n            B\n",
         "x~.scene:3", "more than one"},
        {"packaged/tables/x~.json", "{\"x\": }", "x~.json", ""},
        {"packaged/x~.svg", "<svg", "x~.svg", "drawn"},
        {"packaged/x~.mov", "", "x~.mov", ".mov"},
        {"tables/x~/actress.json", "{\"actress\": {\n\"a\": {\n\"name\": 5}}}", "x~/actress.json:3", "text"},
        {"tables/x~/actress.json", "{\"actress\": {\n\"a\": {\"nome\": \"\"}}}", "x~/actress.json:2", "nome"},
        {"tables/x~/actress.json", "{\"actress\": {\n\"a\": {;", "x~/actress.json:2", "name"},
        {"packaged/tables/pregame_sound.json", "{\"pregame_sound\": {\n\"a\": {\"type\": \"\"}}}", "sound.json:2",
         "number"},
        {"packaged/tables/error_message.json", "{\"error_message\": {\n\"a\": {\"en\": \"\"}}}", "message.json:2",
         "\"jp\""},
        {"server/newcomer.json", "{\"parties\": {},\n\"resource\": {\"gould\": 5}}", "newcomer.json:2", "gould"},
        {"server/newcomer.json",
         "{\"parties\": {},\n\"actresses\": [{\"actress_id\": \"x\", \"actress_point\": 0, \"favorite_time\": 0}]}",
         "newcomer.json:2", "no row \"x\""},
        {"deployment.json", "{}", "deployment.json", "api"},
        {"bundles/x~/wave.anim", "Wave\n    length = long\n", "x~/wave.anim", "length"},
        {"bundles/x~/x.asset", "@LogicPersn\n    type = Enemy\n", "x~/x.asset:1", "no such kind"},
        {"bundles/x~/x.asset", "@UnitActionData  finishTime=1\n    Shot\n", "x~/x.asset:2", "no order \"Shot\""},
        {"bundles/x~/x.asset", "@UnitActionData  finishTime=1\n    Action  ActionName=act_x\n", "x~/x.asset:2",
         "no action \"act_x\""},
        {"bundles/x~/x.asset", "@UnitActionData  finishTime=1\n    Effect  actionTime=1  EffectName=fx\n",
         "x~/x.asset:2", "no effect \"fx\""},
        {"bundles/x~/x.asset", "@UnitActionData  finishTime=1\n    Effect  EffectName=ember_glow\n", "x~/x.asset:2",
         "without an actionTime"},
        {"bundles/x~/x.asset", "@UnitActionData  finishTime=1\n    LockOnSet  LockonInterestName=me\n", "x~/x.asset:2",
         "no interest \"me\""},
        {"bundles/x~/x.asset", "@LogicPerson\n    A\n        Pattern  actions=[act_x]\n", "x~/x.asset:3",
         "no action \"act_x\""},
        {"bundles/x~/x.asset", "@LogicPerson\n    A  multiJumpCond=jmp\n", "x~/x.asset", "jmp"},
        {"tables/x~/enemyParameter.json", "{\"enemyParameter\": {\n\"a~\": {\"logic\": [\"lgc_x\"]}}}",
         "enemyParameter.json:2", "no logic \"lgc_x\""},
        {"tables/x~/enemyParameter.json", "{\"enemyParameter\": {\n\"a~\": {\"baseId\": \"b\"}}}",
         "enemyParameter.json:2", "no enemy \"b\""},
        {"tables/x~/weapon_base.json", "{\"weapon_base\": {\n\"a~\": {\"category\": 1,\n\"type\": 9}}}",
         "x~/weapon_base.json:3", "no \"step_09_01\""},
    });
    // Without the rows the content has to pack in silence. This shows that the messages came from
    // the rows, and that expectTold() leaves nothing of them behind.
    EXPECT_EQ(pack(), "");
}

// Who plays with closed eyes knows what happens.
TEST_F(ContentPacker, TellsWhatIsSilent) {
    // A sound can be named by a button, by an event of a clip or by a table, and each way has its
    // row. A button that names none is a mistake too, and so is an effect whose file exists but
    // goes on for ever.
    expectTold({
        {"bundles/x~/x.template", "X\n    B\n        @UI.UIButtonEx\n", "x~/x.template:3", "\"B\" has no tappedSE_"},
        {"bundles/x~/x.template", "X\n    @UI.UIButtonEx  tappedSE_=bell\n", "x~/x.template:2", "no sound \"bell\""},
        {"bundles/x~/x.controller",
         "Controller\n    layers = [{name = Base, entry = A, states = [{name = A, clip = a}]}]\n"
         "    clips = [{name = a, length = 1, events = [{time = 0, call = playSE, with = bell}]}]\n",
         "x~/x.controller:3", "no sound \"bell\""},
        {"tables/x~/sound_effect.json",
         "{\"sound_effect\": {\n\"hum\": {\"fileName\": \"fly_hum\", \"bundleName\": \"se\"}}}",
         "x~/sound_effect.json:2", "goes on for ever"},
    });
}

// A battle would begin all the same, and stand still or never end.
TEST_F(ContentPacker, TellsWhatAStageLacks) {
    std::vector<Mistake> mistakes;
    const auto stage = [&](const std::string& cells, const char* what) {
        mistakes.push_back({"tables/x~/stage_data_update.json",
                            "{\"stage_data_update\": {\n\"a~\": {\"areaNum\": 2, \"map\": [\"map_001\", \"map_001\"],"
                            "\"wave\": [\"wave_101\", \"wave_101\"], \"resultBgm\": \"bgm_result\",\n" +
                                cells + "}}}",
                            "x~/stage_data_update.json:3", what});
    };
    // Lists of a stage run beside its areas: with areaNum 2, one script is one too few, even
    // though the script itself exists.
    stage("\"scriptFiles\": [\"battle_001\"]", "1 entries for 2 areas");
    stage("\"scriptFiles\": [\"battle_001\", \"battle_x\"]", "no script \"battle_x\"");
    stage("\"bgm\": [\"bgm_battle\", \"bgm_x\"]", "no music \"bgm_x\"");
    // Here the only area names a map or a wave that isn't there. The expected words are just the
    // column's name, as both columns share the rest of the row.
    for (const char* column : {"map", "wave"})
        mistakes.push_back(
            {"tables/x~/stage_data_update.json",
             std::string("{\"stage_data_update\": {\n\"a~\": {\"areaNum\": 1,\n\"") + column + "\": [\"x\"]}}}",
             "x~/stage_data_update.json:3", column});
    // A column that is missing has no line of its own, so the message points to the line where the
    // row begins.
    mistakes.push_back({"tables/x~/stage_data_update.json", "{\"stage_data_update\": {\n\"a~\": {\"areaNum\": 1}}}",
                        "x~/stage_data_update.json:2", "there is no \"wave\""});
    // Where nobody but the host could hurt them.
    for (auto [wave, what] :
         {std::pair{"wave_001", "can't hurt \"enemy_001\""}, {"wave_005", "whom it calls, \"enemy_001\""}})
        mistakes.push_back({"tables/x~/stage_data_update.json",
                            std::string("{\"stage_data_update\": {\"a~\": {\"wave\": [\"") + wave + "\"]}}}",
                            std::string(wave) + ".json", what});
    const auto group = [&](const char* cells, const char* what) {
        mistakes.push_back(
            {"tables/Wave_Data/x~.json", std::string("{\"x~\": {\n\"1\": {") + cells + "}}}", "x~.json:2", what});
    };
    // This condition needs trigger 0. Leaving out triggerGroup and naming 1.0 instead must lead to
    // the same message.
    group("\"condition\": \"setStartParam\"", "trigger 0");
    group("\"condition\": \"setStartParam\", \"triggerGroup\": [1.0]", "trigger 0");
    // Numbers of groups are written as fractions in these tables, yet the message has to name the
    // group as 7, like the keys.
    group("\"condition\": \"destroyAll\", \"triggerGroup\": [7.0]", "no group 7");
    group("\"condition\": \"always\"", "no condition \"always\"");
    group("\"enemy\": \"enemy_001\"", "without a condition");
    // A valid condition goes with each of the following cells, or the missing condition would be
    // told as in the row above and the wrong name might go unnoticed.
    group("\"condition\": \"destroyAll\", \"enemy\": \"enemy_x\"", "no enemy \"enemy_x\"");
    group("\"condition\": \"destroyAll\", \"formation\": \"form_x\"", "no formation \"form_x\"");
    group("\"condition\": \"destroyAll\", \"decideFunc\": \"x\"", "no function \"x\"");
    group("\"condition\": \"destroyAll\", \"defeatFunc\": \"x\"", "no function \"x\"");
    // The two names differ in the case of their second c and have to be written just so. The text
    // behind c_str() lives until the end of the call, which is enough, as group() copies it into a
    // string first.
    for (const char* way : {"autoVColony", "manualVcolony"})
        group((std::string("\"condition\": \"setStartMapFx\", \"decideFunc\": \"") + way + "\"").c_str(),
              "names no template of a core");
    // A treasure is found by area, group and member. 999 already fails at the group; the next row
    // has group 101, which exists, and fails only at its member 99.
    mistakes.push_back({"server/rewards.json",
                        "{\"stages\": {\n\"stage_001\": {\"treasures\": [{\"area\": 1, \"wave_id\": 999}]}}}",
                        "rewards.json:2", "no such group"});
    mistakes.push_back({"server/rewards.json",
                        "{\"stages\": {\n\"stage_001\": {\"treasures\": "
                        "[{\"area\": 1, \"wave_id\": 101, \"target\": 99}]}}}",
                        "rewards.json:2", "no member 99"});
    // A boss's members are its parts.
    mistakes.push_back({"server/rewards.json",
                        "{\"stages\": {\n\"stage_003\": {\"treasures\": "
                        "[{\"area\": 2, \"wave_id\": 101, \"target\": 4}]}}}",
                        "rewards.json:2", "only 3"});
    expectTold(mistakes);

    // Signals of scripts and legions aren't groups.
    std::ofstream(folder / "content/tables/Wave_Data/good.json")
        << "{\"good\": {\"1\": {\"condition\": \"waitScriptSignal\", \"triggerGroup\": [7.0]},"
           "\"2\": {\"condition\": \"destroyLegion\", \"triggerGroup\": [8.0]}}}";
    // These two groups wait for 7 and 8, and the file has no such groups. With destroyAll that is
    // a mistake, as the row for group 7 above expects; with these conditions the packing must
    // succeed.
    EXPECT_EQ(pack(), "");
}

// What the compiler would let through, and what the game would do otherwise than its writer meant.
// Each would be met by a player: no shot, no name, a battle's rewards that are lost.
TEST_F(ContentPacker, TellsWhatNamesNothing) {
    const auto row = [](const std::string& table, const std::string& cell) {
        return "{\"" + table + "\": {\n\"row_~\": {" + cell + "}\n}}";
    };
    expectTold({
        {"tables/m~/stage_reward.json", row("stage_reward", R"("catalogIds": ["gold", "silver"])"),
         "stage_reward.json:2", "\"silver\""},
        {"tables/m~/weapon_base.json", row("weapon_base", R"("shotId": "pshot_nobody")"), "weapon_base.json:2",
         "\"pshot_nobody_…\""},
        {"tables/m~/weapon_base.json", row("weapon_base", R"("passiveSkills": ["skill_nobody"])"), "weapon_base.json:2",
         "\"skill_nobody\""},
        {"tables/m~/weapon_base.json", row("weapon_base", R"("name": "WEAPON_MSG_NOBODY")"), "weapon_base.json:2",
         "no text \"WEAPON_MSG_NOBODY\""},
        {"tables/m~/playerShotEvent.json", row("playerShotEvent", R"("nodes": ["root", "muzle"])"),
         "playerShotEvent.json:2", "no model has a node \"muzle\""},
        {"tables/m~/enemyParameter.json",
         row("enemyParameter", R"("baseId": "enemy_001", "actionMain": ["act_010_brood"])"), "act_010_brood.asset:6",
         "plays this and has no \"childIds\" 0"},
        {"tables/m~/enemyParameter.json", row("enemyParameter", R"("baseId": "enemy_010", "childIds": [])"),
         "enemyParameter.json:2", "stays as its base has it"},
        {"bundles/pageAssets/x~/stall.svg", "<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"4\" height=\"4\"/>",
         "stall.svg", "hides bundles/layouterAssets/stall.template"},
        {"bundles/pageAssets/x~/roof.mat", "Material\n    shader = Corvanthe/Frontier/Cell\n", "roof.mat",
         "hides bundles/layouterAssets/roof.template"},
        {"tables/m~/attackEvent.json", row("attackEvent", R"("motionId": "d00")"), "attackEvent.json:2", "\"d00\""},
        {"tables/m~/attackEvent.json", row("attackEvent", R"("seIds": ["se_nobody"])"), "attackEvent.json:2",
         "\"se_nobody\""},
        {"tables/m~/playerBulletParameter.json", row("playerBulletParameter", R"("eventBulletId": "pbullet_nobody")"),
         "playerBulletParameter.json:2", "\"pbullet_nobody\""},
        {"tables/m~/playerBulletParameter.json", row("playerBulletParameter", R"("ballisticsId": "flight_nobody")"),
         "playerBulletParameter.json:2", "\"flight_nobody\""},
        {"tables/m~/playerBulletParameter.json", row("playerBulletParameter", R"("hitEffectId": "eff1_nobody")"),
         "playerBulletParameter.json:2", "\"eff1_nobody\""},
        {"tables/m~/story_quest_level.json", row("story_quest_level", R"("questId": "stage_nobody")"),
         "story_quest_level.json:2", "\"stage_nobody\""},
        {"tables/gacha/Gacha3_Prize/prize_box.json",
         "{\"prize_box\": {\n\"9\": {\"catalogId\": \"cbase_005_01\", \"rarity\": 4}}}", "prize_box.json:2",
         "\"cbase_005_01\" has 1 stars"},
        {"server/gacha.json", "{\"headers\": [\n{\"gacha_group_id\": \"gch_nobody\"}]}", "gacha.json:2", "gch_nobody"},
        {"server/gacha.json", "{\"headers\": [\n{\"end_at\": \"soon\"}]}", "gacha.json:2", "no time"},
        {"server/rewards.json", "{\"stages\": {\n\"stage_nobody\": {}}}", "rewards.json:2", "stage_nobody"},
        {"server/login.json", "{\"a\": 1,\n}", "login.json:2", ""},
        {"tables/m~/weapon_base.json", row("weapon_base", R"("shotId": "pshot_rifl")"), "weapon_base.json:2",
         "did you mean \"pshot_rifle\""},
    });
}

// Each cell is right by itself, and the player would be stuck, or see nothing.
TEST_F(ContentPacker, TellsWhatDoesNotFitTogether) {
    std::vector<Mistake> mistakes;
    const auto add = [&](const std::string& table, const std::string& cells, const char* what) {
        // Cuts off the folder: "Frontier_Hex/hexes_~" gives "hexes_~". Without a slash find()
        // gives npos, and npos + 1 is 0, so "memoca" stays whole.
        const std::string name = table.substr(table.find('/') + 1);
        mistakes.push_back(
            {"tables/t~/" + table + ".json", "{\"" + name + "\": {\n" + cells + "}}", "t~/" + table + ".json:2", what});
    };
    const auto row = [&](const std::string& table, const std::string& cells, const char* what) {
        add(table, "\"row_~\": {" + cells + "}", what);
    };
    row("festa_product", R"("counts": [-5])", "is below 0");
    // Events of type 2 need a poolSize in both tables. The number is 2 here and 2.0 in the next
    // row, and both spellings have to be understood as the same type.
    row("playerShotEvent", R"("eventType": 2, "effectId": "pbullet_gun")", "needs \"poolSize\"");
    row("attackEvent", R"("eventType": 2.0, "effectId": "pbullet_sword")", "needs \"poolSize\"");
    add("playerShotEvent", R"("pshot_x_3_1": {"eventType": 3, "effectId": "eff1_funnel", "count": 3, "poolSize": 1},
        "pshot_x_9_1": {"eventType": 3, "effectId": "eff1_funnel", "count": 1, "poolSize": 1})",
        "more than \"poolSize\"");
    row("attackEvent", R"("motionId": "b18")", "no attack looks for \"b18\"");
    row("playerBulletParameter", R"("hitEffectId": "eff1_hit")", "needs \"hitEffectScale\"");
    // The value is a ratio, so 120.0 looks like a percentage written in the wrong unit. The speed
    // in the next row is caught in the same way, by a bound: 60.0 is above 10.
    row("enemyBulletParameter", R"("damageRatio": 120.0)", "not a percentage");
    row("playerBallisticsParameter", R"("speed": 60.0)", "10 at most");
    // Rows belong to one combo by the beginning of their names. combo_x_0 and combo_x_1 make two
    // rows, while commandMax allows one.
    add("comboPattern", R"("combo_x_0": {"commandMax": 1.0}, "combo_x_1": {})", "has 2 rows");
    row("weapon_base", R"("comboId": "combo_swrod")", "did you mean \"combo_sword\"");
    // The shot exists for some commands only: a weapon of category 2 asks for it with 1, 2 and 3
    // as well, and finds nothing there.
    row("weapon_base", R"("category": 2, "shotId": "pshot_gun_8")", "for the commands 1, 2, 3");
    row("weapon_base", R"("memocaSlotCount": 3)", "two memory cards at most");
    // One cell can make another one necessary: a weapon that rises to level 20 has to say what it
    // gives as material.
    row("weapon_base", R"("maxLv": 20)", "needs \"materialExp\"");
    // Gold may be given again and again, so only the second id is told: nobody gains by a piece
    // that everybody has from the beginning.
    row("stage_reward", R"("catalogIds": ["gold", "wep_long"])", "everybody has this piece");
    row("memoca", R"("passiveSkillId": "skill_nobody")", "\"skill_nobody\"");
    // Other tables may name "stage_001", but this one looks for its stages in
    // stage_data_update_ev_sgl, where it isn't.
    row("update_ev_sgl_quest_level", R"("questId": "stage_001")", "no \"stage_001\" in stage_data_update_ev_sgl");
    // This time the key is wrong and not the cell: row_~ lacks the beginning that messages of this
    // table must have.
    row("system_message", R"("jp": "x")", "begin with \"SYSTEM_MSG_\"");
    row("festa_facility", R"("festaId": "festa_002", "prefabName": "house_9_9")", "no template \"house_9_9\"");
    row("festa_product", R"("festaId": "festa_002", "bgName": "harbour")", "no template \"harbour\"");
    row("chara_base", R"("spSkillIds": ["skill_leg_run"])", "names no npcAI");

    // Maps of the frontier: start 120, goal 130.
    const std::string start = R"("1": {"x": 0, "y": 0, "terminationHex": 120},)", map = "Frontier_Hex/hexes_~";
    add(map, start + R"("2": {"x": 0, "y": 1})", "the map has no goal");
    add(map, start + R"("2": {"x": 0, "y": 1, "terminationHex": 130}, "3": {"x": 0, "y": 1})", "has the same place");
    // The start is at y 0 and the goal at y 1. The third hex is at y 3, and as there is none at y
    // 2, no path of neighbours leads to it.
    add(map, start + R"("2": {"x": 0, "y": 1, "terminationHex": 130}, "3": {"x": 0, "y": 3})", "no way leads here");
    // requireMapItems says by position how many of an item a gate takes: [2] asks for two of item
    // 0, and the only hex that hints at item 0 gives one. The goal lies behind this gate, so it
    // can't be reached.
    add(map, start + R"("2": {"x": 0, "y": 1, "requireMapItems": [2]}, "3": {"x": 0, "y": 2, "terminationHex": 130},
        "4": {"x": 1, "y": 0, "itemHintIndexes": [0]})",
        "too few of these keys");
    // Two gates and keys for one: who opens the wrong one is stuck.
    add(map, start + R"("2": {"x": 0, "y": 1, "requireMapItems": [1], "terminationHex": 130}, "3": {"x": 1, "y": 0,
        "itemHintIndexes": [0]}, "4": {"x": 2, "y": 0, "requireMapItems": [1]})",
        "has taken some");
    mistakes.back().place = "hexes_~.json:3";

    // For waves the table's name is the name of the wave and its rows are the numbered groups, so
    // the cells have to bring their own keys.
    const auto group = [&](const std::string& cells, const char* what) { add("Wave_Data/waves_~", cells, what); };
    // Group 1 waits until 2 is destroyed, and 2 waits for 1, so neither would ever appear. Each
    // number exists, which is why looking up the names alone wouldn't find this.
    group(R"("1": {"condition": "destroyAll", "triggerGroup": [2.0]}, "2": {"condition": "destroyGroup",
        "triggerGroup": [1.0]})",
          "waits for 2, which waits");
    // Only the group "1" is here. A 0 must not be taken for "no group given": it is a number like
    // others and has to name a group.
    group(R"("1": {"condition": "destroyAll", "triggerGroup": [0.0]})", "no group 0");
    group(R"("1": {"condition": "waitStartSignal", "enemy": "enemy_001"})", "needs \"upperLevel\"");
    // Both conditions are known ones, but they say nothing without the numbers they are about, so
    // an absent triggerGroup is told instead of being read as an empty one.
    group(R"("1": {"condition": "setRandomBoss", "upperLevel": -1})", "needs a \"triggerGroup\"");
    group(R"("1": {"condition": "waitScriptSignal", "upperLevel": -1})", "needs a \"triggerGroup\"");
    group(R"("1": {"condition": "setStartMapFx", "decideFunc": "autoVColony"})", "names no template of a core");
    // A delay of 300.0 would be five minutes. The message reminds the writer of the unit, since
    // the number by itself is valid.
    group(R"("1": {"condition": "waitStartSignal", "appearDelay": 300.0})", "counts seconds");
    group(R"("1": {"condition": "waitStartSignal", "upperLevel": -1, "enemy": "enemy_912", "warning": "bossWarning"})",
          "stands in the briefing");

    // The row takes the shots away from its base by an empty list, while the action it plays still
    // wants shot 1. The message is expected at the action's file and not at the row.
    mistakes.push_back({"tables/t~/enemyParameter.json",
                        "{\"enemyParameter\": {\n\"row_~\": {\"baseId\": \"enemy_001\", \"shot\": [], \"actionMain\": "
                        "[\"act_004_guard\"]}}}",
                        "act_004_guard.asset", "has no \"shot\" 1"});
    // Either side could be too long; here it is the width, 3000 against 2048, while the height of
    // 4 is harmless.
    mistakes.push_back({"pictures/t~/com1_long.svg",
                        "<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"3000\" height=\"4\"/>", "com1_long.svg",
                        "2048 at most"});
    mistakes.push_back({"bundles/pageAssets/t~/x~.template", "X\n    @UI.UITextAutoMsgLoader  messageId_=WISH_TITLE\n",
                        "x~.template:2", "no text \"WISH_TITLE\""});
    mistakes.push_back({"bundles/scriptAssets/x~.txt", "a = 1\n{はい}", "x~.txt:2", "passed over"});
    // The folder of a script decides which functions it can call. The same getFestaPoint() is
    // tried here at home, in an area of a battle and in homemain, and each message has to name the
    // surroundings in its own words.
    mistakes.push_back({"bundles/scriptAssets/home/home_ako.txt", "a = 1\na = getFestaPoint()", "home_ako.txt:2",
                        "nobody offers getFestaPoint at home"});
    mistakes.push_back({"bundles/scriptAssets/battle/battle_hold.txt", "a = 1\na = getFestaPoint()",
                        "battle_hold.txt:2", "as the script of an area"});
    mistakes.push_back({"bundles/scriptAssets/homemain/homemain_main.txt", "a = 1\na = getFestaPoint()",
                        "homemain_main.txt:2", "at home"});
    mistakes.push_back({"bundles/scriptAssets/frontier/frontier_scr0003.txt",
                        "a = 1\nrequestBGM(\"bgm_roof\")\nplayBGM(\"bgm_home\")", "frontier_scr0003.txt:2",
                        "nothing plays \"bgm_roof\""});
    mistakes.push_back({"bundles/scriptAssets/laboratory/laboratory_main.txt", "a = 1\nhomeMainInit()",
                        "laboratory_main.txt:2", "in the laboratory"});
    expectTold(mistakes);
}

// Where a column is declared stands what it names.
TEST_F(ContentPacker, TellsWhatAColumnNamesInVain) {
    std::vector<Mistake> mistakes;
    const auto add = [&](const std::string& table, const std::string& column, const std::string& of) {
        mistakes.push_back({"tables/n~/" + table + ".json",
                            "{\"" + table + "\": {\n\"row_~\": {\"id\": \"row_~\",\n\"" + column + "\": \"nobody\"}}}",
                            "n~/" + table + ".json:3", "no \"nobody\" in " + of});
    };
    // The same wrong name is put into many columns. What differs is where each column looks: in a
    // table such as music, among files such as voices and templates, or among bundles. A column
    // that isn't checked at all would let "nobody" pass.
    add("map", "defaultBgm", "music");
    add("frontier_map", "bgm", "music");
    add("festa", "bgm", "music");
    add("gacha_group", "music", "music");
    add("story_quest_chapter", "bgm", "music");
    add("festa", "prologueScriptName", "festa_scenario");
    add("gacha_group", "vcrPrefab", "templates");
    add("battle_ui_icon", "icon", "status pictures");
    add("actress_voice", "homeAssetBundle", "voices");
    add("banner", "image", "bundles");
    add("home_scenario", "scriptName", "scripts");
    // The column holds the name of a file and not the id of a row, so it is looked up among the
    // archives and not in the table music itself.
    add("music", "fileName", "archives of music");
    add("story_quest_section", "tips", "tips");
    add("comboPattern", "skillId", "skillPassive");
    add("ex_actress", "cvId", "voice_actor_list");
    add("ex_actress", "namePlate", "layouterAssets");
    add("scenario_image", "textureName", "layouterAssets");
    const auto addCell = [&](const std::string& table, const std::string& cell, const char* what) {
        mistakes.push_back({"tables/n~/" + table + ".json", "{\"" + table + "\": {\n\"row_~\": {" + cell + "}}}",
                            "n~/" + table + ".json:2", what});
    };
    // Like the shotId of weapons, these three name only the beginning of ids. The message shows
    // this by the "_…" after the name.
    addCell("equipment_base", R"("exShotId": "pshot_nobody")", "no \"pshot_nobody_…\"");
    addCell("equipment_base", R"("exAttackId": "attack_nobody")", "no \"attack_nobody_…\"");
    addCell("equipment_base", R"("exComboId": "combo_nobody")", "no \"combo_nobody_…\"");
    // The names lie in lists here, and each entry has to be looked up. Two letters that changed
    // places must still be close enough for a suggestion.
    addCell("battleNavigatorSituation", R"("voiceIds": ["strat_01"])", "did you mean \"start_01\"");
    addCell("battleNavigatorSituation", R"("combinations": ["large"])", "in battleNavigatorCombination");
    addCell("battleNavigatorCombination", R"("voiceIds02": ["strat_01"])", "did you mean \"start_01\"");
    // The picture has to be there while the row for "photo" is packed. Without it that row would
    // be told for a missing name, and the clash between two pictures of the same name would go
    // untested.
    std::ofstream(folder / "content/bundles/layouterAssets/photo.svg") // battles have a "photo", too
        << "<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"4\" height=\"4\"/>";
    addCell("scenario_image", R"("textureName": "photo")", "pages or battles have another \"photo\"");
    // The beginning of a name decides where it is looked for: "com1_photo" is sought among the
    // bundles, so the photo.svg above doesn't help it.
    addCell("scenario_image", R"("textureName": "com1_photo")", "no \"com1_photo\" in bundles");
    std::ofstream(folder / "content/bundles/layouterAssets/item_photo.svg")
        << "<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"4\" height=\"4\"/>";
    // The picture exists, yet it lies in layouterAssets, and a name of this kind is expected in a
    // bundle of its own. So the message is about the place and not about a missing file.
    addCell("scenario_image", R"("textureName": "item_photo")", "in a bundle of that name");
    // A hex can name a script that runs before it. The expected place has no line number, so only
    // the file is checked.
    mistakes.push_back({"tables/n~/Frontier_Hex/hexes_~.json",
                        "{\"hexes_~\": {\n\"1\": {\"beforeScriptId\": \"nobody\"}}}", "hexes_~.json",
                        "no \"nobody\" in scripts"});
    expectTold(mistakes);
}

// An answer of the server would end in the middle, while somebody plays.
TEST_F(ContentPacker, TellsWhatTheServerCouldNotRead) {
    // The second one meets the first in its next round.
    const std::string festas = R"({
    "festa_001": {"start_at": "+10d", "end_at": "+12d", "rewards": [
        {"point": 1, "goods": [["gold", -1]]}],
        "distribution_end_at": "+13d"},
    "festa_002": {"start_at": "+1d", "distribution_end_at": "+2d", "end_at": "+4d", "every": "+8d"}})";
    // Both banners are wrong in their times. The first begins on day 5 and ends on day 3, so
    // nobody sees it. The second comes back every 5 days but lasts until day 7, so a new round
    // begins before the old one is over. Each end_at has its own line, 2 and 4, to tell the
    // messages apart.
    const std::string banners = R"({"banners": [{"start_at": "+5d",
        "end_at": "+3d"},
        {"every": "+5d",
        "end_at": "+7d"}]})";
    expectTold({
        {"server/exchange.json", "{\"groups\": [\n{\"group_id\": \"exg_supply\",\n\"items\": []}]}", "exchange.json:2",
         "\"groups\" needs \"expire_at\""},
        {"server/exchange.json", "{\"groups\": [\n{\"group_id\": \"exg_supply\",\n\"expire\": 0, \"items\": []}]}",
         "exchange.json:3", "nobody reads \"expire\" of \"groups\"; did you mean \"expire_at\"?"},
        {"server/login.json", "{\"events\": [], \"count_down\": {\n\"count_down_id\": \"countdown_parad\"}}",
         "login.json:2", "did you mean \"countdown_parade\"?"},
        {"server/festas.json", "{\n\"festa_1\": {}}", "festas.json:2", "no \"festa_1\" in festa"},
        {"server/festas.json", "{\"festa_001\": {\"rewards\": [\n{\"point\": 1, \"goods\": [[\"glod\", 1]]}]}}",
         "festas.json:2", "did you mean \"gold\"?"},
        {"server/home.json", "{\"banners\": [\n{\"banner_id\": \"banner_news\", \"end_at\": \"2027-01-01\"}]}",
         "home.json:2", "\"end_at\" is no time"},
        {"server/quests.json", "{\"begun\": {\n\"section_01\": {}}}", "quests.json:2", "did you mean \"section_001\""},
        {"server/quests.json", "{\"begun\": {},\n\"free\": [\"chapter_day\"]}", "quests.json:2",
         "did you mean \"chapter_dayoff\"?"},
        {"server/quests.json",
         R"({"talked_of": ["section_001", "section_003", "section_004", "section_005", "section_006",
            "section_007", "section_008"]})",
         "home_ako.txt", "there is no *onWon7"},
        {"server/words.json", "{\n\"words\": \"fool\"}", "words.json:2", "needs a list"},
        {"server/quests.json", "{\"free\": [],\n\"begun\": []}", "quests.json:2", "needs a map"},
        {"server/unlocks.json", "{\n\"main_finish\": [\"labo\"]}", "unlocks.json:2", "no \"labo\" in tutorial_flag"},
        {"server/rewards.json", // a stage without treasures is right
         "{\"stages\": {\"stage_001\": {},\n\"stage_002\": {\"treasures\": [{\"area\": 1, \"wave_id\": 999}]}}}",
         "rewards.json:2", "no such group"},
        {"server/inbox.json", "{\"presents\": [\n{\"catalog_id\": \"eqp_arm\", \"amount\": 1}]}", "inbox.json:2",
         "everybody has this piece"},
        {"server/inbox.json", "{\"presents\": [{\"catalog_id\": \"gold\",\n\"amount\": -5}]}", "inbox.json:2",
         "\"amount\" is below 0"},
        {"server/festas.json", festas, "festas.json:3", "\"goods\" is below 0"},
        {"server/festas.json", festas, "festas.json:4", "between its start and its end"},
        {"server/festas.json", festas, "festas.json:5", "\"festa_001\" is there at the same time"},
        {"server/home.json", banners, "home.json:2", "never there"},
        {"server/home.json", banners, "home.json:4", "never over"},
        {"server/bingo.json", "{\"card\": \"bingo_001\", \"end_at\": \"+9d\", \"deeds\": {\"bingo_clear\": 60}}",
         "bingo_001_missions.json:3", "nobody counts \"bingo_analyze\""},
        {"server/tutorial.json", "{\"gifts\": {}, \"account\": {\n\"units\": [{\"level\": 1}]}}", "tutorial.json:2",
         "\"units\""},
    });
}

TEST_F(ContentPacker, TellsWhatIsWrongInAScript) {
    std::vector<Mistake> mistakes;
    const auto add = [&](const char* text, const char* place, const char* what) {
        mistakes.push_back({"bundles/scriptAssets/x~.txt", text, place, what});
    };
    add("a = 1\nwaitSec(", "x~.txt:2:", "syntax error");
    add("waitSecs(1)", "x~.txt:1:", "nobody has a function waitSecs");
    // The call stands in a branch inside a function that nobody calls, so a trial run wouldn't
    // reach it. Arguments have to be counted from the text alone.
    add("func f()\n    if 1\n        waitSec()\n    end\nend", "x~.txt:3:", "waitSec takes 1 argument, not 0");
    add("func f(a)\nend\nf(1, 2)", "x~.txt:3:", "f takes 1 argument, not 2");
    // The function comes from the imported script, so its parameters must be known here too.
    add("import sample_tools\ngreeting()", "x~.txt:2:", "greeting takes 1 argument, not 0");
    // The first line gives count a value, so the message can only be about the misspelt name that
    // is read on the second line.
    add("count = 1\ncount = cuont + 1", "x~.txt:2:", "nothing gives \"cuont\" a value");
    add("a = 5 % 2", "x~.txt:1:", "there is no \"%\"");
    add("a = 1.5f", "x~.txt:1:", "write 1.5 without");
    // Labels are declared with a star but named by a text when a script jumps to them.
    add("*again\njumpto *again", "x~.txt:2:", "write the label as a text: \"again\"");
    add("a = 1\na + 1", "x~.txt:2:", "nobody uses this value");
    add("func f()\n    return {はい}\nend", "x~.txt:2:", "a line can't stand here");
    add("if {はい}\nend", "x~.txt:1:", "a line can't stand here");
    add("import tols", "x~.txt:1:", "there is no script \"tols\"");
    // The script exists by the time it is read, so the check for a missing script wouldn't catch
    // that it imports itself.
    add("import x~", "x~.txt:1:", "imports this script itself");

    // What the compiler would tell further down, or in other words.
    add("func f()\n    if 1\n        a = 1\nend\na = 2", "x~.txt:2:", "this \"if\" has no \"end\"");
    add("func f()\n    a = 1\n\nfunc g()\nend", "x~.txt:1:", "this \"func\" has no \"end\"");
    add("if 1\nend\nend", "x~.txt:3:", "this \"end\" ends nothing");
    add("a = 1\n{}", "x~.txt:2:", "nothing between { and }");
    add("a = 1\n{はい\nb = 2", "x~.txt:2:", "this { has no }");
    add("{はい\nb = \"c\"\n{いいえ}", "x~.txt:1:", "this { has no }");
    // The next line has quotes as well. A text that was allowed to go on across lines would end at
    // the first of them, and the mistake would be told too far down.
    add("a = 1\nb = \"c\nd = \"e\"", "x~.txt:2:", "no second \"");
    // Other parameters don't make it another function. The message stands at the second one and
    // names the line of the first.
    add("func f()\nend\nfunc f(a)\nend", "x~.txt:3:", "there is a function \"f\" on line 1");
    add("func f(a, a)\nend", "x~.txt:1:", "the parameter \"a\" is there twice");
    // A label can be reached only from its own function: *a lies outside f(), so the goto inside
    // it doesn't find it, though the name is right.
    add("*a\nfunc f()\n    goto \"a\"\nend", "x~.txt:3:", "*a lies in another function");
    add("goto \"a\"", "x~.txt:1:", "there is no label *a");

    // Names of what isn't there, also through functions that hand them on.
    add("playAnimAvatar(0, \"n99\")", "x~.txt:1:", "mirel_state_list has no \"n99\"");
    // The face is handed to say(), which comes from the imported script. To find this mistake the
    // packer has to know what that function does with its third argument.
    add("import story_cast\nsay(ako, \"\", \"face_099\")", "x~.txt:2:", "there is no face \"face_099\"");
    add("import story_cast\nwho = \"cbase_099_01\"\ncast(who, \"ako\")", "x~.txt:3:", "\"cbase_099_01\"");
    add("playNodeScale(\"camra\", \"linear\", 1)", "x~.txt:1:", "has a node \"camra\"");
    // The node is right this time, so that the second argument is reached and the curve is what
    // gets told.
    add("playNodeScale(\"camera\", \"linar\", 1)", "x~.txt:1:", "no curve \"linar\"");
    add("createStage(\"rof\")", "x~.txt:1:", "no template \"rof\"");
    add("playMovie(\"mov_cats.webm\")", "x~.txt:1:", "has no \"mov_cats.webm\"");
    // This one can't go through add(), since it depends on the folder: lines between { and } are a
    // mistake in a script for battles.
    mistakes.push_back({"bundles/scriptAssets/battle/battle_x~.txt", "a = 1\n{はい}",
                        "battle_x~.txt:2:", "nobody shows lines here; use requestTalkBattle"});
    expectTold(mistakes);
    // The beginning of a script's name says which folder it belongs into, so sample_talk.txt is
    // misplaced in b/. The file is written after expectTold() to keep its message out of the rows
    // above.
    fs::create_directories(folder / "content/bundles/scriptAssets/b");
    std::ofstream(folder / "content/bundles/scriptAssets/b/sample_talk.txt") << "a = 1";
    EXPECT_NE(pack().find("belongs into the folder \"sample/\""), std::string::npos);
}

// Whatever the game couldn't open, or would open as something else. All that is wrong is told at once.
TEST_F(ContentPacker, TellsAllMistakesThatTheGameWouldStumbleOver) {
    // A type of its own, because these mistakes aren't handed to expectTold(): all files of a set
    // lie in the content together, and one packing has to tell all of them.
    struct Mistake {
        const char* file;
        std::string text;
        const char *place, *what;
    };
    std::string levels;
    for (int i = 0; i < 40; i++) levels += std::string(size_t(i) * 4, ' ') + "A\n";
    const std::vector<Mistake> stages[] = {
        {
            {"packaged/a/brackets.template", "A  x=" + std::string(100'000, '['), "brackets.template:1", "32 brackets"},
            {"packaged/a/levels.template", levels, "levels.template:33", "32 levels"},
            {"packaged/a/colour.template", "Window\n    @Image  color=#0a111fpx\n", "colour.template:2", "#rrggbb"},
            {"packaged/a/self.template", "Self\n    Row  template=a/self\n", "self.template:2", "includes"},
            {"packaged/a/one.template", "One\n    Row  template=a/two\n", "two.template:2", "includes"},
            {"packaged/a/two.template", "Two\n    Row  template=a/one\n", "two.template:2", "includes"},
            {"packaged/a/settings", "Settings\n    nobody = {border = (1, 1, 1, 1)}\n", "a/settings:2", "nobody"},
            {"packaged/b/settings", "Settings\n    x = {border = (1, 1)}\n", "b/settings:2", "four numbers"},
            {"packaged/b/x.txt", "one\ntwo \xff\n", "x.txt:2", "UTF-8"},
            {"packaged/a/broken.png", "\x89PNG\r\n\x1a\n", "broken.png", ""},
            {"packaged/a/broken.ttf", "a font", "broken.ttf", "font"},
            {"packaged/a/broken.ogg", "a sound", "broken.ogg", ""},
            {"bundles/x/x.shader", "shader X\npass\nfragment\nvoid main() {\n    oColour = nobody;\n}\nend\n",
             "x.shader:5", "nobody"},
            {"bundles/x/wave.anim", "Wave\n    loop = true\n    length = long\n", "wave.anim:3", "length"},
            {"bundles/x/x.controller",
             "X\n    parameters = {Go = trigger}\n    layers = [{name = Base, states = [{name = Idle, clip = "
             "gone}]}]\n",
             "x.controller:3", "gone"},
            {"tables/music.json", "{\"music\": {\n\"a\": {},\n\"a\": {}}}", "music.json:3", "twice"},
        },
        {
            {"packaged/a/line.template", "Window\n    A\n        @Animator  controller={line = \"Main(\"}\n",
             "line.template:3", "bracket"},
            {"packaged/a/x.asset",
             "@Container.AssetHolderNodes\n    keys_ = [door, door]\n    values_ = [(0, 0, 0), (1, 1, 1)]\n",
             "x.asset:2", "twice"},
            {"packaged/a/glass.mat", "Material\n    shader = Engine/Widgt\n", "glass.mat:2", "no shader"},
            {"packaged/a/ice.mat", "Material\n    shader = Engine/Widgt\n", "ice.mat:2", "no shader"},
            {"packaged/a/pane.template", "Pane\n    A\n        @MeshRenderer  materials=[{shader = Engine/Widgte}]\n",
             "pane.template:3", "no shader"},
        },
    };
    // The first set writes over this table, and the cleaning up below removes it, so its text is
    // kept to be put back.
    const std::string music = textIn(folder / "content/tables/music.json");
    // A good packing comes first, so that there is a world to compare with after the failed ones.
    ASSERT_EQ(pack(), "");
    const std::string packaged = textIn(folder / "world/packaged.bundle"), lists = revisions().describe();
    // A scene that the game needs is taken away while the first set is packed. The moved file
    // waits outside content, where the packer doesn't look.
    fs::rename(folder / "content/packaged/scenes/title.scene", folder / "title.scene");
    for (const auto& mistakes : stages) {
        for (const Mistake& m : mistakes) {
            fs::create_directories((folder / "content" / m.file).parent_path());
            std::ofstream(folder / "content" / m.file) << m.text;
        }
        const std::string said = pack();
        for (const Mistake& m : mistakes) {
            const size_t line = said.find(m.place);
            // An ASSERT, since the substr() below would throw if the place isn't found.
            ASSERT_NE(line, said.npos) << m.place << " isn't told:\n" << said;
            // Only the rest of this one line is searched. Otherwise the words could come from the
            // message about another file.
            EXPECT_NE(said.substr(line, said.find('\n', line) - line).find(m.what), said.npos)
                << said.substr(line, 300);
        }
        // True for the first set only: the address of its vector is the address of the array. The
        // scene goes back here, so the second set is packed with it in place.
        if (&mistakes == stages) {
            EXPECT_NE(said.find("title.scene: is missing"), said.npos) << said;
            fs::rename(folder / "title.scene", folder / "content/packaged/scenes/title.scene");
        }
        // The first set's music.json goes too, and the next statement restores it. Otherwise the
        // second set would be told about a missing table.
        for (const Mistake& m : mistakes) fs::remove(folder / "content" / m.file);
        std::ofstream(folder / "content/tables/music.json") << music;
    }
    // Both packings have failed by now. The bundle must be the same byte for byte, and the
    // revisions too, or clients would be sent to a world that is half made.
    EXPECT_EQ(textIn(folder / "world/packaged.bundle"), packaged) << "a world with mistakes is none";
    EXPECT_EQ(revisions().describe(), lists);
    EXPECT_EQ(pack(), "");
}

TEST_F(ContentPacker, MakesATemplateThatNobodyHasWritten) {
    fs::create_directories(folder / "content/packaged/shop");
    // The file has a single line and no children. made= names a class, and the packer has to add
    // the nodes that this class refers to.
    std::ofstream(folder / "content/packaged/shop/Terms.template") << "Terms  made=Title.TermsWindow\n";
    ASSERT_EQ(pack(), "");
    auto packaged = engine::BundleFile::open(folder / "world/packaged.bundle");
    const auto* entry = packaged->find("shop/Terms.template");
    ASSERT_TRUE(entry);
    // Unpacks the entry in the way of the packed trees, so the test sees the nodes as they lie in
    // the bundle and not as the text was written.
    const base::Value tree = MsgPack::JsonTablePacker::UnpackHashtable({entry->bytes.begin(), entry->bytes.end()});
    EXPECT_EQ(tree["name"], "Terms");
    EXPECT_GT(tree["children"].asList().size(), 1u) << "a child for each reference of the window";
}

// Several features write at the same time, each in its own folder.
TEST_F(ContentPacker, JoinsWhatFeaturesBring) {
    const fs::path tables = folder / "content/tables";
    const auto bring = [&](const char* feature, const char* table, const std::string& rows) {
        fs::create_directories(tables / feature);
        std::ofstream(tables / feature / (std::string(table) + ".json")) << "{\"" << table << "\": {\n"
                                                                         << rows << "\n}}";
    };
    // Each feature brings rows for two tables, from two folders. The ids differ by the feature's
    // name, so joining them must give no message.
    for (const char* feature : {"market", "fair"}) {
        bring(feature, "system_message", std::string("\"SYSTEM_MSG_") + feature + "\": {\"jp\": \"x\"}");
        bring((std::string(feature) + "~").c_str(), "sound_effect",
              std::string("\"") + feature + "_tap\": {\"volume\": 0.5}");
    }
    fs::create_directories(folder / "content/pictures/market");
    std::ofstream(folder / "content/pictures/market/com1_market.svg")
        << "<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"4\" height=\"4\"/>";
    EXPECT_EQ(pack(), "");

    bring("fair", "system_message", "\"SYSTEM_MSG_a\": {\"jp\": \"x\"},\n\"SYSTEM_MSG_market\": {\"jp\": \"y\"}");
    std::string said = pack();
    EXPECT_NE(said.find("market/system_message.json:2"), said.npos) << said;
    EXPECT_NE(said.find("told twice"), said.npos) << said;

    bring("fair", "system_message", "\"SYSTEM_MSG_a\": {\"jp\": 5}");
    EXPECT_NE(pack().find("fair/system_message.json:2"), said.npos) << "a mistake is told where it stands";
    fs::remove(tables / "fair/system_message.json");

    bring("fair", "universal_fade",
          "\"a\": {\"ruleTexName\": \"com1_market\"},\n\"b\": {\"ruleTexName\": \"com1_nobody\"}");
    said = pack();
    EXPECT_NE(said.find("fair/universal_fade.json:3"), said.npos) << said;
    EXPECT_NE(said.find("there is no \"com1_nobody\" in bundles"), said.npos) << said;
    EXPECT_EQ(said.find("com1_market"), said.npos) << said;
}

TEST_F(ContentPacker, WhatOneOwnsCanBeSeen) {
    // Writes a table into the folder owned. Calling it again for the same table replaces its rows:
    // the second accessory_base below takes the place of the first.
    const auto bring = [&](const char* table, const std::string& rows) {
        fs::create_directories(folder / "content/tables/owned");
        std::ofstream(folder / "content/tables/owned" / (std::string(table) + ".json")) << "{\"" << table << "\": {\n"
                                                                                        << rows << "\n}}";
    };
    fs::create_directories(folder / "content/bundles/acs1_hat");
    std::ofstream(folder / "content/bundles/acs1_hat/note.txt") << "a hat";
    bring("avatarAttachment", R"("hat": {"categoryType": "accessory", "modelName": "acs1_hat"},
        "lost": {"categoryType": "accessory", "modelName": "acs1_lost"})");
    bring("accessory_base", R"("hat": {"attachmentId": "hat", "regionMask": 0, "hairId": ""})");
    // The attachment "lost" has a model that nobody packs, and still nothing is told, because no
    // accessory uses it yet. It becomes a mistake further down, as soon as a row owns it.
    EXPECT_EQ(pack(), "");

    // Two mistakes in the way of naming: cap uses the attachment of another name, and lost names
    // one without a packed model. Both rows lack the regionMask that the good row had.
    bring("accessory_base", R"("cap": {"attachmentId": "hat"}, "lost": {"attachmentId": "lost", "hairId": "curls"})");
    bring("avatarParts", R"("sleeve": {"modelName": "arm1_001_01", "attachID": ["", "fan"]})");
    bring("parts_change", R"("gown": {"accesoryList": ["hat", "hat"], "changeIdList": ["", "chr1_005_99_001"]})");
    // The hat is an accessory, so it can't serve as a weapon in the hand. The twig leaves its
    // attachment out, which is told as a search for an empty name.
    bring("weapon_base", R"("stick": {"category": 1, "type": 0, "attachmentId": "hat"}, "twig": {"category": 2})");
    bring("costume_base", R"("gown": {"costumeNumber": 3, "faceId": "hat"})");
    bring("chara_base", R"("somebody": {"defaultCostume": "gown", "preferenceId": "sweets"})");
    // All rows are packed at once, so one broken table must not keep the others from being
    // checked.
    const std::string said = pack();
    for (const char* problem :
         {"name the row of avatarAttachment like the accessory", "nobody packs its model \"acs1_lost\"",
          "\"hat\" is no shortWeapon", "avatarAttachment has no \"\"", "avatarParts has no \"gown\"",
          "chara_preference has no \"sweets\"", "\"regionMask\": is missing", "avatarAttachment has no \"curls\"",
          "avatarAttachment has no \"fan\"", "avatarParts has no \"chr1_005_99_001\""})
        EXPECT_NE(said.find(problem), said.npos) << problem << " isn't in: " << said;
}

TEST_F(ContentPacker, AChangeShowsOnlyWhereItBelongs) {
    const fs::path cache = folder / "world/cache", unused = cache / "0.slim.png",
                   page = folder / "world/pages/old.html";
    fs::create_directories(page.parent_path());
    std::ofstream(page) << "of an event that is over";
    std::ofstream(unused) << "of a picture that is another one now";
    // Everything in the cache looks an hour old before the packing. What is still used has to
    // survive all the same, so age alone can't decide what is thrown away.
    for (const auto& entry : fs::directory_iterator(cache))
        fs::last_write_time(entry, fs::file_time_type::clock::now() - std::chrono::hours(1));
    ASSERT_EQ(pack(), "");
    EXPECT_FALSE(fs::exists(unused));
    EXPECT_FALSE(fs::exists(page)) << "its author has deleted it";
    EXPECT_FALSE(fs::is_empty(page.parent_path()));
    EXPECT_FALSE(fs::is_empty(cache)) << "all pictures would be drawn anew each time";
    base::Value first = revisions();
    auto packaged = engine::BundleFile::open(folder / "world/packaged.bundle");
    ASSERT_TRUE(packaged);
    EXPECT_TRUE(packaged->find("Sound/title.acb.bytes"));
    EXPECT_TRUE(packaged->find("tables/assetbundle.json.bytes"));

    fs::remove(folder / "world/packed"); // or it wouldn't pack again
    ASSERT_EQ(pack(), "");
    EXPECT_EQ(revisions(), first) << "the same content gives the same files";

    EXPECT_TRUE(fs::exists(folder / "world/festas.json"));
    // The world had a file made from this one. With its source gone it must go as well, not stay
    // as the last packing left it.
    fs::remove(folder / "content/server/festas.json");
    ASSERT_EQ(pack(), "");
    EXPECT_FALSE(fs::exists(folder / "world/festas.json")) << "festas would go on";
    // A new bundle may change the list of common files only. If the list of tables changed too,
    // players would have to load it again for nothing.
    fs::create_directories(folder / "content/bundles/chr3_1001");
    std::ofstream(folder / "content/bundles/chr3_1001/note.txt") << "hello";
    ASSERT_EQ(pack(), "");
    EXPECT_EQ(revisions()["sheet"], first["sheet"]);
    EXPECT_NE(revisions()["common"], first["common"]);
    // The revision is part of the file's name, so the list of the first packing can lie beside the
    // new one.
    fs::path old = folder / ("world/assets/common/Android/common." + std::to_string(first["common"].asInt64()));
    EXPECT_TRUE(fs::exists(old)) << "a running client can finish";

    // Taken anew, because the bundle above has already changed "common" since the first packing.
    const base::Value known = revisions();
    // An added line break changes the bytes but not the meaning, and that is enough to give
    // "sheet" a new revision.
    std::ofstream(folder / "content/server/exchange.json", std::ios::app) << "\n";
    ASSERT_EQ(pack(), "");
    EXPECT_NE(revisions()["sheet"], known["sheet"]) << "players look at old prices";
    EXPECT_EQ(revisions()["common"], known["common"]);
}

// Nobody waits for what is there. What changes in content/ is looked at above.
TEST_F(ContentPacker, PacksOnlyWhenSomethingHasChanged) {
    // The packer is copied so that its time can be changed further down without touching the one
    // that was built. The library is linked beside it, where the copy can find it, and program is
    // set to the copy so that pack() runs that one.
    const fs::path own = folder / "bin", page = folder / "world/pages/old.html";
    fs::create_directories(own);
    fs::copy(program, own / "packer");
    fs::create_symlink(program.parent_path() / "libgame.so", own / "libgame.so");
    program = own / "packer";
    // Tells whether a packing took place, by its effect: the page has no source in the content, so
    // a real packing removes it, while a packer that finds nothing to do leaves it. In both cases
    // there must be no message.
    const auto packs = [&] {
        fs::create_directories(page.parent_path());
        std::ofstream(page) << "of an event that is over"; // each packing takes it away
        EXPECT_EQ(pack(), "");
        return !fs::exists(page);
    };
    EXPECT_TRUE(packs());

    // What editors leave for a while is no content.
    for (const char* place : {"tables", "bundles/pageAssets", "server", "files", "packaged/tables"})
        for (const char* name : {".catalog.json.swp", "catalog.json~", "#catalog.json#", "catalog.json.orig"})
            std::ofstream(folder / "content" / place / name) << "{";
    // Each of those files holds a lone bracket, which would be a mistake in a real table. So this
    // also shows that they aren't read.
    EXPECT_FALSE(packs()) << "nothing has changed";

    // The content is unchanged here, but something that was packed is missing. The packer must
    // look at its results as well as at its sources, and make the lost file again.
    const fs::path bundle = *base::filesBelow(folder / "world/assets/common").begin();
    fs::remove(bundle);
    EXPECT_TRUE(packs());
    EXPECT_TRUE(fs::exists(bundle));

    fs::last_write_time(program, fs::file_time_type::clock::now());
    EXPECT_TRUE(packs()) << "another packer may make another world";
}

// Games that still run have the lists of yesterday.
TEST_F(ContentPacker, KeepsForADayWhatWasReplaced) {
    // Makes all packed files 30 hours old, changes the text of one bundle and packs. The result is
    // sorted by the set, as includes() and set_difference() below require.
    const auto packWith = [&](const char* text) {
        const fs::path assets = folder / "world/assets", note = folder / "content/bundles/chr3_1001/note.txt";
        for (const fs::path& file : base::filesBelow(assets)) // as if it had been packed long ago
            fs::last_write_time(file, fs::file_time_type::clock::now() - std::chrono::hours(30));
        fs::create_directories(note.parent_path());
        std::ofstream(note) << text;
        EXPECT_EQ(pack(), "");
        const std::vector<fs::path> files = base::filesBelow(assets);
        return std::set(files.begin(), files.end());
    };
    // The three are made from left to right, and each works on the world that the one before has
    // left. In the second packing the files of "one" are old but were in use until now, so they
    // stay. Before the third they are made old again, and now they have been out of use for more
    // than a day.
    const std::set<fs::path> first = packWith("one"), second = packWith("two"), third = packWith("three");
    EXPECT_TRUE(std::ranges::includes(second, first)) << "it has only just been replaced";
    // Asks only that some file of the first packing is gone. Files that the note doesn't affect
    // are still in use and remain in all three sets.
    EXPECT_FALSE(std::ranges::includes(third, first)) << "that was a day ago";
    std::set<fs::path> replaced;
    // What the second packing has added is just what the third one replaces, so it has to be there
    // still.
    std::ranges::set_difference(second, first, std::inserter(replaced, replaced.end()));
    EXPECT_TRUE(std::ranges::includes(third, replaced));
}

}
