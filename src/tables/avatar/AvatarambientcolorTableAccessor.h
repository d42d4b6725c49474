/*
 * Binds the `avatarAmbientColor` table, whose name has capitals instead of underscores.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Colours of the light around characters.
class AvatarambientcolorTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    // A list whose length isn't fixed here.
    Floats getColor{this, "color"};
};

}

using AvatarambientcolorTableAccessor =
    TableFile<MsgPackTable::AvatarambientcolorTableAccessorBase, "avatarAmbientColor">;
