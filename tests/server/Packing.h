#pragma once
#include "base/File.h"
#include "base/Json.h"
#include "launcher/LocalServer.h"

// As if somebody packed while the server runs: repack(server, "tables/catalog.json", [](Value rows) { return …; });
template <class Edit>
void repack(LocalServer& server, const std::string& file, const Edit& edit) {
    const std::string before = base::readFile(server.folder() + "/world/" + file).value_or("{}");
    server.replace(file, base::writeJson(edit(base::readJson(before))));
}
