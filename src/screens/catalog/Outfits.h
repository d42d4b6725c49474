#pragma once
#include "screens/catalog/Gear.h"
#include "tables/gear/Armament_SeriesTableAccessor.h"
#include <optional>

namespace Common::Gear {

// What a girl wears of each series. A piece of another series takes off all that she has on; who comes back to a series
// finds it again, also days later.
class Outfits {
public:
    explicit Outfits(const UserData::Chara& chara);
    void put(UserData::Chara& chara, Category slot, const ArmaPtr& piece);

    static void keep(const UserData::Chara& chara); // what she has on: for whoever is about to change it otherwise
    static void takeOff(UserData::Chara& chara, Category slot, bool showSeriesChangedSB); // another girl gets it

private:
    void wearKnown(UserData::Chara& chara, std::optional<Category> except = {});
    std::map<Armament_SeriesTableAccessor::Series, std::array<ArmaPtr, 4>> worn_;
};

}
