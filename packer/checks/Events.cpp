// The running bingo card, and what festas show on their streets.
#include "base/Folder.h"
#include "base/Span.h"
#include "net/webapi/wire/QuestKind.h"
#include "packer/Assets.h"
#include "packer/Proof.h"
#include "packer/checks/Cells.h"
#include "packer/checks/RowChecks.h"
#include "tables/items/CatalogTableAccessor.h"
#include <numeric>
#include <regex>

namespace packer {

namespace fs = std::filesystem;
using base::Value;

// How often something is to be done stands before whatever else a cell asks for. An empty text there means any.
static void checkCells(const KnownRows& rows) {
    // A leading zero, a sign or a bare "0" fails, and nine digits are the most: "12" passes, "012"
    // doesn't, and 999999999 is the greatest count. A number that isn't text fails too.
    const auto isCount = [](const Value& first) {
        static const std::regex count("[1-9][0-9]{0,8}");
        return first.isText() && std::regex_match(std::string(first.asText()), count);
    };
    // The keys are what "argTypes" may call a value, the tables those in which its id is looked
    // up. A type that stands neither here nor is "ConditionID" lets its value pass unchecked.
    static const std::map<std::string, KnownRows::Tables, std::less<>> named{
        {"ActressID", {"actress"}},
        {"FrontierID", {"frontier"}},
        {"CatalogID", {"catalog"}},
        {"PartID", {"story_quest_part", "update_quest_part"}},
        {"ChapterID", {"chapters"}},
        {"SectionID", {"sections"}},
        {"QuestTypeAlone", {"bingo_mission_questtype"}}};
    const std::set<std::string> manners{"", "0", "1", "2"};
    for (auto [id, card] : rows.rowsOf("bingo_card").asMap()) {
        if (const int64_t size = wholeOf(card, "cardSize"); size != 0 && size != 1)
            rows.refuse("bingo_card", id.string(), "cardSize", "is 0 for five by five cells or 1 for three by three");
        // The card names a whole table here, whose rows are its cells, each under its position as
        // text.
        const std::string missions = textOf(card, "cardMission");
        for (auto [position, cell] : rows.rowsOf(missions).asMap()) {
            const auto values = listOf(cell, "values");
            if (!values.empty() && !isCount(values.front()))
                rows.refuse(missions, position.string(), "values", "the first one needs a whole number from 1 on");
            // An unknown category leaves the types empty, so that the loop below has nothing to
            // compare; checkBingo tells of it for the running card.
            const Value* category = rows.rowsOf("bingo_mission_category").find(textOf(cell, "categoryId"));
            const auto types = category ? listOf(*category, "argTypes") : std::span<const Value>();
            // Both lists share their positions, and 0 is the count from above. With the values
            // "3", "12", "2" and the types ActressID and ConditionID at 1 and 2, "12" is looked up
            // in actress and "2" among the manners. What is longer in one list than in the other
            // stays unread.
            for (size_t i = 1; i < std::min(values.size(), types.size()); ++i)
                if (types[i].asText() == "ConditionID" && !manners.contains(std::string(values[i].asText())))
                    rows.refuse(missions, position.string(), "values",
                                "nobody counts the condition \"" + std::string(values[i].asText()) +
                                    "\": \"1\" is without a helper, \"2\" unhurt, \"0\" any");
                else if (const auto of = named.find(types[i].asText()); of != named.end())
                    if (const std::string name(values[i].asText()); !name.empty() && !rows.has(of->second, name))
                        rows.refuse(missions, position.string(), "values", rows.missing(of->second, name));
        }
    }
}

// The server counts what the running card's cells ask for, and answers nothing about a card that lacks one.
void checkBingo(const fs::path& content, const KnownRows& rows) {
    // This looks at every card and needs no server file, so it comes before the return for a
    // missing one.
    checkCells(rows);
    const fs::path file = content / "server/bingo.json";
    if (!exists(file)) return;
    // The pointer leads into the value beside it, so both have to live equally long.
    const Value running = jsonIn(file), *deeds = running.find("deeds");
    const std::string id = textOf(running, "card");
    const Value* card = rows.rowsOf("bingo_card").find(id);
    if (!card || !deeds || !deeds->isMap()) return; // told elsewhere
    const std::string missions = textOf(*card, "cardMission");
    const Value &cells = rows.rowsOf(missions), &categories = rows.rowsOf("bingo_mission_category");
    for (auto [position, cell] : cells.asMap()) {
        const std::string category = textOf(cell, "categoryId");
        // An unknown category is told only as such; whether the deeds have it matters just for
        // known ones.
        const bool isKnown = categories.contains(category);
        if (!isKnown || !deeds->contains(category))
            rows.refuse(missions, position.string(), "categoryId",
                        isKnown ? "nobody counts \"" + category + "\": the \"deeds\" of server/bingo.json lack it"
                                : "there is no \"" + category + "\" in bingo_mission_category");
    }
    // A card without a size counts as 0, thus five by five.
    const Value* size = card->find("cardSize");
    const int side = size && size->asDouble() != 0 ? 3 : 5;
    // Positions count from 1 and are looked up as text: with "cardSize" 1, the side is 3 and "1"
    // to "9" have to be there. Rows beyond the last position are not refused.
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
    // All three are in the unit of base::spanOf. The last one is the time from one round's start
    // to the next one's; 0 means that there is a single round.
    int64_t start = 0, end = 0, every = 0;

    // Whether any round of one lies over any of the other. The way from round to round is a multiple of what both
    // periods have in common.
    bool meets(const Festa& other) const {
        // The bounds are for how far this festa is moved against the other, and neither belongs to
        // the range: one that starts just when the other ends doesn't meet it.
        int64_t earliest = other.start - end, latest = other.end - start; // between these, it would
        if (!every) latest = std::min<int64_t>(latest, 1);                // it doesn't come again, only the other does
        if (!other.every) earliest = std::max<int64_t>(earliest, -1);
        // Rounds of 30 and 20 can shift against each other by any multiple of 10. Take 0 to 5
        // every 30 and 8 to 12 every 20: the bounds are 3 and 12, the next multiple is 10, so they
        // meet, as 30 to 35 and 28 to 32 show. The step is 0 only if neither comes again, and must
        // not be divided by.
        const int64_t step = std::gcd(every, other.every);
        if (step == 0) return earliest < 0 && latest > 0;
        // This is the smallest multiple of the step that lies above the lower bound. Division
        // rounds towards zero, so negative bounds need their own way: with a step of 3, -5 gives
        // -3, and -3 itself gives 0.
        const int64_t next = earliest >= 0 ? (earliest / step + 1) * step : -((-earliest - 1) / step) * step;
        return next < latest;
    }
};

// Its battle button lists only those that have a section of their kind.
void checkFestaChapters(const fs::path& file, const KnownRows& rows) {
    const Value all = jsonIn(file);
    for (const auto& [kind, table] : {std::pair{WebApi::SingleEvent, "update_ev_sgl_quest_section"},
                                      {WebApi::MultiEvent, "update_ev_mlt_quest_section"}}) {
        // The set begins empty for each kind, so a chapter of one kind can't pass by a section of
        // the other.
        std::set<std::string> known;
        for (auto [id, section] : rows.rowsOf(table).asMap()) known.insert(textOf(section, "chapterId"));
        for (auto [id, record] : all.asMap())
            if (const Value* chapters = record.find("chapters"); chapters && chapters->isMap())
                for (auto [chapter, own] : chapters->asMap())
                    if (own.isNumber() && own.asInt64() == kind && !known.contains(chapter.string()))
                        refuseAt(file, "\"" + id.string() + "\" \"chapters\" \"" + chapter.string() + "\"",
                                 "no row of " + std::string(table) + " has it as its \"chapterId\"");
    }
}

// What each of them names belongs to it.
void checkFestaRows(const fs::path& file, const KnownRows& rows) {
    // Gathered once from all steps, as a festa may have many of them and one is enough for its
    // street.
    std::set<std::string> streets;
    for (auto [id, step] : rows.rowsOf("festa_product").asMap()) streets.insert(textOf(step, "festaId"));
    const Value all = jsonIn(file);
    for (auto [id, record] : all.asMap()) {
        const std::string festa = id.string(), name = "\"" + festa + "\"";
        if (record.contains("street") && !streets.contains(festa))
            refuseAt(file, name + " \"street\"", "festa_product has no row with this \"festaId\"");
        const Value* episodes = record.find("episodes");
        if (!episodes || !episodes->isMap()) continue; // told elsewhere
        // Only an episode that has a row with another owner is refused here; one without a row is
        // passed over.
        for (auto [episode, points] : episodes->asMap())
            if (const Value* row = rows.rowsOf("festa_scenario").find(episode.string());
                row && textOf(*row, "festaId") != festa)
                refuseAt(file, name + " \"episodes\" \"" + episode.string() + "\"",
                         "it belongs to \"" + textOf(*row, "festaId") + "\"");
    }
}

// Points and materials belong to one festa. What players have left of them stays until that one comes back, so another
// one would begin with it.
void checkFestaThings(const fs::path& file, const KnownRows& rows) {
    using Category = CatalogTableAccessor::Category;
    const Value all = jsonIn(file);
    // The caller hands in how to refuse, since the same rule is told at a table's row for
    // materials and at the server's file for points. It only concerns festas with "every", for
    // only those begin anew.
    const auto checkKind = [&](const std::string& festa, const std::string& thing, const auto& refuse) {
        const Value *record = all.find(festa), *line = rows.rowsOf("catalog").find(thing);
        if (!record || !record->contains("every") || !line) return;
        const auto kind = Category(wholeOf(*line, "type"));
        if (kind != Category::FestaPt && kind != Category::FestaRsc)
            refuse("\"" + thing + "\" isn't only there for festas: players keep it, and this one couldn't begin anew");
    };
    // An empty result has been refused already, so callers only need to skip the row.
    const auto festaOf = [&rows](const char* table, const std::string& id, const Value& row) {
        const std::string festa = textOf(row, "festaId");
        if (festa.empty()) rows.refuse(table, id, "festaId", "names the festa that has it");
        return festa;
    };
    std::map<std::string, std::string> owners;
    for (auto [id, row] : rows.rowsOf("festa_resource").asMap()) {
        const std::string thing = id.string(), festa = festaOf("festa_resource", thing, row);
        if (festa.empty()) continue;
        owners[thing] = festa;
        checkKind(festa, thing, [&](const std::string& why) { rows.refuse("festa_resource", thing, "festaId", why); });
    }
    // The owners from festa_resource stay, as try_emplace never replaces one. If two festas name
    // the same points, the first keeps them and the second is refused below. All owners have to be
    // known before anything is checked, because a section may pay with what a later festa owns.
    for (auto [id, record] : all.asMap()) owners.try_emplace(textOf(record, "points"), id.string());
    // Things without an owner pass, and so does an empty name, which may have got among the owners
    // above.
    const auto check = [&owners](const std::string& festa, const std::string& thing, const auto& refuse) {
        if (const auto owner = owners.find(thing); !thing.empty() && owner != owners.end() && owner->second != festa)
            refuse("\"" + thing + "\" belongs to \"" + owner->second +
                   "\": players would begin with what they have left of it");
    };

    for (auto [id, record] : all.asMap()) {
        const std::string festa = id.string();
        const auto checkAt = [&](const std::string& place, const std::string& thing) {
            check(festa, thing, [&](const std::string& why) { refuseAt(file, "\"" + festa + "\" " + place, why); });
        };
        const std::string points = textOf(record, "points");
        checkAt("\"points\"", points);
        checkKind(festa, points, [&](const std::string& why) { refuseAt(file, "\"" + festa + "\" \"points\"", why); });
        const Value* sections = record.find("sections");
        if (!sections || !sections->isMap()) continue; // told elsewhere
        // Each section maps the things that it pays to their amounts. Only the things matter here,
        // and they must not belong to another festa.
        for (auto [section, pay] : sections->asMap())
            if (pay.isMap())
                for (auto [thing, amount] : pay.asMap())
                    checkAt("\"" + section.string() + "\" \"" + thing.string() + "\"", thing.string());
    }
    // What a facility costs follows the same rule: it may ask for its own festa's things or for
    // those that no festa owns.
    for (auto [id, row] : rows.rowsOf("festa_facility").asMap())
        if (const std::string festa = festaOf("festa_facility", id.string(), row); !festa.empty())
            for (const Value& thing : listOf(row, "needResourceIds"))
                check(festa, std::string(thing.asText()), [&](const std::string& why) {
                    rows.refuse("festa_facility", id.string(), "needResourceIds", why);
                });
}

// Each festa is compared with those read before it, so every pair is looked at once, and a clash
// is told at the later one.
void checkFestaTimes(const fs::path& file) {
    std::vector<Festa> festas;
    for (auto [id, record] : jsonIn(file).asMap()) {
        const std::string name = "\"" + id.string() + "\"";
        const auto timeOf = [&record = record](const char* key) {
            // A time that is missing or can't be read counts as 0; for "every", that is a festa
            // which doesn't come again.
            return base::spanOf(textOf(record, key)).value_or(0);
        };
        const Festa festa{id.string(), timeOf("start_at"), timeOf("end_at"), timeOf("every")};
        const int64_t distribution = timeOf("distribution_end_at");
        // The start itself is too early, the end is still allowed: from 10 to 20, the values 11 to
        // 20 pass.
        if (distribution <= festa.start || distribution > festa.end)
            refuseAt(file, name + " \"distribution_end_at\"", "its points end between its start and its end");
        for (const Festa& other : festas)
            if (festa.meets(other))
                refuseAt(file, name + " \"start_at\"",
                         "\"" + other.id + "\" is there at the same time, and would hide it");
        festas.push_back(festa);
    }
}

}

