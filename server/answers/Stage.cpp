/*
 * Answers the requests that begin, retry, continue and end a stage, for solo quests, the tutorial,
 * frontiers and games with several players. A solo or frontier start goes through begin, which
 * writes the game's id, stage, units and price into blocks of the account; the later requests must
 * name that id and take the stage from the blocks. Games with others also live in a RoomGame
 * record: the host creates it, prepareEnd writes the result into it, and endMulti takes one member
 * after the other out of it. The ends meet in finish, which empties game_units so that a victory
 * counts once.
 */
#include "server/Clock.h"
#include "server/Lobbies.h"
#include "server/Log.h"
#include "server/RoomGames.h"
#include "server/Tables.h"
#include "server/rules/Fighters.h"
#include "server/rules/Frontiers.h"
#include "server/rules/Goods.h"
#include "server/rules/Missions.h"
#include "server/rules/Outfit.h"
#include "server/rules/Quests.h"
#include "server/rules/Rewards.h"
#include "server/rules/Social.h"
#include "server/rules/Tutorial.h"
#include "server/rules/Upkeep.h"
#include <array>

namespace server {

using base::Value;

namespace {

const Value none = Value::list({});

// --- who fights

// One of the two pieces of a kind that a character wears: its number, 0 for the usual one of that name.
struct Place {
    int64_t number;
    std::string usual;
};

// Whoever wears one piece of her own has the usual one at the other place; without any the device knows both.
Value worn(const Value& owned, const std::string& kind, const std::array<Place, 2>& places) {
    std::vector<Value> pieces;
    // The keys follow from the kind: "weapon" looks for weapon_number and, further down, writes
    // weapon_id.
    const std::string number = kind + "_number";
    for (const Place& place : places)
        for (const Value& piece : owned.asList())
            if (place.number != 0 && piece[number].asInt64() == place.number) pieces.push_back(piece);
    // With the places 7 and 0 and piece 7 owned, one piece is found and the usual one joins it
    // below. With 0 and 0 the list stays empty, with 7 and 9 it already has both.
    if (pieces.size() != 1) return pieces;
    for (const Place& place : places)
        if (place.number == 0)
            pieces.push_back(Value::map({{kind + "_id", place.usual},
                                         {number, 0},
                                         {"level", 1},
                                         {"exp", 0},
                                         {"gradeup_count", 0},
                                         {"quality", 0},
                                         {"is_favorite", false},
                                         {"equipped_unit_id", "none"},
                                         {"memoca_slots", none},
                                         {"passive_skills", none}}));
    return pieces;
}

}

// Her player may not have been here since the world has changed.
Value::Map fighter(Accounts& accounts, const Account& account, const Value& known) {
    // Everything below reads the checked unit, not the one handed in, so the numbers of its pieces
    // have gone through Outfit first.
    const Value weapons = accounts.block(account, "weapons"), equipments = accounts.block(account, "equipments"),
                unit = Outfit::checked(known, weapons, equipments);
    const Value* base = Tables::row("chara_base", unit["unit_id"].asText());
    // Without a row for the character, or without its default armament, this stays null and the
    // usual names are left empty.
    const Value* usual = base ? Tables::row("armament_default", Tables::text(*base, "armaDefaultId")) : nullptr;
    const auto place = [&](const char* number, const char* column) {
        return Place{unit[number].asInt64(), usual ? Tables::text(*usual, column) : ""};
    };
    Value::Map all;
    all.set("unit", unit);
    all.set("weapons",
            worn(weapons, "weapon",
                 {place("combat_weapon_number", "combatMirel"), place("shooting_weapon_number", "shootingMirel")}));
    all.set("equipments",
            worn(equipments, "equipment", {place("arm_number", "armMirel"), place("leg_number", "legMirel")}));
    return all;
}

// Members come in the order of the slots. A slot whose unit isn't owned, or isn't known to the
// tables, is skipped, so the party can be shorter than its slots and a position in the result
// isn't the slot's own.
std::vector<Value::Map> partyOf(Accounts& accounts, const Account& account, const char* type, int64_t number) {
    std::vector<Value::Map> members;
    const Value units = accounts.block(account, "units"), parties = accounts.block(account, "parties");
    for (const Value& party : parties["any"].asList()) {
        if (party["party_type"].asText() != type || party["party_number"].asInt64() != number) continue;
        for (const Value& slot : party["slots"].asList())
            for (const Value& unit : units.asList())
                if (slot["unit_id"].asText() == unit["unit_id"].asText() &&
                    Tables::thing("chara_base", unit["unit_id"].asText()))
                    members.push_back(fighter(accounts, account, unit));
    }
    return members;
}

namespace {

// Numbers the members by the size reached so far, so the first gets 0, the next 1, without gaps.
// The members are taken by value because each one is changed.
Value inSlots(std::vector<Value::Map> members) {
    std::vector<Value> party;
    for (Value::Map& member : members) {
        member.set("slot", int64_t(party.size()));
        party.emplace_back(member);
    }
    return party;
}

// --- a stage of one's own

Value unitsOf(const std::vector<Value::Map>& party) {
    // The ids go into game_units, where finish later reads who is to be rewarded.
    std::vector<Value> all;
    for (const Value::Map& member : party) all.push_back(Value(member)["unit"]["unit_id"]);
    return all;
}

// What it costs now. begin keeps a copy in game_price, so a change of the constant doesn't touch a
// battle that is already running.
int64_t priceToStandUp() { return Tables::constant("battleContinueCostSingle"); }

// What all starts answer. From now on the account plays this game.
Value::Map begin(Call& call, const std::string& stage) {
    // A new id replaces the previous one, so requests which still name the earlier game fail in
    // mustPlay.
    const Value game = Value(randomText(16));
    const auto party = partyOf(call.accounts, *call.account, "normal", call.request["party_number"].asInt64());
    call.setBlock("game", game);
    call.setBlock("game_at", Clock::now());
    call.setBlock("game_stage", stage);
    call.setBlock("game_quest", Quests::named(call.request));
    call.setBlock("game_price", priceToStandUp());
    // As long as this isn't null, the stage hasn't been rewarded. finish sets it to null with the
    // first victory.
    call.setBlock("game_units", unitsOf(party));
    const Value* supporter = call.request.find("supporter_user_id");
    // Written also when nobody is borrowed: null overwrites the helper of the game before, who
    // would otherwise show up in mannerOf and followForecast.
    call.setBlock("game_supporter", supporter ? *supporter : Value());
    Value::Map detail;
    detail.set("drop_plan", Rewards::dropPlan(stage));
    detail.set("game_id", game);
    detail.set("party", inSlots(party));
    detail.set("party_number", call.request["party_number"]);
    return detail;
}

// Whom she has borrowed, if anybody.
void tellSupporter(const Call& call, Value::Map& detail) {
    // A missing id, one that isn't an integer, or a helper whom Quests doesn't find leaves the
    // answer without the entry; the start itself goes on.
    const Value* helper = call.request.find("supporter_user_id");
    if (!helper || !helper->isInteger()) return;
    if (const Value supporter = Quests::supporter(call, helper->asInt64()); !supporter.isNull())
        detail.set("supporter", supporter);
}

void mustPlay(Call& call) {
    // Callers ask this first, before they take gems, count a victory or change a map.
    if (!Value::alike(call.block("game"), call.request["game_id"])) throw Refusal{Session};
}

const Value isOver = Value::map({{"status", 1}}); // the device tells that the period has ended

Value start(Call& call) {
    // Asked before begin, so a quest that is over leaves the blocks of the previous game as they
    // were.
    if (!Quests::isOn(call.request)) return isOver;
    Value::Map detail = begin(call, Quests::stageOf(call.request));
    for (const char* name : {"level", "quest_type", "section_id"}) detail.set(name, call.request[name]);
    std::vector<Value::Map> preset; // the player's own party is rewarded all the same
    for (const Value& member : Quests::preset(call.request["section_id"].asText())) {
        Value::Map& one = preset.emplace_back();
        for (const char* name : {"unit", "weapons", "equipments"}) one.set(name, member[name]);
    }
    // Replaces the party only in the answer. game_units keeps the units which begin has stored
    // from the player's own party.
    if (!preset.empty()) detail.set("party", inSlots(std::move(preset)));
    Quests::begun(call);
    tellSupporter(call, detail);
    detail.set("modified_sections", none);
    detail.set("support_type", Quests::supportOf(call.request));
    return Value::map({{"status", 0}, {"detail", detail}});
}

// The object before the dot is evaluated first, so the progress is read after start has run. It is
// added to the answer of a quest that is over, too.
Value startTutorial(Call& call) { return start(call).with("tutorial_progress", call.block("tutorial_progress")); }

Value startFrontier(Call& call) {
    const Frontier frontier(call, call.request["frontier_id"].asText());
    // Both the frontier and the single hex must be open; otherwise nothing has been written yet.
    if (!frontier.isOn() || !frontier.canFight(call.request["hex_id"].asInt64())) return isOver;
    // endOnMap finds the hex here again. The map's id is kept with it so that the end can notice
    // when another map has taken its place.
    call.setBlock("game_hex", Value::map({{"frontier_id", call.request["frontier_id"]},
                                          {"map_id", frontier.map()},
                                          {"hex_id", call.request["hex_id"]}}));
    Value::Map detail = begin(call, frontier.stageOf(call.request["hex_id"].asInt64()));
    for (const char* name : {"frontier_id", "hex_id"}) detail.set(name, call.request[name]);
    tellSupporter(call, detail);
    if (const Value perfect = frontier.perfect(); !perfect.isNull()) detail.set("perfect_bonus_info", perfect);
    return Value::map({{"status", 0}, {"detail", detail}});
}

// A game without a stored stage gives an empty name.
std::string stageOfGame(const Call& call) {
    const Value stage = call.block("game_stage");
    return stage.isText() ? std::string(stage.asText()) : "";
}

// Writes no block itself: the id, the units and the price of the running game stay, and the device
// gets a drop plan for the same stage.
Value retry(Call& call) {
    mustPlay(call);
    return Value::map({{"status", 0}, {"detail", Value::map({{"drop_plan", Rewards::dropPlan(stageOfGame(call))}})}});
}

// The device shows what it cost when the battle began.
Value proceed(Call& call) {
    mustPlay(call);
    const Value price = call.block("game_price");
    Goods goods(call);
    // A refusal by Goods becomes status 1, and the battle isn't continued. The price comes from
    // the block; the present constant only helps out where none was stored.
    if (!goods.take("gem", price.isNull() ? priceToStandUp() : price.asInt64())) return Value::map({{"status", 1}});
    return Value::map({{"status", 0}, {"detail", Value::map({{"resource", goods.resource()}})}});
}

// --- what a battle tells of itself

bool isEach(const Value* list, bool (*test)(const Value&)) {
    // A missing list or a value of another type fails, while an empty list passes, because all_of
    // holds for no elements.
    return list && list->isList() && std::all_of(list->asList().begin(), list->asList().end(), test);
}
bool isNumber(const Value& value) { return value.isInteger(); }
bool isTextOrNull(const Value& value) { return value.isText() || value.isNull(); }

// One value for each player, or for each enemy that has fallen.
template <bool (*test)(const Value&)>
bool isOfSlot(const Value& entry) {
    // The test is a template argument, so that isOfSlot<isNumber> is a plain function and fits the
    // pointer which isEach takes.
    const Value *slot = entry.find("slot"), *value = entry.find("value");
    return slot && slot->isInteger() && value && test(*value);
}

bool isDefeat(const Value& group) {
    // The targets may be an empty list, for a group of which no player beat anybody, but the list
    // itself must be there.
    const Value *area = group.find("area"), *wave = group.find("wave_id"), *wipeout = group.find("is_wipeout");
    return area && area->isInteger() && wave && wave->isText() && isEach(group.find("targets"), isNumber) && wipeout &&
           wipeout->isBool();
}

bool isEnemy(const Value& entry) {
    // countFallen relies on this shape when it reads the id as text and the count as a number.
    const Value *id = entry.find("enemyId"), *count = entry.find("value");
    return id && id->isText() && count && count->isInteger();
}

// Mini games have no logs.
void checkLogs(const Value& request) {
    // Must run before logBattle and finish, which read these fields without looking at their types
    // again. A report of the wrong shape is refused while game_units is still there, so a correct
    // one can follow.
    const Value& logs = request["logs"];
    if (!logs.isMap() || !isEach(&request["defeats"], isDefeat)) throw Refusal{Session};
    // Only both empty together pass as a mini game. Defeats with empty logs go on and are refused
    // at the first list that is missing.
    if (logs.size() == 0 && request["defeats"].size() == 0) return;
    // These lambdas capture nothing, so the plus below turns them into function pointers that can
    // serve as template arguments.
    constexpr auto isFlag = [](const Value& value) { return value.isBool(); };
    // Here the value of a slot is itself a list: a text and a null in it pass, a number doesn't.
    constexpr auto isTexts = [](const Value& value) { return isEach(&value, isTextOrNull); };
    for (const char* name : {"remained_hp", "stage_score", "taken_damage", "hit_number", "sp_skill_count",
                             "active_skill_count", "attack_count", "hit_count", "defeat_count", "down_count"})
        if (!isEach(logs.find(name), isOfSlot<isNumber>)) throw Refusal{Session};
    for (const char* name : {"broke_part", "sp_skill_finish", "active_skill_finish"})
        if (!isEach(logs.find(name), isOfSlot<+isFlag>)) throw Refusal{Session};
    for (const char* name : {"taken_bad_condition", "use_active_skill_from_gear"})
        if (!isEach(logs.find(name), isOfSlot<+isTexts>)) throw Refusal{Session};
    // These two lists have no slots: one holds bare numbers, the other pairs of an enemy's id and
    // a count.
    if (!isEach(logs.find("area_clear_time"), isNumber) || !isEach(logs.find("defeat_enemy"), isEnemy))
        throw Refusal{Session};
}

// "battle of 2 areas, fallen 1:101(1,2) 2:103": the groups of each area, and whom of them a player beat.
void logBattle(const Value& request) {
    if (request["logs"].size() == 0) return; // a mini game
    // The number of areas is the length of area_clear_time, so areas without any defeat are
    // counted as well.
    std::string text =
        "battle of " + std::to_string(request["logs"]["area_clear_time"].asList().size()) + " areas, fallen";
    for (const Value& group : request["defeats"].asList()) {
        text += " " + std::to_string(group["area"].asInt()) + ":" + std::string(group["wave_id"].asText());
        std::string members;
        // The comma goes before each member but the first, so 1 and 2 become "1,2". A group
        // without targets gets no brackets.
        for (const Value& member : group["targets"].asList())
            members += (members.empty() ? "" : ",") + std::to_string(member.asInt());
        if (!members.empty()) text += "(" + members + ")";
    }
    logRequest(text);
}

// What the party fights with, as missions ask for it. "1/3" is a weapon's category and its type; bingo cards take the
// catalog's category, "50/3", and know "AttrID/7". 256 is any.
std::vector<std::string> gearOf(const Call& call, const std::vector<std::string>& party) {
    // One row for each place of a unit: its column for the piece's number, the column of the usual
    // piece, the block with the owned ones, the keys for number and id in there, and the table of
    // the kind.
    static constexpr struct {
        const char *number, *usual, *owned, *ownNumber, *id, *table;
    } places[] = {{"combat_weapon_number", "combatMirel", "weapons", "weapon_number", "weapon_id", "weapon_base"},
                  {"shooting_weapon_number", "shootingMirel", "weapons", "weapon_number", "weapon_id", "weapon_base"},
                  {"arm_number", "armMirel", "equipments", "equipment_number", "equipment_id", "equipment_base"},
                  {"leg_number", "legMirel", "equipments", "equipment_number", "equipment_id", "equipment_base"}};
    // Stands in the list from the start, so it is there even when none of the pieces is found in
    // the tables.
    std::vector<std::string> kinds{"AttrID/256"};
    // Adds the names of one piece. With type 3 in its own table and 50 in the catalog it gives
    // "50/3" and "50/256"; a weapon of category 1 and second attribute 7 adds "1/3" and
    // "AttrID/7". A piece that lacks either row adds nothing. The same name can appear several
    // times.
    const auto add = [&](const char* table, std::string_view id) {
        const Value *row = Tables::row(table, id), *line = Tables::row("catalog", id);
        if (!row || !line) return;
        const std::string type = "/" + std::to_string(Tables::number(*row, "type")),
                          category = std::to_string(Tables::number(*line, "type"));
        for (const std::string& kind : {category + type, category + "/256"}) kinds.push_back(kind);
        // The string_view makes this a comparison of the text and not of two pointers. Equipment
        // ends here, as the lines below read columns of weapons.
        if (table != std::string_view("weapon_base")) return;
        kinds.push_back(std::to_string(Tables::number(*row, "category")) + type);
        kinds.push_back("AttrID/" + std::to_string(Tables::number(*row, "attribute2nd")));
    };
    std::map<std::string_view, Value> owned; // the blocks can be long
    for (const char* block : {"weapons", "equipments"}) owned[block] = call.block(block);
    const Value units = call.block("units");
    for (const Value& unit : units.asList()) {
        // The block holds all units of the account; only those that fought count.
        if (!std::ranges::count(party, unit["unit_id"].asText())) continue;
        const Value* base = Tables::row("chara_base", unit["unit_id"].asText());
        const Value* usual = base ? Tables::row("armament_default", Tables::text(*base, "armaDefaultId")) : nullptr;
        for (const auto& place : places) {
            // Number 0 means the usual piece, which isn't in the owned blocks, so its id comes
            // from the default armament. Any other number is looked up among the owned pieces
            // below.
            if (unit[place.number].asInt64() == 0 && usual) add(place.table, Tables::text(*usual, place.usual));
            for (const Value& piece : owned[place.owned].asList())
                if (unit[place.number].asInt64() != 0 && Value::alike(piece[place.ownNumber], unit[place.number]))
                    add(place.table, piece[place.id].asText());
        }
    }
    return kinds;
}

// Where it was won: "110", and with "/" the names of part, chapter and section. In a frontier, that one's name.
std::vector<std::string> placeOf(const Call& call, Rewards::Kind kind) {
    if (kind == Rewards::Kind::Frontier) return {std::string(call.block("game_hex")["frontier_id"].asText())};
    const Value *type = call.request.find("quest_type"), *section = Quests::sectionOf(call.request);
    // Without a quest type or a known section there is no place to name, and the victory counts
    // without one.
    if (!type || !section) return {};
    const std::string quests = std::to_string(type->asInt64());
    std::vector<std::string> names{quests, quests + "/" + std::string(call.request["section_id"].asText())};
    // A section without a part or chapter adds no name for it; otherwise a bare "110/" would get
    // into the list.
    for (const char* column : {"partId", "chapterId"})
        if (const std::string name = Tables::text(*section, column); !name.empty())
            names.push_back(quests + "/" + name);
    return names;
}

// "ConditionID/1": without a helper. "ConditionID/2": unhurt.
std::vector<std::string> mannerOf(const Call& call) {
    // Every victory has this one; the others are added to it.
    std::vector<std::string> manners{"ConditionID/0"};
    const Value helper = call.block("game_supporter");
    if (helper.isNull() || helper.asInt64() == 0) manners.emplace_back("ConditionID/1");
    const Value *logs = call.request.find("logs"), *damage = logs ? logs->find("taken_damage") : nullptr;
    // The list must not be empty, since all_of would call a mini game without logs unhurt. All
    // slots are looked at, so in a game with others a hit on anybody takes the condition away.
    if (damage && !damage->empty() &&
        std::ranges::all_of(damage->asList(), [](const Value& one) { return one["value"].asInt64() == 0; }))
        manners.emplace_back("ConditionID/2");
    return manners;
}

// By name: some come in several versions, and in frontiers with an element's number behind the id.
void countFallen(const Call& call) {
    const Value *logs = call.request.find("logs"), *fallen = logs ? logs->find("defeat_enemy") : nullptr;
    if (!fallen) return;
    for (const Value& enemy : fallen->asList()) {
        std::string id(enemy["enemyId"].asText());
        // The whole id is tried first. Only if it is unknown is the part from the last underscore
        // cut off, so "x_3" is looked up as "x"; an id without an underscore stays whole. A row
        // without a name then leads to its base, until one has a name or none is left.
        const Value* row = Tables::row("enemyParameter", id);
        if (!row) row = Tables::row("enemyParameter", id.substr(0, id.rfind('_')));
        while (row && !row->contains("name")) row = Tables::row("enemyParameter", Tables::text(*row, "baseId"));
        // The count of the entry goes in as one event, not as one for each enemy. Enemies without
        // a named row are passed over.
        if (row) Missions::happened(call, Missions::Felled, enemy["value"].asInt64(), {Tables::text(*row, "name")});
    }
}

// All ends pass here. A won stage counts and is rewarded once, however often its end is told.
Value::Map finish(Call& call, const std::string& stage, bool isWin, Rewards::Kind kind) {
    // Both stay empty for a defeat and for a victory that has been counted before; Rewards::give
    // is then called without units.
    std::vector<std::string> units, with;
    if (isWin && !call.block("game_units").isNull()) {
        for (const Value& unit : call.block("game_units").asList()) {
            units.emplace_back(unit.asText());
            if (const Value* row = Tables::row("chara_base", units.back()))
                with.push_back(Tables::text(*row, "actressId"));
        }
        // Emptied before anything is counted. When the same end is told again, the condition above
        // fails, and neither missions nor units are taken a second time.
        call.setBlock("game_units", Value());
        // What fought, where and how go into one list, behind the names taken from the units. All
        // the missions below get the same list and pick from it.
        for (const auto& more : {gearOf(call, units), placeOf(call, kind), mannerOf(call)})
            with.insert(with.end(), more.begin(), more.end());
        Missions::happened(call, Missions::Cleared, 1, with);
        if (kind == Rewards::Kind::Multi) Missions::happened(call, Missions::MultiPlayed, 1, with);
        Missions::happened(call, Missions::WeaponUsed, 1, with);
        countFallen(call);
    }
    return Rewards::give(call, stage, units, kind);
}

// Whether the result page asks to follow her helper. One can't follow somebody whom nobody plays.
int followForecast(const Call& call, bool isWin) {
    // The answer is 1 only after a victory with a helper whose id is above 0 and whom the player
    // doesn't follow yet.
    const Value supporter = call.block("game_supporter");
    const bool isPlayer = isWin && !supporter.isNull() && supporter.asInt64() > 0;
    return isPlayer && !Social::isFollowing(call, supporter.asInt64()) ? 1 : 0;
}

// The lists of both, one behind the other.
Value joined(const Value& inventory, const Value& more) {
    // With weapons [a] in the first and weapons [b] in the second the result has [a, b]. A list
    // that only one of them has is kept as it is; entries of the second that aren't lists are left
    // out.
    Value all = inventory;
    for (auto [name, list] : more.asMap()) {
        if (!list.isList()) continue;
        // This points into the value that is replaced at the end of the round, so the records are
        // copied out before.
        const Value* first = all.find(name);
        std::vector<Value> records;
        if (first && first->isList()) records.assign(first->asList().begin(), first->asList().end());
        records.insert(records.end(), list.asList().begin(), list.asList().end());
        all = all.with(name, records);
    }
    return all;
}

Value end(Call& call) {
    mustPlay(call);
    // Has to come before finish, because placeOf looks for the quest's type and section in the
    // request.
    Quests::endWhatBegan(call, call.block("game_quest"));
    checkLogs(call.request);
    logBattle(call.request);
    // Decided before finish, which sets game_units to null. A victory told again is therefore no
    // victory here, and neither finishes the lesson nor asks to follow.
    const bool isWin = call.request["is_win"].asBool() && !call.block("game_units").isNull();
    Value::Map detail = finish(call, stageOfGame(call), isWin, Rewards::Kind::Single);
    Goods goods(call);
    if (isWin) Tutorial::finish(call, goods, "main_3rdBtl");
    // The rewards of finish come first, then what the lesson has given through these goods.
    detail.set("inventory", Tutorial::tell(call, joined(Value(detail)["inventory"], goods.inventory())));
    detail.set("follow_forecast", followForecast(call, isWin));
    return Value::map({{"detail", detail}});
}

Value endTutorial(Call& call) {
    const Value result = end(call);
    const bool isFirst = call.request["section_id"].asText() == "story_tutorial_01_01_01";
    // The goods that end used are already in its answer. The gifts of this lesson are gathered in
    // new ones and joined behind them.
    Goods goods(call);
    Tutorial::finish(call, goods, isFirst ? "main_1stBtl" : "main_2ndBtl"); // however it ended
    // Only detail is a reference, into result, which lives until the return; inventory is a value
    // of its own.
    const Value &detail = result["detail"], inventory = joined(detail["inventory"], goods.inventory());
    // The inventory doesn't tell the next lesson: the device goes there by itself, and would go two steps.
    return result.with("detail", detail.with("inventory", inventory))
        .with("tutorial_progress", call.block("tutorial_progress"));
}

// What a battle has changed on the map.
Value endOnMap(Call& call, Goods& goods, bool isWin) {
    const Value hex = call.block("game_hex");
    Frontier frontier(call, hex["frontier_id"].asText());
    const int64_t number = hex["hex_id"].asInt64();
    // The map can have been taken out meanwhile, and she stands on the next one.
    const bool isThere = !hex.contains("map_id") || hex["map_id"].asText() == frontier.map();
    Value::Map changes;
    // This assignment replaces all of changes, so the other entries have to be set after it. A
    // victory on a map that has gone, or on a hex that can't be cleared, leaves the map alone.
    if (isWin && isThere && frontier.canClear(number, Frontier::By::Battle)) changes = frontier.clear(goods, number);
    // Asked after each victory, whether or not the hex was cleared; a defeat skips it and tells no
    // bonus.
    if (const Value perfect = isWin ? frontier.won(goods, call.request["logs"]) : Value(); !perfect.isNull())
        changes.set("perfect_bonus_info", perfect);
    // Read last, so that it shows the frontier after the hex has been cleared.
    changes.set("frontier", frontier.record());
    return changes;
}

Value endFrontier(Call& call) {
    mustPlay(call);
    checkLogs(call.request);
    // Taken before finish empties game_units, since the map and the question about following both
    // need it.
    const bool isWin = call.request["is_win"].asBool() && !call.block("game_units").isNull();
    Goods goods(call);
    // The victory is paid, also where the frontier itself is gone.
    const Value changes = goods.part("the frontier of a battle", [&] { return endOnMap(call, goods, isWin); });
    Value::Map detail = finish(call, stageOfGame(call), isWin, Rewards::Kind::Frontier);
    // The gifts from the map come before the rewards of the stage. The progress of the tutorial is
    // put inside the inventory here, not beside the detail.
    detail.set("inventory", joined(goods.inventory(), Value(detail)["inventory"])
                                .with("tutorial_progress", call.block("tutorial_progress")));
    // What the device gets when the map has nothing to tell. The loop below overwrites these
    // entries with the changes, if there are any.
    detail.set("frontier", Value());
    detail.set("modified_hexes", none);
    detail.set("follow_forecast", followForecast(call, isWin));
    if (changes.isMap())
        for (auto [name, value] : changes.asMap()) detail.set(name.string(), value);
    return Value::map({{"status", 0}, {"detail", detail}});
}

// --- a stage with others

// What the battle was when it began. One of an older server goes by its section.
std::string stageOf(const RoomGame& game) { return game.stage.empty() ? Quests::stageOf(game.quest) : game.stage; }

// The devices look for everybody at her place in the room, also when somebody before her has left it.
Value prepareStart(Call& call) {
    const int64_t host = call.account->id;
    const auto lobby = Lobbies::find(call.request["lobby_id"].asInt64());
    // A guest who asks gets the same answer as somebody whose room no longer exists: only the
    // owner can begin the game.
    if (!lobby || lobby->owner() != host) return Value::map({{"status", 2}}); // the room has gone
    RoomGame game{randomText(16), host, {{host}}, Value::map({{"level", 1}})};
    // Only these two entries are taken from the room's quest; the level stays 1, as set above.
    for (const char* name : {"quest_type", "section_id"})
        if (const Value* value = lobby->quest.find(name)) game.quest = game.quest.with(name, *value);
    for (const Value& entry : call.request["entry_users"].asList()) {
        const int64_t user = entry["user_id"].asInt64();
        // slotOf counts from 1 and gives 0 for somebody who isn't in the room, so slot 3 becomes
        // place 2. Users named twice, and the host among the entries, are already found and not
        // added again.
        if (const int slot = lobby->slotOf(user); slot && !game.find(user)) game.members.push_back({user, slot - 1});
    }
    // Kept with the game, so the rewards at the end go by the stage chosen now.
    game.stage = Quests::stageOf(game.quest);
    const bool isOn = Quests::isOn(game.quest);
    // A game that is over isn't saved. startMulti then finds nothing under its id and answers
    // status 1.
    if (isOn) game.save(call.accounts.database());
    // One that is over has an id, too, so that everybody hears why.
    return Value::map({{"status", isOn ? 0 : 1}, {"detail", Value::map({{"game_id", game.id}})}});
}

// None where she doesn't belong to it, or has had her end. Progress and rewards look for the quest in the request,
// which doesn't name it.
std::optional<RoomGame> gameOf(Call& call) {
    auto game = RoomGame::load(call.accounts.database(), std::string(call.request["game_id"].asText()));
    if (!game || !game->find(call.account->id)) return {};
    Quests::endWhatBegan(call, game->quest);
    return game;
}
// For requests that make no sense without a game: where startMulti answers with a status, these
// are refused.
RoomGame playedBy(Call& call) {
    auto game = gameOf(call);
    return game ? std::move(*game) : throw Refusal{Session};
}

Value profileOf(Accounts& accounts, const Account& account) {
    const Value own = accounts.block(account, "profile");
    Value::Map profile;
    for (const char* name : {"comment", "last_login_at", "level", "multi_level", "name"}) profile.set(name, own[name]);
    profile.set("title_id", titleIn(own));
    profile.set("follow_status", 0);
    profile.set("is_online", true);
    // The last login stands in for the last access, while the online and follow states are the
    // same for everybody.
    profile.set("last_access_at", own["last_login_at"]);
    profile.set("user_id", account.id);
    return profile;
}

// Everybody brings whom the room shows: the first one of her usual party.
Value startMulti(Call& call) {
    const auto game = gameOf(call);
    if (!game) return Value::map({{"status", 1}});
    // All members get the same id here, that of the shared record. The stage isn't put into a
    // block, because endMulti takes it from the record.
    call.setBlock("game", call.request["game_id"]);
    call.setBlock("game_at", Clock::now());
    call.setBlock("game_quest", game->quest);
    // Removes the helper of an earlier solo game, so that mannerOf counts this one as fought
    // without any.
    call.setBlock("game_supporter", Value());
    Quests::begun(call);
    std::vector<Value> party;
    int selfSlot = 0;
    for (const RoomGame::Member& member : game->members) {
        const std::optional<Account> account = call.accounts.byId(member.user);
        // Accounts that no longer exist, and below those without a usable unit, are missing from
        // the party; the others keep their places.
        if (!account) continue;
        std::vector<Value::Map> units = partyOf(call.accounts, *account, "normal", 0);
        if (units.empty()) continue;
        if (member.user == call.account->id) {
            // The place in the room, not the position in the list: when the member at place 1 has
            // left, the one at place 2 still has 2.
            selfSlot = member.place;
            // Only her own first unit is stored, so each player is later rewarded for the one she
            // brought.
            call.setBlock("game_units", unitsOf({units.front()}));
        }
        units.front().set("profile", profileOf(call.accounts, *account));
        party.push_back(Value::map({{"slot", member.place}, {"user", units.front()}}));
    }
    return Value::map({{"status", 0},
                       {"detail", Value::map({{"drop_plan", Rewards::dropPlan(stageOf(*game))},
                                              {"modified_sections", none},
                                              {"party", party},
                                              {"self_slot", selfSlot}})}});
}

// Who has neither struck nor shot nor used a skill. Who has left isn't in the logs, and isn't blamed.
bool isIdle(const Value& logs, int place) {
    // Somebody is idle only if all three lists have an entry of 0 for her place. A single skill is
    // enough to clear her, and so is a missing list or a missing entry.
    constexpr std::array deeds{"attack_count", "active_skill_count", "sp_skill_count"};
    const auto isNone = [=](const Value& one) { return one["slot"].asInt64() == place && one["value"].asInt64() == 0; };
    return std::ranges::all_of(deeds, [&](const char* deed) {
        const Value* counts = logs.find(deed);
        return counts && std::ranges::any_of(counts->asList(), isNone);
    });
}

// The host tells it for all. A guest who has lost the room tells it for herself.
Value prepareEnd(Call& call) {
    RoomGame game = playedBy(call);
    checkLogs(call.request);
    const bool isWin = call.request["is_win"].asBool();
    // The host's word goes into the game and holds for all, and only this report decides who was
    // idle. A guest's word is written to her own entry, where endMulti reads it if the host has
    // told nothing.
    if (game.host == call.account->id) {
        game.isWin = isWin;
        for (RoomGame::Member& member : game.members) member.isIdle = isIdle(call.request["logs"], member.place);
    } else {
        game.find(call.account->id)->isWin = isWin;
    }
    game.save(call.accounts.database());
    return Value::map({{"status", 0}, {"detail", Value::map({{"game_id", call.request["game_id"]}})}});
}

Value endMulti(Call& call) {
    RoomGame game = playedBy(call);
    // Tells first whether a result is known, then which: a defeat is a value, too. The copy is
    // made before the member is erased below. If neither the host nor she herself has told an end,
    // the request is refused.
    const auto isWin = game.isWin ? game.isWin : game.find(call.account->id)->isWin;
    if (!isWin) throw Refusal{Session};
    // False only for an idle member of a won game; a defeat isn't held against anybody. It must be
    // worked out while her entry is still in the list.
    const bool isPaid = !*isWin || !game.find(call.account->id)->isIdle;
    // Removed and saved before the rewards are given. If she asks again, playedBy no longer finds
    // her and refuses.
    std::erase_if(game.members, [&](const RoomGame::Member& member) { return member.user == call.account->id; });
    game.save(call.accounts.database());
    // An idle member's victory goes in as a defeat, so no missions count and no units are
    // rewarded, while is_win below still tells the true result.
    Value::Map detail = finish(call, stageOf(game), *isWin && isPaid, Rewards::Kind::Multi);
    detail.set("is_contribute", isPaid); // who has left before the end doesn't ask
    detail.set("is_win", *isWin);
    return Value::map({{"status", 0}, {"detail", detail}});
}

// Solo quests and frontiers share retry and proceed, which work only with the blocks that begin
// writes for both.
const Endpoints endpoints{{"api/v2/singlequest/start_stage", start},
                          {"api/v2/singlequest/retry_stage", retry},
                          {"api/v2/singlequest/continue_stage", proceed},
                          {"api/v2/singlequest/end_stage", end},
                          {"api/v2/tutorial/start_stage", startTutorial},
                          {"api/v2/tutorial/end_stage", endTutorial},
                          {"api/v2/frontier/start_stage", startFrontier},
                          {"api/v2/frontier/retry_stage", retry},
                          {"api/v2/frontier/continue_stage", proceed},
                          {"api/v2/frontier/end_stage", endFrontier},
                          {"api/v2/multiquest/prepare_start_stage", prepareStart},
                          {"api/v2/multiquest/start_stage", startMulti},
                          {"api/v2/multiquest/prepare_end_stage", prepareEnd},
                          {"api/v2/multiquest/end_stage", endMulti}};

}
}
