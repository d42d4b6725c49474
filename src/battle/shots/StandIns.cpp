// Bodies for what is still to come in this room, so that others can call it.
#include "battle/shots/FunnelCtrl.h"

COMPONENT(FunnelCtrl)
