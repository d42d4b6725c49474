/*
 * Describes the columns of one table layout: the inherited constructors set up the base first,
 * then build each field with `this` and the key of its column. The alias at the end ties the
 * layout to the name "actress".
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// The actresses behind the characters.
class ActressTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getName{this, "name"};
    Text getDesc{this, "desc"};
    Float getSortPriority{this, "sortPriority"};
    Text getRuby{this, "ruby"};
    Text getRoma{this, "roma"};
    Text getMiniIcon{this, "miniIcon"};
    Text getReading{this, "reading"};
    Bytes getImageColor{this, "imageColor"};
    Id getCollaborationId{this, "collaborationId"};
    Ints getCameraZoom{this, "cameraZoom"};
    SByte getMemberType{this, "memberType"};
};

}

using ActressTableAccessor = TableFile<MsgPackTable::ActressTableAccessorBase, "actress">;
