/*
 * Turns three list columns of premise_asset around, so that the hash of a listed name leads to the
 * key of the row that lists it. The constructor fills the maps from a local table, and lookups use
 * only the maps.
 */
#include "tables/Premise_AssetTableAccessor.h"
#include <stdexcept>

Premise_AssetTableAccessor::Premise_AssetTableAccessor() {
    MsgPackTable::Premise_AssetTableAccessorBase table("premise_asset", false);
    for (const std::string& key : table.Keys()) {
        auto add = [&key](Map& map, const ParameterTable::IArray<std::string>& names) {
            for (const std::string& name : names) {
                // Two different names with one hash end here too, as the map knows only hashes.
                if (!map.emplace(base::hashName(name), key).second) {
                    throw std::runtime_error("premise_asset: two premises for " + name);
                }
            }
        };
        add(effPremiseMap_, table.getEffect(key));
        add(enePremiseMap_, table.getEnemy(key));
        add(spaPremiseMap_, table.getSpParts(key));
    }
}

std::string Premise_AssetTableAccessor::find(const Map& map, base::Hash name) {
    auto premise = map.find(name);
    return premise == map.end() ? "" : premise->second;
}
