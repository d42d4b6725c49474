/*
 * Writes one CSV file for each of three tables: the row's id, then the cells of the listed
 * columns. No header is written, so only their position tells columns apart, and the order in the
 * lists must stay.
 */
#include "packer/ViewerSheets.h"
#include "base/Json.h"
#include "packer/Assets.h"
#include "tables/TableContent.h"

namespace packer {

// Text is written without quotes, a list in brackets with its elements by the same rules, all else
// as JSON: the list 1, "x" becomes [1,x].
static std::string written(const base::Value& cell) {
    if (!cell.isList()) return cell.isText() ? std::string(cell.asText()) : base::writeJson(cell);
    std::string all;
    for (const base::Value& element : cell.asList()) all += (all.empty() ? "" : ",") + written(element);
    return "[" + all + "]";
}

void writeViewerSheets(const std::filesystem::path& content, const std::filesystem::path& world) {
    static const std::pair<const char*, std::vector<const char*>> sheets[] = {
        {"avatarAttachment",
         {"jp_name", "name", "desc", "animationType", "animationType2", "categoryType", "modelName",
          "shaderChangeFlag"}},
        {"avatarParts",
         {"jp_name", "name", "desc", "category", "priority", "modelName", "attachID", "partsCategory", "interlockId"}},
        {"mirel_state_list", {"jp_name", "categoryId", "categoryName", "stateId", "loopFlag", "stateType"}}};
    for (const auto& [table, columns] : sheets) {
        std::string lines;
        for (auto [id, row] : TableContent::rowsOf(content / "tables", table).asMap()) {
            lines += id.string() + ",";
            for (const char* column : columns) {
                // The comma follows even where the cell is missing, or the columns behind would
                // move up: "7,a,,c,".
                if (const base::Value* cell = row.find(column)) lines += written(*cell);
                lines += ",";
            }
            lines += "\n";
        }
        write(world / "sheet/csv" / (std::string(table) + ".csv"), base::bytesOf(lines));
    }
}

}
