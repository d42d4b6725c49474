#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Pictures of characters that go by another name.
class Chara_AnotherTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getImage{this, "image"};
    Short getImgWidth{this, "imgWidth"};
};

}

using Chara_AnotherTableAccessor = TableFile<MsgPackTable::Chara_AnotherTableAccessorBase, "chara_another">;
