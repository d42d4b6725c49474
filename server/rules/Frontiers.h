#pragma once
#include "server/rules/Goods.h"

namespace server {

// A frontier as far as the player has come: a chain of maps, which she clears hex by hex. The tables tell what is
// there, and content/server/frontiers.json which of them belong to events, and when hexes open that wait for an hour.
class Frontier {
public:
    Frontier(const Call& call, std::string_view id); // begins where the player hasn't been; throws where there is none

    std::string_view map() const { return state_["map"].asText(); }
    base::Value record() const;                                                        // a CommonFrontierType
    static std::vector<base::Value> ofEvents(const Call& call, std::string_view part); // records
    base::Value hexes() const;                                                         // a CommonFrontierHexType each
    base::Value justReleased(); // those whose hour has come since the player last looked
    void settle();              // what changed tables owe her for her map goes to her presents

    struct Price {
        std::string id; // of the catalog
        int64_t amount;
    };
    enum class By { Battle, Foot, Skip };
    bool isOn() const; // false: it belongs to an event that is over, or still to come
    bool canClear(int64_t hex, By by) const;
    bool canFight(int64_t hex) const;                // also where the battles have no end
    std::string stageOf(int64_t hex) const;          // "": there is no battle
    int64_t supportOf(int64_t hex) const;            // Quests::Support
    Price priceOf(int64_t hex, bool withGold) const; // of skipping it
    // What has changed then, in the words of all answers that tell of it.
    base::Value::Map clear(Goods& goods, int64_t hex);
    // How many battles were won without a hit, and how many bring something; null in events, where nobody counts them.
    base::Value perfect() const;                            // a CommonPerfectBonusInfo
    base::Value won(Goods& goods, const base::Value& logs); // the same after another one, with what it has brought
    bool canRelease(int64_t hex) const;                     // it is guarded, and the player has its keys
    base::Value::Map release(int64_t hex);

    bool hasReachedGoal() const;
    bool canGiveUp() const; // the map, before its goal, for another one
    Price priceOfMap(bool withGold) const;
    bool goOn();         // to the next map; false: there is none
    void leaveTheLast(); // once all of it is cleared, where maps before it are left: the page shows no way there

    // What the gauge of all frontiers brings when it is full.
    struct Gifts {
        int64_t pattern;
        std::vector<std::string> ids, units; // one of them; units: whose the first ones are. Empty: nobody is there
    };
    static Gifts gifts(const Call& call, int64_t party);
    static base::Value bonus(const Call& call); // a CommonFrontierAccumBonusType
    static bool empty(const Call& call);        // false: it isn't full

private:
    struct Hex {
        int64_t number;
        const base::Value* row;
    };
    void findHerMap(const std::vector<std::string>& maps);
    void putRight(const std::vector<std::string>& maps);
    std::vector<base::Value> past(const std::vector<std::string>& maps) const;
    base::Value onwards(const std::vector<std::string>& maps) const;
    base::Value behindHers(const base::Value& state, const std::vector<std::string>& maps) const;
    std::vector<Hex> all() const;
    bool isComplete() const;
    struct MapReward;
    std::vector<const MapReward*> takeDue();    // those that she has earned and hasn't had; now she has
    const base::Value* find(int64_t hex) const; // null: the map has none, or none any more
    const base::Value& rowOf(int64_t hex) const;
    bool has(const char* list, int64_t hex) const;
    bool isReached(const Hex& hex) const;
    int64_t releaseAt(int64_t hex) const; // 0: it doesn't wait
    int64_t statusOf(const Hex& hex) const;
    base::Value recordOf(const Hex& hex) const;
    base::Value changedSince(const base::Value& before) const;
    void store(base::Value state);
    void startClocks();

    const Call& call_;
    std::string id_;
    bool isAway_ = false; // the player's own map is gone, and no other one comes behind it
    // {"map": "fro_map_001", "place": 1, "cleared": [1], "released": [], "keys": [0, 1], "hours": {"18": 17…},
    // "past": ["fro_map_000"], "had": ["clear"]}: "past" are the maps behind her, "had" is which of the map's two
    // rewards have come. "left" is how she stood on a map that is gone, until she clears something on the next one.
    // "since" and "until" are an event's round.
    base::Value state_;
};

}
