/*
 * Ties the getters to the columns of webview; the address has one column for Android and one for
 * iOS, so the caller has to choose, while the title is shared.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Pages that open inside the game.
class WebviewTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getUrlAndroid{this, "urlAndroid"};
    Text getUrlIOS{this, "urlIOS"};
    Text getTitle{this, "title"};
};

}

using WebviewTableAccessor = TableFile<MsgPackTable::WebviewTableAccessorBase, "webview">;
