/*
 * Makes the liked and disliked categories of a chara_preference row readable as two separate lists
 * of unsigned short codes, looked up by the row's key.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Kinds of presents that characters like and dislike.
class Chara_PreferenceTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    UShorts getLikeCategory{this, "likeCategory"};
    UShorts getDislikeCategory{this, "dislikeCategory"};
};

}

using Chara_PreferenceTableAccessor = TableFile<MsgPackTable::Chara_PreferenceTableAccessorBase, "chara_preference">;
