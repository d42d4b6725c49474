/*
 * Breaks a copy of the real deployment file in one place at a time and checks that reading it
 * throws an error that names the damaged entry.
 */
#include "base/Deployment.h"
#include <fstream>
#include <gtest/gtest.h>
#include <sstream>

TEST(Deployment, NamesTheEntryThatIsWrongAndNotItsContent) {
    EXPECT_EQ(base::Deployment::get().preferenceKey.size(), 32u); // the real file is whole

    std::ifstream in("content/deployment.json");
    std::ostringstream whole;
    whole << in.rdbuf();
    ASSERT_FALSE(whole.str().empty()) << "run it in the checkout";
    struct Case {
        std::string from, to, name;
    } cases[] = {
        {"\"api\"", "\"apis\"", "\"api\" is missing"},
        {"\"https://assets", "\"http://assets", "\"assets\" must"},
        {"\"manifest_iv\": \"", "\"manifest_iv\": \"x", "\"manifest_iv\" must have 16"},
        {"[\"server.crt\"]", "[]", "\"pins\" must"},
        {"\"tracking_app_key\": \"7", "\"tracking_app_key\": \"x", "\"tracking_app_key\" must have 40"},
        {"{", "", "no JSON object"},
    };
    // The process id in the name keeps test runs at the same time from writing over each other's
    // copy.
    auto file = std::filesystem::path(testing::TempDir()) / ("deployment" + std::to_string(getpid()) + ".json");
    for (auto& c : cases) {
        std::string text = whole.str();
        // Only the first match is replaced, and c.from has to occur in the file: otherwise find
        // gives npos and replace throws std::out_of_range.
        text.replace(text.find(c.from), c.from.size(), c.to);
        // The unnamed stream closes at the end of this statement, so the text is written out
        // before read opens the file.
        std::ofstream(file) << text;
        try {
            base::Deployment::read(file);
            ADD_FAILURE() << c.name;
        } catch (const base::DeploymentError& e) {
            EXPECT_NE(std::string(e.what()).find(c.name), std::string::npos) << e.what();
        }
    }
    std::filesystem::remove(file);
    EXPECT_THROW(base::Deployment::read(file), base::DeploymentError);
}
