/*
 * Fills a Line by position from one row, so the values must follow the order of its fields, and
 * the weapons the order of their types: lance is third, for type 3.
 */
#include "tables/battle/Battle_Resist_IconsTableAccessor.h"

Battle_Resist_IconsTableAccessor::Line Battle_Resist_IconsTableAccessor::create(std::string_view key) const {
    return {getShortAttr(key),
            getLongAttr(key),
            getAttrList(key).toArray(),
            {getSword(key), getHammer(key), getLance(key), getSwordShield(key)}, // the columns stand in another order
            {getLifle(key), getBazo(key), getHandgun(key), getSniper(key)}};
}
