/*
 * Holds the cells of the loaded tables against the rows and files that they name, and hands
 * mistakes to KnownRows::refuse with table, row and column. checkRows is the way in: a Checker
 * first compares the ids of texts with their beginnings, then goes through the rows, first cell by
 * cell by what a column is declared to name, then by rules that need the whole row. Lookups mostly
 * go through need, which lets a name pass where nothing of its tables is loaded. After that the
 * same rows go on to the checks of the other areas, one after the other.
 */
#include "packer/checks/Rows.h"
#include "app/AssetPathConverter.h"
#include "battle/shots/AttackDefine.h"
#include "battle/shots/ShotDefine.h"
#include "packer/checks/Cells.h"
#include "packer/checks/KnownRows.h"
#include "packer/checks/RowChecks.h"
#include "packer/checks/ServerFiles.h"
#include "tables/MessageTableAccessor.h"
#include "tables/TableExType.h"

namespace packer {

namespace fs = std::filesystem;
using base::Value;

namespace {

// Where a name is to be looked for. Empty tables mean that there is nothing to look up, and both
// checkNamed and checkEffect then let the name pass.
struct Named {
    KnownRows::Tables tables = {};
    bool isBeginning = false; // several rows have the name, each with a number behind it
};

// Used twice: as the tables of a picture column, and in checkNamed to tell a picture that has the
// wrong kind of home from one that is nowhere.
const KnownRows::Tables pictures{"layouterAssets", "pageAssets", "battleAssets", "gameSceneAssets", "packaged"};

// What a column names, as it is declared. "bundles" and "scripts" are files.
Named namedBy(TableColumns::Names names) {
    using enum TableColumns::Names;
    // There is no default, so a compiler that warns of unhandled enum values can point at a new
    // one that has no table yet. Without a case it would end at the empty result below, and its
    // columns would go unchecked.
    switch (names) {
    case Nothing:
    case Date: break;
    case Bundle: return {{"bundles"}};
    case Template: return {{"templates"}};
    case StatusPicture: return {{"status pictures"}};
    case Picture: return {pictures};
    case Script: return {{"scripts"}};
    case Voices: return {{"voices"}};
    case MusicFile: return {{"archives of music"}};
    case Talks: return {{"Ctalk_Condition"}};
    case Music: return {{"music"}};
    case Sound: return {{"sound_effect"}};
    case Good: return {{"catalog"}};
    case Skill: return {{"skillPassive", "skillActive"}};
    case Motion: return {{"mirel_state_list"}};
    // The second value says that rows are called by this name with a number behind it, so the name
    // is looked up as a beginning and not as a whole id. Blows and combos below do the same.
    case Shot: return {{"playerShotEvent", "enemyShotEvent"}, true};
    case Blow: return {{"attackEvent"}, true};
    case Combo: return {{"comboPattern"}, true};
    case Flight: return {{"playerBallisticsParameter", "enemyBallisticsParameter"}};
    case Tips: return {{"tips"}};
    case StatusIcon: return {{"battle_ui_icon"}};
    case Frontier: return {{"frontier"}};
    case Festa: return {{"festa"}};
    case FestaResource: return {{"festa_resource"}};
    case FestaScenario: return {{"festa_scenario"}};
    case FrontierBuff: return {{"frontier_buff"}};
    case EnemyAttributes: return {{"enemyAttributeSet"}};
    case StatusResist: return {{"badStatusResist"}};
    case BuffObject: return {{"battle_buff_object"}};
    case TutorialFlag: return {{"tutorial_flag"}};
    case TutorialTips: return {{"tutorial_tips"}};
    case Hitokoe: return {{"tutorial_hitokoe"}};
    case UniversalTips: return {{"universal_tips"}};
    case UniversalFade: return {{"universal_fade"}};
    case Webview: return {{"webview"}};
    case Actress: return {{"actress"}};
    case ExActress: return {{"ex_actress"}};
    case VoiceActor: return {{"voice_actor_list"}};
    case Card: return {{"chara_base"}};
    case QuestSection: return {{"sections"}};
    case NavigatorVoice: return {{"battleNavigatorVoice001"}};
    case NavigatorLines: return {{"battleNavigatorCombination"}};
    case ArmamentDefault: return {{"armament_default"}};
    case ArmamentSeries: return {{"armament_series"}};
    case Aptitude: return {{"arbeit_aptitude"}};
    case Company: return {{"company"}};
    case GachaCaption: return {{"gacha_caption"}};
    case GachaPack: return {{"gacha_group_pack"}};
    case Nameplate: return {{"nameplate"}};
    case QualityGrowth: return {{"quality_growth_types"}};
    case StageReward: return {{"stage_reward"}};
    case StateSetting: return {{"chara_state_setting"}};
    case PassiveSkill: return {{"skillPassive"}};
    case SkillDetail: return {{"skillDetail"}};
    case SkillTrigger: return {{"skillTrigger"}};
    case Shield: return {{"shieldParameter"}};
    }
    // Nothing and Date come here. Dates name no row: checkNamed looks at how they are written
    // before it asks for tables.
    return {};
}

// Both sides are listed together, so a row of an enemy may name a bullet or shot from the player's
// table, and the other way round.
const KnownRows::Tables shots{"playerShotEvent", "enemyShotEvent"},
    bullets{"playerBulletParameter", "enemyBulletParameter"};

// What the "effectId" of an event names depends on its "eventType".
Named effectOf(ShotEventType type) {
    // Types that aren't listed give no tables, so checkEffect leaves their "effectId" alone. A set
    // of effects is the one case here where the name can be a beginning.
    switch (type) {
    case ShotEventType::Effect:
    case ShotEventType::EffectV2:
    case ShotEventType::Funnel:
    case ShotEventType::CmdReserve: return {{"bundles"}};
    case ShotEventType::Bullet:
    case ShotEventType::BulletEffect: return {bullets};
    case ShotEventType::EffectSet: return {{"playerBulletEffectSet", "enemyBulletEffectSet"}, true};
    case ShotEventType::Skill: return {{"skillPassive"}};
    default: return {};
    }
}
Named effectOf(AttackEventType type) {
    // Which types fire a bullet is left to AttackDefine::isBullet. It is asked first, so a type
    // that it accepts never gets to the comparisons below.
    if (AttackDefine::isBullet(type)) return {bullets};
    if (type == AttackEventType::Effect || type == AttackEventType::Effect2) return {{"bundles"}};
    return type == AttackEventType::Skill ? Named{{"skillPassive"}} : Named();
}
// The table decides which enum the number belongs to, as the same number can mean different things
// for shots and for blows. Tables other than these four have no effects to look up.
Named effectOf(const std::string& table, int64_t type) {
    if (table == "playerShotEvent" || table == "enemyShotEvent") return effectOf(ShotEventType(type));
    if (table == "attackEvent") return effectOf(AttackEventType(type));
    if (table != "attackEventEffectSet") return {};
    return {{"bundles", "playerBulletParameter", "enemyBulletParameter", "skillPassive"}}; // for events of any type
}

class Checker {
public:
    // The stars are gathered before any row is checked, since a prize may stand in a file that
    // comes before the catalog. A thing without "rare" isn't kept, so checkStars has nothing to
    // compare it with. If two files of the catalog have the same id, the later one counts.
    explicit Checker(const KnownRows& rows) : rows_(rows) {
        for (const KnownRows::File& file : rows.files())
            if (file.table == "catalog")
                for (auto [id, row] : file.rows.asMap())
                    if (const Value* stars = row.find("rare")) stars_[id.string()] = stars->asInt64();
    }

