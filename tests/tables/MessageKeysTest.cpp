#include "tables/MessageTableAccessor.h"
#include "tables/TableContent.h"
#include <fstream>
#include <gtest/gtest.h>
#include <map>
#include <regex>

namespace fs = std::filesystem;

// A text that no table has would show as nothing. Keys that are put together while the game runs aren't looked at.
TEST(MessageTables, HaveEachTextThatTheCodeAsksFor) {
    const fs::path house =
        fs::path(__FILE__).is_absolute() ? fs::path(__FILE__).parent_path() / "../.." : fs::path(".");
    const std::regex key(R"re("([A-Z][A-Z0-9_]*MSG_[A-Z0-9_]*[A-Z0-9])"(?!\)? *\+))re");
    std::map<std::string, base::Value> tables;
    int count = 0;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(house / "src")) {
        if (entry.path().extension() != ".cpp" && entry.path().extension() != ".h") continue;
        std::ifstream file(entry.path());
        const std::string text{std::istreambuf_iterator<char>(file), {}};
        for (std::sregex_iterator at(text.begin(), text.end(), key), end; at != end; ++at) {
            const std::string name = (*at)[1];
            for (const auto& route : MessageTableAccessor::tableFileNames()) {
                if (!name.starts_with(route.prefix)) continue;
                auto [table, isNew] = tables.try_emplace(route.tableName);
                if (isNew) table->second = TableContent::rowsOf(house / "content/tables", route.tableName);
                EXPECT_TRUE(table->second.contains(name))
                    << route.tableName << " has no \"" << name << "\", which " << entry.path() << " asks for";
                ++count;
            }
        }
    }
    EXPECT_GT(count, 500);
}
