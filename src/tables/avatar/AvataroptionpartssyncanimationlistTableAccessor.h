/*
 * Typed columns of `avatarOptionpartsSyncanimationList`, with a flag and a state name apiece for
 * arm, leg and vernier.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// What option parts play with the body.
class AvataroptionpartssyncanimationlistTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    // Flag and state are separate fields and nothing here ties them together, so a caller has to
    // read both.
    Bool getArmAnimationFlag{this, "armAnimationFlag"};
    Text getCallArmState{this, "callArmState"};
    Bool getLegAnimationFlag{this, "legAnimationFlag"};
    Text getCallLegState{this, "callLegState"};
    Bool getVernierAnimationFlag{this, "vernierAnimationFlag"};
    Text getCallVernierState{this, "callVernierState"};
};

}

using AvataroptionpartssyncanimationlistTableAccessor =
    TableFile<MsgPackTable::AvataroptionpartssyncanimationlistTableAccessorBase, "avatarOptionpartsSyncanimationList">;
