/*
 * Packs content with one mistake at a time and checks that the packer names the place and says
 * what is wrong. Rows that are right go straight into the folder; wrong ones are only collected,
 * as file, text, place and expected words, and handed over together at the end of a test. So a
 * wrong row can lean on right rows of its own test. Where pack() is expected to return an empty
 * text, the content so far has to pass without any complaint, which shows that the packer doesn't
 * grumble about unusual but valid rows.
 */
#include "tests/packer/ContentPacker.h"

namespace fs = std::filesystem;

namespace {

// Rows that are wrong, each in a file of its own.
class Slips : public ContentPacker {
protected:
    void add(const std::string& table, const std::string& rows, const std::string& what) {
        // A table in a folder of its own is called by what follows the slash:
        // "Frontier_Hex/hexes_~" gives "hexes_~". Without a slash find gives npos, and npos + 1
        // wraps to 0, so the whole name stays. A second slash would stay in the name.
        const std::string name = table.substr(table.find('/') + 1);
        mistakes.push_back(
            {"tables/t~/" + table + ".json", "{\"" + name + "\": {\n" + rows + "}}", "t~/" + table + ".json:2", what});
    }
    // Writes at once, unlike add, so that pack() sees it from here on. There is one file for each
    // table: a second call for the same table in a test replaces the rows of the first. Whatever
    // has to stand together must come in one call.
    void right(const std::string& table, const std::string& rows) const { // what the others name
        const std::string name = table.substr(table.find('/') + 1);
        // The folder is made from the file's parent, not from "right" alone, because a table such
        // as "Wave_Data/drawn" brings a folder with it.
        const fs::path file = folder / "content/tables/right" / (table + ".json");
        fs::create_directories(file.parent_path());
        std::ofstream(file) << "{\"" << name << "\": {" << rows << "}}";
    }
    // Here the caller gives the whole text and so has to count its lines: line breaks are put into
    // the texts below just so that the slip gets a line of its own. The line is text and not a
    // number, so that " " can ask for a complaint that names the file but no line.
    void ofServer(const char* name, const std::string& text, const std::string& line, const std::string& what) {
        mistakes.push_back({std::string("server/") + name, text, name + (":" + line), what});
    }

    // Grows while a test runs and is checked as a whole by expectTold. GoogleTest makes a new
    // object for each test, so nothing is left over from the one before.
    std::vector<Mistake> mistakes;
};

}

