/*
 * Binds the columns of `avatar_dynamic_node`, which give position and rotation a reference node
 * and three offsets each.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Further points on characters, for effects and shots: each follows nodes of their models.
class Avatar_Dynamic_NodeTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getPosRefNode{this, "posRefNode"};
    Float getPosXOffset{this, "posXOffset"};
    Float getPosYOffset{this, "posYOffset"};
    Float getPosZOffset{this, "posZOffset"};
    // Separate from `posRefNode`, so a point can take its position from one node and its rotation
    // from another.
    Text getRotRefNode{this, "rotRefNode"};
    Float getRotXOffset{this, "rotXOffset"};
    Float getRotYOffset{this, "rotYOffset"};
    Float getRotZOffset{this, "rotZOffset"};
};

}

using Avatar_Dynamic_NodeTableAccessor =
    TableFile<MsgPackTable::Avatar_Dynamic_NodeTableAccessorBase, "avatar_dynamic_node">;
