#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <map>
#include <regex>
#include <set>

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
    "net/webapi/ClientStages.cpp > ui/LoadingMark.h",
    // who is about to quit is told so
    "platform/LinuxBridge.cpp > ui/Toast.h",
    // scripts open these
    "scenario/ScenarioGame.cpp > screens/home/profile/TextEntry.h",
    "scenario/ScenarioGame.cpp > screens/minigames/MiniGame.h",
    "scenario/ScenarioPlayers.cpp > screens/minigames/shooting/Shooting.h",
    // the "+" beside the gems opens their shop; a row of any list can show a thing of the catalog
    "ui/pages/ResourceBar.cpp > screens/shop/GemShopWin.h",
    "ui/pages/ScrollHolder.cpp > screens/catalog/CatalogIcon.h",
    // the player's data tells at once what has changed, and holds what one battle leaves to the pages behind it
    "user/Chara.cpp > ui/Snackbar.h",
    "user/UserStatusMerge.cpp > screens/shop/GachaPtWin.h",
    "user/UserStatusMerge.cpp > ui/Toast.h",
    "user/UserStatus.cpp > battle/BattleResult.h",
    "user/UserStatus.cpp > battle/BattleStartSetting.h",
};

std::string roomOf(const std::string& path) { return path.substr(0, path.find('/')); }

}

TEST(House, NoFloorKnowsTheOneAbove) {
    const fs::path source =
        fs::path(__FILE__).is_absolute() ? fs::path(__FILE__).parent_path().parent_path() / "src" : fs::path("src");
    const std::regex include("#include \"([^\"]+)\"");
    std::set<std::string> up;
    int files = 0;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(source)) {
        const std::string file = entry.path().lexically_relative(source).string();
        const auto own = Floors.find(roomOf(file));
        if (!entry.is_regular_file() || own == Floors.end()) continue;
        files++;
        std::ifstream text(entry.path());
        for (std::string line; std::getline(text, line);) {
            std::smatch found;
            if (!std::regex_match(line, found, include)) continue;
            const auto asked = Floors.find(roomOf(found[1]));
            if (asked != Floors.end() && asked->second > own->second) up.insert(file + " > " + found[1].str());
        }
    }
    EXPECT_GT(files, 1000);
    EXPECT_EQ(up, Exceptions);
}
