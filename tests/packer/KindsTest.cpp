/*
 * Spoils the content in many small ways and expects the packer to name the place and the reason.
 * The first test changes single values in the server's files, the second adds table rows that
 * don't fit together. Both collect their mistakes first and hand them to expectTold() at once,
 * which puts the files back. After that they write unusual but valid content, for which the packer
 * has to stay silent.
 */
#include "tests/packer/ContentPacker.h"
#include <regex>

namespace fs = std::filesystem;

namespace {

// The server asks for each of these at a player's next visit, and would answer none of them any more.
TEST_F(ContentPacker, TellsValuesOfTheWrongKind) {
    std::vector<Mistake> mistakes;
    // Gives the first such key of a file another value, and expects to read of it where it stands.
    const auto change = [&](const std::string& name, const std::string& key, const std::string& to, const char* what) {
        // Read while the copy is still unspoilt. A mistake carries the whole text of its file, so
        // the nine changes to login.json can't be planted together and take at least nine rounds
        // of packing.
        const std::string file = "server/" + name + ".json", text = textIn(folder / "content" / file);
        // The value is a quoted text, a list without a list inside, or a bare word or number. The
        // key is itself part of the expression, so "\\d+" finds the first key made of digits.
        const std::regex value("\"" + key + R"re(": ("[^"]*"|\[[^\]]*\]|[\w.+-]+))re");
        std::smatch found;
        // Leaves just this lambda: the test has failed then, but the other changes are still
        // tried.
        ASSERT_TRUE(std::regex_search(text, found, value)) << file << " has no " << key;
        const auto line = 1 + std::count(text.begin(), text.begin() + found.position(1), '\n');
        mistakes.push_back({file, text.substr(0, size_t(found.position(1))) + to + found.suffix().str(),
                            name + ".json:" + std::to_string(line) + ":", what});
    };
    change("login", "every", "30", "\"every\" is no time");
    change("login", "every", R"("+0d")", "\"every\" is no time");
    change("login", "amount", R"("500")", "\"amount\" needs a whole number");
    change("login", "amount", "0.5", "\"amount\" needs a whole number");
    change("login", "catalog_id", R"(["gold"])", "\"catalog_id\" needs a text");
    change("login", "start_at", R"("")", "\"start_at\" is no time");
    change("login", "count_end_at", R"("")", "\"count_end_at\" is no time");
    change("login", "event_login_id", R"("")", "\"event_login_id\" is empty");
    change("login", "to_inbox", "[5]", "needs a list of maps");
    change("home", "news_updated_at", "null", "\"news_updated_at\" is no time");
    change("home", "end_at", "10", "\"end_at\" is no time");
    change("bingo", "bingo_clear", R"("60")", "\"bingo_clear\" needs a whole number");
    change("frontiers", "\\d+", R"("8pm")", "needs an hour");
    change("gacha", "lot_count", "0", "from 1 on");
    change("gacha", "is_display_end_at", R"("no")", "true or false");
    change("exchange", "daily", "false", "leave it out");
    change("rewards", "user_exp", R"("110")", "\"user_exp\" needs a whole number");
    change("rewards", "index", R"("0")", "\"index\" needs a whole number");
    change("quests", "level", R"("5")", "\"level\" needs a whole number");
    change("tutorial", "status", R"("0")", "\"status\" needs a whole number"); // of what a newcomer has played
    change("words", "words", R"([""])", "isn't empty");                        // it would forbid each name
    mistakes.push_back({"server/festas.json",
                        "{\"festa_001\": {\"rewards\": [\n{\"point\": 1, \"goods\": [[\"gold\", \"1\"]]}]}}",
                        "festas.json:2:", "needs pairs"});
    mistakes.push_back({"server/residents.json", "[]", "residents.json:1", "needs a map"});
    expectTold(mistakes);

    // Who wants no countdown, no card and a page that was written once says so.
    std::string login = textIn(folder / "content/server/login.json");
    // Cuts the file off before "count_down" and closes the map again, so what followed it is gone,
    // too.
    std::ofstream(folder / "content/server/login.json")
        << login.substr(0, login.find(",\n    \"count_down\"")) << "\n}";
    std::ofstream(folder / "content/server/bingo.json") << "{}";
    const std::string home = textIn(folder / "content/server/home.json");
    // The group is written as $01, with two digits, because the new value begins with a digit:
    // "$11" would mean group 11.
    std::ofstream(folder / "content/server/home.json")
        << std::regex_replace(home, std::regex(R"re(("news_updated_at": )\[[^\]]*\])re"), "$011798700000");
    EXPECT_EQ(pack(), "");
    // Last, as the packer can't succeed any more without this file.
    fs::remove(folder / "content/server/login.json");
    EXPECT_NE(pack().find("login.json: is missing"), std::string::npos);
}

// The list of its chapter would be empty, and the story at its end for everybody.
TEST_F(ContentPacker, TellsSectionsThatNoListShows) {
    std::vector<Mistake> mistakes;
    // The "~" gives each row a folder and a key of its own, such as "q4/" and "row_4". No two
    // share a file, so they can all be planted in the same round.
    const auto add = [&](const std::string& table, const std::string& cells, const char* what) {
        mistakes.push_back({"tables/q~/" + table + ".json", "{\"" + table + "\": {\n\"row_~\": {\n" + cells + "}}}",
                            "q~/" + table + ".json:", what});
    };
    // Valid but for the missing "hard". The rows below leave it out, point it to a level that
    // doesn't exist, or add a scenario to a complete battle.
    const std::string battle = R"("chapterId": "chapter_01_01", "partId": "part_01", "normal": "section_001_normal")";
    add("story_quest_section", battle, "\"hard\": a battle of the story needs it");
    add("story_quest_section", battle + R"(, "hard": "section_1_hard")", "no \"section_1_hard\" in story_quest_level");
    add("story_quest_section", battle + R"(, "hard": "section_001_hard", "scenario": "section_000_scenario")",
        "not both");
    add("story_quest_section", R"("chapterId": "chapter_01_01")", "\"normal\": a section needs it");
    add("story_quest_section", R"("chapterId": "chapter_event_001")",
        "no \"chapter_event_001\" in story_quest_chapter");
    add("story_quest_section", R"("partId": "event_001")", "no \"event_001\" in story_quest_part");
    add("update_ev_sgl_quest_section", R"("normal": "section_001_normal")", "in update_ev_sgl_quest_level");
    add("update_quest_section", R"("scenario": "section_multi_001_normal")", "for rooms");
    // One letter too many, for which the message has to suggest the right name.
    add("story_quest_level", R"("questId": "stage_001", "stageMission1": "mission_wins")",
        "did you mean \"mission_win\"");
    add("story_quest_level", R"("questId": "stage_001", "stageMission1": "mission_win")", "three missions, or none");
    // Two rewards but one count: the lists have to be of the same length.
    add("story_quest_level", R"("firstRewardCatalogIds": ["gem", "gold"], "firstRewardCounts": [10])",
        "\"firstRewardCounts\"");
    add("enemyParameter", R"("baseId": "enemy_001", "hp": 0)", "\"hp\": is 0 or less");
    expectTold(mistakes);
    fs::create_directories(folder / "content/tables/lesson");
    // The counterpart to the rows above: this section has no chapter, no part and no "hard", and
    // still the packer must not complain.
    std::ofstream(folder / "content/tables/lesson/story_quest_section.json")
        << R"({"story_quest_section": {"story_tutorial_9": {"normal": "tutorial_01_01_01_normal"}}})";
    EXPECT_EQ(pack(), "");
}

}
