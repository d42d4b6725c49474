// What a newcomer's lessons need. Who hasn't got it stands in one of them for ever.
#include "base/Span.h"
#include "packer/Assets.h"
#include "packer/Proof.h"
#include "packer/checks/Cells.h"
#include "packer/checks/Check.h"
#include "packer/checks/RowChecks.h"
#include <algorithm>
#include <ctime>
#include <set>

namespace packer {

namespace fs = std::filesystem;
using base::Value;

namespace {

// From the first day on, and without a pause.
bool isAlwaysOn(const Value& times) {
    const auto timeOf = [&](const char* key) { // none: it is a day of the calendar
        const std::string text = textOf(times, key);
        return text.empty() && wholeOf(times, key) == 0 ? std::optional<int64_t>(0) : base::spanOf(text);
    };
    // A start given as a number counts as 0 once the clock has passed it, and so does no start at
    // all.
    const bool hasBegun = textOf(times, "start_at").empty() && wholeOf(times, "start_at") <= std::time(nullptr);
    const auto start = hasBegun ? std::optional<int64_t>(0) : timeOf("start_at"),
               end = timeOf(times.contains("end_at") ? "end_at" : "expire_at"), every = timeOf("every");
    if (!start || *start > 0 || !end) return false;
    // With a start of 0 and an end after 7 days, an "every" of 7 days passes, as the next turn
    // begins when the last one ends. An "every" of 8 would leave a day without it and fails. An
    // end of 0 means that there is none, and needs no "every".
    return *end == 0 || (every && *every > 0 && *every <= *end - *start);
}

struct Lesson {
    std::string id;
    Value row;
    int64_t step;
};

// A stranger on her way: what she has by each lesson.
class Newcomer {
public:
    Newcomer(const fs::path& content, const KnownRows& rows)
        : content_(content), rows_(rows), tutorial_(jsonIn(content / "server/tutorial.json")) {
        account_ = strangersAccount(content);
        // The ids of all blocks go into one map. Rows with the same id add up, and one without an
        // "amount" counts as 1.
        for (const auto& [block, id] : {std::pair("units", "unit_id"),
                                        {"weapons", "weapon_id"},
                                        {"equipments", "equipment_id"},
                                        {"items", "item_id"},
                                        {"expiration_items", "catalog_id"}})
            for (const Value& one : listOf(account_, block))
                owned_[textOf(one, id)] += one.contains("amount") ? wholeOf(one, "amount") : 1;
        // Costumes stand in the account as bare names and not as rows, so they need a loop of
        // their own.
        for (const Value& costume : listOf(account_, "costumes"))
            if (costume.isText()) owned_[std::string(costume.asText())] = 1;
    }

    // Walks through the lessons in their order and lets what she owns grow on the way, so a thing
    // that comes too late for a lesson counts as missing there.
    void learn() {
        const Value* progress = account_.find("tutorial_progress");
        const int64_t first = progress ? wholeOf(*progress, "main_step") : 0;
        std::vector<Lesson> lessons;
        // Lessons before the account's "main_step" are behind her and are left out, and so are
        // rows whose id doesn't begin with "main_".
        for (auto [id, row] : rows_.rowsOf("tutorial_progress").asMap())
            if (const int64_t step = wholeOf(row, "stepIndex"); id.text().starts_with("main_") && step >= first)
                lessons.push_back({id.string(), row, step});
        // Gifts and cleared sections add up from lesson to lesson, so the order has to be that of
        // "stepIndex" and not that of the table's rows.
        std::ranges::sort(lessons, {}, &Lesson::step);
        const Value* gifts = tutorial_.find("gifts");
        for (const Lesson& lesson : lessons) {
            // Gifts are added before the look, so a lesson can use its own. Those of the step she
            // begins at are not: with a "main_step" of 3, the gifts of 4 and 5 are added, and
            // those of 3 aren't.
            if (gifts && lesson.step > first)
                for (const Value& gift : listOf(*gifts, lesson.id))
                    owned_[textOf(gift, "catalog_id")] += gift.contains("amount") ? wholeOf(gift, "amount") : 1;
            look(lesson);
        }
    }

private:
    void look(const Lesson& lesson) {
        if (lesson.id == "main_dressChg") lookAtDress(lesson);
        if (lesson.id == "main_armaChg") lookAtGear(lesson);
        if (lesson.id == "main_1stPresent" && !hasOneOf("present", {}))
            refuse(lesson, "\"account\" \"items\"", "a row of \"present\", which she can give away");
        if (lesson.id == "main_1stCommu" && !canReadAny())
            refuse(lesson, "\"account\" \"units\"",
                   "an episode of a girl whom she has: a first one in \"actress_scenario\" that asks for no points, "
                   "card or rarity, and for no section that she hasn't cleared by then");
        if (lesson.id == "main_1stPartyEdit" && !has("cbase_004_01"))
            refuse(lesson, "\"gifts\"", "\"cbase_004_01\", who joins the party");
        if (lesson.id == "main_viewGacha") lookAtGacha();
        // Has to stay last: what the section brings, and that it is cleared, counts from the next
        // lesson on and not for this one.
        if (const std::string section = textOf(lesson.row, "sectionId"); !section.empty()) lookAtSection(section);
    }

