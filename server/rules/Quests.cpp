/*
 * Keeps a player's progress through the quests and tells from it and the tables what she can see,
 * play and win. A family names the tables of one type of quest; lookAt walks their parts, chapters
 * and sections and works out what is open, and the lists, news and isOpen read from that. A battle
 * goes through begun and then won, a scenario through seen; both end in finish, which stores the
 * result, gives first rewards and finds what has opened. Progress is read through progressOf,
 * which first resets events that have returned, so even a reader can write blocks.
 */
#include "server/rules/Quests.h"
#include "net/webapi/wire/QuestKind.h"
#include "server/Clock.h"
#include "server/Tables.h"
#include "server/rules/Rewards.h"
#include "server/rules/Round.h"
#include "server/rules/Social.h"
#include <algorithm>
#include <map>
#include <set>

namespace server::Quests {

using base::Value;

namespace {

// As the game counts them.
enum Status { New, Played, Clear, Complete, Announced };
// These are the numbers that requests send as "level"; 0 stands for none, and playOf refuses it.
enum Level { Normal = 1, Hard, Scenario };
// Indexed by Level minus one, so Hard is LevelNames[1]. The same names are columns of a section's
// row and keys in the progress block, so they can't be changed on one side alone.
constexpr const char* LevelNames[] = {"normal", "hard", "scenario"};

struct Family {
    int64_t type;
    const char *parts, *chapters, *sections, *levels;
    bool isInOrder, isStory; // sections open one after the other; in the story chapters and parts do, too
};
// The story has to stay first, since goesOnAgain takes families[0] for it. The other three share
// their tables of parts and chapters; only the sections tell whose a chapter is.
constexpr Family families[] = {
    {WebApi::QuestKind::SingleQuest, "story_quest_part", "story_quest_chapter", "story_quest_section",
     "story_quest_level", true, true},
    {WebApi::QuestKind::SingleEvent, "update_quest_part", "update_quest_chapter", "update_ev_sgl_quest_section",
     "update_ev_sgl_quest_level", true, false},
    {WebApi::QuestKind::MultiEvent, "update_quest_part", "update_quest_chapter", "update_ev_mlt_quest_section",
     "update_ev_mlt_quest_level", false, false},
    {WebApi::QuestKind::MultiQuest, "update_quest_part", "update_quest_chapter", "update_quest_section",
     "update_quest_level", false, false},
};

const Family* familyOf(int64_t type) {
    for (const Family& each : families)
        if (each.type == type) return &each;
    return nullptr;
}

// The lessons' sections stand among the story's; nobody counts how far the player is in them.
const Family* tablesOf(const Value& request) {
    const int64_t type = Tables::number(request, "quest_type");
    return familyOf(type == WebApi::QuestKind::SingleTutorial ? WebApi::QuestKind::SingleQuest : type);
}

// Tables write "none" for an empty cell; here both come out as an empty text, so callers have one
// case to test.
std::string nameIn(const Value& row, const char* column) {
    const std::string name = Tables::text(row, column);
    return name == "none" ? "" : name;
}

// `cells` points at the row in the tables and doesn't own it, so a Row must not outlive them.
struct Row {
    std::string id;
    const Value* cells;
};

// Those of a table whose column names `owner`, as players see them.
std::vector<Row> rowsOf(const char* table, const char* column, std::string_view owner) {
    std::vector<Row> rows;
    for (auto [id, row] : Tables::rows(table).asMap())
        if (nameIn(row, column) == owner) rows.push_back({id.string(), &row});
    // The sort is stable: rows of equal priority keep the order of the table, and one without a
    // priority counts as 0.
    std::ranges::stable_sort(rows, {}, [](const Row& row) {
        const Value* priority = row.cells->find("sortPriority");
        return priority ? priority->asDouble() : 0;
    });
    return rows;
}

// --- times

// Asked for each section of each list, so only this record is copied.
Value timesOf(const char* kind, const std::string& id) { return Tables::own("quests", {kind, id}); }
// Empty where no such time is set. The callers differ in what they make of that: no start means
// begun, no end means never over.
std::optional<int64_t> timeOf(const char* kind, const std::string& id, const char* which) {
    const Value row = timesOf(kind, id), *time = row.find(which);
    return time ? std::optional(time->asInt64()) : std::nullopt;
}
bool hasBegun(const char* kind, const std::string& id) {
    return timeOf(kind, id, "start_at").value_or(0) <= Clock::now();
}
bool isFarOff(const char* kind, const std::string& id) {
    return timeOf(kind, id, "start_at").value_or(0) > Clock::now() + AnnouncedFor;
}
bool isOver(const char* kind, const std::string& id) {
    const auto end = timeOf(kind, id, "expire_at");
    // The second of the end itself still belongs to the quest.
    return end && *end < Clock::now();
}
// With the name under which it is announced.
void setTimes(Value::Map& record, const char* kind, const std::string& id) {
    for (auto [name, value] : timesOf(kind, id).asMap()) record.set(name.string(), value);
}

// --- progress

constexpr const char* Block = "quests"; // {"section_001": {"normal": {"status": 2, "high_score": 12000}}}

constexpr const char* Missions = "stage_missions"; // {"stage_001": [0, 2]}
constexpr const char* Seen = "quests_seen";        // ids of the sections that stood in a list she was given
constexpr const char* Rounds = "quests_rounds";    // {"chapter_event_001": {"since": 17…, "until": 17…}}

using Ids = std::set<std::string>;
// A block that was never written gives an empty set.
Ids idsIn(const Value& list) {
    Ids ids;
    if (!list.isNull())
        for (const Value& id : list.asList()) ids.emplace(id.asText());
    return ids;
}
// The set hands them out sorted and without duplicates, so the stored list has one form whatever
// order the ids came in.
std::vector<Value> listOf(const Ids& ids) { return {ids.begin(), ids.end()}; }
Value mapOf(const Value& block) { return block.isMap() ? block : Value::map(); }

// Those of events that have come back since the player last asked. Now she knows them.
Ids takeReturned(const Call& call) {
    // Compares the round that each event is in now with the one noted for this player, and notes
    // the present one. A return is thus reported once: the next call finds the new round in the
    // block.
    const Value known = mapOf(call.block(Rounds)), chapters = Tables::own("quests", {"chapters"});
    Value rounds = known;
    Ids returned;
    for (auto [id, chapter] : chapters.asMap()) {
        const Round now = Round::of(chapter);
        // An event without a round, or one that isn't on now, keeps its old note, to be compared
        // when it is on again.
        if (now.start == 0 || !Tables::isOn(chapter)) continue;
        const Value* round = rounds.find(id.text());
        // From before rounds were noted: what she has won belongs to this one, if she has been here since it began.
        const int64_t lastDay = round ? 0 : Tables::number(mapOf(call.block("login_bonus")), "day");
        // Without a note the last day of the login bonus decides. If the round began on day 20003,
        // a last day of 20000 makes the event new again, while 20003 does not; a player with no
        // such day has nothing to reset.
        const bool isNext = round ? now.isAfter(Round::in(*round)) : lastDay && lastDay < Clock::day(now.start);
        if (isNext) returned.insert(id.string());
        rounds = rounds.with(id.string(), now.notedIn(round ? *round : Value()));
    }
    // Stored only when something differs, as this runs with every reading of progress.
    if (!Value::alike(rounds, known)) call.setBlock(Rounds, rounds);
    return returned;
}

// Their sections are new again, with what they bring the first time. Her scores stay, and so does the story.
void beginAnew(const Call& call, const Ids& chapters) {
    // Works on copies of three blocks and stores them together at the end: the progress, the
    // missions done by stage, and the sections already seen in a list.
    Value progress = call.block(Block), missions = mapOf(call.block(Missions));
    if (!progress.isMap()) return; // she has played nothing yet
    Ids seen = idsIn(call.block(Seen));
    for (const Family& family : families) {
        if (family.isStory) continue;
        for (const std::string& chapter : chapters)
            for (const Row& section : rowsOf(family.sections, "chapterId", chapter)) {
                seen.erase(section.id);
                for (const char* name : LevelNames) {
                    // Missions are kept by the stage's "questId", not by section or level, so the
                    // level's row has to be looked up to find them.
                    if (const Value* level = Tables::row(family.levels, nameIn(*section.cells, name)))
                        missions = missions.without(Tables::text(*level, "questId"));
                    // Only the status goes, and one that is missing reads as New: {"status": 3,
                    // "high_score": 12000} becomes {"high_score": 12000}. As finish sees a status
                    // below Clear again, the first rewards can be won once more.
                    if (const Value* row = progress.find(section.id); row && row->contains(name))
                        progress = progress.with(section.id, row->with(name, (*row)[name].without("status")));
                }
            }
    }
    call.setBlock(Block, progress);
    call.setBlock(Missions, missions);
    call.setBlock(Seen, listOf(seen));
}

// As it is now: all that asks for it finds events anew that have come back.
Value progressOf(const Call& call) {
    // This has to come before the block is read, or the caller would get the progress from before
    // the reset.
    if (const Ids returned = takeReturned(call); !returned.empty()) beginAnew(call, returned);
    const Value known = call.block(Block);
    // A player without progress gets the one that the tables begin with. It enters her block when
    // setLevel first writes, as that builds on this value.
    return known.isMap() ? known : Tables::own("quests")["begun"];
}

// An empty map where nothing is noted, whose numbers then read as 0: status New, no score.
Value levelOf(const Value& progress, const std::string& section, const char* level) {
    const Value* row = progress.find(section);
    const Value* cell = row ? row->find(level) : nullptr;
    return cell ? *cell : Value::map();
}

void setLevel(const Call& call, const std::string& section, const char* level, const Value& record) {
    // Read afresh rather than taken from the caller, since the whole block is written back and an
    // older copy would undo what was stored in between. The section's other levels are kept.
    const Value progress = progressOf(call);
    const Value* row = progress.find(section);
    call.setBlock(Block, progress.with(section, (row ? *row : Value::map()).with(level, record)));
}

// One for each mission that the stage has.
std::vector<Value> missionsOf(const Call& call, const Family& family, const std::string& level) {
    const Value* row = level.empty() ? nullptr : Tables::row(family.levels, level);
    // No missions at all is an empty list, which is not the same as three open ones: levelRecord
    // never makes such a level Complete.
    if (!row || !row->contains("stageMission1")) return {};
    std::vector<Value> flags(3, Value(false));
    const Value done = call.block(Missions);
    const Value* ofStage = done.isMap() ? done.find(Tables::text(*row, "questId")) : nullptr;
    // The stored numbers count from 0, so [0, 2] gives true, false, true. Numbers outside the
    // three are passed over.
    if (ofStage)
        for (const Value& index : ofStage->asList())
            if (const int64_t at = index.asInt64(); at >= 0 && at < int64_t(flags.size())) flags[size_t(at)] = true;
    return flags;
}

Value levelRecord(const Call& call, const Family& family, const Value& progress, const Row& section,
                  const char* level) {
    const Value known = levelOf(progress, section.id, level);
    const std::vector<Value> missions = missionsOf(call, family, nameIn(*section.cells, level));
    int64_t status = Tables::number(known, "status");
    const bool hasAll =
        !missions.empty() && std::ranges::all_of(missions, [](const Value& flag) { return flag.asBool(); });
    // Complete is worked out here for battles and not stored: finish writes Clear, and a status of
    // 2 reads as 3 once all flags are set. Code that reads the block directly would miss that.
    if (status == Clear && hasAll) status = Complete;
    return Value::map(
        {{"high_score", Tables::number(known, "high_score")}, {"missions", missions}, {"status", status}});
}

// A battle counts with its easier level.
int64_t statusOf(const Call& call, const Family& family, const Value& progress, const Row& section) {
    // A section with a scenario is judged by it alone. The hard level never counts, so leaving it
    // unplayed holds nothing back.
    const bool isScenario = !nameIn(*section.cells, "scenario").empty();
    return Tables::number(levelRecord(call, family, progress, section, isScenario ? "scenario" : "normal"), "status");
}

// --- what is open

struct Chapter {
    Row row;
    std::vector<Row> sections; // those that the player can see
    int64_t status = New;
    bool isDone = true; // nothing is left of what has begun
};

// Its sections can be played in any order.
bool isFree(const std::string& chapter) {
    const Value all = Tables::own("quests", {"free"});
    return std::ranges::any_of(all.asList(), [&](const Value& id) { return id.asText() == chapter; });
}

Chapter lookAt(const Call& call, const Family& family, const Value& progress, const Row& row) {
    Chapter chapter{row, {}};
    // An announced chapter shows no sections and keeps isDone true, so in the story it doesn't
    // hold back the chapters behind it.
    if (!hasBegun("chapters", row.id)) {
        chapter.status = Announced;
        return chapter;
    }
    // A family that is in order can still have single chapters that are exempt from it.
    const bool isInOrder = family.isInOrder && !isFree(row.id);
    bool isNextOpen = true, hasNew = false;
    int64_t lowest = Complete;
    for (const Row& section : rowsOf(family.sections, "chapterId", row.id)) {
        // Sections that are over drop out entirely: they are neither shown nor needed to finish
        // the chapter.
        if (isOver("sections", section.id)) continue;
        const bool isAnnounced = !hasBegun("sections", section.id);
        const int64_t status = statusOf(call, family, progress, section);
        // What an event has announced for a day is there on that day, however far she is.
        const bool hasDay = !family.isStory && timeOf("sections", section.id, "start_at");
        // In order, with statuses Clear, New, New, the first two are shown: the second closes the
        // way and the third stays hidden. A section once played stays open even behind an
        // unfinished one.
        const bool isOpen = isNextOpen || hasDay || status > New;
        if (isAnnounced || isOpen) chapter.sections.push_back(section);
        // What is only announced may be seen, but it has no say in the chapter's status and blocks
        // nothing.
        if (isAnnounced) continue;
        hasNew |= isOpen && status == New;
        // Hidden sections count here too, so a chapter isn't Clear while some that have begun are
        // still to be opened.
        lowest = std::min(lowest, status);
        if (status >= Clear) continue;
        chapter.isDone = false;
        if (isInOrder) isNextOpen = false;
    }
    // The weakest section decides: Complete and Clear together give Clear. Below that the chapter
    // is New if an open section is untouched, and Played if she has begun all that is open.
    chapter.status = lowest >= Clear ? lowest : hasNew ? New : Played;
    return chapter;
}

struct Part {
    Row row;
    std::vector<Chapter> chapters;
    int64_t status = New;
};

// Asks for any section above New, so a battle that was begun and lost is enough.
bool hasPlayed(const Call& call, const Family& family, const Value& progress, const Row& chapter) {
    return std::ranges::any_of(rowsOf(family.sections, "chapterId", chapter.id),
                               [&](const Row& section) { return statusOf(call, family, progress, section) > New; });
}

// All that the player can see of a family. A story's chapters follow when the one before is done; where she has played
// already she may go on, also when a new one has come in between.
std::vector<Part> lookAt(const Call& call, const Family& family) {
    const Value progress = progressOf(call);
    std::vector<Part> parts;
    std::vector<Row> rows;
    for (auto [id, row] : Tables::rows(family.parts).asMap()) rows.push_back({id.string(), &row});
    std::ranges::stable_sort(rows, {}, [](const Row& row) { return Tables::number(*row.cells, "titleIndex"); });
    // Declared outside the loop over parts on purpose: the last chapter of one part also holds
    // back the first chapter of the next.
    bool isOpen = true;
    for (const Row& row : rows) {
        Part part{row, {}};
        bool isDone = true, hasNew = false;
        int64_t lowest = Complete;
        for (const Row& chapterRow : rowsOf(family.chapters, "partId", row.id)) {
            if (isOver("chapters", chapterRow.id) || isFarOff("chapters", chapterRow.id)) continue;
            // Events and multiplayer quests share chapter tables, and this check keeps each family
            // to its own.
            if (rowsOf(family.sections, "chapterId", chapterRow.id).empty()) continue; // another family's
            // A chapter skipped here leaves isOpen as it is, so the way stays closed for those
            // behind it until one is reached that she has played.
            if (!isOpen && !hasPlayed(call, family, progress, chapterRow)) continue;
            Chapter chapter = lookAt(call, family, progress, chapterRow);
            if (chapter.status != Announced) lowest = std::min(lowest, chapter.status);
            hasNew |= chapter.status == New;
            isDone = isDone && chapter.isDone;
            // Only the story closes the way; in other families isOpen stays true throughout. The
            // last chapter looked at decides, so finishing a played one opens what follows it.
            if (family.isStory) isOpen = chapter.isDone;
            part.chapters.push_back(std::move(chapter));
        }
        // A part of which nothing can be seen isn't listed.
        if (part.chapters.empty()) continue;
        part.status = lowest >= Clear && isDone ? lowest : hasNew ? New : Played;
        parts.push_back(std::move(part));
    }
    return parts;
}

Value sectionRecord(const Call& call, const Family& family, const Value& progress, const Row& section) {
    Value::Map record;
    const bool isOpen = hasBegun("sections", section.id);
    const bool isWon = statusOf(call, family, progress, section) >= Clear;
    for (const char* level : LevelNames) {
        const Value told = levelRecord(call, family, progress, section, level);
        // Hard opens when the section is won, or stays open if it was already played. Comparing
        // the pointers works because `level` comes from LevelNames itself.
        const bool isHardClosed = level == LevelNames[Hard - 1] && !isWon && Tables::number(told, "status") == New;
        // A closed level is sent as Announced, with score and missions left in place; only the
        // answer says so, the block doesn't change.
        record.set(level, isOpen && !isHardClosed ? told : told.with("status", int(Announced)));
    }
    record.set("section_id", section.id);
    record.set("chapter_id", Tables::text(*section.cells, "chapterId"));
    record.set("part_id", Tables::text(*section.cells, "partId"));
    record.set("quest_type", family.type);
    setTimes(record, "chapters", Tables::text(*section.cells, "chapterId"));
    setTimes(record, "sections", section.id);
    for (auto [id, recipe] : Tables::rows("quest_quiz_recipe").asMap())
        if (Tables::text(recipe, "sectionId") == section.id)
            record.set("quiz", Value::map({{"quest_quiz_recipe_id", id.string()}}));
    return record;
}

Value chapterRecord(const Family& family, const Chapter& chapter) {
    Value::Map record;
    record.set("chapter_id", chapter.row.id);
    record.set("part_id", Tables::text(*chapter.row.cells, "partId"));
    record.set("quest_type", family.type);
    record.set("status", chapter.status);
    // There is nothing in between: 100 from Clear on, else 0, and the hard level is always told as
    // 0.
    record.set("progress", Value::map({{"normal", chapter.status >= Clear ? 100 : 0}, {"hard", 0}}));
    setTimes(record, "chapters", chapter.row.id);
    return record;
}

// --- a section that is played

struct Play {
    // Null means that the request names nothing that can be played. The other fields may only be
    // used when this is set.
    const Family* family = nullptr;
    Row section;
    std::string levelId;
    const char* level = nullptr;
};

// Checks the whole request at once, so that callers need to test only `family`. `told` overrides
// the level in the request. It asks familyOf and not tablesOf, so lessons come out empty and leave
// no progress.
Play playOf(const Value& request, std::optional<Level> told = {}) {
    const Value *type = request.find("quest_type"), *id = request.find("section_id"), *level = request.find("level");
    if (!type || !id || !id->isText()) return {};
    const Family* family = familyOf(type->asInt64());
    const Value* row = family ? Tables::row(family->sections, id->asText()) : nullptr;
    if (!row) return {};
    const int64_t which = told ? *told : level ? level->asInt64() : 0;
    if (which < Normal || which > Scenario) return {};
    // Level 2 takes LevelNames[1], "hard", and that column of the section names the row in the
    // family's table of levels.
    const char* name = LevelNames[which - 1];
    const std::string levelId = nameIn(*row, name);
    if (levelId.empty() || !Tables::row(family->levels, levelId)) return {};
    return {family, {std::string(id->asText()), row}, levelId, name};
}

// Returns what give made of each good, which can differ from what the tables name, unlike told,
// which describes rewards without giving them.
std::vector<Value> giveAll(Goods& goods, const std::vector<Goods::Good>& all) {
    std::vector<Value> given;
    for (const Goods::Good& good : all) given.push_back(goods.give(good));
    return given;
}

std::vector<Value> told(const std::vector<Goods::Good>& all) {
    std::vector<Value> records;
    for (const Goods::Good& good : all)
        records.push_back(Value::map({{"catalog_id", good.id}, {"amount", good.amount}}));
    return records;
}

// What the window after a battle shows of the stage's missions.
void lookAtMissions(const Call& call, Goods& goods, const Play& play, const Value& missionsNow, Progress& progress) {
    enum { Open = 0, Now = 10, Before = 20 };
    // These flags come from the block, so missions fulfilled in this battle must be stored there
    // before won is called; nothing here stores them.
    const std::vector<Value> flags = missionsOf(call, *play.family, play.levelId);
    if (flags.empty()) return;
    const Value& level = *Tables::row(play.family->levels, play.levelId);
    std::vector<Value> missions;
    for (size_t i = 0; i < flags.size(); i++) {
        // Flags count from 0 and columns from 1: index 2 is "stageMission3".
        const std::string id = Tables::text(level, ("stageMission" + std::to_string(i + 1)).c_str());
        const Value* row = Tables::row("stage_mission", id);
        // A stored flag alone reads as done before; an index found in missionsNow turns it into
        // done now.
        int status = flags[i].asBool() ? Before : Open;
        for (const Value& now : missionsNow.asList())
            if (now["index"].asInt64() == int64_t(i)) status = Now;
        missions.push_back(
            Value::map({{"mission_id", id},
                        {"status", status},
                        {"rewards", row ? told(Goods::in(*row, "catalogIds", "counts")) : std::vector<Value>()}}));
    }
    const auto forAll = Goods::in(level, "completeRewardCatalogIds", "completeRewardCounts");
    const bool hasAll = std::ranges::all_of(flags, [](const Value& flag) { return flag.asBool(); });
    // The reward for all missions comes with the battle that fulfils the last one. This relies on
    // missionsNow naming just the new ones, and being empty on a replay, or it would be given
    // again.
    const bool isNow = hasAll && !missionsNow.empty();
    // Only this reward is given here. Those of the single missions are merely listed for the
    // window.
    if (isNow) progress.completeRewards = giveAll(goods, forAll);
    progress.missions = Value::map({{"missions", missions},
                                    {"complete", Value::map({{"mission_id", ""},
                                                             {"status", int(isNow    ? Now
                                                                            : hasAll ? Before
                                                                                     : Open)},
                                                             {"rewards", told(forAll)}})}});
}

// Takes announced chapters as well, since lookAt returns them.
void listOpen(const std::vector<Part>& parts, Ids& chapters, Ids& sections) {
    for (const Part& part : parts)
        for (const Chapter& chapter : part.chapters) {
            chapters.insert(chapter.row.id);
            for (const Row& section : chapter.sections) sections.insert(section.id);
        }
}

constexpr const char* TalkedOf = "quests_talked_of";

// The girls speak of some sections when the player next comes home.
void tellAtHome(const Call& call, std::string_view section) {
    const Value all = Tables::own("quests")["talked_of"];
    // Stored as a place counted from 1, since takeTalk uses 0 for having nothing to say: the third
    // entry is kept as 3.
    for (size_t i = 0; i < all.size(); i++)
        if (all[i].asText() == section) call.setBlock(TalkedOf, int64_t(i + 1));
}

Progress finish(const Call& call, Goods& goods, const Play& play, int64_t status, int64_t score) {
    Progress progress;
    if (!play.family) return progress;
    Ids chapters, sections;
    // What is open has to be noted before the result is stored; the second look below is compared
    // with it to find what this result has opened.
    listOpen(lookAt(call, *play.family), chapters, sections);

    const Value before = levelOf(progressOf(call), play.section.id, play.level);
    const int64_t was = Tables::number(before, "status");
    // Neither value can sink: a Complete section won again stays at 3, and a lower score leaves
    // the best one.
    setLevel(call, play.section.id, play.level,
             Value::map({{"status", std::max(was, status)},
                         {"high_score", std::max(Tables::number(before, "high_score"), score)}}));
    if (was < Clear && std::string_view(play.level) != "hard") tellAtHome(call, play.section.id);
    // `was` is the status from before setLevel, so first rewards come once for each level, and
    // again after an event has returned.
    if (was < Clear)
        progress.rewards = giveAll(goods, Goods::in(*Tables::row(play.family->levels, play.levelId),
                                                    "firstRewardCatalogIds", "firstRewardCounts"));

    // Read again, because the copy from before doesn't have the new status.
    const Value now = progressOf(call);
    // The played section is always told, and stands first; those that were not visible before
    // follow.
    progress.sections.push_back(sectionRecord(call, *play.family, now, play.section));
    for (const Part& part : lookAt(call, *play.family))
        for (const Chapter& chapter : part.chapters) {
            if (!chapters.contains(chapter.row.id) && chapter.status != Announced)
                progress.chapters.emplace_back(chapter.row.id);
            for (const Row& section : chapter.sections)
                if (!sections.contains(section.id))
                    progress.sections.push_back(sectionRecord(call, *play.family, now, section));
        }
    return progress;
}

}

// Lessons are found here too, through tablesOf. Null for an unknown type or section.
const Value* sectionOf(const Value& request) {
    const Family* family = tablesOf(request);
    return family ? Tables::row(family->sections, Tables::text(request, "section_id")) : nullptr;
}

std::string stageOf(const Value& request) {
    const Value* section = sectionOf(request);
    if (!section) return "";
    // Whatever isn't hard takes the normal stage. An empty text means that there is none.
    const bool isHard = Tables::number(request, "level") == Hard;
    const Value* level = Tables::row(tablesOf(request)->levels, Tables::text(*section, isHard ? "hard" : "normal"));
    return level ? Tables::text(*level, "questId") : "";
}

// What tells a request's quest. named keeps these three and endWhatBegan puts them back, so both
// must use the same list.
constexpr const char* Names[] = {"quest_type", "section_id", "level"};

Value named(const Value& request) {
    Value names = Value::map();
    for (const char* name : Names)
        if (const Value* value = request.find(name)) names = names.with(name, *value);
    return names;
}

void endWhatBegan(Call& call, const Value& named) {
    // Without a record of the beginning the request stays as it was sent.
    if (!named.isMap()) return;
    for (const char* name : Names) {
        const Value* value = named.find(name);
        // A name that the record lacks is taken out of the request, so the call ends with exactly
        // what it began with and not with a mixture.
        call.request = value ? call.request.with(name, *value) : call.request.without(name);
    }
}

void begun(const Call& call) {
    const Play play = playOf(call.request);
    if (!play.family) return;
    const Value known = levelOf(progressOf(call), play.section.id, play.level);
    // Only from New to Played: beginning a won section again must not lower it. The rest of the
    // record, such as an old score, stays.
    if (Tables::number(known, "status") == New)
        setLevel(call, play.section.id, play.level, known.with("status", int(Played)));
}

Progress won(const Call& call, Goods& goods, const Value& missionsNow) {
    const Play play = playOf(call.request);
    // finish makes the progress that the steps below add to, so it has to come first.
    Progress progress = finish(call, goods, play, Clear, Tables::number(call.request, "score"));
    if (const Value id = call.block("game_supporter"); id.isInteger())
        for (const Value& helper : supporters(call))
            if (const Value& reward = helper["support_reward"];
                helper["profile"]["user_id"].asInt64() == id.asInt64()) {
                goods.give({std::string(reward["catalog_id"].asText()), reward["amount"].asInt64()});
                progress.treasures.push_back(reward.with("treasure_type", 1));
                Social::thank(call, id.asInt64(), reward["amount"].asInt64());
            }
    // lookAtMissions reads the level's row without a check, so it needs a play that was found.
    if (play.family) lookAtMissions(call, goods, play, missionsNow, progress);
    return progress;
}

Progress seen(const Call& call, Goods& goods) {
    // The level is Scenario whatever the request says. It is Complete at once, as no missions are
    // waited for, and a score of 0 can't lower a stored one.
    return finish(call, goods, playOf(call.request, Scenario), Complete, 0);
}

bool isOpen(const Call& call, const Value& request) {
    const Family* family = familyOf(Tables::number(request, "quest_type"));
    if (!family) return false;
    const std::string id = Tables::text(request, "section_id");
    for (const Part& part : lookAt(call, *family))
        for (const Chapter& chapter : part.chapters)
            for (const Row& section : chapter.sections)
                if (section.id == id) return hasBegun("sections", id) && hasBegun("chapters", chapter.row.id);
    return false;
}

// The section behind it had to be waited for, and has come.
static bool goesOnAgain(std::string_view section) {
    const Family& story = families[0];
    const Value* cells = Tables::row(story.sections, std::string(section));
    if (!cells) return false;
    const std::vector<Row> chapter = rowsOf(story.sections, "chapterId", nameIn(*cells, "chapterId"));
    const auto next = std::ranges::find(chapter, section, &Row::id) + 1;
    // Only a next section with a start of its own counts, not one that simply follows in order.
    return next < chapter.end() && timeOf("sections", next->id, "start_at") && hasBegun("sections", next->id);
}

int64_t takeTalk(const Call& call) {
    const Value talk = call.block(TalkedOf);
    if (talk.isNull()) return 0;
    // Cleared before it is judged, so it is told at most once, also when the answer turns out to
    // be 0.
    call.setBlock(TalkedOf, Value());
    const Value sections = Tables::own("quests")["talked_of"];
    // Back from counting from 1 to an index: 3 is entry 2. If the story already goes on behind
    // that section, the girls say nothing.
    const auto place = size_t(talk.asInt64() - 1);
    return place < sections.size() && goesOnAgain(sections[place].asText()) ? 0 : talk.asInt64();
}

bool isOn(const Value& request) {
    const Value* section = sectionOf(request);
    // An unknown section counts as on. A known one needs both its own times and its chapter's.
    return !section || (Tables::isOn(timesOf("sections", Tables::text(request, "section_id"))) &&
                        Tables::isOn(timesOf("chapters", nameIn(*section, "chapterId"))));
}

std::optional<int64_t> end(const Value& request) {
    const Play play = playOf(request, Normal);
    if (!play.family) return {};
    const auto section = timeOf("sections", play.section.id, "expire_at");
    const auto chapter = timeOf("chapters", nameIn(*play.section.cells, "chapterId"), "expire_at");
    // The earlier end wins: 500 for the section and 300 for the chapter give 300. Both must be
    // there for min, because an empty optional is less than any number.
    return section && chapter ? std::min(section, chapter) : section ? section : chapter;
}

// What the story has for her stays new until she begins it, also when she has looked at the list.
static Ids newOnes(const Call& call, int64_t type) {
    Ids ids;
    const Family* family = familyOf(type);
    if (!family) return ids;
    const Value progress = progressOf(call);
    // Only families other than the story drop what she has already seen in a list.
    const Ids seen = family->isStory ? Ids() : idsIn(call.block(Seen));
    for (const Part& part : lookAt(call, *family))
        for (const Chapter& chapter : part.chapters)
            for (const Row& section : chapter.sections)
                if (hasBegun("sections", section.id) && statusOf(call, *family, progress, section) == New &&
                    !seen.contains(section.id))
                    ids.insert(section.id);
    return ids;
}

// Called for what progressOf does on the way: it notes the present rounds and resets events that
// have returned. The value itself isn't needed.
void comeBack(const Call& call) { progressOf(call); }

int64_t news(const Call& call, int64_t type) { return int64_t(newOnes(call, type).size()); }

void listed(const Call& call, int64_t type) {
    const Family* family = familyOf(type);
    if (!family || family->isStory) return;
    // Marks as seen what news counts at this moment, so the answer that lists sections should take
    // its count before this runs.
    const Ids now = newOnes(call, type);
    if (now.empty()) return;
    Ids all = idsIn(call.block(Seen));
    // Added to the ids of other families, which share the one block.
    all.insert(now.begin(), now.end());
    call.setBlock(Seen, listOf(all));
}

// --- the lists

std::vector<Value> parts(const Call& call, int64_t type) {
    std::vector<Value> records;
    if (const Family* family = familyOf(type))
        for (const Part& part : lookAt(call, *family))
            records.push_back(Value::map({{"part_id", part.row.id}, {"quest_type", type}, {"status", part.status}}));
    return records;
}

std::vector<Value> chapters(const Call& call, int64_t type, std::string_view part) {
    std::vector<Value> records;
    if (const Family* family = familyOf(type))
        for (const Part& each : lookAt(call, *family))
            if (each.row.id == part)
                for (const Chapter& chapter : each.chapters) records.push_back(chapterRecord(*family, chapter));
    return records;
}

std::vector<Value> sections(const Call& call, int64_t type, std::string_view chapter) {
    std::vector<Value> records;
    // progressOf stands before the walk, so statuses and visible sections both come from progress
    // after a reset.
    const Value progress = progressOf(call);
    if (const Family* family = familyOf(type))
        for (const Part& part : lookAt(call, *family))
            for (const Chapter& each : part.chapters)
                if (each.row.id == chapter)
                    for (const Row& section : each.sections)
                        records.push_back(sectionRecord(call, *family, progress, section));
    return records;
}

Value chapter(const Call& call, int64_t type, std::string_view id) {
    if (const Family* family = familyOf(type))
        for (const Part& part : lookAt(call, *family))
            for (const Chapter& each : part.chapters)
                if (each.row.id == id) return chapterRecord(*family, each);
    // A null value where the chapter is unknown or not visible to the player.
    return {};
}

// --- who fights

std::vector<Value> preset(std::string_view section) {
    std::vector<Value> party;
    const Value none = Value::list({}), own = Tables::own("quests");
    const Value* told = own["presets"].find(section);
    // No party is the usual case: the section has none laid down.
    if (!told) return party;
    for (const Value& member : told->asList()) {
        // Builds a full unit record from the few cells that a preset has. Gear numbers of 0 match
        // the empty lists of weapons and equipment, so nothing refers to a piece that isn't there.
        Value::Map unit;
        for (const char* name : {"accessory0_id", "accessory1_id"}) unit.set(name, "none");
        unit.set("costume_id", member.contains("costume_id") ? member["costume_id"] : Value("none"));
        for (const char* name : {"exp", "gradeup_count", "created_at", "shooting_weapon_number", "combat_weapon_number",
                                 "arm_number", "leg_number"})
            unit.set(name, 0);
        for (const char* name : {"accessory_ids", "passive_skills"}) unit.set(name, none);
        for (const char* name : {"unit_id", "level"}) unit.set(name, member[name]);
        party.push_back(Value::map({{"unit", unit}, {"weapons", none}, {"equipments", none}}));
    }
    return party;
}

int64_t supportOf(const Value& request) {
    const Family* family = familyOf(Tables::number(request, "quest_type"));
    const Value* section = family ? Tables::row(family->sections, Tables::text(request, "section_id")) : nullptr;
    // Where the section or its level isn't found, helpers of both kinds are allowed.
    if (!section) return Everybodys;
    const char* name = Tables::number(request, "level") == Hard ? "hard" : "normal";
    const Value* level = Tables::row(family->levels, nameIn(*section, name));
    return level ? Tables::number(*level, "supportType") : Everybodys;
}

std::vector<Value> supporters(const Call& call, int64_t support) {
    std::vector<Value> all;
    const Value own = Tables::own("quests");
    if (support == TheStorys || support == Everybodys)
        for (const Value& each : own["supporters"].asList())
            all.push_back(each.with("profile", each["profile"].with("last_access_at", Clock::now())));
    if (support == PlayersOwn || support == Everybodys)
        for (const Value& player : Social::helpers(call)) all.push_back(player);
    return all;
}

Value supporter(const Call& call, int64_t userId) {
    // Searches those that supporters offers this player, so an id from outside that list yields
    // null. Only what a battle needs is passed on, without profile or reward.
    for (const Value& each : supporters(call))
        if (each["profile"]["user_id"].asInt64() == userId)
            return Value::map(
                {{"unit", each["unit"]}, {"weapons", each["weapons"]}, {"equipments", each["equipments"]}});
    return {};
}

}
