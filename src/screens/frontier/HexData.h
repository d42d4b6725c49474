#pragma once
#include "base/HexCell.h"
#include "engine/Math.h"
#include "net/webapi/records/Frontier.h"
#include "screens/frontier/BuffData.h"
#include "screens/quest/QuestType.h"
#include "tables/frontier/Frontier_HexTableAccessor.h"

namespace Pages::Frame::QuestTop::SubPages::FrontierMap {

using Cell = base::HexCell;

// Where a map's hexes lie on the ground, around its middle.
struct HexGrid {
    static constexpr float Radius = 1, Pitch = 1.08f; // of a hex, and with half of the gap to the next one

    int columns = 0, rows = 0;
    engine::Vector3 place(Cell cell) const;
    Cell at(engine::Vector3 ground) const; // the nearest one, which may lie outside
    engine::Vector2 size() const;
};

// A hex: what the tables tell of it, and how it stands with the player.
struct HexData {
    using Type = Frontier_HexTableAccessor::HexType;
    using Term = Frontier_HexTableAccessor::TermType;
    enum class Status { Secret = 10, Disable = 20, Lock = 30, UnLock = 40, Clear = 50 };

    int64_t number = 0; // by which the server knows it
    Cell cell;
    Type type = Type::Normal;
    Term term = Term::None;
    Status status = Status::Secret;
    bool isGuarded = false; // wants keys first
    bool isTimed = false;   // opens by itself
    int64_t releaseAt = 0;
    void takeTime(const WebApi::Decoder::CommonFrontierHexType& record); // when that is
    std::shared_ptr<const BuffData> buffs, clearBuffs;                   // that act here, and that clearing it gives

    std::string name, desc, scenario; // a script; empty: none
    bool isBattle = false, canSkip = false, repeatsHint = false;
    bool tellsDrops = true; // of its battle
    int level = 0;
    int64_t skipCost = 0, skipTickets = 0;
    base::Hash tips, hint; // hint: somebody's words about it; 0: none
    std::vector<base::Hash> rewards;
    std::vector<uint32_t> rewardCounts;
    std::vector<uint8_t> needKeys, givenKeys; // how many of each colour; colours

    bool isClear() const { return status == Status::Clear; }
};
using HexPtr = std::shared_ptr<HexData>;

// What a call has changed on a map. No answer tells all of it.
struct Changes {
    template <class T>
    using Records = WebApi::Records<T>;
    using Rewards = Records<WebApi::Decoder::CommonRewardType>;

    WebApi::Decoder::CommonInventoryType inventory;
    WebApi::Decoder::CommonResourceType resource;
    Records<WebApi::Decoder::CommonFrontierHexType> hexes;
    Rewards clearRewards, mapClearRewards, mapCompleteRewards;
    Records<WebApi::Decoder::CommonTreasureType> treasures;
    WebApi::Decoder::CommonFrontierAccumBonusType bonus;
    WebApi::Decoder::CommonFrontierType frontier;
    std::vector<int64_t> newKeys; // of each colour
    std::string newChapter;       // that has opened

    template <class Detail>
    static Changes of(const Detail& detail);
    template <class T>
    static bool has(const Records<T>& list) {
        return list && !list.empty();
    }
};

// The frontier on which the player is. It outlives the page, so that she finds it again after a battle.
struct MapData {
    const QuestType* questType = nullptr;
    std::string frontierId;
    base::Hash partId;

    std::string mapId;
    std::optional<int64_t> endAt;
    Changes::Rewards clearRewards, completeRewards;
    std::vector<int64_t> keys; // owned ones, of each colour
    bool hasTrailer = false;
    int unreadFesta = 0;
    WebApi::Decoder::CommonFrontierAccumBonusType bonus; // may be missing
    HexGrid grid;
    std::vector<HexPtr> hexes; // column by column
    std::optional<Cell> look;  // where the player was last, also on an earlier map

    void build(const WebApi::Decoder::CommonFrontierType& frontier,
               const WebApi::Records<WebApi::Decoder::CommonFrontierHexType>& records);
    base::Hash id() const { return base::hashName(mapId); }
    HexPtr at(Cell cell) const; // null: there is none
    HexPtr numbered(int64_t number) const;
    Cell firstLook() const;
    Cell startCell() const;  // (0, 0) where none is
    bool isClear() const;    // its goal is reached
    bool isComplete() const; // all of it
};

template <class Detail>
Changes Changes::of(const Detail& detail) {
    Changes all;
    if (!detail) return all;
    if constexpr (requires { detail.Resource(); }) { // after a battle the results have told the rest
        all.inventory = detail.Inventory();
        all.resource = detail.Resource();
        if constexpr (requires { detail.Treasures(); }) all.treasures = detail.Treasures();
    }
    all.hexes = detail.ModifiedHexes();
    all.clearRewards = detail.ClearRewards();
    all.mapClearRewards = detail.MapClearRewards();
    all.mapCompleteRewards = detail.MapCompleteRewards();
    if constexpr (requires { detail.AccumBonus(); }) all.bonus = detail.AccumBonus();
    if constexpr (requires { detail.MapItems(); }) all.newKeys = detail.MapItems().value_or(std::vector<int64_t>());
    all.frontier = detail.Frontier();
    if (const auto chapters = detail.OpenChapterIds(); chapters && !chapters->empty())
        all.newChapter = chapters->front().value_or("");
    return all;
}

}
