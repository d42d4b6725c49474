#pragma once
#include "base/Hash.h"
#include <memory>

namespace BattleUI {

// A row of status icons.
class UIStatusIconCtrl {
public:
    class Handle {
    public:
        void stop() {}
    };
    std::shared_ptr<Handle> add(base::Hash) { return nullptr; } // null: this row doesn't show it
    std::shared_ptr<Handle> add(const std::string& iconId) { return add(base::hashName(iconId)); }
};

}
