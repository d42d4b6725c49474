#pragma once
#include "engine/Math.h"
#include <array>

class UnitBase;

namespace BattleAI {

// How dangerous each direction round a unit is, by the bullets that come. Directions are the unit's own.
class MovableMap {
public:
    explicit MovableMap(UnitBase& owner) : owner_(owner) {}
    void update() { isCalculated_ = false; } // once a frame
    float getRoughThreat();                  // the highest of all
    // The quietest one, where the wanted direction weighs `force` and its neighbours less. Zero: none is quiet.
    engine::Vector3 getSafeDirection(engine::Vector3 direction, float force, float range);
    static int getSectorIndex(engine::Vector3 direction);
    void lockSector(engine::Vector3 worldDirection); // with its neighbours: that way leads out of the field
    void unlockSector() { isExclude_ = {}; }

private:
    static constexpr int DIVIDE_COUNT = 12, SECTOR_DEGREE = 30;
    void calculate();

    UnitBase& owner_; // which this goes with
    std::array<float, DIVIDE_COUNT> threat_{};
    std::array<bool, DIVIDE_COUNT> isExclude_{};
    bool isCalculated_ = false;
};

}
