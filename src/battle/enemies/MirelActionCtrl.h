#pragma once
#include "battle/enemies/ActionCtrlBase.h"

class UnitMainCtrl;

// Plays actions on a character of the player's side, through the same controls that the player has.
class MirelActionCtrl : public ActionCtrlBase {
public:
    MirelActionCtrl(UnitMainCtrl* mainCtrl, UnitActionData* unitAction);
};
