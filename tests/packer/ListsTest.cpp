/*
 * Holds the lists in docs/ against what the packer prints about the code. printed() runs the
 * packer with one switch and returns its log; the tests compare that text with the pages, either
 * line by line or, for functions, by the argument counts that toldIn() gathers from the table. A
 * built packer has to stand in bin/ beside the world of LocalServer.
 */
#include "launcher/LocalServer.h"
#include "launcher/Process.h"
#include <algorithm>
#include <fstream>
#include <gtest/gtest.h>
#include <map>
#include <regex>
#include <set>

namespace fs = std::filesystem;

namespace {

std::string textIn(const fs::path& file) {
    std::ifstream in(file, std::ios::binary);
    return {std::istreambuf_iterator<char>(in), {}};
}

std::string printed(const std::string& list) {
    // The process id keeps runs at the same time from sharing a log.
    const fs::path log = fs::temp_directory_path() / ("corvanthe-list" + list + std::to_string(getpid()));
    Process packer;
    packer.start({LocalServer::world().parent_path() / "bin/packer", list}, log);
    EXPECT_EQ(packer.wait(60), 0);
    const std::string text = textIn(log);
    fs::remove(log);
    return text;
}

const fs::path docs = LocalServer::world() / "../../../docs";

using Functions = std::map<std::string, std::set<int>>; // with how many arguments each is called

// `playSE(sound [, goesOn])` can be called with one argument and with two.
Functions toldIn(const std::string& page) {
    // No bracket may stand inside a match, so the innermost optional part goes first: (a [, b [,
    // c]]) gives 3, then 2, then 1.
    static const std::regex function(R"re(`(\w+)\(([^`]*)\)`)re"), optional(R"re( *\[[^\[\]]*\])re");
    Functions told;
    std::istringstream lines(page);
    for (std::string line; std::getline(lines, line);) {
        if (!line.starts_with("| `")) continue;
        // Only the first column names functions; calls in later columns don't count.
        const std::string names = line.substr(0, line.find(" | "));
        for (std::sregex_iterator at(names.begin(), names.end(), function), end; at != end; ++at) {
            std::string arguments = (*at)[2];
            for (bool isMore = true; isMore;) {
                told[(*at)[1]].insert(arguments.empty() ? 0 : 1 + int(std::ranges::count(arguments, ',')));
                const std::string fewer =
                    std::regex_replace(arguments, optional, "", std::regex_constants::format_first_only);
                isMore = fewer != arguments;
                arguments = fewer;
            }
        }
    }
    return told;
}

}

TEST(Lists, OrdersAndNumbersStandInTheDocumentsAsInTheCode) {
    for (const std::string name : {"orders", "numbers"}) {
        std::istringstream code(printed("--" + name)), page(textIn(docs / (name + ".md")));
        std::string right, written;
        // Stops at the first difference, since one more line would shift all that follow.
        for (int line = 1; right == written && (code || page); line++) {
            std::getline(code, right);
            std::getline(page, written);
            EXPECT_EQ(written, right) << "docs/" << name << ".md:" << line << " is older than the code. Print it anew: "
                                      << "build/release/bin/packer --" << name << " >docs/" << name << ".md";
        }
    }
}

TEST(Lists, EachFunctionOfScriptsStandsInTheDocument) {
    Functions offered;
    std::istringstream lines(printed("--functions"));
    for (std::string line; std::getline(lines, line);) {
        std::istringstream words(line);
        std::string name;
        words >> name;
        for (int count; words >> count;) offered[name].insert(count);
    }
    // With nothing printed, the first loop below would pass without a check.
    EXPECT_GT(offered.size(), 400u);
    const Functions told = toldIn(textIn(docs / "functions.md"));
    // A function that the page lacks counts as the empty set.
    for (const auto& [name, counts] : offered)
        EXPECT_EQ(told.contains(name) ? told.at(name) : std::set<int>(), counts) << name;
    for (const auto& [name, counts] : told) EXPECT_TRUE(offered.contains(name)) << "nobody has " << name;
}
