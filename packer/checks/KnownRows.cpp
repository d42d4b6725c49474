/*
 * Reads the content folder once and answers from memory which names exist in it. The constructor
 * first collects names from bundles and loose files, then the columns that name something, and
 * last the JSON tables, whose entries keep pointers to those columns, so this order has to stay.
 * From then on the object is only read: checks ask for a name, get a message with similar ones if
 * it is unknown, and refuse a cell by its table and row, which leads back to a file.
 */
#include "packer/checks/KnownRows.h"
#include "base/Folder.h"
#include "base/Json.h"
#include "base/Nearest.h"
#include "packer/Assets.h"
#include "packer/Proof.h"
#include "tables/AllTables.h"
#include <algorithm>

namespace packer {

namespace fs = std::filesystem;
using base::Value;

KnownRows::KnownRows(const fs::path& content, const std::set<std::string>& bundles) {
    addFiles(content, bundles);
    for (const TableEntry& table : allTables()) {
        const std::unique_ptr<TableColumns> columns = table.columns();
        for (auto* column = columns->firstColumn(); column; column = column->next)
            if (column->names != Names::Nothing) columns_[table.file].emplace(column->name, column->names);
    }
    Texts &stages = names_["stages"], &sections = names_["sections"], &chapters = names_["chapters"];
    for (const fs::path& file : base::filesBelow(content / "tables")) {
        const std::string table = file.stem();
        if (file.extension() != ".json") continue;
        // Stays null when the JSON can't be read or has no map under the file's own name:
        // memoca.json has to hold its rows under "memoca". Such a file is passed over below.
        Value rows;
        try {
            const Value all = base::readJson(textIn(file));
            if (const Value* own = all.find(table); own && own->isMap()) rows = *own;
        } catch (const std::runtime_error&) { // told by who packs it
        }
        if (!rows.isMap()) continue;
        for (auto [id, row] : rows.asMap()) {
            names_[table].insert(id.string());
            if (table.starts_with("stage_data_")) stages.insert(id.string());
            if (table.ends_with("quest_section")) sections.insert(id.string());
            if (table.ends_with("quest_chapter")) chapters.insert(id.string());
        }
        // Files of the same name in different folders make one table here, while files_ keeps them
        // apart, so that a refusal can find the right one.
        if (Value& all = rows_[table]; all.isNull()) {
            all = rows;
        } else {
            Value::Map joined;
            for (const Value* part : {&all, &rows})
                for (auto [id, row] : part->asMap()) joined.set(id.string(), row);
            all = joined;
        }
        const std::string folder = file.parent_path().filename().string() + "/";
        if (folder == "Ctalk_Condition/") names_["Ctalk_Condition"].insert(table);
        // A table without columns of its own takes those of its folder. Where neither is known,
        // the brackets make an empty entry, so the pointer is never null. The rows are moved last,
        // after their names and the joined table have been taken from them.
        files_.emplace_back(file, table, std::move(rows), &columns_[columns_.contains(table) ? table : folder]);
    }
}

// The empty map is static because a reference to it is given away. Callers can loop over a table
// that doesn't exist without asking first.
const Value& KnownRows::rowsOf(const std::string& table) const {
    static const Value none = Value::map();
    const auto found = rows_.find(table);
    return found == rows_.end() ? none : found->second;
}

void KnownRows::refuse(const std::string& table, const std::string& row, const std::string& column,
                       const std::string& what) const {
    // Several files can share the table's name, so the one with the row is wanted. If none has it,
    // the first file of the table is named; if the table has no file, nothing is refused.
    auto file =
        std::ranges::find_if(files_, [&](const File& each) { return each.table == table && each.rows.contains(row); });
    if (file == files_.end()) file = std::ranges::find(files_, table, &File::table);
    if (file != files_.end()) refuseAt(file->path, "\"" + row + "\" \"" + column + "\"", what);
}

void KnownRows::addFiles(const fs::path& content, const std::set<std::string>& bundles) {
    Texts &templates = names_["templates"], &scripts = names_["scripts"], &voices = names_["voices"],
          &archives = names_["archives of music"], &pictures = names_["status pictures"];
    names_["bundles"].insert(bundles.begin(), bundles.end());
    for (const std::string& bundle : bundles)
        if (bundle.ends_with(".acb")) voices.insert(bundle.substr(0, bundle.size() - 4));
    const std::string scriptFolder = content / "bundles/scriptAssets/";
    for (const fs::path& file : base::filesBelow(content / "bundles")) {
        if (file.extension() == ".template") templates.insert(file.stem());
        if (file.extension() == ".txt" && file.string().starts_with(scriptFolder)) scripts.insert(file.stem());
    }
    for (const std::string bundle : {"layouterAssets", "pageAssets", "battleAssets", "gameSceneAssets", "packaged"}) {
        const fs::path folder = content / (bundle == "packaged" ? bundle : "bundles/" + bundle);
        for (fs::path file : base::filesBelow(folder))
            if (const std::string kind = file.extension(); kind == ".svg" || kind == ".png" || kind == ".tga") {
                // A picture is known by two names: hud/icon.png as "icon" and as "hud/icon". The
                // first is taken before the extension goes, or "a.b.png" would be known as "a" and
                // not as "a.b".
                names_[bundle].insert(file.stem());
                names_[bundle].insert(fs::relative(file.replace_extension(), folder));
            }
    }
    for (const fs::path& file : base::entriesIn(content / "files"))
        if (file.extension() == ".cpk") archives.insert(file.stem());
    if (const fs::path icons = content / "bundles/battleAssets/hud/statusIcons.asset"; exists(icons)) {
        const engine::TextForm::Node node = engine::TextForm::read(textIn(icons), theme);
        if (const auto* list = node.fields.find("icons_"))
            for (const Value& icon : list->value.asList()) pictures.emplace(icon["name"].asText());
    }
}

bool KnownRows::has(const Tables& tables, const std::string& name, bool isBeginning) const {
    return std::ranges::any_of(tables, [&](const std::string& table) {
        const auto rows = names_.find(table);
        if (rows == names_.end()) return false;
        if (!isBeginning) return rows->second.contains(name);
        // In a sorted set, the first name not below "pshot_rifle_" begins with it if one does at
        // all. The underscore keeps "pshot_rifles_1" from counting.
        const auto next = rows->second.lower_bound(name + "_");
        return next != rows->second.end() && next->starts_with(name + "_");
    });
}

bool KnownRows::hasAny(const Tables& tables) const {
    return std::ranges::any_of(tables, [&](const std::string& table) {
        const auto rows = names_.find(table);
        // addFiles makes entries such as "voices" even where it finds nothing, so an empty one
        // counts as none.
        return rows != names_.end() && !rows->second.empty();
    });
}

// "pshot_rifle" of "pshot_rifle_1_2".
static std::string_view beginningOf(std::string_view row) {
    // The last character that is no digit is first the underscore before 2, then the one before 1,
    // then the "e", which ends the loop. A name that ends in an underscore, or has digits only,
    // stays as it is.
    for (size_t at; (at = row.find_last_not_of("0123456789")) != row.npos && at + 1 < row.size() && row[at] == '_';)
        row = row.substr(0, at);
    return row;
}

std::string KnownRows::missing(const Tables& tables, const std::string& name, bool isBeginning) const {
    std::string text = "there is no \"" + name + (isBeginning ? "_…" : "") + "\" in ";
    std::vector<std::string_view> known;
    for (const std::string& table : tables) {
        text += (&table == tables.data() ? "" : " or ") + table;
        if (const auto rows = names_.find(table); rows != names_.end())
            for (const std::string& row : rows->second) known.push_back(isBeginning ? beginningOf(row) : row);
    }
    // This drops neighbours only; the sorted sets put "pshot_rifle_1" and "pshot_rifle_2" side by
    // side, and with isBeginning both are "pshot_rifle" by now.
    known.erase(std::unique(known.begin(), known.end()), known.end());
    return text + base::nearestNames(name, known);
}

}
