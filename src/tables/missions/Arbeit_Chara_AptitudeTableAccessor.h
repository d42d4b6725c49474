/*
 * Gives typed access to arbeit_chara_aptitude. The character is named by charaId, apart from the
 * row's own id; the aptitudes are a list, and there are separate messages for a match and for the
 * normal case.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// What characters are good at in side jobs.
class Arbeit_Chara_AptitudeTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getCharaId{this, "charaId"};
    Ids getAptitudes{this, "aptitudes", Names::Aptitude};
    Text getAptitudeMatchMessage{this, "aptitudeMatchMessage"};
    Text getNormalMessage{this, "normalMessage"};
    UShort getCharaOvIcon{this, "charaOvIcon"};
};

}

using Arbeit_Chara_AptitudeTableAccessor =
    TableFile<MsgPackTable::Arbeit_Chara_AptitudeTableAccessorBase, "arbeit_chara_aptitude">;
