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

// A newcomer would stand in a lesson for ever, and whoever wins or draws something would get an error.
TEST_F(ContentPacker, TellsWhatNewcomersAndTheServerNeed) {
    using base::Value;
    std::vector<Mistake> mistakes;
    const auto read = [&](const std::string& file) { return base::readJson(textIn(folder / "content" / file)); };
    const auto wrong = [&](const std::string& file, const Value& text, const std::string& in,
                           const std::vector<std::string>& told) {
        for (const std::string& what : told) mistakes.push_back({file, base::writeJson(text), in, what});
    };
    const auto without = [](const Value& list, const char* key, const std::set<std::string>& ids) {
        std::vector<Value> left;
        for (const Value& one : list.asList())
            if (!ids.contains(std::string((key ? one[key] : one).asText()))) left.push_back(one);
        return Value(left);
    };

    const Value tutorial = read("server/tutorial.json"), &account = tutorial["account"];
    const Value poor = account.with("units", without(account["units"], "unit_id", {"cbase_005_01"}))
                           .with("costumes", without(account["costumes"], nullptr, {"chr1_005_01_001"}))
                           .with("weapons", Value::list({}))
                           .with("equipments", Value::list({}))
                           .with("items", without(account["items"], "item_id", {"prs_flowers", "prs_record"}));
    wrong("server/tutorial.json", Value::map({{"account", poor}, {"gifts", Value::map()}}), "tutorial.json:",
          {"needs \"cbase_005_01\"", "needs a blade", "needs a gun", "needs arms", "needs legs",
           "needs a row of \"present\"", "needs \"cbase_004_01\""});
    const Value girls = read("tables/chara_base.json")["chara_base"], costumes = read("tables/home/costume_base.json");
    const Value plain = girls.with("cbase_005_01", girls["cbase_005_01"].without("defaultCostume"));
    wrong("tables/chara_base.json", Value::map({{"chara_base", plain}}),
          "tutorial.json:", {"needs \"chr1_005_01_001\""});
    wrong("tables/home/costume_base.json",
          Value::map({{"costume_base", costumes["costume_base"].without("chr1_005_10_001")}}),
          "tutorial.json:", {"\"chr1_005_10_001\" in \"costume_base\""});

    const Value gacha = read("server/gacha.json");
    const auto withFirst = [&](const std::function<Value(const Value&)>& change) {
        std::vector<Value> headers;
        for (const Value& header : gacha["headers"].asList())
            if (const Value now = header["type"].asText() == "tutorial" ? change(header) : header; !now.isNull())
                headers.push_back(now);
        return gacha.with("headers", headers);
    };
    const Value noFirst = withFirst([](const Value&) { return Value(); });
    wrong("server/gacha.json", noFirst, "gacha.json:", {"or take this lesson and \"main_gachaTicket\" out"});
    wrong("server/gacha.json", withFirst([](const Value& header) { return header.without("every"); }),
          "gacha.json:", {"always on"});
    const auto dear = [](const Value& header) {
        const Value ticket = header["bulk"]["cost"]["ticket"].with("amount", 11);
        return header.with("bulk", header["bulk"].with("cost", Value::map({{"ticket", ticket}})));
    };
    wrong("server/gacha.json", withFirst(dear), "gacha.json:", {"not 11 of \"ticket_001_01\""});
    const Value quests = read("server/quests.json");
    wrong("server/quests.json",
          quests.with("sections", quests["sections"].with("section_000", Value::map({{"start_at", "+1d"}})))
              .with("chapters", quests["chapters"].with("chapter_01_01", Value::map({{"expire_at", "+30d"}}))),
          "quests.json:", {"\"section_000\": a newcomer's lesson", "\"chapter_01_01\": a newcomer's lesson"});

    const std::pair<const char*, std::vector<const char*>> named[] = {
        {"tables/catalog.json", {"gold", "gem", "energy", "gacha_point"}},
        {"tables/gacha/catalog.json", {"ticket_001_01", "ticket_010_01"}},
        {"tables/laboratory/catalog.json", {"medal_001_01"}},
        {"tables/party/catalog.json", {"ticket_012_01"}},
        {"tables/result/catalog.json", {"cube_001_01", "cube_002_01", "cube_003_01"}}};
    for (const auto& [file, ids] : named) {
        Value rows = read(file)["catalog"];
        std::vector<std::string> told;
        for (const char* id : ids) {
            rows = rows.without(id);
            told.push_back("\"" + std::string(id) + "\" is missing");
        }
        wrong(file, Value::map({{"catalog", rows}}), "tables/catalog.json", told);
    }
    expectTold(mistakes);

    // What it advises.
    const auto put = [&](const char* file, const Value& text) {
        std::ofstream(folder / "content" / file) << base::writeJson(text);
    };
    const Value lessons = read("tables/tutorial_progress.json")["tutorial_progress"],
                last = lessons["main_unitEnhance"].with("next", "main_finish");
    put("server/gacha.json", noFirst);
    put("server/tutorial.json", tutorial.with("gifts", tutorial["gifts"].without("main_gachaTicket")));
    put("tables/tutorial_progress.json",
        Value::map({{"tutorial_progress",
                     lessons.without("main_gachaTicket").without("main_viewGacha").with("main_unitEnhance", last)}}));
    EXPECT_EQ(pack(), "");
}