// One wrong row, and home or a list fails for everybody, often only on the day on which it begins. Or the story ends,
// and nobody says why.
TEST_F(Slips, TellsWhatWouldCloseTheGameOneDay) {
    // A story names its questions itself, and a prologue can take the tips away by what it calls.
    right("quest_quiz_recipe",
          R"("quiz_own": {"life": 1, "timelimitSeconds": 9, "AnswerNumber": 2, "msgSheetId": "quiz_roof"})");
    // The prologue that comes with the content is changed, not a new one written. Its call is
    // exchanged for sky(), and the pack() below must still pass: the tips may be taken away by
    // what the prologue calls, not only by its own text.
    const fs::path prologue = folder / "content/bundles/scriptAssets/festa/festa_opening.txt";
    const std::string opening = textIn(prologue), uncovering = "setTipsEnabled(0)";
    // If the prologue lost this call, find would give npos, and replace would throw. Stopping here
    // tells plainly that the test no longer fits the content.
    ASSERT_NE(opening.find(uncovering), opening.npos);
    std::ofstream(prologue) << std::string(opening).replace(opening.find(uncovering), uncovering.size(), "sky()");
    right("scenario_image", R"("curtain": {"textureName": "com1_rule_home", "ufadeId": "fade_picture"})"); // a bundle
    // Everything up to here is valid. The right rows that follow aren't covered by this check;
    // they are there to be named by wrong ones, or to lack something themselves, as "gch_bare"
    // lacks a machine.
    EXPECT_EQ(pack(), "");

    right("gacha_group", R"("gch_bare": {"prize": "prize_member"})");
    ofServer("gacha.json", "{\"headers\": [\n{\"gacha_group_id\": \"gch_bare\"}]}", "2", "\"gch_bare\" has no machine");
    add("gacha_group", R"("gch_~": {"prize": "prize_nobody"})", "no table \"prize_nobody\" has a prize");
    add("gacha_exchange", R"("gex_~": {"prize": "prize_nobody"})", "no table \"prize_nobody\" has a prize");
    add("catalog", R"("cbase_099_01": {"type": 30})", "no \"cbase_099_01\" in chara_base");
    add("arbeit_task", R"("task_~": {"failureRewardId": "arb_reward_smal"})", "have no \"arb_reward_smal\"");
    add("arbeit_project", R"("prj_~": {})", "have no task for it");
    const std::string idle = R"({"projects": {"prj_market": {"tasks": []}}, "rewards": {}})";
    // No helper fits, as the place looked for is the project's name and not a file with a line.
    mistakes.push_back({"server/arbeit.json", idle, "\"prj_market\"", "have no task for it"});

    // "arm_x" names a skill that only the wrong row below brings. The equipment is what makes that
    // skill matter, so the two have to stay together; the same goes for other pairs of right and
    // add in these tests.
    right("equipment_base", R"("arm_x": {"activeSkill": "skill_x", "materialExp": 1})");
    add("skillActive", R"("skill_x": {"shotId": "pshot_dust", "isNolockActivate": 1})", "its use would be lost");

    // A piece of a row that ends in a comma. It has to be followed by at least one more column, or
    // the JSON is broken and another complaint comes than the expected one.
    const std::string rules = R"("genreType": 9, "life": 1, "timelimitSeconds": 9, )";
    const std::string quiz = rules + R"("sectionId": "section_dayoff_quiz", )";
    right("quest_quiz_question",
          R"("quiz_x": {"genreType": 9, "sentence": "QUIZ_MSG_01", "successes": ["QUIZ_MSG_01_A1"],
        "failures": ["QUIZ_MSG_01_W1"]})");
    // Replaces the file with "quiz_own" from the top of the test. That recipe has done its work in
    // the pack() above, and is gone from here on.
    right("quest_quiz_recipe",
          "\"quiz_x\": {" + quiz + R"("questionsCount": 1, "AnswerNumber": 2, "msgSheetId": "quiz_roof"})");
    // The right question table holds one question of genre 9, "quiz_x". Asking for 1, as the right
    // recipe does, is fine; asking for 2 has to be told with the number that is there.
    add("quest_quiz_recipe", "\"ask_~\": {" + quiz + R"("questionsCount": 2, "msgSheetId": "quiz_roof"})",
        "only 1 questions");
    add("quest_quiz_recipe", "\"ask_~\": {" + quiz + R"("msgSheetId": "quiz_rof"})", "no table \"quiz_rof\"");
    add("quest_quiz_recipe", R"("ask_~": {"genreType": 9})", "over at once");
    add("quest_quiz_question", R"("ask_~": {"genreType": 9, "sentence": "QUIZ_MSG_99"})", "no \"QUIZ_MSG_99\"");
    add("quest_quiz_question", R"("ask_~": {"genreType": 9, "sentence": "QUIZ_MSG_01"})", "needs an answer");

    // The festa names the prologue "fes_x", and the wrong row gives that prologue a script which
    // doesn't take the tips away. It is the counterpart of the changed opening at the start of the
    // test.
    right("festa", R"("festa_x": {"prologueScriptName": "fes_x"})");
    add("festa_scenario", R"("fes_x": {"scenarioScript": "dayoff_golf"})", "needs setTipsEnabled(0)");

    // Each card names the missions that one of the wrong files brings. Two cards are needed since
    // the two slips differ: "often" is no number at all, while "0" is one, but below the least
    // allowed, 1.
    right("bingo_card", R"("bingo_x": {"cardMission": "bingo_x"}, "bingo_y": {"cardMission": "bingo_y"})");
    add("Bingo_Card_Mission/bingo_x", R"("1": {"values": ["often"]})", "whole number from 1 on");
    add("Bingo_Card_Mission/bingo_y", R"("1": {"values": ["0", "actress_006_001"]})", "whole number from 1 on");

    right("frontier", R"("fro_bare": {})");
    ofServer("frontiers.json", "{\"events\": {\n\"fro_bare\": {}}}", "2", "no row of frontier_map has it");
    add("frontier_map", R"("fro_map_~": {"frontierId": "fro_nobody"})", "no \"fro_nobody\" in frontier");
    add("frontier_map", R"("fro_map_~": {"frontierId": "fro_~", "isFinalMap": true, "canGiveUp": true})",
        "nobody can skip it");
    add("Frontier_Hex/hexes_~", R"("1": {"questId": "story_roof"})", "no \"story_roof\" in stage_data_frontier");

    std::string residents = textIn(folder / "content/server/residents.json");
    // The 11 is the length of "number": 2 with its quotes. The resident who had 2 gets 1, so that
    // two share a number. If the text isn't found, replace throws and the test fails.
    residents.replace(residents.find("\"number\": 2"), 11, "\"number\": 1");
    ofServer("residents.json", residents, "1", "\"みなと\" has the number of \"ハルカ\"");

    const std::string festas = "{\"festa_001\": {\n\"street\": true,\n\"episodes\": {\"fes2_ep1\": 5}}}";
    ofServer("festas.json", festas, "2", "festa_product has no row");
    ofServer("festas.json", festas, "3", "belongs to \"festa_002\"");
    const std::string ways = R"({"festa_001": {"chapters": {"chapter_event_001": 120,
        "chapter_event_002": 220,
        "chapter_multi_001": 120}}})";
    ofServer("festas.json", ways, "2", "no row of update_ev_mlt_quest_section");
    ofServer("festas.json", ways, "3", "no row of update_ev_sgl_quest_section");
    const std::string shared = R"({"festa_001": {
        "points": "fep_light", "sections": {
            "section_event_001": {"fep_light": 1, "fer_wood": 1}}},
    "festa_002": {
        "points": "fep_light"}})";
    ofServer("festas.json", "{\"festa_001\": {\"every\": \"+28d\",\n\"points\": \"mat_core\"}}", "2",
             "players keep it");
    ofServer("festas.json", shared, "3", "\"fer_wood\" belongs to \"festa_002\"");
    ofServer("festas.json", shared, "5", "\"fep_light\" belongs to \"festa_001\"");
    add("festa_resource", R"("mat_core": {"festaId": "festa_001"})", "players keep it");
    add("festa_resource", R"("fer_~": {})", "names the festa that has it");
    add("festa_facility", R"("stall_~": {"needResourceIds": ["fer_wod"]})", "did you mean \"fer_wood\"?");
    // Here the resource is spelled right, so the check gets past the name and on to the amounts
    // that have to go with it. The row after it has the amounts too, and fails only because the
    // festa is the wrong one.
    add("festa_facility", R"("stall_~": {"needResourceIds": ["fer_wood"]})", "\"needResourceAmounts\"");
    add("festa_facility",
        R"("stall_~": {"festaId": "festa_001", "needResourceIds": ["fer_wood"], "needResourceAmounts": [1]})",
        "\"fer_wood\" belongs to \"festa_002\"");
    add("festa_product", R"("street_~": {"festaId": "festa_099"})", "no \"festa_099\" in festa");

    // "way_told" is used as normal and hard, "way_fought" as scenario. The wrong rows give each
    // the other's kind of quest: a story where a battle is needed, and a stage where a script is
    // needed.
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
    // What is left out has no line to point to, so " " is given for the line, and the place looked
    // for becomes "newcomer.json: ".
    ofServer("newcomer.json", base::writeJson(newcomer.without("capacities")), " ", "\"capacities\" is missing");
    // The check happens here, when all right rows are written, so it makes no difference whether a
    // right row comes before or after the wrong one that needs it. Without this call the test
    // would pass whatever was collected.
    expectTold(mistakes);
}

