// Whether players can walk each map of the frontier to its end, by the server's rules.
#include "base/HexCell.h"
#include "base/Nearest.h"
#include "packer/Assets.h"
#include "packer/Proof.h"
#include "packer/checks/Cells.h"
#include "packer/checks/RowChecks.h"
#include <algorithm>

namespace packer {

namespace fs = std::filesystem;
using base::Value;

namespace {

// One table of places. The constructor turns its rows into hexes, check makes sure that they form
// a map at all, and walk then tries the orders in which gates can be opened. As the ways and the
// telling are remembered in the object, each one is for a single check.
class Map {
public:
    Map(const KnownRows& rows, const std::string& table) : rows_(rows), table_(table) {
        for (auto [id, row] : rows.rowsOf(table).asMap()) {
            // The reference holds only until the next row is added, which may move all the hexes.
            Hex& hex = hexes_.emplace_back(id.string());
            hex.cell = {int(wholeOf(row, "x")), int(wholeOf(row, "y"))};
            hex.end = wholeOf(row, "terminationHex");
            for (const Value& id : listOf(row, "premiseHex")) hex.premises.emplace_back(id.asText());
            hex.keys = numbersIn(row, "itemHintIndexes");
            hex.lock = numbersIn(row, "requireMapItems");
            // A lock that wants nothing is no gate, so [0, 0] becomes empty and the place is
            // entered freely. [0, 2] stays whole, because the position in it is the kind of key.
            if (std::ranges::all_of(hex.lock, [](int64_t count) { return count <= 0; })) hex.lock.clear();
        }
    }

    void check() {
        bool isWhole = hasOne(Start, "start");
        // The call stands before the &&, so that a missing goal is told even when the start is
        // wrong already.
        isWhole = hasOne(Goal, "goal") && isWhole;
        for (size_t i = 0; i < hexes_.size(); ++i)
            for (size_t j = 0; j < i; ++j)
                if (hexes_[i].cell == hexes_[j].cell) {
                    rows_.refuse(table_, hexes_[i].id, "x", "\"" + hexes_[j].id + "\" has the same place");
                    isWhole = false;
                }
        // Walking needs one start, one goal and distinct places; otherwise it would only tell
        // consequences of what has just been refused. An empty table ends here as well.
        if (!isWhole) return;
        State begin{Flags(hexes_.size()), Flags(hexes_.size()), {}};
        // The start is cleared from the outset, so walk neither asks for its lock nor counts keys
        // that it holds.
        for (size_t i = 0; i < hexes_.size(); ++i) begin.cleared[i] = hexes_[i].end == Start;
        walk(std::move(begin));
    }

private:
    // These are the values of "terminationHex" that mark the two places.
    enum { Start = 120, Goal = 130 };
    using Flags = std::vector<bool>;
    struct Hex {
        std::string id;
        base::HexCell cell = {};
        int64_t end = 0;
        std::vector<std::string> premises = {};
        // The two lists are built differently: keys [1, 1] are two of kind 1, and a lock of [0, 2]
        // wants just those two.
        std::vector<int64_t> keys = {},
                             lock = {}; // those that it gives, by their kinds; how many of each kind it wants
    };
    struct State {
        // Both run parallel to the hexes. A gate is opened once its keys are paid, and cleared
        // when walk next passes over it.
        Flags cleared, opened;
        std::map<int64_t, int64_t> keys;
    };

    static std::vector<int64_t> numbersIn(const Value& row, const char* column) {
        std::vector<int64_t> numbers;
        for (const Value& one : listOf(row, column)) numbers.push_back(int64_t(one.asDouble()));
        return numbers;
    }

    bool hasOne(int64_t end, const std::string& what) const {
        std::vector<std::string> found;
        for (const Hex& hex : hexes_)
            if (hex.end == end) found.push_back(hex.id);
        // A table without rows fails silently, as there is no row to tell it at. If there are
        // several, the second one found is blamed.
        if (found.size() == 1 || hexes_.empty()) return found.size() == 1;
        rows_.refuse(table_, found.empty() ? hexes_.front().id : found[1], "terminationHex",
                     found.empty() ? "the map has no " + what + ": one place needs " + std::to_string(end)
                                   : "\"" + found[0] + "\" is the map's " + what + " already");
        return false;
    }