    void lookAtDress(const Lesson& lesson) {
        constexpr const char *Dress = "chr1_005_01_001", *Before = "chr1_005_10_001";
        const Value* girl = rows_.rowsOf("chara_base").find("cbase_005_01");
        if (!has("cbase_005_01")) refuse(lesson, "\"account\" \"units\"", "\"cbase_005_01\", who changes her dress");
        // The dress may also be the girl's default costume, which then needn't stand in the
        // account. Without a row in chara_base the girl is null, so she is tested first.
        if (!has(Dress) && !(girl && textOf(*girl, "defaultCostume") == Dress))
            refuse(lesson, "\"account\" \"costumes\"", "\"" + std::string(Dress) + "\", which she puts on");
        // This one needn't be hers: a row in costume_base is enough.
        if (!rows_.has({"costume_base"}, Before))
            refuse(lesson, "\"account\" \"costumes\"",
                   "\"" + std::string(Before) + "\" in \"costume_base\", which she wears until then");
    }

    void lookAtGear(const Lesson& lesson) {
        static constexpr struct {
            const char *block, *table, *name;
            int64_t category;
        } kinds[] = {{"weapons", "weapon_base", "a blade", 1},
                     {"weapons", "weapon_base", "a gun", 2},
                     {"equipments", "equipment_base", "arms", 1},
                     {"equipments", "equipment_base", "legs", 2}};
        for (const auto& [block, table, name, category] : kinds)
            if (!hasOneOf(table, category))
                refuse(lesson, "\"account\" \"" + std::string(block) + "\"",
                       std::string(name) + ": it ends when she wears a piece of each kind");
    }

    // Any one ends the lesson.
    bool canReadAny() const {
        // She owns units, while an episode names an actress as its "target", so the units are
        // turned into their "actressId" first.
        std::set<std::string> girls;
        for (auto [id, row] : rows_.rowsOf("chara_base").asMap())
            if (has(id.string())) girls.insert(textOf(row, "actressId"));
        for (auto [id, row] : rows_.rowsOf("actress_scenario").asMap()) {
            // An empty cell or "none" asks for nothing. Otherwise the name has to be a section
            // from an earlier lesson, as look() adds this lesson's own at its end.
            const auto isFree = [&, &row = row](const char* column) {
                const std::string name = textOf(row, column);
                return name.empty() || name == "none" || cleared_.contains(name);
            };
            // Points stand in the way only if both columns are above 0: 100 in one and 0 in the
            // other leave the episode free.
            const bool needsPoints = wholeOf(row, "requiredPoint") > 0 && wholeOf(row, "requiredLovePoint") > 0;
            if (girls.contains(textOf(row, "target")) && wholeOf(row, "scenarioNumber") <= 1 && !needsPoints &&
                isFree("requiredSections") && isFree("targetUnit") && wholeOf(row, "targetActressRarity") == 0)
                return true;
        }
        return false;
    }

