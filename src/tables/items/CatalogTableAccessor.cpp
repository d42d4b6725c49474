/*
 * Loads the catalog into one Line per row and answers lookups by id from that vector. The
 * constructor first hands the keys to the base class, whose placeOf later turns an id into an
 * index of datas_, so the lines must stay in row order. The static helpers go through lineOf and
 * turn a null line into an empty value.
 */
#include "tables/items/CatalogTableAccessor.h"
#include "app/Configs.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include <stdexcept>

CatalogTableAccessor::CatalogTableAccessor() {
    constexpr base::Hash gold = StrId::cnv("gold"), medal = StrId::cnv("medal_001_01");
    MsgPackTable::CatalogTableAccessorBase table("catalog", false);
    resetHash2KeyMap(table.sharedKeys());
    datas_.reserve(table.Count());
    for (base::Hash key : table.HashKeys()) {
        auto currencies = table.getSellPriceIds(key);
        auto amounts = table.getSellPriceAmounts(key);
        // Ids and amounts are matched by position, and the first match wins. An amount of 300
        // stays 300; one that turns negative as int16_t, such as 40000 (-25536), becomes 0, as
        // does a currency that is not listed.
        auto price = [&](base::Hash currency) -> int16_t {
            for (int i = 0; i < currencies.Count(); ++i) {
                if (currencies[i] == currency) return std::max<int16_t>(static_cast<int16_t>(amounts[i]), 0);
            }
            return 0;
        };
        datas_.push_back({key, static_cast<Category>(table.getType(key)), table.getRare(key), table.getIcon(key),
                          table.getSortPriority(key), price(gold), price(medal)});
    }
}

const CatalogTableAccessor::Line* CatalogTableAccessor::get(base::Hash id) const {
    int place = placeOf(id);
    if (place >= 0) return &datas_[place];
    Diagnostics::Error::stop("invalid id:" + std::to_string(id.value));
    return nullptr;
}

std::string CatalogTableAccessor::getKeyFromHash(base::Hash keyHash) const {
    if (const std::string* key = keyOf(keyHash)) return *key;
    throw std::out_of_range("the catalog lacks the id " + std::to_string(keyHash.value));
}

const CatalogTableAccessor::Line* CatalogTableAccessor::lineOf(base::Hash id) {
    return Singleton<CatalogTableAccessor>::Instance()->get(id);
}

std::string CatalogTableAccessor::nameOf(base::Hash id) {
    const Line* line = lineOf(id);
    // Line::getName gives only a message key; Configs turns it into the text to show.
    return line ? Configs::getMessageStr(line->getName()) : "";
}

CatalogTableAccessor::Category CatalogTableAccessor::categoryOf(base::Hash id) {
    const Line* line = lineOf(id);
    // Category{} is 0, which no member has, so it cannot be mistaken for a real category.
    return line ? line->category : Category{};
}

uint8_t CatalogTableAccessor::rarityOf(base::Hash id) {
    const Line* line = lineOf(id);
    return line ? line->rarity : uint8_t(0);
}