    void checkTables() {
        checkTexts();
        for (const KnownRows::File& file : rows_.files())
            for (auto [id, row] : file.rows.asMap()) {
                // What is no map has no columns, and the checks below look for cells by their
                // names.
                if (!row.isMap()) continue;
                // A row may repeat its id in a cell, but the key in the table is the one that is
                // looked up, so the two must agree.
                if (const std::string own = textOf(row, "id"); !own.empty() && own != id.string())
                    rows_.refuse(file.table, id.string(), "id",
                                 "the row is called \"" + id.string() + "\": write that, or leave it out");
                for (auto [column, cell] : row.asMap()) {
                    const TableColumns::Names names = file.namedBy(column.string());
                    // A list is taken apart, so each of its texts is looked up and refused by
                    // itself. checkCell goes by the name of the column and the look of the text,
                    // checkNamed by what the column is declared to name; one text can fail both.
                    for (const std::string& name : textsOf(cell)) {
                        checkCell(file.table, id.string(), column.string(), name);
                        checkNamed(file.table, id.string(), column.string(), name, names);
                    }
                }
                // From here on the row is looked at as a whole, outside the loop over cells, so
                // that a mistake in it is told once and not again for each cell.
                checkNumbers(file.table, id.string(), row);
                checkRewards(file.table, id.string(), row);
                checkStars(file.table, id.string(), row);
                checkReleased(file.table, id.string(), row);
                checkEffect(file.table, id.string(), row);
            }
    }

private:
    // A text is looked for where its beginning says.
    void checkTexts() const {
        for (const KnownRows::File& file : rows_.files()) {
            std::vector<std::string> beginnings;
            // A table can have several beginnings, and an id needs to fit one of them. Tables
            // without any are passed over; the message gives the first as an example.
            for (const auto& route : MessageTableAccessor::tableFileNames())
                if (route.tableName == file.table) beginnings.emplace_back(route.prefix);
            if (beginnings.empty()) continue;
            for (auto [id, row] : file.rows.asMap())
                if (std::ranges::none_of(beginnings, [&](const auto& each) { return id.string().starts_with(each); }))
                    rows_.refuse(file.table, id.string(), "jp",
                                 "nobody finds it: the texts of this table begin with \"" + beginnings[0] + "\"");
        }
    }