    void lookAtGacha() {
        const fs::path file = content_ / "server/gacha.json";
        const std::string instead = "; or take this lesson and \"main_gachaTicket\" out of tutorial_progress";
        const auto refuseGacha = [&](const std::string& what) {
            refuseAt(file, "\"headers\"", "the lesson \"main_viewGacha\" needs " + what + instead);
        };
        const Value all = jsonIn(file);
        const auto headers = listOf(all, "headers");
        constexpr int64_t Begun = 20;
        // The first gacha that fits is taken, and the price is read from this one alone.
        const auto first = std::ranges::find_if(headers, [](const Value& header) {
            return textOf(header, "type") == "tutorial" && wholeOf(header, "status") == Begun && isAlwaysOn(header);
        });
        if (first == headers.end())
            return refuseGacha("a gacha of the type \"tutorial\" with \"status\" 20 that is always on: without "
                               "\"start_at\", and with an \"every\" no longer than its \"end_at\"");
        // Each step is null if the one before it is, so a gacha without a bulk, a cost or a ticket
        // ends up with no ticket.
        const Value *bulk = first->find("bulk"), *cost = bulk ? bulk->find("cost") : nullptr,
                    *ticket = cost ? cost->find("ticket") : nullptr;
        const int64_t price = ticket ? wholeOf(*ticket, "amount") : 0;
        const std::string id = ticket ? textOf(*ticket, "catalog_id") : "";
        // The missing ticket is asked about first, since its price would be 0, which she can
        // always pay. For an unknown id, owned_[id] adds an entry of 0, which has() takes for not
        // owned.
        if (!ticket || owned_[id] < price)
            refuseGacha("a price in tickets that she has by then" +
                        (ticket ? ", and not " + std::to_string(price) + " of \"" + id + "\"" : ""));
    }

    // What it brings the first time is hers from then on.
    void lookAtSection(const std::string& section) {
        const Value* row = rows_.rowsOf("story_quest_section").find(section);
        if (!row) return; // told elsewhere
        // Comes after the return above: a section without a row neither counts as cleared nor
        // brings rewards.
        cleared_.insert(section);
        const fs::path file = content_ / "server/quests.json";
        const Value times = jsonIn(file);
        // The section and its chapter are looked up, each in its own block. One without an entry
        // there passes; an entry that isn't always on is refused.
        for (const auto& [kind, id] : {std::pair("sections", section), {"chapters", textOf(*row, "chapterId")}}) {
            const Value *all = times.find(kind), *own = all && all->isMap() ? all->find(id) : nullptr;
            if (own && own->isMap() && !isAlwaysOn(*own))
                refuseAt(file, "\"" + std::string(kind) + "\" \"" + id + "\"",
                         "a newcomer's lesson leads there, so it has to be always on");
        }
        // Both columns name a row of story_quest_level, and a level that isn't found brings
        // nothing. Each text in the list adds one, so an id that stands there twice adds 2.
        for (const char* way : {"normal", "scenario"})
            if (const Value* level = rows_.rowsOf("story_quest_level").find(textOf(*row, way)))
                for (const Value& reward : listOf(*level, "firstRewardCatalogIds"))
                    if (reward.isText()) ++owned_[std::string(reward.asText())];
    }

    // An entry can hold 0, so being in the map isn't enough.
    bool has(const std::string& id) const {
        const auto found = owned_.find(id);
        return found != owned_.end() && found->second > 0;
    }
    // Without a category any row of the table will do, as for "present".
    bool hasOneOf(const char* table, std::optional<int64_t> category) const {
        for (auto [id, row] : rows_.rowsOf(table).asMap())
            if (has(id.string()) && (!category || wholeOf(row, "category") == *category)) return true;
        return false;
    }
    void refuse(const Lesson& lesson, const std::string& place, const std::string& what) const {
        refuseAt(content_ / "server/tutorial.json", place, "the lesson \"" + lesson.id + "\" needs " + what);
    }

    const fs::path content_;
    // Held by reference, so the rows have to outlive the Newcomer.
    const KnownRows& rows_;
    const Value tutorial_;
    Value account_;
    // Amounts by id, from the account, the gifts and the first rewards. Nothing is taken off
    // again, not even the price of a gacha.
    std::map<std::string, int64_t> owned_;
    std::set<std::string> cleared_; // sections
};

}

void checkNeedsOfLessons(const fs::path& content, const KnownRows& rows) {
    // The Newcomer is made inside the attempt, since her constructor already reads files.
    if (exists(content / "server/tutorial.json")) attempt([&] { Newcomer(content, rows).learn(); });
}

}
