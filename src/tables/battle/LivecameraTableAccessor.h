/*
 * Lays out the liveCamera table, whose rows hold their cameras in 23 numbered text columns. The
 * cameras are separate members and not one list, so code that walks through them has to name each
 * member, and a further camera column needs a further member.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Scripted cameras of special attacks.
class LivecameraTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    // Numbering starts at 1. The digits in the string pick the column and those in the member's
    // name serve the caller, so both have to stay in step.
    Text getLiveCamera1{this, "liveCamera1"};
    Text getLiveCamera2{this, "liveCamera2"};
    Text getLiveCamera3{this, "liveCamera3"};
    Text getLiveCamera4{this, "liveCamera4"};
    Text getLiveCamera5{this, "liveCamera5"};
    Text getLiveCamera6{this, "liveCamera6"};
    Text getLiveCamera7{this, "liveCamera7"};
    Text getLiveCamera8{this, "liveCamera8"};
    Text getLiveCamera9{this, "liveCamera9"};
    Text getLiveCamera10{this, "liveCamera10"};
    Text getLiveCamera11{this, "liveCamera11"};
    Text getLiveCamera12{this, "liveCamera12"};
    Text getLiveCamera13{this, "liveCamera13"};
    Text getLiveCamera14{this, "liveCamera14"};
    Text getLiveCamera15{this, "liveCamera15"};
    Text getLiveCamera16{this, "liveCamera16"};
    Text getLiveCamera17{this, "liveCamera17"};
    Text getLiveCamera18{this, "liveCamera18"};
    Text getLiveCamera19{this, "liveCamera19"};
    Text getLiveCamera20{this, "liveCamera20"};
    Text getLiveCamera21{this, "liveCamera21"};
    Text getLiveCamera22{this, "liveCamera22"};
    Text getLiveCamera23{this, "liveCamera23"};
};

}

using LivecameraTableAccessor = TableFile<MsgPackTable::LivecameraTableAccessorBase, "liveCamera">;
