/*
 * Joins the server's records of a frontier with the table rows of its map and keeps the result as
 * a sorted list of hexes on a grid. MapData::build() runs the whole path: it reads each hex, moves
 * the cells so that the grid begins at column 0 and row 0, then sorts them and drops doubles.
 * HexGrid turns these cells into places on the ground and back. The queries at the end search the
 * list anew at each call, so a changed status shows at once. questType has to be set before
 * build(), as battle hexes look up their stage through it.
 */
#include "screens/frontier/HexData.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "tables/frontier/FroMessageTableAccessor.h"
#include "tables/frontier/Hex_TypeTableAccessor.h"
#include "tables/quest/Stage_Data_TableAccessor.h"
#include <cmath>

namespace Pages::Frame::QuestTop::SubPages::FrontierMap {

using base::Hash;
using engine::Vector2, engine::Vector3;
using Status = HexData::Status;

// --- where they lie

constexpr float ColumnStep = HexGrid::Pitch * 1.5f, RowStep = HexGrid::Pitch * 1.7320508f;

// Centres the grid on the origin. With 2 rows, an even column has its cells at 0.25 and -0.75 row
// steps and an odd one at 0.75 and -0.25, so the whole reaches equally far both ways. A column of
// -1 counts as odd too, since -1 % 2 isn't 0; at() relies on that beyond the edge.
Vector3 HexGrid::place(Cell cell) const {
    const float half = cell.x % 2 ? 0.5f : 0; // odd columns stand higher
    return {ColumnStep * (float(cell.x) - float(columns - 1) / 2), 0,
            RowStep * (float(rows) / 2 - 0.75f - float(cell.y) + half)};
}

// Undoes place() for x, which puts the point between two neighbouring columns, then takes the
// nearest row in both and keeps the closer cell. With 3 columns and ground.x = 1, 1 / 1.62 + 1 is
// about 1.6, so columns 1 and 2 compete.
Cell HexGrid::at(Vector3 ground) const {
    const int column = int(std::floor(ground.x / ColumnStep + float(columns - 1) / 2));
    Cell nearest;
    float distance = INFINITY;
    for (const int x : {column, column + 1}) {
        const int y = int(std::nearbyint((place({x, 0}).z - ground.z) / RowStep));
        const float away = (place({x, y}) - ground).lengthSquared();
        if (away < distance) distance = away, nearest = {x, y};
    }
    return nearest;
}

Vector2 HexGrid::size() const {
    // The extra half row makes room for the shift of the odd columns: 2 rows are 2.5 row steps
    // high.
    return {Pitch * float((columns + 1) / 2 * 2 + columns / 2), RowStep * (float(rows) + 0.5f)};
}

// --- what they are

template <class Out, class In>
static std::vector<Out> copied(const In& cells) {
    std::vector<Out> all;
    for (int i = 0; i < cells.Count(); i++) all.push_back(Out(cells[i]));
    return all;
}

// Doesn't stop at the first match: if several rows have the type's code, the last key wins.
// Without a match the cost is 0.
static int64_t ticketsFor(HexData::Type type) {
    const auto types = Singleton<Hex_TypeTableAccessor>::Instance();
    int64_t cost = 0;
    for (const std::string& key : types->Keys())
        if (types->getCode(key) == int(type)) cost = types->getGiveUpTicketCost(key);
    return cost;
}

// Without a release record, or with a status other than 10, both fields stay as they are, so a new
// hex remains untimed.
void HexData::takeTime(const WebApi::Decoder::CommonFrontierHexType& record) {
    const auto release = record.TimeRelease();
    if (!release || release.Status() != 10) return;
    isTimed = true;
    releaseAt = release.ReleaseAt();
}

// Gives null if the map's table has no row for the record, and build() then leaves the hex out.
// The map's mapId and questType must be set already, since texts and stages are found through
// them.
static HexPtr read(const Frontier_HexTableAccessor& table, const WebApi::Decoder::CommonFrontierHexType& record,
                   const MapData& map) {
    const std::string key = std::to_string(record.HexId());
    if (!table.containsKey(key)) {
        Diagnostics::Error::stop("no hex " + key + " on " + map.mapId);
        return nullptr;
    }
    const auto texts = Singleton<FroMessageTableAccessor>::Instance();
    auto hex = std::make_shared<HexData>();
    hex->number = record.HexId();
    hex->cell = {table.getX(key), table.getY(key)};
    hex->type = table.getHexType(key);
    hex->term = HexData::Term(record.TerminationStatus().value_or(int64_t(HexData::Term::None)));
    // Cast straight from the record's number, so the enumerators' values must stay as the server
    // sends them.
    hex->status = Status(record.Status());
    hex->isGuarded = record.LockStatus() == 10;
    hex->takeTime(record);
    hex->buffs = std::make_shared<const BuffData>(StrId::cnv(record.EffectiveBuffs()).value_or(std::vector<Hash>()));
    hex->clearBuffs = std::make_shared<const BuffData>(copied<Hash>(table.getClearBuffs(key)));
    hex->name = texts->getMessage(table.getName(key), map.id());
    hex->desc = texts->getMessage(table.getDesc(key), map.id());
    hex->scenario = table.getScenario(key);
    hex->isBattle = !table.getQuestId(key).empty();
    // A hex without a battle, or whose stage isn't found, keeps the default, true.
    if (const auto* stage = hex->isBattle ? map.questType->StgTbl()->get(table.getQuestId(key)) : nullptr)
        hex->tellsDrops = stage->stageType == 0;
    hex->canSkip = table.getCanGiveUp(key);
    hex->repeatsHint = table.getShowHitokoeAgain(key);
    hex->level = table.getRecomLv(key);
    hex->skipCost = table.getGiveUpCost(key);
    hex->skipTickets = ticketsFor(hex->type);
    hex->tips = table.getTips(key);
    hex->hint = table.getHitokoeId(key);
    hex->rewards = copied<Hash>(table.getFirstRewardCatalogIds(key));
    hex->rewardCounts = copied<uint32_t>(table.getFirstRewardCounts(key));
    // Gives each reward a count, because HexDetail reads both lists with one index. With 3 rewards
    // and 2 counts the third count becomes 0; surplus counts are cut off.
    hex->rewardCounts.resize(hex->rewards.size());
    hex->needKeys = copied<uint8_t>(table.getRequireMapItems(key));
    hex->givenKeys = copied<uint8_t>(table.getItemHintIndexes(key));
    return hex;
}

// --- a map

void MapData::build(const WebApi::Decoder::CommonFrontierType& frontier,
                    const WebApi::Records<WebApi::Decoder::CommonFrontierHexType>& records) {
    // A missing id keeps the former frontier, whereas a missing map id becomes empty. What isn't
    // assigned here, such as look and bonus, outlasts the rebuild.
    frontierId = frontier.FrontierId().value_or(frontierId);
    mapId = frontier.MapId().value_or("");
    endAt = frontier.EndAt();
    clearRewards = frontier.MapClearRewards();
    completeRewards = frontier.MapCompleteRewards();
    keys = frontier.MapItems();
    hasTrailer = frontier.HasTrailer().value_or(false);
    hexes.clear();
    const Frontier_HexTableAccessor table(mapId + "_hex");
    for (const auto record : records)
        if (HexPtr hex = read(table, record, *this)) hexes.push_back(std::move(hex));

    Cell first{INT32_MAX, INT32_MAX}, last;
    for (const HexPtr& hex : hexes) {
        // The smallest x is rounded down to an even number, since place() shifts columns by their
        // parity. If the cells run from x = 3 to 5, first.x is 2: column 3 becomes 1, and the grid
        // has 4 columns with column 0 empty.
        first = {std::min(first.x, hex->cell.x / 2 * 2), std::min(first.y, hex->cell.y)}; // odd columns stay odd
        last = {std::max(last.x, hex->cell.x), std::max(last.y, hex->cell.y)};
    }
    // Moves and filters in one pass. Division rounds towards zero, so a leftmost column of -3
    // gives first.x = -2 and ends at -1; such hexes are reported and dropped.
    std::erase_if(hexes, [&](const HexPtr& hex) {
        hex->cell = {hex->cell.x - first.x, hex->cell.y - first.y};
        if (hex->cell.x >= 0) return false;
        Diagnostics::Error::stop("hex " + std::to_string(hex->number) + " lies outside " + mapId);
        return true;
    });
    grid = hexes.empty() ? HexGrid() : HexGrid{last.x - first.x + 1, last.y - first.y + 1};
    // The sort has to be stable: hexes on one cell keep the order of their records, which decides
    // below which of them is the last.
    std::ranges::stable_sort(hexes, {}, [](const HexPtr& hex) { return std::pair(hex->cell.x, hex->cell.y); });
    const auto areOnOne = [](const HexPtr& a, const HexPtr& b) { return a->cell == b->cell; }; // the last one stays
    // Going backwards, unique() keeps the last of each group and packs the kept ones at the end of
    // the list; base() is where they begin. From A1, A2, B only A1 is erased.
    hexes.erase(hexes.begin(), std::unique(hexes.rbegin(), hexes.rend(), areOnOne).base());
}

HexPtr MapData::at(Cell cell) const {
    const auto found = std::ranges::find(hexes, cell, [](const HexPtr& hex) { return hex->cell; });
    return found == hexes.end() ? nullptr : *found;
}

HexPtr MapData::numbered(int64_t number) const {
    const auto found = std::ranges::find(hexes, number, [](const HexPtr& hex) { return hex->number; });
    return found == hexes.end() ? nullptr : *found;
}

// Where the player can go on, as near to the start as possible.
Cell MapData::firstLook() const {
    // A remembered cell is returned as it is, even if this map has no hex there.
    if (look) return *look;
    HexPtr start, goal, next;
    for (const HexPtr& hex : hexes) {
        if (hex->term == HexData::Term::Start) start = hex;
        if (hex->term == HexData::Term::End) goal = hex;
    }
    const auto distance = [&](const HexPtr& hex) {
        const int x = hex->cell.x - start->cell.x, y = hex->cell.y - start->cell.y;
        return x * x + y * y;
    };
    // Takes the open hex with the smallest squared distance in cells. From a start at (0, 0), an
    // open (2, 0) with 4 beats (1, 2) with 5. On a tie, or if there is no start, the first in
    // column order stays.
    for (const HexPtr& hex : hexes)
        if (hex->status == Status::UnLock && (!next || (start && distance(hex) < distance(next)))) next = hex;
    // Exactly one cleared hex counts as a map just begun, and the view then rests on the start
    // instead of the next open hex.
    const bool isNew = std::ranges::count_if(hexes, [](const HexPtr& hex) { return hex->isClear(); }) == 1;
    const HexPtr& seen = !next ? goal : isNew && start ? start : next;
    return seen ? seen->cell : Cell();
}

Cell MapData::startCell() const {
    Cell start;
    for (const HexPtr& hex : hexes)
        if (hex->term == HexData::Term::Start) start = hex->cell;
    return start;
}

bool MapData::isClear() const {
    return std::ranges::any_of(hexes,
                               [](const HexPtr& hex) { return hex->term == HexData::Term::End && hex->isClear(); });
}
// An empty map counts as complete, since all_of is true for no hexes, but isClear() is false for
// it.
bool MapData::isComplete() const {
    return std::ranges::all_of(hexes, [](const HexPtr& hex) { return hex->isClear(); });
}

}
