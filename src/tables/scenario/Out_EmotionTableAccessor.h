/*
 * Binds the "out_emotion" table, in which each row leads from an id to the name of a template.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Emotion marks beside characters.
class Out_EmotionTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getFileName{this, "fileName", Names::Template};
};

}

using Out_EmotionTableAccessor = TableFile<MsgPackTable::Out_EmotionTableAccessorBase, "out_emotion">;
