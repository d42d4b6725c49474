/*
 * Reads the program's sources as text, picks quoted names out of them with regular expressions and
 * looks these up among the tables, templates and pictures under `content`. The cells of tables and
 * the steps of lessons are also followed the other way, from the content back to the code. The
 * tests share only the helpers at the top and keep no state between them, so their order is free.
 * Each counts what it finds and wants a least number, because a pattern that fits nothing any more
 * would otherwise pass without having checked anything.
 */
#include "base/File.h"
#include "base/Json.h"
#include "tables/MessageTableAccessor.h"
#include "tables/TableContent.h"
#include <algorithm>
#include <cctype>
#include <cstring>
#include <fstream>
#include <gtest/gtest.h>
#include <map>
#include <regex>
#include <set>

namespace fs = std::filesystem;

// What the code names stands in tables and templates, where somebody may give it another name. What is put together
// while the game runs isn't looked at.
namespace {

// An absolute `__FILE__` leads two folders up, as `/a/tests/tables/../..` is `/a`. A relative one
// depends on where the compiler ran, so the working directory is taken instead, and the tests must
// then be started in the project's root.
const fs::path house = fs::path(__FILE__).is_absolute() ? fs::path(__FILE__).parent_path() / "../.." : fs::path(".");

// Maps the path of each .cpp and .h file below `folder` to its text without line comments, so that
// a name merely mentioned in one doesn't count as used. A folder that isn't there makes the
// iterator throw.
std::map<fs::path, std::string> sources(const char* folder = "src") {
    std::map<fs::path, std::string> texts;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(house / folder)) {
        if (entry.path().extension() != ".cpp" && entry.path().extension() != ".h") continue;
        std::ifstream file(entry.path());
        for (std::string line; std::getline(file, line);)
            texts[entry.path()] += line.substr(0, line.find("// ")) + "\n";
    }
    return texts;
}

// Calls `take` with each word, and with what stands before and behind it. A regular expression takes ten times as long.
void eachWord(std::string_view text, auto&& take) {
    // isalnum is undefined for negative values, which a plain char may have outside ASCII, hence
    // the cast.
    const auto isLetter = [](char c) { return std::isalnum(uint8_t(c)) || c == '_'; };
    // Begins at 1 so that `text[at - 1]` exists. In `("id")` the word is found with at = 2 and end
    // = 4, a quote on both sides; the search goes on at 5, as the character at `end` can't begin a
    // word.
    for (size_t at = 1, end; at < text.size(); at = end + 1) {
        for (end = at; end < text.size() && isLetter(text[end]);) ++end;
        // `end == at` means that two separators stand side by side. A word that reaches the end of
        // the text has nothing behind it to hand over and is left out.
        if (end > at && end < text.size()) take(text.substr(at, end - at), text[at - 1], text[end]);
    }
}

}

// It would show as nothing.
TEST(MessageTables, HaveEachTextThatTheCodeAsksFor) {
    // The lookahead passes over a literal that a `+` follows, even after a closing bracket:
    // `"A_MSG_B" + n` is only the beginning of a key, while `"A_MSG_B")` is a whole one.
    const std::regex key(R"re("([A-Z][A-Z0-9_]*MSG_[A-Z0-9_]*[A-Z0-9])"(?!\)? *\+))re");
    std::map<std::string, base::Value> tables;
    int count = 0;
    for (const auto& [path, text] : sources()) {
        for (std::sregex_iterator at(text.begin(), text.end(), key), end; at != end; ++at) {
            const std::string name = (*at)[1];
            for (const auto& route : MessageTableAccessor::tableFileNames()) {
                if (!name.starts_with(route.prefix)) continue;
                // A table is read when the first key with its prefix turns up, and kept for the
                // later ones. There is no break, so a key that fits several prefixes must be in
                // each of their tables.
                auto [table, isNew] = tables.try_emplace(route.tableName);
                if (isNew) table->second = TableContent::rowsOf(house / "content/tables", route.tableName);
                EXPECT_TRUE(table->second.contains(name))
                    << route.tableName << " has no \"" << name << "\", which " << path << " asks for";
                ++count;
            }
        }
    }
    EXPECT_GT(count, 600);
}

