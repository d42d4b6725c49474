#pragma once
#include "battle/hud/UIStatusIconCtrl.h"
#include "battle/hud/targets/EnemyStatus.h"

struct BattleUI::EnemyStatus::Icons {
    std::vector<std::shared_ptr<UIStatusIconCtrl::Handle>> handles; // null where no row shows it
};
