// What a list of quests would leave out. The story opens one section after the other, so it would end there.
#include "packer/Proof.h"
#include "packer/checks/Cells.h"
#include "packer/checks/RowChecks.h"

namespace packer {

using base::Value;

namespace {

// Cells say "nothing" in two ways, empty or "none", and this makes them one. A check that reads a
// cell with textOf instead would take "none" for a name and look for a row called so.
std::string nameIn(const Value& row, std::string_view column) {
    const std::string name = textOf(row, column);
    return name == "none" ? "" : name;
}

// "story" or "update_ev_sgl": each kind of quest has tables for itself.
class Sections {
public:
    // Takes the rows by reference, so they have to outlive this object. Rooms are the kinds
    // "update" and "update_ev_mlt", which other rules below treat apart.
    Sections(const KnownRows& rows, const std::string& kind, const Value& rewards)
        : rows_(rows),
          kind_(kind),
          table_(kind + "_quest_section"),
          levels_(rows.rowsOf(kind + "_quest_level")),
          rewards_(rewards),
          isForRooms_(kind == "update" || kind == "update_ev_mlt") {}

    void check() const {
        for (auto [id, row] : rows_.rowsOf(table_).asMap()) {
            // The story has chapters and parts of its own, and the other three kinds share those
            // of "update". Sections and levels, however, are tables for each kind: "update_ev_sgl"
            // has "update_ev_sgl_quest_section" but "update_quest_chapter".
            const std::string home = kind_ == "story" ? "story_quest_" : "update_quest_";
            need(table_, id.string(), row, "chapterId", home + "chapter");
            need(table_, id.string(), row, "partId", home + "part");
            // checkStage reads the row of the level, so it runs only if need has found that row. A
            // cell that is empty or names nothing known gives false and is passed over.
            for (const char* way : {"scenario", "normal", "hard"})
                if (need(table_, id.string(), row, way, kind_ + "_quest_level")) checkStage(nameIn(row, way), way);
            checkWays(id.string(), row);
        }
        // The levels are gone through by themselves and not by way of the sections, so one that no
        // section names has its missions checked, too.
        for (auto [id, row] : levels_.asMap()) checkMissions(id.string(), row);
    }

private:
    // Whether the row names something, and it is there.
    bool need(const std::string& of, const std::string& id, const Value& row, const std::string& column,
              const std::string& table) const {
        // There are three outcomes: an empty cell gives false without a word, a name that is there
        // gives true, and a name that isn't gives a refusal and false. Whoever gets false and
        // needs to know which it was has to look at the cell again.
        const std::string name = nameIn(row, column);
        if (name.empty() || rows_.has({table}, name)) return !name.empty();
        rows_.refuse(of, id, column, rows_.missing({table}, name));
        return false;
    }

    // A name that nobody has is told with all others.
    void checkStage(const std::string& level, const std::string& way) const {
        const std::string quest = nameIn(levels_[level], "questId"), stages = "stage_data_" + kind_;
        // The two are asked apart because a name can be in both places or in neither. In both, it
        // serves any way; in neither, this method stays silent.
        const bool isStage = rows_.has({stages}, quest), isScript = rows_.has({"scripts"}, quest);
        const auto refuse = [&](const std::string& what) {
            rows_.refuse(kind_ + "_quest_level", level, "questId", what);
        };
        if (quest.empty())
            refuse("is missing: its section would be in no list");
        else if (way == "scenario" && isStage && !isScript)
            refuse("\"" + quest + "\" is a battle, and the \"scenario\" of a section needs a script");
        else if (way != "scenario" && isScript && !isStage)
            refuse("\"" + quest + "\" is a script, and the \"" + way + "\" of a section needs a row of " + stages);
    }

    // As SectionList asks. Lessons stand in no list.
    void checkWays(const std::string& id, const Value& row) const {
        // Judges which of the three ways are filled in, not whether their names exist, since check
        // has already asked that.
        const bool isStory = kind_ == "story";
        const bool isLesson = id.starts_with("story_tutorial_") && nameIn(row, "chapterId").empty();
        // Only the story has to have "hard", and its lessons don't. For all others hasHard simply
        // repeats hasNormal, so that the rules below can be the same. A story section with
        // "normal" alone is refused for "hard", while the same row in "update_ev_sgl" passes.
        const bool hasScenario = !nameIn(row, "scenario").empty(), hasNormal = !nameIn(row, "normal").empty(),
                   hasHard = !isStory || isLesson ? hasNormal : !nameIn(row, "hard").empty();
        const auto refuse = [&](const char* column, const std::string& what) {
            rows_.refuse(table_, id, column, what + ": it would be in no list");
        };
        // For rooms "normal" alone decides. Otherwise a "scenario" can replace it, and only a
        // "scenario" beside a complete battle is too much: in the story "scenario" with "normal"
        // but no "hard" passes.
        if (!hasNormal && (isForRooms_ || !hasScenario))
            refuse("normal", isForRooms_ ? "a section for rooms needs it" : "a section needs it, or a \"scenario\"");
        else if (!isForRooms_ && !hasScenario && !hasHard)
            refuse("hard", "a battle of the story needs it beside \"normal\"");
        else if (!isForRooms_ && hasScenario && hasNormal && hasHard)
            refuse("scenario", "a section is a story or a battle, not both");
    }

