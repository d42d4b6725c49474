#pragma once
#include "battle/enemies/ActionCtrlBase.h"

class EnemyBase;

// Plays actions on an enemy.
class EnemyActionCtrl : public ActionCtrlBase {
public:
    EnemyActionCtrl(EnemyBase* enemyBase, UnitActionData* enemyAction, bool editMode);
};