    // Makes a single cell and a list look the same to the caller. Numbers and empty texts are
    // dropped, so the checks behind it never get an empty name.
    static std::vector<std::string> textsOf(const Value& cell) {
        std::vector<std::string> texts;
        for (const Value& one :
             cell.isList() ? std::vector(cell.asList().begin(), cell.asList().end()) : std::vector{cell})
            if (one.isText() && !one.asText().empty()) texts.emplace_back(one.asText());
        return texts;
    }

    // Refuses a name that none of the tables has, but only where something of them is loaded.
    // Without the first question, content that lacks a whole table would be refused for each cell
    // that names a row of it.
    void need(const std::string& table, const std::string& row, const std::string& column, const std::string& name,
              const KnownRows::Tables& tables, bool isBeginning = false) const {
        if (rows_.hasAny(tables) && !rows_.has(tables, name, isBeginning))
            rows_.refuse(table, row, column, rows_.missing(tables, name, isBeginning));
    }

    void checkNamed(const std::string& table, const std::string& row, const std::string& column,
                    const std::string& name, TableColumns::Names names) const {
        // The order of the branches matters: dates have no tables, and pictures have two rules of
        // their own that must come before the plain lookup at the end, which would accept a
        // picture whose name clashes.
        if (names == TableColumns::Names::Date) {
            if (!TableExType::isParse(name))
                rows_.refuse(table, row, column, "\"" + name + "\" is no date, such as \"2027/03/01 00:00:00\"");
        } else if (names == TableColumns::Names::Picture && hasOwnBundle(table, name)) {
            // This can fail for story pictures only: for other tables hasOwnBundle has just found
            // the bundle. If a picture of that name exists elsewhere, the message asks for another
            // name, else it says that the bundle is missing.
            if (!rows_.has({"bundles"}, name))
                rows_.refuse(table, row, column,
                             rows_.has(pictures, name)
                                 ? "the game looks for \"" + name +
                                       "\" in a bundle of that name, by its beginning: call the picture otherwise"
                                 : rows_.missing({"bundles"}, name));
        } else if (names == TableColumns::Names::Picture && rows_.has({"layouterAssets"}, name) &&
                   rows_.has({"pageAssets", "battleAssets", "gameSceneAssets"}, name)) {
            rows_.refuse(table, row, column,
                         "pages or battles have another \"" + name +
                             "\", which would be shown: give that of layouterAssets a name of its own");
        } else if (const Named named = namedBy(names);
                   !named.tables.empty() && (name != "none" || names < TableColumns::Names::FrontierBuff)) {
            // "none" stands for no name from FrontierBuff on, in the order of the enum, while
            // columns declared before it look it up like any other name. Moving a value in
            // TableColumns::Names across that border changes which "none" is refused.
            need(table, row, column, name, named.tables, named.isBeginning);
        }
    }