// Their templates lie in the festa's own bundle.
void checkFestas(const fs::path& content, const KnownRows& rows) {
    // Without this file only these four are skipped. The tables below are checked in any case.
    if (const fs::path file = content / "server/festas.json"; exists(file)) {
        attempt([&] { checkFestaTimes(file); });
        attempt([&] { checkFestaChapters(file, rows); });
        attempt([&] { checkFestaRows(file, rows); });
        attempt([&] { checkFestaThings(file, rows); });
    }
    std::map<std::string, std::set<std::string>> templates; // by bundle
    const auto has = [&](const std::string& bundle, const std::string& name) {
        // A bundle's folder is read when it is first asked for. One without templates is
        // remembered too, as an empty set, and isn't read again.
        const auto [known, isNew] = templates.try_emplace(bundle);
        if (isNew)
            for (const fs::path& file : base::filesBelow(content / "bundles" / bundle))
                if (file.extension() == ".template") known->second.insert(file.stem());
        return known->second.contains(name);
    };
    for (auto [table, column] : {std::pair{"festa_facility", "prefabName"}, {"festa_product", "bgName"}})
        for (auto [id, row] : rows.rowsOf(table).asMap()) {
            const Value* festa = rows.rowsOf("festa").find(textOf(row, "festaId"));
            const std::string name = textOf(row, column), bundle = festa ? textOf(*festa, "bodyPrefab") : "";
            // The bundle is empty if the festa is unknown or names none. It must be tested first,
            // or the search would go through the folder of all bundles.
            if (!bundle.empty() && !has(bundle, name))
                rows.refuse(table, id.string(), column, "there is no template \"" + name + "\" in bundles/" + bundle);
            for (auto [things, counts] :
                 {std::pair{"catalogIds", "counts"}, {"needResourceIds", "needResourceAmounts"}})
                if (listOf(row, things).size() > listOf(row, counts).size())
                    rows.refuse(table, id.string(), things,
                                "needs a number for each of them in \"" + std::string(counts) + "\"");
        }
}

}
