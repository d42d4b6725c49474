/*
 * Binds the columns of `avatar_weapon_sync_animation`, with one text cell for each weapon case.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// What weapons play with the body.
class Avatar_Weapon_Sync_AnimationTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    // Shot and melee have their own columns, and so do their `sp` forms; a further case needs a
    // further member.
    Text getShotWeapon{this, "shotWeapon"};
    Text getMeleeWeapon{this, "meleeWeapon"};
    Text getSpShotWeapon{this, "spShotWeapon"};
    Text getSpMeleeWeapon{this, "spMeleeWeapon"};
};

}

using Avatar_Weapon_Sync_AnimationTableAccessor =
    TableFile<MsgPackTable::Avatar_Weapon_Sync_AnimationTableAccessorBase, "avatar_weapon_sync_animation">;