// Authors would fill in cells that do nothing. A name that several tables have is let pass where one of them is read.
TEST(TableCells, AreRead) {
    // Fits a member that is set up with its table and column: `getCost{this, "cost"` gives
    // `getCost` and `cost`, with or without a second brace before the quote.
    const std::regex column(R"re((\w+)\{this, \{?"(\w+)")re");
    std::multimap<std::string, std::string> getters; // by the names of their columns
    std::set<std::string> asked, named;
    for (const auto& [path, text] : sources()) {
        eachWord(text, [&](std::string_view word, char, char behind) {
            // A brace behind the name marks the getter's own declaration, which must not count as
            // a use of it.
            if (word.starts_with("get") && behind != '{') asked.emplace(word);
        });
        if (path.string().find("src/tables/") == std::string::npos) continue;
        for (std::sregex_iterator at(text.begin(), text.end(), column), end; at != end; ++at)
            getters.emplace((*at)[2], (*at)[1]);
    }
    // These two folders have no getters to go by, so a column's name in quotes anywhere in them
    // counts as reading it.
    for (const char* folder : {"server", "packer"})
        for (const auto& [path, text] : sources(folder))
            eachWord(text, [&](std::string_view word, char before, char behind) {
                if (before == '"' && behind == '"') named.emplace(word);
            });

    // Code puts these names together.
    const std::regex isMade("item(Name|Img)[0-5]");
    // emplace keeps the first file found for a column, so a failure names one file even if others
    // have the column too.
    std::map<std::string, std::string> cells; // by their column, and where one is
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(house / "content/tables")) {
        if (entry.path().extension() != ".json" || entry.path().stem() == "chara_state_setting") continue;
        for (auto [table, rows] : base::readJson(base::readFile(entry.path()).value_or("")).asMap())
            if (rows.isMap())
                for (auto [id, row] : rows.asMap())
                    if (row.isMap())
                        for (auto [name, cell] : row.asMap()) cells.emplace(name.string(), entry.path().string());
    }
    int count = 0;
    for (const auto& [name, file] : cells) {
        const auto [first, last] = getters.equal_range(name);
        // One getter in use is enough for all tables with a column of that name. A column for
        // which no getter was found passes, but isn't counted.
        const bool isRead = std::any_of(first, last, [&](const auto& one) { return asked.contains(one.second); });
        count += isRead;
        EXPECT_TRUE(first == last || isRead || named.contains(name) || std::regex_match(name, isMade))
            << "nobody reads \"" << name << "\" in " << file;
    }
    EXPECT_GT(count, 800);
}

