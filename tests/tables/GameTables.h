#pragma once
#include "tables/AllTables.h"
#include "tables/TableContent.h"
#include "tests/tables/TableBundle.h"

// Every table of the game, without rows until a test writes some.
struct GameTables : TableBundle {
    GameTables() {
        static const auto empty = TableContent::packAll("");
        files = empty;
    }
    // `table` is a file, or "LAYOUT/FILE" where the game learns the names of files from other tables.
    void set(const std::string& table, const std::string& rows) {
        std::string file = table.substr(table.find('/') + 1);
        std::string listed = table.substr(0, table.size() - file.size()) + (file == table ? file : "");
        for (const TableEntry& entry : allTables()) {
            if (entry.file != listed) continue;
            files[file + ".json"] = TableContent::pack(file, "{\"" + file + "\": " + rows + "}", *entry.columns());
            return;
        }
        throw std::invalid_argument("no such table: " + table);
    }
    // The game's constants want all their rows.
    void setDefines() {
        std::string rows = R"({"battleResistAttr1st": {"value": 0.3}, "battleResistAttr2nd": {"value": 0.3},
                               "battleResistAttrWeapon": {"value": 0.5})";
        for (const char* other :
             {"gachaEndOfSsn", "battleScoreReasonFastBreak", "analyzeBulkBonus", "actressPointScalesByRarity",
              "tutorialGachaLotCountByRarity", "aprilFoolEventStart", "aprilFoolEventEnd"})
            rows += std::string(", \"") + other + "\": {\"value\": 0}";
        set("defines", rows + "}");
    }
};
