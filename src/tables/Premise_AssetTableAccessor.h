#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Bundles that effects, enemies and special-attack parts need beside their own.
class Premise_AssetTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Texts getEffect{this, "effect"};
    Texts getEnemy{this, "enemy"};
    Texts getSpParts{this, "spParts"};
};

}

// The premise of a name, or "". The table is read at once and given back; a name that it has twice leaves no accessor.
class Premise_AssetTableAccessor {
public:
    Premise_AssetTableAccessor();

    std::string getEffectPremise(std::string_view id) const { return getEffectPremise(base::hashName(id)); }
    std::string getEffectPremise(base::Hash idHash) const { return find(effPremiseMap_, idHash); }
    std::string getEnemyPremise(std::string_view id) const { return getEnemyPremise(base::hashName(id)); }
    std::string getEnemyPremise(base::Hash idHash) const { return find(enePremiseMap_, idHash); }
    std::string getSpPartsPremise(std::string_view id) const { return getSpPartsPremise(base::hashName(id)); }
    std::string getSpPartsPremise(base::Hash idHash) const { return find(spaPremiseMap_, idHash); }

private:
    using Map = std::unordered_map<base::Hash, std::string>;
    static std::string find(const Map& map, base::Hash name);

    Map effPremiseMap_, enePremiseMap_, spaPremiseMap_;
};
