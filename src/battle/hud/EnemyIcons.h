#pragma once
#include "battle/hud/EnemyStatus.h"
#include "battle/hud/UIStatusIconCtrl.h"

struct BattleUI::EnemyStatus::Icons {
    std::vector<std::shared_ptr<UIStatusIconCtrl::Handle>> handles; // null where no row shows it
};
