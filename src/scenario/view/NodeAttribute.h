#pragma once
#include "core/ComponentEx.h"

namespace Scenario {

// What holds for all that moves a node.
class NodeAttribute : public ComponentEx {
public:
    enum Type : int { TYPE_NOTHING = 0, NoSkip = 1, Test0 = 2, Test1 = 4, Test2 = 8 };
    int type = TYPE_NOTHING; // bits

    void setType(Type bits, bool flag) { type = flag ? type | bits : type & ~bits; }
    void fields(engine::Fields& f) override;
};

}
