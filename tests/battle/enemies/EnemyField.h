#pragma once
#include "battle/enemies/EnemyBase.h"
#include "battle/enemies/EnemyParams.h"
#include "battle/units/UnitBase.h"
#include "engine/Math.h"
#include "engine/World.h"
#include "tests/tables/GameTables.h"
#include <map>

class TargetBase;
class UnitManager;

// A field with a registry of units, the game's clock, and actions and logics that a test writes.
class EnemyField {
public:
    static constexpr int Rate = 50; // frames a second

    EnemyField();
    ~EnemyField();

    void write(const std::string& name, const std::string& text); // an .asset, in its text form
    void writeSample(const std::string& name);                    // as the sample world has it
    void load();                                                  // what was written, until it is there
    void play(double seconds);
    template <class F>
    double playUntil(F isOver, double limit) { // in seconds; the limit, if it isn't over by then
        double time = 0;
        for (; !isOver() && time < limit; time += 1.0 / Rate) world.frame(1.0 / Rate);
        return time;
    }

    UnitBase* makeTarget(engine::Vector3 position); // whom enemies aim at
    std::shared_ptr<EnemyParams> params(EnemyParams::Type type = EnemyParams::Type::SZako) const;
    struct Place {
        engine::Vector3 position;
        std::string id = "g_1_0";
        std::string group = "1";
        std::vector<int> actions = {};
        int logic = -1;
        bool isSeen = true;                           // its model has something to draw
        UnitBase *owner = nullptr, *parent = nullptr; // of a part
    };
    UnitBase* makeEnemy(std::shared_ptr<EnemyParams> params, const Place& place);

    GameTables tables;
    engine::World world;
    UnitManager* manager = nullptr;

private:
    std::map<std::string, std::string> assets_;
};
