/*
 * Reads sources and scripts as text and fails if a function offered to scripts is called by none
 * of them. Offers are gathered from the binding calls in the sources, calls from the script
 * assets.
 */
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <regex>
#include <set>

namespace fs = std::filesystem;

namespace {

std::set<std::string> found(const fs::path& folder, const std::string& extension, const std::regex& pattern) {
    // Cut away first, so that a call in a comment doesn't count.
    static const std::regex comment("//[^\n]*");
    std::set<std::string> names;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder)) {
        if (entry.path().extension() != extension) continue;
        std::ifstream file(entry.path());
        const std::string all{std::istreambuf_iterator<char>(file), {}};
        const std::string text = std::regex_replace(all, comment, "");
        for (std::sregex_iterator at(text.begin(), text.end(), pattern), end; at != end; ++at) names.insert((*at)[1]);
    }
    return names;
}

}

// What no script calls can stop working without a word.
TEST(Samples, CallWhatTheGameOffersScripts) {
    // A relative __FILE__ can't be relied on to lead there, so the working directory has to be the
    // project's root.
    const fs::path house =
        fs::path(__FILE__).is_absolute() ? fs::path(__FILE__).parent_path() / "../.." : fs::path(".");
    const std::regex offer(R"re(bindSAE?\(\s*"(\w+)",)re"), call(R"re((\w+)\()re");
    const std::set<std::string> called = found(house / "content/bundles/scriptAssets", ".txt", call);
    std::set<std::string> offered, left;
    for (const char* room : {"src/scenario", "src/screens/minigames", "src/screens/home", "src/battle"})
        offered.merge(found(house / room, ".cpp", offer));
    // If the pattern or the folders stopped matching, the empty difference below would prove
    // nothing.
    EXPECT_GT(offered.size(), 390u);
    std::set_difference(offered.begin(), offered.end(), called.begin(), called.end(), std::inserter(left, left.end()));
    EXPECT_EQ(left, std::set<std::string>());
}