    // The name says where a story's picture lies. A girl's plate can lie in either.
    bool hasOwnBundle(const std::string& table, const std::string& name) const {
        // For "scenario_image" the form of the name decides, whether the bundle exists or not; for
        // other tables the bundle must be there. The converter is made once, at the first call.
        static const Config::AssetPathConverter paths;
        return table == "scenario_image" ? paths.checkAssetPath(name) : rows_.has({"bundles"}, name);
    }

    void checkCell(const std::string& table, const std::string& row, const std::string& column,
                   const std::string& name) {
        // This goes by the name of the column alone, whatever it is declared to name.
        if (column == "questId") need(table, row, column, name, stagesFor(table));
        // A text that begins like the id of a message is taken for one, in any column. A space in
        // it marks a written sentence, which is left alone, and so is a text whose table isn't
        // loaded.
        for (const auto& route : MessageTableAccessor::tableFileNames())
            if (name.starts_with(route.prefix) && name.find(' ') == name.npos && rows_.hasAny({route.tableName}) &&
                !rows_.has({route.tableName}, name))
                rows_.refuse(table, row, column, std::string(route.tableName) + " has no text \"" + name + "\"");
    }

    // Each kind of quest has a table of stages for itself. Some levels are stories instead; a hex has "scenario" for
    // them.
    static KnownRows::Tables stagesFor(const std::string& table) {
        // The part before "_quest_level" chooses the table: "hex_quest_level" gives
        // "stage_data_hex", with "scripts" beside it for levels that are stories. Whatever follows
        // that part is ignored.
        const size_t kind = table.find("_quest_level");
        if (kind == table.npos) return {"stage_data_frontier"};
        return {"stage_data_" + table.substr(0, kind), "scripts"};
    }

    void checkNumbers(const std::string& table, const std::string& id, const Value& row) const {
        constexpr double mostCards = 2; // places that pages show
        for (auto [key, cell] : row.asMap()) {
            const std::string column = key.string();
            if (column == "memocaSlotCount" && cell.isNumber() && cell.asDouble() > mostCards)
                rows_.refuse(table, id, column, "gear has places for two memory cards at most");
            if (table == "enemyParameter" && column == "hp" && cell.isNumber() && cell.asDouble() <= 0)
                rows_.refuse(table, id, column, "is 0 or less: nobody could beat it");
            // This ending fits "counts" and "amounts", with a small or a capital letter and with
            // anything before it. 0 is allowed, -1 is refused.
            if (!column.ends_with("ounts") || !cell.isList()) continue;
            for (const Value& count : cell.asList())
                if (count.isNumber() && count.asDouble() < 0) rows_.refuse(table, id, column, "is below 0");
        }
    }

