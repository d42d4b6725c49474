/*
 * Collects the extra earnings of characters by catalog id from two sources. The constructor copies
 * the table into map, and setupQuestData puts the server's list into QuestMap, so the table's
 * values survive a quest unchanged.
 */
#include "tables/characters/Advantage_CharaTableAccessor.h"
#include "core/StrId.h"
#include "net/webapi/records/CommonUnit.h"

Advantage_CharaTableAccessor::Advantage_CharaTableAccessor() {
    for (base::Hash key : HashKeys()) {
        AdvantageData& data = map[key];
        data.charaId = key;
        auto rateIds = getAddRatioCatalogIds(key), countIds = getAddCountCatalogIds(key);
        auto rates = getAddRatios(key);
        auto counts = getAddCounts(key);
        // Pairs the lists by index, so a row needs a rate for each id; a repeated id keeps its
        // last rate.
        for (int i = 0; i < rateIds.Count(); ++i) data.addRateList[rateIds[i]] = rates[i];
        for (int i = 0; i < countIds.Count(); ++i) data.addCntList[countIds[i]] = counts[i];
    }
}

void Advantage_CharaTableAccessor::setupQuestData(
    const WebApi::Records<WebApi::Decoder::CommonAdvantageUnitType>& units) {
    // Drops the list of an earlier quest. With no units QuestMap still holds a value, an empty
    // map, which differs from the state after clearQuestData.
    Datas& quest = QuestMap.emplace();
    for (const auto& unit : units) {
        base::Hash id = StrId::cnv(unit.UnitId());
        AdvantageData data{id, {}, {}};
        for (const auto& item : unit.RatioItems()) {
            data.addRateList[StrId::cnv(item.CatalogId())] = static_cast<int32_t>(item.Ratio());
        }
        for (const auto& item : unit.CountItems()) data.addCntList[StrId::cnv(item.CatalogId())] = item.Count();
        quest[id] = std::move(data);
    }
}
