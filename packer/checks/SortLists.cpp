// What lists can be sorted and filtered by: a name that the game doesn't know would end the list as it opens.
#include "base/Nearest.h"
#include "packer/checks/Cells.h"
#include "packer/checks/RowChecks.h"
#include "screens/catalog/CatalogSortList.h"

namespace packer {

using Common::SortFilterWin::SortList;

// Each row of sort_scene brings orders of its own or names another list in "baseId", one step
// deep, and each name in its columns must be one that SortList knows. The columns and their names
// come from SortList itself, so the check keeps up with the game's code.
void checkSortLists(const KnownRows& rows) {
    const base::Value& lists = rows.rowsOf("sort_scene");
    const auto namesByColumn = SortList::namesByColumn();
    const SortList orders;
    for (auto [id, row] : lists.asMap()) {
        const auto refuse = [&, list = id.string()](const std::string& column, const std::string& what) {
            rows.refuse("sort_scene", list, column, what);
        };
        const std::string base = textOf(row, "baseId");
        const base::Value* its = lists.find(base);
        if (base.empty() && listOf(row, "sortKind").empty())
            refuse("sortKind", "is missing: name an order, or in \"baseId\" a list that has some");
        else if (!base.empty() && !its)
            refuse("baseId", rows.missing({"sort_scene"}, base));
        else if (its && !textOf(*its, "baseId").empty())
            refuse("baseId", "\"" + base + "\" has what another list has: name that one");
        for (const auto& [column, names] : namesByColumn)
            for (const base::Value& each : listOf(row, column)) {
                // A cell that isn't text counts as an empty name, so it is looked up like any
                // other instead of being passed over.
                const std::string name(each.isText() ? each.asText() : "");
                if (!std::ranges::count(names, name)) {
                    refuse(column, "there is no \"" + name + "\"" + base::nearestNames(name, names));
                } else if (column == "sortKind") {
                    // Only a known name comes this far. Its order gives the id of the row in
                    // system_message that labels it.
                    const std::string text = orders.getOrderLabel(orders.getOrderBy(StrId::cnv(name)));
                    if (!rows.has({"system_message"}, text))
                        refuse(column, "\"" + name + "\" has no text: system_message needs a row \"" + text + "\"");
                }
            }
    }
}

}
