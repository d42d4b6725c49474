#pragma once

namespace BattleUI {

enum class UIDamageType : int { Normal, Player, Critical, Recover };

// The numbers of hits.
struct UIDamageCtrl {
    using Type = UIDamageType;
};

}
