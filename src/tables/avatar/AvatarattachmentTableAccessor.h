#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Models that are fixed to a character: weapons, verniers and others.
class AvatarattachmentTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    // Typed columns of the `avatarAttachment` table, each called with the key of a row to read one
    // field of it.
    Text getId{this, "id"};
    Text getName{this, "name"};
    Text getDesc{this, "desc"};
    Float getAnimationType{this, "animationType"};
    // SByte, where animationType is Float, so the two are not interchangeable without a
    // conversion.
    SByte getAnimationType2{this, "animationType2"};
    Text getCategoryType{this, "categoryType"};
    Text getModelName{this, "modelName"};
    Bool getShaderChangeFlag{this, "shaderChangeFlag"};
};

}

using AvatarattachmentTableAccessor = TableFile<MsgPackTable::AvatarattachmentTableAccessorBase, "avatarAttachment">;