    bool isReached(const State& state, const Hex& hex) const {
        const auto isCleared = [&](const auto& test) {
            for (size_t i = 0; i < hexes_.size(); ++i)
                if (state.cleared[i] && test(hexes_[i])) return true;
            return false;
        };
        // Without premises, one cleared neighbour is enough. With them, every one has to be
        // cleared and the distance doesn't matter; an id that isn't on the map can never be, so
        // its place stays out of reach.
        if (hex.premises.empty()) return isCleared([&](const Hex& other) { return other.cell.stepsTo(hex.cell) == 1; });
        return std::ranges::all_of(hex.premises, [&](const std::string& id) {
            return isCleared([&](const Hex& other) { return other.id == id; });
        });
    }

    static bool canOpen(const State& state, const Hex& gate) {
        for (size_t kind = 0; kind < gate.lock.size(); ++kind) {
            const auto own = state.keys.find(int64_t(kind));
            // A kind that nobody has given yet counts as 0, and a wanted count of 0 or less always
            // passes.
            if (gate.lock[kind] > (own == state.keys.end() ? 0 : own->second)) return false;
        }
        return true;
    }

    // Goes wherever nobody asks for keys, then tries each gate as the next one: an opened one keeps its keys.
    void walk(State state) {
        // Gates that can be opened in any order double the ways with each one: 12 give 4096, 13
        // already 8192. Beyond the limit the search stops without refusing anything.
        constexpr size_t mostWays = 5000;
        if (isTold_ || ways_.size() > mostWays) return;
        // A place may be reached only through one that stands later in the table, so passes repeat
        // until one clears nothing. Free places only add keys, so their order doesn't change the
        // result.
        for (bool hasMoved = true; hasMoved;) {
            hasMoved = false;
            for (size_t i = 0; i < hexes_.size(); ++i) {
                const Hex& hex = hexes_[i];
                if (state.cleared[i] || (!hex.lock.empty() && !state.opened[i]) || !isReached(state, hex)) continue;
                hasMoved = state.cleared[i] = true;
                for (const int64_t kind : hex.keys) ++state.keys[kind];
            }
        }
        // The open gates alone tell two states apart: the places cleared and the keys left follow
        // from them. Opening A and then B is the same as B and then A, and goes on only once.
        if (!ways_.insert(state.opened).second) return;
        bool isEnd = true;
        for (size_t i = 0; i < hexes_.size(); ++i) {
            if (state.cleared[i] || !isReached(state, hexes_[i]) || !canOpen(state, hexes_[i])) continue;
            isEnd = false;
            // Each gate gets its own copy, since a player may choose any of them and every choice
            // has to lead to the end. With one key and two gates that want [1] each, opening the
            // first leaves 0, and the second is told as blocked.
            State next = state;
            next.opened[i] = true;
            for (size_t kind = 0; kind < hexes_[i].lock.size(); ++kind)
                next.keys[int64_t(kind)] -= std::max<int64_t>(hexes_[i].lock[kind], 0);
            walk(std::move(next));
        }
        if (isEnd) tellWhatIsLeft(state);
    }

    void tellWhatIsLeft(const State& state) {
        std::string opened;
        for (size_t i = 0; i < hexes_.size(); ++i)
            if (state.opened[i]) opened += (opened.empty() ? " once \"" : ", \"") + hexes_[i].id + "\"";
        if (!opened.empty()) opened += " has taken some";
        bool hasGate = false;
        // When every place is cleared, neither loop finds anything. Otherwise gates that were
        // reached but lack keys come first, for they are the cause of whatever lies closed behind
        // them.
        for (size_t i = 0; i < hexes_.size(); ++i)
            if (!state.cleared[i] && isReached(state, hexes_[i])) {
                rows_.refuse(table_, hexes_[i].id, "requireMapItems",
                             "the places before it give too few of these keys" + opened);
                hasGate = isTold_ = true;
            }
        // Only if no gate is to blame are the remaining places told as cut off.
        for (size_t i = 0; i < hexes_.size() && !hasGate; ++i)
            if (!state.cleared[i]) {
                rows_.refuse(table_, hexes_[i].id, hexes_[i].premises.empty() ? "x" : "premiseHex",
                             "no way leads here from the start");
                isTold_ = true;
            }
    }