// A newcomer would stand in a lesson for ever, and whoever wins or draws something would get an error.
TEST_F(ContentPacker, TellsWhatNewcomersAndTheServerNeed) {
    using base::Value;
    std::vector<Mistake> mistakes;
    const auto read = [&](const std::string& file) { return base::readJson(textIn(folder / "content" / file)); };
    // Takes a whole file in place of one in the content, and makes one entry for each expected
    // text, all with the same file and place. The place can be another file than the changed one:
    // a costume that is missing in a table is told for tutorial.json, which needs it.
    const auto wrong = [&](const std::string& file, const Value& text, const std::string& in,
                           const std::vector<std::string>& told) {
        for (const std::string& what : told) mistakes.push_back({file, base::writeJson(text), in, what});
    };
    // Gives a new list without the entries named in ids and leaves the given one alone. The key
    // says in which column the id stands; nullptr is for lists that hold the ids themselves, as
    // the costumes do.
    const auto without = [](const Value& list, const char* key, const std::set<std::string>& ids) {
        std::vector<Value> left;
        for (const Value& one : list.asList())
            if (!ids.contains(std::string((key ? one[key] : one).asText()))) left.push_back(one);
        return Value(left);
    };

    const Value tutorial = read("server/tutorial.json"), &account = tutorial["account"];
    // An account that lacks several things at once: a unit, her costume, all weapons and
    // equipment, and two items. With empty gifts beside it, one text has to bring seven
    // complaints, so the packer may not stop at the first.
    const Value poor = account.with("units", without(account["units"], "unit_id", {"cbase_005_01"}))
                           .with("costumes", without(account["costumes"], nullptr, {"chr1_005_01_001"}))
                           .with("weapons", Value::list({}))
                           .with("equipments", Value::list({}))
                           .with("items", without(account["items"], "item_id", {"prs_flowers", "prs_record"}));
    wrong("server/tutorial.json", Value::map({{"account", poor}, {"gifts", Value::map()}}), "tutorial.json:",
          {"needs \"cbase_005_01\"", "needs a blade", "needs a gun", "needs arms", "needs legs",
           "needs a row of \"present\"", "needs \"cbase_004_01\""});
    const Value girls = read("tables/chara_base.json")["chara_base"], costumes = read("tables/home/costume_base.json");
    // Only the column with her costume is taken out and the rest of the row stays. The tutorial's
    // account is unchanged here, so the complaint comes from what the table no longer says.
    const Value plain = girls.with("cbase_005_01", girls["cbase_005_01"].without("defaultCostume"));
    wrong("tables/chara_base.json", Value::map({{"chara_base", plain}}),
          "tutorial.json:", {"needs \"chr1_005_01_001\""});
    wrong("tables/home/costume_base.json",
          Value::map({{"costume_base", costumes["costume_base"].without("chr1_005_10_001")}}),
          "tutorial.json:", {"\"chr1_005_10_001\" in \"costume_base\""});

    const Value episodes = read("tables/party/actress_scenario.json")["actress_scenario"];
    // The loop runs over the unchanged episodes while the copy is rebuilt row by row, so what it
    // runs over doesn't change underneath it. Afterwards every episode asks for "section_005", and
    // none is open to a newcomer.
    Value closed = episodes;
    for (auto [id, row] : episodes.asMap())
        closed = closed.with(id.string(), row.with("requiredSections", "section_005"));
    wrong("tables/party/actress_scenario.json", Value::map({{"actress_scenario", closed}}),
          "tutorial.json:", {"needs an episode"});

    const Value gacha = read("server/gacha.json");
    // Passes each header of the type "tutorial" through change and keeps the others in their
    // order. A null from change drops the header, which is how the first gacha is taken out
    // altogether.
    const auto withFirst = [&](const std::function<Value(const Value&)>& change) {
        std::vector<Value> headers;
        for (const Value& header : gacha["headers"].asList())
            if (const Value now = header["type"].asText() == "tutorial" ? change(header) : header; !now.isNull())
                headers.push_back(now);
        return gacha.with("headers", headers);
    };
    // Used twice: as a mistake here, and further down as valid content, once the lessons that need
    // this gacha are gone, too.
    const Value noFirst = withFirst([](const Value&) { return Value(); });
    wrong("server/gacha.json", noFirst, "gacha.json:", {"or take this lesson and \"main_gachaTicket\" out"});
    wrong("server/gacha.json", withFirst([](const Value& header) { return header.without("every"); }),
          "gacha.json:", {"always on"});
    // Raises the price of the bulk draw to 11 tickets and leaves no other way to pay, since the
    // new cost holds nothing but the ticket. The number comes back in the expected text.
    const auto dear = [](const Value& header) {
        const Value ticket = header["bulk"]["cost"]["ticket"].with("amount", 11);
        return header.with("bulk", header["bulk"].with("cost", Value::map({{"ticket", ticket}})));
    };
    wrong("server/gacha.json", withFirst(dear), "gacha.json:", {"not 11 of \"ticket_001_01\""});
    const Value quests = read("server/quests.json");
    // Both slips go into one file, one in a section and one in a chapter. Each entry is replaced
    // as a whole: the section begins only later, and the chapter comes to an end, and neither may
    // happen to a lesson.
    wrong("server/quests.json",
          quests.with("sections", quests["sections"].with("section_000", Value::map({{"start_at", "+1d"}})))
              .with("chapters", quests["chapters"].with("chapter_01_01", Value::map({{"expire_at", "+30d"}}))),
          "quests.json:", {"\"section_000\": a newcomer's lesson", "\"chapter_01_01\": a newcomer's lesson"});

    // The rows of one table, spread over the folders of several bundles. The first name is the
    // file to change, the others are the rows to take out of it.
    const std::pair<const char*, std::vector<const char*>> named[] = {
        {"tables/catalog.json", {"gold", "gem", "energy", "gacha_point"}},
        {"tables/gacha/catalog.json", {"ticket_001_01", "ticket_010_01"}},
        {"tables/laboratory/catalog.json", {"medal_001_01"}},
        {"tables/party/catalog.json", {"ticket_012_01"}},
        {"tables/result/catalog.json", {"cube_001_01", "cube_002_01", "cube_003_01"}}};
    for (const auto& [file, ids] : named) {
        Value rows = read(file)["catalog"];
        std::vector<std::string> told;
        // All names of a file are taken out before the text is written, so the first file lacks
        // four rows and has to bring four complaints. The place is tables/catalog.json for each of
        // them, even if the row stood in another folder.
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
    // With two lessons gone, the chain needs a new end: "main_unitEnhance" now goes on to
    // "main_finish" and not to a row that has been taken out.
    const Value lessons = read("tables/tutorial_progress.json")["tutorial_progress"],
                last = lessons["main_unitEnhance"].with("next", "main_finish");
    constexpr int64_t longAgo = 1'735'689'600; // 2025
    // A lesson's chapter may have a beginning if that is long past, as nobody has to wait for it.
    // It is the counterpart of the chapter with an end above.
    const Value begun = quests["chapters"].with("chapter_01_01", Value::map({{"start_at", longAgo}}));
    // These four files belong together. The gacha goes, and with it the gift for
    // "main_gachaTicket" and the two lessons; if one of them stayed, the content would name
    // something that is gone, and the pack() below is there to show that the advice is complete.
    put("server/quests.json", quests.with("chapters", begun));
    put("server/gacha.json", noFirst);
    put("server/tutorial.json", tutorial.with("gifts", tutorial["gifts"].without("main_gachaTicket")));
    put("tables/tutorial_progress.json",
        Value::map({{"tutorial_progress",
                     lessons.without("main_gachaTicket").without("main_viewGacha").with("main_unitEnhance", last)}}));
    EXPECT_EQ(pack(), "");
}

// Nothing is shown, and nobody knows what they wait for.
TEST_F(Slips, TellsWhatNobodyWouldGet) {
    add("banner", R"("banner_~": {"endAt": "next week"})", "\"next week\" is no date");
    add("payment_element", R"("gem_~": {"startAt": "none", "endAt": "2027/01/01 00:00:00"})", "\"none\" is no date");
    add("payment_element", R"("gem_~": {"startAt": "2027/01/01 00:00:00"})", "\"endAt\": is missing");
    // The same slip for many columns: a name that the other table doesn't have. The first entry
    // gives "tutoFlagId": "nobody" in tutorial_hitokoe and expects that tutorial_flag has no
    // "nobody". It spells out std::array because the type of the entries in plain braces can't be
    // deduced from themselves.
    for (auto [table, column, of] : {std::array{"tutorial_hitokoe", "tutoFlagId", "tutorial_flag"},
                                     {"tutorial_tips", "tutorialFlagId", "tutorial_flag"},
                                     {"tutorial_hitokoe", "nextId", "tutorial_hitokoe"},
                                     {"frontier_map", "hitokoeId", "tutorial_hitokoe"},
                                     {"story_quest_chapter", "tutoTipsId", "tutorial_tips"},
                                     {"banner", "webviewId", "webview"},
                                     {"scenario_image", "ufadeId", "universal_fade"},
                                     {"enemyParameter", "badStatusResist", "badStatusResist"},
                                     {"enemyParameter", "bonusBuffId", "battle_buff_object"},
                                     {"Frontier_Hex/hexes_~", "zakoAttr", "enemyAttributeSet"}})
        add(table, std::string(R"("row_~": {")") + column + R"(": "nobody"})", std::string("no \"nobody\" in ") + of);
    add("tips", R"("tips_~": {"tipsIds": ["none", "tips2_999"]})", "no \"tips2_999\" in universal_tips");
    add("Frontier_Hex/hexes_~", R"("1": {"clearBuffs": ["fro_buff_god"]})", "no \"fro_buff_god\" in frontier_buff");
    add("Ctalk_Condition/ctalk_~", R"("talk_1": {"check_func": "destroyGroop"})", "did you mean \"destroyGroup\"?");
    add("weapon_recipe", R"("recipe_~": {"id": "recipe_old"})", "the row is called \"recipe_");
    add("actress_scenario", R"("com_~": {"target": "actress_005_001", "targetActressRarity": 5})",
        "\"actress_005_001\" has no card of 5 stars");
    // The same 70 is tried in two tables, as each has its own rule: here it is a matter of what is
    // counted, in the next row of whether a message exists for it.
    add("daily_mission", R"("msn_~": {"category": 70})", "nobody counts 70");
    add("achievement_mission", R"("ach_~": {"category": 70})", "no \"70\" in achievement_category2message");
    add("story_quest_chapter", R"("chapter_~": {"partId": "part_99"})", "no \"part_99\" in story_quest_part");
    add("frontier_map", R"("fro_map_~": {"msgTableName": "fro_map_01"})", "did you mean \"fro_map_001\"");
    add("frontier_map", R"("fro_map_~": {"msgTableName": "fro_map_001", "frontierId": "fro_std_001", "titleIndex": 9})",
        "needs \"isFinalMap\": true");
    add("frontier_buff", R"("buff_~": {"categoryId": "clear_reward_rate_change"})", "use clear_reward_amount_change");
    add("frontier_buff", R"("buff_~": {"categoryId": "enemy_parameter_change", "targetId": "gear_near_1"})",
        "skill_detail_type needs a row \"301\"");
    // Three cards in one call, since a further call for bingo_card would replace them. Each names
    // a mission file that one of the wrong entries below brings; "bingo_at" and "bingo_how" are
    // used only near the end of the test.
    right("bingo_card", R"("bingo_who": {"cardMission": "bingo_who"}, "bingo_at": {"cardMission": "bingo_at"},
        "bingo_how": {"cardMission": "bingo_how"})");
    add("Bingo_Card_Mission/bingo_who", R"("1": {"categoryId": "bingo_with", "values": ["3", "actress_06_001"]},
        "2": {"categoryId": "bingo_with", "values": ["3", ""]})",
        "did you mean \"actress_006_001\"");
    add("bingo_card", R"("bingo_~": {"cardSize": 3})", "1 for three by three");

    // One text for four places where a material can be named: two tables and two files of the
    // server. Each of them has to notice that it has no icon.
    const char* bare = "\"mat_ember\" has no \"resourceIcon\"";
    add("item_exchange_group", R"("exg_~": {"resource": ["gold", "mat_ember"]})", bare);
    add("Gacha_Exchange_Prize/exchange_~", R"("1": {"catalogId": "gold", "costId": "mat_ember"})", bare);
    ofServer("exchange.json", "{\"groups\": [{\"items\": [\n{\"material_id\": \"mat_ember\"}]}]}", "2", bare);
    ofServer("gacha.json", "{\"headers\": [{\"single\": {\"cost\": {\n\"gem\": {\"catalog_id\": \"mat_ember\"}}}}]}",
             "2", bare);
    add("catalog", R"("thing_~": {"type": 500})", "500 is no kind of thing");
    add("actress_scenario", R"("com_~": {"target": "actress_05_001"})", "did you mean \"actress_005_001\"");
    add("accessory_base", R"("hat_~": {"attachmentId": "hat_~", "company": "com_rof"})", "did you mean \"com_roof\"?");
    add("weapon_recipe", R"("recipe_~": {"materialIds": ["mat_ember"]})", "for each of them in \"materialAmounts\"");
    add("home_stage", R"("lounge_~": {"dayStartClock": "6:00:00", "nightStartClock": "6 pm"})", "\"6 pm\" is no time");
    add("home_gimmick", R"("actress_~": {"conditions": ["", "chr1_005_2"]})", "no \"chr1_005_2\" in costume_base");
    add("stage_data_story", R"("stage_~": {"scriptFiles": ["battle_lesson1"]})", "needs \"isPractice\": true");
    // A real controller is spoiled, so its lines are counted by the loop and not written down
    // here. All three slips end up in one text, which is used only when the loop is done.
    const std::string clips = "bundles/pageAssets/missions/LoginDay.controller";
    std::string moved = textIn(folder / "content" / clips);
    std::vector<std::string> lines;
    for (const std::string name : {"path = ", "field = scale", "call = "}) {
        const size_t at = moved.find(name);
        ASSERT_NE(at, moved.npos) << name;
        // Lines count from 1, so it is one more than the line breaks before the match. The
        // inserted letters bring no line breaks, so the numbers noted earlier stay right as the
        // text grows.
        lines.push_back(":" + std::to_string(1 + std::count(moved.begin(), moved.begin() + ptrdiff_t(at), '\n')));
        // Two past the equals sign is where the value begins: in "path = " the sign is at 5, so
        // the letter goes in at 7, and Face/Stamp becomes xFace/Stamp. The word before the sign
        // stays whole, so the file can still be read.
        moved.insert(at + name.find('=') + 2, "x");
    }
    for (const auto& [line, what] : {std::pair(lines[0], "\"xFace/Stamp\" \"CanvasGroup\" \"alpha\""),
                                     {lines[1], "\"Face/Stamp\" \"xscale\""},
                                     {lines[2], "beside the animator has \"xplaySE\""}})
        mistakes.push_back({clips, moved, "LoginDay.controller" + line, what});
    mistakes.push_back({"bundles/eff1_x~/x.template", "X\n    @Animator  controller=Tent\n", "x.template:2",
                        "another bundle has it"}); // eff1_shield_stars
    const std::string title = R"({"pregame_title_base": {
"x": {"startAt": "2026/01/01", "endAt": "2027/01/01", "modelNames": ["gtl_0002"], "seIds": ["titlecal"]}}})";
    for (const char* what : {"no \"gtl_0002\"", "no \"titlecal\""})
        mistakes.push_back({"packaged/tables/pregame_title_base.json", title, "pregame_title_base.json:2", what});
    for (const char* table : {"music", "sound_effect"})
        add(table, R"("song_~": {"fileName": ""})", "without it nobody hears anything");
    add("music", R"("song_~": {"fileName": "bgm_home", "cueSheetName": "bgm_roof", "volume": 1.0})",
        "no \"bgm_roof.ogg\" in files/bgm_home.cpk");
    add("sound_effect", R"("bell_~": {"fileName": "button_confirm", "volume": 1.0})", "\"bundleName\": is missing");
    add("memoca", R"("card_~": {"name": "MEMOCA_MSG_PHOTO_NAME"})", "the card does nothing");
    // The limit itself is 20, so 21 is the first cost that is too high.
    add("accessory_base", R"("hat_~": {"attachmentId": "hat_~", "cost": 21})", "she wears costs 20 at most");

    add("banner", R"("banner_~": {"type": 11})", "11 leads nowhere");
    add("banner", R"("banner_~": {"type": 1000, "webviewId": "news", "value": "chapter_dayof"})",
        "did you mean \"chapter_dayoff\"?");
    add("banner", R"("banner_~": {"type": 6, "value": "gch_nobody"})", "no \"gch_nobody\" in gacha_group");
    add("banner", "\"banner_~\": {\"type\": 1},\n\"banner_0~\": {\"type\": 1, \"webviewId\": \"news\"}",
        "\"webviewId\": is missing");
    add("catalog", R"("thing_~": {"type": 120, "rare": 5})", "needs 1 to 4 stars");
    // Two new recipes, yet three are expected in the text: the content already has one for
    // "fiw2_calm". If that one is taken out or another is added, the number here has to change.
    add("weapon_recipe", R"("evo_~a": {"catalogId": "fiw2_calm"}, "evo_~b": {"catalogId": "fiw2_calm"})",
        "three recipes for \"fiw2_calm\"");
    add("actress_scenario", R"("com_~": {"target": "actress_005_001", "requiredSections": "section_01"})",
        "no \"section_01\" in sections");
    add("actress_scenario", R"("com_~": {"target": "actress_005_001", "targetUnit": "cbase_05_01"})",
        "no \"cbase_05_01\" in chara_base");
    add("actress_scenario", R"("com_~": {"target": "actress_005_001", "scenarioGroup": 0, "scenarioNumber": 1})",
        "each needs a number of its own");
    add("update_quest_level", R"("way_~": {"stageMission1": "mission_win"})", "rooms have no missions");
    add("story_quest_level", R"("way_~": {"questId": "stage_tutorial_01_01_02_1", "stageMission1": "mission_win"})",
        "needs one of the \"stage_missions\" with the \"index\" 0");
    add("daily_mission", R"("msn_~": {"category": 60, "value1": ["actress_05_001"]})",
        "did you mean \"actress_005_001\"");
    add("daily_mission", R"("msn_~": {"category": 60, "value1": ["actress_005_001", "actress_006_001"]})",
        "names several");
    add("Bingo_Card_Mission/bingo_at", R"("1": {"categoryId": "bingo_kind", "values": ["1", "111"]})",
        "no \"111\" in bingo_mission_questtype");
    add("Bingo_Card_Mission/bingo_how", R"("1": {"categoryId": "bingo_manner", "values": ["1", "3"]})",
        "nobody counts the condition \"3\"");
    ofServer("gacha.json", "{\"headers\": [{\"type\": \"box\",\n\"bulk_guarantee_rarity\": 3}]}", "2",
             "promise it and don't keep it");
    add("frontier_buff", R"("buff_~": {"categoryId": "clear_reward_amount_change", "targetId": "glod"})",
        "did you mean \"gold\"?");

    const std::string copied = "{\"groups\": [{\"items\": [\n{\"exchange_id\": \"one\", \"amount\": 0}]},\n"
                               "{\"items\": [\n{\"exchange_id\": \"one\"}]}]}";
    ofServer("exchange.json", copied, "2", "\"amount\" needs a whole number from 1 on");
    ofServer("exchange.json", copied, "4", "an entry above has \"one\", too");
    expectTold(mistakes);
}

