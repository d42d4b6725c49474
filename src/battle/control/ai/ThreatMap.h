#pragma once
#include "engine/Math.h"

class UnitBase;

namespace BattleAI {

// A simpler look at the bullets that come: only the nearest one counts.
class ThreatMap {
public:
    explicit ThreatMap(UnitBase& self) : self_(self) {}
    void update() { isCalcurated_ = false; } // once a frame
    float getRoughThreat(float reactionSpd); // 1 where it hits within her time to react, which is longer towards 1
    engine::Vector3 getSafeDirection();      // past it; zero without bullets

private:
    void calculate();

    UnitBase& self_; // which this goes with
    engine::Vector3 nearest_;
    float minPredicateFrame_ = 0; // until it arrives; 0: none comes
    bool isCalcurated_ = false;
};

}
