#pragma once
#include "server/rules/Goods.h"

namespace server {

// A festa as far as the player has come. Its battles bring points, and these rewards and episodes; on a street also
// things to build with. The tables tell what is there, and content/server/festas.json when it runs and what points
// bring.
class Festa {
public:
    Festa(const Call& call, std::string_view id); // throws where there is none
    static std::string running();                 // the one that home leads to; empty: there is none
    static int64_t unread(const Call& call);      // episodes of that one
    // What a stage brings that belongs to festas, if it does; as treasures what characters add who earn more in them.
    struct Won {
        std::vector<base::Value> rewards, treasures;
    };
    static Won won(const Call& call, Goods& goods, const std::vector<std::string>& units);
    // Who earns more in a stage, as CommonAdvantageUnitType.
    static std::vector<base::Value> advantages(const Call& call, std::string_view section, int64_t begunAt);
    // Festas that have come back begin anew for the player, but what she has read she has read. So does one that counts
    // the points of another, which is gone.
    static void comeBack(const Call& call, Goods& goods);

    base::Value record() const;   // a CommonFestaType
    base::Value player() const;   // a CommonUserFestaType
    base::Value episodes() const; // a CommonFestaScenarioType each
    int64_t unread() const;
    std::string newEpisode() const; // the first of these; empty: all are read
    const base::Value& own() const { return own_; }

    bool visit(); // false: the player was here before
    bool read(std::string_view episode);
    base::Value receive(Goods& goods); // all rewards that the points are enough for, by their points

    // Of a street only.
    bool isStreet() const;
    base::Value facilities() const; // a CommonFestaFacilityType for each plot
    base::Value product() const;    // a CommonFestaProductType
    std::optional<base::Value> invest(Goods& goods, std::string_view facility); // what it brings; none: she can't
    std::optional<base::Value> investAll(Goods& goods);                         // in the street as a whole

private:
    Festa(const Call& call, std::string_view id, const base::Value& own);
    struct Row {
        std::string id;
        const base::Value* cells;
    };
    // While it gives something for a battle that began then.
    static std::optional<Festa> of(const Call& call, std::string_view section, int64_t begunAt);
    bool isOver(const char* end) const;
    int64_t points() const;
    std::vector<base::Value> moreBy(const base::Value& row, const char* ids, const char* amounts,
                                    const char* name) const;
    base::Value nextReward() const;
    std::vector<Row> rowsOf(const char* table, const char* order) const; // of this festa
    const Row* levelOf(const std::vector<Row>& all, int64_t plot, int64_t level) const;
    int64_t investStatus(const std::vector<Row>& all, const Row& facility) const;
    void store(base::Value state);
    void beginAnew(Goods& goods, const base::Value& before);
    base::Value steps() const;
    static void sendRests(const Call& call);
    void sendRest();
    std::vector<base::Value> received() const;
    std::vector<base::Value> earned() const;

    const Call& call_;
    std::string id_;
    base::Value own_;     // its part of festas.json, or as she has noted it
    bool isPast_ = false; // her points are from an earlier round: they pay by what she has noted
    base::Value pay_;     // what the section brings for which of() has found it: {"fep_light": 100}
    // {"since": 17…, "until": 17…, "visited": true, "received": [100, 300], "read": ["fes1_ep1"], "plots": {"1": 2},
    // "sites": {…}, "own": {…}, "steps": […]}: the last two are what it had when she was here last. One that is gone
    // and has paid has the name of its "points" in their place, "" once another one counts these.
    base::Value state_;
};

}
