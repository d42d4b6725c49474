#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <map>
#include <regex>
#include <set>
#include <vector>

namespace fs = std::filesystem;

namespace {

// docs/house.md tells what lies where. app/ stands beside the floors.
const std::map<std::string, int> Floors = {
    {"base", 1},     {"engine", 1},   {"core", 1},    {"math", 1},  {"assets", 2}, {"avatar", 2}, {"gfx", 2},
    {"net", 2},      {"platform", 2}, {"script", 2},  {"sound", 2}, {"tables", 2}, {"user", 2},   {"ui", 3},
    {"scenario", 3}, {"battle", 4},   {"screens", 4}, {"boot", 5},  {"debug", 5},  {"client", 5},
};

// Each asks for one thing that only the floor above can make.
const std::set<std::string> Exceptions = {
    // what comes from friends goes straight to the battle
    "net/realtime/WebSocketServer.cpp > battle/sync/Synchronizer2.h",
    // a call shows that it waits
    "net/webapi/ClientStages.cpp > ui/covers/LoadingMark.h",
    // who is about to quit is told so
    "platform/LinuxBridge.cpp > ui/windows/Toast.h",
    // scripts open these
    "scenario/ScenarioGame.cpp > screens/home/profile/TextEntry.h",
    "scenario/ScenarioGame.cpp > screens/minigames/MiniGame.h",
    "scenario/ScenarioPlayers.cpp > screens/minigames/shooting/Shooting.h",
    // the "+" beside the gems opens their shop; a row of any list can show a thing of the catalog
    "ui/marks/ResourceBar.cpp > screens/shop/GemShopWin.h",
    "ui/lists/ScrollHolder.cpp > screens/catalog/CatalogIcon.h",
    // the player's data tells at once what has changed, and holds what one battle leaves to the pages behind it
    "user/Chara.cpp > ui/windows/Snackbar.h",
    "user/UserStatusMerge.cpp > screens/shop/GachaPtWin.h",
    "user/UserStatusMerge.cpp > ui/windows/Toast.h",
    "user/UserStatus.cpp > battle/BattleResult.h",
    "user/UserStatus.cpp > battle/BattleStartSetting.h",
};

std::string roomOf(const std::string& path) { return path.substr(0, path.find('/')); }

// The files of src/, and what each includes.
const std::map<std::string, std::vector<std::string>>& includes() {
    static const auto all = [] {
        const fs::path source =
            fs::path(__FILE__).is_absolute() ? fs::path(__FILE__).parent_path().parent_path() / "src" : fs::path("src");
        const std::regex include("#include \"([^\"]+)\"");
        std::map<std::string, std::vector<std::string>> files;
        for (const fs::directory_entry& entry : fs::recursive_directory_iterator(source)) {
            if (!entry.is_regular_file()) continue;
            std::vector<std::string>& asked = files[entry.path().lexically_relative(source).string()];
            std::ifstream text(entry.path());
            std::smatch found;
            for (std::string line; std::getline(text, line);)
                if (std::regex_match(line, found, include)) asked.push_back(found[1]);
        }
        return files;
    }();
    return all;
}

// From a class, which is its header with its .cpp, over what these include, to the first class of these rooms: "" when
// no way leads there.
std::string wayInto(const std::set<std::string>& rooms, const std::string& start) {
    const auto classOf = [](const std::string& file) { return file.substr(0, file.rfind('.')); };
    std::map<std::string, std::string> before{{start, ""}};
    std::vector<std::string> reached{start};
    for (size_t i = 0; i < reached.size(); ++i) {
        const std::string here = reached[i];
        if (rooms.contains(roomOf(here))) {
            std::string way = here;
            for (std::string each = before[here]; !each.empty(); each = before[each]) way = each + " > " + way;
            return way;
        }
        for (const char* ending : {".h", ".cpp"})
            if (const auto file = includes().find(here + ending); file != includes().end())
                for (const std::string& asked : file->second)
                    if (includes().contains(asked) && before.emplace(classOf(asked), here).second)
                        reached.push_back(classOf(asked));
    }
    return "";
}

}

TEST(House, NoFloorKnowsTheOneAbove) {
    std::set<std::string> up;
    for (const auto& [file, asked] : includes()) {
        const auto own = Floors.find(roomOf(file));
        if (own == Floors.end()) continue;
        for (const std::string& other : asked)
            if (const auto its = Floors.find(roomOf(other)); its != Floors.end() && its->second > own->second)
                up.insert(file + " > " + other);
    }
    EXPECT_GT(includes().size(), 1000u);
    EXPECT_EQ(up, Exceptions);
}

// What a table, a texture or a sound needs can be changed and tried without the battle, also by way of app/.
TEST(House, TheGroundNeedsNoBattle) {
    for (const std::string room : {"assets", "gfx", "script", "sound", "tables"}) {
        std::string way;
        int classes = 0;
        for (auto file = includes().lower_bound(room + "/"); file != includes().end() && roomOf(file->first) == room;
             ++file, ++classes)
            if (way.empty()) way = wayInto({"battle", "screens"}, file->first.substr(0, file->first.rfind('.')));
        EXPECT_GT(classes, 0) << room;
        EXPECT_EQ(way, "") << "Forward-declare, or let the one above hand it down, as ConfigsParameters does.";
    }
}