    const KnownRows& rows_;
    const std::string table_;
    std::vector<Hex> hexes_;
    std::set<Flags> ways_; // by the gates that are open
    // Ends the search after the first dead end, so that the same map isn't told again for other
    // orders.
    bool isTold_ = false;
};

}

// A map without its texts opens for nobody, and the button to the next one asks for "isFinalMap".
static void checkMaps(const KnownRows& rows) {
    const std::string maps = "frontier_map";
    std::set<std::string> texts;
    for (const KnownRows::File& file : rows.files())
        if (file.path.parent_path().filename() == "System_Message") texts.insert(file.table);
    std::map<std::string, std::string> last; // of each frontier
    for (auto [id, row] : rows.rowsOf(maps).asMap()) {
        if (const std::string name = textOf(row, "msgTableName"); !texts.contains(name))
            rows.refuse(maps, id.string(), "msgTableName",
                        "there is no table \"" + name + "\" in a folder System_Message" +
                            base::nearestNames(name, texts));
        std::string& known = last[textOf(row, "frontierId")];
        // A new frontier's entry is empty and must not be looked up. Of equal indexes the first
        // stays: with 1, 3, 3 it is the first 3.
        if (known.empty() || wholeOf(rows.rowsOf(maps)[known], "titleIndex") < wholeOf(row, "titleIndex"))
            known = id.string();
    }
    // A second pass is needed, since the last map of a frontier is certain only after all rows are
    // read.
    for (auto [id, row] : rows.rowsOf(maps).asMap()) {
        const Value* final = row.find("isFinalMap");
        const std::string& end = last[textOf(row, "frontierId")];
        // Anything but a real true counts as not final, also a missing cell.
        const bool isFinal = final && final->isBool() && final->asBool(), isLast = end == id.string();
        if (isFinal != isLast)
            rows.refuse(maps, id.string(), isFinal ? "isFinalMap" : "titleIndex",
                        isLast ? "needs \"isFinalMap\": true, as the last map of its frontier"
                               : "\"" + end + "\" comes behind it, and nobody would get there");
        if (const Value* can = row.find("canGiveUp"); isLast && can && can->isBool() && can->asBool())
            rows.refuse(maps, id.string(), "canGiveUp", "no map comes behind this one, so nobody can skip it");
    }
}

static void checkBuffs(const KnownRows& rows) {
    const std::string buffs = "frontier_buff", kinds = "skill_detail_type";
    for (auto [id, row] : rows.rowsOf(buffs).asMap()) {
        // The category decides what the target is: an id of catalog for
        // clear_reward_amount_change, one of skillDetail for those that end in _parameter_change.
        // For others it isn't checked.
        const std::string category = textOf(row, "categoryId"), target = textOf(row, "targetId");
        const auto refuse = [&](const char* column, const std::string& what) {
            rows.refuse(buffs, id.string(), column, what);
        };
        if (category == "clear_reward_rate_change")
            refuse("categoryId", "nobody gives what it promises: use clear_reward_amount_change");
        else if (const KnownRows::Tables categories{"frontier_buff_category"}; !rows.has(categories, category))
            refuse("categoryId", rows.missing(categories, category));
        if (const KnownRows::Tables things{"catalog"};
            category == "clear_reward_amount_change" && !rows.has(things, target))
            refuse("targetId", rows.missing(things, target));
        if (!category.ends_with("_parameter_change")) continue;
        const Value* detail = rows.rowsOf("skillDetail").find(target);
        // Rows are found by text, so the number is turned into it; without a detail it stays empty
        // and is never looked up.
        const std::string type = detail ? std::to_string(wholeOf(*detail, "type")) : "";
        if (!detail)
            refuse("targetId", rows.missing({"skillDetail"}, target));
        else if (!rows.has({kinds}, type))
            refuse("targetId", "its \"type\" " + type + " has no words: " + kinds + " needs a row \"" + type + "\"");
    }
}

void checkFrontiers(const fs::path& content, const KnownRows& rows) {
    checkMaps(rows);
    checkBuffs(rows);
    // Each table in this folder is a map of its own and gets a fresh Map.
    for (const KnownRows::File& file : rows.files())
        if (file.path.parent_path().filename() == "Frontier_Hex") attempt([&] { Map(rows, file.table).check(); });
    const fs::path file = content / "server/frontiers.json";
    if (!exists(file)) return;
    std::set<std::string> mapped;
    for (auto [id, map] : rows.rowsOf("frontier_map").asMap()) mapped.insert(textOf(map, "frontierId"));
    const Value all = jsonIn(file), *events = all.find("events");
    if (!events || !events->isMap()) return; // told elsewhere
    // An id that isn't in the table frontier either is passed over here; only known frontiers
    // without a map are refused.
    for (auto [id, event] : events->asMap())
        if (!mapped.contains(id.string()) && rows.has({"frontier"}, id.string()))
            refuseAt(file, "\"events\" \"" + id.string() + "\"", "no row of frontier_map has it as its \"frontierId\"");
}

}
