#include "tests/packer/ContentPacker.h"

namespace fs = std::filesystem;

// One wrong row, and home or a list fails for everybody, often only on the day on which it begins. Or the story ends,
// and nobody says why.
TEST_F(ContentPacker, TellsWhatWouldCloseTheGameOneDay) {
    std::vector<Mistake> mistakes;
    const auto add = [&](const std::string& table, const std::string& rows, const char* what) {
        const std::string name = table.substr(table.find('/') + 1);
        mistakes.push_back(
            {"tables/t~/" + table + ".json", "{\"" + name + "\": {\n" + rows + "}}", "t~/" + table + ".json:2", what});
    };
    const auto right = [&](const std::string& table, const std::string& rows) { // what the others name
        const std::string name = table.substr(table.find('/') + 1);
        const fs::path file = folder / "content/tables/right" / (table + ".json");
        fs::create_directories(file.parent_path());
        std::ofstream(file) << "{\"" << name << "\": {" << rows << "}}";
    };
    const auto ofServer = [&](const char* name, const std::string& text, const std::string& line, const char* what) {
        mistakes.push_back({std::string("server/") + name, text, name + (":" + line), what});
    };

    right("gacha_group", R"("gch_bare": {"prize": "prize_member"})");
    ofServer("gacha.json", "{\"headers\": [\n{\"gacha_group_id\": \"gch_bare\"}]}", "2", "\"gch_bare\" has no machine");
    add("gacha_group", R"("gch_~": {"prize": "prize_nobody"})", "no table \"prize_nobody\" has a prize");
    add("gacha_exchange", R"("gex_~": {"prize": "prize_nobody"})", "no table \"prize_nobody\" has a prize");
    add("catalog", R"("cbase_099_01": {"type": 30})", "no \"cbase_099_01\" in chara_base");
    add("arbeit_task", R"("task_~": {"failureRewardId": "arb_reward_smal"})", "have no \"arb_reward_smal\"");

    right("equipment_base", R"("arm_x": {"activeSkill": "skill_x", "materialExp": 1})");
    add("skillActive", R"("skill_x": {"shotId": "pshot_dust", "isNolockActivate": 1})", "its use would be lost");

    right("bingo_card", R"("bingo_x": {"cardMission": "bingo_x"}, "bingo_y": {"cardMission": "bingo_y"})");
    add("Bingo_Card_Mission/bingo_x", R"("1": {"values": ["often"]})", "whole number from 1 on");
    add("Bingo_Card_Mission/bingo_y", R"("1": {"values": ["0", "actress_006_001"]})", "whole number from 1 on");

    right("frontier", R"("fro_bare": {})");
    ofServer("frontiers.json", "{\"events\": {\n\"fro_bare\": {}}}", "2", "no row of frontier_map has it");
    add("frontier_map", R"("fro_map_~": {"frontierId": "fro_nobody"})", "no \"fro_nobody\" in frontier");
    add("Frontier_Hex/hexes_~", R"("1": {"questId": "story_roof"})", "no \"story_roof\" in stage_data_frontier");

    std::string residents = textIn(folder / "content/server/residents.json");
    residents.replace(residents.find("\"number\": 2"), 11, "\"number\": 1");
    ofServer("residents.json", residents, "1", "\"みなと\" has the number of \"ハルカ\"");

    const std::string festas = "{\"festa_001\": {\n\"street\": true,\n\"episodes\": {\"fes2_ep1\": 5}}}";
    ofServer("festas.json", festas, "2", "festa_product has no row");
    ofServer("festas.json", festas, "3", "belongs to \"festa_002\"");
    add("festa_facility", R"("stall_~": {"needResourceIds": ["fer_wod"]})", "did you mean \"fer_wood\"?");
    add("festa_facility", R"("stall_~": {"needResourceIds": ["fer_wood"]})", "\"needResourceAmounts\"");
    add("festa_product", R"("street_~": {"festaId": "festa_099"})", "no \"festa_099\" in festa");

    right("story_quest_section", R"("section_x": {"normal": "way_told", "hard": "way_told"},
        "section_y": {"scenario": "way_fought"})");
    add("story_quest_level", R"("way_told": {"questId": "story_roof"})",
        "the \"normal\" of a section needs a row of stage");
    add("story_quest_level", R"("way_fought": {"questId": "stage_001"})",
        "the \"scenario\" of a section needs a script");
    add("tutorial_progress", R"("main_~": {"sectionId": "section_099"})", "no \"section_099\" in story_quest_section");
    add("tutorial_progress", R"("main_~": {"next": "main_finsh"})", "did you mean \"main_finish\"?");
    add("tutorial_progress", R"("main_~": {"next": "none"})", "\"next\": is missing");

    const base::Value newcomer = base::readJson(textIn(folder / "content/server/newcomer.json"));
    ofServer("newcomer.json", base::writeJson(newcomer.without("capacities")), " ", "\"capacities\" is missing");
    expectTold(mistakes);
}