    // Each thing has its number beside it: "firstRewardCatalogIds" those of "firstRewardCounts".
    void checkRewards(const std::string& table, const std::string& id, const Value& row) const {
        // Spare numbers do no harm here: two materials with three amounts pass, three materials
        // with two are refused. The lists of the catalog below are stricter.
        if (listOf(row, "materialIds").size() > listOf(row, "materialAmounts").size())
            rows_.refuse(table, id, "materialIds", "needs a number for each of them in \"materialAmounts\"");
        for (auto [key, things] : row.asMap()) {
            const std::string column = key.string();
            if (!column.ends_with("atalogIds") || !things.isList()) continue;
            // "firstRewardCatalogIds" has 21 letters; without the last 10 it leaves "firstReward",
            // which gives "firstRewardCounts" and "firstRewardAmounts". Plain "catalogIds" leaves
            // nothing, so "counts" and "amounts" are asked for in small letters.
            const std::string of = column.substr(0, column.size() - std::string("CatalogIds").size());
            for (const std::string& counts :
                 {of + (of.empty() ? "counts" : "Counts"), of + (of.empty() ? "amounts" : "Amounts")}) {
                const Value* numbers = row.find(counts);
                // Where the numbers are a list, it must be exactly as long as that of the things:
                // three things with two or four numbers are refused. A single number in place of a
                // list passes. A missing column is refused only if it is "firstRewardCounts".
                if (numbers ? numbers->isList() && numbers->size() != things.size() : counts == "firstRewardCounts")
                    rows_.refuse(table, id, column, "needs a number for each of them in \"" + counts + "\"");
            }
        }
    }

    // What a bullet releases: another one, or a whole shot.
    void checkReleased(const std::string& table, const std::string& id, const Value& row) {
        const Value *cell = row.find("eventBulletId"), *type = row.find("eventType");
        if (!cell || !cell->isText() || cell->asText().empty()) return;
        // Types 10 to 12 release a shot, whose name is the beginning of several rows. With any
        // other type, or none, the cell must be the whole id of a bullet.
        const bool isShot = type && type->asDouble() >= 10 && type->asDouble() <= 12;
        need(table, id, "eventBulletId", std::string(cell->asText()), isShot ? shots : bullets, isShot);
    }

    // What a shot or a blow plays, fires or grants.
    void checkEffect(const std::string& table, const std::string& id, const Value& row) const {
        std::string name = textOf(row, "effectId");
        Named named = effectOf(table, wholeOf(row, "eventType"));
        if (name.empty() || named.tables.empty()) return;
        // "fire_{0}" is cut to "fire" and looked up as a beginning, if the type allows that.
        // Without the ending, the name must be the whole id of a row, even for a set of effects.
        if (const std::string any = "_{0}"; named.isBeginning && name.ends_with(any)) // a row for each element
            name.resize(name.size() - any.size());
        else
            named.isBeginning = false;
        need(table, id, "effectId", name, named.tables, named.isBeginning);
    }

    // A prize is as rare as the page of odds says, and everywhere else.
    void checkStars(const std::string& table, const std::string& id, const Value& row) {
        constexpr int64_t byPickup = 10; // drawn by a weight of its own
        const Value *good = row.find("catalogId"), *rarity = row.find("rarity");
        const auto stars = good && rarity ? stars_.find(good->asText()) : stars_.end();
        // The first question must stay first: a row without "rarity" has no stars to compare
        // either, and the others would read a cell that isn't there. With 4 stars in the catalog,
        // a rarity of 4 or 10 passes and 3 is refused.
        if (stars == stars_.end() || rarity->asInt64() == byPickup || rarity->asInt64() == stars->second) return;
        rows_.refuse(table, id, "rarity",
                     "\"" + stars->first + "\" has " + std::to_string(stars->second) + " stars in the catalog");
    }

    // Borrowed, so the rows must outlive the Checker.
    const KnownRows& rows_;
    std::map<std::string, int64_t, std::less<>> stars_; // of what the catalog has
};

}

void checkRows(const fs::path& content, const KnownRows& rows) {
    // The Checker lives for this line only. Its map of stars is gone before the next check starts,
    // and the others share nothing with it but the rows.
    Checker(rows).checkTables();
    checkServerFiles(content, rows);
    checkStages(content, rows);
    checkQuests(content, rows);
    checkFrontiers(content, rows);
    checkShots(rows);
    checkSkills(rows);
    checkGear(content, rows);
    checkCatalog(content, rows);
    checkPrices(content, rows);
    checkGachas(content, rows);
    checkNeedsOfLessons(content, rows);
    checkJobs(content, rows);
    checkBingo(content, rows);
    checkFestas(content, rows);
    checkPromises(rows);
    checkQuizzes(rows);
    checkSortLists(rows);
}

}
