#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// What characters say during a stage, and when. Every stage names its own file.
class Ctalk_ConditionTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Float getArea{this, "area"};
    Text getCheck_func{this, "check_func"};
    Text getArg1{this, "arg1"};
    Text getArg2{this, "arg2"};
    Text getScriptFile{this, "scriptFile", Names::Script};
    Text getScriptLabel{this, "scriptLabel"};
};

}

using Ctalk_ConditionTableAccessor = MsgPackTable::Ctalk_ConditionTableAccessorBase;
