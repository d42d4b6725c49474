/*
 * Brings the game server's folder in line with content/. Tables of the same name are joined from
 * all folders into one file each, and the files in content/server are copied beside them. What an
 * earlier packing left and content/ no longer has is removed.
 */
#include "packer/GameServer.h"
#include "base/Folder.h"
#include "base/Json.h"
#include "packer/Assets.h"
#include "packer/checks/ServerFiles.h"

namespace packer {

namespace fs = std::filesystem;
using base::Value;

void writeForGameServer(const fs::path& content, const fs::path& world) {
    std::vector<fs::path> files; // in a fixed order, the common ones first
    for (const fs::path& file : base::filesBelow(content / "tables"))
        if (file.extension() == ".json") files.push_back(file);
    // Sorted by depth first, then by path: tables/a.json comes before tables/event/a.json. Rows
    // are joined in this order, so it must not depend on how the file system lists them.
    std::ranges::sort(files, {},
                      [](const fs::path& file) { return std::pair(std::distance(file.begin(), file.end()), file); });
    std::map<std::string, Value::Map> tables; // what folders of features bring joins the rows of the common file
    for (const fs::path& file : files)
        for (auto [id, row] : base::readJson(textIn(file))[file.stem().string()].asMap())
            tables[file.stem()].set(id.string(), row);

    const fs::path folder = world / "tables";
    for (const auto& [name, rows] : tables) write(folder / (name + ".json"), base::bytesOf(base::writeJson(rows)));
    for (const auto& entry : fs::directory_iterator(folder))
        if (!tables.contains(entry.path().stem())) fs::remove(entry.path());

    for (const fs::path& file : base::entriesIn(content / "server"))
        write(world / file.filename(), base::bytesOf(textIn(file)));
    std::vector<fs::path> deleted; // else what they told would go on here, and nowhere else
    // Only .json files that isServerFile() knows may go; anything else in this folder stays.
    for (const auto& entry : fs::directory_iterator(world))
        if (const fs::path& file = entry.path();
            file.extension() == ".json" && isServerFile(file.stem()) && !exists(content / "server" / file.filename()))
            deleted.push_back(file);
    for (const fs::path& file : deleted) fs::remove(file);
}

}