// A button would be silent, a page or a window white.
TEST(CodeNames, OfSoundsAndTemplatesAreThere) {
    std::set<std::string> sounds, templates;
    for (auto [id, row] : TableContent::rowsOf(house / "content/tables", "sound_effect").asMap())
        sounds.insert(id.string());
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(house / "content"))
        if (entry.path().extension() == ".template") templates.insert(entry.path().stem());
    // `names` refers to one of the two sets above, which must outlive this array. The first two
    // patterns share the work on a choice: of `playSE(on ? "a" : "b")` the first takes `b` and the
    // second `a`. `least` is a bound for each pattern, so that one gone stale isn't hidden by the
    // others.
    const struct {
        std::regex call;
        const std::set<std::string>& names;
        int least;
    } kinds[] = {{std::regex(R"re(playSE\([^;"(]*(?:"[^"]*" : )?"([^"]+)"(?!\s*\+))re"), sounds, 100},
                 {std::regex(R"re(playSE\([^;"(]*\? "([^"]+)" : )re"), sounds, 10},
                 {std::regex(R"re(PrefabName\(\) const override \{\s*return "([^"/]+)"(?!\s*\+))re"), templates, 30},
                 {std::regex(R"re(\bshowCore\(\s*"([^"]+)"(?!\s*\+))re"), templates, 10},
                 {std::regex(R"re(\bcreate<[\w:]+>\(\s*[^;",]+,\s*"(\w+)"(?!\s*\+))re"), templates, 20}};
    const auto all = sources();
    for (const auto& [call, names, least] : kinds) {
        int count = 0;
        for (const auto& [path, text] : all) {
            if (path.string().find("/debug/") != std::string::npos) continue; // has templates of its own, or none
            for (std::sregex_iterator at(text.begin(), text.end(), call), end; at != end; ++at, ++count)
                EXPECT_TRUE(names.contains((*at)[1])) << path << " names \"" << (*at)[1] << "\", which isn't there";
        }
        EXPECT_GE(count, least);
    }
}

// Wide windows would keep a strip of the upright picture.
TEST(TemplateNames, OfPlacesAreThere) {
    std::set<std::string> pictures;
    std::string templates;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(house / "content")) {
        if (entry.path().string().find("/pictures/") != std::string::npos) pictures.insert(entry.path().stem());
        if (entry.path().extension() != ".template") continue;
        std::ifstream file(entry.path());
        templates.append(std::istreambuf_iterator(file), {});
    }
    // The lookahead refuses a path. Without `\w` in it, `picture=town/x` would still match as
    // `tow`, since the expression may give back letters until it fits.
    const std::regex place(R"re(\b(?:wide_?|picture) ?= ?(\w+)(?![\w/]))re"); // those of `Pages.Backdrop`
    int count = 0;
    for (std::sregex_iterator at(templates.begin(), templates.end(), place), end; at != end; ++at, ++count)
        EXPECT_TRUE(pictures.contains((*at)[1])) << "there is no picture \"" << (*at)[1] << "\"";
    EXPECT_GT(count, 15);
}

// A lesson would begin for nobody, and newcomers stand before an empty page; or an arrow would say nothing.
TEST(CodeNames, OfLessonsAreThere) {
    const auto rowsOf = [](const char* table) { return TableContent::rowsOf(house / "content/tables", table); };
    const base::Value steps = rowsOf("tutorial_progress"), texts = rowsOf("tutorial_message");
    std::set<std::string> subjects; // "MAIN" of "TUTO_MSG_MAIN_GOTO_PARTY"
    const auto subjectOf = [](std::string_view text) { return std::string(text.substr(0, text.find('_'))); };
    for (auto [id, row] : texts.asMap()) subjects.insert(subjectOf(id.text().substr(strlen("TUTO_MSG_"))));

    // The name is in the first group or the second, depending on the alternative.
    // `isAtLesson("main_a")` counts once, through the second, as the match that begins further
    // left wins.
    const std::regex step(R"re("(main_\w+)"|\bisAt(?:Frontier|Lesson)\("(\w+)"\))re"),
        text(R"re("([A-Z][A-Z0-9]*(?:_[A-Z0-9]+)+)")re");
    std::set<std::string> led;
    int count = 0;
    for (const auto& [path, code] : sources()) {
        for (std::sregex_iterator at(code.begin(), code.end(), step), end; at != end; ++at, ++count) {
            const std::string name = (*at)[1].matched ? (*at)[1] : (*at)[2];
            EXPECT_TRUE(steps.contains(name)) << path << " asks for the step \"" << name << "\", which isn't there";
            if (path.string().ends_with("screens/tutorial/MainPage.cpp")) led.insert(name);
        }
        // Capitals with underscores are common in code, so they are taken for lesson texts only in
        // files that include one of these headers.
        if (code.find("TutorialMask.h\"") == code.npos && code.find("tutorial/Lesson.h\"") == code.npos) continue;
        for (std::sregex_iterator at(code.begin(), code.end(), text), end; at != end; ++at) {
            const std::string name = (*at)[1];
            // Full keys are left to the first test. Of the rest, `MAIN_GOTO_PARTY` is looked up
            // because `MAIN` is a known subject; a constant with another beginning is passed over.
            if (name.find("MSG_") != name.npos || !subjects.contains(subjectOf(name))) continue;
            EXPECT_TRUE(texts.contains("TUTO_MSG_" + name)) << path << " names the lesson's text \"" << name << "\"";
            ++count;
        }
    }
    EXPECT_GT(count, 120);
    // The way back: each `main_` step of the table must be named in MainPage.cpp.
    for (auto [id, row] : steps.asMap())
        if (id.text().starts_with("main_"))
            EXPECT_TRUE(led.contains(id.string())) << "makePhases leads nobody on who is at " << id.string();
}
