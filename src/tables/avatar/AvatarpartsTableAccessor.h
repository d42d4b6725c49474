/*
 * Typed columns of the `avatarParts` table, each called with the key of a row to read one field.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Bodies, arms and legs that character models are put together from.
class AvatarpartsTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getName{this, "name"};
    Text getDesc{this, "desc"};
    Float getCategory{this, "category"};
    Float getPriority{this, "priority"};
    Text getModelName{this, "modelName"};
    // The only list among these columns; the others give a single value for a row.
    Texts getAttachID{this, "attachID"};
    Float getPartsCategory{this, "partsCategory"};
    Float getInterlockId{this, "interlockId"};
};

}

using AvatarpartsTableAccessor = TableFile<MsgPackTable::AvatarpartsTableAccessorBase, "avatarParts">;