// One cell, and somebody can't play any more, or for nothing.
TEST_F(Slips, TellsWhatKeepsPlayersOut) {
    std::string constants = textIn(folder / "content/tables/defines.json");
    // A failed ASSERT_NE leaves only this lambda, not the test. The failure is noted, the text
    // stays as it was, and the entries below are still collected.
    const auto replace = [&](const std::string& old, const std::string& text) {
        const size_t at = constants.find(old);
        ASSERT_NE(at, constants.npos) << old;
        constants.replace(at, old.size(), text);
    };
    replace(R"("playerNameMaxLength": {"value": 10})", R"("playerNameMaxLength": {"value": "10"})");
    replace(R"("battleContinueCostSingle")", R"("battleContinueCostSinge")");
    mistakes.push_back({"tables/defines.json", constants, "defines.json:4", "wants a whole number"});
    mistakes.push_back({"tables/defines.json", constants, "defines.json:1", "no row: battleContinueCostSingle"});

    add("chara_base", R"("cbase_~": {"gradeupBonusPatternType": "gradeup_bonus_standrd"})",
        "did you mean \"gradeup_bonus_standard\"");
    add("chara_base", R"("cbase_~": {"goodAttr": 4})", "4 is no element");
    add("title_base", R"("ttl_~": {"means": 6})", "6 stands in no sorted list");
    add("present", R"("prs_~": {"effect": "5"})", "wants a whole number, without quotes");
    // Two weapons that name attachments which only the wrong rows bring. They are what makes
    // "stick" and "twig" something to hold, for which the kind of animation matters.
    right("weapon_base", R"("stick": {"attachmentId": "stick"}, "twig": {"attachmentId": "twig"})");
    add("avatarAttachment", R"("stick": {"categoryType": "shortWeapon"})", "\"animationType\": is missing");
    add("avatarAttachment", R"("twig": {"categoryType": "shortWeapon", "animationType": 9})",
        "nobody packs \"anim_009\"");

    add("sort_scene", R"("SORT_~": {"sortKind": ["DEFAULT", "LEVLE"]})", "did you mean \"LEVEL\"?");
    add("sort_scene", R"("SORT_~": {"sortKind": ["NAME"], "filterKind2": ["RARE5"]})", "there is no \"RARE5\"");
    add("sort_scene", R"("SORT_~": {"filterKind2": ["RARE1"]})", "\"sortKind\": is missing");
    add("sort_scene", R"("SORT_~": {"baseId": "SORT_ITEMLISTS"})", "did you mean \"SORT_ITEMLIST\"");
    add("sort_scene", R"("SORT_~": {"baseId": "SORT_SELECT_MEMOCA"})", "name that one");
    expectTold(mistakes);
}

