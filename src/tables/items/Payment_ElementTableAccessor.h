/*
 * Gives typed access to payment_element, where one row describes a product for several stores at
 * once. Product ids and taxed yen prices have a column for each of android, ios and zav, so a
 * caller must take both from the same store.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Products of the gem shop.
class Payment_ElementTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Float getSortPriority{this, "sortPriority"};
    Text getAndroid_productId{this, "android_productId"};
    Text getIos_productId{this, "ios_productId"};
    Text getZav_productId{this, "zav_productId"};
    Float getIosItemId{this, "iosItemId"};
    Float getFgem{this, "fgem"};
    Float getPgem{this, "pgem"};
    Float getAndroid_yen_tax{this, "android_yen_tax"};
    Float getIos_yen_tax{this, "ios_yen_tax"};
    Float getZav_yen_tax{this, "zav_yen_tax"};
    // Start and end are stored as text marked Names::Date, so they need converting before they can
    // be compared.
    Text getStartAt{this, "startAt", Names::Date};
    Text getEndAt{this, "endAt", Names::Date};
    Bool getShowEndAt{this, "showEndAt"};
    Id getBonusId{this, "bonusId"};
    Float getBonusAmount{this, "bonusAmount"};
    Id getCatId{this, "catId"};
    Text getIcon{this, "icon", Names::Bundle};
};

}

using Payment_ElementTableAccessor = TableFile<MsgPackTable::Payment_ElementTableAccessorBase, "payment_element">;
