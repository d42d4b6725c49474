// What players are shown and could wait for without end: offers, talks, episodes, missions.
#include "base/DateTime.h"
#include "base/Nearest.h"
#include "packer/checks/Cells.h"
#include "packer/checks/RowChecks.h"
#include "screens/party/characters/Episodes.h"

namespace packer {

using base::Value;

namespace {

using Names = std::set<std::string, std::less<>>;

// Without them the shop closes as it opens.
void checkTimes(const KnownRows& rows) {
    // Both columns are looked at for each row, so one without either is refused twice. Only
    // emptiness counts here: whether the text reads as a time isn't asked.
    for (auto [id, row] : rows.rowsOf("payment_element").asMap())
        for (const char* column : {"startAt", "endAt"})
            if (textOf(row, column).empty())
                rows.refuse("payment_element", id.string(), column,
                            "is missing: write from when to when it is sold, such as \"2020/01/01 00:00:00\"");
}

// As CommunicateTalk::isDue asks.
void checkTalks(const KnownRows& rows) {
    // The tables are found by their folder, since each file in it is a table with a name of its
    // own. An empty check_func is refused as well, as "" isn't among the five. The refusal bears
    // the name of the file's table and ends with what nearestNames makes of the word.
    const Names conditions{"startGame", "areaPlayTime", "activateWave", "destroyWave", "destroyGroup"};
    for (const KnownRows::File& file : rows.files())
        if (file.path.parent_path().filename() == "Ctalk_Condition")
            for (auto [id, row] : file.rows.asMap())
                if (const std::string condition = textOf(row, "check_func"); !conditions.contains(condition))
                    rows.refuse(file.table, id.string(), "check_func",
                                "there is no condition \"" + condition + "\"" +
                                    base::nearestNames(condition, conditions));
}

// Goes through the cards of this girl and asks the screen's own ElemInfo::checkActressId about
// each, by the id of the card's row. So the stars are judged by the rule of the list that players
// see, and a change there counts here, too. The first card that passes is enough.
bool hasCard(const KnownRows& rows, const std::string& actress, int rarity) {
    using Pages::Frame::ArmamentTop::SubPages::ScenarioList::Holder::ElemInfo;
    for (auto [id, card] : rows.rowsOf("chara_base").asMap())
        if (textOf(card, "actressId") == actress && ElemInfo::checkActressId(id.string(), rarity)) return true;
    return false;
}

// Each waits for the one before it: of two with one number it would ask for the first, and could name the other.
void checkOrderOfEpisodes(const KnownRows& rows) {
    const std::string table = "actress_scenario";
    // Holds the first row met for each place. The key has all three parts, so two girls, or two
    // groups of one girl, may use the same number.
    std::map<std::tuple<std::string, int64_t, int64_t>, std::string> known; // by girl, group and number
    std::vector<std::pair<std::string, std::tuple<std::string, int64_t, int64_t>>> copies;
    for (auto [id, row] : rows.rowsOf(table).asMap()) {
        const std::tuple place(textOf(row, "target"), wholeOf(row, "scenarioGroup"), wholeOf(row, "scenarioNumber"));
        // emplace leaves a taken key as it is and says so with false. The later row then goes to
        // the copies, and the earlier one stays the one that others are told of.
        if (!known.emplace(place, id.string()).second) copies.emplace_back(id.string(), place);
    }
    // This waits until the whole table is read, because the row with the next number may stand
    // below both copies.
    for (const auto& [id, place] : copies) {
        const auto& [girl, group, number] = place;
        // A copy matters only if something waits for its number. With "a" and "b" both at 2 and
        // "c" at 3, "b" is refused and the text names "a" and "c"; without "c" both may stay.
        // Numbers of 0 or less may repeat.
        if (const auto next = known.find({girl, group, number + 1}); number > 0 && next != known.end())
            rows.refuse(table, id, "scenarioNumber",
                        "\"" + known[place] + "\" has this one, too, and \"" + next->second +
                            "\" waits for it: each needs a number of its own");
    }
}

// One that asks for a card of so many stars needs one that its girl can have.
void checkEpisodes(const KnownRows& rows) {
    // An unknown girl is told first and alone: she has no cards to find, and a second refusal
    // about stars would only hide the reason. The stars are asked for only where the row names no
    // unit, which is "" or "none", and where the rarity isn't 0.
    for (auto [id, row] : rows.rowsOf("actress_scenario").asMap()) {
        const auto rarity = int(wholeOf(row, "targetActressRarity"));
        const std::string actress = textOf(row, "target"), unit = textOf(row, "targetUnit");
        if (const KnownRows::Tables girls{"actress"}; !rows.has(girls, actress))
            rows.refuse("actress_scenario", id.string(), "target", rows.missing(girls, actress));
        else if (rarity != 0 && (unit.empty() || unit == "none") && !hasCard(rows, actress, rarity))
            rows.refuse("actress_scenario", id.string(), "targetActressRarity",
                        "\"" + actress + "\" has no card of " + std::to_string(rarity) +
                            " stars, so nobody could open it: 0 asks for none");
    }
    // This needs the table as a whole, so it stands outside the loop over single rows.
    checkOrderOfEpisodes(rows);
}

void checkMissions(const KnownRows& rows) {
    constexpr int64_t withGirl = 60;
    // The categories that a daily mission may have. The text of the refusal below lists them again
    // by hand, so a new one belongs in both places.
    const std::set<int64_t> daily{10, 20, 30, 40, 50, withGirl};
    // The branches form one chain, so a row gets one refusal at most. value1 matters for category
    // 60 alone: an empty list passes, two girls are refused, and a single one must be in
    // "actress". girls[0] is read only after the test for an empty list.
    for (auto [id, row] : rows.rowsOf("daily_mission").asMap())
        if (const int64_t category = wholeOf(row, "category"); !daily.contains(category))
            rows.refuse("daily_mission", id.string(), "category",
                        "nobody counts " + std::to_string(category) + ": use 10, 20, 30, 40, 50 or 60");
        else if (const auto girls = listOf(row, "value1"); category == withGirl && girls.size() > 1)
            rows.refuse("daily_mission", id.string(), "value1", "names several, and nobody counts that: one, or none");
        else if (const KnownRows::Tables known{"actress"};
                 category == withGirl && !girls.empty() && !rows.has(known, std::string(girls[0].asText())))
            rows.refuse("daily_mission", id.string(), "value1", rows.missing(known, std::string(girls[0].asText())));
    // Here the known categories are the rows of another table. Their ids are text, so the number
    // is turned into text before it is looked up: 3 becomes "3".
    for (auto [id, row] : rows.rowsOf("achievement_mission").asMap())
        if (const std::string category = std::to_string(wholeOf(row, "category"));
            !rows.has({"achievement_category2message"}, category))
            rows.refuse("achievement_mission", id.string(), "category",
                        rows.missing({"achievement_category2message"}, category));
}

// Whoever taps one that names nothing reads that it is over.
void checkBanners(const KnownRows& rows) {
    // An empty list of tables means that the type is known but its value isn't looked up. It
    // differs from a type that is absent from the map, which is refused.
    const KnownRows::Tables none, gachas{"gacha_group", "gacha_exchange"};
    // From the type of a banner to the tables in which its value is looked up. A new type needs a
    // line here, or its rows are refused.
    const std::map<int64_t, KnownRows::Tables> ways{{1, none},
                                                    {2, none},
                                                    {3, none},
                                                    {4, none},
                                                    {5, none},
                                                    {6, gachas},
                                                    {7, gachas},
                                                    {8, gachas},
                                                    {20, gachas},
                                                    {900, {"update_quest_part"}},
                                                    {1000, {"update_quest_chapter"}}};
    for (auto [id, row] : rows.rowsOf("banner").asMap()) {
        const int64_t type = wholeOf(row, "type");
        const std::string value = textOf(row, "value");
        // The map is const and a type may be unknown, so this is a find: the end of the map is the
        // sign for a type that leads nowhere.
        const auto way = ways.find(type);
        if (way == ways.end())
            rows.refuse("banner", id.string(), "type",
                        std::to_string(type) + " leads nowhere: use 1, 2, 4, 6, 900 or 1000");
        else if (!way->second.empty() && !(value.empty() && type < 900) && !rows.has(way->second, value))
            rows.refuse("banner", id.string(), "value", rows.missing(way->second, value));
        // This stands apart from the chain above, so one banner can be refused for its value and
        // its webviewId at once. Type 6 with an empty value passes both, while 900 with an empty
        // value has it looked up like a name and needs a webviewId besides.
        if ((type == 1 || type >= 900) && textOf(row, "webviewId").empty())
            rows.refuse("banner", id.string(), "webviewId",
                        "is missing: a row of webview, which opens" +
                            std::string(type == 1 ? "" : " until she has learned of events"));
    }
}

// Home couldn't open without its hours.
void checkHome(const KnownRows& rows) {
    // Each clock is tried with the parser of base::DateTime, and what it can't read is refused
    // with the text as it stands in the row. The two columns are judged apart, so a stage can be
    // refused for both.
    for (auto [id, row] : rows.rowsOf("home_stage").asMap())
        for (const char* column : {"dayStartClock", "nightStartClock"})
            if (const std::string clock = textOf(row, column); !base::DateTime::tryParse(clock, base::DateTime::now()))
                rows.refuse("home_stage", id.string(), column, "\"" + clock + "\" is no time, such as \"18:00:00\"");
    // A condition is a bare name without a word on its kind, so it is looked up in these three
    // tables together. Empty entries of the list ask for nothing and are passed over.
    const KnownRows::Tables worn{"costume_base", "accessory_base", "actress"};
    for (auto [id, row] : rows.rowsOf("home_gimmick").asMap())
        for (const Value& condition : listOf(row, "conditions"))
            if (const std::string name(condition.asText()); !name.empty() && !rows.has(worn, name))
                rows.refuse("home_gimmick", id.string(), "conditions", rows.missing(worn, name));
}

}

// Runs the six checks over the same rows. None of them uses what another has found, so a new one
// can stand anywhere among them.
void checkPromises(const KnownRows& rows) {
    checkHome(rows);
    checkBanners(rows);
    checkTimes(rows);
    checkTalks(rows);
    checkEpisodes(rows);
    checkMissions(rows);
}

}
