#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Characters who earn more in an event.
class Advantage_CharaTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Ids getAddRatioCatalogIds{this, "addRatioCatalogIds", Names::Good};
    Ints getAddRatios{this, "addRatios"};
    Ids getAddCountCatalogIds{this, "addCountCatalogIds", Names::Good};
    Longs getAddCounts{this, "addCounts"};
};

}

namespace WebApi {
template <class X>
class Records;
namespace Decoder {
class CommonAdvantageUnitType;
}
}

// By character. While a quest is briefed the server's list counts, even an empty one.
class Advantage_CharaTableAccessor
    : public TableFile<MsgPackTable::Advantage_CharaTableAccessorBase, "advantage_chara"> {
public:
    struct AdvantageData {
        base::Hash charaId;
        std::unordered_map<base::Hash, int32_t> addRateList; // by catalog id
        std::unordered_map<base::Hash, int64_t> addCntList;
    };
    using Datas = std::unordered_map<base::Hash, AdvantageData>;

    Advantage_CharaTableAccessor();
    void setupQuestData(const WebApi::Records<WebApi::Decoder::CommonAdvantageUnitType>& units);
    void clearQuestData() { QuestMap.reset(); }

    Datas map;
    std::optional<Datas> QuestMap;
};
