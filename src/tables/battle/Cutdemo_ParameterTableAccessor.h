#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Sounds and voices that cut demos start by number.
class Cutdemo_ParameterTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getArg0{this, "arg0"};
    Texts getArg1{this, "arg1"};
    Text getArg2{this, "arg2"};
};

}

using Cutdemo_ParameterTableAccessor = TableFile<MsgPackTable::Cutdemo_ParameterTableAccessorBase, "cutdemo_parameter">;