// A battle would go on without it, or without end.
TEST_F(Slips, TellsWhatABattleWouldLack) {
    // What events name depends on their kind, and levels can decide who is drawn.
    right("playerShotEvent", R"("pshot_kinds_1_1": {"eventType": 10, "effectId": "skill_weakened"},
        "pshot_kinds_1_2": {"eventType": 9, "effectId": "pset_gun_{0}"}, "pshot_kinds_1_3": {"eventType": 1, "effectId": "eff1_stun"})");
    // The third event has no "poolSize" of its own and still passes, as the second one of the same
    // attack gives 3 for the same bullet. Further down an event of type 7 stands alone, and there
    // the missing size has to be told.
    right("attackEvent", R"("attack_kinds_s01_1": {"eventType": 11, "effectId": "skill_weakened"},
        "attack_kinds_s01_2": {"eventType": 2, "effectId": "pbullet_sword", "poolSize": 3},
        "attack_kinds_s01_3": {"eventType": 7, "effectId": "pbullet_sword"})");
    // The beginning of a row, left open after a comma: whoever uses it adds the levels and the
    // closing brace.
    const std::string drawn = R"({"condition": "waitStartSignal", "decideFunc": "randomBoss", "enemy": "enemy_001", )";
    // Two rows may both draw the boss, as their levels don't meet: one goes up to 5, the other
    // starts at 6 and has no upper end with -1. The wrong pair further down has -1 and 5, so both
    // would draw at level 5, and the second is told.
    right("Wave_Data/drawn",
          "\"1\": " + drawn + "\"upperLevel\": 5}, \"2\": " + drawn + "\"underLevel\": 6, \"upperLevel\": -1}");
    // What is switched off may stand anywhere.
    std::ofstream(folder / "content/bundles/battleAssets/enemies/act_later.asset")
        << "@UnitActionData  finishTime=1\n    Shoot  invokeTime=2  enabled=false\n";
    // The shot at 2 comes after the action's end at 1 and passes only because it is switched off.
    // The same order without enabled=false is among the mistakes below.
    EXPECT_EQ(pack(), "");

    add("playerShotEvent", R"("pshot_x~_1_1": {"eventType": 9, "effectId": "pset_gnu_{0}"})", "no \"pset_gnu_…\"");
    add("attackEvent", R"("attack_x~_s01_1": {"eventType": 11, "effectId": "eff1_stun"})", "in skillPassive");
    add("Wave_Data/waves_~", "\"1\": " + drawn + "\"upperLevel\": -1}, \"2\": " + drawn + "\"upperLevel\": 5}",
        "group 1 draws already");
    // The row draws the boss itself and also waits until the drawn one is destroyed, so neither
    // can happen first.
    add("Wave_Data/waves_~", R"("1": {"condition": "destroyLegionRandomBoss", "decideFunc": "randomBoss"})",
        "so it would never come");
    // Unlike drawn, this row is complete with its brace. It waits to be chosen, so it needs
    // another row that does the drawing.
    const std::string chosen = R"({"condition": "setRandomBoss", "triggerGroup": [0.0]})";
    add("Wave_Data/waves_~", "\"1\": " + chosen, "no row draws it");
    // Rows are groups, and the weights go to those that can be chosen, in order. There is one
    // weight and there are two such rows, so group 2 has its weight and group 3 has none.
    add("Wave_Data/waves_~",
        "\"1\": " + drawn + R"("upperLevel": -1, "decideArg": ["1"]}, "2": )" + chosen + ", \"3\": " + chosen,
        "no weight for group 3");
    add("stage_data_update", R"("stage_~": {"scriptFiles": ["battle_hunt"], "conditionArgStr1": ["enemy_05"]})",
        "\"enemy_05\" is no enemy");
    add("Wave_Data/waves_~", R"("1": {"condition": "destroyLegionRandomBoss"}, "2": )" + chosen, "no row draws it");
    add("Wave_Data/waves_~",
        R"("1": {"condition": "waitStartSignal", "upperLevel": -1, "enemy": "enemy_001", "spline": "path_circle"})",
        "needs a \"speed\"");
    add("stage_data_update", R"("stage_~": {"ctalk_condition": "ctalk_gaint"})", "did you mean \"ctalk_giant\"?");
    // The 6 comes back in the name of the model that is looked for: enemy 001 with this attribute
    // needs "ene1_001_06". The slip shows only where a hex puts the attribute on a stage's
    // enemies.
    right("enemyAttributeSet", R"("ember_gravity": {"attribute2nd": 6})");
    add("Frontier_Hex/hexes_~", R"("1": {"questId": "fro_stage_001", "zakoAttr": "ember_gravity"})",
        "no model \"ene1_001_06\"");

    add("Wave_Data/waves_~", R"("1": {"enemy": "enemy_001", "warning": "bossAppear"})",
        "\"enemy_001\" would stay hidden");
    add("Wave_Data/waves_~", R"("1": {"enemy": "enemy_101", "warning": "bosWarning"})",
        "did you mean \"bossWarning\"?");
    add("enemyParameter", R"("enemy_x~": {"childIds": ["enemy_0011"]})", "no enemy \"enemy_0011\"");
    add("enemyParameter", R"("enemy_x~": {"baseId": "enemy_001", "shieldType": 1})", "needs \"shieldAngle\"");
    add("enemyParameter", R"("enemy_x~": {"targetNode": ["hart"]})", "no model has a node \"hart\"");
    add("enemyParameter", R"("enemy_x~": {"baseId": "enemy_004", "shieldType": 0})", "stays as its base has it");
    // There is an event for command 1 but none for command 0. The enemy that uses this shot is
    // therefore told that "eshot_mute_0_1" is missing.
    right("enemyShotEvent", R"("eshot_mute_1_1": {"commandType": 1})");
    add("enemyParameter", R"("enemy_x~": {"baseId": "enemy_001", "shot": ["eshot_mute"]})", "no \"eshot_mute_0_1\"");
    add("Wave_Data/waves_~", R"("1": {"enemy": "enemy_001", "upperLevel": 0})", "the group never comes");
    add("Wave_Data/waves_~", R"("1": {"enemy": "enemy_bare"})", "\"enemy_bare\" has no \"model\"");
    // Both enemies serve others: "enemy_bare" has no model for the wave above, and "enemy_caller"
    // ties act_calls to "enemy_101" for the Spawn order near the end. They share a call because a
    // second one would replace the file.
    right("enemyParameter", R"("enemy_bare": {"hp": 10.0},
        "enemy_caller": {"baseId": "enemy_001", "childIds": ["enemy_101"], "actionMain": ["act_calls"]})");
    // It is the second event of a command that has no first, and events are numbered without a
    // gap.
    add("enemyShotEvent", R"("eshot_x~_0_2": {"eventType": 5})", "so nobody reads this one");
    add("enemyShotEvent", R"("eshot_x~_0_1": {"eventType": 2, "effectId": "ebullet_ball"})", "needs \"count\"");
    add("enemyBulletParameter", R"("ebullet_~": {"damageRatio": 1.0})", "needs \"usage\": 1");
    add("playerBulletParameter", R"("pbullet_~": {"usage": 1})", "needs \"usage\": 0");
    add("playerShotEvent", R"("pshot_gun_2_~": {"commandType": 1})", "the number of the command once more: 2");
    add("playerShotEvent", R"("pshot_gun_1_~": {"commandType": 1, "eventType": 98})", "couldn't fire again");
    add("attackEvent", R"("attack_x~_s01_1": {"eventType": 7, "effectId": "pbullet_sword"})", "needs \"poolSize\"");
    add("playerShotEvent", R"("pshot_x~_1_1": {"eventType": 15, "effectId": "pbullet_gun"})", "needs \"poolSize\"");
    // The two funnel rows are each other's counterpart: this one lacks "skipShotPhase", and the
    // next one has it but lacks the interval that then becomes necessary.
    add("funnelParams", R"("fun_~": {"shotId": "pshot_funnel", "chaseType": 10.0})", "needs \"skipShotPhase\": 1");
    add("funnelParams", R"("fun_~": {"shotId": "pshot_funnel", "skipShotPhase": 1})", "needs \"shotInterval\"");
    add("attackEvent", R"("attack_sword_d12_~": {"motionId": "d12"})", "no combo that goes with \"attack_sword\"");
    add("comboPattern", R"("combo_x~_2": {"commandId": 2.0})", "with which it begins");
    add("badStatus", R"("bst_~": {"statusId": "daze"})", "has to be called \"bst_daze\"");
    add("battle_lockon_interest", R"("next_~": {"type": "nearest"})", "no \"nearest\", only DIST_MIN");
    add("battle_lockon_interest", R"("blade_~": {"type": "gear_type", "prm1": "SWORD"})", "no \"SWORD\", only WS_RIF");
    add("battle_lockon_interest", R"("near_~": {"interest_id": "near", "type": "DIST_MIN"})", "called \"near_2\"");
    add("battle_buff_object", R"("bonus_~": {"defeatNum": 1})", "\"timing\": is missing");
    add("battle_buff_object", R"("bonus_~": {"timing": 1, "buffs": ["golden_ligt"]})",
        "did you mean \"golden_light\"?");
    add("skillActive", R"("skill_~": {"shieldId": "shield_01"})", "did you mean \"shield_001\"");
    add("skillPassive", R"("skill_~": {"activateTriggerList": ["trigger_no"]})", "no \"trigger_no\" in skillTrigger");
    add("skillDetail", R"("detail_~": {"type": 210, "target": [1]})", "210 stands for nothing");
    add("skillDetail", R"("detail_~": {"type": 201, "target": []})", "needs somebody whom it reaches");
    add("skillTrigger", R"("trigger_~": {"type": 100})", "100 stands for nothing");
    // An active skill switches this passive one on, and that is why its "checkTiming" is wrong.
    // The row after it has the same 1 and no such skill, and is told for another reason.
    right("skillActive", R"("skill_switch": {"passiveList": ["skill_switched"]})");
    add("skillPassive", R"("skill_switched": {"checkTiming": 1})", "\"skill_switch\" switches it on");
    add("skillPassive", R"("skill_~": {"checkTiming": 1})", "with 0 it never does");
    // "gear_x" is a skill for weapons only. "gun_x" may have it, but the arm two rows below may
    // not, as equipment looks into a table of its own. The gun also serves the catalog row between
    // them.
    right("weapon_skills", R"("gear_x": {"catalogIds": ["gear_far_1"]})");
    right("weapon_base", R"("gun_x": {"category": 2, "materialExp": 1, "passiveSkills": ["gear_x"]})");
    add("catalog", R"("gun_x": {"type": 50, "rare": 1})", "55 for a gun");
    add("equipment_base", R"("arm_~": {"passiveSkills": ["gear_x"]})", "no \"gear_x\" in equipment_skills");
    add("shieldParameter", R"("shield_~": {"hp": 100.0})", "\"templateName\": is missing");
    add("shieldParameter", R"("shield_~": {"templateName": "eff1_shield"})", "the shield breaks at once");
    add("enemyBallisticsParameter", R"("eballistics_~": {"speed": 0.3})", "the bullet ends at once");
    const auto order = [&](const std::string& text, const char* what) {
        mistakes.push_back(
            {"bundles/x~/x.asset", "@UnitActionData  finishTime=1\n    " + text + "\n", "x~/x.asset:2", what});
    };
    order("Effect  actionTime=1  EffectName=ember_glow  NodeName=hart", "no model has a node \"hart\"");
    order("Effect  actionTime=1  EffectName=ember_glow  NodeName=BingoCell", "no model has a node \"BingoCell\"");
    order("EffectTrail  actionTime=-1", "a trail needs an actionTime above 0");
    order("EnableCollider", "needs a NodeName");
    order("Shoot  invokeTime=2", "the action ends before it");
    // The file has to be called act_calls, as "enemy_caller" names it as its action. Only through
    // that enemy can the packer know that "enemy_101" is called, and that there is no action 1 for
    // it.
    mistakes.push_back({"bundles/x~/act_calls.asset", "@UnitActionData  finishTime=1\n    Spawn  ActionIndex=1\n",
                        "act_calls.asset:2", "whom it calls, has no \"actionMain\" 1"});
    order("RecoverStatus  StatusName=bst_stun", "no statusId of badStatus \"bst_stun\"");
    mistakes.push_back({"bundles/x~/x.asset", "@LogicPerson\n    A\n        Pattern  judge=[[BadStatus, bst_stun]]\n",
                        "x~/x.asset:3", "no statusId of badStatus \"bst_stun\""});
    mistakes.push_back({"bundles/x~/x.controller",
                        "Controller\n    layers = [{name = Base, entry = A, states = [{name = A, clip = a}]}]\n"
                        "    clips = [{name = a, length = 1, events = [{time = 0, call = playSeForce, with = 99}]}]\n",
                        "x~/x.controller:3", "no \"se_0099\""});

    // On a button nobody would know it.
    right("equipment_base", R"("mute": {"activeSkill": "skill_mute"})");
    // The equipment above puts this skill on a button, so it needs an icon. The row for the skill
    // comes with the wrong file, under the very name that the equipment uses.
    add("skillActive", R"("skill_mute": {"name": "SKILL_MSG_X"})", "\"buttonIcon\": is missing");
    expectTold(mistakes);
}
