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
    Text getMiniIcon{this, "miniIcon", Names::Bundle};
    Text getReading{this, "reading"};
    Bytes getImageColor{this, "imageColor"};
    Id getCollaborationId{this, "collaborationId"};
    Ints getCameraZoom{this, "cameraZoom"};
    SByte getMemberType{this, "memberType"};
};

}

class ActressTableAccessor : public TableFile<MsgPackTable::ActressTableAccessorBase, "actress"> {
public:
    // The hash of "ex" and the actress's key; 0 for an actress whom the table lacks. Ask the character for its form.
    base::Hash getDefaultExId(std::string_view actressId) const;
    base::Hash getDefaultExId(base::Hash actressHash) const;
};
