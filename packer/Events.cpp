// The running bingo card, and what festas show on their streets.
#include "packer/Assets.h"
#include "packer/Cells.h"
#include "packer/Proof.h"
#include "packer/RowChecks.h"
#include "packer/ServerFiles.h"
#include "tables/TableContent.h"
#include <numeric>

namespace packer {

namespace fs = std::filesystem;
using base::Value;

// The server counts what the running card's cells ask for, and answers nothing about a card that lacks one.
void checkBingo(const fs::path& content, const KnownRows& rows) {
    const fs::path file = content / "server/bingo.json";
    if (!exists(file)) return;
    // The pointer leads into `running`, which has to live as long as it is used.
    const Value running = jsonIn(file), *deeds = running.find("deeds");
    const std::string id = textOf(running, "card");
    const Value* card = rows.rowsOf("bingo_card").find(id);
    if (!card || !deeds || !deeds->isMap()) return; // told elsewhere
    const std::string missions = textOf(*card, "cardMission");
    // The card names the table of its cells, and the keys of that table are the positions on the
    // card.
    const Value &cells = rows.rowsOf(missions), &categories = rows.rowsOf("bingo_mission_category");
    for (auto [position, cell] : cells.asMap()) {
        const std::string category = textOf(cell, "categoryId");
        const bool isKnown = categories.contains(category);
        if (!isKnown || !deeds->contains(category))
            rows.refuse(missions, position.string(), "categoryId",
                        isKnown ? "nobody counts \"" + category + "\": the \"deeds\" of server/bingo.json lack it"
                                : "there is no \"" + category + "\" in bingo_mission_category");
    }
    const Value* size = card->find("cardSize");
    // Any size but 0 means 3 by 3, with cells "1" to "9"; 0 or no size means 5 by 5, with cells up
    // to "25".
    const int side = size && size->asDouble() != 0 ? 3 : 5;
    for (int position = 1; position <= side * side; ++position)
        if (!cells.contains(std::to_string(position)))
            rows.refuse("bingo_card", id, "cardMission",
                        "\"" + missions + "\" has no cell " + std::to_string(position) + " of " +
                            std::to_string(side * side));
}

namespace {

// When a festa is there: home and all headers lead to one at a time.
struct Festa {
    std::string id;
    // Where `every` is 0, the festa comes only once.
    int64_t start = 0, end = 0, every = 0;

    // Whether any round of one lies over any of the other. The way from round to round is a multiple of what both
    // periods have in common.
    bool meets(const Festa& other) const {
        // Two rounds overlap when the distance by which this one's round is moved against the
        // other's lies strictly between `earliest` and `latest`. Both ends are excluded, so a
        // festa may begin at the moment another ends. One that comes once can't move: that cuts
        // off the distances above 0 if it is this one, and those below 0 if it is the other.
        int64_t earliest = other.start - end, latest = other.end - start; // between these, it would
        if (!every) latest = std::min<int64_t>(latest, 1);                // it doesn't come again, only the other does
        if (!other.every) earliest = std::max<int64_t>(earliest, -1);
        const int64_t step = std::gcd(every, other.every);
        if (step == 0) return earliest < 0 && latest > 0;
        // The smallest multiple of `step` above `earliest`. With 0 to 3 every 14 and 5 to 8 every
        // 7, the bounds are 2 and 8, the step is 7 and so is `next`: they meet, as 14 to 17 and 12
        // to 15 show. Were the other 4 to 6, the bounds would be 1 and 6, and 7 lies outside.
        const int64_t next = earliest >= 0 ? (earliest / step + 1) * step : -((-earliest - 1) / step) * step;
        return next < latest;
    }
};

void checkFestaTimes(const fs::path& file) {
    const std::string text = textIn(file);
    const auto refuse = [&](const std::string& place, const std::string& what) {
        // Thrown within attempt(), so that the remaining festas are still looked at.
        attempt([&] { throw ContentError(file, place + ": " + what, TableContent::lineOf(text, place)); });
    };
    std::vector<Festa> festas;
    for (auto [id, record] : jsonIn(file).asMap()) {
        const std::string name = "\"" + id.string() + "\"";
        // A time that is missing or can't be read counts as 0.
        const auto timeOf = [&record = record](const char* key) { return spanOf(textOf(record, key)).value_or(0); };
        const Festa festa{id.string(), timeOf("start_at"), timeOf("end_at"), timeOf("every")};
        const int64_t distribution = timeOf("distribution_end_at");
        if (distribution <= festa.start || distribution > festa.end)
            refuse(name + " \"distribution_end_at\"", "its points end between its start and its end");
        // Compared only with those before it, so that each pair is told once, at the later of the
        // two. The festa joins the list after this loop, else it would meet itself.
        for (const Festa& other : festas)
            if (festa.meets(other))
                refuse(name + " \"start_at\"", "\"" + other.id + "\" is there at the same time, and would hide it");
        festas.push_back(festa);
    }
}

}

// Their templates lie in the festa's own bundle.
void checkFestas(const fs::path& content, const KnownRows& rows) {
    if (const fs::path file = content / "server/festas.json"; exists(file)) attempt([&] { checkFestaTimes(file); });
    std::map<std::string, std::set<std::string>> templates; // by bundle
    const auto has = [&](const std::string& bundle, const std::string& name) {
        // A bundle's folder is searched when it is first asked for; later questions are answered
        // from the set. A bundle without a folder keeps an empty set, so it has no templates.
        const auto [known, isNew] = templates.try_emplace(bundle);
        if (const fs::path folder = content / "bundles" / bundle; isNew && exists(folder))
            for (const auto& entry : fs::recursive_directory_iterator(folder))
                if (entry.path().extension() == ".template") known->second.insert(entry.path().stem());
        return known->second.contains(name);
    };
    for (auto [table, column] : {std::pair{"festa_facility", "prefabName"}, {"festa_product", "bgName"}})
        for (auto [id, row] : rows.rowsOf(table).asMap()) {
            const Value* festa = rows.rowsOf("festa").find(textOf(row, "festaId"));
            // An unknown festa leaves the bundle empty, and then the template isn't looked for.
            const std::string name = textOf(row, column), bundle = festa ? textOf(*festa, "bodyPrefab") : "";
            if (!bundle.empty() && !has(bundle, name))
                rows.refuse(table, id.string(), column, "there is no template \"" + name + "\" in bundles/" + bundle);
            const Value *things = row.find("catalogIds"), *counts = row.find("counts");
            // Without "counts" any entry is one too many, while an empty "catalogIds" passes. More
            // numbers than things are let through.
            if (things && things->size() > (counts ? counts->size() : 0))
                rows.refuse(table, id.string(), "catalogIds", "needs a number for each of them in \"counts\"");
        }
}

}
