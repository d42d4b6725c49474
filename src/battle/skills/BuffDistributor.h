#pragma once
#include "base/Hash.h"
#include "base/OrderedMap.h"

class UnitBase;

// Some enemies leave buffs behind.
class BuffDistributor {
public:
    void makeBuffData(const base::OrderedMap<base::Hash, int>& /*how many of each*/) {}
    void defeatEnemy(base::Hash, UnitBase* /*perpetrator*/) {}
    void onDestroy() {}
    static void loadBuffEffect(base::Hash /*buffId*/) {}
};