    // What the server asks for and gives has the number of each.
    bool isPaid(const std::string& stage, int64_t index) const {
        // A stage with an entry of its own is judged by that alone, and "others" isn't added to
        // it. If neither is there, the mission counts as paid, so without server/rewards.json
        // nothing is refused for this.
        const Value *own = rewards_.find(stage), *all = own ? own : rewards_.find("others");
        return !all || std::ranges::any_of(listOf(*all, "stage_missions"),
                                           [&](const Value& mission) { return wholeOf(mission, "index") == index; });
    }

    // The mark for all of them could never be had.
    void checkMissions(const std::string& id, const Value& row) const {
        const std::string columns[] = {"stageMission1", "stageMission2", "stageMission3"};
        if (isForRooms_) {
            for (const std::string& column : columns)
                if (!nameIn(row, column).empty())
                    rows_.refuse(kind_ + "_quest_level", id, column, "rooms have no missions: leave it out");
            return;
        }
        // Having no missions is allowed, but having one asks for all three. With only
        // stageMission1 filled in, the other two columns are refused.
        const bool hasAny =
            std::ranges::any_of(columns, [&](const std::string& column) { return !nameIn(row, column).empty(); });
        // need comes first in the condition, so that each name is looked up even if the rest is
        // false. It also gives false for an unknown name, which it has refused itself; the second
        // look at the cell keeps that from being called missing, too.
        for (const std::string& column : columns)
            if (!need(kind_ + "_quest_level", id, row, column, "stage_mission") && hasAny &&
                nameIn(row, column).empty())
                rows_.refuse(kind_ + "_quest_level", id, column, "is missing: a battle has three missions, or none");
        const std::string stage = nameIn(row, "questId");
        // The index in the rewards begins at 0 and the columns at 1: stageMission1 is paid by
        // index 0, stageMission3 by index 2. Without missions the loop doesn't start.
        for (int64_t index = 0; hasAny && index < int64_t(std::size(columns)); ++index)
            if (!isPaid(stage, index))
                rows_.refuse(kind_ + "_quest_level", id, columns[index],
                             "nobody could have it: in server/rewards.json \"" + stage +
                                 "\" needs one of the \"stage_missions\" with the \"index\" " + std::to_string(index));
    }

    const KnownRows& rows_;
    const std::string kind_, table_;
    // Only levels_ is a reference here, as the & belongs to one name. rewards_ is a copy that
    // lives as long as the object.
    const Value &levels_, rewards_;
    const bool isForRooms_;
};

// Newcomers would stand on a page without chapters, or their lessons would end in the middle.
void checkOrderOfLessons(const KnownRows& rows) {
    const std::string lessons = "tutorial_progress";
    for (auto [id, row] : rows.rowsOf(lessons).asMap()) {
        // An end is known by its id alone: a row may leave out "next" if the id ends with
        // "_finish".
        if (nameIn(row, "next").empty() && !id.text().ends_with("_finish"))
            rows.refuse(lessons, id.string(), "next", "is missing: only main_finish and fro_finish end the lessons");
        // "next" leads back into the same table, and "sectionId" into the sections of the story.
        // An empty cell passes here, since a missing "next" was told above. The first pair is
        // written with its type, which the list needs to know what it holds.
        for (const auto& [column, table] :
             {std::pair<const char*, std::string>{"sectionId", "story_quest_section"}, {"next", lessons}})
            if (const std::string name = nameIn(row, column); !name.empty() && !rows.has({table}, name))
                rows.refuse(lessons, id.string(), column, rows.missing({table}, name));
    }
}

}

// One of no part is in no list, and the story goes on without it.
static void checkChapters(const KnownRows& rows) {
    // Two kinds are enough, as the events keep their chapters with those of "update". An empty
    // partId isn't passed over but looked up like any other, for a chapter has to have a part.
    for (const std::string kind : {"story", "update"})
        for (auto [id, row] : rows.rowsOf(kind + "_quest_chapter").asMap())
            if (const KnownRows::Tables parts{kind + "_quest_part"}; !rows.has(parts, textOf(row, "partId")))
                rows.refuse(kind + "_quest_chapter", id.string(), "partId", rows.missing(parts, textOf(row, "partId")));
}

void checkQuests(const std::filesystem::path& content, const KnownRows& rows) {
    checkChapters(rows);
    const std::filesystem::path file = content / "server/rewards.json";
    // Without the file the rewards are an empty map. stages points into all, so all has to stay
    // until the copy below is made.
    const Value all = exists(file) ? jsonIn(file) : Value::map(), *stages = all.find("stages");
    const Value rewards = stages && stages->isMap() ? *stages : Value::map();
    for (const char* kind : {"story", "update", "update_ev_sgl", "update_ev_mlt"})
        Sections(rows, kind, rewards).check();
    checkOrderOfLessons(rows);
}

}
