/*
 * Declares the columns of the banner table. A row combines what is displayed, what it leads to and
 * when it applies. Dates, times of day and the day of the week are separate columns, and nothing
 * here combines them into one test.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Banners of the home screen and what a tap on them opens.
class BannerTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getName{this, "name"};
    UInt getType{this, "type"};
    Id getWebviewId{this, "webviewId", Names::Webview};
    Text getValue{this, "value"};
    Text getUrl{this, "url"};
    Text getResource{this, "resource", Names::Bundle};
    Text getImage{this, "image", Names::Bundle};
    Text getStartAt{this, "startAt", Names::Date};
    Text getEndAt{this, "endAt", Names::Date};
    Text getTimeStartAt{this, "timeStartAt"};
    Text getTimeEndAt{this, "timeEndAt"};
    UInt getDayOfWeek{this, "dayOfWeek"};
    UInt getPriority{this, "priority"};
};

}

using BannerTableAccessor = TableFile<MsgPackTable::BannerTableAccessorBase, "banner">;
